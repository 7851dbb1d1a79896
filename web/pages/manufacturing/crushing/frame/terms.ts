/*
 * Lists the fixed choices and wordings used with crushing records. Each vocabulary maps a key to
 * its English and Swahili words, in some cases with a tone for display. The helpers at the end
 * turn a record's approval status or a detail's key into words for the current language.
 */
import type { ManufacturingAction } from '#contract/manufacturing/action.ts';
import { QUARRY_DETAILS } from '#contract/manufacturing/crushing/detail-names.ts';
import { certificationOf } from '#contract/manufacturing/shared-mode/certification.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const passTypes = vocabulary({
  'customer-sale': ['Customer sale', 'Mauzo'],
  'internal-transfer': ['Internal transfer', 'Uhamisho wa ndani'],
  operational: ['Operational', 'Kiutendaji'],
});

/**
 * plantYield selects runs by the keys primary and secondary, so renaming either would empty its
 * sums.
 */
export const runStages = vocabulary({
  primary: ['Primary (jaw)', 'Awali (jaw)'],
  secondary: ['Secondary (cone)', 'Pili (cone)'],
});

export const fuelEntries = vocabulary({
  issue: ['Issue (to equipment)', 'Kutoa (kwa mtambo)'],
  purchase: ['Purchase (into reservoir)', 'Ununuzi (hifadhi)'],
});

export const fuelTypes = vocabulary({
  diesel: ['Diesel', 'Dizeli'],
  petrol: ['Petrol', 'Petroli'],
  other: ['Other', 'Nyingine'],
});

export const ownerships = vocabulary({
  own: ['Own', 'Letu'],
  third_party: ['Third party', 'La nje'],
});

export const costGroups = vocabulary({
  direct: ['Direct (aggregate cost)', 'Moja kwa moja (gharama ya kokoto)'],
  overhead: ['Overhead / preparation', 'Maandalizi (overhead)'],
});

export const costDestinations = vocabulary({
  accounting: ['Accounting', 'Uhasibu', 'success'],
  tarvolt: ['Tarvolt', 'Tarvolt', 'warning'],
});

export const deliveryStates = vocabulary({
  delivered: ['Delivered', 'Imefika', 'success'],
  underway: ['In transit', 'Njiani', 'info'],
});

/**
 * Keyed by plain string because the status comes from a record and need not be one of these four.
 */
const approvals = vocabulary<string>({
  pending: ['Waiting', 'Inasubiri', 'info'],
  certified: ['Approved', 'Imekubaliwa', 'success'],
  returned: ['Sent back', 'Imerudishwa', 'warning'],
  rejected: ['Rejected', 'Imekataliwa', 'danger'],
});

/** Nothing for a record that needs no approval. */
export function approvalOf(record: ManufacturingAction) {
  const status = certificationOf(record);
  // A status outside the list is shown as pending, so an unfamiliar 'on-hold' would read Waiting
  // rather than fail the lookup.
  return status ? approvals.look(approvals.values.includes(status) ? status : 'pending') : undefined;
}

export type DetailKey = keyof typeof QUARRY_DETAILS;

export const swahiliOf = (key: DetailKey) => QUARRY_DETAILS[key];

/**
 * The detail's key doubles as its English heading, so only the Swahili is looked up. Renaming a
 * key changes both the heading and where the value is read.
 */
export const headOf = (key: DetailKey) => lang(key, QUARRY_DETAILS[key]);

/**
 * A function, so the language is asked when the message is needed and not when the module loads.
 */
export const couldNotSave = () => lang('Could not save.', 'Imeshindikana.');
