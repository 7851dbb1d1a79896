import { addDays, calendarDay, today } from '#contract/calendar-day.ts';
import type { JournalEntry, JournalLine } from '#contract/ledger/journal-entry.ts';
import type { JournalInput } from '#contract/ledger/ledger-input.ts';
import type { ServedEntry, ServedJournalLine } from '#contract/ledger/ledger-requests.ts';
import { ALL_TIME, periodBounds, type Period } from '#contract/ledger/report-period.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import type { PageQuery } from '#contract/requests.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { accountingData, booksResource } from '../accounting-api.ts';

const ONE_ENTRY = '/accounting/journal-entries/:journalEntryId';

const paramsOf = ({ journalEntryId }: JournalEntry) => ({ journalEntryId });

function readLine(line: ServedJournalLine): JournalLine {
  const { accountId = '', accountCode = '', description = '' } = line;
  return {
    accountId,
    accountCode,
    description,
    accountName: line.accountName || accountId,
    debitAmount: toAmount(line.debitAmount ?? line.debit),
    creditAmount: toAmount(line.creditAmount ?? line.credit),
  };
}

function readEntry(entry: ServedEntry): JournalEntry {
  const { id = '', narration = '', branchId = '', projectId = null, referenceType = null, referenceId = null } = entry;
  const lines = (entry.lines ?? []).map(readLine);
  return {
    narration,
    branchId,
    projectId,
    referenceType,
    referenceId,
    journalEntryId: entry.journalEntryId || id,
    journalEntryNumber: entry.journalEntryNumber || entry.referenceNumber || id,
    postedAt: entry.postedAt || entry.date || entry.createdAt || '',
    status: entry.status || 'posted',
    totalDebit: toAmount(entry.totalDebit) || sumBy(lines, (line) => line.debitAmount),
    totalCredit: toAmount(entry.totalCredit) || sumBy(lines, (line) => line.creditAmount),
    lines,
  };
}

/** Latest first. Whoever gives a period sifts the reply too, for a server that ignores it. */
export async function fetchJournalEntries(period?: Period, limit?: number): Promise<Result<JournalEntry[]>> {
  const result = await accountingData.rows('GET /accounting/journal-entries', 'entries?', {
    query: { ...(period && periodBounds(period)), limit },
  });
  return mapResult(result, (entries) => entries.map(readEntry));
}

/** For the search, as the server pages them. */
export async function fetchEntryPage(page: PageQuery) {
  const result = await accountingData.call('GET /accounting/journal-entries', { query: page });
  return mapResult(result, ({ entries = [], total, offset }) => ({ rows: entries.map(readEntry), total, offset }));
}

const firstDayOfLatest = () => addDays(today(), -7);

/** A week's entries, which fill the first page of a busy journal long before the rest has come. */
export const latestEntries = booksResource(() => fetchJournalEntries({ start: firstDayOfLatest(), end: ALL_TIME.end }));

export const journalEntries: Resource<JournalEntry[]> = booksResource(async () => {
  const isRenewal = journalEntries.state.peek().status === 'loaded';
  const latest = isRenewal ? undefined : await latestEntries.load();
  if (latest?.ok === false) return latest;
  // A server that ignores the period has sent everything already.
  const isWhole = latest?.data.some(({ postedAt }) => postedAt && calendarDay(postedAt) < firstDayOfLatest());
  return latest && isWhole ? latest : fetchJournalEntries();
});

export function saveJournalEntry(stored: JournalEntry | undefined, body: JournalInput): Promise<Result> {
  return stored
    ? accountingData.call(`PUT ${ONE_ENTRY}`, { params: paramsOf(stored), body })
    : accountingData.call('POST /accounting/journal-entries', { body });
}

export function removeJournalEntry(entry: JournalEntry): Promise<Result> {
  return accountingData.call(`DELETE ${ONE_ENTRY}`, { params: paramsOf(entry), bare: true });
}
