/*
 * Holds the dialogs that schedule a proceeding and update an existing one. Both share
 * SittingFields, and their dates are kept as text until submit passes them through instantOf.
 * While a new proceeding is being scheduled, ReminderNote follows the typed date and tells what to
 * expect of the client's reminders. The update dialog adds the outcome and a next date, and gives
 * editedRecord a loader for the stored hearings.
 */
import type { Hearing, MatterPack } from '#contract/attorneys/case-records.ts';
import { dayAndTimeOf, instantOf } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { firm, matterStatuses, readCase } from '../../firm-data.ts';
import { firmFailure, pleaseSelect } from '../../firm-failures.ts';
import { textsToSend } from '../../form-values.ts';
import { proceedingKindOf, proceedingKindTerms } from '../../labels/own-terms.ts';
import { hearingStatuses } from '../../labels/terms.ts';
import { VenuePicker } from '../../pickers/court-pickers.tsx';
import { ProceedingKindPicker } from '../../pickers/term-pickers.tsx';

/**
 * Shows at most one note, chosen in order: a past date, then nothing when there is no client or
 * the case is closed, then a near or an ordinary date.
 */
function ReminderNote({ when, detail }: { when: string; detail: MatterPack['detail'] }) {
  useFresh(matterStatuses);
  // Compares two texts from the same day-and-time form, which works as long as that text sorts in
  // time order. This test comes before the client check, so a mistyped year is pointed out on a
  // case without a client too.
  if (when !== '' && when < dayAndTimeOf(now()))
    return (
      <Notice tone="warning">
        {lang(
          'This date has passed: nobody will be reminded of it. Check the year.',
          'Tarehe hii imepita: hakuna atakayekumbushwa. Angalia mwaka.',
        )}
      </Notice>
    );
  // A case is closed when its status is one that the status list marks as closing. Until that list
  // has data this is undefined, which counts as open, so the reminder note may show first and
  // vanish later.
  const isClosed = matterStatuses.data?.some(({ key, closes }) => closes && key === detail.status);
  if (!detail.clientId || isClosed) return null;
  // Near means less than DAY_MS from now. At 10:00 on Monday, 09:00 on Tuesday is near and 11:00
  // on Tuesday is not. A blank date isn't near, so an untouched form shows the ordinary note.
  const isNear = when !== '' && when < dayAndTimeOf(new Date(now().getTime() + DAY_MS));
  return (
    <Text tone="neutral">
      {isNear
        ? lang(
            'This may be too near for the automatic reminders. "Remind client now" in the menu of its row tells the client.',
            'Huenda muda uliobaki hautoshi kwa vikumbusho vya moja kwa moja. "Mkumbushe mteja sasa" kwenye menyu ya mstari wake humjulisha mteja.',
          )
        : lang(
            'The client is reminded automatically (Settings → Notifications).',
            'Mteja hukumbushwa moja kwa moja (Mipangilio → Arifa).',
          )}
    </Text>
  );
}

/**
 * Values for a new proceeding. Its keys also type SittingFields, so any form that uses those
 * fields must have the same four.
 */
const BLANK = { kind: 'mention', when: '', venue: '', purpose: '' };

/**
 * The fields both dialogs need. The kind and the date are required; the venue and the details may
 * stay blank.
 */
function SittingFields({ fields }: { fields: Fields<typeof BLANK> }) {
  return (
    <>
      <ProceedingKindPicker field={fields.kind} label={WORDS.type()} required={pleaseSelect(WORDS.type())} />
      <DateTimeField
        required={lang('Pick the date of the proceeding.', 'Chagua tarehe ya kikao.')}
        field={fields.when}
        label={lang('Scheduled at', 'Kimepangwa tarehe')}
      />
      <VenuePicker wide field={fields.venue} label={lang('Venue', 'Mahali')} />
      <TextField
        wide
        field={fields.purpose}
        label={lang('Details (optional)', 'Maelezo (si lazima)')}
        placeholder={lang('For directions', 'Kwa maelekezo')}
      />
    </>
  );
}

