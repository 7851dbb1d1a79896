/*
 * The form for the coffee settings, usable in a dialog or inside another screen. useSettingsForm
 * copies the stored settings into form values, and on saving sends only the keys that changesOf
 * finds different. CatalogFields and OperationFields edit the fields they are given, so both must
 * get the fields of one form if a single save is to cover them. The settings have to be loaded
 * before the hook first runs, and openSettingsSheet sees to that for the dialog.
 */
import type { BagStandard, SackType } from '#contract/manufacturing/coffee/settings.ts';
import { nameKey } from '#contract/name-key.ts';
import { capitalise } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { type Fields, fieldsOf } from '#ui/form/field.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField, PercentField } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { commodities } from '../frame/terms.ts';
import { seesPrices, settings, settingsStore } from '../frame/works.ts';
import { NameList } from './name-list.tsx';
import { changesOf, type SettingsValues, settingsValues, withFigure } from './settings-values.ts';

/**
 * Puts the rates on one line, a label and an amount for each stage. Two rates, cherry at 900 and
 * clean at 9,000, give two parts for `dotted` to join.
 */
const ratesText = (rates: Record<string, number>) =>
  dotted(...Object.entries(rates).map(([stage, rate]) => `${commodities.label(stage)} ${moneyText(rate)}`));

export function useSettingsForm(afterSave?: () => void) {
  // The starting values and the record both go through settingsValues, so what was edited and what
  // is stored have the same shape when they are compared. A moisture band of 10 to 12 is put in
  // words as 10–12%.
  return useForm({
    initial: settingsValues(settings()),
    record: editedSettings(settingsStore.resource, settings(), settingsValues, {
      entries: { bagTareStandards: 'name', bagStandards: 'name' },
      inWords: { moistureTarget: ({ min, max }) => `${min}–${max}%`, stageValuationRates: ratesText },
    }),
    // Equal bounds pass, so 12 to 12 is allowed while 13 to 12 is refused. A result of false means
    // that there is nothing to report.
    validate: ({ moistureTarget: { min, max } }) =>
      min > max && lang('The lowest moisture cannot be above the highest.', 'Unyevu wa chini hauwezi kuzidi wa juu.'),
    async submit(edited, stored) {
      // Only the difference from `stored` is sent. A key that the person left alone is absent from
      // the patch and cannot overwrite what is there.
      const saved = await settingsStore.patch(changesOf(stored, edited));
      if (saved.ok) return saved;
      // Only a refusal because of the role has its own message; other failures share the general
      // one.
      return saved.data.error === 'role_required'
        ? lang(
            'Only a Factory Manager can change these settings.',
            'Meneja wa Kiwanda pekee ndiye anaweza kubadilisha.',
          )
        : lang('Could not save settings.', 'Imeshindwa kuhifadhi mipangilio.');
    },
    onSaved() {
      toast(lang('Coffee settings saved.', 'Mipangilio ya kahawa imehifadhiwa.'));
      afterSave?.();
    },
  });
}

interface GroupProps {
  fields: Fields<SettingsValues>;
}

/**
 * Changes to the names go into the form's fields and are not stored until the form is saved. Crop
 * types and supplier classes are tidied with nameKey, so the list holds the key of a name and not
 * the text as typed.
 */
export function CatalogFields({ fields }: GroupProps) {
  // Each heading is used twice, as the column's header and as the accessible name of the boxes
  // under it, which have no label of their own.
  const [sackHead, tareHead] = [lang('Sack type', 'Aina ya gunia'), lang('Tare % of gross', 'Asilimia ya gross')];
  const [netHead, emptyHead] = [
    lang('Net kg a bag', 'Kilo halisi kwa gunia'),
    lang('Empty bag kg', 'Kilo za gunia tupu'),
  ];
  return (
    <>
      <Grid align="start">
        <NameList
          id="csNewCrop"
          label={lang('Crop types', 'Aina za mazao')}
          names={fields.cropTypes.value}
          onChange={(names) => (fields.cropTypes.value = names)}
          tidy={nameKey}
          taken={lang('That crop type already exists.', 'Aina hiyo tayari ipo.')}
        />
        <NameList
          id="csNewSupplier"
          label={lang('Supplier classes', 'Aina za wasambazaji')}
          names={fields.supplierClasses.value}
          onChange={(names) => (fields.supplierClasses.value = names)}
          tidy={nameKey}
          taken={lang('That supplier class already exists.', 'Aina hiyo tayari ipo.')}
        />
      </Grid>
      <RowsField<SackType>
        label={lang('Sack types at intake', 'Aina za magunia ya upokeaji')}
        field={fields.bagTareStandards}
        newRow={() => ({ name: '', tarePct: 0 })}
        addLabel={lang('Add sack type', 'Ongeza aina ya gunia')}
        columns={[
          {
            header: sackHead,
            width: '2fr',
            // A new row starts with an empty name, so the box is marked as required.
            cell: (row) => (
              <TextField
                required
                aria-label={sackHead}
                placeholder={lang('e.g. Nylon, Export sack', 'mf. Nailoni, Gunia la export')}
                field={row.name}
              />
            ),
          },
          { header: tareHead, cell: (row) => <PercentField aria-label={tareHead} field={row.tarePct} /> },
        ]}
      />
      <RowsField<BagStandard>
        label={lang('Bag standards for bagging', 'Viwango vya magunia ya kufunga')}
        field={fields.bagStandards}
        newRow={() => ({ name: '', netKg: 60, tareKg: 0 })}
        addLabel={lang('Add bag standard', 'Ongeza kiwango cha gunia')}
        columns={[
          {
            header: WORDS.name(),
            width: '2fr',
            // A new standard starts at 60 kg net and an empty bag of 0 kg. The net weight must be
            // at least 0.01, while the empty bag may weigh nothing.
            cell: (row) => <TextField required aria-label={WORDS.name()} field={row.name} />,
          },
          { header: netHead, cell: (row) => <NumberField min={0.01} aria-label={netHead} field={row.netKg} /> },
          { header: emptyHead, cell: (row) => <NumberField min={0} aria-label={emptyHead} field={row.tareKg} /> },
        ]}
      />
    </>
  );
}

