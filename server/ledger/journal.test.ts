/*
 * Tests the journal through its API against a fresh company each time: which edits and deletions
 * are refused and what they leave behind, when an account may go, and how exchanges come out in
 * shillings. `openBooks` supplies the company and a builder for entries.
 */
import { expect, it } from 'vitest';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { Account } from '#contract/ledger/account.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { accountByCode } from './accounts.ts';
import { listEntries } from './journal.ts';

const JOURNAL = '/api/accounting/journal-entries';
const ACCOUNTS = '/api/accounting/accounts';

async function openBooks() {
  const owner = await testCompany();
  const idOf = (code: string) => accountByCode(owner.context, code).accountId;
  // With one amount the entry balances; a second amount sets the credit apart from the debit, and
  // the third argument picks the debited account.
  const entry = (debitAmount: number, creditAmount = debitAmount, debited: string = ACCOUNT.bank) => ({
    postedAt: '2026-03-10',
    narration: 'Capital',
    lines: [
      { accountId: idOf(debited), debitAmount },
      { accountId: idOf(ACCOUNT.capital), creditAmount },
    ],
  });
  return { ...owner, idOf, entry };
}

it('keeps a manual entry as it was when an edit is refused', async () => {
  const { api, context, entry, ...owner } = await openBooks();
  const { journalEntryId } = await api.post<JournalEntry>(JOURNAL, entry(500));
  const path = `${JOURNAL}/${journalEntryId}`;
  await api.put(path, entry(700));

  // 700 against 600 does not balance, while zero on both sides leaves no real line, so the two
  // fail with different errors.
  await expect(api.put(path, entry(700, 600))).rejects.toMatchObject({ error: 'entry_not_balanced' });
  await expect(api.put(path, entry(0))).rejects.toMatchObject({ error: 'lines_required' });
  const branchIds = [addBranch(context, { name: 'Mwanza' }).branchId];
  // The role would allow the deletion, but the member sees only the Mwanza branch, so the answer
  // is 404 and not a refusal of rights.
  const outsider = owner.addMember({ roles: ['accountant'], accessAllBranches: false, branchIds });
  await expect(outsider.api.delete(path)).rejects.toMatchObject({ status: 404 });
  // The lock date lies after the entry's day, 10 March. It is set last because it would also stop
  // the edits above.
  await api.put('/api/accounting/transaction-lock', { date: '2026-04-01' });
  await expect(api.delete(path)).rejects.toMatchObject({ error: 'period_locked' });
  // The entry still has its id, its number and the 700 of the one edit that succeeded.
  expect(listEntries(context)).toMatchObject([{ journalEntryId, journalEntryNumber: 'JE-00001', totalDebit: 700 }]);
});

it("leaves a document's entry to the document", async () => {
  const { api, context, entry } = await openBooks();
  // Sending the invoice posts the only entry in these books, so the first one listed is the
  // invoice's.
  await api.post('/api/accounting/invoices', { status: 'sent', totalAmount: 900 });
  const path = `${JOURNAL}/${listEntries(context)[0]?.journalEntryId}`;
  await expect(api.put(path, entry(1))).rejects.toMatchObject({ error: 'posted_by_document' });
  await expect(api.delete(path)).rejects.toMatchObject({ error: 'posted_by_document' });
});

it('deletes only an account that nothing relies on', async () => {
  const { api, idOf, entry } = await openBooks();
  const add = (accountCode: string) =>
    api.post<Account>(ACCOUNTS, { accountCode, name: 'Till', category: 'asset', description: null });
  const [used, spare] = [await add('1010'), await add('1020')];
  // A draft is enough to make the account count as used.
  await api.post(JOURNAL, { ...entry(5, 5, '1010'), status: 'draft' });

  await expect(api.delete(`${ACCOUNTS}/${used.accountId}`)).rejects.toMatchObject({ error: 'account_in_use' });
  await expect(api.delete(`${ACCOUNTS}/${idOf(ACCOUNT.cash)}`)).rejects.toMatchObject({ error: 'system_account' });
  expect(await api.delete(`${ACCOUNTS}/${spare.accountId}`)).toEqual({ ok: true });
});

// The rows cover an exchange, a transfer with a loss and a transfer in foreign money. Only the
// last uses the `bookRate` of 2500: 100 USD are posted at the 257,000 shillings received, not at
// 250,000.
it.each([
  [100, 'USD', 257_000, 'TZS', [257_000, -257_000]],
  [20_000, 'TZS', 19_500, 'TZS', [19_500, -20_000, 500]],
  [10, 'USD', 10, 'USD', [25_000, -25_000]],
])('posts %d %s changed into %d %s in shillings', async (left, leftIn, arrived, arrivedIn, amounts) => {
  const { api, idOf } = await openBooks();
  const { lines } = await api.post<JournalEntry>('/api/accounting/currency-exchanges', {
    date: '2026-03-10',
    bookRate: 2500,
    from: { accountId: idOf(ACCOUNT.bank), amount: left, currencyCode: leftIn },
    to: { accountId: idOf(ACCOUNT.cash), amount: arrived, currencyCode: arrivedIn },
  });
  // Debits come out positive and credits negative. Where both sides are worth the same, no third
  // line is expected.
  expect(lines.map((line) => line.debitAmount - line.creditAmount)).toEqual(amounts);
});
