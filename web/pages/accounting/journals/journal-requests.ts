/*
 * Reads and writes journal entries through the accounting API and holds the growing list of them.
 * Replies to the reads pass through readEntry, so callers get one shape whichever field names the
 * server used. The list starts from a week's entries where it can, and its later pages are
 * narrowed by the request's own period and by journalMonth together. A change of journalMonth
 * invalidates what the list currently shows, since the helpers only peek at that signal and would
 * not notice the change themselves.
 */
import { signal } from '@preact/signals';
import { addDays, calendarDay, today } from '#contract/calendar-day.ts';
import type { JournalEntry, JournalLine } from '#contract/ledger/journal-entry.ts';
import type { JournalInput } from '#contract/ledger/ledger-input.ts';
import { ENTRY_ORDERS, type ServedEntry, type ServedJournalLine } from '#contract/ledger/ledger-requests.ts';
import { ALL_TIME, periodAround, periodBounds, type Period } from '#contract/ledger/report-period.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import type { QueryOf } from '#contract/requests.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createGrowingList, type GrowingList, MOST_IN_HAND } from '#ui/table/growing-list.ts';
import { pageQuery } from '#ui/table/page-query.ts';
import type { PageRequest } from '#ui/table/paged-source.ts';
import { accountingData, booksResource } from '../accounting-api.ts';

/**
 * Shared by PUT and DELETE; the :journalEntryId part is filled from what paramsOf returns, so the
 * two names must stay equal.
 */
const ONE_ENTRY = '/accounting/journal-entries/:journalEntryId';

const paramsOf = ({ journalEntryId }: JournalEntry) => ({ journalEntryId });

/**
 * Settles the two spellings of an amount. `??` keeps a debitAmount of 0 and turns to `debit` only
 * when the first is null or missing, whereas accountName uses `||`, so an empty name also gives
 * way to the account's id.
 */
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

/**
 * Each `||` chain takes the first value that isn't empty. An entry with no journalEntryNumber but
 * a referenceNumber of `JV-7` is numbered `JV-7`, and one with neither shows its id. postedAt may
 * end up as '', so code that reads it as a day must check it first. A total that is missing or 0
 * is added up from the lines instead.
 */
