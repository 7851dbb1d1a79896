/*
 * Checks how product values pass between the saved record, the form and the request, and how the
 * cost summary is worded. The expected texts are in English, so the last test relies on `lang`
 * giving its first argument.
 */
import { expect, test } from 'vitest';
import { costSummary, policyPricing, productInput, productValues } from './product-values.ts';

test('a rate has no unit until one is chosen, and a monthly one is stored by the year', () => {
  // An empty product gives no rate and no unit, so setting the rate alone leaves the unit
  // unchosen.
  const typed = { ...productValues({}), rate: 1.1 };
  expect(costSummary(typed, {})).toBeUndefined();
  expect(productInput({ ...typed, rateUnit: 'month' }).interestRatePerAnnum).toBe(13.2);
});

// 13.2 / 12 is 1.1, which multiplies back exactly; 20 / 12 rounds to 1.67, which gives 20.04, so
// that rate stays yearly.
test.each([
  [13.2, { rate: 1.1, rateUnit: 'month' }],
  [20, { rate: 20, rateUnit: 'year' }],
])('a saved rate of %d a year is edited as the list shows it', (interestRatePerAnnum, shown) => {
  // The id matters: without one the rate is treated as a proposal and stays yearly.
  expect(productValues({ productId: 'p-1', interestRatePerAnnum })).toMatchObject(shown);
});

test('an edit of an old product without a fee type keeps its fee', () => {
  const stored = { processingFeeType: null, processingFeeValue: 2 };
  expect(productInput(productValues(stored))).toMatchObject({ processingFeeType: 'percentage', processingFeeValue: 2 });
});

test('the policy proposes the pricing, and the summary adds up what a month costs', () => {
  const policy = {
    mfPolicyDefaultRate: 24,
    mfPolicyProcessingFee: 2,
    mfPolicyLatePenalty: 5,
    mfPolicyRecoveryFee: 10,
    mfPolicyGracePeriodDays: 0,
  };
  const values = productValues({ ...policyPricing(policy), legalFeeType: 'flat', legalFeeValue: 10_000 });
  // A grace period of 0 is a real setting and must not be lost as if it were missing.
  expect(values.penaltyGraceDays).toBe(0);
  expect(costSummary(values, policy)).toEqual({
    onTime: '1 month, on time: 4% + TSh 10,000',
    parts: '(2% interest + 2% fees)',
    conditional: 'Only if it happens: late 5%/mo · recovery 10%',
  });
});
