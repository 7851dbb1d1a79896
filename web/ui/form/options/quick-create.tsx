import type { Result } from '#core/requests/request.ts';
import { openFormDialog } from '../form-dialog.tsx';
import { SelectField } from '../select-field.tsx';
import { TextField } from '../text-field.tsx';
import type { Option } from './options.ts';

interface QuickField<Name> {
  name: Name;
  label: string;
  type?: 'text' | 'select' | 'tel' | 'email' | 'number';
  required?: boolean;
  value?: string;
  options?: readonly Option[];
  placeholder?: string;
}

interface PickerCreateSpec<Name extends string, Reply> {
  title: string;
  /** The first field starts with the typed text. */
  fields: readonly QuickField<Name>[];
  /** Stores the record. Each value is a text. */
  endpoint: (values: Record<Name, string>) => Promise<Result<Reply>>;
  /** The option for the new record. */
  pick: (reply: Reply) => Option;
  /** Refreshes the module's own list. */
  reload?: (reply: Reply) => unknown;
  successToast?: string;
}

/** A picker's `create` for a record of a few plain fields. */
export function quickCreate<const Name extends string, Reply>(spec: PickerCreateSpec<Name, Reply>) {
  return async (typed: string): Promise<Option | undefined> => {
    const initial: Record<Name, string> = Object.create(null);
    for (const [index, field] of spec.fields.entries()) {
      initial[field.name] = field.value ?? field.options?.[0]?.value ?? (index === 0 ? typed : '');
    }

    const reply = await openFormDialog({
      title: spec.title,
      size: 'small',
      initial,
      submit: (values) => spec.endpoint(values),
      success: spec.successToast,
      body: ({ fields }) =>
        spec.fields.map(({ name, type, options = [], label, required, placeholder }) => {
          const shared = { label, required, placeholder, field: fields[name] };
          if (type === 'select') return <SelectField<string> {...shared} options={options} />;
          if (type === 'number') return <TextField {...shared} inputMode="decimal" />;
          return <TextField {...shared} type={type} />;
        }),
    });
    if (reply === undefined) return undefined;

    // The record is stored by now, so a list that fails to refresh must not undo the pick.
    void Promise.resolve(reply)
      .then(spec.reload)
      .catch(() => undefined);
    return spec.pick(reply);
  };
}
