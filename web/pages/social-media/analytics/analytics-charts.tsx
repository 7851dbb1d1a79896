/*
 * Draws the charts and the account table of the analytics page from one Figures object. Reach,
 * audience growth and the best posting times are worked out for the chosen period from posts and
 * snapshots. The engagement gauge, the donut and the table use the account totals as the networks
 * report them, which this code doesn't limit to the period. A chart with nothing to show gives way
 * to a short text.
 */
import { inPeriod } from '#contract/ledger/report-period.ts';
import { sumBy } from '#contract/money.ts';
import { providerLabel } from '#contract/social-media/connection.ts';
import { type AccountStats, engagementsIn } from '#contract/social-media/post.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { BarChart } from '#ui/charts/bar-chart.tsx';
import { NoChartData } from '#ui/charts/chart-frame.tsx';
import { DonutChart } from '#ui/charts/donut-chart.tsx';
import { Gauge } from '#ui/charts/gauge.tsx';
import { LineChart } from '#ui/charts/line-chart.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { ProviderIcon, providerLook } from '../connections/providers.tsx';
import { effectiveDate, postDay } from '../posts/post-rules.ts';
import { daysOf, engagementOf, runningTotals } from './analytics-rules.ts';
import { Heatmap } from './heatmap.tsx';
import { dailySeries, type Figures, growthIn, reachIn } from './kpi-cards.tsx';

const noData = () => lang('No data yet', 'Bado hakuna takwimu');
const asCount = (value: number) => formatNumber(value);

/**
 * The rate is a percentage, and each bound belongs to the better verdict: 1.9 is low, 2 and 4.9
 * are average, 5 is excellent.
 */
function verdictOn(rate: number): [Tone, string] {
  if (rate < 2) return ['danger', lang('Low — needs improvement', 'Chini — kinahitaji kuboreshwa')];
  if (rate < 5) return ['warning', lang('Average — room to grow', 'Wastani — kuna nafasi ya kukua')];
  return ['success', lang('Excellent engagement!', 'Mwitikio mzuri sana!')];
}

function EngagementGauge({ stats }: { stats: AccountStats[] }) {
  const followers = sumBy(stats, (account) => account.followers);
  // Stops a division by zero, and also covers a company with no accounts.
  if (followers === 0) return <NoChartData text={noData()} />;
  // The totals are divided, not the rates averaged, so large accounts weigh more. With 50
  // engagements on 1000 followers and 30 on 100, the rate is 80 / 1100, about 7.3%, whereas the
  // average of 5% and 30% would be 17.5%.
  const rate = (sumBy(stats, engagementOf) / followers) * 100;
  const [tone, verdict] = verdictOn(rate);
  // The gauge's scale ends at 10, but the verdict is taken from the rate itself, so a higher rate
  // still reads as excellent.
  return (
    <Stack align="center" gap="tight">
      <Gauge value={rate} max={10} decimals={1} tone={tone} label={lang('ENGAGEMENT RATE', 'MWITIKIO')} />
      <Text strong tone={tone}>
        {verdict}
      </Text>
      <Text size="small" tone="neutral">
        {lang('(Engagements / Followers) × 100', '(Miitikio / Wafuasi) × 100')}
      </Text>
    </Stack>
  );
}

/**
 * Gives one entry for each network, in the order in which the networks first appear. Two accounts
 * on the same network with 300 and 200 followers become a single entry of 500.
 */
function byProvider(stats: AccountStats[], measure: (account: AccountStats) => number | undefined) {
  return Array.from(
    Map.groupBy(stats, ({ provider }) => provider),
    ([provider, own]) => ({
      label: providerLabel(provider),
      color: providerLook(provider).color,
      value: sumBy(own, measure),
    }),
  );
}

function DailyChart({ figures, name, values }: { figures: Figures; name: string; values: number[] }) {
  // A series of nothing but zeros counts as no data, while one negative day is enough to draw the
  // line.
  if (!values.some(Boolean)) return <NoChartData text={noData()} />;
  // One date for each day of the period, first to last. The values must follow the same order,
  // because a label and its point are matched by position. The axis drops a year at the end of the
  // date, and the full date is kept for fullLabels.
  const dates = daysOf(figures.period).map((day) => formatCalendarDate(day));
  return (
    <LineChart
      label={name}
      labels={dates.map((date) => date.replace(/ \d{4}$/, ''))}
      fullLabels={dates}
      series={[{ name, values }]}
      format={asCount}
    />
  );
}

