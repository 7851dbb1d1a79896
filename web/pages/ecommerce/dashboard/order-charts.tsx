/*
 * Draws the order charts of the dashboard from one list of orders: revenue and order counts by
 * day, revenue by month, and bars by status. The orders come in as a prop, the series come from
 * store-figures.ts, and the periods of each series supply the axis labels, so that labels and
 * values keep the same length and order.
 */
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { formatCalendarDate, formatMonth, monthName } from '#core/time/dates.ts';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { LineChart } from '#ui/charts/line-chart.tsx';
import { Card } from '#ui/display/card.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { orderStatuses } from '../orders/order-data.ts';
import type { OrderRow } from '../orders/order-row.ts';
import { STORE_WORDS } from '../store-words.ts';
import { countOf, dailySeries, monthlySeries, stands } from './store-figures.ts';

const HEIGHT = 170;

/**
 * Takes a month or a day, since the month sits at the same place in both: '2026-03' and
 * '2026-03-01' each give '03', then 3.
 */
const shortMonth = (period: string) => monthName(Number(period.slice(5, 7)), 'short');

/**
 * The bars share one maximum, the orders that are not cancelled. Of 8 orders with 2 cancelled and
 * 3 pending, the pending bar shows 3 of 6. With no such orders the maximum becomes 1, so it is
 * never zero. A status outside the four listed has no bar, yet still counts towards the maximum.
 */
function StatusBars({ orders }: { orders: readonly OrderRow[] }) {
  return (
    <Card title={lang('Order Status', 'Hali ya Oda')}>
      {['pending', 'processing', 'shipped', 'delivered'].map((status) => {
        const { label, tone } = orderStatuses.look(status);
        const count = countOf(orders, status);
        return (
          <Progress
            key={status}
            label={label}
            tone={tone}
            value={count}
            max={orders.filter(stands).length || 1}
            detail={formatNumber(count)}
          />
        );
      })}
    </Card>
  );
}

export function OrderCharts({ orders }: { orders: readonly OrderRow[] }) {
  const [days, months] = [dailySeries(orders, today()), monthlySeries(orders, today())];
  // Shared by both daily charts. `Number` drops the leading zero of the day, so '2026-03-01' is
  // labelled 1 and the short month, while the full label keeps the whole date.
  const byDay = {
    height: HEIGHT,
    labels: days.periods.map((day) => `${Number(day.slice(8))} ${shortMonth(day)}`),
    fullLabels: days.periods.map((day) => formatCalendarDate(day)),
  };
  const revenue = lang('Revenue', 'Mapato');
  const noRevenue = lang('No revenue data yet — orders will appear here', 'Bado hakuna mapato — oda zitaonekana hapa');
  const titles = {
    revenue: lang('Revenue, last 30 days', 'Mapato, siku 30 zilizopita'),
    orders: lang('Orders, last 30 days', 'Oda, siku 30 zilizopita'),
    months: lang('Sales by month', 'Mauzo kwa mwezi'),
  };
  return (
    <Grid>
      <Card title={titles.revenue}>
        <LineChart
          {...byDay}
          label={titles.revenue}
          series={[{ name: revenue, values: days.revenue }]}
          empty={noRevenue}
        />
      </Card>
      <Card title={titles.orders}>
        <BarChart
          {...byDay}
          label={titles.orders}
          series={[{ name: STORE_WORDS.orders(), values: days.counts, color: 'var(--success)' }]}
          format={formatNumber}
          empty={lang('No order data yet', 'Bado hakuna takwimu za oda')}
        />
      </Card>
      <Card title={titles.months}>
        <BarChart
          label={titles.months}
          height={HEIGHT}
          labels={months.periods.map(shortMonth)}
          fullLabels={months.periods.map((month) => formatMonth(month))}
          series={[{ name: revenue, values: months.revenue }]}
          empty={noRevenue}
        />
      </Card>
      <StatusBars orders={orders} />
    </Grid>
  );
}
