import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { orders } from '../orders/order-data.ts';
import { products } from '../products/product-data.ts';
import { STORE_WORDS } from '../store-words.ts';
import { countOf, revenueOf } from './store-figures.ts';

export function figures(): HomeFigures {
  const pending = orders.data && countOf(orders.data, 'pending');
  return {
    headline: { label: lang('Revenue', 'Mapato'), value: orders.data && formatMoney(revenueOf(orders.data)) },
    pill: {
      label: lang('Pending orders', 'Oda zinazosubiri'),
      value: orders.data && formatNumber(pending),
      tone: pending ? 'warn' : 'pos',
    },
    ticker: [
      { label: STORE_WORDS.orders(), value: orders.data && formatNumber(orders.data.length) },
      { label: STORE_WORDS.products(), value: products.data && formatNumber(products.data.length) },
    ],
  };
}
