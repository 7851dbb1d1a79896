/*
 * Names the kinds of record that appear in audit sentences, in English and Swahili. The names come
 * from three places: the manufacturing action words, the list written out here, and the general
 * record names that thingOf falls back on. Each name has to read well between a verb and a
 * record's summary, so many end in a preposition: 'a call to' waits for whoever was called. They
 * start in lower case unless they open with an abbreviation, since a verb normally comes before
 * them.
 */
import { ACTION_WORDS, COFFEE_ACTION_WORDS } from '#contract/manufacturing/action-words.ts';
import { isNoun, RECORD_NAMES } from '#contract/record-names.ts';
import type { Words } from '#contract/wording.ts';

/** A stored code, such as `expense_claim`. */
export const spaced = (code: string) => code.replaceAll(/[_.-]/g, ' ');

/** Within a sentence: "QC check" keeps its capitals. */
const inSentence = (label: string) =>
  /^[A-Z][a-z]/.test(label) ? label.charAt(0).toLowerCase() + label.slice(1) : label;

/**
 * Builds a table from action type to its pair of words, ready for use within a sentence. Where
 * both sets define a type, the coffee words win because they are spread last. A type without words
 * yields an empty array, which flatMap drops, so it later takes the fallback in thingOf. A label
 * such as "Farmer" becomes "farmer", while "QC check" is kept because its second letter is a
 * capital. The `as const` keeps each value typed as a pair rather than as an array of any length.
 * Entries written out in THINGS override these.
 */
const PLANT_RECORDS = Object.fromEntries(
  Object.entries({ ...ACTION_WORDS, ...COFFEE_ACTION_WORDS }).flatMap(([type, words]) =>
    words ? [[type, [inSentence(words[0]), inSentence(words[1])] as const]] : [],
  ),
);

