import * as v from 'valibot';
import { inBoth } from '../both-languages.ts';
import { amount, documentDay, fraction, wholeNumber } from '../field-shapes.ts';
import { DOCUMENT_STATUSES } from './status-names.ts';

const text = v.optional(v.string());

/** `estimate` is a quotation written on the accounting page, `quotation` one written elsewhere. */
const documentType = v.picklist([
  'invoice',
  'estimate',
  'quotation',
  'sales_order',
  'customer_advance',
  'credit_note',
  'delivery_note',
  'packing_slip',
  'grn',
  'expense',
  'bill',
  'vendor_credit',
]);

const documentStatus = v.picklist(DOCUMENT_STATUSES);

const packageComponent = v.object({
  itemId: text,
  itemName: text,
  description: text,
  currencyCode: text,
  quantity: v.optional(amount),
  sellingPrice: v.optional(amount),
  unitPrice: v.optional(amount),
  listPrice: v.optional(amount),
  standardCost: v.optional(amount),
  costPrice: v.optional(amount),
  taxRate: v.optional(fraction),
  lineSubtotal: v.optional(amount),
  lineTotal: v.optional(amount),
  lineDiscountAmount: v.optional(amount),
  packageDiscountAmount: v.optional(amount),
});

const lineInput = v.object({
  /** The item's name and, after a line feed, the detail printed under it. */
  description: v.string(),
  quantity: v.optional(v.pipe(amount, v.gtValue(0)), 1),
  /** The price charged, after any line discount. */
  unitPrice: v.optional(amount, 0),
  taxRate: v.optional(fraction, 0),
  listPrice: v.optional(amount),
  lineDiscountRate: v.optional(fraction),
  /** What the line's discount comes to before tax, whatever its quantity becomes: a coupon of 3,000 stays 3,000. */
  fixedDiscount: v.optional(amount),
  productId: text,
  sku: text,
  note: text,
  category: text,
  costPrice: v.optional(amount),
  trackingMode: text,
  itemType: text,
  packageId: text,
  packageName: text,
  packageBasePrice: v.optional(amount),
  packageComponents: v.optional(v.array(packageComponent)),
  unitOfMeasure: text,
  unit: text,
  imageUrl: text,
  accountCode: text,
  /** The VAT rate that an old debt's price holds. A sale or purchase like it bears it again. Production: our own field. */
  includedTaxRate: v.optional(fraction),
  /** What the line charges: a law firm's time entry or expense. */
  sourceRecordId: text,
  weight: text,
  dimensions: text,
});

/** What a writer may set. A create needs lines or a total; an update sends only what changes. */
export const documentInput = v.object({
  documentType: v.optional(documentType),
  referenceNumber: text,
  /** True when the reference came from the tenant's counter: a taken one is then replaced, not refused. */
  referenceGenerated: v.optional(v.boolean()),
  status: v.optional(documentStatus),
  branchId: text,
  warehouseId: text,
  projectId: text,
  /** The quarry's process that bears this cost. */
  crushingProcessId: text,
  /** On purchase documents the customer fields hold the supplier. */
  customerId: text,
  customerName: text,
  customerCompanyName: text,
  customerEmail: text,
  customerPhone: text,
  customerTin: text,
  customerAddress: text,
  vendorId: text,
  vendorName: text,
  issueDate: v.optional(documentDay),
  /** On a quotation, the day until which it is valid. */
  dueDate: v.optional(documentDay),
  paymentTerms: text,
  currencyCode: v.optional(v.pipe(v.string(), v.toUpperCase(), v.regex(/^[A-Z]{3}$/u))),
  exchangeRate: v.optional(v.pipe(amount, v.gtValue(0))),
  subject: text,
  orderNumber: text,
  notes: text,
  termsAndConditions: text,
  paymentDetails: text,
  paymentMethod: text,
  /**
   * The rate at which the money of a document that arrives as `paid` moved; the document's own when absent. Production: our
   * own field. The difference is an exchange gain or loss.
   */
  paymentRate: v.optional(v.pipe(amount, v.gtValue(0))),
  /** Of an advance: what it paid for bears no VAT, as the fares of passengers. Production: our own field. */
  isVatFree: v.optional(v.boolean()),
  salesPersonName: text,
  linkedDocumentId: text,
  /** The quotation that this invoice fulfils; it counts as invoiced from then on. */
  convertedFromQuoteId: text,
  deliveryAddress: text,
  shippingMethod: text,
  trackingNumber: text,
  packageCount: v.optional(wholeNumber(1)),
  accountCode: text,
  sourceModule: text,
  sourceRecordId: text,
  /** Names the record that raised it. A second document with the same one is answered with the first. */
  origin_signature: text,
  fiscalizationStatus: text,
  fiscalReceiptNumber: text,
  fiscalReceiptRecordId: text,
  /** Read only from a document written without lines, such as an advance. */
  totalAmount: v.optional(amount),
  lines: v.optional(v.pipe(v.array(lineInput), v.maxLength(2000))),
});

export const paymentInput = v.pipe(
  v.object({
    /** The cash moved, in the document's currency. None where only tax is entered, as when its certificate comes later. */
    paidAmount: v.pipe(amount, v.minValue(0)),
    /** `account:` and a ledger code, or a method such as `cash`. */
    paymentMethod: v.optional(v.string(), 'cash'),
    paymentDate: v.optional(documentDay),
    paymentReference: text,
    withholdingTaxAmount: v.optional(amount, 0),
    vatWithheldAmount: v.optional(amount, 0),
    exchangeRate: v.optional(v.pipe(amount, v.gtValue(0))),
  }),
  v.check(
    ({ paidAmount, withholdingTaxAmount, vatWithheldAmount }) =>
      paidAmount + withholdingTaxAmount + vatWithheldAmount > 0,
    inBoth(['Enter a valid amount.', 'Weka kiasi sahihi.']),
  ),
);

