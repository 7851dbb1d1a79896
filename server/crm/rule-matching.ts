/*
 * Turns the rules of a contact group into a single yes-or-no test on a contact, and into a
 * sentence in English and Swahili. Four tables, one for each kind of value a condition takes, map
 * a condition to a builder of tests, and rulesMatcher joins the tests for the conditions given, so
 * a contact must pass them all. Patterns are compiled while the matcher is built, so a bad one is
 * refused before a contact is looked at.
 */
import { RE2JS } from 're2js';
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import type { Contact } from '#contract/crm/contact.ts';
import {
  FLAG_CONDITIONS,
  type FlagCondition,
  type GroupRules,
  LIST_CONDITIONS,
  type ListCondition,
  NUMBER_CONDITIONS,
  type NumberCondition,
  TEXT_CONDITIONS,
  type TextCondition,
} from '#contract/crm/group-rules.ts';
import { shortText, wholeNumber } from '#contract/field-shapes.ts';
import { capitalise, inWords } from '#contract/wording.ts';
import { refuse } from '#server/platform/refuse.ts';

/**
 * Empty texts and empty lists are refused here, which matters because an empty list would
 * otherwise make an "any" condition match nobody and an "all" condition match everybody.
 */
export const rulesInput = v.object({
  ...v.entriesFromList(TEXT_CONDITIONS, v.optional(v.pipe(shortText, v.nonEmpty()))),
  ...v.entriesFromList(LIST_CONDITIONS, v.optional(v.pipe(v.array(shortText), v.nonEmpty()))),
  ...v.entriesFromList(NUMBER_CONDITIONS, v.optional(wholeNumber(1))),
  ...v.entriesFromList(FLAG_CONDITIONS, v.optional(v.boolean())),
});

/**
 * Leaves out the ids so that a contact can be tested before it is stored.
 */
export type Candidate = Omit<Contact, 'contactId' | 'groupIds'>;
type Test = (contact: Candidate) => boolean;

/**
 * Lower case and without dots, to equal what wordsOf yields: "Dr. Ally" becomes "dr" and "ally".
 */
const TITLES = new Set('mr mrs ms miss dr prof eng adv hon rev pastor sheikh mzee mwl bw bi mh ndg'.split(' '));

const lower = (text = '') => text.trim().toLowerCase();
const nameOf = ({ fullName }: Candidate) => lower(fullName);
/**
 * Apostrophes belong to a word, so "Ng'ombe" is one word, while a hyphen splits "Anna-Maria" in
 * two. A name without letters or digits gives an empty list.
 */
