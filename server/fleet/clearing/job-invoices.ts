/*
 * Decides what a clearing invoice may hold, and brings its later changes back to the client's
 * ledger. requireBilledOnce keeps a charge from being on two invoices, and withTax turns the
 * requested lines into lines with the right account and VAT. After that, the handler registered at
 * the end takes over: for an invoice it updates the adjustment and the payment credit, and for an
 * advance the held payment.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, LineInput } from '#contract/accounting/document.ts';
import { isBilled } from '#contract/fleet/clearing/charge-rules.ts';
import type { ChargeHead, ClearingCharge } from '#contract/fleet/clearing/clearing-records.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import type { RecordRef } from '#contract/fleet/register-requests.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { lineWithVatIncluded } from '#server/accounting/documents/vat-included.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { moduleLinks, recordsOf } from '../fleet-store.ts';
import { type BilledLine, billOf, chargesOfJob, invoiceOf, keepEarned } from '../record-invoices.ts';
import { followInvoice, lineTerms } from './client-account.ts';
import { followHeldPayment, newlyPaid } from './client-money.ts';

const ledger = recordsOf('client_ledger_entry');
const charges = recordsOf('clearing_charge');

const ofJob = (clearingJobId = ''): RecordRef => ({ recordType: 'clearing_job', recordId: clearingJobId });
const ofCharge = ({ chargeId }: RecordOf<'clearing_charge'>): RecordRef => ({
  recordType: 'clearing_charge',
  recordId: chargeId,
});

/** A job's invoice holds all of its charges so far, so none of them may be on an invoice of its own as well. */
export function requireBilledOnce(context: TenantContext, { recordType, recordId }: RecordRef): void {
  // Looks for single invoices only while the job has none. Once it has one, later charges may be
  // invoiced singly beside it.
  if (recordType === 'clearing_job' && !invoiceOf(context, ofJob(recordId))) {
    const single = charges.list(context, { clearingJobId: recordId }).find((one) => invoiceOf(context, ofCharge(one)));
    if (single)
      refuse(409, 'charge_invoiced', [
        `“${single.chargeName}” has its own invoice. Invoice the other charges singly too.`,
        `“${single.chargeName}” ina ankara yake. Toa ankara za tozo nyingine moja moja pia.`,
      ]);
  }
  if (recordType === 'clearing_charge') {
    const charge = charges.get(context, recordId);
    const whole = billOf(context, ofJob(charge.clearingJobId));
    // The bill's list of charges decides, not the job alone, so a charge that came after the job's
    // invoice passes.
    if (whole?.told.chargeIds.includes(recordId)) {
      const { referenceNumber } = whole.invoice;
      refuse(409, 'job_invoiced', [
        `This charge is already on ${referenceNumber}, the invoice of its job.`,
        `Tozo hii tayari iko kwenye ${referenceNumber}, ankara ya kazi yake.`,
      ]);
    }
  }
}

/**
 * Prices are agreed with their VAT, but not every clearing charge bears it. So a job's invoice lists the charges,
 * unless another amount was agreed for the whole.
 */
