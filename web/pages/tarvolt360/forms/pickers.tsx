import { signal } from '@preact/signals';
import { useMemo } from 'preact/hooks';
import {
  firstTextIn,
  formKindOf,
  recordId,
  type RecordOf,
  type RecordType,
  textIn,
} from '#contract/fleet/record-types.ts';
import type { PickerItem } from '#contract/fleet/register-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { label as termLabel, recordTitle } from '../register/display.ts';
import { openForm } from '../register/openers.ts';
import { findRecord, fleetData, fromRecords, mayKeep, rowsOf } from '../register/records.ts';
import { type Look, textBased, textHandle } from './fields.tsx';
import type { FormField, OpenForm } from './form-spec.ts';

const searchWords = (label: string) => lang(`Search ${label.toLowerCase()}…`, `Tafuta ${label.toLowerCase()}…`);
const emptyWords = (creates: boolean) =>
  creates
    ? {
        noMatch: lang('No matches — create a new one.', 'Hakuna — unda mpya.'),
        noRecords: lang('Type a name or create new.', 'Andika jina au unda mpya.'),
      }
    : {
        noMatch: lang('No matches.', 'Hakuna kinacholingana.'),
        noRecords: lang('No records found.', 'Hakuna rekodi.'),
      };
const saveAndUse = () => lang('Save & use', 'Hifadhi na utumie');

function withName(name: string, nameField: string | undefined) {
  return (record: object) => ({
    [name]: textIn(record, name),
    ...(nameField && { [nameField]: textIn(record, nameField) }),
  });
}

interface PickLook<Row> extends Look {
  /** A second value, which gets the chosen record's name. */
  nameField?: string;
  allowFreeText?: boolean;
  /** Which records are offered. */
  only?: (record: Row) => boolean;
  describe?: (record: Row) => Partial<Option>;
  onPick?: (record: Row, form: OpenForm) => void;
  /** False where a missing record is not to be made on the way. */
  creates?: boolean;
}

/** Where the typed text goes in the form of a record that is made from a picker. */
const TYPED_INTO: Partial<Record<RecordType, string>> = {
  vehicle: 'plateNumber',
  driver: 'fullName',
  work_order: 'title',
  fuel_tank: 'name',
  location: 'name',
  installment_plan: 'name',
};

function RecordPicker<Type extends RecordType>({
  form,
  name,
  label,
  type,
  look,
}: {
  form: OpenForm;
  name: string;
  label: string;
  type: Type;
  look: PickLook<RecordOf<Type>>;
}) {
  const { nameField, only, describe, onPick, creates = true, ...frame } = look;
  const field = textHandle(form, name);
  const optionOf = (record: RecordOf<Type>): Option => ({
    value: recordId(record, type),
    label: recordTitle(type, record),
    sub: dotted(
      firstTextIn(record, 'customerName', 'clientName', 'phone', 'make'),
      firstTextIn(record, 'destination', 'model'),
    ),
    ...describe?.(record),
  });
  const options = useMemo(
    () =>
      fromRecords([type], () =>
        rowsOf(type)
          .filter((record) => only?.(record) ?? true)
          .map(optionOf),
      ),
    [],
  );
  const chosen = findRecord(type, field.value);
  const kind = creates && mayKeep(type) ? formKindOf(type) : undefined;

  async function create(typed: string): Promise<Option | undefined> {
    const saved = kind && (await openForm(kind, { [TYPED_INTO[type] ?? '']: typed }, { forPicker: true }));
    if (!saved) return undefined;
    await options.load();
    const record = findRecord(type, recordId(saved, type));
    if (record) onPick?.(record, form);
    return record ? optionOf(record) : { value: recordId(saved, type), label: recordTitle(type, saved) };
  }

  return (
    <PickerField<Option>
      label={label}
      field={field}
      {...(nameField && { nameField: textHandle(form, nameField) })}
      valueLabel={chosen && optionOf(chosen).label}
      options={options}
      placeholder={searchWords(label)}
      {...emptyWords(Boolean(kind))}
      create={kind && create}
      onSelect={({ value }) => {
        const record = findRecord(type, value);
        if (record) onPick?.(record, form);
      }}
      {...frame}
    />
  );
}

