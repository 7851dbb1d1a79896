import { isSentOut } from '#contract/ecommerce/records.ts';
import { lang } from '#core/language.ts';
import type { OrderRow } from './order-row.ts';

const HOLDS_MONEY = ['partially_paid', 'paid', 'credited'];

function fateOf({ status, paymentStatus }: OrderRow): 'settled' | 'billed' | 'undone' {
  const state = status.toLowerCase();
  if (paymentStatus === 'voided') return 'settled';
  if (isSentOut(state) || HOLDS_MONEY.includes(paymentStatus)) return 'billed';
  return state === 'cancelled' ? 'settled' : 'undone';
}

/** What deleting orders does to their invoices and goods. */
export function deletionNote(orders: readonly OrderRow[]): string {
  const billed = orders.filter((order) => fateOf(order) === 'billed');
  const isAnyUndone = orders.some((order) => fateOf(order) === 'undone');
  const numbers = orders.length > 1 ? ` (${billed.map(({ orderNumber }) => orderNumber).join(', ')})` : '';
  return [
    isAnyUndone &&
      lang(
        'What was neither shipped nor paid is no longer owed, and its goods go back into stock.',
        'Ambacho hakijasafirishwa wala kulipwa hakidaiwi tena, na bidhaa zake zinarudi kwenye stoki.',
      ),
    billed.length > 0 &&
      lang(
        `What was shipped or paid${numbers} keeps its invoice in Accounting, and its goods stay out of stock.`,
        `Kilichosafirishwa au kulipwa${numbers} kinabaki na ankara yake kwenye Uhasibu, na bidhaa zake hazirudi kwenye stoki.`,
      ),
  ]
    .filter(Boolean)
    .join(' ');
}
