/*
 * Keeps a post that is being composed as signals and submits it to the ticked accounts. The
 * targets are worked out from the ticked ids, which the check on long X videos may narrow and
 * which a submission resets to the accounts that failed. Submitting looks for one problem to show,
 * then puts the X question, and only then hands the text, attachments and TikTok options to the
 * publisher, whose outcomes come in one by one.
 */
import { computed, signal } from '@preact/signals';
import { isConnected, providerLabel, type SocialConnection, takesPosts } from '#contract/social-media/connection.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { addToToast, toast } from '#ui/feedback/toast.tsx';
import { tellWarning } from '#ui/form/use-form.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { smVideoDurationSeconds } from '../media/media-rules.ts';
import { passedTimeText, scheduledTime } from '../posts/post-rules.ts';
import { connections } from '../social-data.ts';
import { createAttachments, MEGABYTE } from './attachments.ts';
import { addMediaFirst, createPublisher, type Outcome, pickTimeFirst, writeSomethingFirst } from './publish.ts';
import type { TikTok } from './tiktok-panel.tsx';
import { NO_CHOICES } from './tiktok-rules.ts';

/**
 * The 2:20 that the question below names. A video of exactly 140 seconds still passes.
 */
const X_VIDEO_SECONDS = 140;

/**
 * Answers false when the file fits; a video of exactly 500 MB does. Whatever has no video type,
 * even an empty one, is held to the 20 MB limit.
 */
function sizeProblem({ size, type }: File): string | false {
  if (type.startsWith('video/'))
    return (
      size > 500 * MEGABYTE &&
      lang('File too large. Max 500MB for videos', 'Faili ni kubwa mno. Mwisho 500MB kwa video')
    );
  return (
    size > 20 * MEGABYTE && lang('File too large. Max 20MB for images', 'Faili ni kubwa mno. Mwisho 20MB kwa picha')
  );
}

/**
 * One publisher lives as long as the draft, because it remembers each account's unfinished try. A
 * new one for each submission would forget a post whose reply was lost, and a retry could send it
 * twice.
 */
export function createSheetDraft() {
  const ticked = signal<string[]>([]);
  // Empty until the connections are read. An account that is no longer connected drops out of the
  // targets too, even while its id is still ticked.
  const accounts = computed(() =>
    (connections().data ?? []).filter((account) => isConnected(account) && takesPosts(account.provider)),
  );
  return {
    text: signal(''),
    when: signal('now'),
    dateTime: signal(''),
    attachments: createAttachments(sizeProblem),
    tikTokChoices: signal(NO_CHOICES),
    accounts,
    ticked,
    targets: computed(() => accounts.value.filter(({ connectionId }) => ticked.value.includes(connectionId))),
    outcomes: signal<Outcome[]>([]),
    publish: createPublisher(),
  };
}

export type SheetDraft = ReturnType<typeof createSheetDraft>;

/**
 * Gives the first problem found, or an empty string. A draft leaves before the checks on media and
 * time, so it can be saved without either, but its TikTok choices must be complete.
 */
async function problemWith(
  { text, attachments, targets, when, dateTime }: SheetDraft,
  tikTok: TikTok,
): Promise<string> {
  if (!text.value.trim() && attachments.urls.value.length === 0) return writeSomethingFirst();
  if (targets.value.length === 0) return lang('Select at least one channel', 'Chagua angalau akaunti moja');
  if (when.value === 'draft') return tikTok.draftProblem();
  const missing = addMediaFirst(targets.value, attachments.urls.value);
  if (missing || when.value === 'now') return missing;
  return dateTime.value ? passedTimeText(dateTime.value) : pickTimeFirst();
}

/**
 * The length is rounded up, so that a video just over the limit never reads as 2:20: 140.4 seconds
 * becomes 141 and shows as 2:21.
 */
