import type { BodyOf } from '#contract/requests.ts';
import type { SocialConnection } from '#contract/social-media/connection.ts';
import type { PostContent } from '#contract/social-media/post.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { fail, type Failure, failureText, type Result } from '#core/requests/request.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { createTypedSave } from '#ui/form/form-save.ts';
import { smPublishFailureReason } from '../posts/failure-reason.ts';
import { missingMedia } from '../posts/post-rules.ts';
import { networkError, scope, socialData } from '../social-data.ts';
import { storageFull } from './attachments.ts';

export interface Outcome {
  target: SocialConnection;
  /** Why it failed; empty when it went. */
  reason: string;
  /** Says so when an earlier text went out, without the latest corrections. */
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

interface Post {
  body: Omit<BodyOf<'POST /social-media/posts'>, 'tenantId'>;
  asDraft?: boolean | undefined;
  repeatsOnQueue?: boolean | undefined;
}

async function send({ body, asDraft, repeatsOnQueue }: Post): Promise<Result> {
  const { clientId, connectionId, scheduledFor } = body;
  const created = await socialData.call('POST /social-media/posts', { body });
  if (!created.ok) return refused(created, lang('Failed to create', 'Imeshindwa kuunda'));
  if (asDraft) return created;
  const job = await socialData.call('POST /social-media/posts/:postId/queue', {
    params: { postId: created.data.postId },
    body: { clientId, queuedByUserId: actingUserId(), ...(repeatsOnQueue && { connectionId, scheduledFor }) },
  });
  if (!job.ok) return refused(job, lang('could not queue', 'imeshindwa kuweka foleni'));
  const reason = smPublishFailureReason(job.data);
  return reason ? fail(reason) : job;
}

/**
 * Makes and queues one post for each target. One that fails never stops the others. They go one after another, so that
 * each knows what became of its own earlier try: a post whose reply was lost doesn't go out again when it is corrected.
 */
export function createPublisher() {
  const saves = new Map<string, ReturnType<typeof createTypedSave<Post, unknown>>>();

  async function publish(target: SocialConnection, post: Post): Promise<Outcome> {
    const save = saves.get(target.connectionId) ?? createTypedSave(send);
    saves.set(target.connectionId, save);
    const { result, warning } = await save(post);
    return { target, reason: result.ok ? '' : failureText(result, { unreachable: networkError() }), warning };
  }

  return (targets: readonly SocialConnection[], { content, onOutcome, ...how }: Publication): Promise<Outcome[]> => {
    // Another client may be chosen before the last of them has gone.
    const shared = { ...scope(), ...content, branchId: getActiveBranchId(), createdByUserId: actingUserId() };
    return writeInBulk(async () => {
      const outcomes: Outcome[] = [];
      for (const target of targets) {
        const { connectionId, provider } = target;
        const tiktokPost = provider === 'tiktok' ? content.tiktokPost : undefined;
        const outcome = await publish(target, { ...how, body: { ...shared, tiktokPost, connectionId } });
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