export const wordsOf = (contact: Candidate): string[] => nameOf(contact).match(/[\p{L}\p{N}'’]+/gu) ?? [];

const not =
  (test: Test): Test =>
  (contact) =>
    !test(contact);
const anyOf =
  (testOf: (text: string) => Test) =>
  (texts: string[]): Test => {
    // Built once for the matcher and not again for each contact.
    const tests = texts.map(testOf);
    return (contact) => tests.some((test) => test(contact));
  };
const allOf = (testOf: (text: string) => Test) => (texts: string[]) => everyTest(texts.map(testOf));
/**
 * With no tests at all the answer is true, so empty rules admit everyone.
 */
const everyTest =
  (tests: Test[]): Test =>
  (contact) =>
    tests.every((test) => test(contact));

/**
 * Matches inside words too: "ann" is found in "Joanna", which holdsWord would not accept.
 */
const holdsText =
  (text: string): Test =>
  (contact) =>
    nameOf(contact).includes(lower(text));
const holdsWord = (word: string): Test => {
  // The spaces at both ends make the match stop at word borders: " ann " is not in " joanna mrema
  // ". Several words must stand next to each other in the same order.
  const wanted = ` ${wordsOf({ fullName: word, source: '' }).join(' ')} `;
  return (contact) => ` ${wordsOf(contact).join(' ')} `.includes(wanted);
};

/** This engine takes linear time, so no pattern can hang the server. */
function fitsPattern(pattern: string): Test {
  try {
    const compiled = RE2JS.compile(pattern, RE2JS.CASE_INSENSITIVE);
    // Searches anywhere in the name, so "mre" finds "Joyce Mrema"; a pattern needs ^ and $ to
    // cover the whole name.
    return ({ fullName = '' }) => compiled.matcher(fullName).find();
  } catch {
    return refuse(400, 'invalid_pattern', [
      `"${pattern}" is not a valid pattern.`,
      `"${pattern}" si mpangilio sahihi.`,
    ]);
  }
}

/** Numbers are stored with their country code, so 0754 means 255754. */
function phoneStartsWith(typed: string): Test {
  // The order counts. "00255754" loses its 00 and becomes 255754; were the single zero replaced
  // first, it would turn into 2550255754. A number typed as "754" stays as it is and does not
  // match 255754.
  const digits = typed.replaceAll(/\D/g, '').replace(/^00/, '').replace(/^0/, '255');
  // Input without digits matches nobody; without this check, startsWith would accept every
  // contact.
  return ({ phoneNumber = '' }) => digits !== '' && phoneNumber.startsWith(digits);
}

const TEXT_TESTS: Record<TextCondition, (text: string) => Test> = {
  nameStartsWith: (text) => (contact) => nameOf(contact).startsWith(lower(text)),
  nameEndsWith: (text) => (contact) => nameOf(contact).endsWith(lower(text)),
  nameRegex: fitsPattern,
  excludeNameRegex: (pattern) => not(fitsPattern(pattern)),
  // The domain may be typed with or without its at sign. Since the sign is part of the comparison,
  // "farm.test" accepts neither "myfarm.test" nor "mail.farm.test".
  emailDomain: (domain) => (contact) => lower(contact.emailAddress).endsWith(`@${lower(domain).replace(/^@/, '')}`),
  phoneStartsWith,
  companyContains: (text) => (contact) => lower(contact.companyName).includes(lower(text)),
  source: (source) => (contact) => lower(contact.source) === lower(source),
};

const LIST_TESTS: Record<ListCondition, (texts: string[]) => Test> = {
  nameContainsAny: anyOf(holdsText),
  nameContainsAll: allOf(holdsText),
  containsWordAny: anyOf(holdsWord),
  containsWordAll: allOf(holdsWord),
  // Passes a contact that has none of the words, so one hit is enough to keep it out.
  excludeWordsAny: (words) => not(anyOf(holdsWord)(words)),
  tagsAny: anyOf(
    (tag) =>
      ({ tags = [] }) =>
        tags.some((own) => lower(own) === lower(tag)),
  ),
  excludeNameContainsAny: (texts) => not(anyOf(holdsText)(texts)),
};

const NUMBER_TESTS: Record<NumberCondition, (bound: number) => Test> = {
  minWords: (least) => (contact) => wordsOf(contact).length >= least,
  maxWords: (most) => (contact) => wordsOf(contact).length <= most,
  // A name without words passes both length conditions, because every holds on an empty list.
  // Combine them with minWords to keep such contacts out.
  minWordLength: (least) => (contact) => wordsOf(contact).every((word) => word.length >= least),
  maxWordLength: (most) => (contact) => wordsOf(contact).every((word) => word.length <= most),
};

const hasLetters: Test = (contact) => /\p{L}/u.test(nameOf(contact));

/**
 * A flag counts only when it is true. Letters are required for allCaps because a name of digits
 * equals its own upper case.
 */
const FLAG_TESTS: Record<FlagCondition, Test> = {
  allCaps: (contact) => hasLetters(contact) && contact.fullName === contact.fullName?.toUpperCase(),
  excludeTitles: (contact) => !wordsOf(contact).some((word) => TITLES.has(word)),
  phoneAsName: (contact) => /^[\d\s+()-]{7,}$/.test(nameOf(contact)),
  // Without name parts, the first word of the full name is the first name and any further word the last.
  noFirstName: (contact) =>
    !(contact.firstName || contact.givenName) &&
    (Boolean(contact.lastName || contact.familyName) || !hasLetters(contact)),
  // Without name parts, "Asha" has no last name and "Asha Makame" has one. A name without letters,
  // such as a phone number, counts as having none however many groups it is split into.
  noLastName: (contact) =>
    !(contact.lastName || contact.familyName) && (wordsOf(contact).length < 2 || !hasLetters(contact)),
  hasPhone: ({ phoneNumber }) => Boolean(phoneNumber),
  noPhone: ({ phoneNumber }) => !phoneNumber,
  hasEmail: ({ emailAddress }) => Boolean(emailAddress),
  noEmail: ({ emailAddress }) => !emailAddress,
  hasCompany: ({ companyName }) => Boolean(companyName),
  noCompany: ({ companyName }) => !companyName,
};

/** Refuses a pattern that cannot be read. */
export function rulesMatcher(rules: GroupRules): Test {
  // A false flag is the same as an absent one and does not ask for the opposite; that is why
  // hasPhone and noPhone are separate conditions.
  const given = <Value>(value: Value | undefined, testOf: (value: Value) => Test) => (value ? [testOf(value)] : []);
  return everyTest([
    ...TEXT_CONDITIONS.flatMap((key) => given(rules[key], TEXT_TESTS[key])),
    ...LIST_CONDITIONS.flatMap((key) => given(rules[key], LIST_TESTS[key])),
    ...NUMBER_CONDITIONS.flatMap((key) => given(rules[key], NUMBER_TESTS[key])),
    ...FLAG_CONDITIONS.flatMap((key) => given(rules[key], () => FLAG_TESTS[key])),
  ]);
}

/**
 * The type demands a phrase for each condition. English needs no such table, as its wording is
 * derived from the key itself.
 */
const SWAHILI: Record<TextCondition | ListCondition | NumberCondition | FlagCondition, string> = {
  nameStartsWith: 'jina linaanza na',
  nameEndsWith: 'jina linaisha na',
  nameRegex: 'jina linalingana na',
  excludeNameRegex: 'jina halilingani na',
  emailDomain: 'domeni ya barua pepe',
  phoneStartsWith: 'simu inaanza na',
  companyContains: 'kampuni ina',
  source: 'chanzo',
  nameContainsAny: 'jina lina mojawapo ya',
  nameContainsAll: 'jina lina yote ya',
  containsWordAny: 'lina neno mojawapo la',
  containsWordAll: 'lina maneno yote ya',
  excludeWordsAny: 'halina neno lolote la',
  tagsAny: 'lebo mojawapo ya',
  excludeNameContainsAny: 'jina halina',
  minWords: 'maneno angalau',
  maxWords: 'maneno yasiyozidi',
  minWordLength: 'herufi za neno angalau',
  maxWordLength: 'herufi za neno zisizozidi',
  allCaps: 'herufi kubwa tupu',
  excludeTitles: 'bila vyeo',
  phoneAsName: 'simu badala ya jina',
  noFirstName: 'hana jina la kwanza',
  noLastName: 'hana jina la mwisho',
  hasPhone: 'ana simu',
  noPhone: 'hana simu',
  hasEmail: 'ana barua pepe',
  noEmail: 'hana barua pepe',
  hasCompany: 'ana kampuni',
  noCompany: 'hana kampuni',
};

/** "Company contains: Ltd, and has email". */
export function explainRules(rules: GroupRules): string {
  const english = (key: string) => key.replaceAll(/[A-Z]/g, (capital) => ` ${capital.toLowerCase()}`);
  // The key is a plain string here, so it is looked up among the table's own entries, and an
  // unknown one falls back to the English wording.
  const swahili = (key: string) => new Map(Object.entries(SWAHILI)).get(key) ?? english(key);
  const explain = (wordsOfKey: (key: string) => string) =>
    Object.entries(rules).flatMap(([key, value]) => {
      if (!value) return [];
      // A flag is named alone, other values follow a colon, and lists are joined by slashes:
      // minWords 2 gives "min words: 2", and two tags give "tags any: vip / school".
      return value === true ? wordsOfKey(key) : `${wordsOfKey(key)}: ${[value].flat().join(' / ')}`;
    });
  return inBoth([inWords(explain(english).join(', and ')), capitalise(explain(swahili).join(', na '))]);
}
