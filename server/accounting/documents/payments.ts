/*
 * Puts payments on invoices, bills and expenses, takes them off into a trash of their own, and
 * spends or refunds money held as an advance or a credit. The ways to pay build DocumentPayment
 * objects and mostly meet in addPayments, which checks them, notes on each holder which document
 * drew on it, and saves through storeDocument. A payment from held money carries the holder's id
 * as advanceId, and drawnBy on the holder points the other way; the two links must stay in step.
 * Other modules register through undoWhenUnpaid, and trashPayments and restorePayments consult
 * that shared map.
 */
import { isInForce, isPayable } from '#contract/accounting/document-status.ts';
import type {
  AccountingDocument,
  DocumentPayment,
  PaymentInput,
  PaymentTrashEntry,
} from '#contract/accounting/document.ts';
import { mayPayFor, refundOfHeld, useOfHeld } from '#contract/accounting/held-money.ts';
import { holderOn, holdingAccount, isRefund } from '#contract/accounting/holding-accounts.ts';
import { ledgerSource } from '#contract/accounting/payment-source.ts';
import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { cashAccountFor, clearedBy } from './document-postings.ts';
import { documents } from './document-store.ts';
import { taxHeldBy } from './keep-books.ts';
import { newPayment } from './new-payment.ts';
import { createDocument, storeDocument, trashDocument, updateDocument } from './save-document.ts';
import { lineWithVatIncluded, vatRateOf } from './vat-included.ts';

/**
 * An entry has no deletedAt of its own; the route that lists the trash fills it from createdAt.
 */
export const paymentTrash = defineCollection<Omit<PaymentTrashEntry, 'deletedAt'>, 'trashId'>({
  name: 'accounting-payment-trash',
  module: 'accounting',
  noun: 'deleted payment',
  idField: 'trashId',
  byBranch: true,
});

/** The advance or credit that a payment names as its reference, when it is paid from the account that holds them. */
export function holderNamed(
  context: TenantContext,
  document: AccountingDocument,
  { paymentMethod, paymentReference }: PaymentInput,
): AccountingDocument | undefined {
  // The payment method decides whether held money is meant at all. An ordinary cash account has no
  // holder type, and the payment then needs no reference to match.
  const type = holderOn(cashAccountFor(paymentMethod));
  if (!type) return undefined;
  // Both sides must agree: a bill with a vendor credit gives true and true and passes, while an
  // invoice with a vendor credit gives false and true and is refused.
  const isPurchase = document.documentType !== 'invoice';
  if (isPurchase !== (type === 'vendor_credit')) {
    refuse(409, 'advance_not_available', [
      "A customer's money pays only invoices, and a supplier's credit only bills and expenses.",
      'Pesa za mteja hulipa ankara tu, na krediti ya msambazaji hulipa bili na matumizi tu.',
    ]);
  }
  // Several holders in force can share a number, so this stays a list until the party has been
  // compared.
  const named = documents
    .list(context, { referenceNumber: paymentReference?.trim() ?? '' })
    .filter((holder) => holder.documentType === type && isInForce(holder));
  // The same customer's holder comes first, else the first with that number. If that one may not
  // pay for the document, the next line tries the others before giving up.
  const holder = named.find((own) => own.customerId === document.customerId) ?? named[0];
  const own = holder && mayPayFor(holder, document) ? holder : named.find((other) => mayPayFor(other, document));
  // The number exists but belongs to somebody else, which deserves another message than a number
  // that matches nothing.
  if (holder && !own) {
    refuse(409, 'held_for_another', [
      `${holder.referenceNumber} holds money of ${holder.customerName}, and ${document.referenceNumber} is somebody else's.`,
      `${holder.referenceNumber} ina pesa za ${holder.customerName}, lakini ${document.referenceNumber} ni ya mwingine.`,
    ]);
  }
  return (
    own ??
    refuse(409, 'advance_not_available', [
      'No advance or credit with this number holds any money.',
      'Hakuna malipo ya awali wala krediti yenye namba hii na salio.',
    ])
  );
}

