/*
 * Interprets the single entry field of the gate, where a name, a phone, a short number or a full
 * card number may be typed. Text is shaped while typing, classified on submit, and turned into one
 * matching function that runs over the sorted cards.
 */
import { digitsOf } from '#contract/solvane/card-number.ts';
import type { RosterEntry } from '#contract/solvane/card.ts';

const MOST_MATCHES = 40;
const EASY_NUMBER = /^\s*(no\.?|kadi|#)\s*\d+\s*$/i;

const hasLetters = (text: string) => /[a-z]/i.test(text);
/**
 * "kadi 45" has letters but is a number, so it must not be searched as a name.
 */
const isName = (text: string) => hasLetters(text) && !EASY_NUMBER.test(text);

/** A card number takes its hyphens while it is typed; a phone and an easy number stay plain. */
export function shapeEntry(text: string): string {
  if (hasLetters(text)) return text;
  const digits = digitsOf(text).slice(0, 12);
  // 0 and 255 begin a phone, which may keep all 12 digits; a card number keeps 11, as
  // 4101-5820-345.
  if (digits.length <= 5 || /^(0|255)/.test(digits)) return digits;
  return [digits.slice(0, 4), digits.slice(4, 8), digits.slice(8, 11)].filter(Boolean).join('-');
}

export function isWorthLookingUp(text: string): boolean {
  return hasLetters(text) ? text.replace(/[^a-z]/gi, '').length >= 2 : !['', '0'].includes(digitsOf(text));
}

export function entryKind(text: string): 'person' | 'easy' | 'number' {
  const digits = digitsOf(text);
  // The hyphens decide for digits that could be either: with them the entry is no phone.
  if (isName(text) || (/^(0|255)\d{8,}$/.test(digits) && !text.includes('-'))) return 'person';
  return /^\d{1,5}$/.test(digits) ? 'easy' : 'number';
}

function matcherOf(text: string): (entry: RosterEntry) => boolean {
  const digits = digitsOf(text);
  // A leading zero rules out this match, so 45 finds card 45 and 045 does not.
  if (!isName(text) && /^[1-9]\d{0,3}$/.test(digits)) return ({ shortNo }) => shortNo === Number(digits);
  if (hasLetters(text)) {
    const words = text.toUpperCase().split(/\s+/).filter(hasLetters);
    return ({ displayName, companionName }) => {
      const people = (companionName ? `${displayName} ${companionName}` : displayName).toUpperCase();
      for (const word of words) if (!people.includes(word)) return false;
      return true;
    };
  }
  // Fewer than four digits would match far too many numbers, so they match none. 0754 is also
  // looked for as 255754.
  const forms = digits.length < 4 ? [] : [digits, digits.replace(/^0/, '255')];
  return ({ phone, companionPhone, cardNumber }) =>
    [digitsOf(phone), digitsOf(companionPhone), cardNumber].some((number) =>
      forms.some((form) => number.includes(form)),
    );
}

/** As the gate lists them: by easy number, and then by name. */
export function inGateOrder(entries: readonly RosterEntry[]): RosterEntry[] {
  // Cards without an easy number get the largest place and so come last, by name.
  const names = new Intl.Collator();
  const place = ({ shortNo }: RosterEntry) => shortNo ?? Number.MAX_SAFE_INTEGER;
  return entries.toSorted(
    (one, other) => place(one) - place(other) || names.compare(one.displayName, other.displayName),
  );
}

/** The first matches among cards in the gate's order. A common name is on thousands, so the search ends early. */
export function findCards(entries: readonly RosterEntry[], text: string): RosterEntry[] {
  const isMatch = matcherOf(text.trim());
  const found: RosterEntry[] = [];
  for (const entry of entries) {
    if (isMatch(entry)) found.push(entry);
    if (found.length === MOST_MATCHES) break;
  }
  return found;
}
