import type { FormState } from '#ui/form/use-form.ts';

/** Shows what is stored now, but never in place of what somebody is typing. */
export function followStored<Values, Saved>(form: FormState<Values, Saved>, stored: Values): void {
  if (form.dirty.peek() || form.busy.peek()) return;
  if (JSON.stringify(form.values) !== JSON.stringify(stored)) form.reset(stored);
}
