/*
 * Keeps a record of messages that went out and decides how much of each one a given member may
 * read. The records are written by recordDelivery; the veil on the collection blanks the
 * recipient, subject and message id of those whose group is closed to the reader.
 */
import type { Delivery } from '#contract/messaging/notification-requests.ts';
import type { OutboxMessage } from '#server/outside/outbox.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { closedTo, type Origin, PRIVATE } from './private-messages.ts';

export const OUTBOX_NAME = 'Local outbox';

export const deliveries = defineCollection<Delivery & Origin & { deliveryId: string }, 'deliveryId'>({
  name: 'notification-deliveries',
  module: 'messaging',
  noun: 'delivery',
  idField: 'deliveryId',
});

// The closed groups are worked out once for the context, then tested against each delivery. A
// closed delivery is blanked and not dropped, so it still counts in a page's total.
deliveries.veil = (context) => {
  const isClosed = closedTo(context);
  return (delivery) =>
    isClosed(delivery)
      ? { ...delivery, recipientEmail: '', recipientPhone: '', renderedSubject: PRIVATE, messageId: undefined }
      : delivery;
};

/** Keeps who got a message but never its words, which may hold a code or a personal link. */
export function recordDelivery(context: TenantContext, { channel, to, subject }: OutboxMessage, origin: Origin): void {
  const recipient = channel === 'email' ? { recipientEmail: to, renderedSubject: subject } : { recipientPhone: to };
  deliveries.insert(context, { channel, ...recipient, ...origin, provider: OUTBOX_NAME, status: 'sent' });
}
