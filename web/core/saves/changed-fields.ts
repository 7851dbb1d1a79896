import { isSame } from '#contract/same-value.ts';

/** What a form has to save, where it sends only what was changed in it: the rest stays as a colleague has it by now. */
export function changedFields<Fields extends object>(before: Fields, after: Fields): Partial<Fields>;
export function changedFields(before: object, after: object): object {
  const known = new Map<string, unknown>(Object.entries(before));
  return Object.fromEntries(Object.entries(after).filter(([name, value]) => !isSame(value, known.get(name))));
}