/** The kinds of record that the audit trail calls otherwise than a message does, or that only it names. */
const THINGS: Partial<Record<string, Words>> = {
  ...PLANT_RECORDS,
  'batch-close': ['the closing of batch', 'ufungaji wa kundi'],
  'machine-fixed': ['the repair of', 'matengenezo ya'],
  'stock-receive': ['a receipt of', 'upokeaji wa'],

  admin: ['event organiser', 'msimamizi wa tukio'],
  api_key: ['API key', 'ufunguo wa API'],
  application: ['loan application', 'ombi la mkopo'],
  borrowed_loan: ['the loan from', 'mkopo wa'],
  bot_return: ['BOT return', 'ripoti ya BOT'],
  broker_credential: ['agent licence', 'leseni ya wakala'],
  call: ['a call to', 'simu kwa'],
  campaign: ['SMS campaign', 'kampeni ya SMS'],
  claim: ['a payment claim of', 'dai la malipo la'],
  clearing_package: ['clearing package', 'mzigo'],
  clearing_rate_card: ['clearing rate', 'bei ya ugomboaji'],
  client_ledger_entry: ['client ledger entry', 'ingizo la leja ya mteja'],
  collection_action: ['a collection step', 'hatua ya ukusanyaji'],
  company: ['the company to', 'kampuni kwa'],
  compliance_document: ['vehicle document', 'hati ya gari'],
  contacts: ['contacts', 'anwani'],
  credit_note: ['credit note', 'hati ya krediti'],
  customer_advance: ['customer advance', 'malipo ya awali'],
  customs_hs_line: ['customs tariff line', 'mstari wa HS'],
  customs_milestone: ['customs step', 'hatua ya forodha'],
  damage_record: ['damage record', 'uharibifu'],
  debt_payment: ['a debt payment:', 'malipo ya deni:'],
  delivery_note: ['delivery note', 'hati ya uwasilishaji'],
  driver_float: ['driver float', 'fedha za dereva'],
  driver_log: ['driver log', 'daftari la dereva'],
  driver_scorecard: ['driver scorecard', 'alama za dereva'],
  enrolment: ['a benefit for', 'mafao ya'],
  eod_run: ['end of day', 'mwisho wa siku'],
  estimate: ['quotation', 'nukuu'],
  farmer_settlement: ['farmer settlement', 'malipo ya mkulima'],
  farming_contract: ['farming contract', 'mkataba wa kilimo'],
  field_visit: ['field visit', 'ziara ya shamba'],
  filing: ['tax filing', 'wasilisho la kodi'],
  fiscal_device: ['fiscal device', 'kifaa cha VFD'],
  fiscal_receipt: ['a fiscal receipt for', 'risiti ya kodi ya'],
  form: ['application form', 'fomu ya maombi'],
  fuel_log: ['fuel record', 'rekodi ya mafuta'],
  fuel_tank_txn: ['fuel tank entry', 'muamala wa tanki'],
  gateway: ['the credentials of', 'taarifa za kuingia za'],
  handover_check: ['vehicle handover', 'makabidhiano ya gari'],
  harvest_intake: ['harvest intake', 'upokeaji wa mavuno'],
  hotel_complaint: ['a complaint of', 'lalamiko la'],
  hotel_folio: ['folio', 'bili ya mgeni'],
  hotel_guest: ['guest', 'mgeni'],
  hotel_rate_plan: ['rate plan', 'mpango wa bei'],
  hotel_reservation: ['reservation', 'nafasi'],
  hotel_room: ['room', 'chumba'],
  hotel_room_type: ['room type', 'aina ya chumba'],
  hotel_shift: ['shift', 'zamu'],
  hotel_task: ['a housekeeping task for room', 'kazi ya usafi ya chumba'],
  hotel_ticket: ['maintenance ticket', 'tiketi ya matengenezo'],
  input_issue: ['input issue', 'utoaji wa pembejeo'],
  inspection_check: ['vehicle inspection', 'ukaguzi wa gari'],
  installment_plan: ['instalment plan', 'mpango wa malipo'],
  instalment_contract: ['contract', 'mkataba'],
  interview: ['an interview', 'usaili'],
  job: ['job', 'nafasi ya kazi'],
  leads: ['leads', 'watarajiwa'],
  maintenance: ['vehicle maintenance', 'matengenezo ya gari'],
  matter: ['case', 'shauri'],
  meeting: ['meeting', 'kikao'],
  member: ['team member', 'mwanatimu'],
  offer: ['a job offer', 'ofa ya kazi'],
  opportunity: ['deal', 'mkataba'],
  order: ['online order', 'oda ya mtandaoni'],
  packing_slip: ['packing slip', 'hati ya ufungashaji'],
  page: ['shop page', 'ukurasa wa duka'],
  parts_usage: ['used spare parts', 'vipuri vilivyotumika'],
  payroll_run: ['payroll', 'mishahara'],
  piece_rate_job: ['piece-rate job', 'kazi ya kipande'],
  pipeline: ['hiring pipeline', 'hatua za uajiri'],
  post: ['social post', 'chapisho'],
  profile_entry: ['a profile entry', 'ingizo la wasifu'],
  rental_damage_map: ['damage map', 'ramani ya uharibifu'],
  rental_kyc_document: ['an identity document of', 'kitambulisho cha'],
  rental_rate_plan: ['rental rate plan', 'mpango wa bei za ukodishaji'],
  return_check: ['vehicle return', 'urejeshaji wa gari'],
  role_assignment: ['fleet role', 'jukumu la gari'],
  sale: ['till sale', 'mauzo ya kaunta'],
  sales_order: ['sales order', 'oda ya mauzo'],
  sales_payment: ['vehicle sale receipt', 'risiti ya mauzo ya gari'],
  sales_vehicle: ['vehicle for sale', 'gari la kuuza'],
  sender: ['the credentials for', 'taarifa za kuingia za'],
  settings: ['the settings of', 'mipangilio ya'],
  shipping_zone: ['delivery zone', 'eneo la kufikisha'],
  store: ['online store', 'duka la mtandaoni'],
  timesheet_entry: ['a timesheet entry of', 'ingizo la muda wa kazi la'],
  tyre_record: ['tyre', 'tairi'],
  vehicle_diagnostic: ['engine fault', 'hitilafu ya injini'],
  vehicle_position: ['vehicle position', 'mahali gari lilipo'],
  vendor: ['supplier', 'msambazaji'],
  vendor_credit: ['supplier credit', 'krediti ya msambazaji'],
  visa: ['a work permit for', 'kibali cha kazi cha'],
  work_order: ['workshop order', 'agizo la karakana'],
  working_capital: ['working capital', 'mtaji wa kazi'],
};

/** A kind of record as it stands after "Added" and before the record's name. */
export function thingOf(kind: string): Words {
  // RECORD_NAMES is looked up by the spaced form, as in "purchase order", while THINGS is looked
  // up by the stored code with its underscores or hyphens.
  const noun = spaced(kind);
  // The most specific name wins. 'filing' is in THINGS and gives 'tax filing' and 'wasilisho la
  // kodi'. 'contact' is not, so its English is the code itself and its Swahili, 'anwani', comes
  // from RECORD_NAMES. A code known to neither is used in both languages with its separators
  // turned into spaces, so the function has an answer for any kind. isNoun has to be asked first,
  // as it also tells the compiler that the noun is a valid key.
  return THINGS[kind] ?? [noun, isNoun(noun) ? RECORD_NAMES[noun][1] : noun];
}
