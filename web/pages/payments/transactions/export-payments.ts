/*
 * Writes payments to a CSV file, either from rows the caller holds or after loading the full list
 * for a request. Both ways end in the same save step, so the columns and the file name are alike.
 * A failed load saves no file and shows the failure as a toast.
 */
import { formatDayFirst, today } from '#contract/calendar-day.ts';
import type { Transaction } from '#contract/payments/collection.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { saveCsv } from '#core/files/csv.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { stemOnPaper } from '#features/branch-select.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { PageRequest } from '#ui/table/paged-source.ts';
import { allTransactions, transactions } from '../payment-data.ts';
import { channelLabel, methodLabel, statusLook } from '../payment-labels.ts';

/**
 * The order must match the cells in saveTransactions, since the two are joined by position alone.
 */
const headers = () => [
  WORDS.date(),
  WORDS.reference(),
  lang('Document', 'Hati'),
  lang('Payer', 'Mlipaji'),
  WORDS.phone(),
  WORDS.currency(),
  WORDS.amount(),
  lang('Gateway', 'Njia ya malipo'),
  WORDS.method(),
  WORDS.status(),
];

function saveTransactions(rows: readonly Transaction[]) {
  return saveCsv(`${stemOnPaper('payments')}-${today()}.csv`, [
    headers(),
    ...rows.map((row) => [
      formatDayFirst(row.date),
      row.ref,
      row.documentNumber,
      row.payer,
      formatPhone(row.phone),
      row.currencyCode,
      row.amount,
      channelLabel(row),
      methodLabel(row),
      statusLook(row.status).label,
    ]),
  ]);
}

export async function exportPayments(request?: PageRequest): Promise<void> {
  const loaded = await allTransactions(request);
  if (loaded.ok) await saveTransactions(loaded.data);
  else toast(failureText(loaded), 'error');
}

/** All that the list finds, of which a long one has only a page in hand. */
export function saveListed(rows: readonly Transaction[]) {
  // When `current` has `show`, the rows in hand may be one page, so the request it last answered
  // is loaded in full: 50 rows on screen of 400 found must not give a file of 50.
  const { current } = transactions;
  return 'show' in current ? exportPayments(current.answered) : saveTransactions(rows);
}
