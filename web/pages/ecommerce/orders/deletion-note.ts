/*
 * Words the warning shown before orders are deleted. Each order is first sorted into one of three
 * fates, and the text is then built from those: a full sentence for a single order, a summary for
 * several.
 */
import { isSentOut } from '#contract/ecommerce/records.ts';
import { lang } from '#core/language.ts';
import type { OrderRow } from './order-row.ts';

const HOLDS_MONEY = ['partially_paid', 'paid', 'credited'];

/**
 * The order of the checks matters. A voided payment settles the order even if it was shipped, and
 * a shipped or paid order is billed even if it was cancelled later. Only what is left can be
 * undone.
 */
function fateOf({ status, paymentStatus }: OrderRow): 'settled' | 'billed' | 'undone' {
  const state = status.toLowerCase();
  if (paymentStatus === 'voided') return 'settled';
  if (isSentOut(state) || HOLDS_MONEY.includes(paymentStatus)) return 'billed';
  return state === 'cancelled' ? 'settled' : 'undone';
}

const ofOne = {
  settled: () => '',
  undone: () =>
    lang(
      'It is no longer owed, and its goods go back into stock.',
      'Haitadaiwa tena, na bidhaa zake zitarudi kwenye stoki.',
    ),
  billed: () =>
    lang(
      'Its invoice stays in Accounting, and its goods stay out of stock.',
      'Ankara yake itabaki kwenye Uhasibu, na bidhaa zake hazitarudi kwenye stoki.',
    ),
};

/** What deleting orders does to their invoices and goods. */
export function deletionNote(orders: readonly OrderRow[]): string {
  // An empty list has no `first`, falls through to the summary and gives an empty string.
  const [first, ...others] = orders;
  if (first && others.length === 0) return ofOne[fateOf(first)]();
  // Billed orders are named by number, while settled ones add nothing to the text.
  const billed = orders.filter((order) => fateOf(order) === 'billed').map(({ orderNumber }) => orderNumber);
  const isAnyUndone = orders.some((order) => fateOf(order) === 'undone');
  return [
    isAnyUndone &&
      lang(
        'What was neither shipped nor paid is no longer owed, and its goods go back into stock.',
        'Oda ambazo hazijasafirishwa wala kulipwa hazitadaiwa tena, na bidhaa zake zitarudi kwenye stoki.',
      ),
    billed.length > 0 &&
      lang(
        `The invoices of what was shipped or paid (${billed.join(', ')}) stay in Accounting, and those goods stay out of stock.`,
        `Ankara za oda zilizosafirishwa au kulipwa (${billed.join(', ')}) zitabaki kwenye Uhasibu, na bidhaa zake hazitarudi kwenye stoki.`,
      ),
  ]
    .filter(Boolean)
    .join(' ');
}
