import { roundMoney, sumBy } from '../money.ts';
import { toFraction } from './document-totals.ts';

interface TaxType {
  /** A percent. */
  rate: number;
  custom?: boolean | undefined;
}

/** The taxes that every company has, in percent. The lookup list `taxTypes` holds the rates that replace these. */
export const BUILT_IN_TAX_RATES = { none: 0, vat: 18, 'vat-zanzibar': 15, 'zero-rated': 0, exempt: 0 };

/**
 * A company may add taxes of its own, such as an excise duty, and a line keeps only the rate that it was charged. A rate
 * that belongs to those taxes alone is no VAT. One that VAT has too cannot be told apart, and counts as VAT.
 */
export function otherTaxRates(types: readonly TaxType[]): number[] {
  const usual = new Set(types.filter(({ custom }) => !custom).map(({ rate }) => rate));
  const own = types.filter(({ custom, rate }) => custom && rate > 0 && !usual.has(rate));
  return [...new Set(own.map(({ rate }) => toFraction(rate)))];
}

interface TaxedLine {
  taxRate?: number | undefined;
  lineSubtotal: number;
}

export const otherTaxOnLine = ({ taxRate = 0, lineSubtotal }: TaxedLine, rates: readonly number[]) =>
  rates.includes(taxRate) ? lineSubtotal * taxRate : 0;

/** The part of a document's tax that is no VAT, in the document's currency. */
export function otherTaxOf({ lines }: { lines: readonly TaxedLine[] }, rates: readonly number[] = []): number {
  return rates.length === 0 ? 0 : roundMoney(sumBy(lines, (line) => otherTaxOnLine(line, rates)));
}
