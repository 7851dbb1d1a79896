import type { Words } from '#contract/wording.ts';

/** What a borrower can pledge or own. */
export const PROPERTY_WORDS = {
  land: ['Land', 'Ardhi'],
  building: ['Building', 'Jengo'],
  vehicle: ['Vehicle', 'Chombo cha usafiri'],
  equipment: ['Equipment', 'Vifaa'],
  business_stock: ['Business stock', 'Stoki ya biashara'],
  household_goods: ['Household goods', 'Vyombo vya nyumbani'],
  livestock: ['Livestock', 'Mifugo'],
  savings: ['Savings', 'Akiba'],
  other: ['Other', 'Nyingine'],
} as const satisfies Record<string, Words>;
