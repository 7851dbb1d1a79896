import { addDays, dayAndTimeOf, formatDayFirst, instantOf, today } from '#contract/calendar-day.ts';
import { HOUR_MS } from '#contract/durations.ts';
import { meetingTitle } from '#contract/solvane/meeting.ts';
import { lang } from '#core/language.ts';
import { weekdayName } from '#core/time/dates.ts';
import { passedTime } from '#features/sms-compose/time-to-come.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField, DateTimeField, TimeField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MultiPickerField } from '#ui/form/multi-picker-field.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField, SwitchField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { Segmented } from '#ui/screen/tabs.tsx';
import { committeeData, withWorkspace, type Workspace } from '../event-data.ts';
import { readPlanned, shownPlan } from '../preparations/save-plan.ts';
import { SmsTextField } from '../sms-sending/sms-text-field.tsx';
import { EVENT_WORDS, groupOptions, TAB_NAMES } from '../words.ts';
import {
  createMeetingSave,
  type Edited,
  initialValues,
  type MeetingValues,
  saveSeries,
  smsTextOf,
} from './meeting-values.ts';
import { cadenceLabel, defaultMeetingOrdinal, meetingTypes } from './meeting-wording.ts';

type InForm = { form: FormState<MeetingValues> };

const WEEKDAYS = [1, 2, 3, 4, 5, 6, 0];
const CADENCES = [1, 2, 3, 4];

/** Nine in the morning of the day before, else the next morning or full hour before the meeting, but none at night. */
function usualSmsTime(when: string): string {
  const days = [when ? addDays(when.slice(0, 10), -1) : today(), today(), addDays(today(), 1)];
  const nextHour = `${dayAndTimeOf(new Date(Date.now() + HOUR_MS)).slice(0, 13)}:00`;
  const times = [...days.map((day) => `${day}T09:00`), nextHour];
  return times.find((time) => !passedTime(instantOf(time)) && (!when || time < when) && time.slice(11) >= '06') ?? '';
}

function OneMeetingFields({ form: { fields, values, set } }: InForm) {
  // The SMS goes along with the meeting until it is given a time of its own.
  const moveSms = (when: string) => values.smsAt === usualSmsTime(values.when) && set({ smsAt: usualSmsTime(when) });
  return (
    <>
      <TextField
        field={fields.title}
        label={WORDS.name()}
        placeholder={meetingTitle(values.ordinal, values.type)}
        hint={lang(
          'Name: Pili cha Kamati — SMS already starts with “Kikao cha”.',
          'Jina: Pili cha Kamati — SMS tayari inaanza na “Kikao cha”.',
        )}
        wide
      />
      <div class="is-wide">
        <DateTimeField field={fields.when} label={WORDS.date()} onChange={moveSms} required />
      </div>
    </>
  );
}

function weeklyHint({ until, ordinal, type, weekday, timeOfDay }: MeetingValues): string {
  if (!until) return lang('Set the end date — it is required.', 'Weka tarehe ya mwisho — ni lazima.');
  const titles = `${meetingTitle(ordinal, type)}, ${lang('then', 'kisha')} ${meetingTitle(ordinal + 1, type)}…`;
  return `${titles} · ${weekdayName(weekday)} ${timeOfDay} ${lang('until', 'hadi')} ${formatDayFirst(until)}.`;
}

function WeeklyFields({ form: { fields, values } }: InForm) {
  return (
    <>
      <SelectField
        field={fields.weekday}
        label={lang('Day', 'Siku')}
        options={WEEKDAYS.map((value) => ({ value, label: weekdayName(value) }))}
      />
      <TimeField field={fields.timeOfDay} label={EVENT_WORDS.time()} required />
      <SelectField
        field={fields.intervalWeeks}
        label={lang('How often', 'Mara ngapi')}
        options={CADENCES.map((value) => ({ value, label: cadenceLabel(value) }))}
      />
      <NumberField
        field={fields.ordinal}
        label={lang('Number of the first meeting', 'Namba ya kikao cha kwanza')}
        min={1}
        whole
      />
      <DateField field={fields.startsOn} label={lang('From', 'Kuanzia')} required />
      <DateField field={fields.until} label={lang('Until', 'Hadi')} min={values.startsOn} required />
      <SwitchField
        field={fields.enabled}
        label={lang('The schedule is on', 'Ratiba inaendelea')}
        hint={weeklyHint(values)}
        wide
      />
    </>
  );
}