/** Followers won or lost since the period began; without any, the followers of each network. */
function Audience({ figures }: { figures: Figures }) {
  // Daily growth is added up from the first day, so 3, 0, -1 becomes 3, 3, 2: the change since the
  // start, not the number of followers.
  const trend = runningTotals(dailySeries(figures, growthIn));
  const name = lang('Followers', 'Wafuasi');
  if (trend.some(Boolean)) return <DailyChart figures={figures} name={name} values={trend} />;
  // Reached when the total never moved from zero. The bars then show each network's current
  // followers, which don't depend on the period.
  const bars = byProvider(figures.stats, ({ followers }) => followers);
  return (
    <BarChart
      label={name}
      labels={bars.map(({ label }) => label)}
      series={[{ name, values: bars.map(({ value }) => value) }]}
      format={asCount}
      empty={noData()}
    />
  );
}

function BestTimes({ figures: { published, snapshots, period } }: { figures: Figures }) {
  // Grouped once so that each post finds its snapshots directly, without searching the whole list
  // again.
  const byPost = Map.groupBy(snapshots, ({ postId }) => postId);
  // The period limits which posts count, by the day each was published. A post's engagement then
  // takes in all its snapshots in figures, and a post without any stays in, with an empty list.
  const posts = published.filter((post) => inPeriod(postDay(post), period));
  return (
    <Heatmap
      posts={posts.map((post) => ({
        moment: effectiveDate(post),
        engagement: engagementsIn(byPost.get(post.postId) ?? []),
      }))}
    />
  );
}

function ChannelCell({ provider, profilePicture }: AccountStats) {
  // The picture's address is passed through safeWebUrl before it is used. When that yields
  // nothing, the network's own icon takes the place of the avatar.
  const picture = safeWebUrl(profilePicture);
  return (
    <Row wrap={false}>
      {picture ? <Avatar size="small" name={provider} src={picture} /> : <ProviderIcon provider={provider} />}
      {providerLabel(provider)}
    </Row>
  );
}

export function AnalyticsCharts({ figures }: { figures: Figures }) {
  const { stats } = figures;
  const reach = lang('Reach', 'Waliofikiwa');
  const shares = lang('Engagement by network', 'Mwitikio kwa mtandao');
  const reported = lang('As the networks report it', 'Kama mitandao inavyoripoti');
  // The account rows are keyed by their position in stats. This relies on the table passing back
  // the same objects, since indexOf compares by identity and would give -1 for each copied row.
  return (
    <>
      <Grid>
        <Card id="sm-reach-chart" title={reach}>
          <DailyChart figures={figures} name={reach} values={dailySeries(figures, reachIn)} />
        </Card>
        <Card id="sm-audience-growth" title={lang('Audience growth', 'Ukuaji wa hadhira')}>
          <Audience figures={figures} />
        </Card>
      </Grid>
      <Grid columns={3}>
        <Card title={lang('Engagement', 'Mwitikio')} description={reported}>
          <EngagementGauge stats={stats} />
        </Card>
        <Card title={shares} description={reported}>
          <DonutChart
            label={shares}
            segments={byProvider(stats, engagementOf)}
            format={asCount}
            centerLabel={lang('TOTAL', 'JUMLA')}
            empty={noData()}
          />
        </Card>
        <Card title={lang('Best times to post', 'Nyakati bora za kuchapisha')}>
          <BestTimes figures={figures} />
        </Card>
      </Grid>
      <RecordList<AccountStats>
        search={false}
        paged={false}
        heading={lang('Accounts', 'Akaunti')}
        source={stats}
        rowKey={(account) => String(stats.indexOf(account))}
        columns={[
          { header: lang('Channel', 'Mtandao'), cell: (account) => <ChannelCell {...account} /> },
          textColumn(WORDS.account(), ({ displayName, accountHandle }) => displayName || accountHandle, {
            phone: 'wide',
          }),
          numberColumn(lang('Followers', 'Wafuasi'), ({ followers }) => followers),
          numberColumn(lang('Engagement', 'Mwitikio'), engagementOf),
          numberColumn(lang('Impressions', 'Mionekano'), ({ impressions }) => impressions),
        ]}
        empty={lang('No connected profiles yet.', 'Bado hakuna akaunti iliyounganishwa.')}
      />
    </>
  );
}
