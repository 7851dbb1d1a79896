/*
 * Builds the entries from which forms are put together, one function for each kind of value. An
 * entry's `load` turns a record into form values, `draw` gives a control a handle on the open
 * form, `send` turns the values back where the stored shape differs, and `show` words the record
 * for reading. The entries keep no values themselves: the form holds them under the entry's name,
 * and the handles read and write them there. Where `load` changes the shape of a value, `send` has
 * to undo it.
 */
import type { ComponentChildren } from 'preact';
import { calendarDay, EAST_AFRICA_OFFSET_MS } from '#contract/calendar-day.ts';
import { fieldsOf } from '#contract/fields.ts';
import { headAmount } from '#contract/fleet/clearing/charge-rules.ts';
import { firstTextIn, listIn, numberIn, textIn } from '#contract/fleet/record-types.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField, DateTimeField } from '#ui/form/date-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import type { FieldProps } from '#ui/form/use-control.ts';
import { humanDisplay, label as termLabel, namesOf } from '../register/display.ts';
import type { FormField, FormValues, OpenForm } from './form-spec.ts';

export type Look = Pick<FieldProps, 'required' | 'hint' | 'wide' | 'disabled'> & { placeholder?: string };

/** A form's value of any name, as the kind of value that a control takes. */
export function handle<Value>(form: OpenForm, name: string, read: (value: unknown) => Value): Field<Value> {
  // Accessors and not copied values, so that each read goes to the form and each write goes
  // through its `set`.
  return {
    name,
    get value() {
      // A name that the form does not hold arrives as undefined, so `read` has to turn that into
      // the control's empty value.
      return read(form.fields[name]?.value);
    },
    set value(next) {
      form.set({ [name]: next });
    },
    get error() {
      return form.fields[name]?.error;
    },
  };
}

export const textHandle = (form: OpenForm, name: string) =>
  handle(form, name, (value) => (typeof value === 'string' ? value : ''));
/**
 * An empty number is null, which keeps it apart from a typed 0.
 */
export const numberHandle = (form: OpenForm, name: string) =>
  handle(form, name, (value) => (typeof value === 'number' ? value : null));

/**
 * The name itself is tried before those in `also`. An empty stored text counts as none, so
 * `initial` can also fill in when an older record is edited, while `show` never words `initial`.
 */
export function textBased(name: string, label: string, initial = '', also: readonly string[] = []) {
  return {
    name,
    label,
    load: (record: object) => ({ [name]: firstTextIn(record, name, ...also) || initial }),
    show: (record: object) => humanDisplay(firstTextIn(record, name, ...also), ''),
  };
}

type TextLook = Look & { initial?: string; maxLength?: number };

interface OtherNames {
  /** Other fields in which a record may hold the value. */
  also?: readonly string[];
}

export function text(
  name: string,
  label: string,
  {
    initial,
    also,
    suggestions,
    ...look
  }: TextLook & OtherNames & { type?: 'tel' | 'email'; suggestions?: readonly string[] } = {},
): FormField {
  const draw = (form: OpenForm) => <TextField label={label} field={textHandle(form, name)} {...look} />;
  const based = textBased(name, label, initial, also);
  if (!suggestions) {
    // For a phone number only `show` changes. The form still opens on the unformatted text.
    return { ...based, ...(look.type === 'tel' && { show: (record) => formatPhone(textIn(record, name)) }), draw };
  }
  // A suggested text is stored as it stands in the list, and shown in the reader's language.
  const inWords = (stored: string) => (suggestions.includes(stored) ? termLabel(stored) : stored);
  return {
    ...based,
    load: (record) => ({ [name]: inWords(textIn(based.load(record), name)) }),
    show: (record) => termLabel(firstTextIn(record, name, ...(also ?? []))),
    // Undoes `inWords`: a text that equals the label of a suggestion goes back to its key, and
    // other text is sent as typed. If two suggestions have the same label, the first one is sent.
    send: (values) => {
      const typed = textIn(values, name);
      return { [name]: suggestions.find((suggestion) => termLabel(suggestion) === typed) ?? typed };
    },
    draw: (form) => (
      <SuggestField
        label={label}
        field={textHandle(form, name)}
        {...look}
        options={suggestions.map((key) => ({ value: termLabel(key), label: termLabel(key), also: namesOf(key) }))}
      />
    ),
  };
}

export function longText(name: string, label: string, { initial, ...look }: TextLook = {}): FormField {
  return {
    ...textBased(name, label, initial),
    draw: (form) => <TextAreaField label={label} field={textHandle(form, name)} {...look} />,
  };
}

