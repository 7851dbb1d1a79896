/*
 * Lists the costs that a form suggests for a factory or a quarry, some with a ledger account, and
 * finds the entry for a recorded name in either language.
 */
import { ACCOUNT } from '../ledger/account-codes.ts';
import { isSameName } from '../name-key.ts';

/**
 * Names are given by position, so both lists must keep the same order: `REPAIRS` is '6120'.
 */
const [RENT, ELECTRICITY_AND_WATER, REPAIRS, TRANSPORT] = ['6100', '6110', '6120', '6710'];

/** A kind of cost that a form suggests, and the standard account for just that. */
type UsualCost = readonly [english: string, swahili: string, accountCode?: string];

/**
 * An entry without a third item has no account of its own, so `usualCost` can find it and still
 * give no code.
 */
export const FACTORY_COSTS: readonly UsualCost[] = [
  ['Electricity', 'Umeme', ELECTRICITY_AND_WATER],
  ['Water', 'Maji', ELECTRICITY_AND_WATER],
  ['Gas and charcoal', 'Gesi na mkaa'],
  ['Casual labour', 'Vibarua', ACCOUNT.salaries],
  ['Transport', 'Usafiri', TRANSPORT],
  ['Repairs', 'Matengenezo', REPAIRS],
  ['Packaging', 'Vifungashio'],
  ['Rent', 'Kodi ya pango', RENT],
];

export const QUARRY_COSTS: readonly UsualCost[] = [
  ['Explosives', 'Vilipuzi'],
  ['Drilling', 'Uchimbaji'],
  ['Spare parts', 'Vipuri', REPAIRS],
  ['Repairs', 'Matengenezo', REPAIRS],
  ['Electricity', 'Umeme', ELECTRICITY_AND_WATER],
  ['Casual labour', 'Vibarua', ACCOUNT.salaries],
];

/** Whichever language it was recorded in. */
export const usualCost = (recorded: string): UsualCost | undefined =>
  [...FACTORY_COSTS, ...QUARRY_COSTS].find(([english, swahili]) =>
    [english, swahili].some((name) => isSameName(name, recorded)),
  );
