/*
 * Creates audiences, pulls them from the platforms and finds what they can be built from, using
 * sandbox figures. createAudience asks sourcesOf whether the account has the source that the type
 * needs, stores the record, and adds size and externalId when it is not a dry run. That externalId
 * is what later lets an audience serve as the seed of a lookalike. pullAudiences stores the same
 * ready-made audiences for each usable account and can be repeated without doubling them.
 */
import { canAdvertise } from '#contract/ads-manager/account.ts';
import type { Audience, AudienceSources, NewAudience } from '#contract/ads-manager/audience.ts';
import { isVideo, mediaLabel } from '#contract/ads-manager/media.ts';
import { AI_ACTOR, logActivity } from '../activity-log.ts';
import { sandboxId } from '../delivery.ts';
import { isDryRun } from '../guardrails.ts';
import { adsMedia } from '../media/media-library.ts';
import { type Account, accounts, adsCollection, trackingObjects } from '../records.ts';
import { SANDBOX_PAGES } from '../sandbox-platforms.ts';
import { type AdsContext, getInScope, inScope, refuseAds } from '../scope.ts';
import { AUDIENCE_TYPES } from './audience-types.ts';

export const audiences = adsCollection<Audience, 'audienceId'>('audience', 'audienceId');

const PEOPLE_IN_ONE_PERCENT = 82_000;
const SANDBOX_SIZES: Partial<Record<string, number>> = {
  custom_pixel: 3400,
  custom_engagement: 8400,
  custom_video: 12_600,
  saved_interest: 240_000,
  exclusion: 420,
};

/**
 * The order matters: pullAudiences builds externalId from the position in this list, so moving an
 * entry would match it with rows stored for another one.
 */
const ON_EVERY_PLATFORM = [
  { name: 'All website visitors (sandbox)', kind: 'custom_pixel', funnelStage: 'warm', size: 5200 },
  { name: 'Past buyers (sandbox)', kind: 'custom_crm', funnelStage: 'hot', size: 860 },
] as const;

export function sourcesOf(context: AdsContext, { adAccountId, platform }: Account): Required<AudienceSources> {
  const pages = platform === 'meta' ? SANDBOX_PAGES : [];
  const videos = inScope(context, adsMedia.list(context)).filter(isVideo);
  // Pixels and seeds need an externalId, and a lookalike cannot be the seed of another. Both are
  // read for this one account, while videos come from everything in scope.
  return {
    pixel: trackingObjects
      .list(context, { adAccountId })
      .flatMap(({ externalId, name = '' }) => (externalId ? [{ id: externalId, name }] : [])),
    page: pages.map(({ pageId, name }) => ({ id: pageId, name })),
    instagram: pages.flatMap(({ instagram }) =>
      instagram ? [{ id: instagram.igUserId, name: `@${instagram.username}` }] : [],
    ),
    video: videos.map((video) => ({ id: video.mediaId, name: mediaLabel(video) })),
    seed: audiences
      .list(context, { adAccountId })
      .flatMap(({ externalId, name, kind }) => (externalId && kind !== 'lookalike' ? [{ id: externalId, name }] : [])),
  };
}

export function createAudience(context: AdsContext, input: NewAudience): Audience {
  const { adAccountId, name, kind, spec, funnelStage, createdBy } = input;
  const account = getInScope(context, accounts, adAccountId);
  const { platform } = account;
  if (!canAdvertise(account))
    refuseAds(422, 'ads_account_unusable', [
      'This account cannot run ads.',
      'Akaunti hii haiwezi kuendesha matangazo.',
    ]);
  // A type without a source, such as a customer list, skips the check below. So does a platform or
  // a spec.type that the catalog does not have.
  const source = AUDIENCE_TYPES[platform]?.find(({ type }) => type === spec.type)?.source;
  if (source && sourcesOf(context, account)[source].length === 0) {
    refuseAds(422, `needs_source:${source}`, [
      `This account has no ${source} to build the audience from.`,
      'Akaunti hii haina chanzo cha kutengeneza hadhira hii.',
    ]);
  }

  // A sizePct of 3 gives 246,000; a missing, zero or non-numeric one counts as 1 and gives 82,000.
  // Kinds without a sandbox size, such as custom_crm, start at 0 and grow as members are added.
  const size = kind === 'lookalike' ? (Number(spec.sizePct) || 1) * PEOPLE_IN_ONE_PERCENT : (SANDBOX_SIZES[kind] ?? 0);
  const audience = audiences.insert(context, { adAccountId, platform, name, kind, spec, funnelStage, createdBy });
  logActivity(context, 'Audience created', audience, createdBy === 'ai' ? AI_ACTOR : undefined);
  // In a dry run the row stays without size and externalId, so sourcesOf does not offer it as a
  // seed.
  if (isDryRun()) return audience;
  return audiences.update(context, audience.audienceId, { size, externalId: sandboxId(audience.audienceId) });
}

export function pullAudiences(context: AdsContext) {
  const usable = inScope(context, accounts.list(context)).filter(canAdvertise);
  // An account with external id abc gives abc-1 and abc-2 on each pull, which is how the next step
  // recognises audiences that are stored already.
  const live = usable.flatMap(({ adAccountId, platform, externalAccountId }) =>
    ON_EVERY_PLATFORM.map((audience, index) =>
      Object.assign({ adAccountId, platform, externalId: `${externalAccountId}-${index + 1}` }, audience),
    ),
  );
  const fresh = live.filter(({ externalId }) => !audiences.findBy(context, { externalId }));
  for (const audience of fresh) audiences.insert(context, audience);
  logActivity(context, 'Audiences synced', { name: String(live.length) });
  // With two usable accounts, one of them pulled before, this gives 4 fetched, 2 created and 2
  // updated. The last number counts rows that were already stored.
  return { fetched: live.length, created: fresh.length, updated: live.length - fresh.length, errors: [] };
}
