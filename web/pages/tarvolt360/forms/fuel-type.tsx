/*
 * Provides the fuel type entry of a form, with suggestions and a dialog for adding a grade. The
 * suggestions join three fixed grades with those on saved vehicles and tanks and those added since
 * the page was loaded. Every typed name goes through `gradeNamed`, in the dialog and again on
 * sending, so that one grade is not stored in several spellings.
 */
import { signal } from '@preact/signals';
import { textIn } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { label as termLabel } from '../register/display.ts';
import { fromRecords, rowsOf } from '../register/records.ts';
import { textBased, textHandle } from './fields.tsx';
import type { FormField } from './form-spec.ts';
import { saveAndUse } from './pickers.tsx';

/**
 * Held in memory only. A new grade outlasts a reload once a saved vehicle or tank carries it.
 */
const newGrades = signal<string[]>([]);

const fuelGrades = fromRecords(['vehicle', 'fuel_tank'], () => {
  const saved = [...rowsOf('vehicle'), ...rowsOf('fuel_tank')].flatMap(({ fuelType }) => fuelType || []);
  // Groups by lower case and keeps the first spelling of each group. The fixed names come first,
  // so a stored 'Diesel' is offered as 'diesel', while 'HFO' followed by 'hfo' stays 'HFO'.
  const grades = Map.groupBy(['diesel', 'petrol', 'other', ...saved, ...newGrades.value], (grade) =>
    grade.toLowerCase(),
  );
  return [...grades.values()].map(([value = '']) => ({ value, label: termLabel(value) }));
});

/**
 * Returns the spelling already in the list, or the trimmed text if there is none: ' Gasoline '
 * becomes 'petrol'. Until the list has loaded, nothing matches and the trimmed text is used.
 */
function gradeNamed(typed: string): string {
  const name = typed.trim().replace(/^gasoline$/i, 'petrol');
  return fuelGrades.data?.find(({ value }) => value.toLowerCase() === name.toLowerCase())?.value ?? name;
}

function createFuelType(typed: string): Promise<Option | undefined> {
  return openFormDialog({
    title: lang('New fuel type', 'Aina mpya ya mafuta'),
    size: 'small',
    submitLabel: saveAndUse(),
    initial: { grade: typed },
    // Makes no request. It answers in the shape of a successful one, which the dialog expects.
    submit: ({ grade }) => ({
      ok: true,
      status: 200,
      data: { value: gradeNamed(grade), label: termLabel(gradeNamed(grade)) },
    }),
    // Assigns a new array, because a signal does not notice a push into the old one.
    onSaved: ({ value }) => (newGrades.value = [...newGrades.value, value]),
    success: ({ label }) => lang(`Fuel type “${label}” ready to use.`, `Aina ya mafuta “${label}” iko tayari.`),
    body: ({ fields }) => (
      <TextField
        label={lang('Fuel type', 'Aina ya mafuta')}
        field={fields.grade}
        required={lang('Fuel type is required.', 'Aina ya mafuta inahitajika.')}
        placeholder={lang('e.g. Diesel, HFO, CNG', 'mf. Dizeli, HFO, CNG')}
        hint={lang(
          'Saved for this company — reused on tanks and vehicles.',
          'Huhifadhiwa kwa kampuni hii — hutumika kwenye matanki na magari.',
        )}
      />
    ),
  });
}

export function fuelType(): FormField {
  const label = lang('Fuel type', 'Aina ya mafuta');
  const hint = lang(
    'Search diesel/petrol or create a custom grade (e.g. HFO, CNG).',
    'Tafuta dizeli/petroli au unda aina yako (mf. HFO, CNG).',
  );
  return {
    ...textBased('fuelType', label),
    // Needed here as well, since a text can be typed without going through the dialog.
    send: (values) => ({ fuelType: gradeNamed(textIn(values, 'fuelType')) }),
    show: (record) => termLabel(textIn(record, 'fuelType')),
    draw: (form) => (
      <SuggestField<Option>
        label={label}
        hint={hint}
        field={textHandle(form, 'fuelType')}
        options={fuelGrades}
        create={createFuelType}
      />
    ),
  };
}
