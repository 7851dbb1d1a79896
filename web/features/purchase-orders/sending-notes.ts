/*
 * Builds the sentences shown before an order is sent.
 */
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';

/** What to know before an order goes to its supplier. */
export function sendingNotes({ status, lastSentAt }: PurchaseOrder): string {
  // Both notes can apply at once, as for a draft already marked as sent.
  const notes = [
    status === 'draft' && lang('Nobody has approved this order yet.', 'Oda hii bado haijaidhinishwa na mtu yeyote.'),
    lastSentAt &&
      lang(
        `It was marked as sent on ${formatDateTime(lastSentAt)}.`,
        `Iliwekwa kuwa imetumwa ${formatDateTime(lastSentAt)}.`,
      ),
  ];
  // Conditions that do not hold leave falsy entries; with none left, the result is an empty
  // string.
  return notes.filter(Boolean).join(' ');
}
