/*
 * Shows what the company holds and owes, its cash at each month end and how its spending divides.
 * The balances and the donut are derived from the ledger snapshot in books, the cash line from the
 * months in executive, so either half can appear without the other. Each balance card names one
 * key of the computed KPIs, and largestCosts turns the expense breakdown into a short list of
 * segments.
 */
import { HandCoins, Package, Truck, Wallet, type LucideIcon } from 'lucide-preact';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { getExpenseBreakdown } from '#features/financial-data/breakdowns.ts';
import { fmtCurrency } from '#features/financial-data/figure-formats.ts';
import { computeKPIs, type FinancialKpis } from '#features/financial-data/financial-kpis.ts';
import { monthLabels } from '#features/financial-data/monthly-results-chart.tsx';
import { payablesScope } from '#features/financial-data/payables-scope.ts';
import type { AccountingSnapshot } from '#features/financial-data/snapshot.ts';
import { DonutChart, type DonutSegment } from '#ui/charts/donut-chart.tsx';
import { LineChart } from '#ui/charts/line-chart.tsx';
import { Card } from '#ui/display/card.tsx';
import { KpiStrip, LoadedKpi } from '#ui/display/kpi-card.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { yearFigures } from '../chosen-year.ts';
import { YearScreen } from '../year-screen.tsx';

interface BalanceProps {
  label: string;
  icon: LucideIcon;
  tone: Tone;
  /**
   * A key and not an amount, since the KPIs exist only once the books have loaded; Balance looks
   * the amount up at that point. Being keyof FinancialKpis, a misspelt name fails to compile.
   */
  figure: keyof FinancialKpis;
  caption?: string;
}

/**
 * Takes figure out of the props because it is meant for the lookup here; the rest goes to
 * LoadedKpi unchanged.
 */
function Balance({ figure, ...card }: BalanceProps) {
  return (
    <LoadedKpi
      {...card}
      resource={partOf(yearFigures.value.books, computeKPIs)}
      figures={(kpis) => ({ value: formatMoney(kpis[figure]) })}
    />
  );
}

/**
 * How many costs keep a slice of their own before the remainder is added together.
 */
const NAMED_COSTS = 4;

/** The smaller costs share one slice, so that no two slices have the same colour. */
function largestCosts({ profitLoss }: AccountingSnapshot): DonutSegment[] {
  // Without the accounts, whose balances of all time would stand in for a year that had no costs.
  const costs = getExpenseBreakdown({ profitLoss });
  // With costs of 50, 30, 10, 5, 3 and 2, the first four stay and Other is 3 + 2 = 5. The cut
  // follows the order getExpenseBreakdown returns, so the named costs are the largest only if that
  // list runs from large to small. With four costs or fewer nothing is left to add, yet the Other
  // segment is still in the list.
  const other = sumBy(costs.slice(NAMED_COSTS), (cost) => cost.value);
  return [
    ...costs.slice(0, NAMED_COSTS),
    { label: lang('Other', 'Mengineyo'), value: other, color: 'var(--text-subtle)' },
  ];
}

export function View() {
  const { books, executive } = yearFigures.value;
  // Each of these titles is used twice, as the heading of the card and as the label of the chart
  // inside it, so both stay the same.
  const cashTitle = lang('Cash at Month End', 'Fedha Mwisho wa Mwezi');
  const spendingTitle = lang('Where the Money Goes', 'Fedha Zinakokwenda');
  // The amount in the middle of the donut is totalExpenses, computed from the whole snapshot and
  // not summed from the segments. A change to how largestCosts picks its costs leaves that amount
  // untouched.
  return (
    <YearScreen title={lang('Operations', 'Uendeshaji')}>
      <KpiStrip>
        <Balance label={lang('Cash & bank', 'Fedha na benki')} icon={Wallet} tone="success" figure="cashBalance" />
        <Balance
          label={lang('Owed by customers', 'Madeni ya wateja')}
          icon={HandCoins}
          tone="warning"
          figure="accountsReceivable"
        />
        <Balance
          label={lang('Stock on hand', 'Bidhaa zilizopo')}
          icon={Package}
          tone="info"
          figure="inventoryBook"
          caption={lang('with work in progress', 'pamoja na kazi zinazoendelea')}
        />
        <Balance
          label={lang('Owed to suppliers', 'Madeni ya wasambazaji')}
          icon={Truck}
          tone="danger"
          figure="accountsPayable"
          caption={payablesScope()}
        />
      </KpiStrip>
      <Grid>
        <Card title={cashTitle}>
          <Loaded resource={executive}>
            {({ months }) => (
              <LineChart
                label={cashTitle}
                {...monthLabels(months)}
                series={[{ name: lang('Cash', 'Fedha'), values: months.map((month) => month.cash) }]}
              />
            )}
          </Loaded>
        </Card>
        <Card title={spendingTitle}>
          <Loaded resource={books}>
            {(snapshot) => (
              <DonutChart
                label={spendingTitle}
                segments={largestCosts(snapshot)}
                format={fmtCurrency}
                centerText={fmtCurrency(computeKPIs(snapshot).totalExpenses)}
              />
            )}
          </Loaded>
        </Card>
      </Grid>
    </YearScreen>
  );
}
