/*
 * Words a stored process name in the current language.
 */
import { processWords } from '#contract/manufacturing/crushing/settings.ts';
import { lang } from '#core/language.ts';

export const processName = (stored: string): string => lang(...processWords(stored));
