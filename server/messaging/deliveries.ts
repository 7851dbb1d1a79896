import type { Delivery } from '#contract/messaging/notification-requests.ts';
import type { OutboxMessage } from '#server/outside/outbox.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const OUTBOX_NAME = 'Local outbox';

export interface About {
  /** The record or records that a message is about: whoever may not see one of them does not read of it here. */
  aboutId?: string | string[] | undefined;
}

export const deliveries = defineCollection<Delivery & About & { deliveryId: string }, 'deliveryId'>({
  name: 'notification-deliveries',
  module: 'messaging',
  noun: 'delivery',
  idField: 'deliveryId',
});

/** Keeps who got a message but never its words, which may hold a code or a personal link. */
export function recordDelivery(
  context: TenantContext,
  { channel, to, subject }: OutboxMessage,
  templateKey?: string,
  aboutId?: About['aboutId'],
): void {
  const recipient = channel === 'email' ? { recipientEmail: to, renderedSubject: subject } : { recipientPhone: to };
  deliveries.insert(context, { channel, ...recipient, templateKey, aboutId, provider: OUTBOX_NAME, status: 'sent' });
}
