import type { Language } from '#contract/wording.ts';
import { readStored } from './storage.ts';

export type { Language };

/** A product with a language of its own names its key in `data-language-key` on the root element. */
export const LANGUAGE_KEY = globalThis.document?.documentElement?.dataset?.languageKey ?? 'vexla-lang';

export function storedLanguage(): Language {
  return readStored(LANGUAGE_KEY) === 'sw' ? 'sw' : 'en';
}

export function markLanguage(language: Language): void {
  const root = document.documentElement;
  root.lang = language;
  root.classList.toggle('lang-en', language === 'en');
  root.classList.toggle('lang-sw', language === 'sw');
}
