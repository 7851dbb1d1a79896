import { isInForce } from '#contract/accounting/document-status.ts';
import { documentTotals } from '#contract/accounting/document-totals.ts';
import type { AccountingDocument, DocumentInput, DocumentLine, LineInput } from '#contract/accounting/document.ts';
import { fiscalState } from '#contract/accounting/fiscal-state.ts';
import { inBoth, readIn } from '#contract/both-languages.ts';
import { isBilled } from '#contract/fleet/clearing/charge-rules.ts';
import type { ClearingCharge } from '#contract/fleet/clearing/clearing-records.ts';
import { type FleetRecord, type RecordType, recordId as idOf } from '#contract/fleet/record-types.ts';
import type { InvoiceOutcome, RecordRef } from '#contract/fleet/register-requests.ts';
import { BASE_CURRENCY, inShillings, roundMoney, sumBy } from '#contract/money.ts';
import type { Words } from '#contract/wording.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { updateDocument } from '#server/accounting/documents/save-document.ts';
import { lineWithVatIncluded } from '#server/accounting/documents/vat-included.ts';
import { transactionLock } from '#server/ledger/transaction-lock.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { linkedDocument, raiseDocument } from './fleet-books.ts';
import { type Billed, logActivity, moduleLinks, recordsOf } from './fleet-store.ts';
import { billedTo, namedIn } from './payers.ts';

/** A line of a record's invoice, which names the record or clearing charge that it charges. */
export type BilledLine = LineInput & { sourceRecordId: string };

type BilledInput = Omit<DocumentInput, 'lines'> & { lines: BilledLine[] };

export interface Bill {
  invoice: AccountingDocument;
  told: Billed;
}

/** The invoice that a record raised, unless it has since been voided, deleted or replaced. */
export function invoiceOf(context: TenantContext, ref: RecordRef): AccountingDocument | undefined {
  return linkedDocument(context, ref, 'invoice');
}

const linkTo = (context: TenantContext, { recordType, recordId }: RecordRef, { invoiceId }: AccountingDocument) =>
  moduleLinks.findBy(context, { recordType, recordId, targetModule: 'accounting', targetId: invoiceId });

/** The charges that a job's invoice may list. One with an invoice of its own is not among them. */
export function chargesOfJob(context: TenantContext, clearingJobId: string) {
  return recordsOf('clearing_charge')
    .list(context, { clearingJobId })
    .filter(({ chargeId: recordId }) => !invoiceOf(context, { recordType: 'clearing_charge', recordId }));
}

export function raiseInvoice(context: TenantContext, ref: RecordRef, input: BilledInput): AccountingDocument {
  const invoice = raiseDocument(context, ref, 'invoice', {
    documentType: 'invoice',
    status: 'sent',
    notes: '',
    ...input,
  });
  tell(context, ref, invoice);
  keepEarned(context, invoice);
  return invoice;
}

const EARNING = ['trip', 'rental_booking', 'rental_extra', 'damage_record'] as const;

/**
 * The reports count what a trip or a hire has earned as the books have it: an international trip is free of VAT, and some
 * of a price may be credited. A trip's price that is corrected in Accounting is its new income.
 */