/**
 * The supplier classes that can be excused from deductions come from the form and not from the
 * store, so a class just added in the catalog can be ticked before anything is saved. A person who
 * may not see prices gets no boxes for the rates; these then stay as they were loaded and are left
 * out of the patch.
 */
export function OperationFields({ fields }: GroupProps) {
  // Splits the band into two fields that can each be bound to a box. It remains one setting, so
  // changing either end sends both.
  const band = fieldsOf(fields.moistureTarget);
  // Each rate box replaces the whole record through withFigure. With cherry at 900 and clean at
  // 9,000, clearing cherry leaves a record with clean alone.
  const rates = fields.stageValuationRates;
  return (
    <>
      <FieldSet legend={lang('Moisture and outturn', 'Unyevu na outturn')} columns={3}>
        <PercentField label={lang('Storage band from', 'Kiwango cha kuhifadhi kuanzia')} field={band.min} />
        <PercentField label={lang('Storage band to', 'Kiwango cha kuhifadhi hadi')} field={band.max} />
        <PercentField
          nullable
          label={lang('Parchment outturn', 'Outturn ya parchment')}
          field={fields.parchmentOutturnPct}
        />
        <PercentField label={lang('Accepted up to', 'Inakubalika hadi')} field={fields.moistureAcceptThreshold} />
        <PercentField
          label={lang('Deduction for each point above', 'Punguzo kwa kila pointi inayozidi')}
          field={fields.deductionRatePerPoint}
        />
        <CheckboxGroupField
          wide
          layout="row"
          label={lang('Never deducted from', 'Wasiokatwa punguzo')}
          options={fields.supplierClasses.value.map((value) => ({ value, label: capitalise(value) }))}
          field={fields.deductionWaivedForSources}
        />
      </FieldSet>
      {seesPrices() && (
        <FieldSet legend={lang('Value of a kilogram', 'Thamani ya kilo moja')} columns={3}>
          {commodities.options().map(({ value: stage, label }) => (
            <MoneyField
              key={stage}
              nullable
              label={label}
              value={rates.value[stage] ?? null}
              onChange={(rate: number | null) => (rates.value = withFigure(rates.value, stage, rate))}
            />
          ))}
        </FieldSet>
      )}
      <SwitchField
        label={lang('A movement between sites needs approval', 'Uhamishaji kati ya maeneo unahitaji idhini')}
        field={fields.movementApprovalRequired}
      />
    </>
  );
}

function SettingsSheet({ close }: { close: () => void }) {
  // `close` runs from onSaved, after the form has saved.
  const form = useSettingsForm(close);
  return (
    <FormDialog form={form} size="large" columns={1} title={lang('Coffee Settings', 'Mipangilio ya Kahawa')}>
      <CatalogFields fields={form.fields} />
      <OperationFields fields={form.fields} />
    </FormDialog>
  );
}

export async function openSettingsSheet(): Promise<void> {
  // The form takes its starting values when it mounts, so the settings must have arrived before
  // the dialog opens.
  const loaded = await forDialog(settingsStore.resource.load());
  // With no result there is neither a form to open nor a failure to tell of.
  if (!loaded) return;
  // Not awaited: this function finishes without waiting for the sheet to be closed.
  if (loaded.ok) void openDialog((close) => <SettingsSheet close={close} />);
  else toast(failureText(loaded), 'error');
}
