import type { AccountingDocument, DocumentInput, DocumentLine, LineInput } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { normalizeLineDescription } from '#documents/text/line-description.ts';
import { resolveDocumentLineUnit } from '#features/item-catalogue/catalogue.ts';
import { WORDS } from '#ui/common-words.ts';

/** An invoice line goes out whole or not at all. */
export interface ShipmentRow {
  line: DocumentLine;
  isIncluded: boolean;
  weight: string;
  dimensions: string;
}

/** What a delivery note and a packing slip have in common. */
export interface ShipmentValues {
  /** Chosen. The invoice itself follows once it has been read. */
  invoiceId: string;
  invoice: AccountingDocument | undefined;
  customerName: string;
  issueDate: string;
  notes: string;
  rows: ShipmentRow[];
}

/** What follows from choosing an invoice, or from clearing the choice. */
export function valuesForInvoice(invoice: AccountingDocument | undefined, invoiceId = invoice?.invoiceId ?? '') {
  const rows = invoice?.lines.map((line) => ({ line, isIncluded: true, weight: '', dimensions: '' })) ?? [];
  return { invoiceId, invoice, customerName: invoice?.customerName ?? '', rows };
}

/** The invoice has come with its lines. Another customer's name may have been typed since it was chosen. */
export const withInvoice = ({ customerName }: ShipmentValues, invoice: AccountingDocument) => ({
  ...valuesForInvoice(invoice),
  ...(customerName && { customerName }),
});

export function blankShipment(): ShipmentValues {
  return { ...valuesForInvoice(undefined), issueDate: today(), notes: '' };
}

export function shipmentProblem({ invoiceId, invoice, rows }: ShipmentValues, nothingTicked: string): string | false {
  if (invoiceId && !invoice) return WORDS.loading();
  if (!invoice) return lang('Please select an invoice.', 'Tafadhali chagua ankara.');
  return !rows.some((row) => row.isIncluded) && nothingTicked;
}

function unpricedLine({ line, weight, dimensions }: ShipmentRow): LineInput {
  const unit = resolveDocumentLineUnit(line) || undefined;
  return {
    description: normalizeLineDescription(line.description || line.itemName) || 'Item',
    quantity: line.quantity || 1,
    unitPrice: 0,
    taxRate: 0,
    productId: line.productId,
    unit,
    unitOfMeasure: unit,
    weight: weight.trim() || undefined,
    dimensions: dimensions.trim() || undefined,
  };
}

export function shipmentInput({ invoice, customerName, issueDate, notes, rows }: ShipmentValues): DocumentInput {
  return {
    branchId: invoice?.branchId,
    customerId: invoice?.customerId || undefined,
    customerName: customerName.trim(),
    issueDate,
    dueDate: issueDate,
    linkedDocumentId: invoice?.invoiceId,
    subject: invoice?.referenceNumber || invoice?.invoiceId,
    notes: notes.trim(),
    lines: rows.filter((row) => row.isIncluded).map(unpricedLine),
  };
}
