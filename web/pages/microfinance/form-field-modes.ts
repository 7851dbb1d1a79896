/*
 * Works out for each governed input of two forms whether it is required, optional or hidden. The
 * catalogue says which keys exist and which are locked, and modesInForce reads stored settings
 * against it, so that each key gets exactly one mode. formModes applies this to the tenant's
 * settings as a computed signal.
 */
import { computed } from '@preact/signals';
import { fieldsOf } from '#contract/fields.ts';
import { lang } from '#core/language.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import type { FieldMode } from '#ui/form/use-control.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export type GovernedForm = 'clientKyc' | 'application';
/**
 * The inner keys are plain strings, so a misspelt one still compiles and is simply not found.
 */
export type FormModes = Record<GovernedForm, Record<string, FieldMode>>;

interface CatalogueField {
  key: string;
  /**
   * A function, so that the language is asked for when the label is read and not once when the
   * module loads.
   */
  label: () => string;
  /** Always required. */
  locked: boolean;
}

const field = (key: string, english: string, swahili: string, locked = false): CatalogueField => ({
  key,
  label: () => lang(english, swahili),
  locked,
});

/** A key is the name of its input, or of a whole group of inputs, of which the first is needed when it is required. */
export const MF_FORM_FIELD_CATALOG: Record<GovernedForm, CatalogueField[]> = {
  clientKyc: [
    field('firstName', 'First name', 'Jina la kwanza', true),
    field('middleName', 'Middle name', 'Jina la kati'),
    field('lastName', 'Last name', 'Jina la mwisho', true),
    field('nationalId', 'ID number', 'Namba ya kitambulisho'),
    field('nationalIdExpiry', 'ID expires', 'Kitambulisho kinaisha'),
    field('dateOfBirth', 'Date of birth', 'Tarehe ya kuzaliwa'),
    field('gender', 'Gender', 'Jinsia'),
    field('maritalStatus', 'Marital status', 'Hali ya ndoa'),
    field('phoneNumber', 'Phone', 'Simu', true),
    field('alternatePhone', 'Other phone', 'Simu nyingine'),
    field('mobileMoneyNumber', 'Mobile money number', 'Namba ya pesa kwa simu'),
    field('email', 'Email', 'Barua pepe'),
    field('region', 'Region', 'Mkoa'),
    field('district', 'District', 'Wilaya'),
    field('ward', 'Ward', 'Kata'),
    field('village', 'Street or village', 'Mtaa au kijiji'),
    field('kitongoji', 'Kitongoji', 'Kitongoji'),
    field('employmentStatus', 'Employment status', 'Hali ya ajira'),
    field('occupation', 'Occupation', 'Kazi'),
    field('monthlyIncome', 'Monthly income', 'Kipato cha mwezi'),
    field('businessFields', 'Business details', 'Taarifa za biashara'),
    field('govFields', 'Government employment', 'Ajira ya serikali'),
    field('employerFields', 'Employer details', 'Taarifa za mwajiri'),
    field('farmerFields', 'Farm details', 'Taarifa za shamba'),
    field('nextOfKinName', 'Next of kin: name', 'Ndugu wa karibu: jina'),
    field('nextOfKinPhone', 'Next of kin: phone', 'Ndugu wa karibu: simu'),
    field('photos', 'Photos', 'Picha'),
    field('loanOfficerUserId', 'Loan officer', 'Afisa mikopo'),
  ],
  application: [
    field('clientId', 'Client', 'Mteja', true),
    field('groupId', 'Group', 'Kikundi'),
    field('productId', 'Loan product', 'Bidhaa ya mkopo', true),
    field('amount', 'Amount', 'Kiasi', true),
    field('duration', 'Duration', 'Muda', true),
    field('purposeCategory', 'Purpose', 'Lengo'),
    field('purpose', "In the applicant's words", 'Kwa maneno ya mwombaji'),
    field('security', 'Guarantors and collateral', 'Wadhamini na dhamana'),
  ],
};

export const fieldModes = vocabulary<FieldMode>({
  required: ['Required', 'Inahitajika'],
  optional: ['Optional', 'Si lazima'],
  hidden: ['Hidden', 'Ficha'],
});

/** What is stored, wherever it is a mode and the field is not locked. With nothing stored, the defaults. */
export function modesInForce(stored?: unknown): FormModes {
  function modesOf(form: GovernedForm): Record<string, FieldMode> {
    // Letter case is ignored, so a stored `Hidden` is read as `hidden`. A missing value turns into
    // the text `undefined`, which matches no mode, and the default applies.
    const storedMode = (key: string) =>
      fieldModes.values.find((mode) => mode === String(fieldsOf(fieldsOf(stored)[form])[key]).toLowerCase());
    // Built from the catalogue and not from storage, so a stored key that the catalogue lacks has
    // no effect. A stored `hidden` for firstName still gives `required`, because that key is
    // locked; for email it gives `hidden`.
    return Object.fromEntries(
      MF_FORM_FIELD_CATALOG[form].map(({ key, locked }) => [
        key,
        locked ? 'required' : (storedMode(key) ?? 'optional'),
      ]),
    );
  }
  // Both forms are present even when storage names just one, so a reader can index either without
  // a check.
  return { clientKyc: modesOf('clientKyc'), application: modesOf('application') };
}

/**
 * Without settings data this passes undefined, which makes locked fields required and the others
 * optional.
 */
export const formModes = computed(() => modesInForce(tenantSettings.data?.mfFormFields));
