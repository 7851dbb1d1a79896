/*
 * Takes a platform sign-in from the Connect button to a stored connection. `startSignIn` saves a
 * record and answers the consent link, `agreeToSignIn` adds two proofs and an expiry to it, and
 * `finishSignIn` trades either proof for the connection. The record is the only state the steps
 * share, and it holds digests, so the plain proofs exist only in what `agreeToSignIn` returns.
 */
import { createHash, randomBytes, randomInt } from 'node:crypto';
import { platformLabel } from '#contract/ads-manager/account.ts';
import { now } from '#contract/clock.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { sandboxLink } from '#server/outside/sandbox-page.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { logActivity } from './activity-log.ts';
import { adsCollection, connections, type Owned } from './records.ts';
import { grantConnection } from './sandbox-platforms.ts';
import { type AdsContext, chosenClientId, refuseAds } from './scope.ts';

export interface SignIn extends Owned {
  signInId: string;
  platform: string;
  starterId: string | undefined;
  /** X's second sign-in, for its Ads interface. */
  isForAds: boolean;
  isDesktop: boolean;
  hasAppLink: boolean;
  /** Once the platform has agreed: the digests of the key and of the code, either of which finishes it. */
  proofs?: string[];
  /**
   * Milliseconds since the epoch, set together with `proofs`.
   */
  expiresAt?: number;
}

export const signIns = adsCollection<SignIn, 'signInId'>('sign-in', 'signInId');

const CODE_LIFETIME_MS = 15 * MINUTE_MS;
/**
 * These 32 characters leave out I, O, 0 and 1, which are easily misread. A code of eight has 32^8
 * forms, about 1.1 trillion.
 */
const CODE_LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

/**
 * Evens out what people change when typing: 'abcd-2345 ' and 'ABCD2345' give the same digest.
 * Storing and checking must both go through here, or no proof would match.
 */
const digest = (proof: string) =>
  createHash('sha256').update(proof.trim().toUpperCase().replaceAll('-', '')).digest('hex');
const fourLetters = () => Array.from({ length: 4 }, () => CODE_LETTERS[randomInt(CODE_LETTERS.length)]).join('');

export function startSignIn(
  context: AdsContext,
  platform: string,
  from: { client?: string | undefined; appLink?: boolean | undefined },
  isForAds = false,
) {
  const { signInId } = signIns.insert(context, {
    platform,
    isForAds,
    starterId: context.userId,
    clientId: chosenClientId(context),
    isDesktop: from.client === 'desktop',
    hasAppLink: !!from.appLink,
  });
  return { authorizationUrl: sandboxLink(`/api/ads-manager/sandbox/consent/${signInId}`) };
}

export function agreeToSignIn(context: TenantContext, { signInId }: SignIn) {
  const [confirm, code] = [randomBytes(24).toString('hex'), `${fourLetters()}-${fourLetters()}`];
  signIns.update(context, signInId, {
    proofs: [confirm, code].map(digest),
    expiresAt: now().getTime() + CODE_LIFETIME_MS,
  });
  return { confirm, code };
}

/** A proof works once, for 15 minutes, and only for the member who started the sign-in. */
export function finishSignIn(context: AdsContext, proof: string) {
  // Only the member's own sign-ins are searched. One not yet agreed to has no proofs, and its
  // expiry counts as 0, so it never matches.
  const signIn = signIns
    .list(context, { starterId: context.userId ?? '' })
    .find(({ proofs, expiresAt = 0 }) => proofs?.includes(digest(proof)) && expiresAt > now().getTime());
  if (!signIn)
    refuseAds(422, 'ads_code_invalid', [
      'That code is wrong, used or too old. Press Connect again.',
      'Msimbo huo si sahihi, umetumika au umepitwa na wakati. Bonyeza Unganisha tena.',
    ]);
  // Removing the record ends both proofs at once: after the key is used, the code fails too.
  signIns.remove(context, signIn.signInId);
  const { platform, clientId } = signIn;
  const { connectionId } = grantConnection(context, platform, clientId);
  // `grantConnection` does not set the Ads access, so it is added once the connection exists.
  if (signIn.isForAds) connections.update(context, connectionId, { hasAdsAccess: true });
  logActivity(context, 'Platform connected', { name: platformLabel(platform), platform, clientId });
  return { connectionId };
}
