/*
 * Stores posts and their metric snapshots, and carries out publishing. publishPost asks
 * networkObjection whether the network refuses the post, then records either a snapshot and the
 * status 'published', or 'failed' with the reason. publishDuePosts runs it over the scheduled
 * posts whose time has come, and the queue route calls it directly for a post that is already due.
 */
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { type Metric, type Post, type Snapshot } from '#contract/social-media/post.ts';
import { restoreAtRest } from '#server/backup/restore-rules.ts';
import { isTooLate, TOO_LATE } from '#server/messaging/late-messages.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { type Account, connections } from './connections.ts';
import { networkObjection } from './sandbox-networks.ts';

type Metrics = Partial<Record<Metric, number>>;

/** What the sandbox's public makes of every post. */
const USUAL_RESPONSE: Metrics = { reach: 1000, impressions: 1400, likes: 38, comments: 8, shares: 4, clicks: 20 };

export const posts = defineCollection<Post, 'postId'>({
  name: 'social-posts',
  module: 'social_media',
  noun: 'post',
  idField: 'postId',
});

// A scheduled post returns from a backup as a draft, so a restore does not set off publishing; it
// has to be queued again.
restoreAtRest(posts, ({ status }) => status === 'scheduled' && { status: 'draft' });

export const snapshots = defineCollection<Snapshot & { snapshotId: string; connectionId: string }, 'snapshotId'>({
  name: 'social-snapshots',
  module: 'social_media',
  noun: 'snapshot',
  idField: 'snapshotId',
});

/**
 * One moment fills start, end and capture time, since the figures are a reading at an instant.
 * postId is optional, so figures can also be recorded for an account without a post.
 */
export function takeSnapshot(
  context: TenantContext,
  { connectionId, provider }: Account,
  metrics: Metrics,
  postId?: string,
): void {
  const moment = now().toISOString();
  snapshots.insert(context, {
    ...metrics,
    connectionId,
    provider,
    postId,
    periodStart: moment,
    periodEnd: moment,
    capturedAt: moment,
  });
}

export function publishPost(context: TenantContext, post: Post, response = USUAL_RESPONSE): Post {
  // The account may be gone by now. That becomes a failure reason on the post instead of an error,
  // which would stop publishDuePosts before the remaining posts.
  const account = connections.find(context, post.connectionId);
  const failureReason = account
    ? networkObjection(context, account, post)
    : inBoth(['The account is no longer connected.', 'Akaunti hii imetenganishwa.']);
  if (account && !failureReason) takeSnapshot(context, account, response, post.postId);
  // failureReason is written on success too, where its empty value replaces the reason of an
  // earlier attempt.
  return posts.update(context, post.postId, { status: failureReason ? 'failed' : 'published', failureReason });
}

/**
 * A post without a time counts as due, and so does one whose time is exactly now.
 */
export const isDue = ({ scheduledFor }: Post) => !scheduledFor || new Date(scheduledFor) <= now();

export function publishDuePosts(context: TenantContext): void {
  for (const post of posts.list(context, { status: 'scheduled' }).filter(isDue)) {
    // A post that has waited too long past its time is failed and not sent out late, as can happen
    // when this work has not run for a while.
    if (isTooLate(post.scheduledFor))
      posts.update(context, post.postId, { status: 'failed', failureReason: inBoth(TOO_LATE) });
    else publishPost(context, post);
  }
}
