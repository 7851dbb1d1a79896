/*
 * Holds what is typed in the composer and carries it through checking, sending and clearing. The
 * draft is made of module-level signals, so it survives leaving the page, and most of it is also
 * kept through `keepSignals`. A submission first looks for a problem, then fixes the content, the
 * reset and the client before it waits for the publishing. The outcome decides what remains: all
 * is emptied on success, while after a failure or a warning the text stays and the chosen networks
 * are narrowed.
 */
import { batch, computed, type Signal, signal } from '@preact/signals';
import { isConnected, providerLabel } from '#contract/social-media/connection.ts';
import type { PostContent } from '#contract/social-media/post.ts';
import { counted } from '#contract/wording.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { addToToast, toast } from '#ui/feedback/toast.tsx';
import { tellWarning } from '#ui/form/use-form.ts';
import { passedTimeText, scheduledTime } from '../posts/post-rules.ts';
import { activeClientId, connections } from '../social-data.ts';
import { createAttachments, MEGABYTE, type Purpose } from './attachments.ts';
import { keepClient } from './kept-client.ts';
import { addMediaFirst, createPublisher, type Outcome, pickTimeFirst, writeSomethingFirst } from './publish.ts';
import type { TikTok } from './tiktok-panel.tsx';
import { NO_CHOICES } from './tiktok-rules.ts';

/**
 * Gives the text to show, or false when the file may be taken. A file of exactly the limit still
 * passes.
 */
function sizeProblem({ size }: File, purpose: Purpose): string | false {
  if (purpose === 'thumbnail')
    return size > 8 * MEGABYTE && lang('Thumbnail too large (max 8MB)', 'Jalada ni kubwa mno (mwisho 8MB)');
  return size > 20 * MEGABYTE && lang('File too large (max 20MB)', 'Faili ni kubwa mno (mwisho 20MB)');
}

/** It outlives the page. */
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
const publish = createPublisher();
/**
 * `typed` is what is left to be kept. A restored `isSending` would block each submission, and of
 * the attachments only the urls and the thumbnail are kept.
 */
const { attachments, isSending: _isSending, ...typed } = draft;

/** A network chosen for one client would be somebody else's account under another. */
activeClientId.subscribe(() => (draft.platforms.value = []));
/**
 * Stands in for `draft.platforms` when the draft is kept: with a client active it reads as empty,
 * so networks chosen for that client are not stored. Writing passes straight through.
 */
const platforms = {
  get value() {
    return activeClientId.value ? [] : draft.platforms.value;
  },
  set value(chosen) {
    draft.platforms.value = chosen;
  },
};

/**
 * Empty parts are dropped before joining, so hashtags alone make a body without blank lines above
 * them.
 */
export const currentBody = computed(() =>
  [draft.caption.value.trim(), draft.hashtags.value.trim()].filter(Boolean).join('\n\n'),
);

const { urls, thumbnail } = attachments;
const client = keepClient(() => currentBody.value !== '' || urls.value.length > 0);
/**
 * Comes after the subscription to `activeClientId`, which runs once as soon as it is made and
 * would otherwise wipe the restored networks.
 */
const { settled } = keepSignals('social-post', { ...typed, platforms, urls, thumbnail, client: client.part });

/** Called as the composer opens. */
export const resumeClient = () => settled.then(client.resume);

/**
 * A day without a time means 09:00, so 2030-01-05 becomes 2030-01-05T09:00. Without a day, or with
 * scheduling off, the answer is empty.
 */
const chosenTime = () =>
  draft.isScheduled.value && draft.day.value ? `${draft.day.value}T${draft.time.value || '09:00'}` : '';

/**
 * Also undefined while the connections are not loaded, which looks the same as a network without
 * an account.
 */
export const accountFor = (platform: string) =>
  connections().data?.find((account) => account.provider === platform && isConnected(account));

/** The composer posts to the first account of each chosen network. */
export const targets = computed(() => draft.platforms.value.flatMap((platform) => accountFor(platform) ?? []));

/**
 * An empty answer means that each chosen network has an account. The connections must be loaded
 * first, or all chosen networks are named as missing.
 */
export function connectFirstText(asDraft = false): string {
  const missing = draft.platforms.value.filter((platform) => !accountFor(platform));
  if (missing.length === 0) return '';
  const labels = missing.map(providerLabel).join(', ');
  return lang(
    `Connect ${labels} before ${asDraft ? 'creating posts' : 'publishing'} there.`,
    `Unganisha ${labels} kabla ya kuchapisha huko.`,
  );
}

/**
 * Answers the first problem found, or an empty text when the post may go.
 */
