/*
 * Shows four cards of order figures above the dashboard's queues. All four take their numbers from
 * one derived resource, so they cannot disagree about which orders were counted, and each card
 * picks only the figures it needs.
 */
import { CalendarClock, Hourglass, ShoppingCart, Wallet } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { purchaseOrders } from '#features/purchase-orders/order-requests.ts';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { inMillions, orderFigures } from './order-figures.ts';

/**
 * The day is asked for inside the callback, so overdue orders are judged by the date of the
 * calculation and not by the date the module was loaded.
 */
const figures = partOf(purchaseOrders, (orders) => orderFigures(orders, today()));

/**
 * The total value appears twice. For 2,600,000 the first card's caption says TSh 3M, and the last
 * card shows the same rounded figure with the full amount beneath it.
 */
export function OrderKpis() {
  return (
    <KpiStrip>
      <LoadedKpi
        label={lang('Open orders', 'Oda zilizo wazi')}
        icon={ShoppingCart}
        resource={figures}
        figures={({ open, totalValue }) => ({
          value: formatNumber(open),
          caption: lang(`${inMillions(totalValue)} total value`, `Thamani ya ${inMillions(totalValue)}`),
        })}
      />
      <LoadedKpi
        label={lang('Pending approval', 'Zinasubiri idhini')}
        icon={Hourglass}
        tone="warning"
        resource={figures}
        figures={({ pending }) => ({ value: formatNumber(pending), caption: lang('Still drafts', 'Bado ni rasimu') })}
      />
      <LoadedKpi
        label={lang('Overdue deliveries', 'Zilizochelewa kuletwa')}
        icon={CalendarClock}
        tone="danger"
        resource={figures}
        figures={({ overdue }) => ({
          value: formatNumber(overdue),
          caption: lang('Past the expected day', 'Zimepita siku iliyotarajiwa'),
        })}
      />
      <LoadedKpi
        label={lang('Value on order', 'Thamani ya oda')}
        icon={Wallet}
        tone="highlight"
        resource={figures}
        figures={({ totalValue }) => ({ value: inMillions(totalValue), caption: formatMoney(totalValue) })}
      />
    </KpiStrip>
  );
}
