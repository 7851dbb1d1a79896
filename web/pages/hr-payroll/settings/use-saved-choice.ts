import { useSignal } from '@preact/signals';

/** A control that saves at once: it shows the new choice while it is being saved, and then what the server holds. */
export function useSavedChoice<Value>(stored: Value, save: (value: Value) => Promise<unknown>) {
  const pending = useSignal<{ value: Value } | undefined>(undefined);

  async function onChange(value: Value) {
    pending.value = { value };
    await save(value);
    pending.value = undefined;
  }

  return { value: pending.value ? pending.value.value : stored, disabled: Boolean(pending.value), onChange };
}
