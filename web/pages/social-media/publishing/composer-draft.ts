import { batch, computed, signal } from '@preact/signals';
import { isConnected, providerLabel } from '#contract/social-media/connection.ts';
import type { PostContent, TikTokPost } from '#contract/social-media/post.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { scheduledTime } from '../posts/post-rules.ts';
import { connections } from '../social-data.ts';
import { createAttachments, MEGABYTE, type Purpose } from './attachments.ts';
import { type Outcome, pickTimeFirst, publishTo, writeSomethingFirst } from './publish.ts';
import { NO_CHOICES } from './tiktok-rules.ts';

function sizeProblem({ size }: File, purpose: Purpose): string | false {
  if (purpose === 'thumbnail')
    return size > 8 * MEGABYTE && lang('Thumbnail too large (max 8MB)', 'Jalada ni kubwa mno (mwisho 8MB)');
  return size > 20 * MEGABYTE && lang('File too large (max 20MB)', 'Faili ni kubwa mno (mwisho 20MB)');
}

/** It outlives the section, so that a look at the calendar loses nothing. */
export const draft = {
  caption: signal(''),
  hashtags: signal(''),
  campaign: signal(''),
  platforms: signal<string[]>([]),
  isScheduled: signal(false),
  day: signal(''),
  time: signal(''),
  tikTokChoices: signal(NO_CHOICES),
  attachments: createAttachments(sizeProblem),
  isSending: signal(false),
};

export const currentBody = computed(() =>
  [draft.caption.value.trim(), draft.hashtags.value.trim()].filter(Boolean).join('\n\n'),
);

export const accountFor = (platform: string) =>
  connections().data?.find((account) => account.provider === platform && isConnected(account));

/** The composer posts to the first account of each chosen network. */
export const targets = computed(() => draft.platforms.value.flatMap((platform) => accountFor(platform) ?? []));

export function connectFirstText(asDraft = false): string {
  const missing = draft.platforms.value.filter((platform) => !accountFor(platform));
  if (missing.length === 0) return '';
  const labels = missing.map(providerLabel).join(', ');
  return lang(
    `Connect ${labels} before ${asDraft ? 'creating posts' : 'publishing'} there.`,
    `Unganisha ${labels} kabla ya kuchapisha huko.`,
  );
}

async function problemWith(asDraft: boolean): Promise<string> {
  if (!currentBody.value) return writeSomethingFirst();
  const accounts = await connections().load();
  if (!accounts.ok) return failureText(accounts);
  if (draft.platforms.value.length === 0)
    return lang('Select at least one connected platform first', 'Chagua angalau mtandao mmoja uliounganishwa');
  const lacksDay = !asDraft && draft.isScheduled.value && !draft.day.value;
  return connectFirstText(asDraft) || (lacksDay ? pickTimeFirst() : '');
}

function reset(): void {
  batch(() => {
    draft.caption.value = draft.hashtags.value = draft.campaign.value = '';
    draft.tikTokChoices.value = NO_CHOICES;
    draft.attachments.clear();
  });
}

/** The text stays for another try, which must not post again where it went. */
function keepFailed(failed: Outcome[], asDraft: boolean): void {
  draft.platforms.value = failed.map(({ target }) => target.provider);
  const opening = asDraft ? lang('Not saved — ', 'Haijahifadhiwa — ') : lang('Not published — ', 'Haijachapishwa — ');
  toast(
    opening + failed.map(({ target, reason }) => `${providerLabel(target.provider)}: ${reason}`).join(' · '),
    'error',
  );
}

function successText(count: number, { scheduledFor }: PostContent, asDraft: boolean): string {
  if (asDraft) return lang(`${counted(count, 'draft')} saved`, `Rasimu ${count} zimehifadhiwa`);
  return scheduledFor
    ? lang(`Scheduled ${counted(count, 'post')}`, `Machapisho ${count} yameratibiwa`)
    : lang(`Processed ${counted(count, 'post')}`, `Machapisho ${count} yametumwa`);
}

async function send(asDraft: boolean, tiktokPost: TikTokPost | undefined): Promise<unknown> {
  const problem = await problemWith(asDraft);
  if (problem) return toast(problem, 'error');
  const content = {
    body: currentBody.value,
    utmCampaign: draft.campaign.value.trim() || undefined,
    ...draft.attachments.handOver(),
    tiktokPost,
    scheduledFor:
      !asDraft && draft.isScheduled.value
        ? scheduledTime(`${draft.day.value}T${draft.time.value || '09:00'}`)
        : undefined,
  };
  const outcomes = await publishTo(targets.value, { content, asDraft });
  const failed = outcomes.filter(({ reason }) => reason);
  if (failed.length > 0) return keepFailed(failed, asDraft);
  reset();
  return toast(successText(outcomes.length, content, asDraft));
}

export async function submitDraft(action: 'draft' | 'publish', tiktokPost: TikTokPost | undefined): Promise<void> {
  if (draft.isSending.value) return;
  draft.isSending.value = true;
  await send(action === 'draft', tiktokPost).finally(() => (draft.isSending.value = false));
}