export function keepEarned(context: TenantContext, invoice: AccountingDocument, before?: AccountingDocument): void {
  const { sourceRecordId: recordId = '', creditedAmount, totalAmount } = invoice;
  const recordType = EARNING.find((type) => recordsOf(type).find(context, recordId));
  if (!recordType || linkTo(context, { recordType, recordId }, invoice)?.status === 'void') return;
  const ownLines = ({ lines }: AccountingDocument) => lines.filter(({ sourceRecordId }) => sourceRecordId === recordId);
  const own = isInForce(invoice) ? ownLines(invoice) : [];
  const kept = creditedAmount > 0 ? 1 - creditedAmount / totalAmount : 1;
  const earnedAmount =
    own.length > 0 ? roundMoney(inShillings(sumBy(own, (line) => line.lineSubtotal) * kept, invoice)) : undefined;
  if (recordsOf(recordType).get(context, recordId).earnedAmount !== earnedAmount)
    recordsOf(recordType).update(context, recordId, { earnedAmount });

  if (recordType !== 'trip' || !before || own.length === 0) return;
  const priceOn = (document: AccountingDocument) =>
    roundMoney(
      inShillings(
        sumBy(ownLines(document), (line) => line.lineTotal),
        document,
      ),
    );
  const { incomeAmount = 0 } = recordsOf('trip').get(context, recordId);
  if (priceOn(before) === priceOn(invoice) || Math.abs(priceOn(invoice) - incomeAmount) < 1) return;
  recordsOf('trip').update(context, recordId, { incomeAmount: priceOn(invoice) });
  tell(context, { recordType, recordId }, invoice);
}

/**
 * A job's charges that came after the invoice are not among the `known` ones, and stay owed beside it. A new sum for the
 * whole job knows them all.
 */
function tell(context: TenantContext, ref: RecordRef, invoice: AccountingDocument, known?: readonly string[]): void {
  const link = linkTo(context, ref, invoice);
  if (!link) return;
  const named = invoice.lines.filter(({ sourceRecordId }) => sourceRecordId);
  const chargeIds =
    ref.recordType === 'clearing_job'
      ? chargesOfJob(context, ref.recordId)
          .filter(isBilled)
          .map(({ chargeId }) => chargeId)
          .filter((chargeId) => known?.includes(chargeId) ?? true)
      : [ref.recordId];
  moduleLinks.update(context, link.linkId, {
    billed: {
      prices: Object.fromEntries(
        named.map((line) => [line.sourceRecordId, roundMoney(inShillings(line.lineTotal, invoice))]),
      ),
      chargeIds,
      totalAmount: invoice.totalAmount,
    },
  });
}

/**
 * A record's invoice, and what it was last told. Invoices from before kept no note of that: their lines are known by
 * their words, as the records had them `before` the change that is being made.
 */
export function billOf(context: TenantContext, ref: RecordRef, before?: ClearingCharge): Bill | undefined {
  const invoice = invoiceOf(context, ref);
  if (!invoice) return undefined;
  const told = linkTo(context, ref, invoice)?.billed;
  if (told) return { invoice, told };
  const charges =
    ref.recordType === 'clearing_job'
      ? chargesOfJob(context, ref.recordId)
          .filter(({ createdAt }) => createdAt <= (invoice.createdAt ?? ''))
          .map((charge) => (charge.chargeId === before?.chargeId ? before : charge))
          .filter(isBilled)
      : [];
  const prices: Billed['prices'] = {};
  const lines = invoice.lines.map((line): DocumentLine => {
    const charge = charges.find(({ chargeId, chargeName }) => chargeName === line.description && !(chargeId in prices));
    const sourceRecordId = charge?.chargeId ?? (ref.recordId in prices ? undefined : ref.recordId);
    if (sourceRecordId) prices[sourceRecordId] = line.lineTotal;
    return { ...line, sourceRecordId };
  });
  const chargeIds = ref.recordType === 'clearing_job' ? charges.map(({ chargeId }) => chargeId) : [ref.recordId];
  return { invoice: { ...invoice, lines }, told: { prices, chargeIds, totalAmount: invoice.totalAmount } };
}

/** A charge that an agreed sum for the whole job includes has no line and no price of its own. */
export const isWithinAgreed = (
  { chargeIds, prices }: Billed,
  { chargeId }: Pick<ClearingCharge, 'chargeId'>,
): boolean => chargeIds.includes(chargeId) && !(chargeId in prices);

/** Adds a notice to the activity of each of these records. The page shows it after the save that led to it. */
function notice(context: TenantContext, refs: readonly RecordRef[], words: Words): void {
  for (const ref of refs) logActivity(context, ref, 'invoice_unchanged', inBoth(words));
}

