/*
 * Loads the definitions of custom fields, draws a control for each and converts between form
 * values and stored ones. A form runs its record's values through withDefaults before editing and
 * through collectCustomFields before saving, while customFacts shows them read-only. All values
 * live in one object keyed by fieldKey, and typedValue is the shared rule for what a held value
 * means under its field type.
 */
import type { CustomFieldDef } from '#contract/farming/labour/projects.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Fact } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { manageData } from '../../store/farm-requests.ts';

type Values = Record<string, unknown>;

/**
 * Values of these types are stored as numbers and edited in a number box.
 */
const NUMERIC = new Set(['number', 'money', 'duration']);

/**
 * Booleans, objects, null and undefined all become empty text, so callers must handle flags before
 * coming here.
 */
const textOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '');
const labelOf = ({ fieldLabel, fieldLabelSw }: CustomFieldDef) => lang(fieldLabel, fieldLabelSw || fieldLabel);

export const useFieldDefs = (entityType: string) =>
  manageData.useList('GET /contract-farming/custom-fields', 'defs?', { query: { entityType } });

/** A form still opens without them, and then leaves the record's values as they are. */
export async function loadFieldDefs(entityType: string): Promise<CustomFieldDef[]> {
  const defs = await manageData.rows('GET /contract-farming/custom-fields', 'defs?', { query: { entityType } });
  if (defs.ok) return defs.data;
  toast(
    failureText(defs, { opening: lang('Custom fields did not load: ', 'Sehemu maalum hazikupakiwa: ') }),
    'warning',
  );
  return [];
}

/** A worker who was added by name alone may have no custom values, or null for them. */
export function withDefaults(defs: CustomFieldDef[], held: Values | null | undefined): Values {
  const stored = held ?? {};
  // Flags are left out because textOf gives '' even for a stored true, which would then be
  // overwritten by the default. A stored 0 reads as '0' and is kept.
  const unset = defs.filter(({ fieldKey, fieldType }) => fieldType !== 'flag' && textOf(stored[fieldKey]) === '');
  return {
    ...stored,
    ...Object.fromEntries(unset.map(({ fieldKey, defaultValue }) => [fieldKey, defaultValue ?? ''])),
  };
}

/**
 * Gives undefined for a value that is empty or doesn't fit, except for a flag, which is always
 * true or false.
 */
function typedValue({ fieldType }: CustomFieldDef, value: unknown) {
  if (fieldType === 'flag') return Boolean(value);
  const text = textOf(value);
  if (!NUMERIC.has(fieldType)) return text || undefined;
  // The text is tested first because Number('') is 0, which would turn an empty box into a real
  // zero. '0' gives 0, while '12kg' gives undefined.
  return text && Number.isFinite(Number(text)) ? Number(text) : undefined;
}

/** An empty field gives no key. Values that no field is defined for stay. */
export function collectCustomFields(defs: CustomFieldDef[], values: Values): Values {
  // The converted values are spread last so that they replace the raw ones. With a number field a,
  // { a: '5', old: 'x' } becomes { a: 5, old: 'x' }. If a is '', it becomes undefined, which JSON
  // leaves out.
  return { ...values, ...Object.fromEntries(defs.map((def) => [def.fieldKey, typedValue(def, values[def.fieldKey])])) };
}

/**
 * Every definition gives a fact, even when the record has no value for it. Values without a
 * definition are not shown.
 */
export function customFacts(defs: readonly CustomFieldDef[] = [], values: Values | null | undefined): Fact[] {
  return defs.map((def) => {
    const value = typedValue(def, values?.[def.fieldKey]);
    if (typeof value === 'boolean') return { label: labelOf(def), value: value ? WORDS.yes() : WORDS.no() };
    if (value && def.fieldType === 'money') return { label: labelOf(def), value: formatMoney(Number(value)) };
    return { label: labelOf(def), value: def.fieldType === 'date' ? formatCalendarDate(textOf(value)) : value };
  });
}

function CustomField({ def, field }: { def: CustomFieldDef; field: Field<Values> }) {
  const { entityType, fieldKey, fieldType, optionsJson, isRequired, helpText } = def;
  const held = field.value[fieldKey];
  const control = {
    id: `cf_${entityType}_${fieldKey}`,
    label: labelOf(def) + (isRequired ? ' *' : ''),
    // Reads field.value at the moment of the change and copies it, so an edit to one field keeps
    // what the others hold by then.
    onChange: (value: unknown) => (field.value = { ...field.value, [fieldKey]: value }),
  };
  // Text being typed is passed through as it is. Trimming it with textOf would swallow the space
  // between two words as soon as it was typed.
  const text = { ...control, value: typeof held === 'string' ? held : textOf(held), placeholder: helpText };
  if (fieldType === 'flag') return <CheckboxField {...control} hint={helpText} value={Boolean(held)} />;
  if (fieldType === 'date') return <DateField {...control} value={text.value} />;
  if (fieldType === 'long_text') return <TextAreaField {...text} rows={3} wide />;
  if (NUMERIC.has(fieldType)) {
    // The held value may be text, such as a default, or a number already. Anything that isn't a
    // number shows as an empty box.
    const number = typedValue(def, held);
    return <NumberField {...text} nullable value={typeof number === 'number' ? number : null} />;
  }
  // A type that isn't recognised falls back to a plain text box. Every type ending in 'select'
  // gets the same single-choice list.
  if (!fieldType.endsWith('select')) return <TextField {...text} />;
  // The options may be stored as a bare array or under an options key. With neither, the list
  // offers just the dash, which stands for no choice.
  const options = Array.isArray(optionsJson) ? optionsJson : (optionsJson?.options ?? []);
  return <SelectField<string> {...control} options={[{ value: '', label: '—' }, ...options]} value={text.value} />;
}

export function CustomFields({
  entityType,
  defs,
  field,
}: {
  entityType: string;
  defs: CustomFieldDef[];
  field: Field<Values>;
}) {
  const none = lang(
    `No custom fields defined for ${entityType}. Add some under Admin → Custom Fields.`,
    'Hakuna sehemu maalum bado. Ziongeze kwenye Mipangilio → Sehemu Maalum.',
  );
  return (
    <FieldSet legend={lang('Custom Fields', 'Sehemu Maalum')} description={defs.length === 0 && none}>
      {defs.map((def) => (
        <CustomField key={def.fieldDefId} def={def} field={field} />
      ))}
    </FieldSet>
  );
}