function readEntry(entry: ServedEntry): JournalEntry {
  const { id = '', narration = '', branchId = '', projectId = null, referenceType = null, referenceId = null } = entry;
  // Read before the totals, which fall back on these amounts and not on the raw ones.
  const lines = (entry.lines ?? []).map(readLine);
  return {
    narration,
    branchId,
    projectId,
    referenceType,
    referenceId,
    summedCount: entry.summedCount,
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
  // Without a period the spread adds nothing, so the query carries no dates.
  const result = await accountingData.rows('GET /accounting/journal-entries', 'entries?', {
    query: { ...(period && periodBounds(period)), limit },
  });
  return mapResult(result, (entries) => entries.map(readEntry));
}

/** As the server pages them. */
export async function fetchEntryPage(
  query: Partial<QueryOf<'GET /accounting/journal-entries'>>,
  headers?: Record<string, string>,
) {
  // The facts beside the entries, such as a total, are handed on untouched; only the entries are
  // converted and renamed to rows.
  const result = await accountingData.call('GET /accounting/journal-entries', { query, headers });
  return mapResult(result, ({ entries = [], ...facts }) => ({ rows: entries.map(readEntry), ...facts }));
}

/**
 * A function and not a constant, so that a session left open past midnight moves on with the day.
 * On 2026-03-10 it gives 2026-03-03.
 */
const firstDayOfLatest = () => addDays(today(), -7);

/** A week's entries, which fill the first page of a busy journal long before the rest has come. */
export const latestEntries = booksResource(() =>
  fetchJournalEntries({ start: firstDayOfLatest(), end: ALL_TIME.end }, MOST_IN_HAND),
);

/** The month to which the list is narrowed, such as `2026-03`, beside the page's timeframe. */
export const journalMonth = signal('');

/**
 * Gives the days common to the request's period and the chosen month. For month `2026-03` and a
 * period of 2026-03-10 to 2026-04-09 that is 2026-03-10 to 2026-03-31. Days written year first
 * compare correctly as text.
 */
function chosenDays(period: Period | undefined): Period | undefined {
  const month = journalMonth.peek() && periodAround('month', `${journalMonth.peek()}-01`);
  // With just one of the two set, that one is used whole; with neither, the result is undefined
  // and no days are asked for.
  if (!month || !period) return month || period;
  return {
    start: period.start > month.start ? period.start : month.start,
    end: period.end < month.end ? period.end : month.end,
  };
}

/**
 * Shared by the list's pages and the export, so both are narrowed and ordered alike. The status
 * filter is added by hand beside what pageQuery returns.
 */
const askedFor = (request: PageRequest) => ({
  ...pageQuery({ ...request, period: chosenDays(request.period) }, ENTRY_ORDERS),
  status: request.filters.status,
});

/** All that a page is one of, for an export. */
export async function entriesLike(request: PageRequest): Promise<Result<JournalEntry[]>> {
  // Set after the spread, so they override the page's own limit and offset and the other filters
  // remain.
  const query = { ...askedFor(request), limit: undefined, offset: undefined };
  return mapResult(await fetchEntryPage(query), ({ rows }) => rows);
}

/**
 * Chooses the cheapest reply that can open the list. A failed first read is returned as it is,
 * without trying the larger one.
 */
async function readNewest() {
  // Once the list has data, the week's entries are passed over and the newest are fetched afresh,
  // so that a renewal isn't answered from what latestEntries read earlier.
  const isRenewal = journalEntries.current.data !== undefined;
  const latest = isRenewal ? undefined : await latestEntries.load();
  if (latest?.ok === false) return latest;
  // A server that ignores the period has sent everything already.
  const isWhole = latest?.data.some(({ postedAt }) => postedAt && calendarDay(postedAt) < firstDayOfLatest());
  // An entry older than the first day asked for proves that the period was ignored, so the number
  // received is also the total.
  if (latest && isWhole) return succeed({ rows: latest.data, total: latest.data.length });
  // A full reply means the cap was reached within the week, so these are already the newest that
  // fit, and the total is left out because more may exist. A shorter week, say 12 entries, can't
  // fill the list, so the newest are asked for without a period. A renewal takes this second way
  // too, as latest is then undefined.
  return latest?.data.length === MOST_IN_HAND
    ? succeed({ rows: latest.data })
    : fetchEntryPage({ limit: MOST_IN_HAND });
}

export const journalEntries: GrowingList<JournalEntry> = follow(
  createGrowingList({
    newest: readNewest,
    // The month is peeked at both when the query is built and after the reply has come.
    page: async (request) => {
      const page = await fetchEntryPage(askedFor(request));
      // What lies in other months was not asked for.
      return journalMonth.peek() ? mapResult(page, (data) => ({ ...data, outside: undefined })) : page;
    },
    // Wrapped so that no argument handed over by the list can be taken for a period or a limit.
    all: () => fetchJournalEntries(),
  }),
  '/accounting',
);

// A signal calls its subscriber once straight away, so this also runs while the module loads and
// must stay below journalEntries. The check for `show` leaves alone a current source that doesn't
// have it.
journalMonth.subscribe(() => {
  const { current } = journalEntries;
  if ('show' in current) current.invalidate();
});

/** As it now stands. A server that doesn't search sends the latest entries, or all of them. */
export async function readJournalEntry(journalEntryId: string, search: string): Promise<Result<JournalEntry[]>> {
  // The search reply counts only if it holds the wanted id; otherwise the whole journal is
  // fetched. A failed search is returned without a second try. The caller gets a list, which may
  // still lack the entry if it no longer exists.
  const holdsIt = (entries: JournalEntry[]) => entries.some((entry) => entry.journalEntryId === journalEntryId);
  const found = mapResult(await fetchEntryPage({ search }), ({ rows }) => rows);
  return found.ok && !holdsIt(found.data) ? fetchJournalEntries() : found;
}

/**
 * Whether an entry is already stored decides between replacing it and creating one; the id comes
 * from the stored entry, never from the typed body.
 */
export function saveJournalEntry(stored: JournalEntry | undefined, body: JournalInput): Promise<Result> {
  return stored
    ? accountingData.call(`PUT ${ONE_ENTRY}`, { params: paramsOf(stored), body })
    : accountingData.call('POST /accounting/journal-entries', { body });
}

export function removeJournalEntry(entry: JournalEntry): Promise<Result> {
  return accountingData.call(`DELETE ${ONE_ENTRY}`, { params: paramsOf(entry), bare: true });
}
