/*
 * Words a product's rate, fee and term for the product list; `percent` and `perMonth` also serve
 * the cost summary in product-values.ts.
 */
import type { LoanProduct } from '#contract/microfinance/applications/product.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { termInWords } from '#features/microfinance/terms.ts';

export const percent = (value: number) => `${formatNumber(value, 2)}%`;

export const perMonth = (value: number) => percent(value) + lang('/mo', '/mwezi');

/**
 * The stored rate is yearly, so 24 reads as 2% by the month. A missing rate reads as 0.
 */
export const monthlyRate = ({ interestRatePerAnnum }: LoanProduct) => perMonth((interestRatePerAnnum || 0) / 12);

export function processingFee({ processingFeeType, processingFeeValue }: LoanProduct): string {
  if (!processingFeeValue) return '';
  // Any type but 'flat', a missing one included, is read as a percentage.
  return processingFeeType === 'flat' ? formatMoney(processingFeeValue) : percent(processingFeeValue);
}

export function termRange({ minDuration, maxDuration, durationUnit }: LoanProduct): string {
  // Drops an end that is missing or 0: 3 and 12 give "3–12", while 12 alone gives "12". With
  // neither, the result is empty and no unit is added.
  const range = [minDuration, maxDuration].filter(Boolean).join('–');
  return range && termInWords(range, durationUnit);
}
