import { APOSTROPHES } from './name-key.ts';

// What a screen shows is written otherwise than what a record stores: 1,500.00 for 1500, and +255 655 333 444 for
// 0655333444. Both sides of a search are brought into one form, so that text copied from the screen is found. The page
// searches short lists by these rules, and the server long ones.

/**
 * A text in small letters and without apostrophes, which phones write in their own way and many people leave out:
 * "ngombe" is "Ng'ombe".
 */
export const plainLetters = (text: string): string => text.toLowerCase().replaceAll(APOSTROPHES, '');

/** Whether a text contains what was typed. */
export const holdsTyped = (text: string | undefined, typed: string): boolean =>
  plainLetters(text ?? '').includes(plainLetters(typed.trim()));

/** Commas between thousands and zeros at the end of decimals say nothing. */
function plainFigures(text: string): string {
  return text
    .replaceAll(/(?<=\d),(?=\d{3}(?!\d))/g, '')
    .replaceAll(/(?<=\d)\.(\d*?)0*(?![\d.])/g, (_zeros, decimals: string) => (decimals ? `.${decimals}` : ''));
}

const PHONE = /\+?\d[\d -]{7,14}\d/g;

/** A number that may be a phone's is found as it is dialled at home and abroad, in one piece. */
function diallings(text: string): string[] {
  return (text.match(PHONE) ?? []).flatMap((written) => {
    const digits = written.replaceAll(/\D/g, '');
    if (/^255\d{9}$/.test(digits)) return [digits, `0${digits.slice(3)}`];
    return /^0\d{9}$/.test(digits) ? [digits, `255${digits.slice(1)}`] : [];
  });
}

export function searchableText(text: string): string {
  const plain = plainFigures(plainLetters(text));
  return [plain, ...diallings(plain)].join(' ');
}

/** A screen shows an amount with its currency, where the record may hold the figure alone. */
const CURRENCY = /\b(tsh|tzs)\s*(?=-?\d)|^[a-z]{3}\s+(?=-?[\d,]+\.\d\d$)/g;

/** The words of a query, each in every way in which a text may hold it, the plainest first. In quotes they are one. */
export function searchWords(query = ''): string[][] {
  const typed = plainLetters(query.trim()).replaceAll(CURRENCY, '');
  const quoted = /^"(.+)"$/.exec(typed)?.[1];
  if (quoted) return [[plainFigures(quoted), quoted]];
  const joined = typed.replaceAll(/[\s-]/g, '');
  const isDay = /^\d{4}-\d\d-\d\d$/.test(typed);
  // A number written in groups is one word: +255 655 333 444, or 1 500 000.
  const isNumber = (/^(\+\d+|0[67]\d{3,}|\d{7,})$/.test(joined) && !isDay) || /^\d{1,3}(\s\d{3})+$/.test(typed);
  const words = isNumber
    ? [joined]
    : typed.replaceAll(PHONE, (written) => diallings(written)[0] ?? written).split(/\s+/);
  return words
    .filter(Boolean)
    .map((word) => [plainFigures(word.replace('+', '')), ...diallings(word), isNumber ? typed : word]);
}

/** Every word must be found, in any order, in a text of `plainLetters`. */
export function holdsWords(text: string, words: readonly string[][]): boolean {
  return words.every((spellings) => spellings.some((spelling) => text.includes(spelling)));
}

/**
 * For a name's wording in the language that may not be on screen. Only its words' beginnings count: whoever looks for Hamis
 * or for Tanga does not mean "Uhamisho" or "Matangazo".
 */
export const beginsWord = (text: string, spellings: readonly string[]): boolean =>
  spellings.some((spelling) => ` ${plainLetters(text)}`.includes(` ${spelling}`));