const keepsAmount = ({ referenceNumber }: AccountingDocument): Words => [
  `${referenceNumber} keeps its amount. Correct it in Accounting.`,
  `${referenceNumber} inabaki na kiasi chake. Irekebishe kwenye Uhasibu.`,
];

/** A new charge of a job can still have an invoice of its own. */
const billedAlone = ({ referenceNumber }: AccountingDocument): Words => [
  `${referenceNumber} can no longer change. Open the new charge, and choose “Request invoice” there.`,
  `${referenceNumber} haiwezi kubadilishwa tena. Fungua tozo mpya, na uchague “Omba ankara” hapo.`,
];

function lacksThis(context: TenantContext, ref: RecordRef, { referenceNumber }: AccountingDocument): Words {
  const job = ref.recordType === 'clearing_job' && recordsOf('clearing_job').find(context, ref.recordId)?.jobNumber;
  return job
    ? [
        `${referenceNumber} does not have this yet. “Request invoice” on the job ${job} adds it.`,
        `${referenceNumber} bado haina mabadiliko haya. “Omba ankara” kwenye kazi ${job} itayaongeza.`,
      ]
    : [
        `${referenceNumber} does not have this yet. “Request invoice” adds it.`,
        `${referenceNumber} bado haina mabadiliko haya. “Omba ankara” itayaongeza.`,
      ];
}

/** What was credited, filed with TRA or closed with its month is changed in Accounting alone. */
export function isFixed(context: TenantContext, invoice: AccountingDocument): boolean {
  const isLocked = invoice.issueDate < transactionLock.read(context).date;
  return isLocked || invoice.creditedAmount > 0 || fiscalState(invoice) === 'submitted';
}

/** One that went to the wrong customer, and can't be voided any more, is credited in full. Its record is then billed anew. */
export const isTakenBack = ({ paidAmount, creditedAmount, totalAmount }: AccountingDocument): boolean =>
  paidAmount === 0 && totalAmount > 0 && creditedAmount >= totalAmount;

const isNothing = (amount: number) => Math.abs(amount) < 1;

/** What an invoice charges beyond each of these prices. */
const surplusOn = (invoice: AccountingDocument, prices: Readonly<Record<string, number>>): number[] =>
  Object.entries(prices).map(([id, price]) => {
    const lines = invoice.lines.filter(({ sourceRecordId }) => sourceRecordId === id);
    const charged = sumBy(lines, (line) => line.lineTotal);
    return inShillings(charged, invoice) - price;
  });

/** Whether an invoice charges each of these prices. One that was credited in full charges nothing. */
const hasEachPrice = (invoice: AccountingDocument, prices: Readonly<Record<string, number>>): boolean =>
  invoice.creditedAmount < invoice.totalAmount && surplusOn(invoice, prices).every(isNothing);

/** The same, or as much in all once what was credited on it is taken off. */
const hasPrices = (invoice: AccountingDocument, prices: Readonly<Record<string, number>>): boolean =>
  hasEachPrice(invoice, prices) ||
  isNothing(sumBy(surplusOn(invoice, prices), (one) => one) - inShillings(invoice.creditedAmount, invoice));

