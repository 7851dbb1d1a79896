import { BASE_CURRENCY, currencyCode, toAmount } from '#contract/money.ts';
import { currentRates, rateFor } from '#core/exchange-rates.ts';

interface Priced {
  currencyCode?: string;
  exchangeRate?: number;
}

const isForeign = (record: Priced) => currencyCode(record.currencyCode) !== BASE_CURRENCY;

/** An amount of the record in shillings: at the rate that it was saved with, else at today's, else at face value. */
export function restate(record: Priced, amount: number | undefined): number {
  const rate = isForeign(record) ? toAmount(record.exchangeRate) || rateFor(record.currencyCode, 1) : 1;
  return toAmount(amount) * rate;
}

/** Reads today's rates, but only when one of the records has none of its own. */
export async function loadRatesFor(records: readonly Priced[]): Promise<void> {
  if (records.some((record) => isForeign(record) && !record.exchangeRate)) await currentRates.load();
}
