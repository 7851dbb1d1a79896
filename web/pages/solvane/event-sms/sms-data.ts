/*
 * Loads an event's SMS tab and automations, and carries a send from the question before it to the
 * outcome after it. confirmSend has the server count the people and credits for a job and puts the
 * numbers to the organiser. sendWithProgress runs the request and turns its reply into the closing
 * state of the progress card. Neither calls the other, so a caller that wants the question has to
 * ask it before it starts the send.
 */
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import { type NewSmsJob, SIMULATED_JOB, type SmsJob } from '#contract/solvane/sms-job.ts';
import type { Wording } from '#contract/solvane/sms-requests.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { eventData, perEvent } from '../event-data.ts';
import { finishSmsProgress, showSmsProgress, someNotSent } from '../sms-sending/sms-progress.tsx';
import { toGuests } from '../words.ts';

export const smsTab = perEvent((params) => eventData.call('GET /solvane/events/:eventId/sms', { params }));
export const automations = perEvent((params) => eventData.call('GET /solvane/events/:eventId/automations', { params }));

export const smsAudiences = vocabulary({
  all: ['All guests', 'Waalikwa wote'],
  paid: ['Fully paid', 'Waliomaliza'],
  partial: ['Part paid', 'Waliolipa sehemu'],
  unpaid: ['Nothing paid', 'Hawajalipa'],
  no_pledge: ['No pledge', 'Hawajaahidi'],
  committee: ['Committee', 'Wanakamati'],
  card_holders: ['Card holders', 'Wenye kadi'],
  card_double: ['Double card holders', 'Wenye kadi ya Double'],
  card_single: ['Single card holders', 'Wenye kadi ya Single'],
  familia_owing: ['Family still owing', 'Familia wasiomaliza'],
  guest: ['One guest', 'Mwalikwa mmoja'],
});

/**
 * Each language falls back to the other, so a guest text is empty only when both bodies are. With
 * bodySw 'Karibu' and no bodyEn, toGuests gets 'Karibu' twice.
 */
export const bodyOf = ({ bodyEn = '', bodySw = '' }: Wording) => toGuests(bodyEn || bodySw, bodySw || bodyEn);

/** Longer ones may not fit into a request's address. */
const LONGEST_PREVIEWED = 1000;

/** The question names the people and the credits. A server that does not count credits leaves them to an estimate. */
export async function confirmSend(params: { eventId: string }, job: NewSmsJob): Promise<boolean> {
  const { audience, committeeId, committeeRole, guestGroup, addedWindow, guestId } = job;
  const text = job.locale === 'en' ? job.bodyEn : job.bodySw;
  // The text goes along so that credits can be counted from the real wording. One of 1001
  // characters is left out, because spreading false adds no key, and the audience is still
  // counted.
  const preview = await eventData.call('GET /solvane/events/:eventId/sms/audience-preview', {
    params,
    query: {
      audience,
      committeeId,
      committeeRole,
      guestGroup,
      addedWindow,
      guestId,
      ...(text.length <= LONGEST_PREVIEWED && { text }),
    },
  });
  // Defaults are filled from left to right, so credits can build on count: 40 people and a text of
  // 2 parts give 80. A credits value of 0 from the server stays 0, since only undefined takes the
  // default. A failed preview becomes an empty object and leaves both at 0.
  const { count = 0, credits = count * smsMeter(text).parts } = preview.ok ? preview.data : {};
  const question = lang('Send this SMS now?', 'Tuma SMS hii sasa?');
  const people = lang(`It goes to ${counted(count, 'person', 'people')}`, `Itaenda kwa watu ${count}`);
  const cost = lang(` and takes ${counted(credits, 'SMS credit')}`, ` na itatumia SMS ${credits} za salio`);
  // A count of 0 can mean an empty audience or a failed preview, so the bare question is asked and
  // no number is claimed.
  return vxConfirm(count > 0 ? `${question} ${people}${credits > 0 ? cost : ''}.` : question);
}

/** Some of its messages did not go out. */
export const isPartlySent = ({ status, failedCount = 0, sentCount, recipientCount }: Partial<SmsJob>) =>
  status === 'sent' && (failedCount > 0 || (sentCount ?? 0) < (recipientCount ?? 0));

function jobOutcome(job: Partial<SmsJob>) {
  const { status, errorMessage, sentCount, recipientCount, failedCount = 0 } = job;
  // This check comes before the status is read, so a simulated job is reported as not sent
  // whatever its status and counts say.
  if (errorMessage === SIMULATED_JOB) {
    const sub = lang(
      'Messages did not reach recipients — no SMS provider is configured. Go to Settings → Bulk SMS, connect a valid SMS account, then resend.',
      'SMS hazikufika kwa wapokeaji — mtoa huduma wa SMS hajawekwa. Nenda Mipangilio → Bulk SMS uunganishe akaunti sahihi ya SMS, kisha tuma tena.',
    );
    return { ok: false, holdMs: 3600, title: lang('NOT actually sent', 'HAZIKUTUMWA kikweli'), sub };
  }
  const ok = status !== 'failed';
  // A partial send needs the status 'sent', so it can't hide a failed job. With 48 of 50 sent and
  // 2 failed, ok turns false, the title becomes the one for some not sent, and the line below
  // gives 48/50 and the 2 failures.
  const isPartly = isPartlySent(job);
  const title = ok ? lang('SMS sent', 'SMS zimetumwa') : lang('SMS failed', 'SMS imeshindwa');
  return {
    ok: ok && !isPartly,
    ...(isPartly && { holdMs: 3600 }),
    title: isPartly ? someNotSent() : title,
    sub: dotted(
      `${lang('Sent', 'Imetumwa')} ${sentCount ?? '?'}/${recipientCount ?? '?'}`,
      failedCount > 0 && `${lang('failed', 'zimeshindwa')} ${failedCount}`,
      errorMessage,
    ),
  };
}

/** Runs a send under the progress card, which tells the send's own outcome whatever becomes of the reload after it. */
export async function sendWithProgress<Reply extends Partial<SmsJob> & { job?: SmsJob }>(
  send: () => Promise<Result<Reply>>,
  words?: { title: string; sub: string },
) {
  showSmsProgress(words);
  const reply = await send();
  // Some replies wrap the job in a job field and others are the job themselves; both lead to the
  // same outcome.
  if (reply.ok) finishSmsProgress(jobOutcome(reply.data.job ?? reply.data));
  else {
    finishSmsProgress({ ok: false, holdMs: 2200, title: lang('Error', 'Hitilafu'), sub: failureText(reply) });
    toast(failureText(reply), 'error');
  }
  return reply;
}