/**
 * The common end of the ways to pay. Its checks come before the first write, so a refusal here
 * leaves both holders and document as they were.
 */
function addPayments(
  context: TenantContext,
  document: AccountingDocument,
  added: DocumentPayment[],
): AccountingDocument {
  if (!isPayable(document.documentType))
    refuse(409, 'not_payable', [
      'Only an invoice, a bill or an expense can be paid.',
      'Ni ankara, bili au matumizi pekee yanayoweza kulipwa.',
    ]);
  if (document.status === 'voided')
    refuse(409, 'document_voided', ['A voided document cannot be paid.', 'Hati iliyobatilishwa haiwezi kulipwa.']);
  // Compares what the payments clear, not just their amount, so that tax kept back counts too. The
  // sum is rounded first because fractions drift: 0.1 + 0.2 is slightly more than 0.3 and would be
  // refused against a balance of 0.3.
  if (roundMoney(sumBy(added, clearedBy)) > document.outstandingAmount) {
    refuse(409, 'overpayment', [
      `The payment is more than what is left to pay on ${document.referenceNumber}.`,
      `Malipo yanazidi kiasi kilichobaki kwenye ${document.referenceNumber}.`,
    ]);
  }
  // A later change of a holder's exchange rate reaches the documents listed in drawnBy, so each
  // one that draws must be entered. The Set keeps a document that pays twice, or has its payments
  // restored, from being listed twice.
  for (const { advanceId } of added) {
    const holder = documents.find(context, advanceId);
    // A payment that came from no advance or credit, or whose holder can no longer be found, has
    // nothing to note.
    if (!holder) continue;
    const drawnBy = [...new Set([...(holder.drawnBy ?? []), document.invoiceId])];
    documents.update(context, holder.invoiceId, { drawnBy });
  }
  const payments = [...document.payments, ...added];
  // Paying a draft issues it: the status is worked out from the payments from here on.
  const paid = { ...document, status: 'sent' as const, payments, paymentMethod: added.at(-1)?.paymentMethod };
  return storeDocument(context, document, paid, 'paid');
}

/**
 * Ties a payment to its holder: the holder's id, its exchange rate in place of the payment's own,
 * and the part of the tax held there that moves along.
 */
function takenFrom(context: TenantContext, holder: AccountingDocument, payment: DocumentPayment): DocumentPayment {
  // The tax can be no more than the payment itself. With 18,000 of tax held, a payment of 50,000
  // takes 18,000 along and one of 10,000 takes 10,000.
  const taxAmount = roundMoney(Math.min(payment.amount, taxHeldBy(context, holder)));
  const { invoiceId: advanceId, exchangeRate } = holder;
  return { ...payment, advanceId, exchangeRate, ...(taxAmount > 0 && { taxAmount }) };
}

/**
 * Pays a document from a cash account or, when the method is a holding account, from the advance
 * or credit that the reference names.
 */
export function payDocument(
  context: TenantContext,
  document: AccountingDocument,
  input: PaymentInput,
): AccountingDocument {
  const holder = holderNamed(context, document, input);
  const payment = newPayment(document, input);
  if (!holder) return addPayments(context, document, [payment]);
  // Nothing converts between the two currencies here, and the payment takes over the holder's
  // rate, which fits only the holder's currency.
  if (holder.currencyCode !== document.currencyCode) {
    refuse(409, 'currency_changed', [
      `The money on ${holder.referenceNumber} is in ${holder.currencyCode}.`,
      `Fedha zilizo kwenye ${holder.referenceNumber} ni ${holder.currencyCode}.`,
    ]);
  }
  return addPayments(context, document, [takenFrom(context, holder, payment)]);
}

