/*
 * Turns a loan product and the terms a client asks for into short texts: a summary of the product,
 * warnings, a repayment estimate and a note on security. Each function works only from its
 * arguments and hands its pieces to dotted, passing a falsy piece where there is nothing to say.
 * The estimate takes its figures from planOf, so the arithmetic lives with the application rules
 * and not here.
 */
import { type AskedTerms, guarantorsNeeded, planOf } from '#contract/microfinance/applications/application-rules.ts';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { LoanProduct } from '#contract/microfinance/applications/product.ts';
import { MOST_INSTALLMENTS } from '#contract/microfinance/loans/loan-schedule.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { propertyKinds } from '#features/microfinance/client-terms.ts';
import { monthlyRate, processingFee, termRange } from '../products/product-words.ts';

/** As it was approved: a product that had no fee then has none for this loan. */
export function agreedProduct(product: LoanProduct, { agreedTerms }: LoanApplication): LoanProduct {
  // The nulls stand between the two spreads on purpose: they clear the product's present fee, and
  // agreedTerms then puts back a fee if one was agreed.
  return agreedTerms ? { ...product, processingFeeType: null, processingFeeValue: null, ...agreedTerms } : product;
}

export function termsLine(product: LoanProduct): string {
  const fee = processingFee(product);
  const amounts = `${formatMoney(product.minAmount)}–${formatMoney(product.maxAmount)}`;
  return dotted(monthlyRate(product), fee && lang('fee ', 'ada ') + fee, termRange(product), amounts);
}

/** A term typed in another unit than the product's is not checked. */
export function termsWarnings(product: LoanProduct, asked: AskedTerms): string {
  const { minAmount, maxAmount, minDuration, maxDuration } = product;
  const { requestedAmount: amount, requestedDurationUnit: unit = 'months' } = asked;
  // Zero marks a term that is not compared. A typed 3.4 in the product's unit is checked as 3.
  const term = unit === product.durationUnit ? Math.round(asked.requestedDuration) : 0;
  // A maxDuration of 0 sets no upper limit. With limits 3 and 12, terms of 2 and 13 are outside,
  // while 3 and 12 are inside.
  const isOutside = term > 0 && (term < minDuration || (maxDuration > 0 && term > maxDuration));
  return dotted(
    maxAmount > 0 &&
      amount > maxAmount &&
      lang('Above the maximum ', 'Juu ya kiwango cha juu ') + formatMoney(maxAmount),
    amount > 0 &&
      amount < minAmount &&
      lang('Below the minimum ', 'Chini ya kiwango cha chini ') + formatMoney(minAmount),
    isOutside && `${lang('Term outside ', 'Muda nje ya ')}${minDuration}–${maxDuration}`,
  );
}

/** Only for a monthly product and a term in months. */
export function repaymentEstimate(product: LoanProduct, asked: AskedTerms): string {
  const months = Math.round(asked.requestedDuration);
  const isMonthly = product.repaymentFrequency === 'monthly' && (asked.requestedDurationUnit ?? 'months') === 'months';
  // Must come before planOf, so that no plan is worked out for a zero amount, an empty term or
  // more than MOST_INSTALLMENTS months.
  if (!isMonthly || asked.requestedAmount <= 0 || months <= 0 || months > MOST_INSTALLMENTS) return '';
  const { installmentAmount, received } = planOf(product, asked);
  return dotted(
    `${lang('Repays ≈ ', 'Rejesho ≈ ')}${months} × ${formatMoney(installmentAmount)}`,
    lang('receives ', 'anapokea ') + formatMoney(received),
  );
}

export function securityHint(product: LoanProduct, isRequired = false): string {
  const kinds = (product.collateralTypes ?? []).map((kind) => propertyKinds.label(kind)).join(', ');
  const guarantors = guarantorsNeeded(product);
  const demands = dotted(
    product.requiresCollateral && lang('Collateral required', 'Dhamana inahitajika') + (kinds && ` (${kinds})`),
    guarantors > 0 && `${lang('Minimum guarantors: ', 'Idadi ya chini ya wadhamini: ')}${guarantors}`,
  );
  // Real demands win over isRequired, which only decides whether a product without demands gets
  // the "optional" note or an empty text.
  if (demands) return `⚠ ${demands}`;
  return isRequired ? '' : lang('Optional for this product.', 'Si lazima kwa bidhaa hii.');
}
