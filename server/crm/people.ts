import type { ImportCounts, Person } from '#contract/crm/contact.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { pagingOf } from '#server/platform/store/query.ts';

export const MOST_IMPORTED = 100_000;

/** The person as stored: with a full name, and the phone number in its one form. */
export function tidyPerson<Given extends Person>(person: Given): Given {
  const joined = [person.firstName, person.middleName, person.lastName].filter(Boolean).join(' ');
  return {
    ...person,
    fullName: person.fullName || joined,
    phoneNumber: normalizePhone(person.phoneNumber) || undefined,
  };
}

/** What `importPeople` needs to know of those who are there. */
export const IDENTIFYING = ['phoneNumber', 'emailAddress', 'fullName', 'companyName'] as const;

/** Two entries are one person when they share a number; without one an address; without either a name. */
function identity({ phoneNumber, emailAddress, fullName, companyName = '' }: Person): string {
  return phoneNumber || (emailAddress || `${fullName} at ${companyName}`).toLowerCase();
}

interface Importer<Given, Stored> {
  add: (person: Given) => Stored;
  onKnown?: (known: Stored) => void;
}

/** Adds the people who have a name and are not there yet, and counts the rest as skipped. */
export function importPeople<Given extends Person, Stored extends Person>(
  existing: Stored[],
  people: Given[],
  { add, onKnown }: Importer<Given, Stored>,
): ImportCounts {
  const stored = new Map(existing.map((person) => [identity(person), person]));
  let imported = 0;
  for (const person of people.map(tidyPerson)) {
    const known = stored.get(identity(person));
    if (known) onKnown?.(known);
    if (known || !person.fullName) continue;
    stored.set(identity(person), add(person));
    imported += 1;
  }
  return { imported, skipped: people.length - imported };
}

/** Searches name, company and address, and the number however it is typed: 0712 finds 255712…. */
export function personMatcher(query = ''): (person: Person) => boolean {
  const text = query.trim().toLowerCase();
  const digits = /^[\d\s+()-]+$/.test(text) ? text.replace(/\D/g, '').replace(/^0+/, '') : '';
  return ({ fullName, companyName, emailAddress, phoneNumber }) =>
    [fullName, companyName, emailAddress].join(' ').toLowerCase().includes(text) ||
    Boolean(digits && phoneNumber?.includes(digits));
}

/** Everyone who matches `q`, unless the query sets a `limit`. */
export function newestMatches<Row extends Person>(oldestFirst: Row[], query: { q?: string; limit?: string }): Row[] {
  const { limit } = pagingOf(query, { usual: Infinity, most: Infinity });
  return oldestFirst.filter(personMatcher(query.q)).toReversed().slice(0, limit);
}