export function openProceedingForm({ detail }: MatterPack) {
  const title = lang('Schedule proceeding', 'Panga kikao');
  return openFormDialog({
    id: 'attHearingForm',
    title,
    submitLabel: title,
    size: 'large',
    initial: BLANK,
    // The date is split off because it has to become an instant; kind, venue and purpose stay
    // together in texts and go through textsToSend.
    submit: ({ when, ...texts }) =>
      firm.call('POST /attorneys/matters/:matterId/hearings', {
        params: { matterId: detail.matterId },
        body: { scheduledAt: instantOf(when), ...textsToSend(texts) },
      }),
    success: lang('Proceeding scheduled', 'Kikao kimepangwa'),
    failure: firmFailure(),
    // The body reads the current date out of the form's values, so the note changes as the user
    // picks another day.
    body: ({ fields, values: { when } }) => (
      <>
        <SittingFields fields={fields} />
        <ReminderNote when={when} detail={detail} />
      </>
    ),
  });
}

/**
 * The stored hearing as form values, used both to fill the update dialog and by editedRecord. A
 * hearing without a status is treated as scheduled, as the proceedings table does.
 */
const proceedingValues = (hearing: Hearing) => ({
  kind: proceedingKindOf(hearing),
  status: hearing.status ?? 'scheduled',
  venue: hearing.venue ?? '',
  purpose: hearing.purpose ?? '',
  outcome: hearing.outcome ?? '',
  when: dayAndTimeOf(hearing.scheduledAt),
  next: dayAndTimeOf(hearing.nextHearingAt),
});

export function openProceedingUpdate({ detail }: MatterPack, hearing: Hearing) {
  // Keeps the purpose as it was when the dialog opened; submit hands it to textsToSend next to the
  // edited one.
  const { hearingId, purpose = '' } = hearing;
  // Reads the case again on each call, so the hearings it returns are not the ones the pack was
  // opened with. A case without hearings gives an empty list.
  const readHearings = async () => mapResult(await readCase(detail.matterId), ({ hearings = [] }) => hearings);
  // nextKind is added to the starting values alone. It describes the follow-up, not this hearing,
  // and proceedingValues, which editedRecord is given, doesn't produce it. It starts as the same
  // kind as the current proceeding.
  return openFormDialog({
    title: lang('Update proceeding', 'Sasisha kikao'),
    size: 'large',
    initial: { ...proceedingValues(hearing), nextKind: proceedingKindOf(hearing) },
    record: editedRecord(readHearings, 'hearingId', hearing, proceedingValues),
    // A blank next date is allowed. An equal one is refused as well: with this proceeding on 10
    // May at 09:00, 09:00 that day gives the error and 09:01 passes. Like the reminder note, this
    // compares the dates as text.
    validate: ({ when, next }) => ({
      next:
        next !== '' &&
        next <= when &&
        lang('The next date must come after this proceeding.', 'Tarehe ijayo lazima iwe baada ya kikao hiki.'),
    }),
    // Venue and outcome are sent trimmed even when emptied, so clearing them reaches the server.
    // Purpose and the two kinds take the other route, through textsToSend.
    submit: (values) =>
      firm.call('PATCH /attorneys/hearings/:hearingId', {
        params: { hearingId },
        body: {
          status: values.status,
          venue: values.venue.trim(),
          outcome: values.outcome.trim(),
          scheduledAt: instantOf(values.when),
          nextHearingAt: instantOf(values.next),
          ...textsToSend({ purpose: values.purpose, kind: values.kind, nextKind: values.nextKind }, { purpose }),
        },
      }),
    // The message depends on the reply, not on the form: the user is told of a new proceeding when
    // the server returns a followUp.
    success: ({ followUp }) =>
      followUp
        ? lang('Saved. The next date is now its own proceeding.', 'Imehifadhiwa. Tarehe ijayo sasa ni kikao chake.')
        : lang('Proceeding updated', 'Kikao kimesasishwa'),
    failure: firmFailure(),
    // The sitting's own fields come first, then what happened at it. ReminderNote is left to the
    // scheduling dialog.
    body: ({ fields }) => (
      <>
        <SittingFields fields={fields} />
        <FieldSet legend={lang('What happened', 'Kilichotokea')}>
          <SelectField wide field={fields.status} label={WORDS.status()} options={hearingStatuses.options()} />
          <TextAreaField wide field={fields.outcome} label={lang('Outcome', 'Matokeo')} />
          <DateTimeField field={fields.next} label={lang('Next date', 'Tarehe ijayo')} />
          <SelectField
            field={fields.nextKind}
            label={lang('Next proceeding', 'Kikao kijacho')}
            options={proceedingKindTerms.options()}
          />
        </FieldSet>
      </>
    ),
  });
}
