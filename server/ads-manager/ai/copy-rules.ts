/*
 * Writes ad copy and search keywords by fixed rules from a brief, a business name and a brand.
 * writeCopy sets the brief's first sentence among stock phrases, and researchKeywords combines the
 * words that subjectWords finds. Nothing is random or stored, so the same prompt gives the same
 * answer.
 */
import type { CopyVariant, Keyword } from '#contract/ads-manager/ai-requests.ts';

export interface CopyPrompt {
  brief: string;
  businessName: string;
  language: string;
  brand?: { voice?: string; dos?: string[]; donts?: string[]; audience?: string } | undefined;
}

/**
 * Tested against whole lower-case words of three letters or more, so shorter ones such as 'of'
 * need no entry.
 */
const FILLER = /^(the|and|for|with|our|your|from|that|this|are|sell|kwa|katika|yetu|zetu|tunauza)$/;

/**
 * Openers, closers and ACTIONS are paired by index, so a new opener needs a partner in the other
 * two lists.
 */
const PHRASES = {
  en: {
    openers: ['Order today', 'Quality you can trust', 'Fair prices every day'],
    closers: ['Order today and we deliver.', 'Talk to us on WhatsApp.', 'Visit us this week.'],
    madeFor: 'Made for',
    welcome: 'Welcome!',
  },
  sw: {
    openers: ['Agiza leo', 'Ubora wa kuaminika', 'Bei nafuu kila siku'],
    closers: ['Agiza leo, tunakuletea.', 'Wasiliana nasi kwa WhatsApp.', 'Tutembelee wiki hii.'],
    madeFor: 'Kwa ajili ya',
    welcome: 'Karibu!',
  },
};

const ACTIONS = ['SHOP_NOW', 'LEARN_MORE', 'CONTACT_US'];

/** Ends on a whole word. */
export function shortened(text: string, most: number): string {
  // Takes one character more than allowed, to see whether a word ends right at the limit. 'red
  // paint now' at 9 keeps 'red paint', while at 7 the broken word goes and 'red' is left. A single
  // long word has no gap to cut at, so the last slice cuts through it.
  return text.length <= most
    ? text
    : text
        .slice(0, most + 1)
        .replace(/[\s,]+\S*$/, '')
        .slice(0, most);
}

export function subjectWords(brief: string): string[] {
  // Keeps letters only, so numbers drop out. 'We sell cement and cement blocks' gives 'cement' and
  // 'blocks', in the order in which they first appear.
  const words = brief.toLowerCase().match(/\p{L}{3,}/gu) ?? [];
  return [...new Set(words.filter((word) => !FILLER.test(word)))];
}

function withoutExcluded(text: string, excluded: readonly string[]): string {
  // Each phrase is escaped, so its punctuation is matched as plain text, in any letter case.
  const kept = excluded
    .filter((phrase) => phrase.trim())
    .reduce((rest, phrase) => rest.replaceAll(new RegExp(RegExp.escape(phrase.trim()), 'gi'), ''), text);
  return kept.replaceAll(/\s+/g, ' ').trim();
}

/** Three versions. They speak to the brand's audience, carry its first "do", and hold none of its "don'ts". */
export function writeCopy({ brief, businessName, language, brand = {} }: CopyPrompt): Required<CopyVariant>[] {
  const phrases = language === 'sw' ? PHRASES.sw : PHRASES.en;
  const clean = (text: string) => withoutExcluded(text, brand.donts ?? []);
  // A dot ends the sentence only before a space or at the end, so '18.5' stays whole. A line break
  // ends it too.
  const [subject = ''] = brief.trim().split(/[.!?](?:\s|$)|\n/);
  const welcome = /warm|friendly|kirafiki/i.test(brand.voice ?? '') && phrases.welcome;
  const audience = brand.audience && `${phrases.madeFor} ${brand.audience}.`;
  const promise = brand.dos?.[0] && `${brand.dos[0]}.`;

  return phrases.openers.map((opener, index) => {
    const closer = phrases.closers[index] ?? '';
    const sentences = [welcome, `${shortened(subject, 120)}.`, audience, promise, closer];
    // The first version leads with the brief and the others with their openers. If the excluded
    // phrases leave nothing of a headline, the business name stands in.
    return {
      headline: shortened(clean(index === 0 ? subject : opener), 30) || shortened(businessName, 30),
      primaryText: clean(sentences.filter(Boolean).join(' ')),
      description: shortened(clean(`${businessName}: ${opener}. ${closer}`), 90),
      callToAction: ACTIONS[index] ?? 'LEARN_MORE',
    };
  });
}

export function researchKeywords(brief: string): Keyword[] {
  const words = subjectWords(brief);
  if (words.length === 0) return [];
  const topic = words.slice(0, 2).join(' ');
  // For 'cement blocks nails' the topic is 'cement blocks', which is matched exactly and in three
  // phrases; 'nails' is matched broadly, and 'free' and 'jobs' are kept out. At most four words
  // after the topic are used.
  return [
    { text: topic, matchType: 'exact' },
    ...[`${topic} price`, `buy ${topic}`, `bei ya ${topic}`].map((text) => ({ text, matchType: 'phrase' })),
    ...words.slice(2, 6).map((text) => ({ text, matchType: 'broad' })),
    ...['free', 'jobs'].map((text) => ({ text, matchType: 'broad', isNegative: true })),
  ];
}
