/*
 * Draws daily spend as a line chart in a single currency, which `trendCurrency` picks from the
 * totals. Each day gives its amount in that currency, or 0 if it has none, so the line keeps one
 * point per day.
 */
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { LineChart } from '#ui/charts/line-chart.tsx';
import { Card } from '#ui/display/card.tsx';
import { formatCompact } from '../frame/ads-money.ts';
import { dayLabel } from './figure-period.ts';
import { type Insights, trendCurrency } from './figures.ts';

export function SpendTrend({ insights: { totals, days } }: { insights: Insights }) {
  // The title, the values and their format share this one code.
  const currency = trendCurrency(totals);
  const title = lang(`Daily spend (${currency})`, `Matumizi ya kila siku (${currency})`);
  return (
    <Card title={title}>
      <LineChart
        label={title}
        labels={days.map(({ date }) => dayLabel(date))}
        series={[{ name: lang('Spend', 'Matumizi'), values: days.map(({ spends }) => spends[currency] ?? 0) }]}
        format={(amount) => formatMoney(amount, currency)}
        formatAxis={formatCompact}
        empty={lang(
          'No figures yet. They appear once a campaign has run.',
          'Bado hakuna takwimu. Zitaonekana kampeni ikishaanza.',
        )}
      />
    </Card>
  );
}
