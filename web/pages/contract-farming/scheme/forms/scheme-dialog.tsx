import type { ActionType, Details } from '#contract/farming/scheme.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { catalogue } from '#features/item-catalogue/catalogue.ts';
import { DateField } from '#ui/form/date-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { plainText } from '../farmer-rules.ts';
import { fieldsIn, keyOf, SCHEME_FORMS, type SchemeField, type SchemeForm } from './scheme-forms.ts';

const itemNamed = (name = '') => catalogue.data?.find((item) => plainText(item.name) === plainText(name));

function itemOptions() {
  return (catalogue.data ?? []).map(({ name, sku, itemType }) => ({
    value: name,
    label: name,
    sub: itemType === 'package' ? `${sku} package` : sku,
  }));
}

function stockHint(typed: string, isInput: boolean): string | undefined {
  const { status } = catalogue.state.value;
  if (!typed.trim() || status === 'loading') return undefined;
  if (status === 'failed') {
    return lang(
      'The inventory could not be read: recorded by name alone.',
      'Stoki haikusomeka: itaandikwa kwa jina tu.',
    );
  }
  if (itemNamed(typed)) {
    return lang('An inventory item: its stock will follow.', 'Ni bidhaa ya stoki: stoki yake itabadilika.');
  }
  return isInput
    ? lang(
        'No inventory item: recorded by name alone, with no cost to recover.',
        'Si bidhaa ya stoki: itaandikwa kwa jina tu, bila gharama ya kukata.',
      )
    : lang('No inventory item: recorded by name alone.', 'Si bidhaa ya stoki: itaandikwa kwa jina tu.');
}

interface ControlProps {
  described: SchemeField;
  field: Field<string>;
  onChange: (value: string) => void;
}

function Control({ described, field, onChange }: ControlProps) {
  const { kind, options, required, placeholder } = described;
  const look = {
    label: lang(...described.label),
    placeholder: typeof placeholder === 'object' ? lang(...placeholder) : placeholder,
    required,
  };
  if (kind === 'note') return <TextAreaField {...look} field={field} />;
  if (kind === 'date') return <DateField label={look.label} field={field} />;
  if (kind === 'item')
    return (
      <SuggestField
        {...look}
        field={field}
        options={itemOptions()}
        madeFrom={catalogue}
        hint={stockHint(field.value, keyOf(described) === 'Input type')}
      />
    );
  if (kind === 'number' || kind === 'money') {
    const Figure = kind === 'money' ? MoneyField : NumberField;
    const value = field.value === '' ? null : Number(field.value);
    return (
      <Figure
        {...look}
        nullable
        min={0}
        value={value}
        onChange={(typed: number | null) => (field.value = String(typed ?? ''))}
      />
    );
  }
  return options ? (
    <SuggestField {...look} field={field} options={options()} ofPeople={described.ofPeople} onChange={onChange} />
  ) : (
    <TextField {...look} type={kind} field={field} />
  );
}

function controls(listed: SchemeField[], { fields, set }: FormState<Details>) {
  return listed.map((described) => {
    const key = keyOf(described);
    const field = fields[key];
    const follow = (named: string) => set(described.brings?.(named) ?? {});
    return field && <Control key={key} described={described} field={field} onChange={follow} />;
  });
}

/** An empty field is left out, unless it `clears` what is stored. */
async function detailsOf(form: SchemeForm, values: Details, clears: (key: string) => boolean): Promise<Details> {
  const itemField = form.fields.find(({ kind }) => kind === 'item');
  if (itemField) await catalogue.load();
  const itemId = itemField && itemNamed(values[keyOf(itemField)])?.itemId;
  const entries = Object.entries({ ...values, 'Inventory item ID': itemId ?? '' });
  return Object.fromEntries(
    entries.map(([key, value]) => [key, value.trim()] as const).filter(([key, value]) => value || clears(key)),
  );
}

function problemsOf(actionType: ActionType, values: Details) {
  if (actionType === 'farmer-update' && !values['Farmer ID']) {
    return lang('Choose a farmer before editing.', 'Chagua mkulima kabla ya kuhariri.');
  }
  const isNameless = values['Farmer name']?.trim() === '';
  return { 'Farmer name': isNameless && lang('Farmer name is required.', 'Jina la mkulima linahitajika.') };
}

/** `given` fills the fields of those keys; its other entries are sent unseen. */
export async function openSchemeDialog(actionType: ActionType, given: Details): Promise<void> {
  const form = SCHEME_FORMS[actionType];
  const clears = (key: string) => actionType === 'farmer-update' && Boolean(given[key]);
  const failed = lang('Farming action failed. Please retry.', 'Imeshindwa kuhifadhi. Tafadhali jaribu tena.');
  await openFormDialog({
    id: 'flowOverlay',
    title: lang(...form.title),
    description: lang(...form.description),
    initial: { ...Object.fromEntries(fieldsIn(form).map((field) => [keyOf(field), ''])), ...given },
    validate: (values) => problemsOf(actionType, values),
    body: (state) => (
      <>
        {controls(form.fields, state)}
        {form.more && <FieldSet legend={lang(...form.more.legend)}>{controls(form.more.fields, state)}</FieldSet>}
      </>
    ),
    submit: async (values) =>
      companyData.call('POST /contract-farming/actions', {
        body: { actionType, actorUserId: actingUserId(), details: await detailsOf(form, values, clears) },
      }),
    success: lang('Farming action saved.', 'Imehifadhiwa.'),
    failure: { fallback: failed, unreachable: failed },
  });
}
