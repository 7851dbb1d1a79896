/*
 * Shows the ads report on screen and sends the same report out as CSV or print. View joins the
 * insights with the campaign list and builds one AdsReport, which the cards, the breakdown and
 * both exports share. totalsOf and panesOf shape it for screen and paper alike, while the CSV
 * takes its rows straight from the model. The chosen pane lives in a module-level signal, so it
 * outlasts a remount of the page.
 */
import { signal } from '@preact/signals';
import { Download, Printer } from 'lucide-preact';
import { MINUTE_MS } from '#contract/durations.ts';
import { dotted } from '#core/dotted.ts';
import { saveCsv } from '#core/files/csv.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { companyName } from '#core/session/session-store.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { periodLabel } from '#ui/period/period-options.ts';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { activeClient, campaigns } from '../ads-data.ts';
import { AllStats } from '../figures/all-stats.tsx';
import { dateRange, rangeLabel, useInsightsInView } from '../figures/figure-period.ts';
import { isInView, metricCatalogue, scopeCurrency } from '../figures/figure-scope.ts';
import { costPerResultWord, resultsWord } from '../figures/results.ts';
import { ScopeFilters } from '../figures/scope-filters.tsx';
import { SpendTrend } from '../figures/spend-trend.tsx';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { PlatformMark } from '../frame/marks.tsx';
import { type AdsReport, buildReport, reportCsvRows, reportFileName } from './report-model.ts';

/**
 * These limits apply to the panes on screen and on paper; the CSV export does not pass through
 * them and keeps the full lists.
 */
const MOST_CAMPAIGNS = 20;
const MOST_DAYS = 31;

/**
 * Holds the value of a pane and not its position, because the day pane is sometimes absent.
 */
const chosenPane = signal('platform');

/**
 * View uses each label as the key of its card, so the labels must differ from one another. Results
 * are left out here: the screen gives them a paragraph and print adds them itself.
 */
const totalsOf = ({ totals }: AdsReport) => [
  { label: ADS_WORDS.spend(), value: totals.spendLabel },
  { label: ADS_WORDS.impressions(), value: formatNumber(totals.impr) },
  { label: ADS_WORDS.clicks(), value: formatNumber(totals.clicks) },
  { label: 'CTR', value: `${totals.ctr}%` },
  { label: costPerResultWord(), value: totals.cpr },
  { label: 'ROAS', value: totals.roas },
];

/** The breakdowns, for the screen and for paper. */
function panesOf({ platforms, campaigns: ranked, daily }: AdsReport) {
  // The model has already sorted campaigns by impressions, so the first 20 are the most shown
  // ones.
  const top = ranked.slice(0, MOST_CAMPAIGNS);
  // Expects days from oldest to newest: the slice keeps the last 31 and the reversal puts the
  // newest on top. Of 40 days the first 9 are dropped, and the note says so. Both steps work on
  // copies, so report.daily keeps its order for the CSV.
  const byDay = {
    value: 'day',
    title: lang('By day', 'Kwa siku'),
    note: daily.length > MOST_DAYS ? lang('latest 31 days shown', 'siku 31 za karibuni zinaonyeshwa') : '',
    headers: [WORDS.date(), ADS_WORDS.spend(), resultsWord(), ADS_WORDS.impressions(), ADS_WORDS.clicks()],
    rows: daily
      .slice(-MOST_DAYS)
      .toReversed()
      .map((row) => [
        formatCalendarDate(row.date),
        row.spendLabel,
        row.results,
        formatNumber(row.impr),
        formatNumber(row.clicks),
      ]),
  };
  // Headers and cells match by position alone, in the table and on paper, so a column must be
  // added to both at the same place. The day pane is left out when there are no days, and its tab
  // goes with it.
  return [
    {
      value: 'platform',
      title: lang('By platform', 'Kwa jukwaa'),
      note: '',
      headers: [
        ADS_WORDS.platform(),
        ADS_WORDS.spend(),
        ADS_WORDS.impressions(),
        ADS_WORDS.clicks(),
        'CTR',
        resultsWord(),
        costPerResultWord(),
      ],
      rows: platforms.map((row) => [
        row.name,
        row.spendLabel,
        formatNumber(row.impr),
        formatNumber(row.clicks),
        `${row.ctr}%`,
        row.results,
        row.cpr,
      ]),
    },
    {
      value: 'campaign',
      title: lang('By campaign', 'Kwa kampeni'),
      note: `${lang('Top', 'Bora')} ${top.length}`,
      headers: [
        ADS_WORDS.campaign(),
        ADS_WORDS.platform(),
        ADS_WORDS.spend(),
        resultsWord(),
        costPerResultWord(),
        'ROAS',
      ],
      rows: top.map((row) => [row.name, row.platform, row.spendLabel, row.results, row.cpr, row.roas]),
    },
    ...(daily.length > 0 ? [byDay] : []),
  ];
}

function Breakdown({ report }: { report: AdsReport }) {
  const panes = panesOf(report);
  // The remembered pane can be missing from this report, as 'day' is when there are no days. The
  // first pane then stands in, while the signal keeps the choice for a later report that has it.
  const pane = panes.find(({ value }) => value === chosenPane.value) ?? panes[0];
  const title = lang('Breakdown', 'Mchanganuo');
  // panesOf returns at least the platform and campaign panes, so a pane is found in practice; the
  // check narrows the type for the lines below.
  if (!pane) return null;
  return (
    <Card title={title} description={pane.note}>
      <Stack>
        <Tabs
          label={title}
          options={panes.map(({ value, title: label }) => ({ value, label }))}
          value={pane.value}
          onChange={(value) => (chosenPane.value = value)}
        />
        <Table
          cards
          key={pane.value}
          label={pane.title}
          rows={pane.rows}
          columns={pane.headers.map((header, index) =>
            textColumn<string[]>(header, (row) => row[index], index ? { align: 'end' } : { strong: true }),
          )}
          empty={lang('No figures in this period.', 'Hakuna takwimu katika kipindi hiki.')}
        />
      </Stack>
    </Card>
  );
}

