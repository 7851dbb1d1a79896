/*
 * Opens the form that adds or edits one practice step of a plant. Steps live in an array on the
 * plant record, so saving means finding the step's place again and writing the whole array back.
 * valuesOf and stepFrom convert between stored steps and form values. The stored steps are read
 * anew on submit, because they may have changed while the form was open.
 */
import { type Practice, stepsOf } from '#contract/farming/manage/farm-records.ts';
import { isSame } from '#contract/same-value.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { changeRecord, findRecord } from '../../store/farm-store.ts';
import { practiceKinds } from '../cost-kinds.ts';
import { UnitField, WordField } from '../fields.tsx';
import { practiceText, storedPracticeText } from '../practice-text.ts';
import { inputs } from '../suggestions.ts';
import { FARM_WORDS } from '../terms.ts';

/**
 * The day keeps its 0, which is a real offset, and only a missing day becomes null. For the
 * amounts, 0 and missing alike show as a blank field.
 */
function valuesOf(step: Practice = {}) {
  return {
    day: step.day ?? null,
    kind: step.kind ?? '',
    action: practiceText(step.action),
    input: practiceText(step.input),
    qtyPerAcre: step.qtyPerAcre || null,
    unitQty: step.unitQty ?? '',
    costPerUnit: step.costPerUnit || null,
    labourDaysPerAcre: step.labourDaysPerAcre || null,
  };
}

/**
 * A blank number is stored as 0, so a day left empty is saved as day 0. Action and input go back
 * through storedPracticeText, the counterpart of the practiceText call in valuesOf.
 */
function stepFrom(values: ReturnType<typeof valuesOf>): Practice {
  return {
    ...values,
    day: values.day ?? 0,
    action: storedPracticeText(values.action),
    input: storedPracticeText(values.input),
    qtyPerAcre: values.qtyPerAcre ?? 0,
    costPerUnit: values.costPerUnit ?? 0,
    labourDaysPerAcre: values.labourDaysPerAcre ?? 0,
  };
}

/** Steps have no ids. A colleague may have moved or changed this one since. */
function placeOfStep(steps: readonly Practice[], opened: Practice, position: number): number {
  // An identical step wins, then the first with the same kind and action, and last the old
  // position. If B was opened at position 1 of A, B, C and A has since been deleted, B is found at
  // 0. The test is for 0 or more because findIndex gives -1 for no match, while 0 is a valid
  // place.
  const same = steps.findIndex((step) => isSame(step, opened));
  const alike = steps.findIndex(({ kind, action }) => kind === opened.kind && action === opened.action);
  return [same, alike].find((place) => place >= 0) ?? position;
}

/** Edits the step at `position` in the stored order, or adds one. */
export function openStepDialog(plantId: string, position?: number) {
  const plant = findRecord('plants', plantId);
  const name = plant?.name ?? '';
  const isNew = position === undefined;
  const opened = isNew ? undefined : stepsOf(plant)[position];
  const initial = valuesOf(opened);
  return openFormDialog({
    title: isNew ? lang('Add Practice Step', 'Ongeza Hatua') : lang('Edit Practice Step', 'Hariri Hatua'),
    description: isNew
      ? name
      : lang(`Update step ${position + 1} of ${name}`, `Sasisha hatua ya ${position + 1} ya ${name}`),
    initial,
    body: ({ fields }) => (
      <>
        <NumberField
          label={lang('Day offset', 'Siku tangu kupanda')}
          placeholder="-3, 0, 21..."
          nullable
          whole
          min={-999}
          field={fields.day}
        />
        <WordField
          label={FARM_WORDS.kind()}
          placeholder={lang('Search or create practice kind…', 'Tafuta au unda aina ya hatua…')}
          options={practiceKinds()}
          field={fields.kind}
        />
        <TextField
          label={lang('Action', 'Kitendo')}
          placeholder={lang('e.g. Apply herbicide', 'mf. Puliza kiuagugu')}
          required
          wide
          field={fields.action}
        />
        <SuggestField
          label={lang('Input name', 'Jina la pembejeo')}
          placeholder={lang('Search or create input…', 'Tafuta au unda pembejeo…')}
          options={inputs()}
          field={fields.input}
        />
        <NumberField
          label={lang('Qty per acre', 'Kiasi kwa ekari')}
          placeholder="2"
          nullable
          min={0}
          field={fields.qtyPerAcre}
        />
        <UnitField field={fields.unitQty} />
        <MoneyField
          label={lang('Cost per unit', 'Gharama kwa kipimo')}
          placeholder="8000"
          nullable
          field={fields.costPerUnit}
        />
        <NumberField
          label={lang('Labour days/acre', 'Siku za kazi/ekari')}
          placeholder="3"
          nullable
          min={0}
          field={fields.labourDaysPerAcre}
        />
      </>
    ),
    submit(values) {
      const steps = stepsOf(findRecord('plants', plantId));
      // A new step gets the place just past the end: with three steps that is 3, where toSpliced
      // removes nothing and appends, and spreading the absent steps[3] adds no fields.
      const place = opened && position !== undefined ? placeOfStep(steps, opened, position) : steps.length;
      // When editing, only the edited fields are laid over the step as it is stored now. If the
      // user changes the quantity from 2 to 3 while a colleague changes the cost from 8000 to
      // 9000, the step is found by its kind and action and ends with 3 and 9000.
      const changes = opened ? changedFields(stepFrom(initial), stepFrom(values)) : stepFrom(values);
      const practices = steps.toSpliced(place, 1, { ...steps[place], ...changes });
      return changeRecord('plants', plantId, { practices })
        ? succeed(null)
        : lang('Plant not found.', 'Zao halikupatikana.');
    },
    success: lang('Step saved.', 'Hatua imehifadhiwa.'),
  });
}
