import { today } from '#contract/calendar-day.ts';
import type { Transaction } from '#contract/payments/collection.ts';
import { saveCsv } from '#core/files/csv.ts';
import { failureText } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { transactions } from '../payment-data.ts';
import { channelLabel, methodLabel } from '../payment-labels.ts';

const HEADERS = [
  'Date',
  'Reference',
  'Document',
  'Payer',
  'Phone',
  'Currency',
  'Amount',
  'Gateway',
  'Method',
  'Status',
];

export function saveTransactions(rows: readonly Transaction[]) {
  return saveCsv(`payments-${today()}.csv`, [
    HEADERS,
    ...rows.map((row) => [
      row.date,
      row.ref,
      row.documentNumber,
      row.payer,
      row.phone,
      row.currencyCode,
      row.amount,
      channelLabel(row),
      methodLabel(row),
      row.status,
    ]),
  ]);
}

export async function exportPayments(): Promise<void> {
  const loaded = await transactions.load();
  if (loaded.ok) await saveTransactions(loaded.data);
  else toast(failureText(loaded), 'error');
}
