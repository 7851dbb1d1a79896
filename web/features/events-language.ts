import { language } from '#core/language.ts';
import { writeStored } from '#core/storage/storage.ts';

/** The events pages keep a language of their own, under the key that their root element names. */
export function keepEventsLanguage(): void {
  language.subscribe((choice) => writeStored('solvane.lang', choice));
}
