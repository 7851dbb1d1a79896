/*
 * Draws the portfolio part of the dashboard: the strip of cards, the two charts and the table by
 * branch. All of it is drawn from the data passed in, with no requests or state here. Labels used
 * in more than one place are small functions, so that cards, charts and columns word the same
 * figure alike in the current language.
 */
import { ShieldAlert, Umbrella, Users, Wallet } from 'lucide-preact';
import { PAR_BUCKETS, type ParBucket } from '#contract/microfinance/loans/loan.ts';
import type { BranchRow, Dashboard } from '#contract/microfinance/reports/portfolio.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatMonth, monthName } from '#core/time/dates.ts';
import { DonutChart } from '#ui/charts/donut-chart.tsx';
import { LineChart } from '#ui/charts/line-chart.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, type KpiCardProps, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { parBuckets, percent } from '../loans/loan-words.ts';
import { branchName } from '../names.ts';
import { counted, KPIS, PROFIT_KPIS } from './work-figures.tsx';

/**
 * Keyed by `ParBucket`, so the compiler asks for a colour whenever a bucket is added. These are
 * theme variables, and the chart follows the theme.
 */
const BUCKET_COLOURS: Record<ParBucket, string> = {
  current: 'var(--success)',
  par1_30: 'var(--warning)',
  par31_90: 'var(--danger)',
  par91_180: 'var(--highlight)',
  par181_360: 'var(--info)',
  parOver360: 'var(--text-subtle)',
};

const portfolioLabel = () => lang('Gross loan portfolio', 'Jumla ya mikopo hai');
const borrowersLabel = () => lang('Active borrowers', 'Wakopaji hai');
const provisionLabel = () => lang('Loss provision', 'Tengo la hasara');
/**
 * Shared by both charts and the branch table, which are empty for the same reason.
 */
const noLoans = () => lang('No loans have been paid out yet.', 'Bado hakuna mikopo iliyotolewa.');

/**
 * The two cards that end the strip when profit is not shown.
 */
function borrowerCards({ portfolio }: Dashboard): KpiCardProps[] {
  return [
    { tone: 'info', icon: Users, label: borrowersLabel(), value: String(portfolio.activeBorrowers) },
    { tone: 'warning', icon: Umbrella, label: provisionLabel(), value: formatMoney(portfolio.requiredProvision) },
  ];
}

/** Where the profit takes the place of borrowers and provision, those two move into the captions. */
export function PortfolioFigures({ data, withProfit }: { data: Dashboard; withProfit: boolean }) {
  // The strip starts with portfolio and risk and ends with either the profit cards or the borrower
  // cards. With profit, the provision replaces PAR 90 as the caption of the risk card, so PAR 90
  // is then not shown.
  const { grossLoanPortfolio, activeLoans, activeBorrowers, par30Ratio, par90Ratio, requiredProvision } =
    data.portfolio;
  const loans = counted(activeLoans, 'loan', 'loans', 'mikopo');
  // Each card's label also serves as its key in the list below, so no two cards may share a label.
  const cards: KpiCardProps[] = [
    {
      tone: 'accent',
      icon: Wallet,
      label: portfolioLabel(),
      value: formatMoney(grossLoanPortfolio),
      caption: withProfit ? `${loans} · ${counted(activeBorrowers, 'borrower', 'borrowers', 'wakopaji')}` : loans,
      series: data.trend.map(({ amount }) => amount),
    },
    {
      tone: par30Ratio > 0 ? 'danger' : 'success',
      icon: ShieldAlert,
      label: lang('Portfolio at risk · 30 days', 'Mikopo hatarini · siku 30'),
      value: percent(par30Ratio),
      caption: withProfit ? `${provisionLabel()}: ${formatMoney(requiredProvision)}` : `PAR 90: ${percent(par90Ratio)}`,
    },
    ...(withProfit ? PROFIT_KPIS.map((key) => KPIS[key](data.figures)) : borrowerCards(data)),
  ];
  return (
    <KpiStrip>
      {cards.map((card) => (
        <KpiCard key={card.label} {...card} />
      ))}
    </KpiStrip>
  );
}

/**
 * Charts the month-end portfolio as a line and the principal owed by lateness as a ring. Both take
 * their data in the order given: the trend as it came, the buckets as `PAR_BUCKETS` lists them.
 */
export function PortfolioCharts({ data: { trend, portfolio } }: { data: Dashboard }) {
  // Used as the card's title and as the chart's own label, so the two match.
  const byLateness = lang('Portfolio by days late', 'Mikopo kwa siku za kuchelewa');
  // The short axis labels take the month from characters 5 and 6 of the text: `2024-03` gives
  // `03`, then 3, then the short name of March. The text must therefore start with a four-digit
  // year, a separator and a two-digit month. The full labels keep the whole month.
  return (
    <Grid id="dash-charts">
      <Card title={portfolioLabel()} description={lang('At the end of each month', 'Mwishoni mwa kila mwezi')}>
        <LineChart
          label={portfolioLabel()}
          labels={trend.map(({ month }) => monthName(Number(month.slice(5, 7)), 'short'))}
          fullLabels={trend.map(({ month }) => formatMonth(month))}
          series={[{ name: portfolioLabel(), values: trend.map(({ amount }) => amount) }]}
          empty={noLoans()}
        />
      </Card>
      <Card title={byLateness} description={lang('Principal still owed', 'Mtaji unaodaiwa')}>
        <DonutChart
          label={byLateness}
          segments={PAR_BUCKETS.map((bucket) => ({
            label: parBuckets.label(bucket),
            value: portfolio.buckets[bucket],
            color: BUCKET_COLOURS[bucket],
          }))}
          empty={noLoans()}
        />
      </Card>
    </Grid>
  );
}

/**
 * One row for each branch in the data. Counts and amounts are marked for a total, but PAR 30 is
 * not: ratios of branches of different size cannot be added up.
 */
export function BranchContribution({ rows }: { rows: BranchRow[] }) {
  const title = lang('By branch', 'Kwa tawi');
  // Named so that the columns can take it as `{ total }`.
  const total = true;
  return (
    <Card id="dash-branches-card" title={title} flush>
      <Table<BranchRow>
        label={title}
        rows={rows}
        cards
        empty={noLoans()}
        columns={[
          textColumn(WORDS.branch(), (row) => branchName(row.branchId), { strong: true }),
          numberColumn(borrowersLabel(), (row) => row.activeBorrowers, { total }),
          amountColumn(portfolioLabel(), (row) => row.grossLoanPortfolio, { total }),
          numberColumn('PAR 30', (row) => row.par30Ratio, {
            format: percent,
            // Above 5 percent the figure turns to danger, while exactly 5 stays plain. The
            // institution-wide card is stricter and does so for anything above 0.
            tone: (row) => row.par30Ratio > 5 && 'danger',
          }),
          amountColumn(lang('Disbursed this month', 'Zilizotolewa mwezi huu'), (row) => row.disbursedMonthAmount, {
            total,
          }),
          amountColumn(lang('Collected this month', 'Makusanyo ya mwezi huu'), (row) => row.collectedMonthAmount, {
            total,
          }),
        ]}
      />
    </Card>
  );
}
