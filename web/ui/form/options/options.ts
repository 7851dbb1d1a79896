import type { LucideIcon } from 'lucide-preact';
import { nameKey } from '#contract/name-key.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { holdsWords, plainLetters, searchableText, searchWords } from '#contract/search-text.ts';

export type OptionValue = string | number;

export interface Option<Value extends OptionValue = string> {
  value: Value;
  label: string;
  /** A second line, also searched. */
  sub?: string | undefined;
  /** The heading that the option stands under. */
  group?: string | undefined;
  /** A short text at the end of the row, such as a currency symbol or a balance. */
  aside?: string | undefined;
  /** What a picker shows before the label. */
  icon?: LucideIcon | undefined;
  /** Of a person or a company, whose initials stand before the label. */
  initialsOf?: string | undefined;
  /** Searched, but not shown. */
  keywords?: string | undefined;
  /** What else it is called: its name in the other language, its code. Typed in full, each stands for the option. */
  also?: readonly (string | undefined)[] | undefined;
  disabled?: boolean | undefined;
}

/** A plain value is an option that is its own label. */
export type Options<Value extends OptionValue> = readonly (Option<Value> | Value)[];

export function toOptions<Value extends OptionValue>(options: Options<Value>): Option<Value>[] {
  return options.map((option) => (typeof option === 'object' ? option : { value: option, label: String(option) }));
}

/** Longer values are generated ids, in which almost any two letters occur by chance. */
const LONGEST_SEARCHED_VALUE = 20;

function searchedTexts({ label, sub, keywords, also = [], value }: Option<OptionValue>): string[] {
  const code = String(value);
  const texts = [label, sub, keywords, code.length <= LONGEST_SEARCHED_VALUE && code, ...also];
  return texts.filter((text): text is string => Boolean(text));
}

const matches = (option: Option<OptionValue>, query: string) =>
  searchedTexts(option).some((text) => plainLetters(text).includes(query));

/**
 * The ways in which a phone number or an amount may be written: 0754 300 101 is +255 754 300 101, and TSh 708,000 is
 * 708000. None for any other text.
 */
export const numberSpellings = (text: string): string[][] =>
  /^(tsh|tzs)?[\s+]*\d[\d\s,.-]*$/i.test(text.trim()) ? searchWords(text) : [];

function holdsNumber(option: Option<OptionValue>, spellings: string[][]): boolean {
  // On lines of their own, or the end of one number would begin the next.
  const shown = [...searchedTexts(option), option.aside].join('\n');
  return spellings.length > 0 && holdsWords(searchableText(shown), spellings);
}

const plainName = (name?: string) => plainLetters(nameKey(name));

/** Worked out once: each key that is typed compares them all. */
const knownNames = new WeakMap<Option<OptionValue>, string[]>();

function namesOf(option: Option<OptionValue>): string[] {
  const names = knownNames.get(option) ?? [option.label, ...(option.also ?? [])].map(plainName);
  knownNames.set(option, names);
  return names;
}

/** What the label joins, as "INV-7 — Asha Juma" or "Asha Juma (Kariakoo)". None where it is one name. */
function partsOf({ label }: Option<OptionValue>): string[] {
  const parts = label.split(/ [—·-] |[()]/);
  return parts.length > 1 ? parts.map(plainName) : [];
}

/**
 * Whoever has exactly the typed name comes first, since Enter takes the first row: "Asha Juma" is not Asha Jumanne, nor
 * left out where only so many rows are shown.
 */
export function namedFirst<Item extends Option<OptionValue>>(found: readonly Item[], text: string): readonly Item[] {
  const isTyped = nameCheck(text);
  for (const textsOf of text.trim() ? [namesOf, partsOf] : []) {
    const named = found.filter((option) => textsOf(option).some(isTyped));
    if (named.length > 0) return [...new Set([...named, ...found])];
  }
  return found;
}

/**
 * The options that contain the text, gathered under their headings in order of first occurrence. Where none does, its
 * words may stand `inAnyOrder`.
 */
