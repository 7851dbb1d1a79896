import type { JournalEntry, JournalLine } from '#contract/ledger/journal-entry.ts';
import type { JournalInput } from '#contract/ledger/ledger-input.ts';
import { periodBounds, type Period } from '#contract/ledger/report-period.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import { mapResult, type Result } from '#core/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { accountingApi } from '../accounting-api.ts';

const ENTRIES = '/accounting/journal-entries';

const entryPath = ({ journalEntryId }: JournalEntry) => `${ENTRIES}/${encodeURIComponent(journalEntryId)}`;

/** Older entries go by other names, lack totals, and give their amounts as text. */
type Received = JournalEntry & { id?: string; referenceNumber?: string; date?: string; createdAt?: string };

function readLine(line: JournalLine): JournalLine {
  return {
    ...line,
    accountName: line.accountName || line.accountId,
    debitAmount: toAmount(line.debitAmount),
    creditAmount: toAmount(line.creditAmount),
  };
}

function readEntry(entry: Received): JournalEntry {
  const lines = (entry.lines ?? []).map(readLine);
  return {
    ...entry,
    journalEntryId: entry.journalEntryId ?? entry.id,
    journalEntryNumber: entry.journalEntryNumber || entry.referenceNumber || entry.id || '',
    postedAt: entry.postedAt || entry.date || entry.createdAt || '',
    status: entry.status || 'posted',
    totalDebit: toAmount(entry.totalDebit) || sumBy(lines, (line) => line.debitAmount),
    totalCredit: toAmount(entry.totalCredit) || sumBy(lines, (line) => line.creditAmount),
    lines,
  };
}

/** Latest first. Whoever gives a period sifts the reply too, for a server that ignores it. */
export async function fetchJournalEntries(period?: Period): Promise<Result<JournalEntry[]>> {
  const result = await accountingApi.get<{ entries?: Received[] }>(ENTRIES, { query: period && periodBounds(period) });
  return mapResult(result, ({ entries = [] }) => entries.map(readEntry));
}

export function saveJournalEntry(stored: JournalEntry | undefined, input: JournalInput): Promise<Result> {
  const body = { ...input, tenantId: tenantId() };
  return stored ? accountingApi.put(entryPath(stored), body) : accountingApi.post(ENTRIES, body);
}

export function removeJournalEntry(entry: JournalEntry): Promise<Result> {
  return accountingApi.delete(entryPath(entry));
}