/** The invoice with these prices, or nothing where Accounting has edited such a line, or where more has been paid. */
function repriced(
  context: TenantContext,
  { invoice, told }: Bill,
  prices: Readonly<Record<string, number>>,
  added: readonly LineInput[] = [],
  terms: Partial<Pick<LineInput, 'accountCode' | 'taxRate'>> = {},
): LineInput[] | undefined {
  const kept = invoice.lines.flatMap((line): LineInput[] => {
    const price = prices[line.sourceRecordId ?? ''];
    if (price === undefined) return [line];
    const restated = { ...line, ...terms, unitPrice: price / line.quantity };
    return price > 0 ? [lineWithVatIncluded(restated, restated.taxRate)] : [];
  });
  const isAsTold = Object.keys(prices).every((id) => {
    const lines = invoice.lines.filter(({ sourceRecordId }) => sourceRecordId === id);
    return lines.length === (told.prices[id] === undefined ? 0 : 1) && lines[0]?.lineTotal === told.prices[id];
  });
  const lines = [...kept, ...added];
  const canFollow = isAsTold && invoice.currencyCode === BASE_CURRENCY && !isFixed(context, invoice);
  return canFollow && documentTotals(lines).totalAmount >= invoice.paidAmount ? lines : undefined;
}

function rewrite(
  context: TenantContext,
  ref: RecordRef,
  invoice: AccountingDocument,
  lines: LineInput[],
  known?: readonly string[],
) {
  const after = updateDocument(context, invoice, lines.length > 0 ? { lines } : { status: 'voided' });
  tell(context, ref, after, known);
  return after;
}

interface NewPrice {
  /** The clearing charge that it belongs to, if not the record itself. */
  charge?: ClearingCharge;
  before?: ClearingCharge | undefined;
  from: number;
  to: number;
  /** The account and the VAT of its line, where these have changed. */
  terms?: Pick<LineInput, 'accountCode' | 'taxRate'> | undefined;
}

/**
 * An invoice that nobody has paid follows a price that is changed after it was raised. What any other still lacks is said
 * in the record's activity, with the way on.
 */
export function followPrice(
  context: TenantContext,
  ref: RecordRef,
  { charge, before, from, to, terms }: NewPrice,
): void {
  const bill = (from !== to || terms) && billOf(context, ref, before);
  if (!bill) return;
  const { invoice, told } = bill;
  const { prices } = told;
  const id = charge?.chargeId ?? ref.recordId;
  const places = charge ? [ref, { recordType: 'clearing_charge', recordId: id } as const] : [ref];
  const others = charge ? 0 : sumBy(Object.entries(prices), ([key, price]) => (key === id ? 0 : price));
  const price = roundMoney(Math.max(to - others, 0));
  const isOnTerms = invoice.lines.every(
    (line) => line.sourceRecordId !== id || (line.taxRate === terms?.taxRate && line.accountCode === terms.accountCode),
  );
  if ((!terms || isOnTerms) && hasPrices(invoice, { [id]: price })) return;
  if (!(id in prices)) {
    if (from === to) return;
    const words = charge && isFixed(context, invoice) ? billedAlone(invoice) : lacksThis(context, ref, invoice);
    if (!charge || !isWithinAgreed(told, charge)) notice(context, places, words);
    return;
  }
  const lines = repriced(context, bill, { [id]: price }, [], terms);
  if (!lines) notice(context, places, isTakenBack(invoice) ? lacksThis(context, ref, invoice) : keepsAmount(invoice));
  else if (invoice.paidAmount > 0 && from !== to) notice(context, places, lacksThis(context, ref, invoice));
  else rewrite(context, ref, invoice, lines, charge && told.chargeIds);
}

const INVOICED_WITH: Partial<Record<RecordType, readonly RecordType[]>> = {
  rental_booking: ['rental_extra', 'damage_record'],
  clearing_job: ['clearing_charge'],
};

/** The records whose invoices go to the customer whom this one names. */
function billedWith(context: TenantContext, { recordType, recordId }: RecordRef): RecordRef[] {
  const parent = recordType === 'rental_booking' ? { bookingId: recordId } : { clearingJobId: recordId };
  const parts = (INVOICED_WITH[recordType] ?? []).flatMap((type) =>
    recordsOf(type)
      .list(context, parent)
      .map((record) => ({ recordType: type, recordId: idOf(record, type) })),
  );
  return [{ recordType, recordId }, ...parts];
}

