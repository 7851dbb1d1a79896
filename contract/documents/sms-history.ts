/*
 * Works out what became of each text message, then filters and counts messages by that one answer.
 * `deliveryState` weighs the provider's word against the billed status, and both `filterMessages`
 * and `summariseMessages` go through it, so a filtered list agrees with the totals, except that
 * the pending total takes in `sent` too.
 */
import { sumBy } from '../money.ts';

export type DeliveryState = 'delivered' | 'failed' | 'sent' | 'pending' | 'simulated';

export interface DeliveryEvent {
  occurredAt: string;
  status: string;
  providerState?: string;
  source?: string;
  detail?: string;
}

export interface SmsMessage {
  messageId: string;
  recipientPhoneNumber: string;
  /** What was billed: a delivered message is still `sent` here. */
  status: string;
  dryRun?: boolean;
  providerState?: string;
  providerStatus?: { groupName?: string };
  provider?: { displayName?: string; capabilities?: { supportsDeliveryReports?: boolean } };
  createdAt: string;
  deliveredAt?: string;
  senderId?: string;
  segmentCount?: number;
  body: string;
  messageGroup?: string;
  timeline?: DeliveryEvent[];
}

export interface SmsFilters {
  /** ISO date-times, or empty. */
  from: string;
  to: string;
  state: DeliveryState | '';
  query: string;
}

export interface SmsRecipient {
  recipientPhoneNumber: string;
  totalMessages: number;
  lastMessageAt: string | null;
}

export function providerWord(message: SmsMessage): string {
  return (message.providerState || message.providerStatus?.groupName || '').toUpperCase();
}

/** What the network reported, as opposed to what was billed. */
export function deliveryState(message: SmsMessage): DeliveryState {
  // Tested first, so a dry run stays simulated whatever word the provider gave.
  if (message.dryRun || message.status === 'simulated') return 'simulated';
  const word = providerWord(message);
  // The network's word outranks the bill: `sent` with `EXPIRED` is failed, and `failed` with
  // `DELIVERED` is delivered.
  if (['DELIVERED', 'DELIVERY'].includes(word)) return 'delivered';
  if (['REJECTED', 'UNDELIVERABLE', 'EXPIRED'].includes(word) || message.status === 'failed') return 'failed';
  return message.status === 'sent' ? 'sent' : 'pending';
}

export function filterMessages(
  messages: SmsMessage[],
  { state, query }: { state?: string; query?: string },
): SmsMessage[] {
  const wanted = query?.trim().toLowerCase() ?? '';
  // The line break between the fields keeps a word from matching across the end of one and the
  // start of the next. An empty query matches every message.
  return messages.filter(
    (message) =>
      (!state || deliveryState(message) === state) &&
      [message.body, message.senderId, message.messageGroup].join('\n').toLowerCase().includes(wanted),
  );
}

/**
 * Delivered, failed, pending and simulated add up to the total; `noDeliveryReports` overlaps them.
 */
export function summariseMessages(messages: SmsMessage[]) {
  const count = (...states: DeliveryState[]) =>
    messages.filter((message) => states.includes(deliveryState(message))).length;
  // Sorted as text, which is the order of time only while the dates share one ISO format.
  const times = messages.map((message) => message.createdAt).toSorted();
  return {
    totalMessages: messages.length,
    totalSegments: sumBy(messages, (message) => message.segmentCount),
    delivered: count('delivered'),
    failed: count('failed'),
    // Sent with no report yet is still waiting.
    pending: count('pending', 'sent'),
    simulated: count('simulated'),
    noDeliveryReports: messages.filter(({ provider }) => provider?.capabilities?.supportsDeliveryReports === false)
      .length,
    firstMessageAt: times[0] ?? null,
    lastMessageAt: times.at(-1) ?? null,
  };
}

export type SmsSummary = ReturnType<typeof summariseMessages>;

export interface SmsHistory {
  messages: SmsMessage[];
  summary: SmsSummary;
}
