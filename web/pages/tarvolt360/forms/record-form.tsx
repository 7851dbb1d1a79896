/*
 * Opens the form for a kind of record in a drawer and saves it as a new record or an update.
 * `openRecordForm` loads the spec, fills the form through each field's `load`, and on submit turns
 * the values into a body with `sentValues`, which `changesTo` narrows for an edit. `saveRecord`
 * then picks the address and takes the record out of the reply, and that record is what the opener
 * gets back. An id in the given record makes it an edit; without one, its contents prefill a new
 * record.
 */
import { Fragment } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { fieldsOf } from '#contract/fields.ts';
import { FORM_KINDS, type FormKind, RECORD_TYPES, recordId, type RecordType } from '#contract/fleet/record-types.ts';
import type { Address } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { present } from '#ui/present.ts';
import { label, recordTitle } from '../register/display.ts';
import { tellOfInvoice } from '../register/invoice-notices.ts';
import { fleetData, readRecords, scoped } from '../register/records.ts';
import type { FormField, FormSpec, FormValues, OpenForm } from './form-spec.ts';
import { loadForm } from './form-table.ts';
import './record-form.css';

export function firstValues(fields: readonly FormField[], record: object): FormValues {
  return Object.assign({}, ...fields.map((field) => field.load?.(record)));
}

/**
 * `load` is run on an empty record just to learn a field's value names, so it has to work on `{}`
 * and name everything the field holds. A field with neither `send` nor `load` sends nothing.
 */
export function sentValues(fields: readonly FormField[], values: FormValues): FormValues {
  const held = (field: FormField) =>
    Object.fromEntries(Object.keys(field.load?.({}) ?? {}).map((name) => [name, values[name]]));
  return Object.assign({}, ...fields.map((field) => field.send?.(values) ?? held(field)));
}

/**
 * Zero and false count as filled. Undefined is tested apart because `JSON.stringify` gives no text
 * for it.
 */
const isEmpty = (value: unknown) => value === undefined || ['null', '""', '[]'].includes(JSON.stringify(value));

/** What is new on a job or a booking that may have been invoiced already. */
const COMES_AFTER_INVOICE = new Set<RecordType>(['clearing_charge', 'rental_extra', 'damage_record']);

/** What an edit sends: a colleague's change to another field stays. A default that was shown is saved with the rest. */
function changesTo(record: object, before: FormValues, after: FormValues): FormValues {
  // Kept means left out of the update. If the record has no status but the form opened with
  // 'open', before and after are equal, yet the stored value is empty and 'open' is not, so it is
  // sent. Comparing JSON text lets two separate lists with equal contents count as unchanged.
  const isKept = (name: string) =>
    JSON.stringify(after[name]) === JSON.stringify(before[name]) &&
    (!isEmpty(Reflect.get(record, name)) || isEmpty(after[name]));
  return Object.fromEntries(Object.entries(after).filter(([name]) => !isKept(name)));
}

export function FormFields({ fields, form }: { fields: readonly FormField[]; form: OpenForm }) {
  return (
    <>
      {fields.map((field, index) => (
        <Fragment key={index}>{field.draw(form)}</Fragment>
      ))}
    </>
  );
}

function AutomaticValues({ form, automatic }: { form: OpenForm; automatic: NonNullable<FormSpec['automatic']> }) {
  const worked = automatic(form.values);
  // A stored total that equals its parts was never typed, so it goes on following them.
  const lastFilled = useRef<FormValues>(worked);
  // Depends on the text of the worked values, so a new object with the same contents does not run
  // the effect again.
  useLayoutEffect(() => {
    // A value is still filled automatically while it is null or equals what was last filled in.
    // With 100 filled and 120 typed, a new total of 150 leaves the 120; had the field been emptied
    // to null, it would get 150.
    const isOurs = (name: string) => form.values[name] === null || form.values[name] === lastFilled.current[name];
    const filled = Object.fromEntries(Object.entries(worked).filter(([name]) => isOurs(name)));
    // Names the user has taken over keep their old entry, so typing the last filled value again
    // hands the field back.
    lastFilled.current = { ...lastFilled.current, ...filled };
    form.set(filled);
  }, [JSON.stringify(worked)]);
  return null;
}

