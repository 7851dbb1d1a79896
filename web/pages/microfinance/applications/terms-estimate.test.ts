/*
 * Checks the wording and the arithmetic of the loan estimate, the warnings about terms and the
 * hint about security. The cases vary one base product and one request, so each shows the effect
 * of its own change.
 */
import { expect, test } from 'vitest';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { LoanProduct } from '#contract/microfinance/applications/product.ts';
import { agreedProduct, repaymentEstimate, securityHint, termsWarnings } from './terms-estimate.ts';

const product: LoanProduct = {
  productId: 'product',
  name: 'Biashara',
  isActive: true,
  interestRatePerAnnum: 24,
  interestMethod: 'flat_rate',
  repaymentFrequency: 'monthly',
  minAmount: 100,
  maxAmount: 1000,
  minDuration: 3,
  maxDuration: 12,
  durationUnit: 'months',
  processingFeeType: 'percentage',
  processingFeeValue: 2,
};
/**
 * No unit is given, and the estimates below treat the 3 as months.
 */
const asked = { requestedAmount: 600, requestedDuration: 3 };

// Flat interest is 600 × 24% × 3/12 = 36, so 636 over 3 payments is 212, and the 2% fee of 12
// leaves 588. An amortized fee is repaid instead: 648 / 3 = 216, with 600 paid out. A weekly
// rhythm on a term in months gives no estimate.
test.each<[Partial<LoanProduct>, string]>([
  [{}, 'Repays ≈ 3 × TSh 212 · receives TSh 588'],
  [{ interestMethod: 'declining_balance' }, 'Repays ≈ 3 × TSh 208 · receives TSh 588'],
  [{ feeCollectionMethod: 'amortized' }, 'Repays ≈ 3 × TSh 216 · receives TSh 600'],
  [{ interestMethod: 'declining_balance', interestRatePerAnnum: 0 }, 'Repays ≈ 3 × TSh 200 · receives TSh 588'],
  [{ repaymentFrequency: 'weekly' }, ''],
])('the estimate with %o', (changes, text) => {
  expect(repaymentEstimate({ ...product, ...changes }, asked)).toBe(text);
});

test('a loan that was approved without a fee is paid out in full, also once its product has one', () => {
  // The fee is left out of the agreed terms on purpose; the product's 2% would otherwise reduce
  // the payout to 588.
  const { interestRatePerAnnum, interestMethod, repaymentFrequency } = product;
  const approved: LoanApplication = {
    ...asked,
    applicationId: 'application',
    applicationNumber: 'APP-00001',
    branchId: 'branch',
    clientId: 'client',
    productId: 'product',
    status: 'approved',
    agreedTerms: { interestRatePerAnnum, interestMethod, repaymentFrequency },
  };
  expect(repaymentEstimate(agreedProduct(product, approved), approved)).toContain('receives TSh 600');
});

test('terms outside the product are warned of, but not a term in another unit', () => {
  // Both limits are broken: 5000 is above 1000, and 1 is below 3. In the second check 1 week is
  // not compared with a range in months.
  const outside = { requestedAmount: 5000, requestedDuration: 1 };
  expect(termsWarnings(product, outside)).toBe('Above the maximum TSh 1,000 · Term outside 3–12');
  expect(termsWarnings(product, { ...asked, requestedDuration: 1, requestedDurationUnit: 'weeks' })).toBe('');
});

test('a product that demands guarantors asks for at least one', () => {
  // The stored minimum of 0 is raised to 1.
  expect(securityHint({ ...product, requiresGuarantor: true, minGuarantors: 0 })).toContain('Minimum guarantors: 1');
});
