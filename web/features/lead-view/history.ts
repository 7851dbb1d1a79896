import { MINUTE_MS } from '#contract/durations.ts';

export interface ShownPerson {
  kind: 'lead' | 'contact';
  /** Absent for a contact known only by an address. */
  id?: string | undefined;
  name?: string | undefined;
  company?: string | undefined;
  email?: string | undefined;
  phone?: string | undefined;
  status?: string | undefined;
  followUp?: string | undefined;
  onChanged?: (() => unknown) | undefined;
  /** Turns a lead into a deal. The drawer closes when it answers true. */
  onOpportunity?: ((person: ShownPerson) => unknown) | undefined;
  onEmail?: ((person: ShownPerson) => unknown) | undefined;
}

export interface HistoryItem {
  kind: string;
  at: string;
  title: string;
  sub?: string | undefined;
  body?: string | undefined;
  /** A message that failed. */
  bad?: boolean;
  /** A message that was really sent, as opposed to a logged activity. */
  delivery?: boolean;
}

const SAME_MESSAGE_MS = 10 * MINUTE_MS;
const NOTE_KINDS = ['note', 'call', 'meeting', 'task'];

/** A logged message and its delivery record show once, as the delivery. */
export function fold(items: HistoryItem[]): HistoryItem[] {
  const deliveries = items.filter(({ delivery }) => delivery);
  const wasDelivered = ({ kind, at }: HistoryItem) =>
    deliveries.some((sent) => sent.kind === kind && Math.abs(Date.parse(sent.at) - Date.parse(at)) < SAME_MESSAGE_MS);
  return items.filter((item) => item.delivery || !['email', 'sms'].includes(item.kind) || !wasDelivered(item));
}

export function passesFilter({ kind }: HistoryItem, filter: string): boolean {
  return filter === 'all' || (filter === 'note' ? NOTE_KINDS.includes(kind) : kind === filter);
}
