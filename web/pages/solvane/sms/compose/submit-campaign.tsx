/*
 * Takes the draft from the sheet to the server. A campaign is built from the draft, checked for
 * problems, confirmed with fresh figures unless it is a draft, and then saved. After a successful
 * save the sheet closes and the campaigns section is shown. The test message takes a shorter way:
 * it uses the text alone and leaves the draft as it is.
 */
import { instantOf } from '#contract/calendar-day.ts';
import { formatPhone } from '#contract/phone-number.ts';
import type { Campaign, NewCampaign, Recurrence } from '#contract/solvane/bulk.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { failureText } from '#core/requests/request.ts';
import { actor } from '#core/session/session-store.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { balanceText, eventsSmsBalance } from '#features/events-sms.ts';
import { passedTime } from '#features/sms-compose/time-to-come.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { createTypedSave } from '#ui/form/form-save.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { tellWarning } from '#ui/form/use-form.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { bulkData, signed } from '../bulk-data.ts';
import { openCampaign } from '../campaigns/campaign-rows.tsx';
import { BULK_WORDS, bulkErrors, contactsCount, refusals, repeats } from '../words.ts';
import { audienceOf, draft, EMPTY_DRAFT, isEmptyAudience } from './draft.ts';

export interface Timing {
  /**
   * A local date and time from the form, turned into an instant by scheduleOf.
   */
  sendAt: string;
  recurrence: Recurrence;
  /**
   * Counts only together with a repeat.
   */
  untilDay: string;
}

export const scheduleWord = () => lang('Schedule', 'Panga');
export const testWord = () => lang('Test', 'Jaribio');

export function askPreview({ body, audience }: Pick<NewCampaign, 'body' | 'audience'>) {
  // A blank text goes out as one space, so that recipients can be counted before anything is
  // written.
  return bulkData.call('POST /solvane/bulk/preview', { body: signed({ body: body || ' ', audience }) });
}

/**
 * Gives the first problem found, or a falsy value when there is none. Drafts need a text and an
 * audience too, but skip the checks of time.
 */
function problemOf({ body, audience, mode, scheduledFor, recurrenceUntil }: NewCampaign): string | false {
  if (!body.trim()) return bulkErrors.label('message_body_required');
  if (isEmptyAudience(audience)) return bulkErrors.label('audience_required');
  if (mode !== 'schedule') return false;
  if (!scheduledFor) return bulkErrors.label('scheduled_for_invalid');
  // Compared as text, which is right only while both instants are in the same ISO form.
  if (recurrenceUntil && recurrenceUntil < scheduledFor)
    return lang('The end date is before the first message.', 'Tarehe ya mwisho ni kabla ya ujumbe wa kwanza.');
  return passedTime(scheduledFor);
}

function scheduleOf({ sendAt, recurrence, untilDay }: Timing) {
  const hasEnd = recurrence !== 'none' && untilDay;
  // The end day counts in full: 23:59:59 at UTC+3 is 20:59:59 UTC on that day, so a message later
  // that evening would fall outside.
  return {
    scheduledFor: instantOf(sendAt),
    recurrence,
    recurrenceUntil: hasEnd ? new Date(`${untilDay}T23:59:59+03:00`).toISOString() : undefined,
  };
}

/** The figures are those of this very text and audience; without them the question names none. */
async function confirmCampaign(campaign: NewCampaign): Promise<boolean> {
  const { mode, scheduledFor, recurrence = 'none', body } = campaign;
  const reply = await askPreview(campaign);
  // A failed preview does not stop the campaign. The question then speaks of everyone chosen and
  // quotes the text with its variables unfilled.
  const preview = reply.ok ? reply.data : undefined;
  const reach = preview
    ? `${contactsCount(preview.recipientCount)} · ${preview.creditsEstimate} SMS`
    : lang('everyone chosen', 'wote waliochaguliwa');
  const lines = [
    dotted(
      lang('The message goes to ', 'Ujumbe utatumwa kwa ') + reach,
      eventsSmsBalance.data && `${WORDS.balance()}: ${balanceText()}`,
    ),
    ...(scheduledFor
      ? [
          dotted(
            lang('Time: ', 'Muda: ') + formatDateTime(scheduledFor),
            recurrence !== 'none' && `↻ ${repeats.label(recurrence)}`,
          ),
        ]
      : []),
    '',
    `“${preview?.samples?.[0]?.body ?? body}”`,
  ];
  // Drafts do not reach this question, so what is not an immediate send is a schedule.
  const words =
    mode === 'send'
      ? { title: lang('Send now?', 'Tuma sasa?'), okText: BULK_WORDS.sendNow() }
      : { title: lang('Schedule campaign?', 'Panga kampeni?'), okText: scheduleWord() };
  return vxConfirm(lines.join('\n'), words);
}

