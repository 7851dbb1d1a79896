/*
 * Holds the text rules of the composer: how many parts a message takes, how it is folded into the
 * GSM alphabet, and how phone numbers are picked out of typed text.
 */
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';

/**
 * A run has at least seven characters. A comma, a letter or a second plus sign ends it.
 */
const NUMBER_RUN = /\+?\d[\d\s\-().]{5,}\d/g;
const LONGEST_NUMBER = 12;

const PLAIN_FORMS: Partial<Record<string, string>> = {
  '‘': "'",
  '’': "'",
  '´': "'",
  '`': "'",
  '“': '"',
  '”': '"',
  '–': '-',
  '—': '-',
  '•': '-',
  '…': '...',
  '\u00A0': ' ',
};

/**
 * Empty text counts as no parts. Joined parts hold less than a single one: 153 against 160, or 67
 * against 70.
 */
export function segments(text: string) {
  const { len: chars, parts, gsm } = smsMeter(text);
  const [single, joined] = gsm ? [160, 153] : [70, 67];
  return { enc: gsm ? 'GSM-7' : 'UCS-2', chars, parts: chars === 0 ? 0 : parts, per: parts > 1 ? joined : single };
}

/**
 * An accented letter loses its mark, an emoji becomes nothing, and the gap it leaves is closed by
 * toGsm.
 */
function fold(character: string): string {
  if (smsMeter(character).gsm) return character;
  const bare = character.normalize('NFKD').replaceAll(/[\u0300-\u036F]/g, '');
  const { gsm, len } = smsMeter(bare);
  return PLAIN_FORMS[character] ?? (gsm && len === 1 ? bare : '');
}

/** Brings a text back into the alphabet in which one SMS holds 160 characters. */
export const toGsm = (text: string) =>
  Array.from(text, fold)
    .join('')
    .replaceAll(/[ \t]{2,}/g, ' ');

/**
 * Accepts nine digits starting with 6 or 7, bare or after 0 or 255: 0754000001 gives 255754000001.
 */
function tzNumber(digits: string): string | undefined {
  const national = /^(?:255|0)?([67]\d{8})$/.exec(digits)?.[1];
  return national && `255${national}`;
}

/** The numbers in a text. What is left keeps the digits that made no number, so that they can be mended. */
export function extractNumbers(text: string): { numbers: string[]; rest: string } {
  const numbers: string[] = [];
  const rest = text.replaceAll(NUMBER_RUN, (run) => {
    const bad: string[] = [];
    let glued: string[] = [];
    for (const group of run.match(/\d+/g) ?? []) {
      glued.push(group);
      // Tries the longest tail first. In "075400 0754000001" the tail from the second group fits,
      // so 075400 is left over.
      const start = glued.findIndex((_, from) => tzNumber(glued.slice(from).join('')));
      if (start < 0 && glued.join('').length <= LONGEST_NUMBER) continue;
      if (start >= 0) numbers.push(tzNumber(glued.splice(start).join('')) ?? '');
      bad.push(...glued);
      glued = [];
    }
    return ` ${[...bad, ...glued].join(' ')} `;
  });
  return { numbers, rest: rest.replaceAll(/[,;\s]+/g, ' ').trim() };
}
