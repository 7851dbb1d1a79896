import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';

/** For a switch or a select that saves at once: shows the choice, and turns back when it is refused. */
export function useChosen<Value>(record: object, stored: Value, save: (chosen: Value) => Promise<boolean>) {
  const wanted = useSignal<Value | undefined>(undefined);
  const saving = useRef<Promise<void>>(undefined);
  useEffect(() => void (wanted.value = undefined), [record]);

  async function choose(chosen: Value, before: Promise<void> | undefined) {
    wanted.value = chosen;
    // Two saves on their way at once could arrive in the other order.
    await before;
    if (!(await save(chosen)) && wanted.peek() === chosen) wanted.value = undefined;
  }
  return {
    value: wanted.value ?? stored,
    onChange: (chosen: Value) => void (saving.current = choose(chosen, saving.current)),
  };
}