export const notes = () => longText('notes', WORDS.notes());

type NumberLook = Look & {
  initial?: number;
  min?: number;
  max?: number;
  whole?: boolean;
  ungrouped?: boolean;
  suffix?: string;
};

function numberBased(name: string, label: string, initial: number | undefined, format: (value: number) => string) {
  // Number('') is 0, so an empty text is told apart first. Otherwise a missing number would be
  // shown and edited as 0.
  const stored = (record: object) => (textIn(record, name) ? Number(textIn(record, name)) : undefined);
  return {
    name,
    label,
    // With `??` a stored 0 is kept, where `||` would put `initial` in its place. With neither a
    // stored nor an initial number the form opens on null.
    load: (record: object) => ({ [name]: stored(record) ?? initial ?? null }),
    show: (record: object) => (stored(record) === undefined ? '' : format(stored(record) ?? 0)),
  };
}

export function number(name: string, label: string, { initial, ...look }: NumberLook = {}): FormField {
  // With `ungrouped`, 2025 stays "2025". The trim removes the space that a missing suffix leaves
  // behind.
  const format = (value: number) => `${look.ungrouped ? value : formatQuantity(value)} ${look.suffix ?? ''}`.trim();
  return {
    ...numberBased(name, label, initial, format),
    // `look` is spread last, so a `min` given by the caller takes the place of 0.
    draw: (form) => <NumberField nullable min={0} label={label} field={numberHandle(form, name)} {...look} />,
  };
}

export function money(name: string, label: string, { initial, ...look }: NumberLook = {}): FormField {
  return {
    ...numberBased(name, label, initial, formatMoney),
    draw: (form) => <MoneyField nullable label={label} field={numberHandle(form, name)} {...look} />,
  };
}

/** A field whose words follow what else the form holds. It opens on the values `opened`. */
export function worded(opened: object, field: (values: object) => FormField): FormField {
  // Only `draw` builds the field again from the current values. `load`, `show` and `send` stay
  // those of the field built on `opened`, so `field` has to return the same name and kind of value
  // whatever the form holds.
  return { ...field(opened), draw: (form) => field(form.values).draw(form) };
}

/** A stored record without its own day happened when it was entered, not on the day of the edit. */
const startOf = (record: object, initial = '') => (initial && textIn(record, 'createdAt')) || initial;

export function day(
  name: string,
  label: string,
  { initial, also = [], ...look }: TextLook & OtherNames = {},
): FormField {
  const stored = (record: object) => firstTextIn(record, name, ...also);
  return {
    name,
    label,
    // Tries the field's own name, then `also`, then the day of entry, then `initial`. The day of
    // entry counts only where an `initial` is given: an optional date without one is not filled
    // with a day that nobody chose.
    load: (record) => ({ [name]: calendarDay(stored(record) || startOf(record, initial)) }),
    // Words only what is stored, without the fallbacks of `load`.
    show: (record) => formatCalendarDate(stored(record)),
    draw: (form) => <DateField label={label} field={textHandle(form, name)} {...look} />,
  };
}

/** Typed on the East African clock, and sent as an instant. */
export function moment(name: string, label: string, { initial = '', ...look }: TextLook = {}): FormField {
  // Shifts an instant by the offset and cuts it to minutes, as the control takes it:
  // 2025-02-02T22:30:00Z becomes 2025-02-03T01:30. A text without a zone is taken to be on the
  // local clock already and is only cut.
  function onTheClock(stored: string): string {
    // The zone has to end the text, and its offset needs a colon, so the "-03" of a bare
    // 2025-02-03 does not count as one. The parse check matters because toISOString throws on an
    // invalid date.
    const isInstant = /(Z|[+-]\d\d:\d\d)$/.test(stored) && !Number.isNaN(Date.parse(stored));
    return (isInstant ? new Date(Date.parse(stored) + EAST_AFRICA_OFFSET_MS).toISOString() : stored).slice(0, 16);
  }
  // A date without a time gets nine in the morning: 2025-02-03 is padded to 2025-02-03T09:00 and
  // sent as 2025-02-03T06:00:00.000Z. An empty text stays empty. Padding to 16 characters leaves a
  // full date and time as it is.
  const asInstant = (typed: string) => typed && new Date(`${typed.padEnd(16, 'T09:00')}+03:00`).toISOString();
  return {
    name,
    label,
    load: (record) => ({ [name]: onTheClock(textIn(record, name) || startOf(record, initial)) }),
    send: (values) => ({ [name]: asInstant(textIn(values, name)) }),
    show: (record) => formatDateTime(textIn(record, name)),
    draw: (form) => <DateTimeField label={label} field={textHandle(form, name)} {...look} />,
  };
}

