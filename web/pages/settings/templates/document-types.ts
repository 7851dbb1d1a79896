/*
 * Lists the document types that can have a template and holds, for each, the sample texts that
 * make its preview look real. The array is the source: the union type is derived from it and the
 * sample table is keyed by that union, so the compiler asks for a sample as soon as a type is
 * added. Most of a sample goes into the preview document. The footer note goes to the template
 * entries instead, as the default footer and as the fallback for an emptied one.
 */
import type { PrintRow } from '#contract/documents/document-data.ts';
import { documentNames } from '#contract/documents/document-type.ts';
import { lang } from '#core/language.ts';
import { USUAL_INVOICE_FOOTER } from '#documents/templates/template-settings.ts';

/** Documents print in English whatever the screen's language, so these sample texts are not translated. */
interface DocumentSample {
  reference: string;
  /** The line under the date. */
  lastMetaRow: PrintRow;
  footerNote: string;
  paymentTerms: string;
  /**
   * Gives way to the company's own payment details in the preview when those are filled in.
   */
  bankDetails: string;
  party: { label: string; name: string };
  /**
   * The label becomes a section title, and the name labels that section's one row, whose value is
   * the company's contacts.
   */
  secondParty: { label: string; name: string };
}

/**
 * The order matters: tabs and table rows follow it, a save writes its entries in it, and the first
 * type here with a signature or seal lends it to the others.
 */
export const DOCUMENT_TYPES = [
  'invoice',
  'quotation',
  'receipt',
  'delivery-note',
  'packing-slip',
  'purchase-order',
  'credit-note',
] as const;
export type TemplateType = (typeof DOCUMENT_TYPES)[number];

const CUSTOMER = 'Bahari Builders Ltd';

/**
 * The samples agree with one another: the delivery note cites the invoice's number, and the
 * invoice falls due on Mar 29, which is the issue date of Mar 15 plus the 14 days in its terms.
 */
export const TPL_DOC_TYPES: Record<TemplateType, DocumentSample> = {
  invoice: {
    reference: 'INV-2026-0042',
    lastMetaRow: { label: 'Due', value: 'Mar 29, 2026' },
    footerNote: USUAL_INVOICE_FOOTER,
    paymentTerms: 'Net 14 days from issue date.',
    bankDetails: 'Sample Bank · 0100 0000 0000 · Account Name: My Company Ltd',
    party: { label: 'Bill To', name: CUSTOMER },
    secondParty: { label: 'Ship To', name: 'My Company Warehouse' },
  },
  quotation: {
    reference: 'QUO-2026-0018',
    lastMetaRow: { label: 'Valid until', value: 'Apr 14, 2026' },
    footerNote: 'We look forward to working with you.',
    paymentTerms: 'Client approval required before invoicing.',
    bankDetails: 'Sample Bank · 0100 0000 0000 · Deposit on approval',
    party: { label: 'Prepared For', name: 'Mbezi Homes Ltd' },
    secondParty: { label: 'Project Site', name: 'Mbezi Project Office' },
  },
  receipt: {
    reference: 'RCT-2026-0105',
    lastMetaRow: { label: 'Payment', value: 'Bank Transfer' },
    footerNote: 'Thank you for your payment. Keep this receipt for your records.',
    paymentTerms: 'Settled via bank transfer.',
    bankDetails: 'Received in account · Sample Bank · Ref TRF-88210',
    party: { label: 'Paid By', name: CUSTOMER },
    secondParty: { label: 'Payment Channel', name: 'Sample Bank Transfer' },
  },
  'delivery-note': {
    reference: 'DN-2026-0033',
    lastMetaRow: { label: 'Ref', value: 'INV-2026-0042' },
    footerNote: 'Please confirm quantities and note any discrepancies on delivery.',
    paymentTerms: 'Customer signature required on handover.',
    bankDetails: 'Linked to invoice settlement details',
    party: { label: 'Delivered To', name: 'Kigamboni Site Works' },
    secondParty: { label: 'Delivery Contact', name: 'Receiving Bay' },
  },
  'packing-slip': {
    reference: 'PS-2026-0033',
    lastMetaRow: { label: 'Shipment', value: 'SHP-0042' },
    footerNote: 'Packed by warehouse operations. Verify all cartons before dispatch.',
    paymentTerms: 'Internal fulfillment document.',
    bankDetails: 'Warehouse copy only',
    party: { label: 'Pack For', name: 'Tegeta Hardware Stores' },
    secondParty: { label: 'Dispatch To', name: 'Courier Handover Desk' },
  },
  'purchase-order': {
    reference: 'PO-2026-0012',
    lastMetaRow: { label: 'Delivery by', value: 'Mar 25, 2026' },
    footerNote: 'Please acknowledge this purchase order and confirm lead time.',
    paymentTerms: 'Payment according to negotiated supplier terms.',
    bankDetails: 'Supplier settlement account to be confirmed',
    party: { label: 'Vendor', name: 'Pwani Building Supplies' },
    secondParty: { label: 'Deliver To', name: 'My Company Warehouse' },
  },
  'credit-note': {
    reference: 'CN-2026-0007',
    lastMetaRow: { label: 'Ref', value: 'INV-2026-0038' },
    footerNote: 'This credit note will be applied to the next invoice or refunded.',
    paymentTerms: 'Credit balance available for future settlement.',
    bankDetails: 'Refund account available on request',
    party: { label: 'Customer Credited', name: CUSTOMER },
    secondParty: { label: 'Credit Contact', name: 'Accounts Team' },
  },
};

/**
 * A function rather than a table of names, so that the language is looked up at each call and not
 * once at load.
 */
export const typeLabel = (type: TemplateType) => lang(...documentNames(type));
