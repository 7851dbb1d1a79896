/*
 * Shows key figures and four kinds of chart from one small set of fixed numbers. The line and bar
 * charts draw the same two series, and the key figures reuse those arrays as their small trends.
 * The texts on the cards are typed by hand, so they have to be changed together with the numbers.
 */
import { Banknote, Receipt, TrendingUp, Users } from 'lucide-preact';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { DonutChart } from '#ui/charts/donut-chart.tsx';
import { Gauge } from '#ui/charts/gauge.tsx';
import { LineChart } from '#ui/charts/line-chart.tsx';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Grid } from '#ui/screen/layout.tsx';

/**
 * Labels and values are matched by position, so this list and the two below need the same length.
 */
const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun'];
/**
 * June against May is 14.8 / 11.1, about 1.33, which is the 33% on the revenue card.
 */
const REVENUE = [8.2e6, 9.6e6, 7.9e6, 12.4e6, 11.1e6, 14.8e6];
/**
 * March is the one month in which expenses, 8.4 million, exceed revenue, 7.9 million. June leaves
 * 14.8 - 9.3 = 5.5 million of profit, a margin of about 37%.
 */
const EXPENSES = [6.1e6, 6.9e6, 8.4e6, 7.7e6, 8.2e6, 9.3e6];
const SERIES = [
  { name: 'Revenue', values: REVENUE, color: 'var(--success)' },
  { name: 'Expenses', values: EXPENSES, color: 'var(--danger)' },
];
/**
 * The parts add up to 9.3 million, the same as June's expenses.
 */
const SPENDING = [
  { label: 'Stock', value: 5.1e6 },
  { label: 'Salaries', value: 2.9e6 },
  { label: 'Rent', value: 1.3e6 },
];

export function Showcase() {
  return (
    <>
      <KpiStrip>
        <KpiCard
          label="Revenue"
          value="TSh 14.8M"
          tone="success"
          icon={Banknote}
          series={REVENUE}
          change={{ text: '33%', direction: 'up' }}
          caption="on May"
        />
        <KpiCard
          label="Expenses"
          value="TSh 9.3M"
          tone="danger"
          icon={Receipt}
          series={EXPENSES}
          caption="This month"
        />
        <KpiCard label="Profit" value="TSh 5,500,000" tone="highlight" icon={TrendingUp} caption="37% margin" />
        <KpiCard label="Employees" icon={Users} caption="Could not load" />
      </KpiStrip>
      <Grid>
        <Card title="Lines">
          <LineChart label="Trend by month" labels={MONTHS} series={SERIES} />
        </Card>
        <Card title="Bars">
          <BarChart label="Totals by month" labels={MONTHS} series={SERIES} />
        </Card>
        <Card title="Donut">
          <DonutChart label="Spending" segments={SPENDING} />
        </Card>
        <Card title="Gauge">
          <Gauge label="SUCCESS RATE" value={86} />
        </Card>
      </Grid>
    </>
  );
}
