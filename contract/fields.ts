export type Fields = Record<string, unknown>;

/** Neither a list nor nothing. */
export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Of whatever came from outside or was stored earlier: what is no record has no fields. */
export const fieldsOf = (value: unknown): Fields => (isFields(value) ? value : {});

/** The first of these fields that holds a text. */
export function firstText(value: unknown, names: readonly string[]): string | undefined {
  const fields = fieldsOf(value);
  return names.map((name) => fields[name]).find((text): text is string => typeof text === 'string' && text !== '');
}
