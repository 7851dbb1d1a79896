/*
 * Draws the dashboard of the ads manager. View reads the insights for the current filters and
 * hands them to Figures, which turns them into tiles, a spend trend and the campaign list; Waiting
 * loads its own lists beside them. Syncs, whether started by the screen or by the refresh action,
 * do not return figures to draw: they announce a change, and the shared resources bring in the new
 * data.
 */
import { Plus, RefreshCw, Sparkles } from 'lucide-preact';
import { useEffect, useLayoutEffect } from 'preact/hooks';
import { isLive } from '#contract/ads-manager/campaign.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { runPageAction, showSection } from '#core/page-navigation.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { ScreenNextStep } from '#ui/feedback/next-step.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { activeClientId, adsData, campaigns, funnels, openRecommendations, perClient } from '../ads-data.ts';
import { useInsightsInView } from '../figures/figure-period.ts';
import { isInView, metricCatalogue, syncInsights } from '../figures/figure-scope.ts';
import { type Insights, trendCurrency } from '../figures/figures.ts';
import { ScopeFilters } from '../figures/scope-filters.tsx';
import { SpendTrend } from '../figures/spend-trend.tsx';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { runAds } from '../frame/failures.ts';
import { PlatformMark, StatusBadge } from '../frame/marks.tsx';
import { BriefBar } from './brief-bar.tsx';
import { CampaignFigures } from './campaign-figures.tsx';
import { type FigureTile, figureTiles } from './figure-tiles.ts';
import { nextStep } from './home-figures.ts';
import { LiveSpend } from './live-spend.tsx';

/**
 * Holds the sync for the client, so opening the dashboard again for the same client does not ask
 * the server for another one.
 */
const syncOnce = perClient(() => syncInsights());

/**
 * The sync that a person asks for: its outcome is put into words, and it announces all of
 * /ads-manager, where syncInsights names only the insights. When runAds returns a false value,
 * nothing is announced.
 */
async function refresh(): Promise<void> {
  const isSynced = await runAds(
    () => adsData.call('POST /ads-manager/insights/sync'),
    ({ synced }) =>
      synced
        ? lang(`${counted(synced, 'row')} of figures synced`, `Rekodi ${synced} za takwimu zimesawazishwa`)
        : lang('No new figures yet', 'Bado hakuna takwimu mpya'),
  );
  // Also without new rows: the server syncs by itself too, and colleagues change the rest.
  if (isSynced) announceChanges('/ads-manager');
}

/** Several goals stand one under another. */
const tileValue = (value: string) =>
  value.includes(' · ')
    ? value.split(' · ').map((part) => (
        <Text key={part} block size="small" strong>
          {part}
        </Text>
      ))
    : value;

function Figures({ insights }: { insights: Insights }) {
  const { spend, impr, ctr, results, cpr, roas } = figureTiles(insights);
  // Undefined until the campaigns have loaded and 0 when none is live; `!!running` below leaves
  // the card out in both cases.
  const running = campaigns().data?.filter((campaign) => isLive(campaign) && isInView(campaign)).length;
  // `value` must come after the spread, so that the split text replaces the tile's own: "3 · 5" is
  // drawn as two lines. The drawer still gets the tile with its plain string. Its module is
  // imported at the click, and the optional call does nothing when forDialog gives no module.
  const card = (tile: FigureTile) => (
    <KpiCard
      key={tile.label}
      {...tile}
      value={tileValue(tile.value)}
      onClick={async () => (await forDialog(import('./figure-drawer.tsx')))?.openFigureDrawer(tile, insights.totals)}
    />
  );
  // LiveSpend takes the spend of one currency, as amounts in several cannot be added: with 40 USD
  // and 9,000 TZS it moves around 9,000.
  return (
    <>
      <Stack class="vxmh-repeat">
        <KpiStrip>{[spend, impr, ctr].map(card)}</KpiStrip>
      </Stack>
      <KpiStrip>
        {[results, cpr, roas].map(card)}
        {!!running && (
          <KpiCard label={lang('Campaigns running', 'Kampeni zinazoendelea')} value={running} tone="success">
            <LiveSpend spend={insights.totals.spends[trendCurrency(insights.totals)] ?? 0} />
          </KpiCard>
        )}
      </KpiStrip>
      <SpendTrend insights={insights} />
      <CampaignFigures insights={insights} />
    </>
  );
}

