import { useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';

/** For a switch or a select that saves at once: shows the choice, and turns back when it is refused. */
export function useChosen<Value>(record: object, stored: Value, save: (chosen: Value) => Promise<boolean>) {
  const wanted = useSignal<Value | undefined>(undefined);
  useEffect(() => void (wanted.value = undefined), [record]);

  async function choose(chosen: Value) {
    wanted.value = chosen;
    if (!(await save(chosen))) wanted.value = undefined;
  }
  return { value: wanted.value ?? stored, onChange: (chosen: Value) => void choose(chosen) };
}
