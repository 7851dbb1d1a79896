import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { type HeldMoney, heldMoney, restatedFor } from '#contract/accounting/held-money.ts';
import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { BASE_CURRENCY, inShillings, roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import { listEntries } from '#server/ledger/journal.ts';
import { credit, debit, deleteEntries, postEntry, tagEntry } from '#server/ledger/posting.ts';
import { firstOpenDay, isOpenDay } from '#server/ledger/transaction-lock.ts';
import type { TenantContext } from '#server/platform/context.ts';

/** What a credit gains on the debt that it takes off, in cents. */
function gainOn(document: AccountingDocument, { holder, held }: HeldMoney<AccountingDocument>): number {
  const used = holder.totalAmount - held;
  const debt = inShillings(roundMoney(restatedFor(document, used, holder)), document);
  return toMinorUnits(inShillings(used, holder)) - toMinorUnits(debt);
}

/**
 * A credit is booked at its own rate, and takes off a debt that stands at another: USD 100 invoiced at 2,500 and credited
 * at 2,600 is an exchange gain of TSh 10,000, as it is when the money comes in. What a credit holds beyond the debt stays
 * at the credit's rate, at which it is used or refunded. Each credit's gain counts on its own day, and what would change a
 * locked period on the first open one.
 */
export function postCreditExchange(
  context: TenantContext,
  document: AccountingDocument,
  credits: readonly AccountingDocument[],
): void {
  if (document.currencyCode === BASE_CURRENCY) return;
  const source = { type: 'credit_exchange', id: document.invoiceId };
  const isSale = document.documentType === 'invoice';
  const account = isSale ? ACCOUNT.receivables : ACCOUNT.payables;
  const bookedBy = ({ lines }: JournalEntry) =>
    sumBy(lines, (line) => (line.accountCode === account ? toMinorUnits(line.debitAmount - line.creditAmount) : 0));

  const wanted = new Map<string, number>();
  const add = (day: string, amount: number) => {
    const open = firstOpenDay(context, day);
    wanted.set(open, (wanted.get(open) ?? 0) + amount);
  };
  for (const money of isInForce(document) ? heldMoney([document, ...credits]) : [])
    add(money.holder.issueDate, gainOn(document, money) * (isSale ? 1 : -1));
  const posted = listEntries(context, { referenceType: source.type, referenceId: source.id, status: 'posted' });
  const isOpen = ({ postedAt }: JournalEntry) => isOpenDay(context, postedAt);
  for (const entry of posted) {
    if (!isOpen(entry)) add(entry.postedAt, -bookedBy(entry));
    if ((entry.projectId || undefined) !== (document.projectId || undefined))
      tagEntry(context, entry.journalEntryId, document.projectId || null);
  }

  for (const entry of posted.filter(isOpen)) {
    if (wanted.get(entry.postedAt) === bookedBy(entry)) wanted.delete(entry.postedAt);
    else deleteEntries(context, { journalEntryId: entry.journalEntryId });
  }
  for (const [date, amount] of wanted) {
    postEntry(context, {
      source,
      date,
      narration: inBoth([
        `Exchange rate of the credits on ${document.referenceNumber}`,
        `Kiwango cha ubadilishaji cha krediti za ${document.referenceNumber}`,
      ]),
      branchId: document.branchId,
      projectId: document.projectId,
      lines: [debit(account, amount), credit(amount > 0 ? ACCOUNT.exchangeGain : ACCOUNT.exchangeLoss, amount)],
    });
  }
}