/** A payment that takes what a certain advance or credit holds for the same customer. */
export function paymentFromHeld(
  context: TenantContext,
  document: AccountingDocument,
  advanceId: string,
  input: PaymentInput,
): DocumentPayment {
  const holder = documents.get(context, advanceId);
  // The method follows from the kind of holder, so whatever method the input carries is
  // overridden.
  const paymentMethod = ledgerSource(holdingAccount(holder.documentType) ?? '');
  // Called only for its refusals: wrong kind of document, no longer in force, or another party's
  // money. The holder itself is already known by its id.
  holderNamed(context, document, { ...input, paymentMethod, paymentReference: holder.referenceNumber });
  // The payment is returned to the caller and does not pass through addPayments here, so the
  // holder must learn of the document now.
  documents.update(context, advanceId, { drawnBy: [...new Set([...(holder.drawnBy ?? []), document.invoiceId])] });
  return takenFrom(
    context,
    holder,
    newPayment(document, { ...input, paymentMethod, paymentReference: holder.referenceNumber }),
  );
}

/** Enters tax that the customer will keep back, so that the balance is what they pay. Less than 0 takes it out again. */
export function keepTaxBack(
  context: TenantContext,
  invoice: AccountingDocument,
  withholdingTaxAmount: number,
  paymentReference: string,
  paymentDate = invoice.issueDate,
): AccountingDocument {
  const paymentMethod = ledgerSource(ACCOUNT.withholdingTaxCredit);
  const kept = { withholdingTaxAmount, paymentMethod, paymentReference, paymentDate };
  // No money arrives, so the paid amount is 0 and the tax alone reduces the balance. The
  // isKeptBack mark added below makes trashPayments leave this entry in place.
  const tax = newPayment(invoice, { paidAmount: 0, ...kept });
  return addPayments(context, invoice, [{ ...tax, isKeptBack: true }]);
}

/** Gives held money back on the day that it leaves, whatever has been locked since it came. All of it, unless told. */
export function refundHeld(
  context: TenantContext,
  holder: AccountingDocument,
  { source, amount = holder.outstandingAmount, day }: { source: string; amount?: number; day?: string },
): AccountingDocument {
  // The branch is given outright because createDocument would otherwise fall back to the home
  // branch of whoever makes the refund.
  return createDocument(context, { ...refundOfHeld(holder, source, { amount, day }), branchId: holder.branchId });
}

type Undoing = (context: TenantContext, invoice: AccountingDocument) => void;

/**
 * Holds one undo for each source module, and a second registration replaces the first. Undefined
 * is allowed as a key only so that documents without a source module can be looked up and find
 * nothing.
 */
const undoings = new Map<string | undefined, Undoing>();

/** Lets the module that raised an invoice take it back where nothing is paid on it after all. */
export function undoWhenUnpaid(sourceModule: string, undo: Undoing): void {
  undoings.set(sourceModule, undo);
}

/**
 * Moves the payments of a document into one trash entry, from which restorePayments can put them
 * back together. Tax kept back stays on the document, and alone does not count as a payment to
 * delete.
 */
export function trashPayments(context: TenantContext, document: AccountingDocument): AccountingDocument {
  const payments = document.payments.filter(({ isKeptBack }) => !isKeptBack);
  if (payments.length === 0)
    refuse(409, 'no_payments', ['This document has no payments to delete.', 'Hati hii haina malipo ya kufuta.']);
  // A refund is itself the payment, so the whole document goes to the trash and no payment entry
  // is made.
  if (isRefund(document)) {
    trashDocument(context, document);
    return document;
  }
  const amount = roundMoney(sumBy(payments, (payment) => payment.amount));
  // The currency is kept for the check on restoring, and the branch because this collection is
  // divided by branch.
  paymentTrash.insert(context, {
    ...only(document, 'invoiceId', 'documentType', 'referenceNumber', 'customerName', 'currencyCode', 'branchId'),
    amount,
    payments,
  });
  const unpaid = storeDocument(
    context,
    document,
    { ...document, payments: document.payments.filter(({ isKeptBack }) => isKeptBack) },
    'payments deleted',
  );
  undoings.get(document.sourceModule)?.(context, unpaid);
  // Read again, since the undo may have changed the document after it was stored.
  return documents.get(context, document.invoiceId);
}

/**
 * Puts a trash entry's payments back through addPayments, so they are refused if the document has
 * meanwhile been paid by other means and too little is left to pay.
 */
