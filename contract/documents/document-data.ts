import type { DocumentForm } from './document-type.ts';

/** A labelled value on one of a document's cards. */
export interface PrintRow {
  label: string;
  value: string;
}

export interface SummaryRow extends PrintRow {
  /** Set on the rows the reader looks for: Total, Balance Due. */
  emphasis?: boolean;
}

export interface DetailSection {
  title: string;
  rows: PrintRow[];
}

export interface PrintLine {
  /** The item's name, then one line for each detail. */
  description: string;
  productId?: string;
  imageUrl?: string;
  image?: string;
  sku?: string;
  note?: string;
  /** Empty on a row that counts nothing. */
  quantity?: number | '';
  unitLabel?: string;
  unitPrice?: number | null;
  unitPriceText?: string;
  /** A whole percent: 18, not 0.18. */
  taxRate?: number | null;
  taxRateText?: string;
  /** Up to 1 a fraction, above it a percent. */
  lineDiscountRate?: number;
  lineDiscountAmount?: number;
  total?: number | null;
  totalText?: string;
}

export interface Counterparty {
  /** The card's title, such as "Customer Details". */
  label?: string;
  name?: string;
  companyName?: string;
  contactName?: string;
  lines?: string[];
}

export interface SignatureBlock {
  label: string;
  hint?: string;
}

/**
 * The print model: what a module hands over to have a document printed, and what the server's
 * PDF generator receives. Texts are plain unless marked, and dates are already formatted for print.
 */
export interface DocumentData {
  documentType: DocumentForm;
  documentId?: string;
  tenantId?: string;
  title?: string;
  subtitle?: string;
  referenceNumber?: string;
  invoiceReference?: string;
  originalInvoiceNumber?: string;
  externalReference?: string;
  projectName?: string;
  status?: string;
  statusLabel?: string;
  watermark?: string;

  issueDate?: string;
  invoiceDate?: string;
  quotationDate?: string;
  deliveryDate?: string;
  orderDate?: string;
  paymentDate?: string;
  createdAt?: string;
  dueDate?: string;
  dueAt?: string;
  validUntil?: string;
  expiryDate?: string;
  expectedDeliveryDate?: string;
  neededBy?: string;

  counterparty?: Counterparty;
  customerId?: string;
  supplierId?: string;
  salesPersonName?: string;
  requestedByName?: string;
  department?: string;
  priority?: string;

  currencyCode?: string;
  currency?: string;
  exchangeRate?: number;
  subtotalAmount?: number;
  taxAmount?: number;
  totalAmount?: number;
  paidAmount?: number;
  outstandingAmount?: number;
  totalText?: string;

  metaRows?: PrintRow[];
  detailSections?: DetailSection[];
  linesHeading?: string;
  lines?: PrintLine[];
  summaryTitle?: string;
  summaryRows?: SummaryRow[];

  notesTitle?: string;
  notes?: string;
  noticeTitle?: string;
  notice?: string;
  /** Text or HTML; printed as plain text. */
  termsAndConditions?: string;
  /** The older name of `termsAndConditions`. */
  terms?: string;
  paymentTerms?: string;
  paymentTitle?: string;
  /** Formatted text; it is cleaned before it is printed. */
  paymentDetails?: string;
  signatureBlocks?: SignatureBlock[];
  footerText?: string;

  deliveryAddress?: string;
  shippingMethod?: string;
  trackingNumber?: string;
  packageCount?: number;
}
