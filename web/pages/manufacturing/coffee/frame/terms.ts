/*
 * Lists the choices that coffee records and forms offer, each under a key with its English and
 * Swahili words. Code elsewhere compares the keys, so a label can be reworded freely while a
 * changed key breaks the match. A third entry, where there is one, is the tone that the choice is
 * shown in. The shared table headings are at the end.
 */
import type { Commodity } from '#contract/manufacturing/coffee/stock.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * Typed by Commodity, so the keys must agree with the stock contract. The one called clean there
 * is shown as green coffee.
 */
export const commodities = vocabulary<Commodity>({
  cherry: ['Cherry', 'Cherry'],
  parchment: ['Parchment', 'Parchment'],
  clean: ['Green coffee', 'Punje za kijani'],
  roasted: ['Roasted coffee', 'Kahawa iliyochomwa'],
  ground: ['Ground coffee', 'Kahawa ya unga'],
});

export const settlementTypes = vocabulary({
  outright: ['Outright (paid now)', 'Papo (hulipwa sasa)'],
  consignment: ['Consignment (paid after the sale)', 'Amana (hulipwa baada ya mauzo)'],
  'own-harvest': ['Own harvest', 'Mavuno yetu'],
});

/** The company may have classes of its own. */
export const supplierClasses = vocabulary({
  private: ['Private', 'Binafsi'],
  amcos: ['Amcos', 'AMCOS'],
  auction: ['Auction', 'Mnada'],
  estate: ['Estate', 'Shamba kubwa'],
});

/**
 * These have tones because the two differ in what is owed: a grant is left out of the recoverable
 * sum.
 */
export const recoveryBases = vocabulary({
  'deduct-at-delivery': ['Deduct at delivery', 'Kata wakati wa kuleta', 'info'],
  grant: ['Grant', 'Ruzuku', 'highlight'],
});

/**
 * Here and in the next lists the key is spelled like the English label, capitals and spaces
 * included. Only the label may be reworded.
 */
export const millMethods = vocabulary({
  Washed: ['Washed', 'Iliyooshwa'],
  Honey: ['Honey', 'Honey'],
  'Semi-washed': ['Semi-washed', 'Iliyooshwa kiasi'],
});

export const dryingMethods = vocabulary({
  'Raised beds': ['Raised beds', 'Vichanja'],
  Patio: ['Patio', 'Sakafuni'],
  'Mechanical dryer': ['Mechanical dryer', 'Mashine ya kukausha'],
});

export const roastLevels = vocabulary({
  Light: ['Light', 'Nyepesi'],
  Medium: ['Medium', 'Wastani'],
  Dark: ['Dark', 'Kali'],
});

/**
 * Medium is also a roast level, so a key only has meaning within its own vocabulary.
 */
export const grindSizes = vocabulary({
  Fine: ['Fine', 'Laini'],
  Medium: ['Medium', 'Wastani'],
  Coarse: ['Coarse', 'Chenga'],
});

/**
 * The batch roll-up looks for the key fail to mark a batch for regrading, so that key must stay.
 */
export const testResults = vocabulary({
  pass: ['Pass', 'Imefaulu', 'success'],
  fail: ['Fail — regrade', 'Imeshindwa — panga daraja upya', 'danger'],
});

export const saleChannels = vocabulary({
  internal: ['Local market', 'Soko la ndani'],
  auction: ['Auction', 'Mnada'],
  export: ['Direct export', 'Mauzo ya nje'],
});

/**
 * The keys are the three states that releaseProgress gives; a new state there needs its words
 * here.
 */
export const releaseStates = vocabulary({
  open: ['Open', 'Wazi', 'info'],
  partial: ['Partial', 'Sehemu', 'warning'],
  fulfilled: ['Fulfilled', 'Imekamilika', 'success'],
});

/** The headings that many tables and reports share. */
export const HEADS = {
  // Each heading is a function, so the language is read when a table is drawn and not once when
  // the module loads.
  batch: () => lang('Batch', 'Kundi'),
  farmer: () => lang('Farmer', 'Mkulima'),
  grade: () => lang('Grade', 'Daraja'),
  stage: () => lang('Stage', 'Hatua'),
  bags: () => lang('Bags', 'Magunia'),
  kg: () => lang('Kg', 'Kilo'),
  driver: () => lang('Driver', 'Dereva'),
  value: () => lang('Value', 'Thamani'),
  remarks: () => lang('Remarks', 'Maelezo'),
  outstanding: () => lang('Outstanding', 'Iliyobaki'),
  review: () => lang('Review', 'Kagua'),
};