export function restorePayments(
  context: TenantContext,
  entry: Omit<PaymentTrashEntry, 'deletedAt'>,
): AccountingDocument {
  const document = documents.find(context, entry.invoiceId);
  if (!document)
    refuse(409, 'document_missing', [
      `Restore ${entry.referenceNumber} before its payments.`,
      `Rejesha ${entry.referenceNumber} kabla ya malipo yake.`,
    ]);
  // The amounts were entered in the old currency and would mean something else in the new one.
  if (document.currencyCode !== entry.currencyCode) {
    refuse(409, 'currency_changed', [
      `${entry.referenceNumber} is no longer in ${entry.currencyCode}.`,
      `Sarafu ya ${entry.referenceNumber} si ${entry.currencyCode} tena.`,
    ]);
  }
  paymentTrash.remove(context, entry.trashId);
  // A voided document of a module with a registered undo is taken to have been voided by it. It
  // goes back to sent first, since addPayments refuses voided documents; others stay voided and
  // are refused there.
  const isUndone = document.status === 'voided' && undoings.has(document.sourceModule);
  const payable = isUndone ? updateDocument(context, document, { status: 'sent' }) : document;
  return addPayments(context, payable, entry.payments);
}

/** Settles a shilling invoice from several advances in turn, as far as they reach. */
export function payFromAdvances(
  context: TenantContext,
  invoice: AccountingDocument,
  advances: readonly AccountingDocument[],
): AccountingDocument {
  const payments: DocumentPayment[] = [];
  let owed = invoice.outstandingAmount;
  for (const { invoiceId: advanceId, outstandingAmount, referenceNumber, issueDate } of advances.filter(isInForce)) {
    // Each advance gives the smaller of what is owed and what it holds. An invoice of 100,000
    // takes 60,000 from an advance of 60,000, then 40,000 from one of 70,000, and passes over the
    // rest.
    const paidAmount = Math.min(owed, outstandingAmount);
    if (paidAmount <= 0) continue;
    owed = roundMoney(owed - paidAmount);
    // An invoice may be dated before the money came.
    const paymentDate = issueDate > invoice.issueDate ? issueDate : invoice.issueDate;
    const drawn = { paidAmount, paymentMethod: ledgerSource(ACCOUNT.customerDeposits), paymentDate };
    payments.push({ ...newPayment(invoice, { ...drawn, paymentReference: referenceNumber }), advanceId });
  }
  return addPayments(context, invoice, payments);
}

/** Raises an invoice for money held as an advance and settles it from that advance. */
export function convertAdvance(
  context: TenantContext,
  advance: AccountingDocument,
  amount = advance.outstandingAmount,
): AccountingDocument {
  // The default amount is the whole balance, so an advance that is used up arrives here with 0 and
  // is refused as well.
  if (
    advance.documentType !== 'customer_advance' ||
    !isInForce(advance) ||
    amount <= 0 ||
    amount > advance.outstandingAmount
  ) {
    refuse(409, 'advance_not_available', [
      'This advance does not hold that amount.',
      'Malipo haya ya awali hayana kiasi hicho.',
    ]);
  }
  const { customerId, customerName, currencyCode, exchangeRate, branchId } = advance;
  // The amount already includes VAT, so the tax is worked out of it, not added on top; otherwise
  // the invoice would exceed the money taken from the advance.
  const invoice = createDocument(context, {
    customerId,
    customerName,
    currencyCode,
    exchangeRate,
    branchId,
    status: 'sent',
    linkedDocumentId: advance.invoiceId,
    lines: [
      lineWithVatIncluded(
        {
          description:
            advance.subject ||
            inBoth([`Advance ${advance.referenceNumber}`, `Malipo ya awali ${advance.referenceNumber}`]),
          quantity: 1,
          unitPrice: amount,
        },
        advance.isVatFree ? 0 : vatRateOf(context, advance.lines[0]?.productId),
      ),
    ],
  });
  return payDocument(context, invoice, useOfHeld(advance, { amount }));
}