export function matchOptions<Item extends Option<OptionValue>>(
  options: readonly Item[],
  text: string,
  limit = Infinity,
  inAnyOrder = false,
): Item[] {
  const query = plainName(text);
  let found = options.filter((option) => !query || matches(option, query));
  if (found.length === 0 && inAnyOrder)
    found = options.filter((option) => query.split(' ').every((word) => matches(option, word)));
  const groups = new Map<string | undefined, Item[]>();
  for (const option of namedFirst(found, query)) {
    const members = groups.get(option.group);
    if (!members) groups.set(option.group, [option]);
    else if (members.length < limit) members.push(option);
  }
  return [...groups.values()].flat().slice(0, limit);
}

/** The same, where a number also finds what holds it in another spelling. */
export function findOptions<Item extends Option<OptionValue>>(
  options: readonly Item[],
  text: string,
  limit = Infinity,
  inAnyOrder = false,
): Item[] {
  const found = matchOptions(options, text, limit, inAnyOrder);
  const spellings = found.length === 0 ? numberSpellings(text) : [];
  if (spellings.length === 0) return found;
  return matchOptions(
    options.filter((option) => holdsNumber(option, spellings)),
    '',
    limit,
  );
}

function nameCheck(text: string) {
  const typed = [plainName(text), normalizePhone(text)].filter(Boolean);
  return (name: string) => typed.includes(name);
}

/** Whether the text is the option's whole name, in either language, its code, or its phone number however it is typed. */
export const isNamed = (option: Option<OptionValue>, text: string) => namesOf(option).some(nameCheck(text));

/** A phone number is typed with or without what it begins with. */
const isPartOfNumber = (typed: string, number: string) => /^\d+$/.test(typed) && number.endsWith(typed);

/** Whether the text is a whole phone number that the option has, however either is written. */
export const hasPhone = (option: Option, text: string) =>
  normalizePhone(text).length >= 9 && holdsNumber(option, numberSpellings(text));

/** Whether somebody's phone number ends so, of which three digits must be typed. */
export function endsPhone(option: Option, text: string): boolean {
  const typed = text.replaceAll(' ', '');
  const numbers = searchableText(searchedTexts(option).join('\n')).split(/\D+/);
  return /^\d{3,}$/.test(typed) && numbers.some((number) => number.length >= 9 && number.endsWith(typed));
}

/**
 * Whether the text means an option that it found. Part of a word that nobody sees is found by chance: medicine, “dawa”,
 * is no water from DAWASA.
 */
export function isMeant(option: Option, text: string): boolean {
  const { keywords = '', ...shown } = option;
  const unseen = plainLetters(keywords).split(/[^\p{L}\p{N}]+/u);
  const holds = (word: string) =>
    matches(shown, word) || unseen.some((known) => known === word || isPartOfNumber(word, known));
  return plainName(text).split(' ').every(holds) || hasPhone(option, text);
}

/** A number goes by without its first zeros, and an owner without the "'s": 7 is INV-0007, and Mary is Mary's Salon. */
function holdsWhole(name: string, text: string): boolean {
  const owner = nameKey(name).replaceAll(/'s\b/g, '');
  const [whole = '', part = ''] = [`${name} ${owner}`, text].map((words) =>
    ` ${plainLetters(words)
      .replaceAll(/[^\p{L}\p{N}]+/gu, ' ')
      .trim()} `.replaceAll(/ 0+(?=\d)/g, ' '),
  );
  return whole.includes(part);
}

/**
 * The one option named exactly so, else the one whose name contains the text. `inWords` it must be whole words of the
 * name: "Asha" stands for Asha Jumanne, but "Asha Juma" is somebody else.
 */
export function onlyMatch<Item extends Option>(
  options: readonly Item[],
  text: string,
  { exactly = false, inWords = false }: { exactly?: boolean; inWords?: boolean | undefined } = {},
): Item | undefined {
  const query = plainName(text);
  const offered = options.filter(({ disabled }) => !disabled);
  const isTyped = nameCheck(text);
  const [named, ...namesakes] = offered.filter((option) => namesOf(option).some(isTyped));
  if (named) return namesakes.every(({ value }) => value === named.value) ? named : undefined;
  const [only, ...others] = exactly ? [] : offered.filter(({ label }) => plainName(label).includes(query));
  return only && others.length === 0 && (!inWords || holdsWhole(only.label, text)) ? only : undefined;
}
