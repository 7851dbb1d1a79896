import { AsyncLocalStorage } from 'node:async_hooks';
import type { Language, Words } from '#contract/wording.ts';

const reader = new AsyncLocalStorage<Language>();

/** The first that the header names of the two. A caller who names neither reads English. */
export function languageOf({ headers }: Request): Language {
  const named = /\b(en|sw)\b/i.exec(headers.get('accept-language') ?? '')?.[1];
  return named?.toLowerCase() === 'sw' ? 'sw' : 'en';
}

/** Texts that `work` makes are for a reader of this language. */
export function inLanguage<Outcome>(language: Language, work: () => Outcome): Outcome {
  return reader.run(language, work);
}

/** The language of the request that is being answered. */
export const readersLanguage = (): Language => reader.getStore() ?? 'en';

/** The text for whoever reads the reply. What others read later is stored as `Words` or as a code. */
export function say([english, swahili]: Words, language = readersLanguage()): string {
  return language === 'sw' ? swahili : english;
}
