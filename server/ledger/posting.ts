import { calendarDay, today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { Account } from '#contract/ledger/account.ts';
import type { EntryStatus } from '#contract/ledger/journal-entry.ts';
import { sumBy } from '#contract/money.ts';
import type { Words } from '#contract/wording.ts';
import { headOffice } from '#server/platform/company/locations.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { newId } from '#server/platform/store/ids.ts';
import { accountByCode, ensureStandardAccounts } from './accounts.ts';
import { entryConditions, type EntryFilter, type Source } from './journal-tables.ts';
import { firstOpenDay, requireOpenDay } from './transaction-lock.ts';

export interface PostingLine {
  accountCode: string;
  /** Whole cents of a shilling (`toMinorUnits`), debit positive. */
  minorUnits: number;
  description?: string | undefined;
}

/** A negative amount lands on the other side. */
export function debit(accountCode: string, minorUnits: number, description?: string): PostingLine {
  return { accountCode, minorUnits, description };
}

export function credit(accountCode: string, minorUnits: number, description?: string): PostingLine {
  return { accountCode, minorUnits: -minorUnits, description };
}

export interface Posting {
  /** A calendar day or a moment; today when absent. */
  date?: string | undefined;
  narration: string;
  lines: readonly PostingLine[];
  source?: Source | undefined;
  branchId?: string | undefined;
  projectId?: string | undefined;
  /** Only posted entries count in the balances. */
  status?: EntryStatus | undefined;
}

/** What moves a system account that nothing else may move, and how to say so, by the account's name. */
const reserved = new Map<string, { sourceType: string; refusal: Words }>();

/** For an account that holds other people's money, and is never paid from or into like the company's own. */
export function reserveAccount(name: string, sourceType: string, refusal: Words): void {
  reserved.set(name, { sourceType, refusal });
}

function accountFor(context: TenantContext, accountCode: string, source: Source | undefined): Account {
  const account = accountByCode(context, accountCode);
  const owner = account.isSystem ? reserved.get(account.name) : undefined;
  if (owner && owner.sourceType !== source?.type) refuse(409, 'account_reserved', owner.refusal);
  return account;
}

interface EntryHead {
  id: string;
  number: string;
  day: string;
}

function insertEntry(context: TenantContext, posting: Posting, replaced?: EntryHead): string | undefined {
  const lines = posting.lines.filter((line) => line.minorUnits !== 0);
  if (lines.length === 0) return undefined;
  if (!lines.every((line) => Number.isSafeInteger(line.minorUnits))) {
    refuse(400, 'invalid_amount', [
      'An amount is too large, or is not in whole cents.',
      'Kiasi ni kikubwa mno, au kina senti zisizo kamili.',
    ]);
  }
  if (sumBy(lines, (line) => line.minorUnits) !== 0)
    refuse(400, 'entry_not_balanced', ['Debits must equal credits.', 'Debiti lazima zilingane na krediti.']);

  const day = posting.date ? calendarDay(posting.date) : today();
  if (!day) refuse(400, 'invalid_date', ['The date is not valid.', 'Tarehe si sahihi.']);
  requireOpenDay(context, day);
  const accountIds = lines.map((line) => accountFor(context, line.accountCode, posting.source).accountId);

  const id = replaced?.id ?? newId('journal');
  context.db.run(
    'INSERT INTO journal_entries VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)',
    id,
    context.tenantId,
    replaced?.number ?? nextNumber(context, 'JE-', 5),
    day,
    posting.narration,
    posting.status ?? 'posted',
    posting.branchId || context.homeBranchId || headOffice(context).branchId,
    posting.projectId || null,
    posting.source?.type ?? null,
    posting.source?.id ?? null,
    context.userId ?? null,
    new Date().toISOString(),
  );
  for (const [index, { minorUnits, description = '' }] of lines.entries()) {
    context.db.run(
      'INSERT INTO journal_lines VALUES (?, ?, ?, ?)',
      id,
      accountIds[index] ?? '',
      minorUnits,
      description,
    );
  }
  return id;
}

/** Posts a balanced entry and answers its id. Lines of 0 are dropped; with none left nothing is posted. */
export function postEntry(context: TenantContext, posting: Posting): string | undefined {
  return insertEntry(context, posting);
}

/**
 * Moves what an account holds from one branch's books to another's. The two owe it to each other, as they do for goods that
 * were sent between them.
 */
export function moveBetweenBranches(
  context: TenantContext,
  posting: Omit<Posting, 'lines' | 'branchId'>,
  { accountCode, minorUnits, from, to }: PostingLine & { from: string; to: string },
): void {
  if (from === to) return;
  ensureStandardAccounts(context, [ACCOUNT.stockInTransit, accountCode]);
  const move = (branchId: string, cents: number) =>
    postEntry(context, {
      ...posting,
      branchId,
      lines: [debit(ACCOUNT.stockInTransit, cents), credit(accountCode, cents)],
    });
  move(from, minorUnits);
  move(to, -minorUnits);
}

/** A source's entries, or one manual entry. */
type Target = Source | { journalEntryId: string };

function entriesOf(context: TenantContext, target: Target, status?: EntryStatus): EntryHead[] {
  const filter: EntryFilter = 'id' in target ? { referenceType: target.type, referenceId: target.id } : target;
  const { sql, values } = entryConditions(context, { ...filter, status });
  return context.db.all<EntryHead>(`SELECT id, number, day FROM journal_entries AS entry WHERE ${sql}`, ...values);
}

/** What each branch's books hold on an account for these records, in cents, debit positive. */
export function heldByBranch(context: TenantContext, sourceIds: readonly string[], accountCode: string) {
  return context.db.all<{ branchId: string; minorUnits: number }>(
    `SELECT branch_id AS branchId, sum(amount) AS minorUnits
     FROM journal_entries AS entry JOIN journal_lines AS line ON line.entry_id = entry.id
     WHERE tenant_id = ? AND source_id IN (SELECT value FROM json_each(?)) AND status = 'posted' AND account_id = ?
     GROUP BY branch_id HAVING sum(amount) <> 0`,
    context.tenantId,
    JSON.stringify(sourceIds),
    accountByCode(context, accountCode).accountId,
  );
}

export const isPosted = (context: TenantContext, source: Source) => entriesOf(context, source, 'posted').length > 0;

/** Whether one of the entries lies in a locked period, where it has to stay. */
export function isLocked(context: TenantContext, source: Source): boolean {
  return entriesOf(context, source).some(({ day }) => firstOpenDay(context, day) !== day);
}

function openEntries(context: TenantContext, target: Target, status?: EntryStatus): EntryHead[] {
  const heads = entriesOf(context, target, status);
  for (const { day } of heads) requireOpenDay(context, day);
  return heads;
}

/** Takes the entries out of the balances. They stay in the journal, marked as voided. */
export function reverseEntries(context: TenantContext, target: Target): void {
  for (const { id } of openEntries(context, target, 'posted')) {
    context.db.run(`UPDATE journal_entries SET status = 'voided' WHERE id = ?`, id);
  }
}

/** Moves an entry to a project, or out of any. No balance changes, so a locked period does not stand in the way. */
export function tagEntry({ db, tenantId }: TenantContext, journalEntryId: string, projectId: string | null): void {
  db.run(
    'UPDATE journal_entries SET project_id = ? WHERE tenant_id = ? AND id = ?',
    projectId,
    tenantId,
    journalEntryId,
  );
}

/** Removes the entries from the journal altogether. */
export function deleteEntries(context: TenantContext, target: Target): void {
  for (const { id } of openEntries(context, target)) context.db.run('DELETE FROM journal_entries WHERE id = ?', id);
}

/** Makes this the target's only entry, under the id and number it had. Serves a first save as well as an edit. */
export function replaceEntry(
  context: TenantContext,
  target: Target,
  posting: Omit<Posting, 'source'>,
): string | undefined {
  const [replaced] = openEntries(context, target);
  deleteEntries(context, target);
  return insertEntry(context, { ...posting, source: 'id' in target ? target : undefined }, replaced);
}
