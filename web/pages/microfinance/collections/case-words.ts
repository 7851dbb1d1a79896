/*
 * Keeps the wording shared by the case list, drawer and forms in English and Swahili, so that they
 * name priorities, action types and fields alike.
 */
import type { Priority } from '#contract/microfinance/loans/collection.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * Low has no tone, so just the three higher levels are given a colour.
 */
export const priorities = vocabulary<Priority>({
  low: ['Low', 'Chini'],
  medium: ['Medium', 'Wastani', 'info'],
  high: ['High', 'Juu', 'warning'],
  critical: ['Critical', 'Hatari', 'danger'],
});

/**
 * Keyed by plain strings because a stored action may carry a type not listed here; openActionForm
 * adds an option for it.
 */
export const actionTypes = vocabulary<string>({
  phone_call: ['Phone call', 'Simu'],
  sms: ['SMS', 'SMS'],
  field_visit: ['Visit to the client', 'Ziara kwa mteja'],
  office_meeting: ['Meeting at the office', 'Kikao ofisini'],
  guarantor_contact: ['Guarantor contacted', 'Mawasiliano na mdhamini'],
  demand_letter: ['Demand letter', 'Barua ya madai'],
  promise_to_pay: ['Promise to pay', 'Ahadi ya kulipa'],
  legal_action: ['Legal action', 'Hatua ya kisheria'],
  other: ['Other', 'Nyingine'],
});

/**
 * Functions, so the language is looked up at each use and not fixed when the module loads.
 */
export const CASE_WORDS = {
  inArrears: () => lang('In arrears', 'Deni lililochelewa'),
  daysLate: () => lang('Days late', 'Siku'),
  priority: () => lang('Priority', 'Kipaumbele'),
  officer: () => lang('Assigned officer', 'Afisa anayefuatilia'),
  logAction: () => lang('Log action', 'Andika kitendo'),
};
