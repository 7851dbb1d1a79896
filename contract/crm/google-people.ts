/**
 * Turns people and groups in the shape of Google's People interface into flat contact records for
 * import. `googleContactsOf` indexes the groups by resource name, and `importRecord` uses that
 * index to turn a person's memberships into tags. Nearly everything Google sends is optional here,
 * so each step has to cope with an absent field.
 */
export interface GooglePerson {
  resourceName?: string;
  names?: { displayName?: string; givenName?: string; middleName?: string; familyName?: string }[];
  emailAddresses?: { value?: string }[];
  phoneNumbers?: { value?: string }[];
  organizations?: { name?: string; title?: string }[];
  memberships?: { contactGroupMembership?: { contactGroupResourceName?: string } }[];
}

export interface GoogleGroup {
  resourceName?: string;
  name?: string;
  groupType?: string;
  memberResourceNames?: string[];
}

/** The type of a label that the user made. */
export const USER_LABEL = 'USER_CONTACT_GROUP';

export const GOOGLE_SOURCE = 'google_contacts';

/**
 * Takes the first name, employer, address and number, and ignores further ones. Absent or empty
 * details become `null`, but an absent display name becomes an empty string, which the caller
 * filters out.
 */
function importRecord(person: GooglePerson, groupNames: Map<string | undefined, string | undefined>) {
  const [name] = person.names ?? [];
  const [employer] = person.organizations ?? [];
  // A membership whose group is unknown or nameless yields an empty list, which `flatMap` drops.
  // Otherwise a group called Clients ends as the tag `group:Clients`. The group's type is not
  // looked at.
  const labels = (person.memberships ?? []).flatMap(
    ({ contactGroupMembership }) => groupNames.get(contactGroupMembership?.contactGroupResourceName ?? '') || [],
  );
  return {
    fullName: name?.displayName ?? '',
    givenName: name?.givenName || null,
    middleName: name?.middleName || null,
    familyName: name?.familyName || null,
    emailAddress: person.emailAddresses?.[0]?.value || null,
    phoneNumber: person.phoneNumbers?.[0]?.value || null,
    companyName: employer?.name || null,
    jobTitle: employer?.title || null,
    source: GOOGLE_SOURCE,
    sourceId: person.resourceName || null,
    googleResourceName: person.resourceName || null,
    tags: ['google-import', ...labels.map((label) => `group:${label}`)],
  };
}

/**
 * Derived from the function, so a field added to the record reaches the sync request's type as
 * well.
 */
export type GoogleContact = ReturnType<typeof importRecord>;

/** People without a name are left out. */
export function googleContactsOf(people: readonly GooglePerson[], groups: readonly GoogleGroup[]): GoogleContact[] {
  // Built once for all people, so that each membership is a lookup and not a search through the
  // groups.
  const groupNames = new Map(groups.map(({ resourceName, name }) => [resourceName, name]));
  return people
    .map((person) => importRecord(person, groupNames))
    .filter(({ fullName }) => fullName && fullName !== 'Unknown');
}
