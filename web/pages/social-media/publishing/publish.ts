import type { BodyOf } from '#contract/requests.ts';
import { isSame } from '#contract/same-value.ts';
import type { SocialConnection } from '#contract/social-media/connection.ts';
import type { PostContent } from '#contract/social-media/post.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { fail, type Failure, failureText, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { askOnce } from '#core/saves/save.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { createStoredMessage } from '#ui/form/message-save.ts';
import { smPublishFailureReason } from '../posts/failure-reason.ts';
import { missingMedia } from '../posts/post-rules.ts';
import { networkError, scope, socialData } from '../social-data.ts';
import { storageFull } from './attachments.ts';

export interface Outcome {
  target: SocialConnection;
  /** Why it failed; empty when it went. */
  reason: string;
  /** Says so when an earlier text went out, without the latest corrections. These stay on screen. */
  warning?: string | undefined;
}

interface Publication {
  content: PostContent;
  /** A draft is made and not queued. */
  asDraft?: boolean;
  /** The sheet repeats the account and the time when it queues. */
  repeatsOnQueue?: boolean;
  onOutcome?: (outcome: Outcome) => void;
}

function refused(failure: Failure, fallback: string): Failure {
  const scheduling_limit_reached = lang(
    'Limit reached: max 30 pending posts allowed. Publish or delete some first.',
    'Kikomo kimefikiwa: machapisho 30 tu yanaweza kusubiri. Chapisha au futa baadhi kwanza.',
  );
  const codes = { scheduling_limit_reached, storage_limit_exceeded: storageFull() };
  return fail(failureText(failure, { fallback, unreachable: networkError(), codes }));
}

type Post = Omit<BodyOf<'POST /social-media/posts'>, 'tenantId'>;

interface StoredPost {
  postId: string;
  /** What cannot be changed in it. */
  fixed: object;
}

/** A change does not reach the TikTok options, for instance, nor takes a time away. */
const fixedIn = ({ body: _body, mediaUrls: _mediaUrls, scheduledFor, ...others }: Post) => ({
  ...others,
  isScheduled: Boolean(scheduledFor),
});

async function create(post: Post): Promise<Result<StoredPost>> {
  const created = await socialData.call('POST /social-media/posts', { body: post });
  return mapResult(created, ({ postId }) => ({ postId, fixed: fixedIn(post) }));
}

async function change(stored: StoredPost, post: Post): Promise<Result<StoredPost>> {
  const { clientId, body, mediaUrls = [], scheduledFor } = post;
  const changes = { clientId, body, mediaUrls, scheduledFor };
  const changed = await socialData.call('PUT /social-media/posts/:postId', { params: stored, body: changes });
  if (!changed.ok || isSame(fixedIn(post), stored.fixed)) return mapResult(changed, () => stored);
  const removed = await socialData.call('DELETE /social-media/posts/:postId', { params: stored });
  return removed.ok ? create(post) : removed;
}

const createPost = () =>
  createStoredMessage({
    create,
    change: (...input) => askOnce(() => change(...input)),
    idOf: ({ postId }) => postId,
    find: (postId, post) => succeed({ postId, fixed: fixedIn(post) }),
  });

/**
 * Makes and queues one post for each target. One that fails never stops the others. They go one after another, so that
 * each knows what became of its own earlier try: a post whose reply was lost doesn't go out again when it is corrected.
 */
export function createPublisher() {
  const started = new Map<string, ReturnType<typeof createPost>>();

  async function publish(post: Post, { asDraft, repeatsOnQueue }: Publication): Promise<Result | string> {
    const { clientId, connectionId, scheduledFor } = post;
    const message = started.get(connectionId) ?? createPost();
    started.set(connectionId, message);
    const stored = await message.store(post, asDraft);
    if (typeof stored === 'string') return stored;
    if (!stored.ok) return refused(stored, lang('Failed to create', 'Imeshindwa kuunda'));
    if (!asDraft) {
      const body = { clientId, queuedByUserId: actingUserId(), ...(repeatsOnQueue && { connectionId, scheduledFor }) };
      const job = await message.send(() =>
        socialData.call('POST /social-media/posts/:postId/queue', { params: stored.data, body }),
      );
      if (!job.ok) return refused(job, lang('could not queue', 'imeshindwa kuweka foleni'));
      const reason = smPublishFailureReason(job.data);
      if (reason) return fail(reason);
    }
    started.delete(connectionId);
    return stored;
  }

  return (targets: readonly SocialConnection[], publication: Publication): Promise<Outcome[]> => {
    const { content, onOutcome } = publication;
    // Another client may be chosen before the last of them has gone.
    const shared = { ...scope(), ...content, branchId: getActiveBranchId(), createdByUserId: actingUserId() };
    return writeInBulk(async () => {
      const outcomes: Outcome[] = [];
      for (const target of targets) {
        const { connectionId, provider } = target;
        const tiktokPost = provider === 'tiktok' ? content.tiktokPost : undefined;
        const result = await publish({ ...shared, tiktokPost, connectionId }, publication);
        const outcome =
          typeof result === 'string'
            ? { target, reason: '', warning: result }
            : { target, reason: result.ok ? '' : failureText(result, { unreachable: networkError() }) };
        outcomes.push(outcome);
        onOutcome?.(outcome);
      }
      return outcomes;
    });
  };
}

export const writeSomethingFirst = () => lang('Please write some content first', 'Tafadhali andika maudhui kwanza');

export const addMediaFirst = (targets: readonly SocialConnection[], urls: readonly string[]) =>
  targets.map(({ provider }) => missingMedia(provider, urls)).find(Boolean) ?? '';

export const pickTimeFirst = () => lang('Pick a schedule date and time first', 'Chagua tarehe na saa kwanza');
