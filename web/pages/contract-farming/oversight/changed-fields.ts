import { isSame } from '#contract/same-value.ts';

/** The fields of `after` that differ from `before`. One that was taken away is there as `undefined`. */
export function changedFields(before: object, after: object): Record<string, unknown> {
  const [was, is] = [new Map(Object.entries(before)), new Map(Object.entries(after))];
  const names = [...new Set([...was.keys(), ...is.keys()])];
  return Object.fromEntries(
    names.filter((name) => !isSame(was.get(name), is.get(name))).map((name) => [name, is.get(name)]),
  );
}
