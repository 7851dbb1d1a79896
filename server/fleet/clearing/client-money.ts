/*
 * Ties payments that arrive before an invoice to advances in Accounting, and keeps both sides
 * alike. holdPayment makes the advance and stores its id on the ledger entry. The other functions
 * rely on that id: followHeldPayment to find the entry after a refund, newlyPaid to avoid counting
 * the money twice, and claimDocuments to put the customer on the advance.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { updateDocument } from '#server/accounting/documents/save-document.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { holdAsAdvance } from '#server/payments/collect-money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { moduleLinks, recordsOf } from '../fleet-store.ts';
import { isFixed } from '../record-invoices.ts';

type Entry = RecordOf<'client_ledger_entry'>;

const ledger = recordsOf('client_ledger_entry');

/** A payment that comes before its invoice is the client's money, and is held for them. */
export function holdPayment(context: TenantContext, entry: Entry, before: Entry | undefined): void {
  const { ledgerEntryId, clearingJobId, clientName, creditAmount: amount = 0, branchId, advanceId } = entry;
  const advance = documents.find(context, advanceId);
  // Voiding the entry voids its advance. The check that it is still in force keeps this from being
  // done twice.
  if (advance && entry.status === 'void' && isInForce(advance)) {
    updateDocument(context, advance, { status: 'voided' });
    return;
  }
  // Later edits stop here, so one entry never gets a second advance.
  if (before || entry.entryType !== 'payment' || amount <= 0 || entry.status === 'void') return;
  // A client may also be a contact, whom the customer list doesn't know.
  const clientId = recordsOf('clearing_job').find(context, clearingJobId)?.clientId;
  const held = holdAsAdvance(context, {
    amount,
    paymentMethod: entry.method ?? 'cash',
    reference: entry.reference,
    branchId,
    day: entry.entryDate,
    source: { sourceModule: 'tarvolt360', sourceRecordId: ledgerEntryId },
    payer: { customerId: customers.find(context, clientId)?.customerId, customerName: clientName },
  });
  // The method is written back as well, so that an entry left without one shows the cash that the
  // advance was booked with.
  ledger.update(context, ledgerEntryId, { advanceId: held.invoiceId, method: entry.method ?? 'cash' });
}

/** What was refunded is no longer the client's credit. */
export function followHeldPayment(context: TenantContext, advance: AccountingDocument): void {
  const entry = ledger.findBy(context, { advanceId: advance.invoiceId });
  if (!entry) return;
  const refunds = documents
    .list(context, { linkedDocumentId: advance.invoiceId })
    .filter((refund) => isRefund(refund) && isInForce(refund));
  // Only refunds lower the credit, not what was used on invoices: 5,000,000 with 500,000 refunded
  // leaves 4,500,000, even if an invoice has used all of that.
  const left = roundMoney(advance.totalAmount - sumBy(refunds, (refund) => refund.totalAmount));
  const isHeld = isInForce(advance) && left > 0;
  // When nothing is left, the entry is voided and keeps its last amount.
  ledger.update(context, entry.ledgerEntryId, {
    status: isHeld ? 'posted' : 'void',
    ...(isHeld && { creditAmount: left }),
  });
}

/** What was paid on an invoice, without the money that the client's account had counted when it came. */
export function newlyPaid(context: TenantContext, { paidAmount, payments }: AccountingDocument): number {
  // An advance counts as known only if a ledger entry names it. Money from another advance is
  // still new to this account. If an invoice of 4,500,000 is settled wholly from the job's own
  // advance, the result is 0.
  const counted = payments.filter(({ advanceId }) => advanceId && ledger.findBy(context, { advanceId }));
  return roundMoney(paidAmount - sumBy(counted, (payment) => payment.amount));
}

/** What was raised in a name alone becomes the customer's, once the job tells who its client is. */
export function claimDocuments(context: TenantContext, { clearingJobId, clientId }: RecordOf<'clearing_job'>): void {
  const client = customers.find(context, clientId);
  if (!client) return;
  const { customerId, displayName: customerName } = client;
  const chargeIds = recordsOf('clearing_charge')
    .list(context, { clearingJobId })
    .map(({ chargeId }) => chargeId);
  // Invoices may hang on the job or on one of its charges, so the links of both are looked up.
  const raised = [clearingJobId, ...chargeIds].flatMap((recordId) =>
    moduleLinks.list(context, { recordId, targetModule: 'accounting', targetType: 'invoice' }),
  );
  const held = ledger.list(context, { clearingJobId }).map(({ advanceId }) => advanceId);
  for (const documentId of [...raised.map(({ targetId }) => targetId), ...held]) {
    const document = documents.find(context, documentId);
    // A document that has a customer keeps it. One that is fixed gets the id alone, and its name
    // stays as issued.
    if (document && !document.customerId)
      documents.update(context, document.invoiceId, {
        customerId,
        ...(!isFixed(context, document) && { customerName }),
      });
  }
}
