/*
 * Keeps what a client owes on a clearing job in step with the job's charges and invoices. For a
 * saved charge, debitClient writes the ledger debit, then the job's amount, then passes the price
 * on to the invoices, and last calls followInvoice, which books what invoice and charges differ
 * by. followInvoice has to come last, because it compares the invoice as it stands after the price
 * change. Entries typed by hand pass checkEntry, which keeps them apart from those that follow a
 * charge or an invoice. convertQuotation is the way in from a quotation, and makes the job and its
 * charges.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import { today } from '#contract/calendar-day.ts';
import { headAmount, isBilled } from '#contract/fleet/clearing/charge-rules.ts';
import type { ChargeHead, ClearingCharge, ClientLedgerEntry } from '#contract/fleet/clearing/clearing-records.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import type { RecordRef } from '#contract/fleet/register-requests.ts';
import { PAID_FOR_CLIENTS } from '#contract/ledger/standard-accounts.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { vatRateOf } from '#server/accounting/documents/vat-included.ts';
import { ownAccount } from '#server/ledger/accounts.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { requireUnchanged } from '../fixed-fields.ts';
import { recordsOf } from '../fleet-store.ts';
import { type Bill, billOf, chargesOfJob, followPrice, invoiceOf, isWithinAgreed } from '../record-invoices.ts';
import { createRecord } from '../register.ts';

const jobs = recordsOf('clearing_job');
const ledger = recordsOf('client_ledger_entry');

/** Holds what the agency laid out for its clients: their invoices credit it, and the suppliers' bills debit it. */
export const paidForClients = (context: TenantContext) => ownAccount(context, PAID_FOR_CLIENTS, 1460);

/** What was laid out for a client is no sale of the agency's, and not every charge bears VAT. */
export function lineTerms(
  context: TenantContext,
  { taxTreatment = 'vatable', chargeType }: ChargeHead = {},
): { accountCode: string | undefined; taxRate: number } {
  // Without a charge, as for a sum agreed for a whole job, the defaults give no account and the
  // company's VAT rate. The two terms are independent: a disbursement goes to the clients'
  // account, but bears VAT unless its taxTreatment says otherwise.
  return {
    accountCode: chargeType === 'disbursement' ? paidForClients(context) : undefined,
    taxRate: taxTreatment === 'vatable' ? vatRateOf(context) : 0,
  };
}

/**
 * A charge that isn't billed counts as 0, so cancelling one reads as a price that falls to
 * nothing.
 */
const billedAmount = (charge: ClearingCharge) => (isBilled(charge) ? (charge.totalAmount ?? 0) : 0);

/**
 * With a unitAmount the total is worked out anew and replaces the one on the charge. Without one,
 * the total that is there stands, or 0.
 */
export function priceCharge(charge: ClearingCharge): Partial<ClearingCharge> {
  return {
    chargeType: charge.chargeType ?? 'revenue',
    totalAmount: charge.unitAmount === undefined ? (charge.totalAmount ?? 0) : headAmount(charge),
  };
}

/**
 * A job's charge follows its billed lines, unless another amount was agreed and typed. What comes on top of an agreed sum
 * after its invoice raises it.
 */
function followBilledTotal(context: TenantContext, charge: ClearingCharge, before: ClearingCharge | undefined): void {
  const billedOn = (jobId: string | undefined, all: ClearingCharge[]) =>
    roundMoney(
      sumBy(
        all.filter((one) => one.clearingJobId === jobId && isBilled(one)),
        (one) => one.totalAmount,
      ),
    );
  // A charge that moved changes two jobs: the one it left loses it, and the one it joined gains
  // it. The set makes that one pass where both are the same.
  for (const clearingJobId of new Set([charge.clearingJobId, before?.clearingJobId])) {
    const job = jobs.find(context, clearingJobId);
    if (!job) continue;
    // The charge is taken out of the stored list and put back by hand, once as it was and once as
    // it is, so the sums don't depend on which state the store holds.
    const others = recordsOf('clearing_charge')
      .list(context, { clearingJobId })
      .filter(({ chargeId }) => chargeId !== charge.chargeId);
    const earlier = billedOn(clearingJobId, before ? [...others, before] : others);
    const { chargeAmount = 0 } = job;
    // An amount counts as typed if it isn't 0 and differs from the billed total before this
    // change. A job at 500,000 with charges of 500,000 follows a new charge of 80,000 to 580,000,
    // while one agreed at 500,000 with charges of 90,000 stays.
    const isTyped = chargeAmount !== 0 && chargeAmount !== earlier;
    const total = billedOn(clearingJobId, [...others, charge]);
    const told = billOf(context, { recordType: 'clearing_job', recordId: job.clearingJobId }, before)?.told;
    // Applies only where the invoice was priced for the job as a whole. With 500,000 agreed and
    // 90,000 of charges, a later charge of 50,000 takes the billed total to 140,000, and the job
    // to 500,000 + 140,000 − 90,000 = 550,000.
    const isOnTop = told && job.clearingJobId in told.prices && !isWithinAgreed(told, charge);
    if (!isTyped) jobs.update(context, job.clearingJobId, { chargeAmount: total });
    else if (isOnTop)
      jobs.update(context, job.clearingJobId, { chargeAmount: roundMoney(chargeAmount + total - earlier) });
  }
}

