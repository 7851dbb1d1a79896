import { language, showLanguage } from '#core/language.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';

const EVENTS_LANGUAGE_KEY = 'solvane.lang';

/** The events pages keep a language of their own, which is Swahili until English is chosen there. */
export function startInEventsLanguage(): void {
  showLanguage(readStored(EVENTS_LANGUAGE_KEY) === 'en' ? 'en' : 'sw');
  language.subscribe((choice) => writeStored(EVENTS_LANGUAGE_KEY, choice));
}