function skipXQuestion(seconds: number, several: boolean): string {
  const whole = Math.ceil(seconds);
  const length = `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
  return lang(
    `This video is ${length} long. X reports ${several ? 'these X accounts do' : 'this X account does'} not have X Premium, and X only accepts videos up to 2:20 without it, so X will refuse it.\n\nOK = publish to the other channels and skip ${several ? 'those X accounts' : 'X'}\nCancel = go back (trim the video, or get X Premium, then publish again)`,
    `Video hii ina urefu wa ${length}. Bila X Premium, X hupokea video za hadi 2:20 tu, hivyo itaikataa.\n\nSawa = chapisha kwenye akaunti nyingine na uache X\nGhairi = rudi (punguza video, au pata X Premium, kisha chapisha tena)`,
  );
}

/**
 * Compares with false on purpose: an account whose Premium state is unknown isn't held to the
 * limit.
 */
const lacksPremium = ({ provider, xPremium }: SocialConnection) => provider === 'x' && xPremium === false;

/** Offers to leave out the X accounts that would refuse a long video. Answers whether to go on. */
async function passesXLimit({ targets, ticked, attachments }: SheetDraft): Promise<boolean> {
  const capped = targets.value.filter(lacksPremium);
  const video = attachments.video.value;
  // The video is measured only when an account is capped. Without a length there is nothing to
  // compare, and the post goes on.
  const seconds = capped.length > 0 && video ? await smVideoDurationSeconds(video) : null;
  if (seconds === null || seconds <= X_VIDEO_SECONDS) return true;
  if (!(await vxConfirm(skipXQuestion(seconds, capped.length > 1)))) return false;
  // Changes the user's own selection, so the targets that the submission reads afterwards are
  // already without these accounts.
  ticked.value = targets.value.filter((target) => !lacksPremium(target)).map(({ connectionId }) => connectionId);
  if (ticked.value.length === 0)
    toast(lang('No channels left to publish to', 'Hakuna akaunti iliyobaki ya kuchapishia'), 'error');
  return ticked.value.length > 0;
}

/**
 * With 3 targets and 1 failure, it tells of 2/3 and names the network that failed.
 */
function summaryOf(total: number, failed: Outcome[], when: string): string {
  const went = total - failed.length;
  const labels = failed.map(({ target }) => providerLabel(target.provider)).join(', ');
  if (went === 0)
    return lang(`All ${counted(total, 'channel')} failed to publish`, `Akaunti zote ${total} zimeshindwa kuchapisha`);
  if (went < total)
    return lang(
      `Published to ${went}/${total} channels. Failed: ${labels}`,
      `Limechapishwa kwenye akaunti ${went}/${total}. Zilizoshindwa: ${labels}`,
    );
  if (when === 'draft')
    return lang(`Draft saved for ${counted(total, 'channel')}`, `Rasimu imehifadhiwa kwa akaunti ${total}`);
  return when === 'schedule'
    ? lang(`Scheduled to ${counted(total, 'channel')}!`, `Limepangwa kwa akaunti ${total}!`)
    : lang(`Published to ${counted(total, 'channel')}!`, `Limechapishwa kwenye akaunti ${total}!`);
}

/** Answers whether every target took the post as it stands. Otherwise only those that failed stay ticked. */
export async function submitSheet(sheet: SheetDraft, tikTok: TikTok): Promise<boolean> {
  const { outcomes, when } = sheet;
  const asDraft = when.value === 'draft';
  const problem = await problemWith(sheet, tikTok);
  if (problem) toast(problem, 'error');
  // The X question comes last, so nobody is asked to drop accounts for a post that can't go yet.
  // Drafts skip it.
  if (problem || !(asDraft || (await passesXLimit(sheet)))) return false;

  outcomes.value = [];
  const scheduledFor = when.value === 'schedule' ? scheduledTime(sheet.dateTime.value) : undefined;
  const all = await sheet.publish(sheet.targets.value, {
    content: {
      body: sheet.text.value.trim(),
      ...sheet.attachments.handOver(),
      tiktokPost: tikTok.options(),
      scheduledFor,
    },
    asDraft,
    repeatsOnQueue: true,
    // Assigns a new array each time, since a signal doesn't notice a push into the old one.
    onOutcome: (outcome) => (outcomes.value = [...outcomes.value, outcome]),
  });
  const failed = all.filter(({ reason }) => reason);
  // Pressing publish again then retries only the failures. An outcome with a warning has no
  // reason, so it is unticked as well.
  sheet.ticked.value = failed.map(({ target }) => target.connectionId);
  const warning = all.find((outcome) => outcome.warning)?.warning;
  if (warning && failed.length === 0) tellWarning(warning);
  else {
    if (warning) addToToast(warning);
    toast(summaryOf(all.length, failed, when.value), failed.length > 0 ? 'error' : 'success');
  }
  return failed.length === 0 && !warning;
}
