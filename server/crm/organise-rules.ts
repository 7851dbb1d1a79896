/*
 * Analyses a contact book by word lists and filled fields. `organiseBook` judges each contact once
 * and derives the statistics from the book and those verdicts. Apart from that, it tries
 * ready-made audiences on the book to suggest groups. The suggestions carry ordinary `GroupRules`
 * and are counted by the `rulesMatcher` that is also used for group previews.
 */
import { inBoth } from '#contract/both-languages.ts';
import type { Contact } from '#contract/crm/contact.ts';
import type { BookAnalysis, BookStats, SuggestedGroup, Verdict } from '#contract/crm/group-requests.ts';
import type { GroupRules } from '#contract/crm/group-rules.ts';
import { explainRules, rulesMatcher, wordsOf } from './rule-matching.ts';

/**
 * Both word lists serve the verdicts and the audiences, so a word added here changes the two
 * together.
 */
const KIN_WORDS = 'mama baba dada kaka mjomba shangazi bibi babu mum dad uncle aunt'.split(' ');
const TRADE_WORDS = 'fundi duka ltd shop store hardware supplier agent'.split(' ');

/**
 * `asks` is tested on the instruction, `filters` on the contacts. The patterns match parts of
 * words, so `compan` covers both 'company' and 'companies'. They must stay without a `g` flag,
 * which would make `test` remember its position from one call to the next.
 */
const AUDIENCES: { name: string; asks: RegExp; filters: GroupRules }[] = [
  {
    name: inBoth(['Business contacts', 'Anwani za biashara']),
    asks: /business|compan|biashara/i,
    filters: { hasCompany: true },
  },
  {
    name: inBoth(['Reachable by email', 'Wanaopatikana kwa barua pepe']),
    asks: /mail|barua/i,
    filters: { hasEmail: true },
  },
  {
    name: inBoth(['Ready for SMS', 'Tayari kwa SMS']),
    asks: /sms|phone|simu/i,
    filters: { minWords: 2, excludeWordsAny: KIN_WORDS, hasPhone: true },
  },
  {
    name: inBoth(['Tradespeople', 'Mafundi na wafanyabiashara']),
    asks: /service|trade|huduma/i,
    filters: { containsWordAny: TRADE_WORDS },
  },
  { name: inBoth(['Family', 'Familia']), asks: /famil|ndugu/i, filters: { containsWordAny: KIN_WORDS } },
];

function judge(contact: Contact): Verdict {
  const words = wordsOf(contact);
  // Whole words are compared, not parts of them: 'shop' is a trade word, 'workshop' is not.
  const isLikelyRelative = words.some((word) => KIN_WORDS.includes(word));
  const isLikelyBusiness = Boolean(contact.companyName) || words.some((word) => TRADE_WORDS.includes(word));
  const isReachable = Boolean(contact.phoneNumber || contact.emailAddress);
  // Counts four facts: a name of several words, a number, an address and a company. Two give
  // medium and three or more give high, but only for someone who can be reached. A full name with
  // a company counts 2 and is still low, because there is neither number nor address.
  const known = [words.length > 1, contact.phoneNumber, contact.emailAddress, contact.companyName].filter(
    Boolean,
  ).length;
  const grade = known > 2 ? 'high' : 'medium';
  // Business wins in `category`, while the tags can hold both: a name with the words 'mama' and
  // 'duka' is business, tagged business and family.
  return {
    contactId: contact.contactId,
    quality: isReachable && known > 1 ? grade : 'low',
    category: isLikelyBusiness ? 'business' : 'personal',
    suggestedTags: [...(isLikelyBusiness ? ['business'] : []), ...(isLikelyRelative ? ['family'] : [])],
    isFirstNameOnly: words.length < 2,
    isLikelyRelative,
    isLikelyBusiness,
  };
}

function statsOf(book: Contact[], results: Verdict[]): BookStats {
  const judged = (test: (verdict: Verdict) => unknown) => results.filter(test).length;
  const having = (field: keyof Contact) => book.filter((contact) => contact[field]).length;
  // A missing address, or one without an `@`, gives an empty list, which `flatMap` drops. Lower
  // case keeps 'Kilimo.test' and 'kilimo.test' as one domain. The sort below is stable, so among
  // equal counts the domain met first comes first in the top five.
  const domains = book.flatMap(({ emailAddress }) => emailAddress?.toLowerCase().split('@')[1] ?? []);
  return {
    highQuality: judged(({ quality }) => quality === 'high'),
    mediumQuality: judged(({ quality }) => quality === 'medium'),
    lowQuality: judged(({ quality }) => quality === 'low'),
    business: judged(({ category }) => category === 'business'),
    personal: judged(({ category }) => category === 'personal'),
    firstNameOnly: judged(({ isFirstNameOnly }) => isFirstNameOnly),
    likelyRelative: judged(({ isLikelyRelative }) => isLikelyRelative),
    withPhone: having('phoneNumber'),
    withEmail: having('emailAddress'),
    withCompany: having('companyName'),
    topEmailDomains: Array.from(
      Map.groupBy(domains, (domain) => domain),
      ([domain, { length }]) => ({ domain, count: length }),
    )
      .toSorted((first, second) => second.count - first.count)
      .slice(0, 5),
  };
}

/** An instruction that names some audiences gets those alone. */
function suggest(book: Contact[], instruction: string): SuggestedGroup[] {
  // 'email my family' matches two patterns and leaves two audiences; 'tidy up' matches none and
  // falls back to all of them. Audiences that no contact fits are dropped at the end.
  const asked = AUDIENCES.filter(({ asks }) => asks.test(instruction));
  return (asked.length > 0 ? asked : AUDIENCES)
    .map(({ name, filters }) => ({
      name,
      filters,
      explanation: explainRules(filters),
      matchedCount: book.filter(rulesMatcher(filters)).length,
    }))
    .filter(({ matchedCount }) => matchedCount > 0);
}

export function organiseBook({ book, instruction }: { book: Contact[]; instruction: string }): BookAnalysis {
  const results = book.map(judge);
  return { results, analyzed: book.length, stats: statsOf(book, results), suggestedGroups: suggest(book, instruction) };
}
