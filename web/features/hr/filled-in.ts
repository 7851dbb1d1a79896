type Stored<Values> = { [Name in keyof Values]?: unknown };

const isEmpty = (value: unknown) => value == null || value === '';

/** Trims the texts, and leaves out the values that are empty, but for those that clear what is `stored`. */
export function filledIn<Values extends object>(values: Values): { [Name in keyof Values]?: NonNullable<Values[Name]> };
export function filledIn<Values extends object>(
  values: Values,
  stored: Stored<Values> | undefined,
): { [Name in keyof Values]?: Values[Name] };
export function filledIn(values: object, stored: Partial<Record<string, unknown>> = {}): object {
  const trimmed = Object.entries(values).map(([name, value]): [string, unknown] => [
    name,
    typeof value === 'string' ? value.trim() : value,
  ]);
  return Object.fromEntries(trimmed.filter(([name, value]) => !isEmpty(value) || !isEmpty(stored[name])));
}
