/*
 * Shares bilingual messages between the payroll screens, as functions so that the language is read
 * at each call; noRecordsYet takes its Swahili text from the caller because only the English is
 * common.
 */
import { lang } from '#core/language.ts';

export const couldNotLoad = () =>
  lang('Could not load data — check your connection.', 'Imeshindwa kupakia taarifa — angalia mtandao wako.');

export const noRecordsYet = (swahili: string) => lang('No records yet — create your first one.', swahili);

export const selectAnEmployee = () => lang('Select an employee.', 'Chagua mfanyakazi.');

export const failedBecause = () => ({
  opening: lang('Failed: ', 'Imeshindwa: '),
  fallback: lang('Unknown error', 'Hitilafu isiyojulikana'),
  unreachable: lang('Network error', 'Hitilafu ya mtandao'),
});
