import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { headAmount, isBillable, stands } from '#contract/fleet/clearing/charge-rules.ts';
import type { ClearingCharge, ClientLedgerEntry } from '#contract/fleet/clearing/clearing-records.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import type { RecordRef } from '#contract/fleet/register-requests.ts';
import { PAID_FOR_CLIENTS } from '#contract/ledger/standard-accounts.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { ownAccount } from '#server/ledger/accounts.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { requireUnchanged } from '../fixed-fields.ts';
import { invoiceOf, repriceInvoice } from '../fleet-books.ts';
import { recordsOf } from '../fleet-store.ts';
import { createRecord } from '../register.ts';

const jobs = recordsOf('clearing_job');
const ledger = recordsOf('client_ledger_entry');

/** Holds what the agency laid out for its clients: their invoices credit it, and the suppliers' bills debit it. */
export const paidForClients = (context: TenantContext) => ownAccount(context, PAID_FOR_CLIENTS, 1460);

const jobCharges = (context: TenantContext, clearingJobId: string) =>
  recordsOf('clearing_charge').list(context, { clearingJobId });

export const isBilled = (charge: ClearingCharge) => isBillable(charge) && stands(charge) && charge.status !== 'draft';

const billedAmount = (charge: ClearingCharge) => (isBilled(charge) ? (charge.totalAmount ?? 0) : 0);

export function priceCharge(charge: ClearingCharge): Partial<ClearingCharge> {
  return {
    chargeType: charge.chargeType ?? 'revenue',
    totalAmount: charge.unitAmount === undefined ? (charge.totalAmount ?? 0) : headAmount(charge),
  };
}

/** A job's charge follows its billed lines, unless another amount was agreed and typed. */
function followBilledTotal(context: TenantContext, charge: ClearingCharge, before: ClearingCharge | undefined): void {
  const billedOn = (jobId: string | undefined, all: ClearingCharge[]) =>
    roundMoney(
      sumBy(
        all.filter((one) => one.clearingJobId === jobId && isBilled(one)),
        (one) => one.totalAmount,
      ),
    );
  for (const clearingJobId of new Set([charge.clearingJobId, before?.clearingJobId])) {
    const job = jobs.find(context, clearingJobId);
    if (!job) continue;
    const others = recordsOf('clearing_charge')
      .list(context, { clearingJobId })
      .filter(({ chargeId }) => chargeId !== charge.chargeId);
    const isTyped =
      job.chargeAmount && job.chargeAmount !== billedOn(clearingJobId, before ? [...others, before] : others);
    if (!isTyped)
      jobs.update(context, job.clearingJobId, { chargeAmount: billedOn(clearingJobId, [...others, charge]) });
  }
}

/** The charges that an invoice of a job, or of a single charge, stands for. */
function coveredBy(context: TenantContext, { recordType, recordId }: RecordRef, invoice: AccountingDocument) {
  const charges = recordsOf('clearing_charge');
  const all = recordType === 'clearing_charge' ? [charges.get(context, recordId)] : jobCharges(context, recordId);
  const isOnIt = (charge: ClearingCharge & { createdAt?: string }) =>
    recordType === 'clearing_charge' || (charge.createdAt ?? '') <= (invoice.createdAt ?? '');
  return all.filter((charge) => isBilled(charge) && isOnIt(charge));
}

/**
 * The client owes what the invoice says. Where that differs from the charges that it stands for, as after a credit, a
 * new price in Accounting, or a sum that was agreed for the whole job, one entry makes up the difference.
 */
export function followInvoice(context: TenantContext, ref: RecordRef, invoice = invoiceOf(context, ref)): void {
  if (!invoice) return;
  const clearingJobId =
    ref.recordType === 'clearing_job'
      ? ref.recordId
      : recordsOf('clearing_charge').find(context, ref.recordId)?.clearingJobId;
  const job = jobs.find(context, clearingJobId);
  if (!job) return;
  const { invoiceId, referenceNumber, totalAmount, creditedAmount, issueDate } = invoice;
  const known = ledger.list(context, { invoiceId }).find(({ entryType }) => entryType !== 'payment');
  const difference = isInForce(invoice)
    ? roundMoney(totalAmount - creditedAmount - sumBy(coveredBy(context, ref, invoice), (charge) => charge.totalAmount))
    : 0;
  if (!difference && !known) return;
  const { clientName, branchId, locationId } = job;
  const entry = {
    invoiceId,
    clearingJobId,
    clientName,
    branchId,
    locationId,
    reference: referenceNumber,
    entryType: 'adjustment',
    debitAmount: Math.max(difference, 0),
    creditAmount: Math.max(-difference, 0),
    status: difference ? 'posted' : 'void',
  };
  if (known) ledger.update(context, known.ledgerEntryId, entry);
  else ledger.insert(context, { ...entry, entryDate: issueDate });
}

