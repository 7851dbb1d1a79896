import type { Language } from '#contract/wording.ts';
import { isEventsCompany, isOnEventsHost } from '../session/events-product.ts';
import { TENANT_KEY } from '../session/session-keys.ts';
import { readStored, readStoredJson, writeStored } from './storage.ts';

export type { Language };

const COMMON_KEY = 'vexla-lang';
/** A product with a language of its own names its key in `data-language-key` on the root element. */
const { languageKey = COMMON_KEY, swahiliUnless } = globalThis.document?.documentElement?.dataset ?? {};

/**
 * In the suite, the events pages speak its language. As a product of their own, they and their settings speak Swahili
 * until English is chosen there, which is kept under the key that `data-swahili-unless` names.
 */
const isOwnProduct = () => isOnEventsHost() || isEventsCompany(readStoredJson(TENANT_KEY));
const eventsKey = swahiliUnless && isOwnProduct() ? swahiliUnless : undefined;

/** An event's guests read Swahili until English is chosen, whatever the screens begin in. */
export const storedGuestLanguage = (): Language => (readStored(eventsKey ?? languageKey) === 'en' ? 'en' : 'sw');

/** Until one is chosen there, a product with a language of its own speaks that of the others. */
export function storedLanguage(): Language {
  if (eventsKey) return storedGuestLanguage();
  return (readStored(languageKey) || readStored(COMMON_KEY)) === 'sw' ? 'sw' : 'en';
}

export function storeLanguage(choice: Language): void {
  writeStored(languageKey, choice);
  if (eventsKey) writeStored(eventsKey, choice);
}

export function markLanguage(language: Language): void {
  const root = document.documentElement;
  root.lang = language;
  root.classList.toggle('lang-en', language === 'en');
  root.classList.toggle('lang-sw', language === 'sw');
}
