/*
 * Gives the home page its procurement headline, pill and ticker, worked out from the purchase
 * orders already in memory. It starts no read itself.
 */
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { purchaseOrders } from '#features/purchase-orders/order-requests.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { orderFigures } from './order-figures.ts';

export function figures(): HomeFigures {
  // Undefined until the orders are there. The labels then stand without values, and the pill has
  // the same tone as when nothing is overdue.
  const known = purchaseOrders.data && orderFigures(purchaseOrders.data, today());
  return {
    headline: { label: lang('Value on order', 'Thamani ya oda'), value: known && formatMoney(known.totalValue) },
    pill: {
      label: lang('Overdue deliveries', 'Zilizochelewa kuletwa'),
      value: known && formatNumber(known.overdue),
      tone: known?.overdue ? 'warn' : 'pos',
    },
    ticker: [
      { label: lang('Open orders', 'Oda zilizo wazi'), value: known && formatNumber(known.open) },
      { label: lang('Pending approval', 'Zinasubiri idhini'), value: known && formatNumber(known.pending) },
      { label: lang('Owed on orders', 'Deni la oda'), value: known && formatMoney(known.owed) },
    ],
  };
}
