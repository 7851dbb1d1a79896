export const BASE_CURRENCY = 'TZS';

/** An amount at or below this counts as nothing: it is less than half a cent. */
export const NEGLIGIBLE_AMOUNT = 0.005;

/** The largest amount that is still exact when it is counted in cents. */
export const MAX_AMOUNT = 1e13;

/** A finite number from whatever a record holds, else 0. */
export function toAmount(value: unknown): number {
  const amount = Number(value);
  return Number.isFinite(amount) ? amount : 0;
}

/** Whole cents, with halves away from zero: 1.005 gives 101, though 1.005 * 100 is 100.4999… */
export function toMinorUnits(amount: number): number {
  const cents = amount * 100;
  if (Number.isSafeInteger(cents)) return cents || 0;
  return Math.sign(amount) * Math.round(Number(Math.abs(cents).toPrecision(15))) || 0;
}

export function fromMinorUnits(minorUnits: number): number {
  return minorUnits / 100;
}

export function roundMoney(amount: number): number {
  return fromMinorUnits(toMinorUnits(amount));
}

export function sumBy<Item>(items: readonly Item[], amountOf: (item: Item) => number | null | undefined): number {
  return items.reduce((total, item) => total + toAmount(amountOf(item)), 0);
}

export function currencyCode(currency: string | null | undefined): string {
  return currency?.trim().toUpperCase() || BASE_CURRENCY;
}

/** Restates an amount of a record in shillings, at the rate that the record was saved with. */
export function inShillings(
  amount: number,
  record: { currencyCode: string | null | undefined; exchangeRate?: number | null },
): number {
  return currencyCode(record.currencyCode) === BASE_CURRENCY ? amount : amount * (toAmount(record.exchangeRate) || 1);
}