/** What the customer still owes for a record and its parts: for a booking, its extras and its damage. */
export function openInvoices(context: TenantContext, ref: RecordRef): AccountingDocument[] {
  return billedWith(context, ref)
    .flatMap((one) => invoiceOf(context, one) ?? [])
    .filter((invoice) => isInForce(invoice) && invoice.outstandingAmount > 0);
}

interface OfBooking {
  status?: string | undefined;
  bookingId?: string;
  totalAmount?: number;
  customerChargeAmount?: number;
}

/**
 * An extra or a damage has an invoice of its own, which is easily forgotten once its booking's has gone out: also where it
 * is priced later, moved there from another booking, or no longer waived.
 */
export function tellOfUnbilled(context: TenantContext, ref: RecordRef, part: OfBooking, before?: OfBooking): void {
  const isOwed = ({ status, totalAmount = 0, customerChargeAmount = totalAmount }: OfBooking) =>
    status !== 'waived' && customerChargeAmount > 0;
  const isNews = isOwed(part) && !(before && isOwed(before) && before.bookingId === part.bookingId);
  const booking = isNews && !invoiceOf(context, ref) && recordsOf('rental_booking').find(context, part.bookingId);
  const invoice = booking && invoiceOf(context, { recordType: 'rental_booking', recordId: booking.bookingId });
  if (!invoice) return;
  const [{ referenceNumber }, { bookingNumber }] = [invoice, booking];
  notice(
    context,
    [ref],
    [
      `${referenceNumber} does not have this. “Request invoice” on the booking ${bookingNumber} bills it.`,
      `${referenceNumber} haina kiasi hiki. “Omba ankara” kwenye ukodishaji ${bookingNumber} itakitoza.`,
    ],
  );
}

/**
 * What was cancelled or waived is no longer owed. Where money or papers stand against that, the activity says so. Damage or
 * storage may be due all the same, so the invoices of a record's parts stay, and are named there too.
 */
export function dropInvoice(context: TenantContext, ref: RecordRef): void {
  const own = invoiceOf(context, ref);
  for (const { invoiceId, referenceNumber } of openInvoices(context, ref))
    if (invoiceId !== own?.invoiceId)
      notice(
        context,
        [ref],
        [
          `${referenceNumber} is still owed. If it is not due, credit it in Accounting.`,
          `${referenceNumber} bado inadaiwa. Kama haistahili kulipwa, iwekee krediti kwenye Uhasibu.`,
        ],
      );
  if (own) dropOwn(context, ref, own);
  tellOfCharges(context, ref);
}

function dropOwn(context: TenantContext, ref: RecordRef, own: AccountingDocument): void {
  const { referenceNumber, paidAmount, creditedAmount, totalAmount } = own;
  if (paidAmount === 0 && !isFixed(context, own)) updateDocument(context, own, { status: 'voided' });
  else if (creditedAmount < totalAmount)
    notice(
      context,
      [ref],
      [
        `${referenceNumber} still stands. Credit it in Accounting.`,
        `${referenceNumber} bado ipo. Iwekee krediti kwenye Uhasibu.`,
      ],
    );
}

/** Work may have been done before its job was cancelled, so its charges stay on the client's account until they go too. */
function tellOfCharges(context: TenantContext, ref: RecordRef): void {
  if (ref.recordType !== 'clearing_job' || invoiceOf(context, ref)) return;
  const standing = chargesOfJob(context, ref.recordId).filter(isBilled);
  const left = sumBy(standing, (charge) => charge.totalAmount).toLocaleString('en-US');
  if (standing.length > 0)
    notice(
      context,
      [ref],
      [
        `Charges of TSh ${left} stay on the client’s account. Cancel those that are not due.`,
        `Tozo za TSh ${left} zinabaki kwenye akaunti ya mteja. Ghairi zisizostahili kulipwa.`,
      ],
    );
}

