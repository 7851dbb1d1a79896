/*
 * Lays out the dashboard of the chosen fiscal year: headline cards, a twelve-month chart beside a
 * list of ratios, then tables of categories and customers. Two resources in yearFigures feed it:
 * books, the accounting snapshot, and executive, the reporting service's figures. The cards read
 * them for themselves while rendering, so View passes no figures down and one card can fill before
 * another. Margins that the ledger can give are worked out by computeKPIs, and the other ratios
 * come ready-made from the service.
 */
import { sumBy } from '#contract/money.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import type { CategoryFigures, CustomerFigures } from '#contract/reporting/executive-dashboard.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { getRevenueBreakdown } from '#features/financial-data/breakdowns.ts';
import { computeKPIs } from '#features/financial-data/financial-kpis.ts';
import { MonthlyResultsChart } from '#features/financial-data/monthly-results-chart.tsx';
import type { AccountingSnapshot } from '#features/financial-data/snapshot.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { Table } from '#ui/table/table.tsx';
import { yearFigures } from '../chosen-year.ts';
import { YearScreen } from '../year-screen.tsx';
import { HeadCards } from './head-cards.tsx';
import { yearOnYearColumn } from './year-on-year.ts';

/**
 * Expects a number already in percent, not a fraction: 41.6 becomes "42%", while 0.416 would
 * become "0%".
 */
const percent = (value: number) => `${Math.round(value)}%`;
/**
 * Rounds before counting, so that singular or plural agrees with the number on show: 1.2 is
 * counted as 1. The Swahili noun comes first and stays the same for every count.
 */
const days = (count: number) => lang(counted(Math.round(count), 'day'), `Siku ${Math.round(count)}`);
const times = (ratio: number) => `${formatNumber(ratio, 2)}×`;

function KeyMetrics() {
  const { books, executive } = yearFigures.value;
  // The two sources load separately. While either is absent, its side is undefined and the
  // optional chaining below hands fact an undefined value instead of throwing.
  const kpis = books.data && computeKPIs(books.data);
  const metrics = executive.data?.metrics;
  // Compares with null rather than testing truth, so a real zero is still formatted: a net margin
  // of 0 shows as "0%". Null and undefined give false in place of text.
  const fact = (label: string, value: number | null | undefined, format: (value: number) => string) => ({
    label,
    value: value != null && format(value),
  });
  return (
    <Card title={lang('Key Metrics', 'Takwimu Muhimu')}>
      <Facts
        layout="rows"
        facts={[
          fact(lang('Gross margin', 'Kiwango cha faida ghafi'), kpis?.grossMarginPercent, percent),
          fact(lang('Operating margin', 'Kiwango cha faida ya uendeshaji'), kpis?.operatingMarginPercent, percent),
          fact(lang('Net margin', 'Kiwango cha faida halisi'), metrics?.netMarginPercent, percent),
          fact(lang('Days sales outstanding', 'Muda wa wateja kulipa'), metrics?.daysSalesOutstanding, days),
          fact(lang('Payable days', 'Muda wa kulipa wasambazaji'), metrics?.payableDays, days),
          fact(lang('Current ratio', 'Uwiano wa ukwasi'), metrics?.currentRatio, times),
          fact(lang('Debt to equity', 'Madeni kwa mtaji'), metrics?.debtToEquity, times),
          fact(lang('Invoices collected', 'Ankara zilizolipwa'), metrics?.collectionRatePercent, percent),
        ]}
      />
    </Card>
  );
}

/**
 * Shapes the ledger's revenue slices like the service's categories, so that one set of columns
 * serves both sources. Shares are taken of the sum of these same slices. The null yoyChange makes
 * the year-on-year column show a dash.
 */
function categoriesOfBooks(books: AccountingSnapshot): CategoryFigures[] {
  const slices = getRevenueBreakdown(books);
  const total = sumBy(slices, (slice) => slice.value);
  return slices.map(({ label, value }) => ({
    name: label,
    revenue: value,
    sharePct: wholePercentOf(value, total),
    yoyChange: null,
  }));
}

/** The ledger's breakdown holds the table until, or unless, the reporting service answers. */
function TopCategories() {
  // The fallback hangs on ??, so an empty list from the service still counts as an answer: the
  // table then shows its empty text and not the ledger's categories.
  const { books, executive } = yearFigures.value;
  return (
    <Card flush title={lang('Top Categories', 'Makundi Makuu')}>
      <RecordList<CategoryFigures>
        source={executive.data?.categories ?? partOf(books, categoriesOfBooks)}
        rowKey={(category) => category.name}
        search={false}
        pageSize={10}
        columns={[
          textColumn(WORDS.category(), (category) => shownAccountName(category.name)),
          amountColumn(lang('Revenue', 'Mapato'), (category) => category.revenue),
          yearOnYearColumn(),
          numberColumn(lang('Share', 'Sehemu'), (category) => category.sharePct, { format: percent }),
        ]}
        empty={lang('No category data yet.', 'Bado hakuna data ya makundi.')}
      />
    </Card>
  );
}

/**
 * Unlike the categories, customers have no substitute from the ledger, so the table is drawn by
 * Loaded from the executive resource alone.
 */
function TopCustomers() {
  return (
    <Card flush title={lang('Top Customers', 'Wateja Wakubwa')}>
      <Loaded resource={yearFigures.value.executive}>
        {({ customers }) => (
          <Table<CustomerFigures>
            cards
            rows={customers}
            columns={[
              textColumn(WORDS.customer(), (customer) => customer.name, { strong: true }),
              amountColumn(lang('Revenue', 'Mapato'), (customer) => customer.revenue),
              numberColumn(lang('Invoices', 'Ankara'), (customer) => customer.invoiceCount),
              numberColumn(lang('Paid', 'Imelipwa'), (customer) => customer.paymentRate, {
                format: percent,
                // A fixed tone: the colour marks the column and does not grade the rate.
                tone: () => 'success',
              }),
            ]}
            empty={lang('No customer data yet.', 'Bado hakuna data ya wateja.')}
          />
        )}
      </Loaded>
    </Card>
  );
}

/**
 * Each card deals with loading and failure by itself, which is why the chart has its own Loaded
 * here instead of one around the whole page. YearScreen brings the year picker that decides what
 * yearFigures holds.
 */
export function View() {
  return (
    <YearScreen title={lang('Executive Overview', 'Muhtasari wa Uongozi')}>
      <HeadCards />
      <Grid columns="main-side">
        <Card title={lang('Twelve Months', 'Miezi Kumi na Miwili')}>
          <Loaded
            resource={yearFigures.value.executive}
            failed={lang('Failed to load dashboard', 'Imeshindikana kupakia dashibodi')}
          >
            {({ months }) => <MonthlyResultsChart months={months} />}
          </Loaded>
        </Card>
        <KeyMetrics />
      </Grid>
      <Grid align="start">
        <TopCategories />
        <TopCustomers />
      </Grid>
    </YearScreen>
  );
}
