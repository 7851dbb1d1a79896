import { BASE_CURRENCY, currencyCode, inShillings, toAmount } from '#contract/money.ts';
import { currentRates, rateFor } from '#core/exchange-rates.ts';

interface Priced {
  currencyCode?: string;
  exchangeRate?: number;
}

const isForeign = (record: Priced) => currencyCode(record.currencyCode) !== BASE_CURRENCY;

/** An amount of the record in shillings: at the rate that it was saved with, else at today's, else at face value. */
export function restate(record: Priced, amount: number | undefined): number {
  const exchangeRate = toAmount(record.exchangeRate) || rateFor(record.currencyCode);
  return inShillings(toAmount(amount), { currencyCode: record.currencyCode, exchangeRate });
}

/** For what an item's stock has cost: at the rate of the books, else at today's. */
export function asCarried({ currencyCode, bookRate }: { currencyCode?: string; bookRate?: number }): Priced {
  return { currencyCode, exchangeRate: bookRate };
}

/** Reads today's rates, but only when one of the records has none of its own. */
export async function loadRatesFor(records: readonly Priced[]): Promise<void> {
  if (records.some((record) => isForeign(record) && !record.exchangeRate)) await currentRates.load();
}
