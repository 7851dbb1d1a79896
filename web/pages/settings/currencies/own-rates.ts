import type { OwnRates, Rates } from '#core/exchange-rates.ts';

export const LISTED_CURRENCIES = ['USD', 'EUR', 'GBP', 'KES', 'UGX', 'RWF', 'ZAR', 'CNY', 'AED', 'INR'];

export type TypedRates = Record<string, string>;

export function typedRatesOf(rates: OwnRates | null | undefined): TypedRates {
  return Object.fromEntries(LISTED_CURRENCIES.map((code) => [code, String(rates?.[code] || '')]));
}

/** Blank is 0: no rate of the company's own. Nothing when any entry is negative or no number. */
export function parseOwnRates(typed: TypedRates): Rates | undefined {
  const rates = Object.entries(typed).map(
    ([code, text]) => [code, Number(text.replaceAll(/,(?=\d{3}\b)/g, ''))] as const,
  );
  return rates.every(([, rate]) => Number.isFinite(rate) && rate >= 0) ? Object.fromEntries(rates) : undefined;
}
