/*
 * Shows the social media figures for one period and one choice of network and page, and exports a
 * report on the same choice. The filters live in three signals, which period() and channelFilter()
 * turn into dates and query values for both the screen and the export. useFigures() requests the
 * chosen period and the one before it, then joins the answers with the posts into one Figures
 * object. Loaded hands that object to the cards and the charts.
 */
import { batch, signal } from '@preact/signals';
import { Download } from 'lucide-preact';
import { useMemo } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { connectionName, isConnected, providerLabel, PROVIDERS } from '#contract/social-media/connection.ts';
import type { ChannelFilter } from '#contract/social-media/social-requests.ts';
import { dotted } from '#core/dotted.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { usePolling } from '#core/time/polling.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { connections, posts, scope, socialData } from '../social-data.ts';
import { AnalyticsCharts } from './analytics-charts.tsx';
import { periodBefore, periodOfRange, snapshotsIn, windowOf } from './analytics-rules.ts';
import { type Figures, KpiCards } from './kpi-cards.tsx';

/**
 * The choices are kept at module level, so they survive leaving the tab and coming back. They are
 * strings because they double as the option values of the selects.
 */
const range = signal('30');
const network = signal('all');
const page = signal('all');

/**
 * Worked out at each call, so a tab left open past midnight uses the new day the next time it
 * renders or exports.
 */
const period = () => periodOfRange(range.value, today());

/**
 * Gives an empty list until the connections have loaded. The array test passes an account when the
 * network is 'all' or is the account's own provider.
 */
const pages = () =>
  (connections().data ?? []).filter(
    (account) => isConnected(account) && ['all', account.provider].includes(network.value),
  );

/** A page that the network or the client in scope does not have counts as all pages. */
function channelFilter(): ChannelFilter {
  // The connection alone is sent, without the provider, since a page belongs to one network. The
  // signal keeps its value when the page is not listed, so the choice applies again once pages()
  // has it, for instance after the connections load.
  if (page.value !== 'all' && pages().some(({ connectionId }) => connectionId === page.value))
    return { connectionId: page.value };
  return network.value === 'all' ? {} : { provider: network.value };
}

/**
 * Asks the server for a summary under the current filters instead of writing out the figures on
 * screen, so it works before those have loaded.
 */
async function exportReport(): Promise<void> {
  const report = await socialData.call('GET /social-media/analytics/summary', {
    query: { ...scope(), ...windowOf(period()), ...channelFilter() },
  });
  if (report.ok) {
    await saveFile(
      new Blob([JSON.stringify(report.data, null, 2)], { type: 'application/json' }),
      'social-media-report.json',
    );
    toast(lang('Report exported', 'Ripoti imehamishwa'));
  } else {
    toast(lang('Could not generate report', 'Imeshindwa kutengeneza ripoti'), 'error');
  }
}

/**
 * The page select shows the answer of channelFilter() and not the raw signal. It therefore reads
 * "All pages" whenever the requests cover all pages.
 */
function Filters() {
  const lastDays = (days: number) => ({
    value: String(days),
    label: lang(`Last ${days} days`, `Siku ${days} zilizopita`),
  });
  // The network must be set first, because channelFilter() reads it to decide whether the page
  // still belongs. A page of another network falls back to 'all'. The batch lets the screen render
  // once, with both changes in place.
  function chooseNetwork(provider: string) {
    batch(() => {
      network.value = provider;
      page.value = channelFilter().connectionId ?? 'all';
    });
  }
  return (
    <Row>
      <FilterSelect
        id="sm-analytics-range"
        label={WORDS.period()}
        options={[
          { value: '1', label: lang('Today', 'Leo') },
          { value: '2', label: lang('Yesterday', 'Jana') },
          ...[7, 30, 90].map(lastDays),
          { value: 'this_month', label: lang('This month', 'Mwezi huu') },
          { value: 'last_month', label: lang('Last month', 'Mwezi uliopita') },
        ]}
        value={range.value}
        onChange={(next) => (range.value = next)}
      />
      <FilterSelect
        label={lang('Network', 'Mtandao')}
        options={[
          { value: 'all', label: lang('All networks', 'Mitandao yote') },
          ...PROVIDERS.map((value) => ({ value, label: providerLabel(value) })),
        ]}
        value={network.value}
        onChange={chooseNetwork}
      />
      <FilterSelect
        id="sm-analytics-connection"
        label={lang('Page', 'Ukurasa')}
        options={[
          { value: 'all', label: lang('All pages', 'Kurasa zote') },
          ...pages().map((account) => ({
            value: account.connectionId,
            label: dotted(connectionName(account), providerLabel(account.provider)),
          })),
        ]}
        value={channelFilter().connectionId ?? 'all'}
        onChange={(next) => (page.value = next)}
      />
    </Row>
  );
}

function useFigures() {
  // Taken once per render, so the queries and gather() work with the same period and filter.
  const [shown, filter] = [period(), channelFilter()];
  const before = periodBefore(shown);
  const query = { ...scope(), ...filter };
  // Carries no dates, unlike the two snapshot lists: the stats do not depend on the chosen period.
  const stats = socialData.useList('GET /social-media/connections/stats', 'stats?', { query });
  const current = socialData.useList('GET /social-media/analytics/snapshots', 'snapshots?', {
    query: { ...query, ...windowOf(shown) },
  });
  const earlier = socialData.useList('GET /social-media/analytics/snapshots', 'snapshots?', {
    query: { ...query, ...windowOf(before) },
  });
  // Only the stats and the chosen period are reloaded by this timer, not the earlier period or the
  // posts.
  usePolling(() => Promise.all([stats, current].map((resource) => resource.reload({ quietly: true }))), MINUTE_MS);

  // A key that the filter lacks is compared with the record's own value and so passes. With {
  // provider: 'whatsapp' }, every connection of that provider is chosen; with {}, every record is.
  const isChosen = ({ connectionId, provider }: ChannelFilter) =>
    connectionId === (filter.connectionId ?? connectionId) && provider === (filter.provider ?? provider);
  // The published posts are filtered by page and network but not by date, because KpiCards counts
  // them over both the period and the one before.
  const gather = (): Figures => ({
    period: shown,
    stats: stats.data ?? [],
    snapshots: snapshotsIn(shown, current.data),
    earlierSnapshots: snapshotsIn(before, earlier.data),
    published: (posts().data ?? []).filter((post) => post.status === 'published' && isChosen(post)),
    isChosen,
  });
  return useMemo(() => joined([stats, current, earlier, posts()], gather), [current]);
}

/**
 * The filters stand outside Loaded, so they stay on screen while new figures are on their way.
 */
export function View() {
  return (
    <Screen
      id="tab-analytics"
      title={lang('Analytics', 'Takwimu')}
      moreActions={[{ label: lang('Export report', 'Hamisha ripoti'), icon: Download, run: exportReport }]}
    >
      <Filters />
      <Loaded resource={useFigures()}>
        {(figures) => (
          <>
            <KpiCards figures={figures} />
            <AnalyticsCharts figures={figures} />
          </>
        )}
      </Loaded>
    </Screen>
  );
}
