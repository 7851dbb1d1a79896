/*
 * Reads journal entries from the database and gives them back in shillings with their lines and
 * account names. Reading goes in two steps: a filter becomes a list of row numbers in the wanted
 * order, then `entriesAt` loads those rows. Counting, listing and searching share
 * `entryConditions`, so a total and its page follow the same filter. `linesAt` starts from line
 * rows instead.
 */
import type { JournalEntry, JournalLine } from '#contract/ledger/journal-entry.ts';
import type { EntryOrder } from '#contract/ledger/ledger-requests.ts';
import { fromMinorUnits, roundMoney, sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { selectPlaces } from '#server/platform/store/database.ts';
import { accounts } from './accounts.ts';
import { entryConditions, type EntryFilter } from './journal-tables.ts';

type EntryRow = Omit<JournalEntry, 'lines' | 'totalDebit' | 'totalCredit'>;

interface LineRow {
  entryId: string;
  accountId: string;
  /**
   * In cents, positive for a debit and negative for a credit.
   */
  amount: number;
  description: string;
}

export const countEntries = (context: TenantContext, filter: EntryFilter): number => {
  const { sql, values } = entryConditions(context, filter);
  const counted = `SELECT count(*) AS count FROM journal_entries AS entry WHERE ${sql}`;
  return context.db.first<{ count: number }>(counted, ...values)?.count ?? 0;
};

interface EntryPage {
  limit?: number;
  offset?: number;
  sortBy?: string | undefined;
  descending?: boolean;
}

const ORDERS = { postedAt: 'day', journalEntryNumber: 'number' } satisfies Record<EntryOrder, string>;
/**
 * The chosen column goes into the SQL as text, so only the keys of `ORDERS` may pass.
 * `Object.hasOwn` keeps out inherited names such as "toString".
 */
const isOrder = (text = ''): text is EntryOrder => Object.hasOwn(ORDERS, text);

function orderOf({ sortBy, descending = false }: EntryPage): string {
  const order = isOrder(sortBy) ? `${ORDERS[sortBy]} ${descending ? 'DESC' : 'ASC'}, ` : '';
  // Entries of one day are ordered by `rowid`, latest first, so that pages neither repeat nor skip
  // entries while the journal is unchanged. An unknown `sortBy` leaves just this order.
  return `${order}day DESC, rowid DESC`;
}

/** Where the entries lie, latest first unless asked otherwise. */
export function placesOfEntries(
  context: TenantContext,
  filter: EntryFilter = {},
  { limit = -1, offset = 0, ...order }: EntryPage = {},
): number[] {
  // The default limit of -1 means no limit in SQLite. The limit and offset are bound after the
  // filter's values, in the order of their question marks.
  const { sql, values } = entryConditions(context, filter);
  // That index also tells the project, so that no entry has to be read for it.
  const index = filter.isUntagged ? 'INDEXED BY journal_entries_in_scope' : '';
  return selectPlaces(
    context.db,
    `SELECT entry.rowid AS place FROM journal_entries AS entry ${index} WHERE ${sql}
     ORDER BY ${orderOf(order)} LIMIT ? OFFSET ?`,
    ...values,
    limit,
    offset,
  );
}

const ENTRY_COLUMNS = `entry.id AS journalEntryId, number AS journalEntryNumber, day AS postedAt, narration, status,
  branch_id AS branchId, project_id AS projectId, source_type AS referenceType, source_id AS referenceId`;

/** Gives each entry its lines, in shillings. */
function withLines(
  context: TenantContext,
  entries: EntryRow[],
  linesOfEntry: (id: string, place: number) => LineRow[],
) {
  // The chart is read once for all entries. A line whose account is not in it gets an empty code
  // and name.
  const chart = new Map(accounts.list(context).map((account) => [account.accountId, account]));

  // The sign decides the side: -50,000 cents become a debit of 0 and a credit of 500.
  const toLine = ({ accountId, amount, description }: LineRow): JournalLine => ({
    accountId,
    accountCode: chart.get(accountId)?.accountCode ?? '',
    accountName: chart.get(accountId)?.name ?? '',
    description,
    debitAmount: fromMinorUnits(Math.max(amount, 0)),
    creditAmount: fromMinorUnits(Math.max(-amount, 0)),
  });

  return entries.map((entry, place): JournalEntry => {
    const lines = linesOfEntry(entry.journalEntryId, place).map(toLine);
    // A whole entry balances, so the sum of its debits serves for both totals.
    const total = roundMoney(sumBy(lines, (line) => line.debitAmount));
    return { ...entry, lines, totalDebit: total, totalCredit: total };
  });
}

/** The entries of these places with their lines, in shillings. */
export function entriesAt(context: TenantContext, places: readonly number[]): JournalEntry[] {
  // `json_each` numbers the places by their position, and ordering by that key keeps the caller's
  // order. A place whose row is gone is left out.
  const entries = context.db.all<EntryRow>(
    `SELECT ${ENTRY_COLUMNS}
     FROM json_each(?) AS shown JOIN journal_entries AS entry ON entry.rowid = shown.value ORDER BY shown.key`,
    JSON.stringify(places),
  );
  if (entries.length === 0) return [];

  // One query fetches the lines of all the entries, in the order in which they were stored.
  const lineRows = context.db.all<LineRow>(
    `SELECT entry_id AS entryId, account_id AS accountId, amount, description
     FROM json_each(?) AS entry JOIN journal_lines AS line ON line.entry_id = entry.value ORDER BY line.rowid`,
    JSON.stringify(entries.map(({ journalEntryId }) => journalEntryId)),
  );
  const linesByEntry = Map.groupBy(lineRows, (line) => line.entryId);
  return withLines(context, entries, (id) => linesByEntry.get(id) ?? []);
}

/** The lines of these places, each in its entry and without the others. */
export function linesAt(context: TenantContext, places: readonly number[]): JournalEntry[] {
  const found = context.db.all<EntryRow & LineRow>(
    `SELECT ${ENTRY_COLUMNS}, account_id AS accountId, amount, description
     FROM json_each(?) AS shown JOIN journal_lines AS line ON line.rowid = shown.value
       JOIN journal_entries AS entry ON entry.id = line.entry_id ORDER BY shown.key`,
    JSON.stringify(places),
  );
  // An entry comes back once for each of its lines that was asked for; the line's own columns are
  // taken off here.
  const entries = found.map(({ accountId: _account, amount: _amount, description: _text, ...entry }) => entry);
  // Lines are matched by position and not by id, because one entry can appear several times, each
  // time with a different line.
  return withLines(context, entries, (_id, place) => found.slice(place, place + 1));
}

export const listEntries = (context: TenantContext, filter?: EntryFilter, page?: EntryPage): JournalEntry[] =>
  entriesAt(context, placesOfEntries(context, filter, page));

/** One page with the number of all that match. A search looks through the entries once for both. */
export function pageOfEntries(context: TenantContext, filter: EntryFilter, page: EntryPage & { limit: number }) {
  if (!filter.search) return { entries: listEntries(context, filter, page), total: countEntries(context, filter) };
  const { sql, values } = entryConditions(context, filter);
  // The text conditions have to look at the entries themselves, so the search runs once over the
  // table and keeps every matching row number. With 130 found, offset 100 and limit 50, the page
  // holds the last 30 and the total is 130.
  const found = context.db.all<{ rowid: number }>(
    `SELECT rowid FROM journal_entries AS entry NOT INDEXED WHERE ${sql} ORDER BY ${orderOf(page)}`,
    ...values,
  );
  const { limit, offset = 0 } = page;
  const rowIds = found.slice(offset, offset + limit).map(({ rowid }) => rowid);
  return { entries: entriesAt(context, rowIds), total: found.length };
}
