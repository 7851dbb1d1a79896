import { nameKey } from '#contract/name-key.ts';
import type { Claim } from './event.ts';
import type { Guest } from './guest.ts';

type Person = Pick<Guest, 'fullName' | 'phone'>;

/** A family shares a phone and namesakes share a name, so only both together make two people one. */
export const personKey = (person: Person) => `${nameKey(person.fullName)}:${person.phone ?? ''}`;

/**
 * The guest whom each person is, by `personKey`. A number that one side lacks is forgiven, once all who have their exact
 * guest have taken it: nobody's guest is taken twice.
 */
export function recogniseGuests<Known extends Person>(known: readonly Known[], people: readonly Person[]) {
  const found = new Map<string, Known>();
  const left = Map.groupBy(known, ({ fullName }) => nameKey(fullName));
  const isExact = (person: Person, guest: Known) => (guest.phone ?? '') === (person.phone ?? '');
  const isLikely = (person: Person, guest: Known) => !guest.phone || !person.phone;
  for (const fits of [isExact, isLikely]) {
    for (const person of people) {
      const namesakes = left.get(nameKey(person.fullName)) ?? [];
      const place = found.has(personKey(person)) ? -1 : namesakes.findIndex((guest) => fits(person, guest));
      for (const guest of place < 0 ? [] : namesakes.splice(place, 1)) found.set(personKey(person), guest);
    }
  }
  return found;
}

/** A list may give two numbers for one person. The first one is texted. */
export const listedPhones = (cell = '') => cell.split(/[/,;]/).flatMap((number) => number.trim() || []);

/** A list that is older than a corrected name or number still tells the wrong one. */
export function correctionsOf<Known extends Person & Pick<Guest, 'formerKeys'>>(known: readonly Known[]) {
  const present = new Set(known.map(personKey));
  const corrected = new Map(known.flatMap((guest) => (guest.formerKeys ?? []).map((key) => [key, guest] as const)));
  return <Row extends Person>(row: Row): Row => {
    const guest = present.has(personKey(row)) ? undefined : corrected.get(personKey(row));
    return guest ? { ...row, fullName: guest.fullName, phone: guest.phone } : row;
  };
}

/** A pledge that the same person has changed since, with the committee's approval. */
export const isOutdated = (claim: Claim, claims: readonly Claim[]) =>
  claims.some(
    (other) =>
      other.kind === 'pledge' &&
      claim.kind === 'pledge' &&
      other.status === 'approved' &&
      other.createdAt > claim.createdAt &&
      personKey({ fullName: other.claimantName, phone: other.phone }) ===
        personKey({ fullName: claim.claimantName, phone: claim.phone }),
  );