/**
 * What the client owes beyond an invoice: charges that came after it, and what its own rose by, as far as Accounting hasn't
 * added them. An amount that moved from one of its charges to another is paid for, unless that was credited.
 */
function notYetInvoiced({ told, invoice }: Bill, charges: readonly ClearingCharge[]): number {
  const { prices, chargeIds, totalAmount } = told;
  const priced = charges.filter((charge) => !isWithinAgreed(told, charge));
  const later = sumBy(priced, (charge) => (charge.chargeId in prices ? 0 : charge.totalAmount));
  const amounts = new Map(charges.map((charge) => [charge.chargeId, charge.totalAmount ?? 0]));
  // Takes the ids on the bill together with those of today's charges, so a charge that was
  // cancelled since counts as a fall of its full price. Ids without a price on the bill give 0
  // here, as the sum of later charges has them.
  const changes = [...new Set([...chargeIds, ...amounts.keys()])].map((id) =>
    id in prices ? (amounts.get(id) ?? 0) - (prices[id] ?? 0) : 0,
  );
  const rose = sumBy(changes, (change) => Math.max(change, 0));
  const fell = sumBy(changes, (change) => Math.max(-change, 0));
  // A rise is owed only as far as no fall pays for it, and a fall that was credited pays for
  // nothing. If one charge rises by 30,000 and another falls by 20,000, 10,000 is owed, but 30,000
  // once the 20,000 has been credited.
  const beyond = later + Math.max(rose - Math.max(fell - invoice.creditedAmount, 0), 0);
  // What the invoice's own total has grown by since is on it already, and comes off.
  return Math.max(beyond - Math.max(invoice.totalAmount - totalAmount, 0), 0);
}