function PlatformStats({ report }: { report: AdsReport }) {
  // Spend in one currency is enough to count, so a platform that cost money without gaining
  // impressions still appears.
  const active = report.platforms.filter(
    ({ impr, figures }) => impr > 0 || Object.values(figures.spends).some(Boolean),
  );
  // Without the metric catalogue the whole card is left out, even if platforms have figures; the
  // rest of the report does not wait for it.
  if (active.length === 0 || !metricCatalogue.data) return null;
  return (
    <Card
      title={lang('Platform stats', 'Takwimu za majukwaa')}
      description={lang('everything each platform reports', 'yote ambayo kila jukwaa huripoti')}
    >
      <Grid gap="large" align="start">
        {active.map(({ key, name, results, cpr, figures }) => (
          <Stack key={key} id={`stats-${key}`}>
            <Row>
              <PlatformMark platform={key} />
              <strong>{name}</strong>
              <span class="muted">{dotted(results, cpr !== '—' && cpr)}</span>
            </Row>
            <AllStats figures={figures} platform={key} />
          </Stack>
        ))}
      </Grid>
    </Card>
  );
}

async function exportCsv(report: AdsReport): Promise<void> {
  // The toast follows the awaited save, so a save that throws is not announced as exported.
  await saveCsv(reportFileName(report), reportCsvRows(report), { lineEnd: '\n' });
  toast(lang('Report exported', 'Ripoti imepakuliwa'));
}

async function print(report: AdsReport): Promise<void> {
  // Imported on demand, so the printing code is fetched when someone prints and not with the page.
  const { printReport } = await import('#documents/reports/report-actions.ts');
  const moduleLabel = lang('Ads Manager', 'Usimamizi wa Matangazo');
  // The letterhead is the agency's, so the title says whose ads these are.
  const title = dotted(lang('Ads Manager Report', 'Ripoti ya Matangazo'), report.scope);
  // Uses totalsOf and panesOf as the screen does, so a change to either shows up on paper too. The
  // results are appended because totalsOf has none.
  await printReport({
    config: { idPrefix: 'ads', moduleLabel, managementTitle: title, defs: [] },
    report: {
      title,
      kpis: [...totalsOf(report), { label: resultsWord(), value: report.totals.results }],
      // Paper shows no more than the screen, and must say so too.
      sections: panesOf(report).map((pane) => ({ ...pane, title: dotted(pane.title, pane.note) })),
    },
    coverage: periodLabel(dateRange()),
  });
}

export function View() {
  const [insights, listed] = [useInsightsInView(), campaigns()];
  useFresh(listed, MINUTE_MS);
  // Insights are required but the campaign list is not: without it the campaign breakdown is
  // empty, while totals, platforms and days still come from the insights. The raw insights travel
  // beside the report because SpendTrend draws from them.
  const source = joined(
    [insights, listed],
    () =>
      insights.data && {
        insights: insights.data,
        report: buildReport({
          insights: insights.data,
          campaigns: listed.data?.filter(isInView) ?? [],
          catalogue: metricCatalogue.data,
          zeroCurrency: scopeCurrency(),
          scope: activeClient.value?.name ?? companyName(),
          rangeLabel: rangeLabel(),
        }),
      },
  );
  // Wraps print and exportCsv in one check, since their buttons can be pressed before there are
  // figures. In that case an error toast appears and neither action runs.
  const withReport = (use: (report: AdsReport) => Promise<void>) => () =>
    source.data
      ? use(source.data.report)
      : toast(lang('There are no figures to report yet.', 'Bado hakuna takwimu za kuripoti.'), 'error');
  // The filters stay outside Loaded, so the scope and dates can still be changed while figures are
  // loading or could not be read.
  return (
    <Screen
      title={WORDS.reports()}
      description={lang(
        'Cross-platform performance report — spend, results, CPR & ROAS with daily trend. Filter by date, then export CSV or print a branded PDF.',
        'Ripoti ya majukwaa yote — matumizi, matokeo, CPR na ROAS pamoja na mwenendo wa kila siku. Chuja kwa tarehe, kisha pakua CSV au chapisha PDF.',
      )}
      mainAction={{ label: lang('Print / PDF', 'Chapisha / PDF'), icon: Printer, run: withReport(print) }}
      moreActions={[{ label: lang('Export CSV', 'Pakua CSV'), icon: Download, run: withReport(exportCsv) }]}
    >
      <ScopeFilters withDates />
      <Loaded resource={source}>
        {(shown) =>
          shown && (
            <>
              <KpiStrip compact>
                {totalsOf(shown.report).map((total) => (
                  <KpiCard key={total.label} {...total} />
                ))}
              </KpiStrip>
              <p>
                <strong>{resultsWord()}:</strong> {shown.report.totals.results}
              </p>
              <SpendTrend insights={shown.insights} />
              <Breakdown report={shown.report} />
              <PlatformStats report={shown.report} />
            </>
          )
        }
      </Loaded>
    </Screen>
  );
}
