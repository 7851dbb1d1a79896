/** A record's texts as a form holds them: empty where it has none. */
export function textsOf<Name extends string>(
  names: readonly Name[],
  record: { [Field in NoInfer<Name>]?: string | null } = {},
): Record<Name, string> {
  const texts: Record<Name, string> = Object.create(null);
  for (const name of names) texts[name] = record[name] ?? '';
  return texts;
}

/** A form's texts as a request sends them: trimmed, and null where empty, which clears the stored value. */
export function clearableTexts<Name extends string>(
  names: readonly Name[],
  values: Record<NoInfer<Name>, string>,
): Record<Name, string | null> {
  const texts: Record<Name, string | null> = Object.create(null);
  for (const name of names) texts[name] = values[name].trim() || null;
  return texts;
}
