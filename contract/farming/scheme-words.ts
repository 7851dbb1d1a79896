/*
 * Holds the words that the scheme's forms offer and turns what was typed, in either language, into
 * the word that is stored. `inListedWords` does this for a whole form: the field's label picks a
 * list from `LISTS`, and `listedWord` finds the row in it. Crops have two further lookups on
 * `KNOWN_CROPS`, one for the stock item and one for matching a delivery to a contract. They all
 * rely on the stored word being the first of its row.
 */
import { isSameName, nameKey } from '#contract/name-key.ts';
import { PAID_BY } from '../payments/payment-methods.ts';
import type { Words } from '../wording.ts';

/** What a form offers, in both languages, and what else people call it. The English word is stored. */
export type ListedWord = readonly [...names: Words, ...alsoCalled: string[]];

export const KYC_STATES: readonly ListedWord[] = [
  ['Pending', 'Inasubiri'],
  ['Complete', 'Imekamilika'],
  ['Rejected', 'Imekataliwa'],
];
/**
 * The order within a row matters beyond its first word: `itemOfCrop` tries a row from its end, so
 * `Paddy` has to stay behind `Rice` to be preferred in the stock.
 */
export const CROPS: readonly ListedWord[] = [
  ['Maize', 'Mahindi'],
  ['Rice', 'Mpunga', 'Paddy'],
  ['Sunflower', 'Alizeti'],
  ['Beans', 'Maharage'],
  ['Sesame', 'Ufuta'],
  ['Cassava', 'Muhogo'],
  ['Cotton', 'Pamba'],
  ['Coffee', 'Kahawa'],
  ['Cashew', 'Korosho'],
  ['Sorghum', 'Mtama'],
  ['Avocado', 'Parachichi'],
];
/** With those that no form offers, but that people type in either language. */
export const KNOWN_CROPS: readonly ListedWord[] = [
  ...CROPS,
  ['Chilli', 'Pilipili', 'Chillies', 'Chili', 'Chilies', 'Pilipili kali'],
  ['Sweet pepper', 'Pilipili hoho', 'Hoho', 'Sweet peppers', 'Capsicum'],
  ['Green beans', 'Maharage mabichi', 'Green bean', 'French beans', 'Fine beans'],
  ['Peas', 'Njegere', 'Garden peas'],
  ['Onion', 'Kitunguu', 'Onions', 'Vitunguu', 'Vitunguu maji'],
  ['Garlic', 'Kitunguu saumu', 'Vitunguu saumu'],
  ['Tomato', 'Nyanya', 'Tomatoes'],
  ['Carrot', 'Karoti', 'Carrots'],
  ['Cabbage', 'Kabichi', 'Cabbages'],
  ['Okra', 'Bamia'],
  ['Aubergine', 'Biringanya', 'Aubergines', 'Eggplant'],
  ['Cucumber', 'Tango', 'Cucumbers', 'Matango'],
  ['Watermelon', 'Tikiti maji', 'Watermelons', 'Matikiti maji'],
  ['Potato', 'Viazi', 'Potatoes', 'Viazi mviringo', 'Irish potatoes'],
  ['Sweet potato', 'Viazi vitamu', 'Sweet potatoes'],
  ['Ginger', 'Tangawizi'],
  ['Groundnut', 'Karanga', 'Groundnuts', 'Peanuts'],
  ['Pigeon peas', 'Mbaazi', 'Pigeon pea'],
  ['Chickpeas', 'Dengu', 'Chickpea'],
  ['Green gram', 'Choroko', 'Green grams', 'Mung beans'],
  ['Cowpeas', 'Kunde', 'Cowpea'],
  ['Soya', 'Soya', 'Soya beans', 'Soybeans'],
  ['Wheat', 'Ngano'],
  ['Sugarcane', 'Miwa', 'Sugar cane'],
  ['Tobacco', 'Tumbaku'],
  ['Tea', 'Chai'],
  ['Cocoa', 'Kakao'],
  ['Cloves', 'Karafuu'],
  ['Sisal', 'Mkonge', 'Katani'],
  ['Banana', 'Ndizi', 'Bananas'],
  ['Mango', 'Embe', 'Mangoes', 'Maembe'],
  ['Pineapple', 'Nanasi', 'Pineapples', 'Mananasi'],
];
/**
 * Taken from the payments' own table, so that the scheme uses the same words for a method.
 */
export const PAYMENT_METHODS: readonly ListedWord[] = [PAID_BY.mobileMoney, PAID_BY.bank, PAID_BY.cash];
export const PRICING_RULES: readonly ListedWord[] = [
  ['Grade-linked', 'Kulingana na daraja'],
  ['Floor + bonus', 'Bei ya chini + bonasi'],
  ['Flat rate', 'Bei moja'],
];
export const RECOVERY_RULES: readonly ListedWord[] = [
  ['Recoverable inputs', 'Pembejeo hukatwa'],
  ['No recovery', 'Hazikatwi'],
  ['Partial recovery', 'Hukatwa sehemu'],
];
/**
 * `isRecoverableType` looks for "recover" in the stored word. "Mkopo" is therefore deducted from
 * the farmer's pay because its row starts with `Recoverable`, and a new first word without that
 * stem would end the deduction.
 */
