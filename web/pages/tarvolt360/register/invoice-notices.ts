/*
 * After a save, reads the record's activity and gathers what the server noted there about the
 * invoice into one warning toast. Types outside the set cost no request, and a failed read shows
 * nothing.
 */
import { recordId, type RecordType } from '#contract/fleet/record-types.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { fleetData } from './records.ts';

export const INVOICED = new Set<RecordType>([
  'trip',
  'clearing_job',
  'clearing_charge',
  'rental_booking',
  'rental_extra',
  'rental_deposit',
  'damage_record',
  'maintenance',
  'fuel_log',
]);

const SAVES = ['created', 'updated', 'status_changed'];
const READING_MS = 12_000;

/** Shows what an invoice still lacks after a save. The server writes it into the record's activity, after that save. */
export async function tellOfInvoice(type: RecordType, record: object): Promise<void> {
  if (!INVOICED.has(type)) return;
  const query = { recordType: type, recordId: recordId(record, type) };
  const read = await fleetData.call('GET /tarvolt360/activity', { query });
  const entries = (read.ok && read.data.activities) || [];
  const save = entries.findIndex(({ eventName = '' }) => SAVES.includes(eventName));
  // Counts only entries ahead of the first save in the list, so it relies on the newest coming
  // first: in invoice_unchanged, updated, invoice_unchanged the save is at 1 and one entry is
  // told. With no save found, -1 becomes 0 and none is.
  const told = entries.slice(0, Math.max(save, 0)).filter(({ eventName }) => eventName === 'invoice_unchanged');
  const message = told
    .map(({ summary }) => summary)
    .filter(Boolean)
    .join(' ');
  if (message) toast(message, 'warning', { duration: READING_MS });
}
