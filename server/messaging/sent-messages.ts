import type { Channel } from '#contract/documents/sending.ts';
import type { OutboxMessage } from '#server/outside/outbox.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { recordDelivery } from './deliveries.ts';
import type { Origin } from './private-messages.ts';

interface SentMessage {
  id: string;
  channel: Channel;
  costTzs?: number | undefined;
}

/** One line for each message, without its words or its recipient: what the usage figures count. */
export const sentMessages = defineCollection<SentMessage, 'id'>({
  name: 'sent-messages',
  module: 'messaging',
  noun: 'sent message',
  idField: 'id',
});

/** Puts a company's message in the outbox and counts it. */
export function dispatchUnlisted(context: TenantContext, message: OutboxMessage, costTzs?: number): void {
  context.outbox.send(message);
  sentMessages.insert(context, { channel: message.channel, costTzs });
}

/** Also lists it among the deliveries. Never for a sign-in code, which is no message of the company's. */
export function dispatchMessage(context: TenantContext, message: OutboxMessage, origin: Origin = {}): void {
  dispatchUnlisted(context, message);
  recordDelivery(context, message, origin);
}