export const RECOVERY_TYPES: readonly ListedWord[] = [
  ['Recoverable', 'Itakatwa kwenye malipo', 'Mkopo', 'Kwa mkopo'],
  ['Grant', 'Ruzuku'],
  ['Demonstration', 'Shamba darasa'],
];
export const NEW_STATUSES: readonly ListedWord[] = [
  ['Active', 'Hai'],
  ['Suspended', 'Umesimamishwa'],
  ['Terminated', 'Umesitishwa'],
  ['Completed', 'Umekamilika'],
];
/**
 * Serves both `Stage observed` and `Crop stage`, so a change here reaches both fields.
 */
export const CROP_STAGES: readonly ListedWord[] = [
  ['Land preparation', 'Kuandaa shamba'],
  ['Planting', 'Kupanda'],
  ['Vegetative', 'Kukua'],
  ['Flowering', 'Kuchanua'],
  ['Maturity', 'Kukomaa'],
  ['Harvest ready', 'Tayari kuvunwa'],
];
export const ISSUE_TYPES: readonly ListedWord[] = [
  ['Pest', 'Wadudu'],
  ['Disease', 'Ugonjwa'],
  ['Drought', 'Ukame'],
  ['Flooding', 'Mafuriko'],
  ['Weeds', 'Magugu'],
  ['None', 'Hakuna'],
];
export const COLLECTION_CENTRES: readonly ListedWord[] = [
  ['Main warehouse', 'Ghala kuu'],
  ['Village centre', 'Kituo cha kijiji'],
  ['AMCOS store', 'Ghala la AMCOS'],
  ['Farm gate', 'Shambani'],
];
export const GRADES: readonly ListedWord[] = [
  ['Premium', 'Bora zaidi'],
  ['A', 'A'],
  ['B', 'B'],
  ['C', 'C'],
];
export const DECISIONS: readonly ListedWord[] = [
  ['Approve', 'Idhinisha'],
  ['Send back', 'Rudisha'],
  ['Dispute', 'Pinga'],
  ['Pay', 'Lipa'],
];
export const READINESS: readonly ListedWord[] = [
  ['Ready', 'Tayari'],
  ['Hold', 'Zuia kwanza'],
];
export const RESOLUTIONS: readonly ListedWord[] = [
  ['Pay in full', 'Lipa yote'],
  ['Pay adjusted', 'Lipa kiasi kilichorekebishwa'],
  ['Void', 'Batilisha'],
  ['Re-send for review', 'Rudisha kwa ukaguzi'],
];

/**
 * The keys have to equal the labels of the form fields exactly, as a field whose label is missing
 * here keeps its text as typed. Both crop fields use the longer list, so that crops which no form
 * offers are also stored under one name.
 */
const LISTS = new Map(
  Object.entries({
    Crop: KNOWN_CROPS,
    'Primary crop': KNOWN_CROPS,
    'Payment method': PAYMENT_METHODS,
    'KYC status': KYC_STATES,
    'Pricing rule': PRICING_RULES,
    'Recovery rule': RECOVERY_RULES,
    'Recovery type': RECOVERY_TYPES,
    'New status': NEW_STATUSES,
    'Stage observed': CROP_STAGES,
    'Crop stage': CROP_STAGES,
    'Issue flag': ISSUE_TYPES,
    'Collection center': COLLECTION_CENTRES,
    Grade: GRADES,
    Decision: DECISIONS,
    'Payment readiness': READINESS,
    Resolution: RESOLUTIONS,
  }),
);

/** The stored word of one that was typed in full, in either language. Any other text stays. */
export function listedWord(list: readonly ListedWord[], typed = ''): string {
  // The first row that matches wins, so a name that stood in two rows of a list would be stored as
  // the earlier one.
  return list.find((names) => names.some((name) => isSameName(name, typed)))?.[0] ?? typed;
}

/** A form's fields, by their English labels. */
export function inListedWords(details: Record<string, string>): Record<string, string> {
  // Only the values change; the labels stay, since other code reads the details by them.
  return Object.fromEntries(
    Object.entries(details).map(([key, typed]) => [key, listedWord(LISTS.get(key) ?? [], typed)]),
  );
}

/**
 * The item that a crop is stocked as: whoever delivers "Alizeti" fills the stock of "Sunflower". What people also call the
 * crop comes first, since beside "Paddy" the stock of "Rice" is what the mill makes of it.
 */
export function itemOfCrop<Item extends { name: string }>(items: readonly Item[], typed: string): Item | undefined {
  // A crop that no row names leaves this empty, and then only the typed name itself is looked for.
  const names = KNOWN_CROPS.find((crop) => crop.some((name) => isSameName(name, typed))) ?? [];
  // Goes through the names and not the items, so that the order of the stock has no influence.
  // "Mpunga" tries Mpunga, Paddy, Mpunga, Rice: with Rice and Paddy in stock it gives Paddy, with
  // Maize and Rice it gives Rice. A typed "rice" is tried first and so finds Rice even beside
  // Paddy.
  return [typed, ...names.toReversed()]
    .map((called) => items.find(({ name }) => isSameName(name, called)))
    .find((item) => item !== undefined);
}

/** "Mahindi meupe" and "Maize grain" are both of the crop "Maize", by whichever name that is stored. */
export function isOfCrop(delivered: string, crop: string): boolean {
  // The contract's crop may be stored under any name of its row, so it is first brought to the
  // row's first word. A crop outside the list is compared by its own name alone.
  const names = KNOWN_CROPS.find((listed) => listed[0] === listedWord(KNOWN_CROPS, crop)) ?? [crop];
  // The delivery has to contain a name of the crop, not the other way round: "Beans" does not
  // count for a contract on "Green beans".
  return names.some((name) => nameKey(delivered).includes(nameKey(name)));
}
