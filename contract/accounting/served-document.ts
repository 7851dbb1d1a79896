/*
 * Turns a document as a server gives it into the full `AccountingDocument` that the rest of the
 * program reads. `documentFrom` takes the older names out of the record, fills each gap from them
 * or from a default, and passes the lines and payments through `lineFrom` and `paymentFrom`. Names
 * are mostly chosen with `||`, so that an empty text gives way to the next one, while amounts use
 * `??`, so that a stored 0 stands.
 */
import { BASE_CURRENCY, currencyCode, roundMoney } from '../money.ts';
import type { AccountingDocument, DocumentLine, DocumentPayment, DocumentStatus } from './document.ts';
import { DOCUMENT_STATUSES } from './status-names.ts';

// Documents as a server may give them. Older ones lack some fields, and hold others under another name.

export interface ServedLine extends Partial<DocumentLine> {
  itemId?: string;
  unitLabel?: string;
  account_code?: string;
}

interface ServedPayment extends Partial<DocumentPayment> {
  paidAmount?: number;
}

/**
 * A field declared here that `documentFrom` does not take out by name, such as `paidDate`, stays
 * on the result through the rest.
 */
export interface ServedDocument extends Partial<Omit<AccountingDocument, 'lines' | 'payments'>> {
  id?: string;
  invoice_id?: string;
  invoiceNumber?: string;
  reference_number?: string;
  number?: string;
  /** Whom it was issued to, as the payments service names them. */
  counterpartyId?: string;
  counterpartyType?: string;
  terms?: string;
  validUntil?: string;
  expiryDate?: string;
  deliveryDate?: string;
  packingDate?: string;
  creditReason?: string;
  /** When it was last paid. */
  paidDate?: string;
  shippingAddress?: string;
  account_code?: string;
  lines?: ServedLine[] | undefined;
  payments?: ServedPayment[];
}

/**
 * The older names are taken out first, so the spread does not carry them into the result.
 */
function lineFrom({ itemId, unitLabel, account_code, ...line }: ServedLine): DocumentLine {
  const { quantity = 1, unitPrice = 0, taxRate = 0 } = line;
  // Worked out only where none is stored: 3 at 100 give 300. A missing `lineTotal` then equals
  // this subtotal, with no tax added.
  const lineSubtotal = line.lineSubtotal ?? roundMoney(quantity * unitPrice);
  const description = line.description || line.itemName || '';
  return {
    ...line,
    description,
    itemName: line.itemName ?? description,
    quantity,
    unitPrice,
    taxRate,
    productId: line.productId ?? itemId,
    unitOfMeasure: line.unitOfMeasure || line.unit || unitLabel,
    accountCode: line.accountCode ?? account_code,
    lineSubtotal,
    lineTotal: line.lineTotal ?? lineSubtotal,
  };
}

/**
 * `amount` wins over the older `paidAmount`, and 0 stands where both are missing. A payment
 * without a rate takes the one on the document as it was served, or else 1.
 */
function paymentFrom({ paidAmount = 0, ...payment }: ServedPayment, document: ServedDocument): DocumentPayment {
  return {
    ...payment,
    paymentId: payment.paymentId ?? '',
    amount: payment.amount ?? paidAmount,
    withholdingTaxAmount: payment.withholdingTaxAmount ?? 0,
    vatWithheldAmount: payment.vatWithheldAmount ?? 0,
    exchangeRate: payment.exchangeRate ?? document.exchangeRate ?? 1,
    paymentMethod: payment.paymentMethod ?? '',
    accountCode: payment.accountCode ?? '',
    paymentDate: payment.paymentDate ?? '',
    paymentReference: payment.paymentReference ?? '',
  };
}

/**
 * Capitals do not matter for a known status. An unknown one is kept as it was written, and a
 * missing or null one makes a draft.
 */
function statusFrom(stated: DocumentStatus | null | undefined): DocumentStatus {
  const lowered = stated?.toLowerCase();
  // A sale that was voided must not count again for want of two letters.
  return DOCUMENT_STATUSES.find((known) => known === (lowered === 'void' ? 'voided' : lowered)) ?? stated ?? 'draft';
}

export function documentFrom(served: ServedDocument): AccountingDocument {
  // A single rest: each copies the whole record, and lists hold thousands.
  const {
    id,
    invoice_id,
    invoiceNumber,
    reference_number,
    number,
    terms,
    validUntil,
    expiryDate,
    deliveryDate,
    packingDate,
    creditReason,
    shippingAddress,
    account_code,
    ...document
  } = served;
  // Defaults come before the return because the open amount is worked out from them: without a
  // stored one, it is the total less what was paid and credited.
  const { totalAmount = 0, paidAmount = 0, createdAt = '' } = document;
  const creditedAmount = document.creditedAmount ?? 0;
  // Decides the rate below: 1 in the base currency, whatever was stored, and 0 for a foreign
  // document without a rate, which marks it as unknown instead of counting it one for one.
  const currency = currencyCode(document.currencyCode);
  return {
    ...document,
    invoiceId: document.invoiceId || id || invoice_id || '',
    documentType: document.documentType ?? 'invoice',
    referenceNumber: document.referenceNumber || invoiceNumber || reference_number || number || '',
    status: statusFrom(document.status),
    customerId: document.customerId ?? '',
    customerName: document.customerName ?? '',
    issueDate: deliveryDate || packingDate || document.issueDate || createdAt.slice(0, 10),
    dueDate: document.dueDate || validUntil || expiryDate,
    termsAndConditions: document.termsAndConditions ?? terms,
    notes: creditReason || document.notes,
    deliveryAddress: document.deliveryAddress || shippingAddress,
    accountCode: document.accountCode ?? account_code,
    currencyCode: currency,
    exchangeRate: currency === BASE_CURRENCY ? 1 : (document.exchangeRate ?? 0),
    lines: (document.lines ?? []).map(lineFrom),
    subtotalAmount: document.subtotalAmount ?? 0,
    taxAmount: document.taxAmount ?? 0,
    totalAmount,
    paidAmount,
    creditedAmount,
    outstandingAmount: document.outstandingAmount ?? roundMoney(totalAmount - paidAmount - creditedAmount),
    payments: (document.payments ?? []).map((payment) => paymentFrom(payment, served)),
    createdAt,
  };
}
