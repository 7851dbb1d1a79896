import { AsyncLocalStorage } from 'node:async_hooks';
import { readIn } from '#contract/both-languages.ts';
import type { Language, Words } from '#contract/wording.ts';

const reader = new AsyncLocalStorage<Language>();

/**
 * The link's `lang`, else the first that the header names of the two. A caller who names neither reads English. A page
 * that a link opens has the browser's header, which may differ from what its reader has chosen.
 */
export function languageOf({ headers, url }: Request): Language {
  const linked = /[?&]lang=(en|sw)\b/.exec(url)?.[1];
  const named = linked ?? /\b(en|sw)\b/i.exec(headers.get('accept-language') ?? '')?.[1];
  return named?.toLowerCase() === 'sw' ? 'sw' : 'en';
}

/** Texts that `work` makes are for a reader of this language. */
export function inLanguage<Outcome>(language: Language, work: () => Outcome): Outcome {
  return reader.run(language, work);
}

/** The language of the request that is being answered. */
export const readersLanguage = (): Language => reader.getStore() ?? 'en';

/** The text for whoever reads the reply. What is stored for others is `inBoth`. */
export function say([english, swahili]: Words, language = readersLanguage()): string {
  return language === 'sw' ? swahili : english;
}

/** A text that holds both languages, for the reader of this reply. Whatever does not leave as JSON comes here by itself. */
export const readable = (text: string, language = readersLanguage()): string => readIn(language, text);

/** The same for every text within a value, such as a report's cells. */
export function readableIn<Value>(value: Value, language = readersLanguage()): Value {
  const json = JSON.stringify(value);
  const shown = readable(json, language);
  return shown === json ? value : JSON.parse(shown);
}
