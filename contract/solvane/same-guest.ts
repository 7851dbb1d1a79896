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
