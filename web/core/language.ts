import { type ReadonlySignal, signal } from '@preact/signals';
import {
  type Language,
  markLanguage,
  storedGuestLanguage,
  storedLanguage,
  storeLanguage,
} from './storage/language-storage.ts';

const current = signal(storedLanguage());
const ofGuests = signal(storedGuestLanguage());

export const language: ReadonlySignal<Language> = current;

/** What an event's guests are written to in. */
export const guestLanguage: ReadonlySignal<Language> = ofGuests;

/** The text in the page's language. A component that calls it is drawn again when the language changes. */
export function lang(english: string, swahili: string): string {
  return current.value === 'sw' ? swahili : english;
}

/** For a page that opens in a language of its own: the visitor's choice for the other pages stays as it is. */
export function showLanguage(next: Language): void {
  markLanguage(next);
  current.value = next;
  window.dispatchEvent(new CustomEvent('vexla-lang-change', { detail: { lang: next } }));
}

export function applyLang(choice: string): Language {
  const next = choice === 'sw' ? 'sw' : 'en';
  storeLanguage(next);
  ofGuests.value = next;
  showLanguage(next);
  return next;
}

export function toggleLang(): Language {
  return applyLang(current.peek() === 'sw' ? 'en' : 'sw');
}
