/*
 * Lists the funnels as cards, with their stages, their state and their recent events. A plain
 * funnel is started, paused and run from its card, while one that carries a journey leaves its
 * controls to `JourneyStatus`. Actions go to the service through `runAds`, and the cards are drawn
 * from the shared `funnels()` resource. The forms for adding are opened from the screen's actions.
 */
import { useSignal } from '@preact/signals';
import { Clapperboard, Footprints, Funnel as FunnelIcon, Plus, Repeat } from 'lucide-preact';
import { platformLabel } from '#contract/ads-manager/account.ts';
import type { Funnel, FunnelStage } from '#contract/ads-manager/automation.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Timeline } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import { MainButton } from '#ui/screen/screen-actions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { adsData, funnels } from '../ads-data.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { runAds } from '../frame/failures.ts';
import { StatusBadge } from '../frame/marks.tsx';
import { sourceLabel } from './funnel-rules.ts';
import { JourneyStatus } from './journey-status.tsx';

/**
 * Only a running funnel is paused; a draft or a paused one is set running. The button's label uses
 * the same test, so change both together.
 */
const toggle = ({ pipelineId, status }: Funnel) =>
  runAds(() =>
    adsData.call('POST /ads-manager/pipelines/:pipelineId/status', {
      params: { pipelineId },
      body: { status: status === 'running' ? 'paused' : 'running' },
    }),
  );

/**
 * The second function words the answer. An `advanced` of 1 or more tells how many people moved on;
 * 0 says that no pool is full.
 */
const runNow = ({ pipelineId }: Funnel) =>
  runAds(
    () => adsData.call('POST /ads-manager/pipelines/:pipelineId/run', { params: { pipelineId } }),
    ({ advanced }) =>
      advanced
        ? lang(`${counted(advanced, 'person', 'people')} moved on`, `Watu ${advanced} wamesonga mbele`)
        : lang('No pool is full yet', 'Bado hakuna kundi lililojaa'),
  );

/**
 * Two or four stages fill one row exactly; other counts use three columns, so five stages stand as
 * three and two. The bar stops at its target while the text gives the true size: 130 people for a
 * target of 100 fill the bar and read "130 / 100". A size not yet known shows a dash and an empty
 * bar, which keeps it apart from a real 0.
 */
function Diagram({ stages }: { stages: FunnelStage[] }) {
  return (
    <Grid columns={stages.length === 2 || stages.length === 4 ? stages.length : 3}>
      {stages.map(({ stageId, name, poolSource, poolSize, poolTarget }, index) => (
        <Stack key={stageId} gap="tight">
          <Progress
            label={`${index + 1}. ${name}`}
            value={Math.min(poolSize ?? 0, poolTarget)}
            max={poolTarget}
            tone={index === stages.length - 1 ? 'success' : 'accent'}
            detail={`${poolSize === undefined ? '—' : formatNumber(poolSize)} / ${formatNumber(poolTarget)}`}
          />
          <Text size="small" tone="neutral">
            {sourceLabel(poolSource)}
          </Text>
        </Stack>
      ))}
    </Grid>
  );
}

/**
 * Mounted only while the events are open, so the list hook does not run for a closed card.
 */
function Events({ pipelineId }: { pipelineId: string }) {
  return (
    <Loaded
      resource={adsData.useList('GET /ads-manager/pipelines/:pipelineId/events', 'events?', { params: { pipelineId } })}
    >
      {(events) =>
        events.length > 0 ? (
          <Timeline entries={events.map(({ text, createdAt }) => ({ title: text, time: formatDateTime(createdAt) }))} />
        ) : (
          <p class="muted">{lang('Nothing has happened yet.', 'Bado hakuna kilichotokea.')}</p>
        )
      }
    </Loaded>
  );
}

function FunnelCard({ funnel }: { funnel: Funnel }) {
  // Each card has its own signal, so opening the events of one leaves the others as they are.
  const showsEvents = useSignal(false);
  const { pipelineId, name, platform, status, journey, stages, loop } = funnel;
  const badges = (
    <Row>
      {loop?.enabled && (
        <Badge icon={Repeat} title={lang('Recycle non-converters', 'Rudisha wasiokamilisha')}>
          {lang('Loop', 'Mzunguko')}
        </Badge>
      )}
      <StatusBadge status={status} />
    </Row>
  );
  // With a journey, the start, pause and run buttons are left out and `JourneyStatus` brings its
  // own. The `!!` before the stage count matters: a bare 0 would be drawn on the card as text.
  return (
    <Card title={name} description={platformLabel(platform)} actions={badges}>
      <Stack>
        {journey && <JourneyStatus funnel={funnel} journey={journey} />}
        {!!stages?.length && <Diagram stages={stages} />}
        <Row>
          {!journey && (
            <Button size="small" onClick={() => toggle(funnel)}>
              {status === 'running' ? ADS_WORDS.pause() : ADS_WORDS.start()}
            </Button>
          )}
          {!journey && (
            <Button size="small" onClick={() => runNow(funnel)}>
              {ADS_WORDS.runNow()}
            </Button>
          )}
          <Button
            size="small"
            variant="ghost"
            aria-expanded={showsEvents.value}
            onClick={() => (showsEvents.value = !showsEvents.value)}
          >
            {lang('Events', 'Matukio')}
          </Button>
        </Row>
        {showsEvents.value && <Events pipelineId={pipelineId} />}
      </Stack>
    </Card>
  );
}

/**
 * Both the filled and the empty list come from one resource. The empty state repeats the same
 * `add` object as the screen's main action, so the two cannot drift apart.
 */
export function View() {
  useFresh(funnels());
  const add = {
    label: lang('New funnel', 'Mfumo mpya wa mauzo'),
    icon: Plus,
    run: () => runPageAction('pipeNew'),
  };
  return (
    <Screen
      title={ADS_WORDS.funnels()}
      mainAction={add}
      moreActions={[
        {
          label: lang('Video story', 'Hadithi ya video'),
          icon: Clapperboard,
          // The form's module is loaded on the first click, which keeps it out of what the list
          // itself must load.
          run: async () => (await import('./story-form.tsx')).openStoryForm(),
        },
        {
          label: lang('Follow visitors', 'Fuata wageni'),
          icon: Footprints,
          // Loaded on demand as well, then opened through its exported function.
          run: async () => (await import('./follow-form.tsx')).openFollowForm(),
        },
      ]}
    >
      <Loaded resource={funnels()}>
        {(rows) =>
          rows.length > 0 ? (
            rows.map((funnel) => <FunnelCard key={funnel.pipelineId} funnel={funnel} />)
          ) : (
            <EmptyState icon={FunnelIcon} action={<MainButton repeated action={add} />}>
              {lang(
                'No funnels yet. A funnel shows people the next ad once they are ready for it.',
                'Bado hakuna mifumo ya mauzo. Mfumo huwaonyesha watu tangazo linalofuata wakishakuwa tayari.',
              )}
            </EmptyState>
          )
        }
      </Loaded>
    </Screen>
  );
}
