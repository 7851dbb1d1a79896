import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { CostEntry } from '#contract/teamwork/project.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { accounts } from '#server/ledger/accounts.ts';
import type { LedgerScope } from '#server/ledger/journal-tables.ts';
import { listEntries } from '#server/ledger/journal.ts';
import { tagEntry } from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { movements } from '#server/stock/stock-records.ts';

/** The posted entries that touch a cost account, each with what it adds to cost. */
export function costEntries(context: TenantContext, scope: LedgerScope): CostEntry[] {
  const costAccounts = new Set(accounts.list(context, { category: 'expense' }).map(({ accountId }) => accountId));
  return listEntries(context, { ...scope, status: 'posted' }).flatMap((entry) => {
    const costLines = entry.lines.filter(({ accountId }) => costAccounts.has(accountId));
    if (!costLines[0]) return [];
    const { journalEntryId, journalEntryNumber, postedAt, narration, projectId } = entry;
    const { accountCode, accountName } = costLines[0];
    const amount = roundMoney(sumBy(costLines, (line) => line.debitAmount - line.creditAmount));
    const lineCount = entry.lines.length;
    return {
      journalEntryId,
      journalEntryNumber,
      postedAt,
      narration,
      projectId,
      accountCode,
      accountName,
      amount,
      lineCount,
    };
  });
}

export function actualCost(context: TenantContext, projectId: string): number {
  return roundMoney(sumBy(costEntries(context, { projectId }), (entry) => entry.amount));
}

/** What posted the entry is tagged too, or its next save would undo the move. A document moves with all that it posted. */
export function retagEntry(context: TenantContext, entry: JournalEntry, projectId: string | null): void {
  const tag = { projectId: projectId ?? undefined };
  const movement = movements.find(context, entry.referenceId ?? undefined);
  const document = documents.find(context, movement?.referenceId ?? entry.referenceId ?? undefined);
  const moved = document ? movements.list(context, { referenceId: document.invoiceId }) : [movement ?? []].flat();

  tagEntry(context, entry.journalEntryId, projectId);
  if (document) documents.update(context, document.invoiceId, tag);
  for (const { id } of moved) movements.update(context, id, tag);
  for (const referenceId of [...(document ? [document.invoiceId] : []), ...moved.map(({ id }) => id)]) {
    for (const posted of listEntries(context, { referenceId })) tagEntry(context, posted.journalEntryId, projectId);
  }
}