export function withTax(
  context: TenantContext,
  { recordType, recordId }: RecordRef,
  lines: Omit<LineInput, 'taxRate'>[],
): BilledLine[] {
  // The price already includes VAT, so the tax is taken out of it and not added. The account is
  // set only if the terms name one, so the line otherwise keeps its own.
  const taxed = (line: Omit<LineInput, 'taxRate'>, sourceRecordId: string, charge?: ChargeHead) => {
    const { accountCode, taxRate } = lineTerms(context, charge);
    return { ...lineWithVatIncluded({ ...line, ...(accountCode && { accountCode }) }, taxRate), sourceRecordId };
  };
  const charge = recordType === 'clearing_charge' ? charges.get(context, recordId) : undefined;
  // The first line carries the record's id as its source, and the following ones add their place,
  // such as the id with “:1”, which keeps them distinct.
  const plain = lines.map((line, place) => taxed(line, place === 0 ? recordId : `${recordId}:${place}`, charge));
  if (recordType !== 'clearing_job') return plain;

  const listed = (one: ClearingCharge) =>
    taxed({ description: one.chargeName ?? '', quantity: 1, unitPrice: one.totalAmount ?? 0 }, one.chargeId, one);
  const totalOf = (some: readonly ClearingCharge[]) => sumBy(some, ({ totalAmount }) => totalAmount);
  const billed = charges.list(context, { clearingJobId: recordId }).filter(isBilled);
  const onThisOne = chargesOfJob(context, recordId).filter(isBilled);
  // Compares the request with all billed charges. Charges of 118,000 and 382,000 match a request
  // for 500,000 and are listed one by one, each with its own tax.
  const isWhole = totalOf(billed) === sumBy(lines, ({ quantity, unitPrice }) => quantity * unitPrice);
  if (onThisOne.length > 0 && isWhole) return onThisOne.map(listed);
  // Of an agreed total, what was laid out for the client is no sale of the agency's.
  const [agreed, ...others] = lines;
  const passedOn = onThisOne.filter(({ chargeType }) => chargeType === 'disbursement');
  const invoicedSingly = totalOf(billed) - totalOf(onThisOne);
  // Takes off what is listed separately and what the job's own list of charges leaves out. Of
  // 5,000,000 agreed with 4,000,000 of disbursements, 1,000,000 is left as the agency's sale.
  const rest = agreed && roundMoney(agreed.quantity * agreed.unitPrice - totalOf(passedOn) - invoicedSingly);
  // Splitting needs a single requested line and a remainder above 0. Otherwise the lines go out as
  // requested, on the default terms.
  return others.length === 0 && rest && rest > 0
    ? [...passedOn.map(listed), taxed({ ...agreed, quantity: 1, unitPrice: rest }, recordId)]
    : plain;
}

/** What the client pays on an invoice in Accounting is one credit on their clearing account. */
function creditClient(context: TenantContext, invoice: AccountingDocument): void {
  const { invoiceId, referenceNumber } = invoice;
  const link = moduleLinks.findBy(context, { targetModule: 'accounting', targetType: 'invoice', targetId: invoiceId });
  const jobId =
    link?.recordType === 'clearing_charge'
      ? charges.find(context, link.recordId)?.clearingJobId
      : link?.recordType === 'clearing_job' && link.recordId;
  // An invoice that isn't linked to a clearing job or charge finds no job, and is left alone.
  const job = recordsOf('clearing_job').find(context, jobId || undefined);
  if (!job) return;
  const { clearingJobId, clientName, branchId, locationId } = job;
  // An invoice that is no longer in force gives 0, which voids its credit below. Once it is in
  // force again, the same entry is posted again.
  const creditAmount = isInForce(invoice) ? newlyPaid(context, invoice) : 0;
  // Passes on the invoice at hand, so the adjustment is worked out from the state that was just
  // saved.
  if (link) followInvoice(context, link, invoice);
  const known = ledger.findBy(context, { invoiceId, entryType: 'payment' });
  const status = creditAmount > 0 ? 'posted' : 'void';
  // The credit holds the sum of the payments, not the last one: 200,000 and then 300,000 make one
  // entry of 500,000. Its date stays that of the payment which opened it.
  if (known) ledger.update(context, known.ledgerEntryId, { creditAmount, status });
  else if (creditAmount > 0)
    ledger.insert(context, {
      invoiceId,
      clearingJobId,
      clientName,
      branchId,
      locationId,
      reference: referenceNumber,
      entryType: 'payment',
      entryDate: invoice.payments.at(-1)?.paymentDate,
      creditAmount,
      status,
    });
}

// Credit notes and refunds have no branch of their own. They count through the creditedAmount of
// their invoice, and through the refunds that followHeldPayment adds up for an advance.
followDocumentsOf('tarvolt360', (context, before, after) => {
  if (after.documentType === 'invoice') {
    creditClient(context, after);
    keepEarned(context, after, before);
  }
  if (after.documentType === 'customer_advance') followHeldPayment(context, after);
});
