/*
 * Edits the times and places of the day, and books the matching checklist activities in the same
 * save. The form starts from the plan's schedule laid over blank fields. On submit only the fields
 * that differ from the earlier values are carried over to the stored schedule, and the merged
 * result then decides which activities are booked.
 */
import { useEffect } from 'preact/hooks';
import type { Timetable } from '#contract/solvane/plan.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { TimeField } from '#ui/form/date-field.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { readSettings } from '../event-data.ts';
import { followStored } from '../settings/follow-stored.ts';
import { EVENT_WORDS } from '../words.ts';
import type { InPlan } from './plan-lists.tsx';
import { bookedByTimetable } from './plan-rules.ts';
import { savePlan } from './save-plan.ts';

/**
 * The keys are also the first half of the field names: `church` gives `churchTime` and
 * `churchLocation`. A new part needs both fields in `BLANK`.
 */
const parts = vocabulary({
  church: ['Church or mosque', 'Kanisani au msikitini'],
  reception: ['Reception', 'Ukumbini'],
  sendOff: ['Send-off', 'Send-off'],
});

/**
 * Gives each field a text value, since a stored schedule may have only some of them or none.
 */
const BLANK = {
  churchTime: '',
  churchLocation: '',
  receptionTime: '',
  receptionLocation: '',
  sendOffTime: '',
  sendOffLocation: '',
  notes: '',
};

export function TimetableForm({ workspace, plan }: InPlan) {
  const form = useForm({
    initial: { ...BLANK, ...plan.schedule },
    record: editedSettings(
      () => readSettings(workspace),
      { maandalizi: plan },
      ({ maandalizi }) => ({
        ...BLANK,
        ...maandalizi?.schedule,
      }),
    ),
    submit(values, before) {
      const typed: Timetable = Object.fromEntries(Object.entries(values).map(([name, text]) => [name, text.trim()]));
      const changes = changedFields(before, typed);
      return savePlan(workspace, ({ items, schedule: stored }) => {
        // The order lets stored values win over blanks and this form's changes win over both. If
        // another organiser has saved the reception place while the church time was changed to
        // 10:00 here, both are kept.
        const schedule = { ...BLANK, ...stored, ...changes };
        return { schedule, items: items.map((activity) => bookedByTimetable(activity, schedule)) };
      });
    },
    onSaved: () => toast(EVENT_WORDS.saved()),
  });
  // Depends on the workspace and not on the plan, because the screen builds a new plan object at
  // each render and the effect would then run every time.
  useEffect(() => followStored(form, { ...BLANK, ...plan.schedule }), [workspace]);
  return (
    <Card>
      <Form form={form} columns={1}>
        {parts.values.map((part) => (
          <FieldSet key={part} legend={parts.label(part)}>
            <TimeField field={form.fields[`${part}Time`]} label={EVENT_WORDS.time()} />
            <TextField field={form.fields[`${part}Location`]} label={EVENT_WORDS.place()} />
          </FieldSet>
        ))}
        <TextAreaField field={form.fields.notes} label={WORDS.notes()} rows={2} />
      </Form>
    </Card>
  );
}
