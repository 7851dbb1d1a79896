/*
 * Builds an example guest list in one language: a header row, then three rows of cells. Only the
 * headers and notes are translated.
 */
import { COMMITTEE_GROUP, DEFAULT_GROUP, FAMILY_GROUP, type Locale } from './guest.ts';

/**
 * Cells in `importSample` are matched to these headers by position alone, so a column moved here
 * must move there too.
 */
export const IMPORT_HEADERS = {
  en: ['Name', 'Phone', 'Pledge Amount', 'Paid Amount', 'Group', 'Notes'],
  sw: ['Jina', 'Simu', 'Ahadi', 'Kiasi Kilicholipwa', 'Kundi', 'Maelezo'],
};

/** The header row and three guests. */
export function importSample(locale: Locale): (string | number)[][] {
  const say = (english: string, swahili: string) => (locale === 'en' ? english : swahili);
  return [
    IMPORT_HEADERS[locale],
    ['Juma Hassan', '0712345678', 100_000, 40_000, FAMILY_GROUP, say('Friend of the groom', 'Rafiki wa bwana harusi')],
    ['Asha Mrisho', '0754123456', 50_000, 0, DEFAULT_GROUP, say('Friend of the bride', 'Rafiki wa bibi harusi')],
    ['Peter Massawe', '0765987654', 200_000, 200_000, COMMITTEE_GROUP, say('Decor committee', 'Kamati ya mapambo')],
  ];
}
