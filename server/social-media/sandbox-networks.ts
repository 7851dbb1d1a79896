/*
 * Plays the social networks for the sandbox: it hands out accounts and decides whether a post is
 * turned down. A grant turns the offer for a provider into stored connections; later such a
 * connection and a post go to networkObjection, which answers with a failure text, or undefined if
 * the post may go out. Its checks run from the state of the connection, through a refusal stored
 * on the account, to the provider's own rules, and the first that fails gives the answer. The
 * connections collection is the shared state: grants write it, and a stored refusal is cleared
 * from it once used.
 */
import { inBoth } from '#contract/both-languages.ts';
import { isConnected, providerLabel, takesPosts } from '#contract/social-media/connection.ts';
import { isVideoUrl, type PostContent, type TikTokCreator } from '#contract/social-media/post.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { findMedia } from '#server/platform/media/media-store.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { type Account, connections } from './connections.ts';

/**
 * Given with the first grant; a renewed grant passes no follower count.
 */
const FOLLOWERS = 2000;
const X_VIDEO_SECONDS = 140;
const TIKTOK_VIDEO_SECONDS = 600;

/**
 * Shares TIKTOK_VIDEO_SECONDS with tikTokObjection, so the limit shown and the limit enforced stay
 * equal.
 */
export const TIKTOK_CREATOR: TikTokCreator = {
  privacyLevels: ['PUBLIC_TO_EVERYONE', 'MUTUAL_FOLLOW_FRIENDS', 'SELF_ONLY'],
  stitchDisabled: true,
  canPost: true,
  maxVideoSeconds: TIKTOK_VIDEO_SECONDS,
};

export const connectionIntents = defineCollection<
  { intentId: string; provider: string; appRedirectUrl: string },
  'intentId'
>({
  name: 'social-connection-intents',
  module: 'social_media',
  noun: 'connection request',
  idField: 'intentId',
  inBackups: false,
});

/** What a grant gives: two Facebook pages, or one account of another network. */
export function offeredAccounts(context: TenantContext, provider: string) {
  const brand = companyOf(context).displayName.replace(/ (Ltd|Limited)\.?$/i, '');
  return (provider === 'facebook' ? [brand, `${brand} Offers`] : [brand]).map((name, index) => ({
    provider,
    externalAccountId: `sandbox-${provider}-${index + 1}`,
    displayName: `${name} (sandbox)`,
    accountHandle: `@${name.toLowerCase().replaceAll(/\W/g, '')}`,
    xPremium: provider === 'x' ? false : undefined,
  }));
}

/** An account that is known already gets its grant back, and keeps its posts and its client. */
export function grantAccounts(context: TenantContext, provider: string): Account[] {
  return offeredAccounts(context, provider).map((offered) => {
    // The external id rests on provider and position alone, so a repeated grant finds its earlier
    // record even if the company has changed its name.
    const known = connections.findBy(context, { externalAccountId: offered.externalAccountId });
    return known
      ? connections.update(context, known.connectionId, { status: 'connected' })
      : connections.insert(context, { ...offered, status: 'connected', followers: FOLLOWERS });
  });
}

/**
 * For example, x, 403 and "No" give social_x_publish_failed:403:{"message":"No"}.
 */
const refusedWith = (provider: string, status: number, message: string) =>
  `social_${provider}_publish_failed:${status}:${JSON.stringify({ message })}`;

function tikTokObjection({ tiktokPost }: PostContent, hasVideo: boolean, seconds: number): string | undefined {
  // Absent TikTok choices count as an absent privacy level, which lets the checks below read
  // tiktokPost directly.
  if (!tiktokPost || !TIKTOK_CREATOR.privacyLevels.includes(tiktokPost.privacyLevel))
    return 'social_tiktok_privacy_required';
  if (tiktokPost.brandContent && tiktokPost.privacyLevel === 'SELF_ONLY')
    return 'social_tiktok_branded_content_cannot_be_private';
  if (!hasVideo) return 'social_tiktok_media_url_required';
  const tooLong = inBoth([
    `This video is longer than TikTok allows for this account (${TIKTOK_VIDEO_SECONDS} seconds).`,
    `Video hii ni ndefu kuliko TikTok inavyoruhusu akaunti hii (sekunde ${TIKTOK_VIDEO_SECONDS}).`,
  ]);
  // The limit itself is allowed: 600 seconds pass, 601 are refused.
  return seconds > TIKTOK_VIDEO_SECONDS ? refusedWith('tiktok', 400, tooLong) : undefined;
}

/** The failure text with which the network turns the post down, if it does. */
export function networkObjection(context: TenantContext, account: Account, post: PostContent): string | undefined {
  const { provider, connectionId, nextRefusal } = account;
  // Comes before the stored refusal, which therefore stays unused while the account is
  // disconnected.
  if (!isConnected(account))
    return refusedWith(provider, 401, inBoth(['The token has expired.', 'Muda wa idhini umeisha.']));
  if (nextRefusal) {
    // Cleared before it is returned, so it hits one post and the next goes on to the ordinary
    // rules.
    connections.update(context, connectionId, { nextRefusal: undefined });
    return nextRefusal;
  }
  const video = post.mediaUrls?.find(isVideoUrl);
  // A file that is not found or has no length counts as 0 seconds and passes both length limits.
  // That is why tikTokObjection gets the presence of a video as a separate flag.
  const seconds = findMedia(context, video ?? '')?.seconds ?? 0;
  if (provider === 'tiktok') return tikTokObjection(post, video !== undefined, seconds);
  if (provider === 'x' && seconds > X_VIDEO_SECONDS) {
    return refusedWith(
      provider,
      403,
      inBoth([
        'This user is not allowed to post a video longer than 2 minutes.',
        'Akaunti hii hairuhusiwi kuchapisha video inayozidi dakika 2.',
      ]),
    );
  }
  if (provider === 'instagram' && !post.mediaUrls?.length)
    return refusedWith(
      provider,
      400,
      inBoth(['Instagram needs a picture or a video.', 'Instagram inahitaji picha au video.']),
    );
  // TikTok has returned above and does not reach this test.
  return takesPosts(provider)
    ? undefined
    : refusedWith(
        provider,
        400,
        inBoth([
          `${providerLabel(provider)} takes messages, not posts.`,
          `${providerLabel(provider)} hupokea ujumbe, si machapisho.`,
        ]),
      );
}