/**
 * For an immediate send the count is taken from the created campaign, not from the preview.
 */
function outcomeText(mode: NewCampaign['mode'], { recipientCount, scheduledFor }: Campaign): string {
  if (mode === 'draft') return BULK_WORDS.saved();
  return mode === 'send'
    ? `${lang('Sending to', 'Inatumwa kwa')} ${contactsCount(recipientCount)}…`
    : lang('Scheduled: ', 'Imepangwa: ') + formatDateTime(scheduledFor);
}

/** One for each opening of the sheet, since it knows what became of the earlier tries. */
export const createCampaignSave = () =>
  createTypedSave((campaign: NewCampaign) => bulkData.call('POST /solvane/bulk/campaigns', { body: signed(campaign) }));

export async function submitCampaign(
  mode: NewCampaign['mode'],
  timing: Timing,
  save: ReturnType<typeof createCampaignSave>,
  closeSheet: () => void,
): Promise<void> {
  const { body, name } = draft.value;
  // Built before the first wait, so edits made to the draft while the question is open do not
  // enter this campaign.
  const campaign = {
    body,
    name,
    audience: audienceOf(draft.value),
    mode,
    ...(mode === 'schedule' && scheduleOf(timing)),
  };
  const problem = problemOf(campaign);
  if (problem) return toast(problem, 'error');
  // Declining leaves the sheet open and the draft as it was.
  if (mode !== 'draft' && !(await confirmCampaign(campaign))) return undefined;
  const { result, sent, warning } = await save(campaign);
  // A refused request also keeps the sheet and the draft, so the same opening can try again.
  if (!result.ok) return toast(failureText(result, refusals()), 'error');
  const made = result.data;
  // An accepted request can still carry a failed campaign, so the status is checked before any
  // success is announced. That campaign exists on the server, and the draft is emptied for it as
  // well.
  if (warning) tellWarning(warning);
  else if (made.status === 'failed')
    toast(made.errorCode ? bulkErrors.label(made.errorCode) : lang('SMS failed', 'SMS imeshindwa'), 'error');
  else toast(outcomeText(mode, made));
  // What was corrected too late stays, for another message.
  if (!warning) draft.value = EMPTY_DRAFT;
  closeSheet();
  showSection('campaigns');
  // Follows the mode of the campaign the save reports as sent, which need not be the one just
  // asked for. A campaign sent at once is opened in detail; the others stay in the list.
  return sent.mode === 'send' ? openCampaign(made.id, made.status) : undefined;
}

export async function testSend(): Promise<void> {
  // Read once, so the test carries the text as it stood when the dialog was opened.
  const { body } = draft.value;
  if (!body.trim()) return toast(bulkErrors.label('message_body_required'), 'error');
  const outcome = await openFormDialog({
    title: testWord(),
    description: lang(
      'Send this message to one number (yours) to see how it arrives before sending to everyone.',
      'Tuma ujumbe huu kwa namba moja (yako) uone unavyofika kabla ya kutuma kwa wote.',
    ),
    size: 'small',
    submitLabel: WORDS.send(),
    initial: { phone: formatPhone(actor.value?.phone) },
    submit: ({ phone }) => bulkData.call('POST /solvane/bulk/test-send', { body: signed({ phone, body }) }),
    failure: refusals(),
    body: ({ fields }) => (
      <TextField field={fields.phone} label={WORDS.phone()} type="tel" placeholder="07xx xxx xxx" required />
    ),
  });
  // A simulated send reached no phone, so it is told as an error although the request succeeded.
  if (outcome?.simulated) return toast(bulkErrors.label('sms_not_connected'), 'error');
  // Without an outcome no message is shown.
  return outcome && toast(lang('Test sent', 'Jaribio limetumwa'));
}