/** The reply is the record, or holds it under some name. */
function unwrapRecord(type: RecordType, reply: object): object {
  // The reply itself goes first, then its direct members. The first one with an id of this type
  // wins, and the whole reply is returned if none has it.
  const members: unknown[] = [reply, ...Object.values(reply)];
  return members.map((member): object => fieldsOf(member)).find((member) => recordId(member, type)) ?? reply;
}

function submitAddress(kind: FormKind, isEdit: boolean): Address {
  if (kind === 'fuelTankPurchase') return 'POST /tarvolt360/fuel-tanks/purchase';
  if (kind === 'fuelTankIssue') return 'POST /tarvolt360/fuel-tanks/issue';
  const { path } = RECORD_TYPES[FORM_KINDS[kind]];
  return isEdit ? `POST ${path}/update` : `POST ${path}`;
}

/** Creates a record, or with `id` changes it. */
export async function saveRecord(kind: FormKind, values: FormValues, id = '') {
  const type = FORM_KINDS[kind];
  // A new record leaves empty text and null out. An update sends them, so that a field the user
  // cleared is part of the change.
  const filled = Object.fromEntries(Object.entries(values).filter(([, value]) => value !== '' && value !== null));
  const input = id
    ? { body: { ...values, [RECORD_TYPES[type].id]: id }, updates: true }
    : { body: filled, query: scoped() };
  return mapResult(await fleetData.call(submitAddress(kind, id !== ''), input), (reply) =>
    unwrapRecord(type, fieldsOf(reply)),
  );
}

function titleOf(spec: FormSpec, type: RecordType, record: object, forPicker: boolean): string {
  if (recordId(record, type)) return `${WORDS.edit()} ${recordTitle(type, record)}`;
  const noun = label(type).toLowerCase();
  return forPicker
    ? lang(`New ${noun}, then back to your form`, `Ongeza ${noun}, kisha urudi kwenye fomu yako`)
    : spec.title;
}

export async function openRecordForm(kind: FormKind, record: object, forPicker: boolean): Promise<object | undefined> {
  const spec = (await forDialog(loadForm(kind)))?.(record);
  // A spec with its own `open` takes over the whole opening, and none of the steps below run for
  // it.
  if (!spec || 'open' in spec) return spec?.open(record);
  const type = FORM_KINDS[kind];
  const fields = present(spec.fields);
  const id = recordId(record, type);
  const valuesOf = (stored: object) => firstValues(fields, stored);

  // Both sides go through `sentValues`, so an edit compares like with like even where `send` drops
  // or reshapes a value.
  const valuesToSend = (values: FormValues, stored: FormValues) => {
    const sent = sentValues(fields, values);
    return id ? changesTo(record, sentValues(fields, stored), sent) : sent;
  };

  const saved = await openFormDialog<FormValues, object>({
    title: titleOf(spec, type, record, forPicker),
    drawer: true,
    size: 'large',
    submitLabel: forPicker ? lang('Save & use', 'Hifadhi na utumie') : spec.submitLabel,
    initial: valuesOf(record),
    record: id
      ? editedRecord(
          () => readRecords(type),
          (row) => recordId(row, type),
          record,
          valuesOf,
        )
      : undefined,
    validate: spec.validate,
    async submit(values, stored) {
      const sent = valuesToSend(values, stored);
      // `beforeCreate` is skipped on an edit. A text from it becomes the submit result in place of
      // a save; otherwise its values are saved, with `fixed` laid over them.
      const settled = id || !spec.beforeCreate ? sent : await spec.beforeCreate(sent);
      return typeof settled === 'string' ? settled : saveRecord(kind, { ...settled, ...spec.fixed }, id);
    },
    success: forPicker
      ? lang(`${label(type)} created and selected.`, `${label(type)}: imeundwa na kuchaguliwa.`)
      : lang(`${label(type)} saved.`, `${label(type)}: imehifadhiwa.`),
    body: (form) => (
      <>
        <FormFields fields={fields} form={form} />
        {spec.automatic && <AutomaticValues form={form} automatic={spec.automatic} />}
      </>
    ),
  });
  if (saved) {
    // The invoice notice is not waited for, while `afterSave` is, so the caller gets the record
    // back after that has finished.
    if (id || COMES_AFTER_INVOICE.has(type)) void tellOfInvoice(type, saved);
    await spec.afterSave?.(saved);
  } else if (forPicker)
    toast(lang('Create cancelled — back to your form.', 'Uundaji umeghairiwa — umerudi kwenye fomu yako.'), 'info');
  return saved;
}