async function problemWith(asDraft: boolean, tikTok: TikTok): Promise<string> {
  if (!currentBody.value) return writeSomethingFirst();
  // Loaded before `accountFor` and `targets` are used below, as both find nothing without the
  // accounts.
  const accounts = await connections().load();
  if (!accounts.ok) return failureText(accounts);
  if (draft.platforms.value.length === 0)
    return lang('Select at least one connected platform first', 'Chagua angalau mtandao mmoja uliounganishwa');
  const unconnected = connectFirstText(asDraft);
  // A draft is done here: it needs connected accounts and no TikTok problem, but neither media nor
  // a time.
  if (unconnected || asDraft) return unconnected || tikTok.draftProblem();
  const missing = addMediaFirst(targets.value, attachments.urls.value);
  if (missing || !draft.isScheduled.value) return missing;
  return chosenTime() ? passedTimeText(chosenTime()) : pickTimeFirst();
}

/** Answers how to empty the composer of what stands in it now. What is changed in the meantime belongs to the next post. */
function prepareReset(): () => void {
  const { caption, hashtags, campaign, tikTokChoices, attachments } = draft;
  function emptying<Value>(field: Signal<Value>, empty: Value) {
    const sent = field.value;
    return () => {
      // Emptied only if it still holds what was sent; a caption rewritten during the sending
      // stays.
      if (field.value === sent) field.value = empty;
    };
  }
  const steps = [
    ...[caption, hashtags, campaign, attachments.thumbnail].map((field) => emptying(field, '')),
    emptying(tikTokChoices, NO_CHOICES),
  ];
  const urls = attachments.urls.value;
  return () =>
    batch(() => {
      for (const empty of steps) empty();
      // Takes out only the urls that were sent: with [a, b] sent and c added since, [c] remains.
      attachments.urls.value = attachments.urls.value.filter((url) => !urls.includes(url));
    });
}

/** The text stays for another try, which must not post again where it went, nor to a client who was chosen since. */
function keepFailed(failed: Outcome[], asDraft: boolean, clientId: string | undefined): void {
  // Only the failed networks stay chosen, so of two networks with one failure a retry goes to that
  // one alone.
  draft.platforms.value = activeClientId.value === clientId ? failed.map(({ target }) => target.provider) : [];
  const opening = asDraft ? lang('Not saved — ', 'Haijahifadhiwa — ') : lang('Not published — ', 'Haijachapishwa — ');
  toast(
    opening + failed.map(({ target, reason }) => `${providerLabel(target.provider)}: ${reason}`).join(' · '),
    'error',
  );
}

function successText(count: number, { scheduledFor }: PostContent, asDraft: boolean): string {
  if (asDraft) return lang(`${counted(count, 'draft')} saved`, `Rasimu ${count} zimehifadhiwa`);
  return scheduledFor
    ? lang(`Scheduled ${counted(count, 'post')}`, `Machapisho ${count} yamepangwa`)
    : lang(`Processed ${counted(count, 'post')}`, `Machapisho ${count} yametumwa`);
}

async function send(asDraft: boolean, tikTok: TikTok): Promise<unknown> {
  const problem = await problemWith(asDraft, tikTok);
  if (problem) return toast(problem, 'error');
  const content = {
    body: currentBody.value,
    utmCampaign: draft.campaign.value.trim() || undefined,
    ...draft.attachments.handOver(),
    tiktokPost: tikTok.options(),
    scheduledFor: !asDraft && chosenTime() ? scheduledTime(chosenTime()) : undefined,
  };
  // Must be prepared before the wait below, with nothing awaited since `content` was built, so
  // that it remembers exactly what is sent.
  const reset = prepareReset();
  // Remembered now, because the user can switch clients while the post is on its way.
  const clientId = activeClientId.value;
  const outcomes = await publish(targets.value, { content, asDraft });
  const failed = outcomes.filter(({ reason }) => reason);
  const warning = outcomes.find((outcome) => outcome.warning)?.warning;
  // Failures come before warnings, since they decide which networks stay chosen. A warning is
  // handed over first, so that it is not lost beside the error.
  if (failed.length > 0) {
    if (warning) addToToast(warning);
    return keepFailed(failed, asDraft, clientId);
  }
  if (warning) {
    // What was corrected too late stays, to be put into the post, but must not go out once more by a second press.
    draft.platforms.value = [];
    return tellWarning(warning);
  }
  reset();
  return toast(successText(outcomes.length, content, asDraft));
}

export async function submitDraft(action: 'draft' | 'publish', tikTok: TikTok): Promise<void> {
  if (draft.isSending.value) return;
  // Set before anything is awaited, so a second press finds it. `finally` clears it even if the
  // sending throws, or the composer would stay blocked.
  draft.isSending.value = true;
  await send(action === 'draft', tikTok).finally(() => (draft.isSending.value = false));
}
