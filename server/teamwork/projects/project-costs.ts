/*
 * Reads project cost out of the ledger and moves recorded cost from one project to another. Cost
 * is not stored on the project: findCosts picks posted entries that touch an expense account, and
 * actualCost adds up their amounts. retagEntry works the other way, following an entry back to the
 * stock movement or document behind it so that they all carry the same project.
 */
import type { Account } from '#contract/ledger/account.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { swahiliAccountName } from '#contract/ledger/standard-accounts.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { holdsWords, plainLetters, searchWords } from '#contract/search-text.ts';
import type { CostEntry } from '#contract/teamwork/project.ts';
import { tagDocument } from '#server/accounting/documents/document-project.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { accounts } from '#server/ledger/accounts.ts';
import type { LedgerScope } from '#server/ledger/journal-tables.ts';
import { entriesAt, listEntries, placesOfEntries } from '#server/ledger/journal.ts';
import { tagEntry } from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { movements } from '#server/stock/stock-records.ts';

interface CostScope extends LedgerScope {
  isUntagged?: boolean;
  search?: string | undefined;
}

/** The posted entries that touch a cost account, each with what it adds to cost; the latest ones, up to a `limit`. */
export function findCosts(context: TenantContext, { search, ...scope }: CostScope, limit?: number) {
  // The expense accounts serve both as the filter on entries and as the list in which search words
  // are looked up.
  const costAccounts = accounts.list(context, { category: 'expense' });
  const idsOf = (wanted: Account[]) => wanted.map(({ accountId }) => accountId);
  // Takes the spellings of one search word and finds the accounts whose code, English name or
  // Swahili name holds it, so an entry can be found by its account in either language.
  const named = (word: string[]) =>
    costAccounts.filter(({ accountCode, name }) =>
      holdsWords(plainLetters(`${accountCode} ${name} ${swahiliAccountName(name)}`), [word]),
    );
  const costIds = new Set(idsOf(costAccounts));
  const places = placesOfEntries(context, {
    ...scope,
    status: 'posted',
    accountIds: [...costIds],
    search: searchWords(search).map((word) => ({ spellings: word, accountIds: idsOf(named(word)), minorUnits: null })),
  });
  // Only the places within the limit are loaded as full entries; without a limit the slice keeps
  // them all.
  const entries = entriesAt(context, places.slice(0, limit)).flatMap((entry): CostEntry | [] => {
    const costLines = entry.lines.filter(({ accountId }) => costIds.has(accountId));
    if (!costLines[0]) return [];
    const { journalEntryId, journalEntryNumber, postedAt, narration, projectId } = entry;
    // The first cost line gives the entry its account, even when the amount covers several.
    const { accountCode, accountName } = costLines[0];
    // Other lines of the entry, such as the bank side, are left out. Cost lines with a debit of
    // 500 and a credit of 120 give 380, and a pure credit gives a negative cost.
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
  // The total counts all matches whatever the limit, so a caller can pass 1 and still learn how
  // many there are.
  return { entries, total: places.length };
}

export function actualCost(context: TenantContext, projectId: string): number {
  return roundMoney(sumBy(findCosts(context, { projectId }).entries, (entry) => entry.amount));
}

/** What posted the entry is tagged too, or its next save would undo the move. A document moves with all that it posted. */
export function retagEntry(context: TenantContext, entry: JournalEntry, projectId: string | null): void {
  const movement = movements.find(context, entry.referenceId ?? undefined);
  // An entry may point to a movement that in turn points to a document, or straight to a document.
  // The movement's reference is tried first.
  const document = documents.find(context, movement?.referenceId ?? entry.referenceId ?? undefined);

  tagEntry(context, entry.journalEntryId, projectId);
  if (document) return tagDocument(context, document, projectId ?? undefined);
  // With neither document nor movement behind it, the entry's own tag is all there is to change.
  if (!movement) return;
  movements.update(context, movement.id, { projectId: projectId ?? undefined });
  for (const posted of listEntries(context, { referenceId: movement.id }))
    tagEntry(context, posted.journalEntryId, projectId);
}
