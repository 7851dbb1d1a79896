import type { Funnel, FunnelStage } from '#contract/ads-manager/automation.ts';
import { inBoth } from '#contract/both-languages.ts';
import { sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { playedDays } from './insights.ts';
import { adsCollection, funnels } from './records.ts';

interface FunnelEvent {
  eventId: string;
  pipelineId: string;
  text: string;
  /** How many people came into the first pool. */
  entered?: number;
}

export const funnelEvents = adsCollection<FunnelEvent, 'eventId'>('funnel event', 'eventId');

/** In the sandbox one in three of a full pool does what the next stage asks. */
const RESPONSE_RATE = 1 / 3;

/** Everyone who clicked and has not been counted yet. */
function newcomers(context: TenantContext, { pipelineId, campaignId, adAccountId }: Funnel): number {
  const days = playedDays.list(context, { isSynced: true, ...(campaignId ? { campaignId } : { adAccountId }) });
  return (
    sumBy(days, ({ clicks }) => clicks) - sumBy(funnelEvents.list(context, { pipelineId }), ({ entered }) => entered)
  );
}

/** Fills the first pool, and moves people on from each pool that has reached its size. Answers how many moved. */
export function runFunnel(context: TenantContext, funnel: Funnel): number {
  const { pipelineId } = funnel;
  const entered = newcomers(context, funnel);
  if (entered > 0)
    funnelEvents.insert(context, {
      pipelineId,
      entered,
      text: inBoth([`${entered} people entered`, `Watu ${entered} wameingia`]),
    });

  let [arriving, advanced, passedOver] = [entered, 0, 0];
  const stages = (funnel.stages ?? []).map(
    (stage, index, all): Required<Pick<FunnelStage, 'poolSize'>> & FunnelStage => {
      const poolSize = (stage.poolSize ?? 0) + arriving;
      const next = all[index + 1];
      arriving = 0;
      if (!next || poolSize < stage.poolTarget) return { ...stage, poolSize };
      arriving = Math.round(poolSize * RESPONSE_RATE);
      advanced += arriving;
      passedOver += poolSize - arriving;
      funnelEvents.insert(context, {
        pipelineId,
        text: inBoth([
          `${arriving} moved from ${stage.name} to ${next.name}`,
          `${arriving} wamehama kutoka ${stage.name} hadi ${next.name}`,
        ]),
      });
      return { ...stage, poolSize: 0 };
    },
  );

  // Fewer than a full pool come back, so that a loop never feeds itself.
  const [first] = stages;
  if (first && funnel.loop?.enabled && passedOver > 0) {
    const recycled = Math.min(passedOver, first.poolTarget - 1 - first.poolSize);
    first.poolSize += recycled;
    funnelEvents.insert(context, {
      pipelineId,
      text: inBoth([`${recycled} who did not convert start again`, `${recycled} ambao hawakununua wanaanza tena`]),
    });
  }
  if (entered > 0 || advanced > 0) funnels.update(context, pipelineId, { stages });
  return advanced;
}

export function runDueFunnels(context: TenantContext): void {
  for (const funnel of funnels.list(context, { status: 'running' })) if (!funnel.journey) runFunnel(context, funnel);
}
