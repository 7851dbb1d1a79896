/*
 * Holds the rules for contacts and groups that the routes share: who holds a number, which numbers
 * stay opted out, how birthdays and fields are written, and how an import is merged.
 * `importContacts` first reads the known numbers, the blocked numbers and the group names, then
 * takes the people one after another. Those lookups are updated along the way, so a later person
 * can match a contact or group that an earlier one created.
 */
import { parseDayFirst } from '#contract/calendar-day.ts';
import { isReachablePhone, normalizePhone } from '#contract/phone-number.ts';
import {
  GROUP_NAME_LENGTH,
  type GroupsOverview,
  type ImportedContact,
  type ImportTally,
} from '#contract/solvane/bulk.ts';
import { slugOf } from '#contract/solvane/guest.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { type Contact, contacts, groups } from './bulk-records.ts';

/**
 * A Set keeps the order of first appearance, so the first number of a list stays first.
 */
export const distinct = <Item>(...lists: readonly (readonly Item[])[]) => [...new Set(lists.flat(1))];

/**
 * When two people share a number, the later one in the list holds it in the map.
 */
export function byEveryNumber<Person extends Pick<Contact, 'phones'>>(people: readonly Person[]): Map<string, Person> {
  return new Map(people.flatMap((contact) => contact.phones.map((phone) => [phone, contact])));
}

/** Deleting someone who opted out does not make their number free to text. */
export function optedOutInTrash(context: TenantContext): Set<string> {
  return new Set(contacts.listTrash(context, { optedOut: true }).flatMap(({ phones }) => phones));
}

export function requireFreeNumbers(context: TenantContext, phones: readonly string[], ownId?: string): void {
  for (const phone of phones) {
    const holders = contacts.list(context, {}, { search: { text: phone, fields: ['phones'] } });
    // The search narrows the candidates by text; this exact comparison decides, so a number that
    // merely contains another is no conflict.
    if (holders.some((holder) => holder.id !== ownId && holder.phones.includes(phone))) {
      refuse(409, 'duplicate_phone', ['Another contact has this number.', 'Anwani nyingine ina namba hii.']);
    }
  }
}

/** A key is written as a variable of a message: "Deni la Mwezi" gives `deni_la_mwezi`. */
export function variableFields(fields: Record<string, string> = {}): Record<string, string> {
  // A key without a slug or with an empty value is dropped. When two keys give the same slug, the
  // later value wins.
  return Object.fromEntries(
    Object.entries(fields).flatMap(([key, value]) => (slugOf(key) && value ? [[slugOf(key), value]] : [])),
  );
}

/** Empty for what is no day. */
export function birthdayOf(text = ''): string {
  // 2000 is a leap year, so "02-29" can pass. "06-17" is read as "2000-06-17", and `slice(5)` cuts
  // the year off again.
  return /^\d\d-\d\d$/.test(text) ? (parseDayFirst(`2000-${text}`)?.slice(5) ?? '') : (parseDayFirst(text) ?? '');
}

export function groupsOverview(context: TenantContext): GroupsOverview {
  const counted = new Map(
    groups
      .list(context, {}, { orderBy: 'name' })
      .map((group) => [group.id, { ...group, contactCount: 0, activeCount: 0 }]),
  );
  let [activeContacts, ungrouped] = [0, 0];
  for (const { groupIds, optedOut } of contacts.list(context)) {
    // These are the objects held in `counted`, so raising their counters changes the result
    // directly. Ids of groups that are not listed are ignored, and a contact with no other group
    // counts as ungrouped.
    const memberships = groupIds.flatMap((id) => counted.get(id) ?? []);
    if (!optedOut) activeContacts += 1;
    if (memberships.length === 0) ungrouped += 1;
    for (const group of memberships) {
      group.contactCount += 1;
      if (!optedOut) group.activeCount += 1;
    }
  }
  return { groups: [...counted.values()], activeContacts, ungrouped };
}

function groupFinder(context: TenantContext): (name: string) => string {
  const ids = new Map(groups.list(context).map(({ id, name }) => [name.toLowerCase(), id]));
  return (typed) => {
    // Cut before the lookup, so an overlong name finds the group that was stored under its cut
    // form.
    const name = typed.slice(0, GROUP_NAME_LENGTH);
    const id = ids.get(name.toLowerCase()) ?? groups.insert(context, { name }).id;
    ids.set(name.toLowerCase(), id);
    return id;
  };
}

/** Merges by number. A known contact keeps its name, and the further numbers of another name are never added to it. */
export function importContacts(
  context: TenantContext,
  people: readonly ImportedContact[],
  groupIds: readonly string[],
): ImportTally {
  for (const id of groupIds) groups.get(context, id);
  const known = byEveryNumber(contacts.listFields(context, ['id', 'phones']));
  const blocked = optedOutInTrash(context);
  const groupNamed = groupFinder(context);
  const tally = { created: 0, updated: 0, nameConflicts: 0, skipped: 0 };

  function take({ name = '', email = '', ...person }: ImportedContact): Contact | undefined {
    const phones = distinct(
      person.phones.filter((phone) => isReachablePhone(phone)).map((phone) => normalizePhone(phone)),
    );
    const [phone] = phones;
    // Returning before the groups are resolved means a skipped person creates no group.
    if (!phone) return void (tally.skipped += 1);
    const joined = distinct(groupIds, (person.groups ?? []).map(groupNamed));
    const [birthday, fields] = [birthdayOf(person.birthday), variableFields(person.fields)];
    // The first number with a holder decides the match. If a second number belongs to someone
    // else, it stays with them, as `added` takes numbers without a holder.
    const match = contacts.find(context, phones.map((number) => known.get(number)?.id).find(Boolean));
    if (!match) {
      tally.created += 1;
      const optedOut = phones.some((number) => blocked.has(number));
      return contacts.insert(context, {
        name,
        phone,
        phones,
        email,
        birthday,
        fields,
        groupIds: joined,
        notes: '',
        optedOut,
      });
    }
    // A missing name on either side is no conflict, and neither is a difference in case. For
    // someone else, only the groups are merged into the contact.
    const isSomeoneElse = Boolean(name && match.name) && name.toLowerCase() !== match.name.toLowerCase();
    tally[isSomeoneElse ? 'nameConflicts' : 'updated'] += 1;
    const added = phones.filter((number) => !known.has(number));
    return contacts.update(context, match.id, {
      groupIds: distinct(match.groupIds, joined),
      ...(!isSomeoneElse && {
        name: match.name || name,
        phones: distinct(match.phones, added),
        optedOut: match.optedOut || added.some((number) => blocked.has(number)),
        email: email || match.email,
        birthday: birthday || match.birthday,
        fields: { ...match.fields, ...fields },
      }),
    });
  }

  for (const person of people) {
    const contact = take(person);
    // Without this, a number repeated further down the same import would create a second contact.
    if (contact) for (const phone of contact.phones) known.set(phone, contact);
  }
  return tally;
}
