import { isDeepStrictEqual } from 'node:util';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, LineInput } from '#contract/accounting/document.ts';
import type { ContractItem, ContractPayment } from '#contract/accounting/instalment-sale.ts';
import { roundMoney, toMinorUnits } from '#contract/money.ts';
import { credit, debit, postEntry, reverseEntries } from '#server/ledger/posting.ts';
import { ACCOUNT } from '#server/ledger/standard-chart.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { Refusal } from '#server/platform/refuse.ts';
import { cashAccountFor } from '../documents/document-postings.ts';
import { documents } from '../documents/document-store.ts';
import { followDocumentsOf } from '../documents/keep-books.ts';
import { newPayment } from '../documents/new-payment.ts';
import { createDocument, storeDocument, updateDocument } from '../documents/save-document.ts';
import { contracts, decline, receipts, type StoredContract } from './instalment-records.ts';

const SOURCE_MODULE = 'contract_sales';

const isInBooks = ({ accountingSync }: ContractPayment) =>
  accountingSync?.status === 'posted' || accountingSync?.status === 'reversal_required';

export const isOutOfStep = (receipt: ContractPayment) => isInBooks(receipt) !== (receipt.status === 'posted');

const lateFeeSource = ({ paymentId }: ContractPayment) => ({ type: 'instalment_late_fee', id: paymentId });

function itemLine({ description, identifier, details, quantity, unitCashPrice, productId }: ContractItem): LineInput {
  const text = [description, identifier, details].filter(Boolean).join('\n');
  return { description: text, quantity, unitPrice: unitCashPrice, taxRate: 0, productId };
}

function chargeLines(description: string, amount: number, accountCode: string): LineInput[] {
  return amount > 0 ? [{ description, quantity: 1, unitPrice: amount, taxRate: 0, accountCode }] : [];
}

export function raiseInvoice(context: TenantContext, contract: StoredContract): AccountingDocument {
  const { customerId, customerName, customerPhone, customerEmail, customerAddress, branchId } = contract;
  return createDocument(context, {
    customerId,
    customerName,
    customerPhone,
    customerEmail,
    customerAddress,
    branchId,
    status: 'sent',
    issueDate: contract.agreementDate,
    dueDate: contract.lastDueDate,
    subject: contract.title,
    orderNumber: contract.contractNumber,
    salesPersonName: contract.salesPersonName,
    termsAndConditions: contract.specialTerms,
    sourceModule: SOURCE_MODULE,
    sourceRecordId: contract.contractId,
    lines: [
      ...contract.items.map(itemLine),
      ...chargeLines('Price difference for paying over time', contract.totalCharge, ACCOUNT.sales),
      ...chargeLines('Contract fee', contract.processingFee, ACCOUNT.otherIncome),
    ],
  });
}

export function voidInvoice(context: TenantContext, contract: StoredContract): void {
  updateDocument(context, documents.get(context, contract.accountingInvoiceId), { status: 'voided' });
}

/** The seller keeps what was paid; a credit note takes off the rest, and may put the goods back on the shelf. */
export function creditBalance(context: TenantContext, contract: StoredContract, restock: boolean): void {
  const invoice = documents.get(context, contract.accountingInvoiceId);
  const goods = restock ? contract.items.map((item) => ({ ...itemLine(item), unitPrice: 0 })) : [];
  const balance = chargeLines(`Goods returned on ${contract.contractNumber}`, invoice.outstandingAmount, ACCOUNT.sales);
  if (goods.length + balance.length === 0) return;
  createDocument(context, {
    documentType: 'credit_note',
    linkedDocumentId: invoice.invoiceId,
    customerId: invoice.customerId,
    customerName: invoice.customerName,
    branchId: invoice.branchId,
    notes: contract.closingReason,
    sourceModule: SOURCE_MODULE,
    sourceRecordId: contract.contractId,
    lines: [...balance, ...goods],
  });
}

/** The price's share pays the invoice. A late fee is on no invoice, and is income on the day it is received. */
function postReceipt(context: TenantContext, invoice: AccountingDocument, receipt: ContractPayment): void {
  const { paymentId, receiptNumber, method, paidAt, branchId } = receipt;
  const accountingSync = { status: 'posted', invoiceNumber: invoice.referenceNumber } as const;
  receipts.update(context, paymentId, { accountingSync });

  const paidAmount = roundMoney(receipt.amount - receipt.penaltyAmount);
  if (paidAmount > 0) {
    const input = { paidAmount, paymentMethod: method, paymentDate: paidAt, paymentReference: receiptNumber };
    const payments = [...invoice.payments, { ...newPayment(invoice, input), paymentId }];
    storeDocument(context, invoice, { ...invoice, payments }, 'paid');
  }
  const fee = toMinorUnits(receipt.penaltyAmount);
  postEntry(context, {
    date: paidAt,
    narration: `Late fee ${receiptNumber} · ${receipt.customerName}`,
    source: lateFeeSource(receipt),
    branchId,
    lines: [debit(cashAccountFor(method), fee), credit(ACCOUNT.otherIncome, fee)],
  });
}

function unpostReceipt(context: TenantContext, invoice: AccountingDocument, receipt: ContractPayment): void {
  receipts.update(context, receipt.paymentId, { accountingSync: { status: 'reversed' } });
  const payments = invoice.payments.filter(({ paymentId }) => paymentId !== receipt.paymentId);
  storeDocument(context, invoice, { ...invoice, payments }, 'payment reversed');
  reverseEntries(context, lateFeeSource(receipt));
}

/** Brings the books into line with the receipts. One that the books refuse, as in a locked period, keeps the reason. */
export function syncReceipts(context: TenantContext, { contractId, accountingInvoiceId }: StoredContract): void {
  for (const receipt of receipts.list(context, { contractId }).filter(isOutOfStep)) {
    const isReversed = receipt.status === 'reversed';
    const sync = isReversed ? unpostReceipt : postReceipt;
    try {
      context.db.transaction(() => sync(context, documents.get(context, accountingInvoiceId), receipt));
    } catch (failure) {
      if (!(failure instanceof Refusal)) throw failure;
      const status = isReversed ? 'reversal_required' : 'not_posted';
      receipts.update(context, receipt.paymentId, { accountingSync: { status, error: failure.message } });
    }
  }
}

// The contract leads: its documents cannot be paid, credited, repriced, voided or deleted behind its back.
followDocumentsOf(SOURCE_MODULE, (context, before, after) => {
  const contract = contracts.find(context, before.sourceRecordId);
  if (!contract) return;
  const owned = receipts
    .list(context, { contractId: contract.contractId })
    .filter((receipt) => isInBooks(receipt) && receipt.amount > receipt.penaltyAmount);
  const ids = (payments: { paymentId: string }[]) => new Set(payments.map(({ paymentId }) => paymentId));
  const follows =
    after.totalAmount === before.totalAmount &&
    after.currencyCode === before.currencyCode &&
    (after.creditedAmount <= before.creditedAmount || contract.status === 'returned') &&
    isInForce(after) === (contract.status !== 'cancelled') &&
    (after.documentType !== 'invoice' || isDeepStrictEqual(ids(after.payments), ids(owned)));
  if (!follows) decline('invoice_follows_contract', 409);
});
