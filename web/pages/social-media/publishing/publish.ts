import type { SocialConnection } from '#contract/social-media/connection.ts';
import type { PostContent } from '#contract/social-media/post.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { randomUuid } from '#core/uuid.ts';
import { smPublishFailureReason } from '../posts/failure-reason.ts';
import { networkError, scope, socialData } from '../social-data.ts';
import { storageFull } from './attachments.ts';

export interface Outcome {
  target: SocialConnection;
  /** Why it failed; empty when it went. */
  reason: string;
}

interface Publication {
  content: PostContent;
  /** A draft is made and not queued. */
  asDraft?: boolean;
  /** The sheet repeats the account and the time when it queues. */
  repeatsOnQueue?: boolean;
  onOutcome?: (outcome: Outcome) => void;
}

/** The keys of posts whose reply was lost. Sent again with the same key, such a post goes out once. */
const keysInDoubt = new Map<string, string>();

function refusalText(failure: Failure, fallback: string): string {
  const scheduling_limit_reached = lang(
    'Limit reached: max 30 pending posts allowed. Publish or delete some first.',
    'Kikomo kimefikiwa: machapisho 30 tu yanaweza kusubiri. Chapisha au futa baadhi kwanza.',
  );
  return failureText(failure, {
    fallback,
    unreachable: networkError(),
    codes: { scheduling_limit_reached, storage_limit_exceeded: storageFull() },
  });
}

async function sendTo(
  { connectionId, provider }: SocialConnection,
  { content, asDraft, repeatsOnQueue }: Publication,
): Promise<string> {
  // Another client may be chosen before the reply comes.
  const client = scope();
  const body = {
    ...client,
    ...content,
    tiktokPost: provider === 'tiktok' ? content.tiktokPost : undefined,
    branchId: getActiveBranchId(),
    connectionId,
    createdByUserId: actingUserId(),
  };
  const identity = JSON.stringify(body);
  const key = keysInDoubt.get(identity) ?? randomUuid();
  keysInDoubt.delete(identity);
  const keyed = (step: string) => ({ 'idempotency-key': `${key}-${step}` });

  function failed(failure: Failure, fallback: string): string {
    if (failure.status < 400 || failure.status >= 500) keysInDoubt.set(identity, key);
    return refusalText(failure, fallback);
  }

  const created = await socialData.call('POST /social-media/posts', { body, headers: keyed('create') });
  if (!created.ok) return failed(created, lang('Failed to create', 'Imeshindwa kuunda'));
  if (asDraft) return '';
  const job = await socialData.call('POST /social-media/posts/:postId/queue', {
    params: { postId: created.data.postId },
    body: {
      ...client,
      queuedByUserId: actingUserId(),
      ...(repeatsOnQueue && { connectionId, scheduledFor: content.scheduledFor }),
    },
    headers: keyed('queue'),
  });
  return job.ok ? smPublishFailureReason(job.data) : failed(job, lang('could not queue', 'imeshindwa kuweka foleni'));
}

/** Makes and queues one post for each target, side by side. One that fails never stops the others. */
export function publishTo(targets: readonly SocialConnection[], publication: Publication): Promise<Outcome[]> {
  async function outcomeOf(target: SocialConnection): Promise<Outcome> {
    const outcome = { target, reason: await sendTo(target, publication) };
    publication.onOutcome?.(outcome);
    return outcome;
  }
  return writeInBulk(() => Promise.all(targets.map(outcomeOf)));
}

export const writeSomethingFirst = () => lang('Please write some content first', 'Tafadhali andika maudhui kwanza');

export const pickTimeFirst = () => lang('Pick a schedule date and time first', 'Chagua tarehe na saa kwanza');
