import type { ComponentType } from 'preact';
import type { Details, ItemRow } from '#contract/manufacturing/action.ts';
import type { Joined } from '#core/requests/joined.ts';
import type { Result } from '#core/requests/request.ts';
import type { Label } from '#shell/page-declaration.ts';
import type { Option } from '#ui/form/options/options.ts';
import type { OptionalItems } from '#ui/present.ts';

/** What the fields hold, by detail key. A number is its text, and an empty field is absent or empty. */
export type Typed = Readonly<Record<string, string>>;

export interface FieldControlProps {
  label: string;
  required: boolean | undefined;
  value: string;
  typed: Typed;
  /** Writes this field's detail, or several at once. */
  set: (changes: Typed) => void;
}

/** Picked from a `suggest` list, it also fills in these details. */
export interface FillingOption extends Option {
  details?: Typed;
}

interface FieldBase {
  /** The detail's key, which is also the English label unless `en` gives another. */
  key: string;
  en?: string;
  sw: string;
  required?: boolean;
  initial?: string;
  placeholder?: string;
  hint?: string;
  wide?: boolean;
  /** Starts a group of fields under this heading. */
  heading?: string;
  /** Other fields that follow this one, from all that the form holds after a change of it. */
  fills?: (typed: Typed) => Typed;
  /** For a `suggest` field: registers what was typed, and answers the details to fill in. */
  create?: (text: string) => Promise<Typed | undefined>;
}

export type FormField = FieldBase &
  (
    | { kind?: 'text' | 'long' | 'phone' | 'date' | 'money' | 'fixed' }
    | { kind: 'number'; min?: number; max?: number; whole?: boolean; suffix?: string }
    /** `cards` are radio cards, and `suggest` is free text with a list. `onPick` fills in other fields. */
    | {
        kind: 'select' | 'cards' | 'suggest';
        options: readonly FillingOption[];
        onPick?: (value: string) => Typed;
        /** As a picker's. */
        ofPeople?: boolean;
      }
    /** Without `options` a correction does not offer it once it was left empty. */
    | { kind: 'custom'; Control: ComponentType<FieldControlProps>; options?: readonly Option[] }
  );

/** A form that saves its fields as one record, whose type is the form's key. */
export interface PlainForm {
  title: Label;
  subtitle?: Label;
  /** Asked while drawing, so it may read signals and follow what is typed. A field that it leaves out is not saved. */
  fields: (typed: Typed) => OptionalItems<FormField>;
  /** What the fields' lists come from. A failure to load one is shown in their place. */
  needs?: Joined<unknown>;
  /** Lists that colleagues add to, which are read again each time the form opens. */
  renews?: readonly Pick<Joined<unknown>, 'renew'>[];
  /** Adds the currency and its rate, which `money` fields follow. */
  hasCurrency?: boolean;
  /** Adds rows of items, saved as `items` and linked to Inventory by name. */
  items?: {
    label: Label;
    hint?: (typed: Typed) => string | undefined;
    /** Each row has a cost, and one that Inventory does not hold becomes an expense. */
    hasCosts?: boolean;
    offer?: (typed: Typed) => { label: string; rows: ItemRow[] } | undefined;
  };
  /** Above the fields: a drawing. */
  Art?: ComponentType;
  /** Under the fields: what is worked out from them. `typed` holds "Currency" too. */
  Note?: ComponentType<{ typed: Typed }>;
  /** Why this cannot be saved. */
  validate?: (typed: Typed) => string | false | undefined;
  /** In place of the one request, for a form that adds details or goes on to do more. A text is its failure. */
  save?: (details: Details) => Promise<Result | string>;
  success?: Label;
}

/** By flow key. A function opens a form of its own. */
export type FormTable = Record<string, PlainForm | ((prefill: Typed) => unknown)>;
