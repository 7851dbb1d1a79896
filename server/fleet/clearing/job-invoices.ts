import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, LineInput } from '#contract/accounting/document.ts';
import type { ChargeHead, ClearingCharge } from '#contract/fleet/clearing/clearing-records.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import type { RecordRef } from '#contract/fleet/register-requests.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { lineWithVatIncluded, vatRateOf } from '#server/accounting/documents/vat-included.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { invoiceOf } from '../fleet-books.ts';
import { moduleLinks, recordsOf } from '../fleet-store.ts';
import { followInvoice, isBilled, paidForClients } from './client-account.ts';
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
    const whole = invoiceOf(context, ofJob(charge.clearingJobId));
    if (whole && (charge.createdAt ?? '') <= (whole.createdAt ?? ''))
      refuse(409, 'job_invoiced', [
        `This charge is already on ${whole.referenceNumber}, the invoice of its job.`,
        `Tozo hii tayari iko kwenye ${whole.referenceNumber}, ankara ya kazi yake.`,
      ]);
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
): LineInput[] {
  const standardRate = vatRateOf(context);
  const taxed = (line: Omit<LineInput, 'taxRate'>, { taxTreatment = 'vatable', chargeType }: ChargeHead = {}) =>
    lineWithVatIncluded(
      { ...line, ...(chargeType === 'disbursement' && { accountCode: paidForClients(context) }) },
      taxTreatment === 'vatable' ? standardRate : 0,
    );
  const billed =
    recordType === 'clearing_job' ? charges.list(context, { clearingJobId: recordId }).filter(isBilled) : [];
  const isWhole =
    sumBy(billed, ({ totalAmount }) => totalAmount) === sumBy(lines, ({ quantity, unitPrice }) => quantity * unitPrice);
  const listed = (charge: ClearingCharge) =>
    taxed({ description: charge.chargeName ?? '', quantity: 1, unitPrice: charge.totalAmount ?? 0 }, charge);
  const charge = recordType === 'clearing_charge' ? charges.get(context, recordId) : undefined;
  const passedOn = billed.filter(({ chargeType }) => chargeType === 'disbursement');
  if (billed.length > 0 && isWhole) return billed.map(listed);
  // Of an agreed total, what was laid out for the client is no sale of the agency's.
  const [agreed, ...others] = lines;
  const rest =
    agreed && roundMoney(agreed.quantity * agreed.unitPrice - sumBy(passedOn, ({ totalAmount }) => totalAmount));
  if (agreed && others.length === 0 && passedOn.length > 0 && rest && rest > 0)
    return [...passedOn.map(listed), taxed({ ...agreed, quantity: 1, unitPrice: rest })];
  return lines.map((line) => taxed(line, charge));
}

/** What the client pays on an invoice in Accounting is one credit on their clearing account. */
function creditClient(context: TenantContext, invoice: AccountingDocument): void {
  const { invoiceId, referenceNumber } = invoice;
  const link = moduleLinks.findBy(context, { targetModule: 'accounting', targetType: 'invoice', targetId: invoiceId });
  const jobId =
    link?.recordType === 'clearing_charge'
      ? charges.find(context, link.recordId)?.clearingJobId
      : link?.recordType === 'clearing_job' && link.recordId;
  const job = recordsOf('clearing_job').find(context, jobId || undefined);
  if (!job) return;
  const { clearingJobId, clientName, branchId, locationId } = job;
  const creditAmount = isInForce(invoice) ? newlyPaid(context, invoice) : 0;
  if (link) followInvoice(context, link, invoice);
  const known = ledger.findBy(context, { invoiceId, entryType: 'payment' });
  const status = creditAmount > 0 ? 'posted' : 'void';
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

followDocumentsOf('tarvolt360', (context, _before, after) => {
  if (after.documentType === 'invoice') creditClient(context, after);
  if (after.documentType === 'customer_advance') followHeldPayment(context, after);
});
