import { lang } from '#core/language.ts';
import { failureAfter } from '#features/hr/hr-api.ts';

export const couldNotLoad = () =>
  lang('Could not load data — check your connection.', 'Imeshindwa kupakia taarifa — angalia mtandao wako.');

export const noRecordsYet = () =>
  lang('No records yet — create your first one.', 'Bado hakuna rekodi — unda ya kwanza.');

export const selectAnEmployee = () => lang('Select an employee.', 'Chagua mfanyakazi.');

export const failedBecause = () =>
  failureAfter(lang('Failed: ', 'Imeshindwa: '), lang('Unknown error', 'Hitilafu isiyojulikana'));
