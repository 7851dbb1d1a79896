import type { AccountingDocument, DocumentInput, DocumentType } from '#contract/accounting/document.ts';
import { documentReference, invoiceNumbering } from '#contract/accounting/invoice-numbering.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextCount } from '#server/platform/store/counters.ts';
import { mergeSettings, readSettings } from '#server/tenants/settings.ts';
import { documents } from './document-store.ts';

const PREFIXES: Record<Exclude<DocumentType, 'invoice' | 'estimate' | 'quotation'>, string> = {
  sales_order: 'SO',
  customer_advance: 'ADV',
  credit_note: 'CN',
  delivery_note: 'DN',
  packing_slip: 'PS',
  grn: 'GRN',
  expense: 'EXP',
  bill: 'BILL',
  vendor_credit: 'SC',
};

/** These carry the supplier's own number, which another supplier may use as well. */
const NUMBERED_BY_SUPPLIER = new Set<DocumentType>(['bill', 'expense', 'vendor_credit']);

/** A document in the Trash keeps its number, since it may come back. */
function holderOf(context: TenantContext, documentType: DocumentType, referenceNumber: string) {
  const isOfType = (holder: AccountingDocument) => holder.documentType === documentType;
  if (documents.list(context, { referenceNumber }).some(isOfType)) return 'book';
  return documents.listTrash(context, { referenceNumber }).some(isOfType) ? 'trash' : undefined;
}

const isTaken = (...wanted: Parameters<typeof holderOf>) => holderOf(...wanted) !== undefined;

function fromOwnCounter(context: TenantContext, type: DocumentType, prefix: string, issueDate: string): string {
  const reference = documentReference(prefix, issueDate, nextCount(context, documentReference(prefix, issueDate, 0)));
  return isTaken(context, type, reference) ? fromOwnCounter(context, type, prefix, issueDate) : reference;
}

function nextInvoiceReference(context: TenantContext, issueDate: string): string {
  const { prefix, nextNumber, autoIncrement } = invoiceNumbering(readSettings(context));
  if (nextNumber === null) return fromOwnCounter(context, 'invoice', prefix, issueDate);

  let counter = nextNumber;
  while (isTaken(context, 'invoice', documentReference(prefix, issueDate, counter))) counter += 1;
  if (autoIncrement) mergeSettings(context, { invoiceNextNumber: counter + 1, 'inv-next-number': counter + 1 });
  return documentReference(prefix, issueDate, counter);
}

export function requireFreeReference(context: TenantContext, type: DocumentType, reference: string): string {
  const holder = NUMBERED_BY_SUPPLIER.has(type) ? undefined : holderOf(context, type, reference);
  if (holder === 'trash') {
    refuse(409, 'reference_taken', [
      `A document in the Trash has the number ${reference}. Restore it there, or delete it for good.`,
      `Hati iliyo Tupioni ina namba ${reference}. Irejeshe huko, au ifute kabisa.`,
    ]);
  }
  if (holder) {
    refuse(409, 'reference_taken', [
      `Another document already has the number ${reference}.`,
      `Hati nyingine tayari ina namba ${reference}.`,
    ]);
  }
  return reference;
}

/** A typed number is kept or refused. A generated one was only a preview: another tab may have taken it since. */
export function referenceFor(
  context: TenantContext,
  type: DocumentType,
  issueDate: string,
  input: DocumentInput,
): string {
  const typed = input.referenceGenerated ? '' : input.referenceNumber?.trim();
  if (typed) return requireFreeReference(context, type, typed);
  if (type === 'invoice') return nextInvoiceReference(context, issueDate);
  const isQuotation = type === 'estimate' || type === 'quotation';
  const prefix = isQuotation ? readSettings(context).quoteNumberPrefix || 'QUO-' : PREFIXES[type];
  return fromOwnCounter(context, type, prefix, issueDate);
}
