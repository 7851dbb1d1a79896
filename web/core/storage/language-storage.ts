import type { Language } from '#contract/wording.ts';
import { readStored } from './storage.ts';

export type { Language };

/** A product with a language of its own names its key in `data-language-key` on the root element. */
const COMMON_KEY = 'vexla-lang';
const { languageKey, swahiliUnless } = globalThis.document?.documentElement?.dataset ?? {};
export const LANGUAGE_KEY = languageKey ?? COMMON_KEY;

/**
 * Until one is chosen there, such a product speaks the language of the others. A page with `data-swahili-unless` speaks
 * Swahili until English is stored under the key that this names.
 */
export function storedLanguage(): Language {
  if (swahiliUnless) return readStored(swahiliUnless) === 'en' ? 'en' : 'sw';
  return (readStored(LANGUAGE_KEY) || readStored(COMMON_KEY)) === 'sw' ? 'sw' : 'en';
}

export function markLanguage(language: Language): void {
  const root = document.documentElement;
  root.lang = language;
  root.classList.toggle('lang-en', language === 'en');
  root.classList.toggle('lang-sw', language === 'sw');
}
