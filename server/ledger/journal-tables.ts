import { addDays, endOfMonth } from '#contract/calendar-day.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineTables, type SqlValue } from '#server/platform/store/database.ts';
import { anyOf, type Condition, spelledIn } from '#server/platform/store/query.ts';

// A line's amount is in cents of a shilling, debit positive, so an entry balances when its lines sum to 0.
defineTables(`
  CREATE TABLE IF NOT EXISTS journal_entries (
    id TEXT PRIMARY KEY, tenant_id TEXT NOT NULL, number TEXT NOT NULL, day TEXT NOT NULL,
    narration TEXT NOT NULL, status TEXT NOT NULL, branch_id TEXT NOT NULL, project_id TEXT,
    source_type TEXT, source_id TEXT, created_by TEXT, created_at TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS journal_entries_by_day ON journal_entries (tenant_id, day);
  CREATE INDEX IF NOT EXISTS journal_entries_in_scope
    ON journal_entries (tenant_id, day, status, branch_id, project_id, id);
  CREATE INDEX IF NOT EXISTS journal_entries_by_status ON journal_entries (tenant_id, status, day);
  CREATE INDEX IF NOT EXISTS journal_entries_by_source ON journal_entries (tenant_id, source_id);
  CREATE INDEX IF NOT EXISTS journal_entries_by_source_type ON journal_entries (tenant_id, source_type, day);
  CREATE TABLE IF NOT EXISTS journal_lines (
    entry_id TEXT NOT NULL REFERENCES journal_entries ON DELETE CASCADE,
    account_id TEXT NOT NULL, amount INTEGER NOT NULL, description TEXT NOT NULL
  );
  DROP INDEX IF EXISTS journal_lines_by_entry;
  CREATE INDEX IF NOT EXISTS journal_lines_of_entry ON journal_lines (entry_id, account_id, amount)`);

/** The record on whose behalf something is posted, such as `{ type: 'invoice', id }`. */
export interface Source {
  type: string;
  id: string;
}

/** A part of the books. Days are inclusive; whatever is absent sets no limit. */
export interface LedgerScope {
  from?: string | undefined;
  to?: string | undefined;
  /** See `branchesInView`. */
  branchIds?: readonly string[] | undefined;
  projectId?: string | undefined;
}

/** The scope month by month, or as it is when it has no first or no last day. */
export function monthsIn(scope: LedgerScope): LedgerScope[] {
  const { from, to } = scope;
  if (!from || !to || endOfMonth(from) >= to) return [scope];
  const end = endOfMonth(from);
  return [{ ...scope, to: end }, ...monthsIn({ ...scope, from: addDays(end, 1) })];
}

export interface EntryFilter extends LedgerScope {
  journalEntryId?: string | undefined;
  referenceType?: string | undefined;
  referenceId?: string | undefined;
  status?: string | undefined;
  /** With a line on one of these. */
  accountIds?: readonly string[] | undefined;
  /** Only those of no project. */
  isUntagged?: boolean | undefined;
  /** Each word is in the number or the narration, or the entry has lines on these accounts or of this sum. */
  search?: readonly { spellings: string[]; accountIds: readonly string[]; minorUnits: number | null }[] | undefined;
  /** Records whose entries a search must not find. */
  hiddenSources?: readonly string[] | undefined;
}

/** The lines are looked through once, and not again for each entry. */
const ON_LINES = `entry.id IN (SELECT entry_id FROM journal_lines
  WHERE account_id IN (SELECT value FROM json_each(?)) OR abs(amount) = ?)`;

/** Few entries are looked at one by one; for many, all lines are looked through once. */
const onAccounts = (areFew: boolean) =>
  `entry.id IN (SELECT entry_id FROM journal_lines
    WHERE ${areFew ? 'entry_id = entry.id AND ' : ''}account_id IN (SELECT value FROM json_each(?)))`;

const ENTRY_TEXT = `lower(entry.number || ' ' || entry.narration)`;

/** The conditions on `journal_entries AS entry`. */
export function entryConditions({ tenantId }: TenantContext, filter: EntryFilter): { sql: string; values: SqlValue[] } {
  const optional = Object.entries({
    'entry.day >= ?': filter.from,
    'entry.day <= ?': filter.to,
    'entry.branch_id IN (SELECT value FROM json_each(?))': filter.branchIds && JSON.stringify(filter.branchIds),
    'entry.project_id = ?': filter.projectId,
    'entry.id = ?': filter.journalEntryId,
    // With the `+`, the few entries of one record are found by that, and not among all of its type or status.
    [`${filter.referenceId ? '+' : ''}entry.source_type = ?`]: filter.referenceType,
    'entry.source_id = ?': filter.referenceId,
    [`${filter.referenceId ? '+' : ''}entry.status = ?`]: filter.status,
    [onAccounts(Boolean(filter.projectId ?? filter.from))]: filter.accountIds && JSON.stringify(filter.accountIds),
    "ifnull(entry.source_id, '') NOT IN (SELECT value FROM json_each(?))":
      filter.search && filter.hiddenSources && JSON.stringify(filter.hiddenSources),
  }).filter((condition): condition is [string, string] => condition[1] !== undefined);
  const found = (filter.search ?? []).map(({ spellings, accountIds, minorUnits }) => {
    const onLines: Condition = [ON_LINES, JSON.stringify(accountIds), minorUnits];
    const looksAtLines = accountIds.length > 0 || minorUnits !== null;
    return anyOf([...spelledIn(ENTRY_TEXT, spellings), ...(looksAtLines ? [onLines] : [])]);
  });
  return {
    sql: [
      'entry.tenant_id = ?',
      ...(filter.isUntagged ? ['entry.project_id IS NULL'] : []),
      ...[...optional, ...found].map(([sql]) => sql),
    ].join(' AND '),
    values: [tenantId, ...[...optional, ...found].flatMap(([, ...values]) => values)],
  };
}
