/*
 * Builds the short list of label and value pairs beside a ledger document's heading. A date row
 * comes first, then the rows chosen for the document type, and one final pass trims them, drops
 * the blank ones and caps the list. Row builders may therefore return empty or undefined values
 * freely.
 */
import type { DocumentData, PrintRow } from '#contract/documents/document-data.ts';
import { documentLabel, normalizeDocType } from '#contract/documents/document-type.ts';
import { formatDate } from '../text/print-formats.ts';

/**
 * Invoices and quotations have four rows of their own, which with the date make exactly five. A
 * further row there would push the last one, the reference, off the list.
 */
const MOST_ROWS = 5;

type Row = [label: string, value: string | undefined];

/**
 * Takes the first date that is filled in, not the earliest, so the order of the arguments is the
 * order of preference.
 */
const firstDate = (...dates: (string | undefined)[]) => formatDate(dates.find(Boolean));

function rowsOfType(model: DocumentData): Row[] {
  const type = normalizeDocType(model.documentType);
  const invoice: Row = ['Invoice Ref', model.invoiceReference || '—'];
  const terms: Row = ['Terms', model.paymentTerms || model.terms || (type === 'receipt' ? 'Payment received' : '')];
  const salesperson: Row = ['Salesperson', model.salesPersonName];
  const reference: Row = ['Reference', model.referenceNumber || model.externalReference || model.projectName];

  switch (type) {
    case 'delivery-note':
      return [invoice, ['Shipping', model.shippingMethod], ['Tracking #', model.trackingNumber]];
    case 'packing-slip':
      return [invoice, ['Packages', String(model.packageCount || 1)]];
    case 'order-request':
      return [
        ['Needed By', firstDate(model.neededBy, model.dueDate)],
        ['Priority', model.priority || 'Normal'],
        ['Requested By', model.requestedByName],
      ];
    case 'invoice':
      return [['Due Date', firstDate(model.dueDate, model.dueAt)], terms, salesperson, reference];
    case 'quotation':
      return [
        ['Valid Until', firstDate(model.validUntil, model.expiryDate, model.dueDate)],
        terms,
        salesperson,
        reference,
      ];
    case 'purchase-order':
      return [['Expected Date', firstDate(model.expectedDeliveryDate, model.dueDate)], terms, reference];
    case 'receipt':
      // Uses the bare reference instead of the shared invoice row, so a receipt without one loses
      // the row where a delivery note prints a dash.
      return [terms, ['Invoice Ref', model.invoiceReference], reference];
    default:
      return [terms, reference];
  }
}

/** The ledger layout works its details out from the model's fields instead of printing `metaRows`. */
export function ledgerPrintMetaRows(model: DocumentData): PrintRow[] {
  const { issueDate, invoiceDate, quotationDate, deliveryDate, orderDate, paymentDate, createdAt } = model;
  const date: Row = [
    `${documentLabel(model.documentType)} Date`,
    firstDate(issueDate, invoiceDate, quotationDate, deliveryDate, orderDate, paymentDate, createdAt),
  ];
  // Trimming comes before the filter so that a value of mere spaces is dropped, and the cap comes
  // last so that blank rows use up no places.
  return [date, ...rowsOfType(model)]
    .map(([label, value]) => ({ label, value: value?.trim() ?? '' }))
    .filter((row) => row.value)
    .slice(0, MOST_ROWS);
}
