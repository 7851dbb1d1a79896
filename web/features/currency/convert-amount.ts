import { BASE_CURRENCY, currencyCode, roundMoney } from '#contract/money.ts';
import { rateFor } from '#core/exchange-rates.ts';
import { formatMoney } from '#core/money.ts';

export interface DocumentCurrency {
  currencyCode: string;
  /** Shillings for one unit; 0 while none is known. */
  exchangeRate: number;
}

/**
 * An amount in the document's currency: TSh 160,000 is USD 64 at the document's 2,500. Another foreign
 * currency is taken at its default rate. Without a rate the amount passes unchanged rather than as zero.
 */
export function convertCurrencyAmount(amount: number, from: string | undefined, document: DocumentCurrency): number {
  if (currencyCode(from) === document.currencyCode) return amount;
  const isShillings = document.currencyCode === BASE_CURRENCY;
  const targetRate = isShillings ? 1 : document.exchangeRate || rateFor(document.currencyCode);
  const sourceRate = rateFor(from);
  if (!sourceRate || !targetRate) return amount;
  const converted = (amount * sourceRate) / targetRate;
  return isShillings ? Math.round(converted) : roundMoney(converted);
}

/** USD 75.52 (≈ TSh 188,800): the document's own figure, and the one that the books will record. */
export function formatWithShillings(amount: number, { currencyCode: code, exchangeRate }: DocumentCurrency): string {
  const own = formatMoney(amount, code);
  return code === BASE_CURRENCY || !(exchangeRate > 0) ? own : `${own} (≈ ${formatMoney(amount * exchangeRate)})`;
}
