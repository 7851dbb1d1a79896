import { sumBy } from '#contract/money.ts';
import { rateFor } from '#core/exchange-rates.ts';
import type { StockItem } from './stock-item.ts';

interface Priced {
  currencyCode?: string;
  exchangeRate?: number | undefined;
}

/** Restates an amount in shillings: of a balance as the books have it, else at today's rate, else at face value. */
export function invTzs(amount: number | undefined, { currencyCode, exchangeRate }: Priced): number {
  return (amount ?? 0) * (exchangeRate || rateFor(currencyCode, 1));
}

const asCarried = ({ currencyCode, _bookRate }: StockItem): Priced => ({ currencyCode, exchangeRate: _bookRate });

export const stockValue = (item: StockItem) => invTzs(item._invValue, asCarried(item));

export const averageCost = (item: StockItem) => invTzs(item._avgCost, asCarried(item));

export const totalStockValue = (items: readonly StockItem[]) => sumBy(items, stockValue);
