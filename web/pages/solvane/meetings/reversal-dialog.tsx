/*
 * Asks how a meeting is to be postponed, cancelled or restored, and carries it out. On submit the
 * notice goes out first, then the meeting's waiting SMS jobs are cancelled unless it is being
 * restored, and last the new state is stored together with the time of the notice. What was sent
 * is remembered while the dialog is open, so that a repeated submit picks up where the last one
 * failed. A notice that did not go out does not stop the change, but is reported once it is saved.
 */
import { useRef } from 'preact/hooks';
import { instantOf } from '#contract/calendar-day.ts';
import { DAY_MS } from '#contract/durations.ts';
import type { Locale } from '#contract/solvane/guest.ts';
import { type Meeting, type ReversalMode } from '#contract/solvane/meeting.ts';
import type { Plan } from '#contract/solvane/plan.ts';
import { guestLanguage, lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { randomUuid } from '#core/uuid.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { withWorkspace } from '../event-data.ts';
import type { InEvent } from '../frame/event-view.tsx';
import { savePlan, withRecord } from '../preparations/save-plan.ts';
import { SmsTextField } from '../sms-sending/sms-text-field.tsx';
import { EVENT_WORDS } from '../words.ts';
import { cancelOwnJobs, sendNotice } from './meeting-messages.ts';
import { dayAndTimeOf, meetingReversalBody, type Reversal, stripNonGsm7 } from './meeting-wording.ts';

const modes = vocabulary<ReversalMode>({
  postpone_date: ['Postpone to a new date', 'Ahirisha hadi tarehe mpya'],
  postpone_open: ['Postpone, date to follow', 'Ahirisha, tarehe itafuata'],
  cancel: ['Cancel the meeting', 'Futa kikao'],
  restore: ['Restore the meeting', 'Rejesha kikao'],
});

/**
 * A meeting moved to a known date counts as scheduled again; the postponed status is kept for one
 * whose date is still open.
 */
const STATUS_AFTER = {
  postpone_date: 'scheduled',
  restore: 'scheduled',
  postpone_open: 'postponed',
  cancel: 'cancelled',
} as const;

interface Values {
  mode: ReversalMode;
  /**
   * Keeps its value while the date field is hidden, so it must be read together with needsDate.
   */
  when: string;
  reason: string;
  sendsSms: boolean;
  /** Null until the organiser edits the notice; till then it follows the other fields. */
  editedText: string | null;
}

/**
 * Offers the date of an earlier postponement, or else the same time a week on: a start on 5
 * September gives 12 September. The NaN test is needed because toISOString throws on an invalid
 * date.
 */
function defaultNewDate({ postponedToAt, startsAt }: Meeting): string {
  const weekLater = Date.parse(startsAt) + 7 * DAY_MS;
  return dayAndTimeOf(postponedToAt || (Number.isNaN(weekLater) ? '' : new Date(weekLater).toISOString()));
}

/** Those who were never told of a postponement still know the meeting by its earlier time. */
function knownStart({ startsAt, postponedFromAt, lastReversal, noticeSentAt }: Meeting): string {
  // Moved from the 5th to the 12th without a notice and then to the 19th, the meeting is still
  // announced as that of the 5th. Once a notice has gone out, its present start is the known one.
  return (lastReversal === 'postpone_date' && !noticeSentAt && postponedFromAt) || startsAt;
}

function reversed(meeting: Meeting, { mode, newMoment, reason }: Reversal): Meeting {
  // Without a new moment the three times stay as they are. The old start is taken from knownStart,
  // so that a second untold move does not overwrite the time the guests know.
  const moved = newMoment
    ? { startsAt: newMoment, postponedToAt: newMoment, postponedFromAt: knownStart(meeting) }
    : undefined;
  return {
    ...meeting,
    ...moved,
    status: STATUS_AFTER[mode],
    lastReversal: mode,
    reversalReason: reason.trim() || undefined,
  };
}

function ReversalDialog({
  workspace,
  meeting,
  mode,
  close,
}: InEvent & { meeting: Meeting; mode: ReversalMode; close: () => void }) {
  // Restoring asks for a date only when the meeting was postponed; a cancelled one goes back to
  // the start it still has.
  const needsDate = (values: Values) =>
    values.mode === 'postpone_date' || (values.mode === 'restore' && meeting.status === 'postponed');
  // The date field is filled from the beginning, so its value counts only where a date is asked
  // for. Otherwise a plain cancellation would also move the meeting by a week.
  const reversalOf = (values: Values): Reversal => ({
    ...values,
    newMoment: needsDate(values) && values.when ? instantOf(values.when) : undefined,
  });
  // An edited text is used for both languages, even when it was emptied. The default text names
  // the meeting by the start the guests know, and the new moment comes from the reversal.
  const textOf = (values: Values, locale: Locale) =>
    values.editedText ??
    stripNonGsm7(meetingReversalBody({ ...meeting, startsAt: knownStart(meeting) }, reversalOf(values), locale));
  // When only the store fails, the next try must not text everyone again.
  const sent = useRef<{ text: string; at: string }>(undefined);
  // Kept outside the form's result so that onSaved can tell an unconfirmed notice from one that
  // failed.
  const isInDoubt = useRef(false);

  async function tellAudience(values: Values): Promise<string | undefined> {
    const bodies = { bodySw: textOf(values, 'sw'), bodyEn: textOf(values, 'en') };
    // The same text is not sent twice, while an edited one goes out as a new notice. The Swahili
    // body can stand for both, since the two are built from the same values.
    if (sent.current?.text !== bodies.bodySw) {
      const notice = await sendNotice(workspace, meeting, bodies);
      isInDoubt.current = notice.isInDoubt;
      if (notice.ok) sent.current = { text: bodies.bodySw, at: new Date().toISOString() };
    }
    // After an edited text has failed, the remembered one no longer matches, so the notice counts
    // as not sent.
    return sent.current?.text === bodies.bodySw ? sent.current.at : undefined;
  }

  const form = useForm<Values, { isUntold: boolean }>({
    initial: {
      mode,
      when: defaultNewDate(meeting),
      reason: meeting.lastReversal === mode ? (meeting.reversalReason ?? '') : '',
      sendsSms: true,
      editedText: null,
    },
    // The new state is stored whatever became of the notice: stopping the reminders matters more.
    async submit(values) {
      const noticeSentAt = values.sendsSms ? await tellAudience(values) : undefined;
      // A restored meeting keeps its jobs. Otherwise the ids that could not be cancelled stay on
      // the meeting, so that a later try can still reach them.
      const cancelled = values.mode === 'restore' ? undefined : await cancelOwnJobs(workspace, meeting);
      const smsJobId = cancelled ? cancelled.kept : meeting.smsJobId;
      const change = ({ meetings }: Plan) => {
        // Starts from the meeting as the plan now has it, so that changes made since the dialog
        // opened are kept. The notice time and job ids are set last and replace the stored ones,
        // even with undefined, which is what makes the list show the reversal as untold.
        const current = meetings.find(({ id }) => id === meeting.id) ?? meeting;
        return { meetings: withRecord(meetings, { ...reversed(current, reversalOf(values)), noticeSentAt, smsJobId }) };
      };
      // A second try may have learnt that the notice did go out, so it is stored anew under a key of its own.
      const stored = await savePlan(workspace, change, { 'idempotency-key': randomUuid() });
      // A failed cancellation is reported although the change may be stored already: the dialog
      // then stays open, and submitting again retries the jobs without repeating a notice that
      // went out.
      return cancelled?.failure ?? mapResult(stored, () => ({ isUntold: values.sendsSms && !noticeSentAt }));
    },
    // Leaving the SMS out on purpose is no error, so isUntold is true only when a notice was
    // wanted and has no sent time.
    onSaved({ isUntold }) {
      close();
      if (isUntold)
        toast(
          isInDoubt.current
            ? lang(
                'Meeting reversed but the SMS is not confirmed — try again',
                'Kikao kimesitishwa lakini SMS haijathibitishwa — jaribu tena',
              )
            : lang(
                'Meeting reversed but the SMS did not go out — try again',
                'Kikao kimesitishwa lakini SMS haijatumwa — jaribu tena',
              ),
          'error',
        );
      else toast(EVENT_WORDS.saved());
    },
  });
  const { fields, values } = form;

  return (
    <FormDialog
      form={form}
      title={modes.label(values.mode)}
      description={meeting.title}
      columns={1}
      submitLabel={
        values.sendsSms
          ? lang('Confirm & send', 'Thibitisha na tuma')
          : lang('Confirm without SMS', 'Thibitisha bila SMS')
      }
    >
      {mode !== 'restore' && (
        <RadioField
          field={fields.mode}
          aria-label={WORDS.type()}
          layout="column"
          options={modes.options().filter(({ value }) => value !== 'restore')}
        />
      )}
      {needsDate(values) && <DateTimeField field={fields.when} label={lang('New date', 'Tarehe mpya')} required />}
      <TextField field={fields.reason} label={WORDS.reason()} />
      <CheckboxField field={fields.sendsSms} label={lang('Send the notice by SMS', 'Tuma taarifa kwa SMS')} wide />
      {values.sendsSms && (
        <SmsTextField value={textOf(values, guestLanguage.value)} onChange={(editedText) => form.set({ editedText })} />
      )}
    </FormDialog>
  );
}

export const showMeetingReversal = withWorkspace((workspace, meeting: Meeting, mode: ReversalMode) =>
  openDialog((close) => <ReversalDialog workspace={workspace} meeting={meeting} mode={mode} close={close} />),
);
