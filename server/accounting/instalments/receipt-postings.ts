import { isDeepStrictEqual } from 'node:util';
import * as v from 'valibot';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentPayment } from '#contract/accounting/document.ts';
import { isFromCredit } from '#contract/accounting/held-money.ts';
import { isFromHeld } from '#contract/accounting/holding-accounts.ts';
import { type ContractPayment, method } from '#contract/accounting/instalment-sale.ts';
import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { roundMoney, toMinorUnits } from '#contract/money.ts';
import { credit, debit, postEntry, reverseEntries } from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { cashAccountFor } from '../documents/document-postings.ts';
import { documents } from '../documents/document-store.ts';
import { newPayment } from '../documents/new-payment.ts';
import { paymentFromHeld } from '../documents/payments.ts';
import { storeDocument } from '../documents/save-document.ts';

type Receipt = Pick<
  ContractPayment,
  | 'paymentId'
  | 'receiptNumber'
  | 'customerName'
  | 'method'
  | 'paidAt'
  | 'amount'
  | 'penaltyAmount'
  | 'status'
  | 'accountingSync'
> & {
  branchId?: string;
  /** The credit or advance that holds the money already. */
  advanceId?: string | undefined;
};

type NoteOutcome = (paymentId: string, outcome: NonNullable<Receipt['accountingSync']>) => unknown;

const isInBooks = ({ accountingSync }: Receipt) =>
  accountingSync?.status === 'posted' || accountingSync?.status === 'reversal_required';

export const isOutOfStep = (receipt: Receipt) => isInBooks(receipt) !== (receipt.status === 'posted');

const lateFeeSource = ({ paymentId }: Receipt) => ({ type: 'instalment_late_fee', id: paymentId });

/** The price's share pays the invoice. A late fee is on no invoice, and is income on the day it is received. */
function postReceipt(context: TenantContext, invoice: AccountingDocument, receipt: Receipt, note: NoteOutcome): void {
  const { paymentId, receiptNumber, method, paidAt, branchId = invoice.branchId } = receipt;
  note(paymentId, { status: 'posted', invoiceNumber: invoice.referenceNumber });

  const paidAmount = roundMoney(receipt.amount - receipt.penaltyAmount);
  if (paidAmount > 0) {
    const input = { paidAmount, paymentMethod: method, paymentDate: paidAt, paymentReference: receiptNumber };
    const payment = receipt.advanceId
      ? paymentFromHeld(context, invoice, receipt.advanceId, input)
      : newPayment(invoice, input);
    const payments = [...invoice.payments, { ...payment, paymentId }];
    storeDocument(context, invoice, { ...invoice, payments }, 'paid');
  }
  const fee = toMinorUnits(receipt.penaltyAmount);
  postEntry(context, {
    date: paidAt,
    narration: inBoth([
      `Late fee ${receiptNumber} · ${receipt.customerName}`,
      `Ada ya kuchelewa ${receiptNumber} · ${receipt.customerName}`,
    ]),
    source: lateFeeSource(receipt),
    branchId,
    lines: [debit(cashAccountFor(method), fee), credit(ACCOUNT.otherIncome, fee)],
  });
}

function unpostReceipt(context: TenantContext, invoice: AccountingDocument, receipt: Receipt, note: NoteOutcome): void {
  note(receipt.paymentId, { status: 'reversed' });
  const payments = invoice.payments.filter(({ paymentId }) => paymentId !== receipt.paymentId);
  storeDocument(context, invoice, { ...invoice, payments }, 'payment reversed');
  reverseEntries(context, lateFeeSource(receipt));
}

/** Books receipts again whose late fees have changed. One that the books refuse, as in a locked period, keeps its fee. */
export function bookFeesAgain(
  context: TenantContext,
  invoiceId: string,
  receipts: readonly Receipt[],
  fees: ReadonlyMap<string, number>,
  store: (paymentId: string, change: Partial<Pick<Receipt, 'accountingSync' | 'penaltyAmount'>>) => unknown,
): void {
  const note: NoteOutcome = (paymentId, accountingSync) => store(paymentId, { accountingSync });
  for (const receipt of receipts) {
    const penaltyAmount = fees.get(receipt.paymentId);
    if (penaltyAmount === undefined) continue;
    const isBooked = receipt.accountingSync?.status === 'posted';
    attempt(context, () => {
      if (isBooked) unpostReceipt(context, documents.get(context, invoiceId), receipt, note);
      store(receipt.paymentId, { penaltyAmount });
      if (isBooked) postReceipt(context, documents.get(context, invoiceId), { ...receipt, penaltyAmount }, note);
    });
  }
}

/** Brings the books into line with the receipts. One that the books refuse, as in a locked period, keeps the reason. */
export function postReceipts(
  context: TenantContext,
  invoiceId: string,
  receipts: readonly Receipt[],
  note: NoteOutcome,
): void {
  for (const receipt of receipts.filter(isOutOfStep)) {
    const isReversed = receipt.status === 'reversed';
    const sync = isReversed ? unpostReceipt : postReceipt;
    const refusal = attempt(context, () => sync(context, documents.get(context, invoiceId), receipt, note));
    if (refusal)
      note(receipt.paymentId, { status: isReversed ? 'reversal_required' : 'not_posted', error: refusal.message });
  }
}

/** An advance came in for the buyer's next purchase, in some way. What a credit holds was received for another one. */
function methodOf(context: TenantContext, payment: DocumentPayment): ContractPayment['method'] {
  if (isFromCredit(payment)) return 'held';
  const cameBy = documents.find(context, payment.advanceId)?.paymentMethod;
  return v.is(method, cameBy) ? cameBy : 'cash';
}

/** Money held for the buyer can be used on a contract's invoice, like on any other. It is then a receipt of the contract. */
export function usesOfHeld(context: TenantContext, before: AccountingDocument, after: AccountingDocument) {
  const known = new Set(before.payments.map(({ paymentId }) => paymentId));
  return after.payments
    .filter((payment) => isFromHeld(payment) && !known.has(payment.paymentId))
    .map((payment) => ({
      paymentId: payment.paymentId,
      amount: payment.amount,
      paidAt: payment.paymentDate,
      reference: payment.paymentReference,
      method: methodOf(context, payment),
      penaltyAmount: 0,
      accountingSync: { status: 'posted', invoiceNumber: after.referenceNumber } as const,
    }));
}

interface Leading {
  totalAmount: number;
  receipts: readonly Receipt[];
  isCredited: boolean;
  isCancelled: boolean;
}

/** Whether a change to a contract's document is one that the contract itself accounts for. */
export function followsContract(before: AccountingDocument, after: AccountingDocument, contract: Leading): boolean {
  const owned = contract.receipts.filter((receipt) => isInBooks(receipt) && receipt.amount > receipt.penaltyAmount);
  const ids = (payments: { paymentId: string }[]) => new Set(payments.map(({ paymentId }) => paymentId));
  return (
    after.totalAmount === contract.totalAmount &&
    after.currencyCode === before.currencyCode &&
    (after.creditedAmount <= before.creditedAmount || contract.isCredited) &&
    isInForce(after) !== contract.isCancelled &&
    (after.documentType !== 'invoice' || isDeepStrictEqual(ids(after.payments), ids(owned)))
  );
}
