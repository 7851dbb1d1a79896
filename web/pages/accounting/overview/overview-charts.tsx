/*
 * Draws two cards: one sets revenue against expenses as bars, the other splits expenses into a
 * donut. With a timeframe active, the first card shows a single pair of bars taken from
 * `timeframeBooks`; without one it shows a pair for each month in `monthlySums`. Both routes end
 * in `ResultBars`, which fixes the series names and colours. `Loaded` stands between each resource
 * and its chart, so the drawing functions receive data and not a request state.
 */
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { formatMonth, monthName } from '#core/time/dates.ts';
import { getExpenseBreakdown, loweredExpenses } from '#features/financial-data/breakdowns.ts';
import { computeKPIs } from '#features/financial-data/financial-kpis.ts';
import { canViewReports } from '#features/report-access.ts';
import { Button } from '#ui/actions/button.tsx';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { DonutChart } from '#ui/charts/donut-chart.tsx';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { timeframeBooks } from '../timeframe/timeframe-books.ts';
import { activeRange, timeframeName } from '../timeframe/timeframe.ts';
import { monthlySums } from './overview-ledger.ts';

const MOST_SLICES = 8;

const resultsTitle = () => lang('Revenue vs Expenses', 'Mapato dhidi ya Matumizi');

/**
 * The arrays run in parallel: position i of `revenue`, `expenses` and the labels describes the
 * same pair of bars. The rest parameter gathers both `labels` and `fullLabels`.
 */
function ResultBars({
  revenue,
  expenses,
  ...labels
}: {
  revenue: number[];
  expenses: number[];
  labels: string[];
  fullLabels?: string[];
}) {
  return (
    <BarChart
      {...labels}
      label={resultsTitle()}
      series={[
        { name: lang('Revenue', 'Mapato'), values: revenue, color: 'var(--success)' },
        { name: lang('Expenses', 'Matumizi'), values: expenses, color: 'var(--danger)' },
      ]}
    />
  );
}

/** One pair of bars, from the same statements as the cards, so that the two agree. */
function PeriodBars() {
  return (
    <Loaded resource={timeframeBooks.value}>
      {(books) => {
        // A period is charted as a series of one: revenue 500 and expenses 300 become `[500]` and
        // `[300]` under one label.
        const { revenue, totalExpenses } = computeKPIs(books);
        return <ResultBars labels={[timeframeName()]} revenue={[revenue]} expenses={[totalExpenses]} />;
      }}
    </Loaded>
  );
}

/**
 * Months arrive as year and month, such as `2024-03`: `slice(5)` leaves `03`, which becomes 3 and
 * then a short month name. The full labels are made from the uncut text.
 */
function MonthlyBars() {
  return (
    <Loaded resource={monthlySums.value}>
      {({ months, revenue, expenses }) => (
        <ResultBars
          labels={months.map((month) => monthName(Number(month.slice(5)), 'short'))}
          fullLabels={months.map((month) => formatMonth(month))}
          revenue={revenue}
          expenses={expenses}
        />
      )}
    </Loaded>
  );
}

/**
 * The description and the chart test the same `activeRange`, so the words under the title must
 * change together with the choice of bars. The report button is left out for a member who may not
 * view finance reports.
 */
export function ResultsCard() {
  return (
    <Card
      title={resultsTitle()}
      description={
        <span id="revExpRangeLabel">
          {activeRange.value ? timeframeName() : lang('Last 12 months', 'Miezi 12 iliyopita')}
        </span>
      }
      actions={
        canViewReports('finance') && (
          <Button variant="link" onClick={() => showSection('rpt:pnl')}>
            {lang('View report ↗', 'Ona ripoti ↗')}
          </Button>
        )
      }
    >
      {activeRange.value ? <PeriodBars /> : <MonthlyBars />}
    </Card>
  );
}

/**
 * Slices, deductions and the total in the centre are worked out from the same `profitLoss`, so
 * they describe one period.
 */
export function ExpenseBreakdownCard() {
  const title = lang('Expense Breakdown', 'Mchanganuo wa Matumizi');
  return (
    <Card title={title} description={timeframeName()}>
      <Loaded resource={timeframeBooks.value}>
        {({ profitLoss }) => (
          <DonutChart
            label={title}
            // Without the accounts, whose balances of all time would stand in for a period that had no expenses.
            segments={getExpenseBreakdown({ profitLoss }).map(({ label, value }) => ({ label, value }))}
            deductions={loweredExpenses({ profitLoss })}
            limit={MOST_SLICES}
            centerText={formatMoney(computeKPIs({ profitLoss }).totalExpenses)}
            empty={lang('No expenses in this period', 'Hakuna matumizi katika kipindi hiki')}
          />
        )}
      </Loaded>
    </Card>
  );
}