/** Chooses one of the module's own records, or makes it on the way. */
export function pick<Type extends RecordType>(
  name: string,
  label: string,
  type: Type,
  look: PickLook<RecordOf<Type>> = {},
): FormField {
  return {
    name,
    label,
    needs: type,
    load: withName(name, look.nameField),
    show(record) {
      const chosen = findRecord(type, textIn(record, name));
      return chosen ? recordTitle(type, chosen) : textIn(record, look.nameField ?? '');
    },
    draw: (form) => <RecordPicker form={form} name={name} label={label} type={type} look={look} />,
  };
}

export const vehicle = (look?: PickLook<RecordOf<'vehicle'>>) =>
  pick('vehicleId', termLabel('vehicle'), 'vehicle', look);

export function driver(look: PickLook<RecordOf<'driver'>> & { name?: string; label?: string } = {}): FormField {
  const { name = 'driverEmployeeId', label = termLabel('driver'), ...rest } = look;
  const hint = lang(
    'Tarvolt driver register — staff and third-party hauliers in one book (same as Manufacturing).',
    'Daftari la madereva la Tarvolt — wafanyakazi na wasafirishaji wa nje pamoja (sawa na Uzalishaji).',
  );
  return pick(name, label, 'driver', { nameField: 'driverName', allowFreeText: true, hint, ...rest });
}

type ItemOption = Option & { item?: PickerItem };

interface SearchLook extends Look {
  allowFreeText?: boolean;
  onPick?: (item: PickerItem, form: OpenForm) => void;
}

interface OtherModule {
  search: (q: string) => Promise<Result<PickerItem[]>>;
  create: (typed: string) => Promise<PickerItem | undefined>;
}

const itemOption = (item: PickerItem): ItemOption => ({
  value: item.id,
  label: item.name,
  sub: dotted(item.company, item.phone),
  item,
});

function searched(
  name: string,
  nameField: string,
  label: string,
  source: OtherModule,
  { onPick, ...look }: SearchLook,
): FormField {
  return {
    name,
    label,
    load: withName(name, nameField),
    show: (record) => textIn(record, nameField),
    draw: (form) => (
      <PickerField<ItemOption>
        label={label}
        field={textHandle(form, name)}
        nameField={textHandle(form, nameField)}
        placeholder={searchWords(label)}
        {...emptyWords(true)}
        search={async (q) => mapResult(await source.search(q), (items) => items.map(itemOption))}
        create={async (typed) => {
          const item = await source.create(typed);
          if (item) onPick?.(item, form);
          return item && itemOption(item);
        }}
        onSelect={({ item }) => item && onPick?.(item, form)}
        {...look}
      />
    ),
  };
}

function createCustomer(typed: string): Promise<PickerItem | undefined> {
  return openFormDialog({
    title: lang('New customer', 'Mteja mpya'),
    size: 'small',
    submitLabel: saveAndUse(),
    initial: { fullName: typed, phone: '', email: '' },
    async submit(values) {
      const [fullName, phone, email] = [values.fullName.trim(), values.phone.trim(), values.email.trim()];
      const result = await fleetData.call('POST /tarvolt360/crm/customers', {
        body: { fullName, ...(phone && { phone }), ...(email && { email }) },
      });
      return mapResult(result, ({ id = '', name = fullName }) => ({ id, name, phone }));
    },
    success: ({ name }) =>
      lang(`Customer “${name}” created in CRM and selected.`, `Mteja “${name}” ameundwa katika CRM na kuchaguliwa.`),
    body: ({ fields }) => (
      <>
        <TextField
          label={lang('Full name', 'Jina kamili')}
          field={fields.fullName}
          required={lang('Customer name is required.', 'Jina la mteja linahitajika.')}
        />
        <TextField label={WORDS.phone()} type="tel" field={fields.phone} />
        <TextField label={WORDS.email()} type="email" field={fields.email} />
      </>
    ),
  });
}

