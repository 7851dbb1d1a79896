import type { SmsJob } from '#contract/solvane/sms-job.ts';
import { SIMULATED_JOB } from '#contract/solvane/sms-job.ts';
import type { Wording } from '#contract/solvane/sms-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { eventData, perEvent } from '../event-data.ts';
import { finishSmsProgress, showSmsProgress } from '../sms-sending/sms-progress.tsx';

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

export const bodyOf = ({ bodyEn = '', bodySw = '' }: Wording) => lang(bodyEn || bodySw, bodySw || bodyEn);

export const confirmSend = () => lang('Send this SMS now?', 'Tuma SMS hii sasa?');

function jobOutcome({ status, errorMessage, sentCount, recipientCount, failedCount = 0 }: Partial<SmsJob>) {
  if (errorMessage === SIMULATED_JOB) {
    const sub = lang(
      'Messages did not reach recipients — no SMS provider is configured. Go to Settings → Bulk SMS, connect a valid SMS account, then resend.',
      'SMS hazikufika kwa wapokeaji — mtoa huduma wa SMS hajawekwa. Nenda Mipangilio → Bulk SMS uunganishe akaunti sahihi ya SMS, kisha tuma tena.',
    );
    return { ok: false, holdMs: 3600, title: lang('NOT actually sent', 'HAZIKUTUMWA kikweli'), sub };
  }
  const ok = status !== 'failed';
  return {
    ok,
    title: ok ? lang('SMS sent', 'SMS zimetumwa') : lang('SMS failed', 'SMS imeshindwa'),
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
  if (reply.ok) finishSmsProgress(jobOutcome(reply.data.job ?? reply.data));
  else {
    finishSmsProgress({ ok: false, holdMs: 2200, title: lang('Error', 'Hitilafu'), sub: failureText(reply) });
    toast(failureText(reply), 'error');
  }
  return reply;
}
