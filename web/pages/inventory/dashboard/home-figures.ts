/*
 * Supplies the inventory figures for the home page from the same shared data as the dashboard, so
 * the two agree. Values stay undefined until their source has loaded.
 */
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { catalog, lowProductIds } from '../catalog/inventory-data.ts';
import { totalStockValue } from '../catalog/item-money.ts';

export function figures(): HomeFigures {
  const [items, low] = [catalog.data, lowProductIds.value];
  const outOfStock = items?.stocked.filter((item) => item._qtyOnHand <= 0);
  // The pill's tone is "pos" both for an empty low set and for one not yet loaded; only its value
  // tells them apart.
  return {
    headline: {
      label: lang('Stock value', 'Thamani ya stoki'),
      value: items && formatMoney(totalStockValue(items.stocked)),
    },
    pill: {
      label: lang('Low stock', 'Stoki iliyopungua'),
      value: low && formatNumber(low.size),
      tone: low?.size ? 'warn' : 'pos',
    },
    ticker: [
      { label: lang('Products', 'Bidhaa'), value: items && formatNumber(items.products.length) },
      { label: lang('Out of stock', 'Zilizoisha'), value: outOfStock && formatNumber(outOfStock.length) },
    ],
  };
}