/** A new form starts on the first option. A plain key is worded by the page's terms, and `''` is "none". */
export function choice(
  name: string,
  label: string,
  choices: readonly (Option | string)[],
  { initial, ...look }: TextLook = {},
): FormField {
  const options = choices.map((one) => (typeof one === 'string' ? { value: one, label: termLabel(one) || '—' } : one));
  // A value outside the options is still worded, by its term. `draw` passes this wording as the
  // placeholder, so a stored value that is no longer offered can still be named.
  const wording = (value: string) =>
    value && (options.find((option) => option.value === value)?.label ?? termLabel(value));
  // `??` keeps an `initial` of '', with which a form can open on no choice instead of the first
  // option.
  return {
    ...textBased(name, label, initial ?? options[0]?.value),
    show: (record) => wording(textIn(record, name)),
    draw(form) {
      const field = textHandle(form, name);
      return (
        <SelectField<string>
          label={label}
          field={field}
          options={options}
          {...look}
          placeholder={wording(field.value) || look.placeholder}
        />
      );
    },
  };
}

export function yesNo(
  name: string,
  label: string,
  { initial = false, ...look }: Look & { initial?: boolean } = {},
): FormField {
  // Takes the boolean and the text 'true' alike. `initial` stands in for null and undefined only,
  // so a stored false stays off even where `initial` is true.
  const isOn = (record: object) => [true, 'true'].includes(Reflect.get(record, name) ?? initial);
  return {
    name,
    label,
    load: (record) => ({ [name]: isOn(record) }),
    show: (record) => (isOn(record) ? WORDS.yes() : WORDS.no()),
    draw: (form) => <SwitchField label={label} field={handle(form, name, Boolean)} {...look} />,
  };
}

/** A list typed as text: `write` words one stored entry as a line, and `parse` reads the whole text. */
export function lines(
  name: string,
  label: string,
  {
    write,
    parse,
    initial = '',
    ...look
  }: TextLook & { write: (entry: object) => string; parse: (text: string) => unknown[] },
): FormField {
  const written = (record: object) =>
    listIn(record, name)
      .map((entry) => write(fieldsOf(entry)))
      .join('\n');
  return {
    name,
    label,
    load: (record) => ({ [name]: written(record) || initial }),
    // The text replaces the whole list, so `parse` has to read back what `write` puts on a line. A
    // detail of an entry that `write` leaves out does not reach `parse` after an edit.
    send: (values) => ({ [name]: parse(textIn(values, name)) }),
    draw: (form) => <TextAreaField label={label} rows={4} field={textHandle(form, name)} {...look} />,
  };
}

/** A list of rows in a control of the form's own, such as a `RowsField`. `read` makes a row of a stored entry. */
export function rows<Row>(
  name: string,
  read: (entry: object) => Row,
  draw: (field: Field<Row[]>, form: OpenForm) => ComponentChildren,
  initial: Row[] = [],
): FormField {
  // Runs on the stored list in `load` and again whenever the control reads its value, so `read`
  // must accept a row it has made itself and return an equal one. A stored empty list stays empty:
  // `initial` is for a value that is no list.
  const asRows = (value: unknown) => (Array.isArray(value) ? value.map((entry) => read(fieldsOf(entry))) : initial);
  return {
    name,
    load: (record) => ({ [name]: asRows(Reflect.get(record, name)) }),
    draw: (form) => draw(handle(form, name, asRows), form),
  };
}

/** Not asked for: it follows from the other values, and is sent with them. */
export function worked(name: string, of: (values: FormValues) => unknown): FormField {
  // Computed from the values handed to `send`, so the result is never held in the form and cannot
  // lag behind an edit.
  return { send: (values) => ({ [name]: of(values) }), draw: () => null };
}

/** Of a line that is priced by the unit. */
export const lineTotal = () =>
  worked('totalAmount', (values) =>
    headAmount({
      quantity: textIn(values, 'quantity') ? numberIn(values, 'quantity') : undefined,
      unitAmount: numberIn(values, 'unitAmount'),
    }),
  );

/** Starts a group of fields. */
export function heading(title: string): FormField {
  return { draw: () => <h3 class="fleet-form-heading">{title}</h3> };
}
