import type { ManufacturingAction } from '#contract/manufacturing/action.ts';
import { certificationOf } from '#contract/manufacturing/shared-mode/certification.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const passTypes = vocabulary({
  'customer-sale': ['Customer sale', 'Mauzo'],
  'internal-transfer': ['Internal transfer', 'Uhamisho wa ndani'],
  operational: ['Operational', 'Kiutendaji'],
});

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

const approvals = vocabulary<string>({
  pending: ['Waiting', 'Inasubiri', 'info'],
  certified: ['Approved', 'Imekubaliwa', 'success'],
  returned: ['Sent back', 'Imerudishwa', 'warning'],
  rejected: ['Rejected', 'Imekataliwa', 'danger'],
});

/** Nothing for a record that needs no approval. */
export function approvalOf(record: ManufacturingAction) {
  const status = certificationOf(record);
  return status ? approvals.look(approvals.values.includes(status) ? status : 'pending') : undefined;
}

/** The Swahili of the details' keys, which are their English labels. */
const SWAHILI = {
  Amount: 'Kiasi',
  'Amount (TZS)': 'Kiasi (TZS)',
  'Area / bench': 'Eneo / ngazi',
  Blaster: 'Mlipuaji',
  CBM: 'CBM',
  'Closing hours': 'Saa za kufunga',
  'Cost type': 'Aina ya gharama',
  Customer: 'Mteja',
  'Delivered at': 'Ilifika',
  'Delivered qty (t)': 'Kiasi kilichofika (t)',
  Destination: 'Unakoenda',
  'Downtime (hrs)': 'Kusimama (saa)',
  Driver: 'Dereva',
  'Entry type': 'Aina ya ingizo',
  Equipment: 'Mtambo',
  'Equipment type': 'Aina ya mtambo',
  Explosive: 'Kilipuzi',
  'Explosive qty': 'Kiasi cha kilipuzi',
  'Explosive unit': 'Kipimo cha kilipuzi',
  'From location': 'Kutoka',
  'Fuel issued (L)': 'Mafuta yaliyotolewa (L)',
  'Fuel tank': 'Tanki la mafuta',
  'Fuel used (L)': 'Mafuta yaliyotumika (L)',
  'Gross (kg)': 'Jumla (kg)',
  'Holes (RM)': 'Holes (RM)',
  Hours: 'Saa',
  'Hours used': 'Saa zilizotumika',
  'Input (t)': 'Ingizo (t)',
  'Invoice ref': 'Namba ya ankara',
  Litres: 'Lita',
  'Madini receipt': 'Risiti ya Madini',
  'Maintenance needed': 'Matengenezo yanayohitajika',
  'Net (kg)': 'Halisi (kg)',
  Note: 'Maelezo',
  'Opening hours': 'Saa za kuanza',
  Operator: 'Opereta',
  'Pass type': 'Aina ya hati',
  Payee: 'Aliyelipwa',
  Process: 'Mchakato',
  Product: 'Bidhaa',
  'Quantity (t)': 'Kiasi (t)',
  Receiver: 'Aliyepokea',
  Stage: 'Hatua',
  'Supplier / note': 'Muuzaji / maelezo',
  'Tare (kg)': 'Tare (kg)',
  'Target material': 'Mwamba unaolengwa',
  'Ticket ID': 'Namba ya tiketi',
  'To location': 'Kwenda',
  Tonnage: 'Tani',
  'Transport amount (TZS)': 'Gharama ya usafiri (TZS)',
  Transporter: 'Msafirishaji',
  'Trip number': 'Namba ya safari',
  Trips: 'Safari',
  Vehicle: 'Gari',
  'Weighbridge ticket': 'Tiketi ya mzani',
};

export type DetailKey = keyof typeof SWAHILI;

export const swahiliOf = (key: DetailKey) => SWAHILI[key];

export const headOf = (key: DetailKey) => lang(key, SWAHILI[key]);

export const isDetailKey = (key: string): key is DetailKey => Object.hasOwn(SWAHILI, key);

export const couldNotSave = () => lang('Could not save.', 'Imeshindikana.');
