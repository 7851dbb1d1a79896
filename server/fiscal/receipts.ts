/*
 * Stores fiscal receipts and keeps the matching fields on their invoices in step. An invoice is
 * first reduced to what its credit notes left, restated in shillings and frozen as the payload of
 * a pending receipt. Once the receipt is filed, the invoice, the audit trail and the receipt are
 * updated together. Receipts without an invoice take the same path, with the invoice step doing
 * nothing.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { vxTaxIdValue } from '#contract/documents/tax-id.ts';
import type { FiscalReceipt, ReceiptPayload } from '#contract/fiscal/receipt.ts';
import { roundMoney } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { soldPart } from './sold-part.ts';

export interface StoredReceipt extends FiscalReceipt {
  receiptRecordId: string;
  /**
   * Comes from the VFD- counter for a receipt issued by hand, and from the invoice's reference
   * number or id otherwise.
   */
  receiptNumber: string;
  branchId: string;
  submissionStatus: 'pending' | 'submitted' | 'failed';
  /**
   * Built once when the receipt is inserted, so later changes to the invoice or customer do not
   * reach it by themselves.
   */
  requestPayload: ReceiptPayload;
  attempts: number;
  /** Absent on a receipt that was issued by hand. */
  invoiceId?: string;
  profileId?: string | undefined;
  /** A PDF that a person attached; it stands in for the portal's. */
  pdfFileName?: string;
}

/**
 * The indexed fields are those that receipts are looked up by: the invoice when preparing, the
 * status for failed ones and the number in the list route.
 */
export const receipts = defineCollection<StoredReceipt, 'receiptRecordId'>({
  name: 'fiscal-receipts',
  module: 'tra_vfd',
  noun: 'receipt',
  idField: 'receiptRecordId',
  indexes: ['invoiceId', 'submissionStatus', 'receiptNumber'],
  byBranch: true,
});

/**
 * What was sold, without what credit notes took back. The authority takes shillings only, so a foreign invoice is restated
 * at its own rate.
 */
export function payloadOf(context: TenantContext, invoice: AccountingDocument): ReceiptPayload {
  // With an exchangeRate of 2,500, a unit price of 100 becomes 250,000. Tax rates and quantities
  // are not money and pass unchanged.
  const restated = (amount: number) => roundMoney(amount * invoice.exchangeRate);
  const { lines, totalAmount, taxAmount } = soldPart(context, invoice);
  // The invoice's own TIN wins, and a blank or missing one falls back to the customer's record,
  // which may not be found. The totals are restated from the sold totals and not added up from the
  // rounded line prices.
  return {
    customerName: invoice.customerName,
    customerTin: vxTaxIdValue('TIN', invoice.customerTin || customers.find(context, invoice.customerId)?.tin),
    lines: lines.map(({ itemName, quantity, unitPrice, taxRate }) => ({
      description: itemName,
      quantity,
      unitPrice: restated(unitPrice),
      taxRate,
    })),
    totals: {
      totalTaxInclusive: restated(totalAmount),
      totalTaxExclusive: restated(totalAmount - taxAmount),
    },
  };
}

type FiscalFields = Pick<AccountingDocument, 'fiscalizationStatus' | 'fiscalReceiptNumber' | 'fiscalReceiptRecordId'>;

/** These fields touch neither the books nor the stock. */
export function markInvoice(context: TenantContext, invoiceId: string | undefined, fields: FiscalFields): void {
  // A receipt issued by hand has no invoiceId, and the document may not be found; both cases are
  // passed over silently so that filing can go on.
  if (invoiceId && documents.find(context, invoiceId)) documents.update(context, invoiceId, fields);
}

/** An invoice has one receipt, however often it is prepared. */
export function prepareReceipt(context: TenantContext, invoice: AccountingDocument): StoredReceipt {
  const { invoiceId, referenceNumber, branchId } = invoice;
  // An existing receipt is returned as it stands, whatever its status, and its payload is not
  // rebuilt.
  const known = receipts.findBy(context, { invoiceId });
  if (known) return known;

  const receipt = receipts.insert(context, {
    invoiceId,
    branchId,
    receiptNumber: referenceNumber || invoiceId,
    submissionStatus: 'pending',
    requestPayload: payloadOf(context, invoice),
    attempts: 0,
  });
  // Comes after the insert because the invoice needs the new receipt's id.
  markInvoice(context, invoiceId, { fiscalizationStatus: 'prepared', fiscalReceiptRecordId: receipt.receiptRecordId });
  return receipt;
}

/**
 * Without a verification code the invoice carries the receipt's record id as its number, while the
 * receipt keeps the code undefined.
 */
export function markFiled(context: TenantContext, receipt: StoredReceipt, verificationCode: string | undefined) {
  const { receiptRecordId, receiptNumber, invoiceId } = receipt;
  markInvoice(context, invoiceId, {
    fiscalizationStatus: 'submitted',
    fiscalReceiptNumber: verificationCode ?? receiptRecordId,
  });
  recordAudit(context, {
    entityType: 'fiscal_receipt',
    entityId: receiptRecordId,
    action: 'filed',
    summary: receiptNumber,
  });
  // The time is this server's clock in UTC, not one given by the device. The error of an earlier
  // try is cleared along with the change of status.
  return receipts.update(context, receiptRecordId, {
    submissionStatus: 'submitted',
    submittedAt: new Date().toISOString(),
    verificationCode,
    lastError: undefined,
  });
}
