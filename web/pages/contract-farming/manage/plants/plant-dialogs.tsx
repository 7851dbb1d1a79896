/*
 * Opens the dialogs that add, edit and delete a plant. Form values and stored fields differ in how
 * they hold an empty number: valuesOf turns a stored record into form values, and storedFields
 * turns them back on submit. Both dialogs share the same basic fields; adding also offers the
 * default mark, while editing shows the practice steps, which are saved on their own and not with
 * the form.
 */
import { type Plant, stepsOf } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { addRecords, changeRecord, findRecord, newRecordId } from '../../store/farm-store.ts';
import { UnitField } from '../fields.tsx';
import { openEntity } from '../open.ts';
import { DeleteButton } from '../trash/delete-button.tsx';
import { moveToTrash } from '../trash/trash-actions.ts';
import { StepList } from './step-list.tsx';

/**
 * Missing and zero numbers both become null, so the field is blank and shows its placeholder
 * instead of 0. Called without a plant, it gives the values of an empty form.
 */
function valuesOf(plant: Partial<Plant> = {}) {
  return {
    name: plant.name ?? '',
    seasonDays: plant.seasonDays || null,
    yieldPerAcre: plant.yieldPerAcre || null,
    unit: plant.unit ?? '',
    pricePerUnit: plant.pricePerUnit || null,
  };
}

type Values = ReturnType<typeof valuesOf>;

/**
 * Reverses valuesOf: a blank number is stored as 0, and text loses its outer spaces. A name typed
 * as " Maize " is stored as "Maize".
 */
function storedFields({ name, seasonDays, yieldPerAcre, unit, pricePerUnit }: Values) {
  return {
    name: name.trim(),
    seasonDays: seasonDays ?? 0,
    yieldPerAcre: yieldPerAcre ?? 0,
    unit: unit.trim(),
    pricePerUnit: pricePerUnit ?? 0,
  };
}

function PlantFields({ fields }: { fields: Fields<Values> }) {
  return (
    <>
      <TextField
        label={lang('Plant name', 'Jina la zao')}
        placeholder={lang('e.g. Cassava (Muhogo)', 'mf. Muhogo')}
        required
        field={fields.name}
      />
      <NumberField
        label={lang('Season (days)', 'Msimu (siku)')}
        placeholder="120"
        nullable
        whole
        min={0}
        field={fields.seasonDays}
      />
      <NumberField
        label={lang('Yield per acre', 'Mavuno kwa ekari')}
        placeholder="1500"
        nullable
        min={0}
        field={fields.yieldPerAcre}
      />
      <UnitField field={fields.unit} />
      <MoneyField
        label={lang('Price per unit (TSh)', 'Bei kwa kipimo (TSh)')}
        placeholder="600"
        nullable
        field={fields.pricePerUnit}
      />
    </>
  );
}

/**
 * Resolves to the new plant, or to undefined if none was saved, so callers must check before they
 * use it. The name argument fills the field in advance, as the plant picker does with the text
 * typed there.
 */
export function openAddPlantDialog(name = '', description?: string): Promise<Plant | undefined> {
  return openFormDialog({
    title: lang('Add Plant', 'Ongeza Zao'),
    description,
    initial: { ...valuesOf({ name }), isTenantDefault: false },
    body: ({ fields }) => (
      <>
        <PlantFields fields={fields} />
        <CheckboxField
          label={lang(
            'Mark as tenant default (gets the ⭐ pill in pickers)',
            'Weka kuwa chaguo-msingi (hupata alama ya ⭐)',
          )}
          wide
          field={fields.isTenantDefault}
        />
      </>
    ),
    submit({ isTenantDefault, ...values }) {
      // The id is made at submit, so a dialog that is closed unsaved uses none. The default mark
      // is added apart because storedFields does not carry it, and the formula starts with no
      // steps.
      const plant: Plant = { id: newRecordId('plant'), ...storedFields(values), isTenantDefault, practices: [] };
      addRecords('plants', plant);
      return succeed(plant);
    },
    success: lang('Plant added.', 'Zao limeongezwa.'),
  });
}

export async function addPlantWithFormula(): Promise<void> {
  const note = lang(
    'After saving, you’ll land on the formula editor where you can add the practice steps (planting, top-dress, weeding, harvest, etc.).',
    'Ukihifadhi, utafika kwenye fomula ambapo utaongeza hatua za kilimo (kupanda, mbolea, palizi, mavuno, n.k.).',
  );
  const plant = await openAddPlantDialog('', note);
  // Goes on to the formula only when a plant was saved.
  if (plant) await openEntity('plant', plant.id, 'formula');
}

/**
 * Gives false when the question is declined, and otherwise whatever moveToTrash returns. Plots are
 * not changed here.
 */
async function deletePlant(id: string): Promise<boolean> {
  const question = lang(
    `Move plant '${id}' to trash? Plots already assigned will keep the reference.`,
    `Hamishia zao '${id}' kwenye Tupio? Vitalu vilivyopewa zao hili vitabaki nalo.`,
  );
  return (await vxConfirm(question, { danger: true })) && moveToTrash('plants', id);
}

export function openEditPlantDialog(id: string) {
  const initial = valuesOf(findRecord('plants', id));
  return openFormDialog({
    title: lang('Edit Plant', 'Hariri Zao'),
    initial,
    // The steps are read from the store at each render, not from the initial values, because they
    // can change while this dialog is open. The submit below leaves practices out, so saving the
    // form cannot put older steps back.
    body: (form) => (
      <>
        <PlantFields fields={form.fields} />
        <div class="is-wide">
          <StepList plantId={id} steps={stepsOf(findRecord('plants', id))} />
        </div>
        <DeleteButton form={form} remove={() => deletePlant(id)}>
          {lang('Delete plant', 'Futa zao')}
        </DeleteButton>
      </>
    ),
    // Both sides pass through storedFields, so a plant without seasonDays compares as 0 with 0 and
    // an untouched blank is not taken for an edit. A falsy answer from changeRecord becomes the
    // "not found" message.
    submit: (values) =>
      changeRecord('plants', id, changedFields(storedFields(initial), storedFields(values)))
        ? succeed(null)
        : lang('Plant not found.', 'Zao halikupatikana.'),
    success: lang('Plant saved.', 'Zao limehifadhiwa.'),
  });
}
