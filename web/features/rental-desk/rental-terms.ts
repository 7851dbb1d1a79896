/*
 * Names the codes of vehicle rental in English and Swahili. Each vocabulary maps codes to their
 * labels, from which the desk draws select options and the text for a single code, while
 * deskRefusals maps refusal codes to whole sentences. That one is a function, so `lang` is asked
 * each time the sentences are needed and not once on loading.
 */
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const rentalTypes = vocabulary({
  self_drive: ['Self drive', 'Unaendesha mwenyewe'],
  with_driver: ['With driver', 'Na dereva'],
  airport_transfer: ['Airport transfer', 'Uwanja wa ndege'],
  safari: ['Safari', 'Safari'],
  corporate: ['Corporate', 'Kampuni'],
});

export const vehicleTypes = vocabulary({
  sedan: ['Saloon', 'Gari dogo'],
  suv: ['SUV', 'SUV'],
  van: ['Van', 'Vani'],
  pickup: ['Pickup', 'Pikapu'],
  bus: ['Bus', 'Basi'],
  truck: ['Truck', 'Lori'],
});

/**
 * The labels come from the shared payment methods, so a change of wording there shows up here too;
 * the keys are this vocabulary's own.
 */
export const depositMethods = vocabulary({
  mobile_money: PAID_BY.mobileMoney,
  bank: PAID_BY.bank,
  card: PAID_BY.card,
  cash: PAID_BY.cash,
});

export const identityDocuments = vocabulary({
  driver_license: ['Driving licence', 'Leseni ya udereva'],
  national_id: ['National ID (NIDA)', 'Kitambulisho cha Taifa (NIDA)'],
  passport: ['Passport', 'Pasipoti'],
});

/**
 * Code and label can differ: `draft` is shown as Requested and `active` as On hire. A label can be
 * reworded freely, but a key has to match the status it is looked up by.
 */
export const bookingStatuses = vocabulary({
  draft: ['Requested', 'Limeombwa'],
  confirmed: ['Confirmed', 'Limethibitishwa'],
  handover_due: ['Handover due', 'Linasubiri kukabidhiwa'],
  active: ['On hire', 'Unalo'],
  return_due: ['Return due', 'Linatakiwa kurudi'],
  returned: ['Returned', 'Limerudishwa'],
  completed: ['Completed', 'Imekamilika'],
  cancelled: ['Cancelled', 'Imeghairiwa'],
});

/** The desk's refusals in the visitor's language. */
export const deskRefusals = () => ({
  rental_desk_not_found: lang(
    'Open the rental desk with the link that the company gave you.',
    'Fungua ukurasa huu kwa kiungo ulichopewa na kampuni.',
  ),
  pickup_in_the_past: lang('Choose a pickup that is still to come.', 'Chagua muda wa kuchukua ambao bado haujafika.'),
  invalid_period: lang('The return must come after the pickup.', 'Muda wa kurudisha uwe baada ya muda wa kuchukua.'),
  vehicle_not_available: lang(
    'This vehicle is no longer free for those days.',
    'Gari hili limeshachukuliwa kwa siku hizo.',
  ),
});
