/*
 * Opens the form that creates or edits an email sequence: a name, the lead stage it is for, and a
 * list of steps with a delay, a subject and a message. All values live in the form's fields, and
 * Steps edits the list by giving its field a new array for each change. Whether a sequence was
 * passed decides the title and whether submit updates or creates. Sending is left to the form
 * dialog, which calls submit with the values.
 */
import { Plus } from 'lucide-preact';
import type { EmailAutomation, SequenceStep } from '#contract/messaging/email-requests.ts';
import { lang } from '#core/language.ts';
import { messagingData } from '#features/messaging-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { leadStages } from '#widgets/lead-stages.ts';

/**
 * The gap suggested for an added step; the user can change it.
 */
const DAYS_BETWEEN_STEPS = 3;

/**
 * Delays count from the day the lead joins, not from the step before. Steps added in a row
 * therefore get 0, 3 and 6, and one added after day 10 gets 13.
 */
const newStep = (after?: SequenceStep): SequenceStep => ({
  delayDays: after ? after.delayDays + DAYS_BETWEEN_STEPS : 0,
  subject: '',
  body: '',
});

/**
 * The remove link appears only while there is more than one step, so the last one cannot be taken
 * away here. Adding to an empty list also works: at(-1) is then undefined and the new step starts
 * at day 0.
 */
function Steps({ field }: { field: Field<SequenceStep[]> }) {
  const steps = field.value;
  return (
    <>
      {steps.map((step, index) => {
        // Copies the list with one step replaced and leaves the old array as it was, so the field
        // sees a new value. Changing delayDays to 5 at index 1 keeps that step's subject and body
        // and touches no other step.
        const change = (changes: Partial<SequenceStep>) =>
          (field.value = field.value.with(index, { ...step, ...changes }));
        // A stored step is keyed by its stepId and so keeps its inputs when a step above it is
        // removed; a step without one goes by its position.
        return (
          <FieldSet key={step.stepId ?? index} legend={lang(`Step ${index + 1}`, `Hatua ya ${index + 1}`)}>
            <TextField
              required
              label={lang('Subject', 'Mada')}
              value={step.subject}
              onChange={(subject) => change({ subject })}
            />
            <NumberField
              whole
              min={0}
              label={lang('Days after the lead joins', 'Siku baada ya mtarajiwa kujiunga')}
              value={step.delayDays}
              onChange={(delayDays: number) => change({ delayDays })}
            />
            <TextAreaField
              required
              label={lang('Message', 'Ujumbe')}
              hint={lang(
                '{first_name} and {company_name} are filled in for each lead.',
                '{first_name} na {company_name} hujazwa kwa kila mtarajiwa.',
              )}
              value={step.body}
              onChange={(body) => change({ body })}
              labelAction={
                steps.length > 1 && (
                  <Button variant="link" onClick={() => (field.value = steps.toSpliced(index, 1))}>
                    {lang('Remove step', 'Ondoa hatua')}
                  </Button>
                )
              }
            />
          </FieldSet>
        );
      })}
      <Row>
        <Button icon={Plus} onClick={() => (field.value = [...steps, newStep(steps.at(-1))])}>
          {lang('Add step', 'Ongeza hatua')}
        </Button>
      </Row>
    </>
  );
}

/**
 * Starting values of the form. An empty stage becomes lead as a missing one does, while the
 * default first step is used only when steps is missing, not when the list is empty.
 */
const valuesOf = (sequence?: EmailAutomation) => ({
  name: sequence?.name ?? '',
  audienceStage: sequence?.audienceStage || 'lead',
  steps: sequence?.steps ?? [newStep()],
});

/**
 * Without a sequence the form starts a new one. For an existing one, editedRecord gets the request
 * for the list, the id field and valuesOf, so a stored record can be put into the same shape as
 * the form's values.
 */
export function openSequenceEditor(sequence?: EmailAutomation) {
  return openFormDialog({
    title: sequence ? lang('Edit sequence', 'Hariri mfululizo') : lang('New sequence', 'Mfululizo mpya'),
    initial: valuesOf(sequence),
    record: editedRecord(
      () => messagingData.rows('GET /email/automations', 'automations?'),
      'automationId',
      sequence,
      valuesOf,
    ),
    // The whole record serves as params because it carries the automationId that the path needs.
    // The body has the entire list of steps in both cases, not just the changed ones.
    submit: (body) =>
      sequence
        ? messagingData.call('PUT /email/automations/:automationId', { params: sequence, body })
        : messagingData.call('POST /email/automations', { body }),
    success: lang('Sequence saved', 'Mfululizo umehifadhiwa'),
    body: ({ fields }) => (
      <>
        <TextField required field={fields.name} label={WORDS.name()} />
        <SelectField<string>
          field={fields.audienceStage}
          label={lang('For leads at the stage', 'Kwa watarajiwa wa hatua')}
          options={leadStages.options()}
        />
        <Steps field={fields.steps} />
      </>
    ),
  });
}
