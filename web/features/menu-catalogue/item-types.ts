/*
 * English and Swahili labels by item type; combos have none here.
 */
import { vocabulary } from '#ui/vocabulary.ts';

export const itemTypes = vocabulary({
  food: ['Food', 'Chakula'],
  drink: ['Drink', 'Kinywaji'],
  resale: ['Shop item', 'Bidhaa ya duka'],
});
