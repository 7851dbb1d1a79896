export interface AudiencePerson {
  /** A CRM contact's id. */
  id?: string | undefined;
  /** The id of a lead or a customer. */
  recordId?: string | undefined;
  name?: string | undefined;
  company?: string | undefined;
  email?: string | undefined;
  phone?: string | undefined;
  phoneNumber?: string | undefined;
}

export interface AudienceGroup {
  key: string;
  label: string;
  source?: string;
  contacts: AudiencePerson[];
}

export function phoneOf(person: AudiencePerson): string {
  return person.phone || person.phoneNumber || '';
}

/** Group by group, so a person of two groups comes twice. */
export function peopleOf(groups: readonly AudienceGroup[], keys: readonly string[]): AudiencePerson[] {
  return groups.filter(({ key }) => keys.includes(key)).flatMap(({ contacts }) => contacts ?? []);
}

/** Fills `{name}`, `{first_name}`, `{company_name}` and `{phone}`. Anything else in braces stays as typed. */
export function fillShortcodes(text: string, person: AudiencePerson): string {
  const name = person.name?.trim() ?? '';
  const values = new Map([
    ['{name}', name],
    ['{first_name}', name.split(/\s+/)[0]],
    ['{company_name}', person.company ?? ''],
    ['{phone}', phoneOf(person)],
  ]);
  return text.replaceAll(/\{[a-z_]+\}/g, (code) => values.get(code) ?? code);
}
