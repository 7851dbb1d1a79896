import { useEffect } from 'preact/hooks';
import type { FormState } from './use-form.ts';

/** For a form that stays on screen: it shows what is stored by now, unless something else is typed in it. */
export function useStored<Values extends object>(form: FormState<Values>, stored: Values): void {
  const print = JSON.stringify(stored);
  useEffect(() => {
    if (!form.dirty.peek() || JSON.stringify(form.values) === print) form.reset(stored);
  }, [print]);
}
