import { useState } from 'preact/hooks';
import type { DayFigures } from '#contract/reporting/executive-dashboard.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate, formatMonth, monthName } from '#core/time/dates.ts';
import type { FinancialKpis } from '#features/financial-data/financial-kpis.ts';
import { payablesScope } from '#features/financial-data/payables-scope.ts';
import { LineChart } from '#ui/charts/line-chart.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { dataOf, Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Skeleton } from '#ui/feedback/skeleton.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { gainTone } from '#ui/theme/tone.ts';
import { fmtTsh, formatDayAndMonth } from './overview-formats.ts';
import type { LiveStock, OverviewProps } from './overview-sources.ts';
import { companyWealth, wealthPeriodPoints, wealthSeries, type WealthPeriod } from './wealth-rules.ts';

function WealthFigures({ books, stock }: { books: FinancialKpis; stock: LiveStock | undefined }) {
  const { inventory, wealth, ifCollected, ownShare } = companyWealth(books, stock?.value);
  const unconverted = lang(
    'Some stock is priced in a currency with no rate available and is counted at face value.',
    'Baadhi ya bidhaa zina bei kwa sarafu isiyo na kiwango cha ubadilishaji, hivyo zimehesabiwa zilivyo.',
  );
  return (
    <Stack gap="small">
      <div id="dash-wealth-value" class="wealth-value" data-tone={gainTone(wealth)}>
        {formatMoney(wealth)}
      </div>
      <Progress
        label={lang('Owned outright', 'Mali isiyo na deni')}
        value={ownShare}
        tone={gainTone(wealth)}
        detail={`${ownShare.toFixed(1)}%`}
      />
      <Facts
        layout="rows"
        facts={[
          { label: lang('Cash & bank', 'Fedha na benki'), value: formatMoney(books.cashBalance) },
          {
            label: lang('Inventory', 'Stoki'),
            value: <span title={stock?.hasUnconverted ? unconverted : undefined}>{formatMoney(inventory)}</span>,
          },
          { label: lang('Fixed assets', 'Mali za kudumu'), value: formatMoney(books.fixedAssets) },
          {
            label: lang('Less payables', 'Toa madeni ya wasambazaji'),
            value: (
              <>
                {formatMoney(books.accountsPayable)}
                <Text block size="small" tone="neutral">
                  {payablesScope()}
                </Text>
              </>
            ),
          },
          { label: lang('Less loans', 'Toa mikopo'), value: formatMoney(books.loans) },
          {
            label: lang('Receivables', 'Madeni ya wateja'),
            value: (
              <>
                {formatMoney(books.accountsReceivable)}
                {books.accountsReceivable > 0 && (
                  <Text block size="small" tone="neutral">
                    → {lang('if collected: ', 'yakikusanywa: ') + fmtTsh(ifCollected)}
                  </Text>
                )}
              </>
            ),
          },
        ]}
      />
    </Stack>
  );
}

function pointLabels(date: string, period: WealthPeriod) {
  if (period === 'monthly') return { short: monthName(Number(date.slice(5, 7)), 'short'), full: formatMonth(date) };
  const prefix = period === 'weekly' ? lang('Week of ', 'Wiki ya ') : '';
  return { short: formatDayAndMonth(date), full: prefix + formatCalendarDate(date) };
}

function WealthChart({ days, period }: { days: DayFigures[]; period: WealthPeriod }) {
  const points = wealthPeriodPoints(days, period);
  const labels = points.map((point) => pointLabels(point.date, period));
  const { netWorthChange, revenue, moneyOut } = wealthSeries(points);
  return (
    <LineChart
      label={lang('Wealth trend', 'Mwenendo wa utajiri')}
      height={250}
      labels={labels.map(({ short }) => short)}
      fullLabels={labels.map(({ full }) => full)}
      format={fmtTsh}
      series={[
        { name: lang('Net Worth Change', 'Mabadiliko ya Thamani'), values: netWorthChange, color: 'var(--success)' },
        { name: lang('Revenue', 'Mapato'), values: revenue, color: 'var(--info)' },
        { name: lang('Money Out', 'Fedha Zilizotoka'), values: moneyOut, color: 'var(--danger)' },
      ]}
      empty={lang('No live history for this period', 'Hakuna historia kwa kipindi hiki')}
    />
  );
}

/** A young company has too few months to draw a line through. */
function fittingPeriod(days = Infinity): WealthPeriod {
  if (days <= 30) return 'daily';
  return days <= 120 ? 'weekly' : 'monthly';
}

export function WealthCard({ sources }: OverviewProps) {
  const [chosen, choose] = useState<WealthPeriod>();
  const period = chosen ?? fittingPeriod(dataOf(sources.trend)?.days.length);
  const stock = dataOf(sources.stock);
  const periods = [
    { value: 'daily', label: lang('Daily', 'Siku') },
    { value: 'weekly', label: lang('Weekly', 'Wiki') },
    { value: 'monthly', label: lang('Monthly', 'Mwezi') },
  ] as const;

  return (
    <Card
      title={lang('Company Wealth', 'Utajiri wa Kampuni')}
      description={lang('What the business owns, less what it owes', 'Mali za biashara baada ya kutoa madeni')}
      actions={
        <Segmented id="dash-wealth-period" label={WORDS.period()} options={periods} value={period} onChange={choose} />
      }
    >
      <div class="wealth-layout">
        <Loaded resource={sources.books} loading={<Skeleton lines={9} />}>
          {(books) => <WealthFigures books={books} stock={stock} />}
        </Loaded>
        <Loaded resource={sources.trend} failed={lang('The trend is unavailable', 'Mwenendo haupatikani')}>
          {({ days }) => <WealthChart days={days} period={period} />}
        </Loaded>
      </div>
    </Card>
  );
}
