import type { Language, Words } from './wording.ts';

// Around and between the two texts, from the range that Unicode leaves to private use.
const [START, MIDDLE, END] = ['\uE010', '\uE011', '\uE012'];
const BOTH = /\uE010([^\uE010-\uE012]*)\uE011([^\uE010-\uE012]*)\uE012/gu;

/**
 * One text that holds both, for what is stored or handed on before its reader is known. The server's replies show each
 * reader their own, also where it stands within another text.
 */
export const inBoth = ([english, swahili]: Words): string => START + english + MIDDLE + swahili + END;

/** What its readers see of a text that is `inBoth`; nothing of any other. */
export const halvesOf = (text: string): string[] =>
  text.includes(START) ? [readIn('en', text), readIn('sw', text)] : [];

/** Takes out the marks, which no outside text may hold. */
export const withoutMarks = (text: string): string => text.replaceAll(/[\uE010-\uE012]/gu, '');

/** The reader's half of each text that is `inBoth`. */
export function readIn(language: Language, text: string): string {
  if (!text.includes(START)) return text;
  const shown = text.replaceAll(BOTH, (_both, english: string, swahili: string) =>
    language === 'sw' ? swahili : english,
  );
  // The halves may hold such texts themselves.
  return shown === text ? text : readIn(language, shown);
}

/** The first line of a text, in each language that it holds: a plain cut would leave half of one. */
export function firstLineOf(text: string): string {
  const [english = text, swahili = english] = halvesOf(text).map((half) => half.split('\n', 1)[0] ?? '');
  return swahili === english ? (english.split('\n', 1)[0] ?? '') : inBoth([english, swahili]);
}