/**
 * The client owes what the invoice says, and the charges that it lacks. Where that differs from all charges, as after a
 * credit, a new price in Accounting, or a sum that was agreed for the whole job, one entry makes up the difference.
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
  const charges = (
    ref.recordType === 'clearing_job'
      ? chargesOfJob(context, ref.recordId)
      : [recordsOf('clearing_charge').get(context, ref.recordId)]
  ).filter(isBilled);
  const current = billOf(context, ref);
  // Counts only if the invoice is in force and is still the record's current one. Otherwise the
  // difference is 0, and an adjustment made earlier is voided.
  const told = isInForce(invoice) && current?.invoice.invoiceId === invoice.invoiceId && current.told;
  // The invoice may also have a payment entry under the same invoiceId, which must not be
  // overwritten here.
  const known = ledger.list(context, { invoiceId }).find(({ entryType }) => entryType !== 'payment');
  // With 500,000 invoiced and 80,000 of charges, the entry debits 420,000. With 100,000 credited
  // on an invoice that equals its charges, the result is −100,000 and becomes a credit.
  const difference = told
    ? roundMoney(
        totalAmount -
          creditedAmount +
          notYetInvoiced({ told, invoice }, charges) -
          sumBy(charges, (charge) => charge.totalAmount),
      )
    : 0;
  // An existing entry is still updated when the difference is 0, which voids it. The same entry is
  // posted again if a difference comes back.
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
  // The entry date is set on insertion only, so later changes don't move the entry to another day.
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
  // A charge that stops being billed keeps its entry with the status void, and gets it back as
  // posted when it is billed again. One that was never billed gets none.
  if (known) ledger.update(context, known.ledgerEntryId, entry);
  else if (isBilled(charge)) ledger.insert(context, { ...entry, entryDate: today() });
  // For a job of former days, which may not have opened it.
  if (charge.chargeType === 'disbursement') paidForClients(context);
  followBilledTotal(context, charge, before);
  const job = { recordType: 'clearing_job', recordId: clearingJobId } as const;
  const earlierJob = { recordType: 'clearing_job', recordId: before?.clearingJobId ?? clearingJobId } as const;
  const isMoved = earlierJob.recordId !== clearingJobId;
  const from = before ? billedAmount(before) : 0;
  const ownInvoice = { recordType: 'clearing_charge', recordId: chargeId } as const;
  const to = billedAmount(charge);
  const isOtherwise =
    before && (before.chargeType !== charge.chargeType || before.taxTreatment !== charge.taxTreatment);
  // Terms are passed on only when the type or tax treatment changed and there is still an amount
  // to bill.
  const terms = isOtherwise && to > 0 ? lineTerms(context, charge) : undefined;
  if (invoiceOf(context, ownInvoice)) {
    // The same amount is given as from and to, so on a charge's own invoice only the terms are
    // passed on. A new price shows in the charge's debit.
    if (from > 0) followPrice(context, ownInvoice, { from, to: from, terms });
  } else {
    // A move is a fall to 0 on the job that it left and a rise from 0 on the job that it joined.
    if (isMoved) followPrice(context, earlierJob, { charge, before, from, to: 0 });
    followPrice(context, job, { charge, before, from: isMoved ? 0 : from, to, terms });
  }
  if (isMoved) followInvoice(context, earlierJob);
  followInvoice(context, job);
  followInvoice(context, { recordType: 'clearing_charge', recordId: chargeId });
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
  // The payment is held in Accounting as an advance made from these very fields, so changing them
  // here would leave the two apart.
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
    // Void is final for a held payment: holdPayment makes an advance for new entries only, so a
    // revived one would have no money behind it.
    if (before.status === 'void') requireUnchanged(entry, before, ['status']);
  }
  // Refuses an entry with both sides filled, and one with neither. Zero counts as not filled.
  if (!entry.debitAmount === !entry.creditAmount)
    refuse(400, 'amount_required', ['Enter either a debit or a credit.', 'Weka debiti au krediti, si zote mbili.']);
  if (entry.entryType === 'payment' && entry.debitAmount)
    refuse(400, 'payment_is_credit', ['A payment is entered as a credit.', 'Malipo huwekwa kama krediti.']);
  const invoice = invoiceOf(context, { recordType: 'clearing_job', recordId: entry.clearingJobId ?? '' });
  // Only new payments are sent to Accounting, and only while the job's invoice has something
  // outstanding. Before there is an invoice, or once it is paid, the entry is accepted.
  if (!before && entry.entryType === 'payment' && invoice?.outstandingAmount)
    refuse(409, 'pay_on_invoice', [
      `Receive this payment in Accounting, on ${invoice.referenceNumber}. It is then credited here too.`,
      `Pokea malipo haya kwenye Uhasibu, kwenye ${invoice.referenceNumber}. Kisha yataingia hapa pia.`,
    ]);
  // The job's client takes precedence over a name typed on the entry.
  const clientName = jobs.find(context, entry.clearingJobId)?.clientName ?? entry.clientName;
  if (!clientName) refuse(400, 'client_required', ['Choose a job, or name the client.', 'Chagua kazi, au taja mteja.']);
  return { clientName, entryDate: entry.entryDate ?? today() };
}

/** Asked again, it answers with the job that it made the first time. */
export function convertQuotation(context: TenantContext, quotation: RecordOf<'clearing_quotation'>) {
  // Comes before the check for a rejection, so a quotation that has its job returns it whatever
  // its status is now.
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
  // The job has to exist first, as each charge refers to it. The line's own fields override the
  // quotation's branch and location, but not the job.
  for (const line of quotation.lines ?? [])
    createRecord(context, 'clearing_charge', { ...place, ...line, clearingJobId });
  recordsOf('clearing_quotation').update(context, quotationId, { clearingJobId, status: 'converted' });
  // Read again, because the charges have set the job's amount since it was created.
  return jobs.get(context, clearingJobId);
}
