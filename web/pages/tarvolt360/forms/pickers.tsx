/*
 * Makes form fields that choose one of the module's own records out of the rows the register has
 * read, or create it on the way in that record's own form. `pick` describes the field and
 * `RecordPicker` draws it; `vehicle` and `driver` are `pick` with presets. The form keeps the
 * record's id and, where `nameField` is given, a name beside it.
 */
import { useMemo } from 'preact/hooks';
import {
  firstTextIn,
  formKindOf,
  recordId,
  type RecordOf,
  type RecordType,
  textIn,
} from '#contract/fleet/record-types.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import type { Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { label as termLabel, recordTitle } from '../register/display.ts';
import { openForm } from '../register/openers.ts';
import { findRecord, fromRecords, mayKeep, rowsOf } from '../register/records.ts';
import { type Look, textHandle } from './fields.tsx';
import type { FormField, OpenForm } from './form-spec.ts';

export const searchWords = (label: string) => lang(`Search ${label.toLowerCase()}…`, `Tafuta ${label.toLowerCase()}…`);
export const emptyWords = (creates: boolean) =>
  creates
    ? {
        noMatch: lang('No matches — create a new one.', 'Hakuna — unda mpya.'),
        noRecords: lang('Type a name or create new.', 'Andika jina au unda mpya.'),
      }
    : {
        noMatch: lang('No matches.', 'Hakuna kinacholingana.'),
        noRecords: lang('No records found.', 'Hakuna rekodi.'),
      };
export const saveAndUse = () => lang('Save & use', 'Hifadhi na utumie');

/**
 * Gives the same names for every record, an empty one included, because `sentValues` calls `load`
 * with `{}` to learn which values a field sends.
 */
export function withName(name: string, nameField: string | undefined) {
  return (record: object) => ({
    [name]: textIn(record, name),
    ...(nameField && { [nameField]: textIn(record, nameField) }),
  });
}

interface PickLook<Row> extends Look {
  /** A second value, which gets the chosen record's name. */
  nameField?: string;
  allowFreeText?: boolean;
  /** As a picker's. */
  ofPeople?: boolean;
  /** Which records are offered. */
  only?: (record: Row) => boolean;
  /**
   * Spread over the default option, so a `label` from here also replaces the one shown for the
   * chosen record.
   */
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
  clearing_job: 'clientName',
  rental_booking: 'customerName',
  sales_vehicle: 'plateNumber',
  trip: 'destination',
  clearing_rate_card: 'name',
  customs_declaration: 'tansadNumber',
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
  // `frame` is spread last onto the picker, so what a caller puts in `look` beats the props set
  // here.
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
  // Made once for each mounted picker, with the `only` and `describe` of its first drawing. Other
  // functions passed by a later drawing are not taken up in the list.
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
  // Undefined switches off creating as a whole: the `create` prop goes, and `emptyWords` stops
  // offering it.
  const kind = creates && mayKeep(type) ? formKindOf(type) : undefined;

  async function create(typed: string): Promise<Option | undefined> {
    // For a vehicle the typed text 'T 100 AAA' opens the form with `{ plateNumber: 'T 100 AAA' }`.
    // `forPicker` gives that form its own title, button and messages.
    const saved = kind && (await openForm(kind, { [TYPED_INTO[type] ?? '']: typed }, { forPicker: true }));
    if (!saved) return undefined;
    // Has to finish before `findRecord`, so that the lookup works on rows read after the save.
    await options.load();
    const record = findRecord(type, recordId(saved, type));
    if (record) onPick?.(record, form);
    // When the rows do not hold the record, the option is built from the saved reply, and `onPick`
    // is not called.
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
    // Prefers the title of the record as it is now; the name stored beside the id serves when that
    // record is not found.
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
  // `rest` comes last so that a form can replace any preset, the hint included.
  return pick(name, label, 'driver', { nameField: 'driverName', allowFreeText: true, ofPeople: true, hint, ...rest });
}
