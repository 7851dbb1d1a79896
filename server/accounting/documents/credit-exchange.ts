import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { heldMoney, restatedFor } from '#contract/accounting/held-money.ts';
import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { BASE_CURRENCY, inShillings, roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import { listEntries } from '#server/ledger/journal.ts';
import { credit, debit, deleteEntries, replaceEntry } from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';

const sourceOf = ({ invoiceId }: AccountingDocument) => ({ type: 'credit_exchange', id: invoiceId });

/**
 * A credit is booked at its own rate, and takes off a debt that stands at another: USD 100 invoiced at 2,500 and credited
 * at 2,600 is an exchange gain of TSh 10,000, as it is when the money comes in. What a credit holds beyond the debt stays
 * at the credit's rate, at which it is used or refunded.
 */
export function postCreditExchange(
  context: TenantContext,
  document: AccountingDocument,
  credits: readonly AccountingDocument[],
): void {
  if (document.currencyCode === BASE_CURRENCY) return;
  const gained = isInForce(document)
    ? sumBy(heldMoney([document, ...credits]), ({ holder, held }) => {
        const used = holder.totalAmount - held;
        const debt = inShillings(roundMoney(restatedFor(document, used, holder)), document);
        return toMinorUnits(inShillings(used, holder)) - toMinorUnits(debt);
      })
    : 0;
  const source = sourceOf(document);
  const [posted] = listEntries(context, { referenceType: source.type, referenceId: source.id, status: 'posted' });
  const isSale = document.documentType === 'invoice';
  const account = isSale ? ACCOUNT.receivables : ACCOUNT.payables;
  const booked = sumBy(posted?.lines.filter(({ accountCode }) => accountCode === account) ?? [], (line) =>
    toMinorUnits(line.debitAmount - line.creditAmount),
  );
  const wanted = isSale ? gained : -gained;
  if (booked === wanted) return;
  if (wanted === 0) return deleteEntries(context, source);
  replaceEntry(context, source, {
    date: credits
      .map(({ issueDate }) => issueDate)
      .toSorted()
      .at(-1),
    narration: inBoth([
      `Exchange rate of the credits on ${document.referenceNumber}`,
      `Kiwango cha ubadilishaji cha krediti za ${document.referenceNumber}`,
    ]),
    branchId: document.branchId,
    projectId: document.projectId,
    lines: [debit(account, wanted), credit(wanted > 0 ? ACCOUNT.exchangeGain : ACCOUNT.exchangeLoss, wanted)],
  });
}
