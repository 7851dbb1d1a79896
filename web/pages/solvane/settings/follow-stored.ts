import type { FormState } from '#ui/form/use-form.ts';

/** Shows what is stored now, but never in place of what somebody is typing. Answers whether it could. */
export function followStored<Values, Saved>(form: FormState<Values, Saved>, stored: Values): boolean {
  if (form.dirty.peek() || form.busy.peek()) return false;
  if (JSON.stringify(form.values) !== JSON.stringify(stored)) form.reset(stored);
  return true;
}
