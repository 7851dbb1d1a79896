import { workspaceTextInSwahili } from '#contract/farming/workspace-words.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';

/** The server words its replies in English. The headings that are known here follow the language; the rest stay. */
export const serverWords = (text = '') => lang(text, workspaceTextInSwahili(text) ?? text);

/** "Kibaigwa north · 2026-12-27" shows its day as every other day is shown. */
export const withDays = (text = '') => text.replaceAll(/\b\d{4}-\d\d-\d\d\b/g, (day) => formatCalendarDate(day));
