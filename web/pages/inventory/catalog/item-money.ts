import { sumBy } from '#contract/money.ts';
import { rateFor } from '#core/exchange-rates.ts';
import type { StockItem } from './stock-item.ts';

/** Restates an amount of an item or a balance in shillings. A currency without a rate counts at face value. */
export function invTzs(amount: number | undefined, { currencyCode }: { currencyCode?: string }): number {
  return (amount ?? 0) * rateFor(currencyCode, 1);
}

export const stockValue = (item: StockItem) => invTzs(item._invValue, item);

export const totalStockValue = (items: readonly StockItem[]) => sumBy(items, stockValue);
