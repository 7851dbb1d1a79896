/*
 * Draws monthly revenue, expenses and profit as a grouped bar chart. Labels and series are all
 * mapped from the same `months` array, so they line up by position, and the order of the array is
 * the order on the chart.
 */
import type { MonthFigures } from '#contract/reporting/executive-dashboard.ts';
import { lang } from '#core/language.ts';
import { formatMonth, monthName } from '#core/time/dates.ts';
import { BarChart } from '#ui/charts/bar-chart.tsx';

export function monthLabels(months: readonly MonthFigures[]) {
  // The month number is cut out of the text: '2024-03' gives '03', then 3, then its short name.
  return {
    labels: months.map(({ month }) => monthName(Number(month.slice(5, 7)), 'short')),
    fullLabels: months.map(({ month }) => formatMonth(month)),
  };
}

/** Revenue, expenses and profit side by side. A loss hangs below the line. */
export function MonthlyResultsChart({
  months,
  format,
}: {
  months: readonly MonthFigures[];
  format?: (amount: number) => string;
}) {
  // Profit is not read but worked out: revenue of 100 and expenses of 130 give a bar of -30.
  return (
    <BarChart
      label={lang('Revenue and expenses by month', 'Mapato na matumizi kwa mwezi')}
      {...monthLabels(months)}
      format={format}
      series={[
        { name: lang('Revenue', 'Mapato'), values: months.map((month) => month.revenue), color: 'var(--success)' },
        { name: lang('Expenses', 'Matumizi'), values: months.map((month) => month.expenses), color: 'var(--danger)' },
        {
          name: lang('Profit', 'Faida'),
          values: months.map((month) => month.revenue - month.expenses),
          color: 'var(--info)',
        },
      ]}
    />
  );
}
