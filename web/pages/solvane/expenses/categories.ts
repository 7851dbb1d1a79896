/*
 * Names the kinds of expense in English and Swahili, under the keys that the expense form offers
 * and sends as the category.
 */
import { vocabulary } from '#ui/vocabulary.ts';

export const expenseCategories = vocabulary<string>({
  ukumbi: ['Venue', 'Ukumbi'],
  chakula: ['Food', 'Chakula'],
  vinywaji: ['Drinks', 'Vinywaji'],
  mapambo: ['Decor', 'Mapambo'],
  burudani: ['Music and MC', 'Muziki na MC'],
  picha: ['Photos and video', 'Picha na video'],
  mavazi: ['Attire', 'Mavazi'],
  usafiri: ['Transport', 'Usafiri'],
  kadi: ['Cards', 'Kadi'],
  nyingine: ['Other', 'Nyingine'],
});
