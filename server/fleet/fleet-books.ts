import type { AccountingDocument, DocumentInput } from '#contract/accounting/document.ts';
import { type FleetRecord, modeForRecord } from '#contract/fleet/record-types.ts';
import type { RecordRef } from '#contract/fleet/register-requests.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { createDocument, trashDocument, updateDocument } from '#server/accounting/documents/save-document.ts';
import { lineWithVatIncluded } from '#server/accounting/documents/vat-included.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { linkRecord, logActivity, moduleLinks, recordsOf } from './fleet-store.ts';

export const TRANSPORT_AND_FUEL = '6710';

function linkedDocument(context: TenantContext, { recordType, recordId }: RecordRef, targetType: string) {
  return moduleLinks
    .list(context, { recordType, recordId, targetModule: 'accounting', targetType })
    .map(({ targetId }) => documents.find(context, targetId))
    .find((document) => document && document.status !== 'voided');
}

function raiseDocument(
  context: TenantContext,
  { recordType, recordId }: RecordRef,
  targetType: string,
  input: DocumentInput,
) {
  const { branchId }: FleetRecord = recordsOf(recordType).get(context, recordId);
  const document = createDocument(context, {
    ...(branchId && { branchId }),
    notes: `tarvolt360:${modeForRecord(recordType)}:${recordType}:${recordId}`,
    sourceModule: 'tarvolt360',
    sourceRecordId: recordId,
    ...input,
  });
  linkRecord(context, {
    recordType,
    recordId,
    targetModule: 'accounting',
    targetType,
    targetId: document.invoiceId,
    status: 'linked',
  });
  return document;
}

/** The invoice that a record raised, unless it has since been voided or deleted. */
export function invoiceOf(context: TenantContext, ref: RecordRef): AccountingDocument | undefined {
  return linkedDocument(context, ref, 'invoice');
}

/** A record raises one invoice, however often it is asked. */
export function raiseInvoice(context: TenantContext, ref: RecordRef, input: DocumentInput): AccountingDocument {
  return (
    invoiceOf(context, ref) ??
    raiseDocument(context, ref, 'invoice', { documentType: 'invoice', status: 'sent', notes: '', ...input })
  );
}

/** An invoice with a payment or a credit note is left for Accounting to settle. */
export function voidUnpaidInvoice(context: TenantContext, ref: RecordRef): void {
  const invoice = invoiceOf(context, ref);
  if (invoice?.paidAmount === 0 && invoice.creditedAmount === 0) updateDocument(context, invoice, { status: 'voided' });
}

/**
 * An invoice follows a price that is changed after it was raised. One that has been paid, credited, receipted or edited
 * since is left for Accounting to settle, and the record's activity says so.
 */
export function repriceInvoice(
  context: TenantContext,
  ref: RecordRef,
  { from, to, lineText }: { from: number; to: number; lineText?: string | undefined },
): void {
  const invoice = invoiceOf(context, ref);
  if (!invoice || from === to) return;
  const { referenceNumber, lines, paidAmount, creditedAmount, fiscalReceiptNumber } = invoice;
  const priced = lines.find(
    ({ lineTotal, description }) => lineTotal === from && (!lineText || description === lineText),
  );
  if (!priced && lineText) return;
  if (!priced || paidAmount > 0 || creditedAmount > 0 || fiscalReceiptNumber) {
    logActivity(context, ref, 'invoice_unchanged', `${referenceNumber} keeps its amount. Correct it in Accounting.`);
    return;
  }
  const others = lines.filter((line) => line !== priced);
  if (to > 0) {
    const line = lineWithVatIncluded({ ...priced, unitPrice: to / priced.quantity }, priced.taxRate);
    updateDocument(context, invoice, { lines: lines.map((one) => (one === priced ? line : one)) });
  } else {
    updateDocument(context, invoice, others.length > 0 ? { lines: others } : { status: 'voided' });
  }
}

interface Cost {
  amount: number;
  description: string;
  accountCode: string;
  day: string | undefined;
  paidTo: string;
}

/** Keeps one paid expense in step with a record's cost. A correction restates it, and an amount of 0 takes it out. */
export function keepExpense(
  context: TenantContext,
  ref: RecordRef,
  { amount, description, accountCode, day, paidTo }: Cost,
): void {
  const booked = linkedDocument(context, ref, 'expense');
  if (booked && amount <= 0) {
    trashDocument(context, booked);
    for (const { linkId } of moduleLinks.list(context, { recordId: ref.recordId, targetId: booked.invoiceId }))
      moduleLinks.remove(context, linkId);
  }
  if (amount <= 0) return;
  const cost = {
    status: 'paid',
    customerName: paidTo,
    issueDate: day ?? booked?.issueDate,
    lines: [{ description, quantity: 1, unitPrice: amount, taxRate: 0, accountCode }],
  } as const satisfies DocumentInput;
  if (!booked) {
    raiseDocument(context, ref, 'expense', { documentType: 'expense', ...cost });
    return;
  }
  const [line] = booked.lines;
  const isUnchanged =
    booked.totalAmount === amount &&
    booked.issueDate === cost.issueDate &&
    booked.customerName === paidTo &&
    line?.accountCode === accountCode &&
    line.description === description;
  if (!isUnchanged) updateDocument(context, booked, cost);
}
