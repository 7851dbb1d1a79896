/*
 * Works out the plant's key figures from the shared orders, products and sales, and arranges them
 * for the home screen. keyFigures gives them by name, and figures sorts the same set into
 * headline, pill and ticker.
 */
import { today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { tradePlace } from '../../frame/records-place.ts';
import { orders, products, sales } from '../factory-data.ts';
import { countOrders } from '../orders/order-terms.ts';

/** A figure is absent until its list has loaded. */
export function keyFigures() {
  const counts = orders.data && countOrders(orders.data, Date.now());
  const day = today();
  // The sum below is of what was paid, not of what was sold. A loaded list without sales today
  // gives a sum of zero, not an absent figure.
  const soldToday = sales.data?.filter((sale) => sale.day === day);
  return {
    sold: {
      label: lang('Sales today', 'Mauzo ya leo'),
      value: soldToday && moneyText(sumBy(soldToday, ({ paid }) => paid)),
      caption: tradePlace(),
    },
    active: { label: lang('Active orders', 'Oda zinazoendelea'), value: counts?.active.toString() },
    blocked: { label: lang('On hold', 'Zilizosimamishwa'), value: counts?.blocked.toString() },
    dueSoon: { label: lang('Due in 12 hours', 'Mwisho ndani ya saa 12'), value: counts?.dueSoon.toString() },
    products: { label: lang('Items on sale', 'Bidhaa zinazouzwa'), value: products.data?.length.toString() },
  };
}

export function figures(): HomeFigures {
  // What is not taken out by name goes to the ticker in the order of declaration, so a figure
  // added to keyFigures appears there by itself.
  const { sold, active, ...others } = keyFigures();
  return {
    headline: { ...sold, label: dotted(sold.label, sold.caption) },
    pill: { ...active, tone: 'info' },
    ticker: Object.values(others),
  };
}