/** What came before there was an invoice, and is held for the customer. */
function moneyHeldWith(
  context: TenantContext,
  { recordType, recordId }: RecordRef,
): readonly { advanceId?: string | undefined }[] {
  if (recordType === 'trip') return recordsOf('driver_float').list(context, { tripId: recordId });
  if (recordType === 'rental_booking') return recordsOf('rental_deposit').list(context, { bookingId: recordId });
  if (recordType === 'clearing_job') return recordsOf('client_ledger_entry').list(context, { clearingJobId: recordId });
  return [];
}

/** An invoice that nobody has paid follows the customer too, and so does money that has not been used. */
export function followCustomer(context: TenantContext, ref: RecordRef, before: FleetRecord, after: FleetRecord): void {
  const [was, is] = [namedIn(context, before), namedIn(context, after)];
  if (!(is.customerId || is.customerName)) return;
  if (was.customerId === is.customerId && was.customerName === is.customerName) return;
  const payer = billedTo(context, ref, is);
  for (const one of billedWith(context, ref)) {
    const invoice = invoiceOf(context, one);
    if (!invoice) continue;
    const { referenceNumber, customerId, customerName } = invoice;
    if (invoice.paidAmount === 0 && !isFixed(context, invoice)) updateDocument(context, invoice, payer);
    else if (payer.customerId ? payer.customerId !== customerId : payer.customerName !== customerName)
      notice(
        context,
        [ref],
        isTakenBack(invoice)
          ? lacksThis(context, one, invoice)
          : [
              `${referenceNumber} stays with ${readIn('en', customerName)}. Correct it in Accounting.`,
              `${referenceNumber} inabaki kwa ${readIn('sw', customerName)}. Irekebishe kwenye Uhasibu.`,
            ],
      );
  }
  for (const { advanceId } of moneyHeldWith(context, ref)) {
    const advance = documents.find(context, advanceId);
    if (advance?.paidAmount === 0 && isInForce(advance) && !isFixed(context, advance))
      updateDocument(context, advance, payer);
  }
}

/** Raises the invoice of a record, or brings the one that it has up to date, as an edit in Accounting does. */
export function bill(
  context: TenantContext,
  ref: RecordRef,
  { lines, ...input }: BilledInput,
): { invoice: AccountingDocument; outcome: InvoiceOutcome } {
  const known = billOf(context, ref);
  if (!known) return { invoice: raiseInvoice(context, ref, { ...input, lines }), outcome: 'raised' };
  const { invoice, told } = known;
  if (isTakenBack(invoice)) {
    moduleLinks.update(context, linkTo(context, ref, invoice)?.linkId ?? '', { status: 'void' });
    return { invoice: raiseInvoice(context, ref, { ...input, lines }), outcome: 'raised' };
  }
  const wanted = Object.fromEntries(lines.map((line) => [line.sourceRecordId, documentTotals([line]).totalAmount]));
  const changed = Object.keys({ ...told.prices, ...wanted }).filter((id) => wanted[id] !== told.prices[id]);
  const prices = Object.fromEntries(changed.map((id) => [id, wanted[id] ?? 0]));
  if (hasEachPrice(invoice, prices)) return { invoice, outcome: 'unchanged' };
  const added = lines.filter(({ sourceRecordId }) => told.prices[sourceRecordId] === undefined);
  // An amount may have moved between its charges, or a new charge may have replaced another.
  const followed = repriced(context, known, prices, added);
  if (!followed) {
    const isNewCharge =
      isFixed(context, invoice) &&
      added.some(
        ({ sourceRecordId: id }) => !told.chargeIds.includes(id) && recordsOf('clearing_charge').find(context, id),
      );
    if (!isNewCharge && hasPrices(invoice, prices)) return { invoice, outcome: 'unchanged' };
    refuse(409, 'invoice_kept', isNewCharge ? billedAlone(invoice) : keepsAmount(invoice));
  }
  return { invoice: rewrite(context, ref, invoice, followed), outcome: 'updated' };
}
