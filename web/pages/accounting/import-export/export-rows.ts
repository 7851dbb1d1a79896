import type { AccountingDocument, DocumentLine } from '#contract/accounting/document.ts';
import type { Customer, PartyInput, Vendor } from '#contract/accounting/party.ts';
import type { CsvCell } from '#contract/files/csv.ts';
import type { ImportColumn } from '#widgets/data-import/import-spec.ts';

type Cells = Record<string, CsvCell>;

/** Older parties have their name under another field. */
export type ExportedParty = PartyInput & Partial<Customer & Vendor> & { customerName?: string; name?: string };

/** The columns after the importable ones are only for reading: an import ignores them. */
const DOCUMENT_REFERENCES = {
  _status: 'Status',
  _lineTotal: 'Line Total',
  _documentSubtotal: 'Document Subtotal',
  _documentTax: 'Document Tax',
  _documentTotal: 'Document Total',
  _paid: 'Paid',
  _outstanding: 'Outstanding',
  _fiscalReceipt: 'Fiscal Receipt',
  _notes: 'Notes',
  _created: 'Created',
};

const day = (date: string | undefined) => date?.slice(0, 10);

function table(columns: readonly ImportColumn[], references: Record<string, string>, rows: Cells[]): CsvCell[][] {
  const labels = { ...Object.fromEntries(columns.map(({ key, label }) => [key, label])), ...references };
  return [Object.values(labels), ...rows.map((row) => Object.keys(labels).map((key) => row[key] ?? ''))];
}

/** The header, then a row for each party. */
export function partyTable(columns: readonly ImportColumn[], parties: ExportedParty[], idLabel: string): CsvCell[][] {
  const rows = parties.map((party) => ({
    ...party,
    leftTo: undefined,
    displayName: party.displayName || party.customerName || party.name,
    _id: party.customerId ?? party.vendorId,
    _status: party.status ?? 'active',
    _created: day(party.createdAt),
  }));
  return table(columns, { _id: idLabel, _status: 'Status', _created: 'Created' }, rows);
}

function documentRows(document: AccountingDocument & { discountAmount?: number }): Cells[] {
  const head = {
    sourceReference: document.referenceNumber || document.invoiceId,
    partyName: document.customerName,
    issueDate: day(document.issueDate),
    dueDate: day(document.dueDate),
    projectId: document.projectId,
    _status: document.status,
    currency: document.currencyCode,
    _fiscalReceipt: document.fiscalReceiptNumber,
    _notes: document.notes,
    _created: day(document.createdAt),
  };
  // On the first row only, so that a column of them can be summed.
  const totals = {
    discountAmount: document.discountAmount || undefined,
    _documentSubtotal: document.subtotalAmount,
    _documentTax: document.taxAmount,
    _documentTotal: document.totalAmount,
    _paid: document.paidAmount,
    _outstanding: document.outstandingAmount,
  };
  const lines: Partial<DocumentLine>[] = document.lines.length > 0 ? document.lines : [{}];
  return lines.map(({ description, quantity, unitPrice, taxRate, lineTotal }, place) => ({
    ...head,
    ...(place === 0 && totals),
    description,
    quantity,
    unitPrice,
    taxRate,
    _lineTotal: lineTotal,
  }));
}

/** The header, then a row for each line of each document. */
export function documentTable(columns: readonly ImportColumn[], documents: AccountingDocument[]): CsvCell[][] {
  return table(columns, DOCUMENT_REFERENCES, documents.flatMap(documentRows));
}