export function customer(
  name = 'customerId',
  nameField = 'customerName',
  label = WORDS.customer(),
  look: SearchLook = {},
): FormField {
  const search = (q: string) => fleetData.rows('GET /tarvolt360/crm/customers', 'customers?', { query: { q } });
  return searched(name, nameField, label, { search, create: createCustomer }, { allowFreeText: true, ...look });
}

/** Only the supplier's name is kept. */
export function supplier(nameField: string, label = WORDS.supplier(), look: SearchLook = {}): FormField {
  const search = (q: string) => fleetData.rows('GET /tarvolt360/vendors', 'items?', { query: { q } });
  async function create(displayName: string) {
    const made = await (await import('#features/suppliers/quick-supplier-dialog.tsx')).openCreate({ displayName });
    if (made) toast(lang('Supplier selected.', 'Msambazaji amechaguliwa.'));
    return made && { id: made.vendorId, name: made.name || displayName };
  }
  const field = searched('chosenSupplier', nameField, label, { search, create }, { allowFreeText: true, ...look });
  return { ...field, send: (values) => ({ [nameField]: textIn(values, nameField) }) };
}

/** Only the employee's id is kept with a driver, who goes by the same name. */
export function employee(name: string, label: string, look: SearchLook = {}): FormField {
  const search = (q: string) =>
    fleetData.rows('GET /tarvolt360/hr/employees', 'employees?', { query: { role: 'driver', q } });
  async function create(fullName: string) {
    const made = await (
      await import('#features/hr/add-employee.tsx')
    ).VexlaHrEmployee.openCreate({ fullName, jobTitle: 'Driver' });
    return made && { id: made.employeeId, name: made.fullName };
  }
  const nameOf = (record: object) => textIn(record, name) && textIn(record, 'fullName');
  return {
    ...searched(name, 'chosenEmployee', label, { search, create }, look),
    load: (record) => ({ [name]: textIn(record, name), chosenEmployee: nameOf(record) }),
    send: (values) => ({ [name]: textIn(values, name) }),
    show: nameOf,
  };
}

export function inventoryItem(name: string, nameField: string, label: string, look: SearchLook): FormField {
  const search = (q: string) => fleetData.rows('GET /tarvolt360/inventory/items', 'items?', { query: { q } });
  async function create(prefillName: string) {
    let made: PickerItem | undefined;
    const { openUnifiedAddItemModal } = await import('#features/add-item/add-item-dialog.tsx');
    await openUnifiedAddItemModal({
      prefillName,
      onSaved: (item) => (made = { id: item.itemId, name: item.name || prefillName }),
    });
    if (made)
      toast(
        lang(
          `Item “${made.name}” created in Inventory and selected.`,
          `Bidhaa “${made.name}” imeundwa katika Stoki na kuchaguliwa.`,
        ),
      );
    return made;
  }
  return searched(name, nameField, label, { search, create }, { allowFreeText: true, ...look });
}

const newGrades = signal<string[]>([]);

const fuelGrades = fromRecords(['vehicle', 'fuel_tank'], () => {
  const saved = [...rowsOf('vehicle'), ...rowsOf('fuel_tank')].flatMap(({ fuelType }) => fuelType || []);
  const grades = Map.groupBy(['diesel', 'petrol', 'other', ...saved, ...newGrades.value], (grade) =>
    grade.toLowerCase(),
  );
  return [...grades.values()].map(([value = '']) => ({ value, label: termLabel(value) }));
});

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
    submit: ({ grade }) => ({
      ok: true,
      status: 200,
      data: { value: gradeNamed(grade), label: termLabel(gradeNamed(grade)) },
    }),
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
