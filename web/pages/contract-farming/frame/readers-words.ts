import type { Field } from '#ui/form/field.ts';

interface Words {
  label: (stored?: string) => string;
  stored: (typed?: string) => string;
}

/** The box speaks the reader's language, while the form keeps the stored word. */
export function inReadersWords(field: Field<string>, { label, stored }: Words): Field<string> {
  return {
    ...(field.name !== undefined && { name: field.name }),
    get error() {
      return field.error;
    },
    get value() {
      return field.value && label(field.value);
    },
    set value(typed) {
      field.value = stored(typed);
    },
  };
}
