/*
 * Turns short field descriptions and a record into form inputs, and lists of records into foldable
 * entries. Neither component holds the data: an edit goes up through `onChange`, and the new value
 * returns as a prop. `TextFields` reports just the changed key, whereas `Entries` reports a whole
 * new list, and the `change` it hands to its children merges such a partial change into one entry.
 * The two therefore fit inside each other.
 */
import { ArrowUp, Plus, Trash2 } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { fieldsOf } from '#contract/fields.ts';
import { lang } from '#core/language.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Fold } from '#ui/display/fold.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { PictureField } from './picture-field.tsx';

/** `both` is a line in each language, and `long` a paragraph in each. */
export type TextSpec = [key: string, english: string, swahili: string, kind?: 'both' | 'long' | 'picture' | 'link'];

/**
 * Looked up by field key, with the Swahili text under the same key plus `Sw`. A key that isn't
 * listed leaves the input without a placeholder.
 */
const PLACEHOLDERS: Partial<Record<string, string>> = {
  heading: 'Section headline',
  headingSw: 'Kichwa cha sehemu',
  body: 'Short supporting copy…',
  bodySw: 'Maandishi mafupi ya kuelezea…',
  ctaText: 'Get help now',
  ctaTextSw: 'Pata msaada sasa',
  badge: 'Short badge',
  mapQuery: 'Mavuno House, Azikiwe Street, Dar es Salaam',
};

interface TextFieldsProps {
  specs: readonly TextSpec[];
  record: object | undefined;
  onChange: (changes: Record<string, string>) => void;
}

export function TextFields({ specs, record, onChange }: TextFieldsProps) {
  const texts: Record<string, unknown> = fieldsOf(record);
  // A missing value or one that isn't text shows as empty. An edit to `heading` is reported as `{
  // heading: 'Hi' }`, which the receiver has to merge into its record.
  const bound = (key: string) => ({
    value: typeof texts[key] === 'string' ? texts[key] : '',
    onChange: (text: string) => onChange({ [key]: text }),
  });
  return (
    <FormGrid>
      {specs.map(([key, english, swahili, kind]) => {
        const label = lang(english, swahili);
        // Returns early, so a picture has one field and no Swahili counterpart.
        if (kind === 'picture') return <PictureField key={key} label={label} {...bound(key)} />;
        const Input = kind === 'long' ? TextAreaField : TextField;
        const placeholder = kind === 'link' ? `/contact ${lang('or', 'au')} https://…` : PLACEHOLDERS[key];
        // The key `body` with kind `long` gives two text areas, bound to `body` and `bodySw`. For
        // other kinds the second item is false or undefined, which renders nothing.
        return [
          <Input key={key} label={label} placeholder={placeholder} {...bound(key)} />,
          (kind === 'both' || kind === 'long') && (
            <Input
              key={`${key}Sw`}
              label={`${label} (SW)`}
              placeholder={PLACEHOLDERS[`${key}Sw`]}
              {...bound(`${key}Sw`)}
            />
          ),
        ];
      })}
    </FormGrid>
  );
}

interface EntriesProps<Entry> {
  entries: Entry[];
  onChange: (entries: Entry[]) => void;
  title: (entry: Entry) => string;
  /** Where the list shows only a part of each entry, removing one belongs elsewhere. */
  keepsAll?: boolean;
  children: (entry: Entry, change: (changes: Partial<Entry>) => void) => ComponentChildren;
}

/** A list in which each entry folds open, and can be moved up or removed. */
export function Entries<Entry>({ entries, onChange, title, keepsAll, children }: EntriesProps<Entry>) {
  const actionsOf = (entry: Entry, index: number): OptionalItems<Action> => [
    {
      label: lang('Move up', 'Panda juu'),
      icon: ArrowUp,
      disabled: index === 0,
      // Takes the entry out and puts it back one place earlier: in [A, B, C], moving C gives [A,
      // B] and then [A, C, B]. At index 0 the second position would be -1, which counts from the
      // end, so the action is disabled there.
      run: () => onChange(entries.toSpliced(index, 1).toSpliced(index - 1, 0, entry)),
    },
    !keepsAll && { label: WORDS.remove(), icon: Trash2, run: () => onChange(entries.toSpliced(index, 1)) },
  ];
  // Folds are keyed by position, so editing a title doesn't recreate one, and after a move the
  // state held in a fold stays with the position. `with` copies the list and leaves the parent's
  // array unchanged.
  return (
    <>
      {entries.map((entry, index) => (
        <Fold key={index} title={`${index + 1}. ${title(entry)}`}>
          {children(entry, (changes) => onChange(entries.with(index, { ...entry, ...changes })))}
          <ActionButtons actions={actionsOf(entry, index)} />
        </Fold>
      ))}
    </>
  );
}

export function AddButton({ label, run }: Action) {
  // Just the label and the action are taken over; the icon is fixed, and other properties of an
  // `Action` are ignored.
  return <ActionButtons actions={[{ label, icon: Plus, run }]} />;
}