function SmsFields({ form: { fields, values, set }, hasSms }: InForm & { hasSms: boolean }) {
  return (
    <>
      <CheckboxField
        field={fields.schedulesSms}
        label={lang('Schedule an SMS about this meeting', 'Panga SMS ya kikao hiki')}
        hint={
          hasSms &&
          lang(
            'One is scheduled already. A new SMS, date or place cancels it.',
            'Ipo iliyopangwa tayari. SMS, tarehe au mahali papya huighairi.',
          )
        }
        onChange={() => set({ smsAt: usualSmsTime(values.when) })}
        wide
      />
      {values.schedulesSms && (
        <>
          <div class="is-wide">
            <DateTimeField field={fields.smsAt} label={lang('Send on', 'Itumwe')} required />
          </div>
          <SmsTextField value={smsTextOf(values)} onChange={(smsText) => set({ smsText })} />
        </>
      )}
    </>
  );
}

function recordOf(workspace: Workspace, { meeting, series }: Edited) {
  return series
    ? editedRecord(readPlanned(workspace, 'meetingSeries'), 'id', series, (stored) =>
        initialValues(workspace, { series: stored }),
      )
    : editedRecord(
        readPlanned(workspace, 'meetings'),
        'id',
        meeting,
        (stored) => initialValues(workspace, { meeting: stored }),
        // The form's own save changes it, and nobody types it.
        { compared: { smsJobId: () => undefined } },
      );
}

export const showMeeting = withWorkspace((workspace, edited: Edited) => {
  const isNew = !edited.meeting && !edited.series;
  const saveMeeting = createMeetingSave(workspace);
  return openFormDialog({
    title: edited.series ? lang('Weekly schedule', 'Ratiba ya kila wiki') : lang('Meeting', 'Kikao'),
    initial: initialValues(workspace, edited),
    record: recordOf(workspace, edited),
    validate: ({ isWeekly, schedulesSms, smsAt, when }) => ({
      smsAt:
        !isWeekly &&
        schedulesSms &&
        (smsAt > when ? lang('Send it before the meeting.', 'Itume kabla ya kikao.') : passedTime(instantOf(smsAt))),
    }),
    submit(values, before) {
      const stored = isNew ? undefined : before;
      return values.isWeekly ? saveSeries(workspace, values, stored) : saveMeeting(values, stored);
    },
    success: EVENT_WORDS.saved(),
    body(form) {
      const { fields, values, set } = form;
      const committees = committeeData.data?.committees.map(({ id, name }) => ({ value: id, label: name })) ?? [];
      return (
        <>
          {isNew && (
            <div class="is-wide">
              <Segmented
                label={lang('Meeting', 'Kikao')}
                value={values.isWeekly ? 'weekly' : 'once'}
                onChange={(mode) => set({ isWeekly: mode === 'weekly' })}
                options={[
                  { value: 'once', label: lang('One meeting', 'Kikao kimoja') },
                  { value: 'weekly', label: lang('Weekly schedule', 'Ratiba ya kila wiki') },
                ]}
              />
            </div>
          )}
          <SelectField
            field={fields.type}
            label={WORDS.type()}
            options={meetingTypes.options()}
            onChange={(type) => isNew && set({ ordinal: defaultMeetingOrdinal(shownPlan(workspace).meetings, type) })}
          />
          <TextField field={fields.location} label={EVENT_WORDS.place()} />
          {values.isWeekly ? <WeeklyFields form={form} /> : <OneMeetingFields form={form} />}
          <MultiPickerField
            field={fields.committeeIds}
            label={TAB_NAMES.committees()}
            options={committees}
            madeFrom={committeeData}
          />
          <MultiPickerField
            field={fields.guestGroups}
            label={lang('Guest groups', 'Makundi ya waalikwa')}
            options={groupOptions(workspace.event)}
            hint={
              values.committeeIds.length + values.guestGroups.length === 0 &&
              lang('With neither, it is for all guests.', 'Usipochagua, ni cha waalikwa wote.')
            }
          />
          {!values.isWeekly && <SmsFields form={form} hasSms={Boolean(edited.meeting?.smsJobId)} />}
        </>
      );
    },
  });
});
