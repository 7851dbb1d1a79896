import { digitsOf } from '#contract/solvane/card-number.ts';
import type { RosterEntry } from '#contract/solvane/card.ts';

const MOST_MATCHES = 40;
const EASY_NUMBER = /^\s*(no\.?|kadi|#)\s*\d+\s*$/i;

const hasLetters = (text: string) => /[a-z]/i.test(text);
const isName = (text: string) => hasLetters(text) && !EASY_NUMBER.test(text);

/** A card number takes its hyphens while it is typed; a phone and an easy number stay plain. */
export function shapeEntry(text: string): string {
  if (hasLetters(text)) return text;
  const digits = digitsOf(text).slice(0, 12);
  if (digits.length <= 5 || /^(0|255)/.test(digits)) return digits;
  return [digits.slice(0, 4), digits.slice(4, 8), digits.slice(8, 11)].filter(Boolean).join('-');
}

export function isWorthLookingUp(text: string): boolean {
  return hasLetters(text) ? text.replace(/[^a-z]/gi, '').length >= 2 : !['', '0'].includes(digitsOf(text));
}

export function entryKind(text: string): 'person' | 'easy' | 'number' {
  const digits = digitsOf(text);
  if (isName(text) || (/^(0|255)\d{8,}$/.test(digits) && !text.includes('-'))) return 'person';
  return /^\d{1,5}$/.test(digits) ? 'easy' : 'number';
}

function matcherOf(text: string): (entry: RosterEntry) => boolean {
  const digits = digitsOf(text);
  if (!isName(text) && /^[1-9]\d{0,3}$/.test(digits)) return ({ shortNo }) => shortNo === Number(digits);
  if (hasLetters(text)) {
    const words = text.toUpperCase().split(/\s+/).filter(hasLetters);
    return ({ displayName, companionName }) => {
      const people = (companionName ? `${displayName} ${companionName}` : displayName).toUpperCase();
      for (const word of words) if (!people.includes(word)) return false;
      return true;
    };
  }
  const forms = digits.length < 4 ? [] : [digits, digits.replace(/^0/, '255')];
  return ({ phone, companionPhone, cardNumber }) =>
    [digitsOf(phone), digitsOf(companionPhone), cardNumber].some((number) =>
      forms.some((form) => number.includes(form)),
    );
}

const names = new Intl.Collator();
const place = ({ shortNo }: RosterEntry) => shortNo ?? Number.MAX_SAFE_INTEGER;
const inOrder = (one: RosterEntry, other: RosterEntry) =>
  place(one) - place(other) || names.compare(one.displayName, other.displayName);

/** A common name is on thousands of cards, so only the few that are listed are put in order. */
export function findCards(entries: readonly RosterEntry[], text: string): RosterEntry[] {
  const isMatch = matcherOf(text.trim());
  const first: RosterEntry[] = [];
  for (const entry of entries) {
    if (!isMatch(entry)) continue;
    const last = first[MOST_MATCHES - 1];
    if (last && inOrder(entry, last) >= 0) continue;
    first.splice(first.findLastIndex((listed) => inOrder(listed, entry) <= 0) + 1, 0, entry);
    first.length = Math.min(first.length, MOST_MATCHES);
  }
  return first;
}
