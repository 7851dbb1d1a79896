import type { Language } from '#contract/wording.ts';
import { readStored } from './storage.ts';

export type { Language };

/** A product with a language of its own names its key in `data-language-key` on the root element. */
const COMMON_KEY = 'vexla-lang';
export const LANGUAGE_KEY = globalThis.document?.documentElement?.dataset?.languageKey ?? COMMON_KEY;

/** Until one is chosen there, such a product speaks the language of the others. */
export function storedLanguage(): Language {
  return (readStored(LANGUAGE_KEY) || readStored(COMMON_KEY)) === 'sw' ? 'sw' : 'en';
}

export function markLanguage(language: Language): void {
  const root = document.documentElement;
  root.lang = language;
  root.classList.toggle('lang-en', language === 'en');
  root.classList.toggle('lang-sw', language === 'sw');
}
