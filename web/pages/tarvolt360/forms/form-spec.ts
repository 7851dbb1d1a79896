import type { ComponentChildren } from 'preact';
import type { FormKind, RecordType } from '#contract/fleet/record-types.ts';
import type { FormErrors, FormState } from '#ui/form/use-form.ts';
import type { OptionalItems } from '#ui/present.ts';

export type FormValues = Record<string, unknown>;
export type OpenForm = Pick<FormState<FormValues>, 'fields' | 'values' | 'set'>;

/** One entry of a form. It also tells the drawer and the print how to word its value. */
export interface FormField {
  name?: string;
  label?: string;
  /** Its first values, from the record that is edited or from what the opener filled in. */
  load?: (record: object) => FormValues;
  /** What is sent for it, where that is not what the form holds. */
  send?: (values: FormValues) => FormValues;
  show?: (record: object) => string;
  /** The type that `show` looks up. */
  needs?: RecordType;
  draw: (form: OpenForm) => ComponentChildren;
}

export interface FormSpec {
  title: string;
  fields: OptionalItems<FormField>;
  /** Sent along, such as the `saleType` of a cash sale. */
  fixed?: FormValues;
  /** Values that follow from the others. Each fills its field unless that holds another one, typed or stored. */
  automatic?: (values: FormValues) => Record<string, number | string | boolean | null>;
  validate?: (values: FormValues) => FormErrors<FormValues>;
  /** Asks about a new record before it is saved: answers with what to save, or with what the form still needs. */
  beforeCreate?: (values: FormValues) => Promise<FormValues | string>;
  /** A record that the books or the stock rest on is not edited. */
  isFinal?: (record: object) => boolean;
  submitLabel?: string;
  /** Follows a successful save, once the form has closed. */
  afterSave?: (saved: object) => unknown;
}

/** A form with a dialog of its own, such as one in stages. */
interface OwnDialog {
  open: (values: object) => Promise<object | undefined>;
}

/** A mode's rows of the form table. Each is called when its form opens, with the values that it opens on. */
export type Forms = Partial<Record<FormKind, (values: object) => FormSpec | OwnDialog>>;
