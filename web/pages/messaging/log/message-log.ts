import type { Delivery } from '#contract/messaging/notification-requests.ts';
import type { ListedSms } from '#contract/messaging/sms-requests.ts';
import { follow } from '#core/requests/changes.ts';
import { succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { messagingData } from '#features/messaging-data.ts';

export interface LogRow extends Delivery {
  segmentCount?: number | undefined;
}

function smsRow({
  createdAt,
  sentAt,
  recipientPhoneNumber,
  provider,
  status,
  messageId,
  segmentCount,
}: ListedSms): LogRow {
  return {
    createdAt: createdAt ?? sentAt ?? '',
    channel: 'sms',
    recipientPhone: recipientPhoneNumber,
    provider: (typeof provider === 'string' ? provider : provider?.displayName) || 'NextSMS',
    status: status || 'sent',
    messageId,
    segmentCount,
  };
}

export const channelOf = (row: Delivery) => (row.channel || 'sms').toLowerCase();

function newestFirst({ createdAt: first = '' }: LogRow, { createdAt: second = '' }: LogRow): number {
  return Number(first < second) - Number(first > second);
}

async function readLog() {
  const [deliveries, messages] = await Promise.all([
    messagingData.rows('GET /notifications', 'deliveries?'),
    messagingData.rows('GET /bulk-sms/messages', 'messages?'),
  ]);
  if (!deliveries.ok && !messages.ok) return deliveries;
  const rows: LogRow[] = [...(deliveries.ok ? deliveries.data : []), ...(messages.ok ? messages.data.map(smsRow) : [])];
  return succeed({
    rows: rows.toSorted(newestFirst).map((row, index) => ({ ...row, key: String(index) })),
    isPartial: !deliveries.ok || !messages.ok,
    loadedAt: Date.now(),
  });
}

/** Every message sent, of every channel, newest first. */
export const messageLog = follow(createResource(readLog), '/notifications', '/bulk-sms/messages');
