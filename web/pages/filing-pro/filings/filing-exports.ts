/*
 * Saves filing data as files on the user's device: a CSV of the filings it is given, and a JSON
 * report of the compliance summary. Both confirm with a toast once saveFile has finished.
 */
import { writeCsv } from '#contract/files/csv.ts';
import type { Filing } from '#contract/filing-pro/filing.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { errorWording } from '../words.ts';
import { filingName, filingStatuses, summary } from './filing-data.ts';

/**
 * The columns must stay in the same order as the values in each row of exportHistory, since
 * nothing else ties them together.
 */
const HISTORY_HEADER = 'Filing Type,Period,Filed On,Amount,Filed By,Reference,Status';

export async function exportHistory(filings: readonly Filing[]) {
  const rows = filings.map((filing) => [
    filingName(filing),
    filing.period,
    formatCalendarDate(filing.filedOn),
    typeof filing.amount === 'number' ? formatMoney(filing.amount) : '',
    filing.filedByName,
    filing.reference,
    filingStatuses.label(filing.status),
  ]);
  // The header is put in front by hand, so writeCsv gets the data rows alone. Trimming the end
  // leaves no trailing line break; with no filings the file is just the header.
  const text = `${HISTORY_HEADER}\n${writeCsv(rows, 'quoted')}`.trimEnd();
  await saveFile(new Blob([text], { type: 'text/csv' }), 'filing-history.csv');
  toast(lang('Filing history exported', 'Historia ya mawasilisho imehamishwa'));
}

export async function exportComplianceReport() {
  // Reloads instead of using the summary already held, so the report reflects the server at this
  // moment. If that fails, an error toast is shown and no file is written.
  const report = await summary.reload();
  if (!report.ok) return toast(failureText(report, errorWording()), 'error');
  await saveFile(
    new Blob([JSON.stringify(report.data, null, 2)], { type: 'application/json' }),
    'compliance-report.json',
  );
  toast(lang('Compliance report exported', 'Ripoti ya uzingatiaji imehamishwa'));
}