/** A billed charge has one debit on the client's ledger, which follows every change to it. */
export function debitClient(
  context: TenantContext,
  charge: RecordOf<'clearing_charge'>,
  before: ClearingCharge | undefined,
): void {
  const { chargeId, clearingJobId = '' } = charge;
  const { clientName, branchId, locationId } = jobs.get(context, clearingJobId);
  const known = ledger.findBy(context, { chargeId });
  const entry = {
    chargeId,
    clearingJobId,
    clientName,
    branchId,
    locationId,
    reference: charge.chargeName,
    entryType: charge.chargeType === 'disbursement' ? 'disbursement' : 'charge',
    debitAmount: charge.totalAmount,
    status: isBilled(charge) ? 'posted' : 'void',
  };
  if (known) ledger.update(context, known.ledgerEntryId, entry);
  else if (isBilled(charge)) ledger.insert(context, { ...entry, entryDate: today() });
  // The supplier's bill may come before the client's invoice.
  if (charge.chargeType === 'disbursement') paidForClients(context);
  followBilledTotal(context, charge, before);
  if (before) {
    const job = { recordType: 'clearing_job', recordId: clearingJobId } as const;
    repriceInvoice(context, job, { from: billedAmount(before), to: billedAmount(charge), lineText: before.chargeName });
    followInvoice(context, job);
    followInvoice(context, { recordType: 'clearing_charge', recordId: chargeId });
  }
}

export function checkEntry(
  context: TenantContext,
  entry: ClientLedgerEntry,
  before: ClientLedgerEntry | undefined,
): Partial<ClientLedgerEntry> {
  if (entry.invoiceId)
    refuse(409, 'entry_follows_invoice', [
      'This entry follows its invoice. Change the payment in Accounting instead.',
      'Ingizo hili hufuata ankara yake. Badilisha malipo kwenye Uhasibu.',
    ]);
  if (entry.chargeId)
    refuse(409, 'entry_follows_charge', [
      'This entry follows its charge. Edit the charge instead.',
      'Ingizo hili hufuata tozo yake. Hariri tozo hiyo.',
    ]);
  if (before?.advanceId) {
    requireUnchanged(
      entry,
      before,
      ['clearingJobId', 'entryType', 'creditAmount', 'method', 'entryDate'],
      [
        'Set its status to “Void”, and record the payment again.',
        'Weka hali yake kuwa “Batili”, kisha rekodi malipo upya.',
      ],
    );
    if (before.status === 'void') requireUnchanged(entry, before, ['status']);
  }
  if (!entry.debitAmount === !entry.creditAmount)
    refuse(400, 'amount_required', ['Enter either a debit or a credit.', 'Weka debiti au krediti, si zote mbili.']);
  if (entry.entryType === 'payment' && entry.debitAmount)
    refuse(400, 'payment_is_credit', ['A payment is entered as a credit.', 'Malipo huwekwa kama krediti.']);
  const invoice = invoiceOf(context, { recordType: 'clearing_job', recordId: entry.clearingJobId ?? '' });
  if (!before && entry.entryType === 'payment' && invoice?.outstandingAmount)
    refuse(409, 'pay_on_invoice', [
      `Receive this payment in Accounting, on ${invoice.referenceNumber}. It is then credited here too.`,
      `Pokea malipo haya kwenye Uhasibu, kwenye ${invoice.referenceNumber}. Kisha yataingia hapa pia.`,
    ]);
  const clientName = jobs.find(context, entry.clearingJobId)?.clientName ?? entry.clientName;
  if (!clientName) refuse(400, 'client_required', ['Choose a job, or name the client.', 'Chagua kazi, au taja mteja.']);
  return { clientName, entryDate: entry.entryDate ?? today() };
}

/** Asked again, it answers with the job that it made the first time. */
export function convertQuotation(context: TenantContext, quotation: RecordOf<'clearing_quotation'>) {
  const made = jobs.find(context, quotation.clearingJobId);
  if (made) return made;
  if (quotation.status === 'rejected')
    refuse(409, 'quotation_rejected', ['The client rejected this quotation.', 'Mteja alikataa nukuu hii.']);
  const { quotationId, clientId, clientName, transportMode, portPoint, cargoDescription, branchId, locationId } =
    quotation;
  const place = { branchId, locationId };
  const { clearingJobId } = createRecord(context, 'clearing_job', {
    ...place,
    quotationId,
    clientId,
    clientName,
    transportMode,
    portPoint,
    cargoDescription,
    originPort: quotation.origin,
  });
  for (const line of quotation.lines ?? [])
    createRecord(context, 'clearing_charge', { ...place, ...line, clearingJobId });
  recordsOf('clearing_quotation').update(context, quotationId, { clearingJobId, status: 'converted' });
  return jobs.get(context, clearingJobId);
}
