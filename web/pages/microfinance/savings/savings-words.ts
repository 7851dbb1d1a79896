/*
 * Shares the savings labels between list, drawer and forms. They are functions, so each use asks
 * for the wording afresh.
 */
import { lang } from '#core/language.ts';

export const SAVINGS_WORDS = {
  available: () => lang('Available', 'Inapatikana'),
  deposits: () => lang('Deposits', 'Amana zote'),
  minimum: () => lang('Minimum balance', 'Salio la chini'),
  rate: () => lang('Interest (% a year)', 'Riba (% kwa mwaka)'),
  compulsory: () => lang('Compulsory amount', 'Kiasi cha lazima'),
};