export type DocumentType = v.InferOutput<typeof documentType>;
export const DOCUMENT_TYPES: readonly DocumentType[] = documentType.options;
export type DocumentStatus = v.InferOutput<typeof documentStatus>;
export type PackageComponent = v.InferOutput<typeof packageComponent>;
export type LineInput = v.InferOutput<typeof lineInput>;
export type DocumentInput = v.InferOutput<typeof documentInput>;
export type PaymentInput = v.InferInput<typeof paymentInput>;

export interface DocumentLine extends LineInput {
  itemName: string;
  lineSubtotal: number;
  lineTotal: number;
}

export interface DocumentPayment {
  /** The advance or credit that it was taken from. */
  advanceId?: string;
  /** What of it had been withheld as tax when the credit's money was received, and so never came in cash. */
  taxAmount?: number;
  paymentId: string;
  amount: number;
  withholdingTaxAmount: number;
  vatWithheldAmount: number;
  exchangeRate: number;
  paymentMethod: string;
  accountCode: string;
  paymentDate: string;
  paymentReference: string;
  journalEntryId?: string | undefined;
  /** Tax that the document itself states as kept back. It is no payment, and stays when the payments are deleted. */
  isKeptBack?: true;
}

export interface GoodsPlace {
  itemId: string;
  quantity: number;
  branchId: string;
  warehouseId: string;
}

/**
 * Every sales and purchase document is this one record, told apart by `documentType`. On one of buying, `customerId` and
 * `customerName` are the supplier's.
 */
export interface AccountingDocument extends Omit<DocumentInput, 'referenceGenerated'> {
  invoiceId: string;
  documentType: DocumentType;
  referenceNumber: string;
  status: DocumentStatus;
  customerId: string;
  customerName: string;
  issueDate: string;
  currencyCode: string;
  /** Shillings for one unit of the document's currency. */
  exchangeRate: number;
  lines: DocumentLine[];
  subtotalAmount: number;
  taxAmount: number;
  /** The rates among its lines that were no VAT when they were written. A server need not tell. */
  otherTaxRates?: number[] | undefined;
  /** What of `taxAmount` is no VAT. */
  otherTaxAmount?: number;
  totalAmount: number;
  /** What of `totalAmount` earlier books have sold or bought, so that it is only owed here. Production: only our own server tells it. */
  owedBefore?: number;
  /**
   * What of `totalAmount` was paid for a client, who pays it back: no sale and no cost. Production: only our own server tells
   * it, of sums and of what comes without its lines.
   */
  laidOut?: number | undefined;
  /** Cash and withheld tax together; on an advance or a credit, what was used on invoices or refunded. */
  paidAmount: number;
  /** What linked credit notes or supplier credits took off. */
  creditedAmount: number;
  outstandingAmount: number;
  /** The invoices or bills that were paid out of this advance or credit. */
  drawnBy?: string[];
  /** The number of the document that `linkedDocumentId` names. Production: only our own server tells it. */
  linkedReference?: string;
  /**
   * Nothing is left of this credit: it took off a debt, or was used or given back. Production: only our own server tells it
   * while nothing was used or given back.
   */
  isSettled?: boolean;
  payments: DocumentPayment[];
  /** Where its goods had moved, once it was voided or deleted: there they move again if it comes back. */
  goodsPlaces?: GoodsPlace[] | undefined;
  /** The typed name by which it came to its customer or supplier, who was entered later. Production: our own server's. */
  adoptedAs?: string | undefined;
  /** It came to them only once they bore that name, so it does not show that they were dealt with under it. */
  adoptedLater?: boolean | undefined;
  /** The name on it at first, where its customer or supplier has taken another since. Production: our own server's. */
  writtenTo?: string | undefined;
  /** Came by an import: from earlier books, or else as a new invoice. Production: only our own server tells it. */
  isImported?: boolean;
  /** What had been paid of an old debt before it was imported, so that its list is known again. Production: our own server's. */
  paidBefore?: number;
  /**
   * What the tax authority has for it, in shillings, in a list that shows another sum otherwise: part of it came back before
   * it was filed, or it was corrected afterwards. Production: only our own server tells it.
   */
  filedAs?: { totalAmount: number; vatAmount: number };
  createdAt: string;
  deletedAt?: string;
  /** For one that stands for so many documents, and holds their sums. */
  summedCount?: number;
  /** Listed for its amounts alone: the member can neither open nor change it. */
  isConfidential?: boolean;
}

/** A row of the payments received and payments made lists. */
export interface PaymentRow extends DocumentPayment {
  invoiceId: string;
  documentType: DocumentType;
  documentStatus: DocumentStatus;
  referenceNumber: string;
  customerId: string;
  customerName: string;
  currencyCode: string;
  /** The document's own, for what was withheld. */
  documentRate: number;
  accountName: string;
}

/** The payments that were taken off one document together. */
export interface PaymentTrashEntry {
  trashId: string;
  invoiceId: string;
  documentType: DocumentType;
  referenceNumber: string;
  customerName: string;
  amount: number;
  currencyCode: string;
  payments: DocumentPayment[];
  deletedAt: string;
}