const viewAll = (section: string) => (
  <Button variant="link" onClick={() => showSection(section)}>
    {WORDS.viewAll()}
  </Button>
);

/**
 * Each list has its own Loaded, so a slow or failed one does not hold back the other or the
 * figures. A recommendation whose title is missing or empty goes by its kind. Clicking a row opens
 * the section, not that one record.
 */
function Waiting() {
  return (
    <Grid align="start">
      <Card title={lang('Waiting for approval', 'Yanayosubiri idhini')} actions={viewAll('approvals')}>
        <Loaded resource={openRecommendations()}>
          {(rows) => (
            <ShortList most={4} empty={lang('Nothing is waiting for you.', 'Hakuna kinachokusubiri.')}>
              {rows.map((row) => (
                <Item
                  key={row.recId}
                  title={row.title || row.kind}
                  detail={row.rationale}
                  onClick={() => showSection('approvals')}
                />
              ))}
            </ShortList>
          )}
        </Loaded>
      </Card>
      <Card title={ADS_WORDS.funnels()} actions={viewAll('pipelines')}>
        <Loaded resource={funnels()}>
          {(rows) => (
            <ShortList most={4} empty={lang('No funnels yet.', 'Bado hakuna mifumo ya mauzo.')}>
              {rows.map(({ pipelineId, name, platform, status }) => (
                <Item
                  key={pipelineId}
                  title={name}
                  leading={<PlatformMark platform={platform} />}
                  trailing={<StatusBadge status={status} />}
                  onClick={() => showSection('pipelines')}
                />
              ))}
            </ShortList>
          )}
        </Loaded>
      </Card>
    </Grid>
  );
}

export function View() {
  // The hook reads the filter and date signals during the render, so a change to either draws this
  // screen again with the resource for the new query.
  const insights = useInsightsInView();
  // Depends on the client, because the three list functions stand for another client's data after
  // a switch. The array is built inside the effect so that it picks up the lists of the client now
  // active.
  useLayoutEffect(() => {
    for (const list of [campaigns(), openRecommendations(), funnels()]) list.renew(MINUTE_MS);
    // Drawn with the figures, so asked for just before them: the server takes longest over those.
    void campaigns().load();
    // The result tiles take the catalogue from metricCatalogue.data, so it is asked for along with
    // the lists. Nothing waits for it here.
    void metricCatalogue.load();
  }, [activeClientId.value]);
  // A plain effect runs after the layout effects, so the lists are asked for before the sync
  // starts. `void` keeps the promise from being returned, since Preact would take a returned value
  // for a cleanup function.
  useEffect(() => void syncOnce(), [activeClientId.value]);
  // Makes a menu entry out of a label and the name of a page action; the name has to be one that
  // runPageAction knows.
  const create = (label: string, action: string) => ({ label, run: () => runPageAction(action) });
  return (
    <Screen
      title={WORDS.dashboard()}
      controls={<ScopeFilters withDates />}
      mainAction={{ ...create(ADS_WORDS.newAd(), 'AdsNewAd'), icon: Plus }}
      moreActions={[
        { label: lang('Refresh', 'Onyesha upya'), icon: RefreshCw, run: refresh },
        {
          label: lang('New', 'Mpya'),
          icon: Plus,
          actions: [
            { label: lang('Campaign built by AI', 'Kampeni ya AI'), icon: Sparkles, run: () => showSection('omni') },
            create(lang('Audience', 'Hadhira'), 'audNew'),
            create(lang('Funnel', 'Mfumo wa mauzo'), 'pipeNew'),
            create(lang('Automation rule', 'Kanuni'), 'ruleNew'),
          ],
        },
      ]}
    >
      <ScreenNextStep step={nextStep()} />
      <BriefBar />
      <Loaded resource={insights}>{(loaded) => <Figures insights={loaded} />}</Loaded>
      <Waiting />
    </Screen>
  );
}
