/*
 * Brings deliveries and SMS, which come from two endpoints, into one shape and one order. The log
 * reader fetches both at once and puts up with the loss of one; the sums reader prefers totals
 * made by the server and hands its reply to the log reader when there are none.
 */
import type { Delivery } from '#contract/messaging/notification-requests.ts';
import type { ListedSms } from '#contract/messaging/sms-requests.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { messagingData } from '#features/messaging-data.ts';

export interface LogRow extends Delivery {
  segmentCount?: number | undefined;
  /** Of a sum: how many messages it stands for. */
  count?: number;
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
  // An empty status counts as sent, and a provider may be a plain string or an object with a
  // display name.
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

/**
 * A row without a channel counts as SMS. Lower case lets callers compare with fixed words.
 */
export const channelOf = (row: Delivery) => (row.channel || 'sms').toLowerCase();

/**
 * Compares times as text, which needs them written in one sortable format. If the first is later,
 * this gives 0 - 1 = -1 and it goes ahead; a missing time is the empty string and sorts last.
 */
function newestFirst({ createdAt: first = '' }: LogRow, { createdAt: second = '' }: LogRow): number {
  return Number(first < second) - Number(first > second);
}

/** Every message of every channel, newest first, where the server does not join them. The deliveries may be in hand. */
export async function readLog(inHand: Result<{ deliveries?: Delivery[] }>) {
  const [deliveries, messages] = await Promise.all([
    inHand.ok
      ? mapResult(inHand, ({ deliveries: listed = [] }) => listed)
      : messagingData.rows('GET /notifications', 'deliveries?'),
    messagingData.rows('GET /bulk-sms/messages', 'messages?'),
  ]);
  // Fails only if both reads failed, and then with the error of the deliveries. With one lost, the
  // other's rows are returned and marked partial.
  if (!deliveries.ok && !messages.ok) return deliveries;
  const rows: LogRow[] = [...(deliveries.ok ? deliveries.data : []), ...(messages.ok ? messages.data.map(smsRow) : [])];
  return succeed({ rows: rows.toSorted(newestFirst), isPartial: !deliveries.ok || !messages.ok });
}

/** Sums for figures, or every message where the server adds nothing up. */
async function readSums(): Promise<Result<{ rows: LogRow[]; isPartial: boolean }>> {
  const summed = await messagingData.call('GET /notifications', { query: { summed: 'day' } });
  // A successful reply without sums still carries deliveries, which are reused; after a failed
  // one, the log reader asks for them again.
  return summed.ok && summed.data.sums ? succeed({ rows: summed.data.sums, isPartial: false }) : readLog(summed);
}

export const messageSums = follow(createResource(readSums), '/notifications', '/bulk-sms/messages');
