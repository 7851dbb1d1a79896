import { lang } from '#core/language.ts';
import type { FinancialKpis } from '#features/financial-data/financial-kpis.ts';
import { MonthlyResultsChart } from '#features/financial-data/monthly-results-chart.tsx';
import { DonutChart } from '#ui/charts/donut-chart.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { gainTone } from '#ui/theme/tone.ts';
import { fmtTsh } from './overview-formats.ts';
import type { OverviewProps } from './overview-sources.ts';

function YearSoFar({ books }: { books: FinancialKpis }) {
  const margin = (percent: number) => books.revenue > 0 && `${percent.toFixed(1)}%`;
  return (
    <Facts
      layout="rows"
      facts={[
        { label: lang('Revenue', 'Mapato'), value: fmtTsh(books.revenue) },
        { label: 'EBITDA', value: fmtTsh(books.ebitda) },
        { label: lang('Gross margin', 'Kiwango cha faida ghafi'), value: margin(books.grossMarginPercent) },
        {
          label: lang('Operating margin', 'Kiwango cha faida ya uendeshaji'),
          value: margin(books.operatingMarginPercent),
        },
        { label: lang('Owed by customers', 'Madeni ya wateja'), value: fmtTsh(books.accountsReceivable) },
        { label: lang('Owed to suppliers', 'Madeni ya wasambazaji'), value: fmtTsh(books.accountsPayable) },
        { label: lang('Taxes owed', 'Kodi inayodaiwa'), value: fmtTsh(books.taxLiabilities) },
      ]}
    />
  );
}

export function ExecutivePanel({ sources }: OverviewProps) {
  return (
    <Grid id="dash-atab-executive" columns="main-side">
      <Card title={lang('Revenue vs Expenses', 'Mapato na Matumizi')}>
        <Loaded resource={sources.trend}>
          {({ months }) => <MonthlyResultsChart months={months.slice(-6)} format={fmtTsh} />}
        </Loaded>
      </Card>
      <Card title={lang('This Year', 'Mwaka Huu')}>
        <Loaded resource={sources.books}>{(books) => <YearSoFar books={books} />}</Loaded>
      </Card>
    </Grid>
  );
}

function IncomeLines({ books }: { books: FinancialKpis }) {
  return (
    <Facts
      layout="rows"
      facts={[
        { label: lang('Revenue', 'Mapato'), value: fmtTsh(books.revenue) },
        { label: lang('Cost of Sales', 'Gharama za Mauzo'), value: fmtTsh(books.costOfSales) },
        { label: lang('Gross Profit', 'Faida Ghafi'), value: fmtTsh(books.grossProfit), strong: true },
        { label: lang('Operating Expenses', 'Gharama za Uendeshaji'), value: fmtTsh(books.expenses) },
        { label: 'EBITDA', value: fmtTsh(books.ebitda) },
        {
          label: lang('Net Profit', 'Faida Halisi'),
          value: fmtTsh(books.netProfit),
          tone: gainTone(books.netProfit),
          strong: true,
        },
      ]}
    />
  );
}

export function FinancialPanel({ sources }: OverviewProps) {
  const splitTitle = lang('Where the Revenue Went', 'Mapato Yalikokwenda');
  return (
    <Grid id="dash-atab-financial">
      <Card title={lang('Income Statement', 'Taarifa ya Mapato')}>
        <Loaded resource={sources.books}>{(books) => <IncomeLines books={books} />}</Loaded>
      </Card>
      <Card id="dash-pl-donut" title={splitTitle}>
        <Loaded resource={sources.books}>
          {(books) => (
            <DonutChart
              label={splitTitle}
              format={fmtTsh}
              centerText={fmtTsh(books.revenue)}
              centerLabel={lang('REVENUE', 'MAPATO')}
              segments={[
                { label: lang('COGS', 'Gharama za Mauzo'), value: Math.abs(books.costOfSales), color: 'var(--danger)' },
                { label: lang('OpEx', 'Uendeshaji'), value: Math.abs(books.expenses), color: 'var(--warning)' },
                { label: lang('Net Profit', 'Faida Halisi'), value: books.netProfit, color: 'var(--success)' },
              ]}
            />
          )}
        </Loaded>
      </Card>
    </Grid>
  );
}
