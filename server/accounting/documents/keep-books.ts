import { isDeepStrictEqual } from 'node:util';
import { isInForce, isPayable } from '#contract/accounting/document-status.ts';
import type { AccountingDocument, DocumentPayment, DocumentType } from '#contract/accounting/document.ts';
import { fiscalState } from '#contract/accounting/fiscal-state.ts';
import { drawingsOn, isSameParty, mayPayFor, refundable, restatedFor } from '#contract/accounting/held-money.ts';
import { holdingAccount, isRefund } from '#contract/accounting/holding-accounts.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import type { Words } from '#contract/wording.ts';
import { ensureStandardAccounts } from '#server/ledger/accounts.ts';
import {
  credit,
  debit,
  isPosted,
  type Posting,
  postEntry,
  replaceEntry,
  reverseEntries,
} from '#server/ledger/posting.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { postCreditExchange } from './credit-exchange.ts';
import { clearedBy, documentPosting, paymentPostings } from './document-postings.ts';
import { moveDocumentStock } from './document-stock.ts';
import { documents, withCurrentStatus } from './document-store.ts';

type Before = AccountingDocument | undefined;

const CREDITED_BY: Partial<Record<DocumentType, DocumentType>> = { invoice: 'credit_note', bill: 'vendor_credit' };

type Follower = (context: TenantContext, before: AccountingDocument, after: AccountingDocument) => void;

const followers = new Map<string | undefined, Follower>();

/** Lets the module that raised a document hear of every later change to it, and refuse one. None raised what was typed by hand. */
export function followDocumentsOf(sourceModule: string | undefined, follower: Follower): void {
  followers.set(sourceModule, follower);
}

type Observer = (context: TenantContext, document: AccountingDocument, before: Before) => void;

const observers: Observer[] = [];

/** Lets a module hear of every document's new state, whoever raised it, once its goods have moved. */
export function observeDocuments(observer: Observer): void {
  observers.push(observer);
}

function linkedTo(context: TenantContext, { invoiceId }: AccountingDocument, type: DocumentType | undefined) {
  if (!type) return [];
  return documents
    .list(context, { linkedDocumentId: invoiceId })
    .filter((linked) => linked.documentType === type && isInForce(linked));
}

export const creditsOn = (context: TenantContext, document: AccountingDocument) =>
  linkedTo(context, document, CREDITED_BY[document.documentType]);

/** The invoice or bill that this credit comes off. */
export function creditedBy(context: TenantContext, credit: AccountingDocument): AccountingDocument | undefined {
  const linked = documents.find(context, credit.linkedDocumentId);
  return linked && CREDITED_BY[linked.documentType] === credit.documentType ? linked : undefined;
}

function creditedAmount(context: TenantContext, document: AccountingDocument): number {
  return sumBy(creditsOn(context, document), (note) => restatedFor(document, note.totalAmount, note));
}

function paidAmount(context: TenantContext, document: AccountingDocument): number {
  if (!holdingAccount(document.documentType)) return sumBy(document.payments, clearedBy);
  const { invoiceId, linkedDocumentId, drawnBy = [] } = document;
  const named = [linkedDocumentId, ...drawnBy].flatMap((id) => documents.find(context, id) ?? []);
  const drawers = [...named, ...documents.list(context, { linkedDocumentId: invoiceId })];
  const distinct = [...new Map(drawers.map((drawer) => [drawer.invoiceId, drawer])).values()];
  return sumBy(drawingsOn(document, distinct), ({ amount }) => amount);
}

/** What is used or refunded must be there. A credit holds only what it leaves beyond the debt. */
function requireHeld(context: TenantContext, document: AccountingDocument, paid: number, credited: number): void {
  const { documentType, totalAmount, referenceNumber, currencyCode } = document;
  const isHolder = holdingAccount(documentType) !== undefined;
  const notes = isHolder ? [] : linkedTo(context, document, CREDITED_BY[documentType]);
  const held = isHolder ? totalAmount : Math.max(paid + credited - totalAmount, 0);
  // A credit in another currency may be off by one of its cents.
  const cents = sumBy(notes, (note) => (note.currencyCode === currencyCode ? 0 : restatedFor(document, 0.01, note)));
  const drawn = isHolder ? paid : sumBy(notes, (note) => restatedFor(document, note.paidAmount, note));
  if (roundMoney(drawn - held - cents) <= 0) return;
  const holder = isHolder ? referenceNumber : notes.map((note) => note.referenceNumber).join(', ');
  const amount = `${currencyCode} ${roundMoney(held).toLocaleString('en-US')}`;
  refuse(409, 'more_than_held', [
    `Only ${amount} would be left on ${holder}, and more than that has been used or refunded.`,
    `${holder} ingebaki na ${amount} tu, na zaidi ya hapo imeshatumika au kurudishwa.`,
  ]);
}

/** What credits the same document as this credit, and all that was paid or refunded from those. */
function creditsBeside(context: TenantContext, holder: AccountingDocument | undefined) {
  const credited = documents.find(context, holder?.linkedDocumentId);
  const creditType = credited && CREDITED_BY[credited.documentType];
  if (!credited || holder?.documentType !== creditType) return undefined;
  const credits = linkedTo(context, credited, creditType);
  const drawnBy = new Set(credits.flatMap((credit) => credit.drawnBy ?? []));
  return {
    credited,
    credits,
    drawers: [...drawnBy].flatMap((id) => documents.find(context, id) ?? []).filter(isInForce),
    refunds: credits.flatMap((credit) => linkedTo(context, credit, 'expense')),
  };
}

/** What a credit still holds of the tax that was withheld. It is used first, so that the cash can be given back. */
export function taxHeldBy(context: TenantContext, holder: AccountingDocument): number {
  const beside = creditsBeside(context, holder);
  if (!beside) return 0;
  const { credited, refunds, credits, drawers } = beside;
  return Math.max(restatedFor(holder, refundable(credited, refunds, credits, drawers).asTax, credited), 0);
}

/** Tax that was withheld from the payments never came in cash, and cannot be given back in cash. */
function requireCash(context: TenantContext, before: Before, refund: AccountingDocument): void {
  const given = (document: Before) =>
    document && [isInForce(document), document.totalAmount, document.paymentMethod, document.accountCode];
  if (!isRefund(refund) || !isInForce(refund) || isDeepStrictEqual(given(before), given(refund))) return;
  const holder = documents.find(context, refund.linkedDocumentId);
  const beside = creditsBeside(context, holder);
  if (!holder || !beside) return;
  const { credited, credits, drawers } = beside;
  const others = beside.refunds.filter(({ invoiceId }) => invoiceId !== refund.invoiceId);
  // Without such tax, too much is more than is held at all, and refused as that.
  if (refundable(credited, []).asTax === 0) return;
  const { inCash, asTax } = refundable(credited, [...others, refund], credits, drawers);
  const cent = restatedFor(credited, refund.currencyCode === credited.currencyCode ? 0 : 0.01, refund);
  if (Math.min(inCash, asTax) + cent >= 0) return;
  refuse(409, 'withheld_not_cash', [
    `Part of what ${holder.referenceNumber} holds was withheld as tax. It never came in cash, so it cannot be given back in cash.`,
    `Sehemu ya kiasi cha ${holder.referenceNumber} ilizuiliwa kama kodi. Haikupokelewa taslimu, kwa hiyo haiwezi kurudishwa taslimu.`,
  ]);
}

/** The way on is another one where the tax authority knows what was sold. */
function totalBelowPayments(document: AccountingDocument): Words {
  const number = document.referenceNumber;
  return fiscalState(document) === 'submitted'
    ? [
        `More would be paid on ${number} than its total, and TRA has its receipt. Write a credit note for what is too much.`,
        `Malipo ya ${number} yangezidi jumla yake, na TRA ina risiti yake. Andika hati ya krediti kwa kiasi kilichozidi.`,
      ]
    : [
        `More would be paid on ${number} than its total. Delete its payments in Accounting, save this again, then enter what was really paid.`,
        `Malipo ya ${number} yangezidi jumla yake. Futa malipo yake kwenye Uhasibu, hifadhi tena, kisha weka kiasi kilicholipwa kweli.`,
      ];
}

/** Works out what is paid, credited and left, and the status that follows. */
export function settled(context: TenantContext, document: AccountingDocument): AccountingDocument {
  const paid = roundMoney(paidAmount(context, document));
  const credited = roundMoney(creditedAmount(context, document));
  requireHeld(context, document, paid, credited);
  if (paid > document.totalAmount) refuse(409, 'total_below_payments', totalBelowPayments(document));
  if (credited > document.totalAmount) {
    refuse(409, 'total_below_credits', [
      `More would be credited on ${document.referenceNumber} than its total.`,
      `Krediti ya ${document.referenceNumber} ingezidi jumla yake.`,
    ]);
  }
  const isOwed =
    (isPayable(document.documentType) || document.documentType === 'customer_advance') && document.status !== 'voided';
  const outstandingAmount = isOwed ? Math.max(roundMoney(document.totalAmount - paid - credited), 0) : 0;
  return withCurrentStatus({ ...document, paidAmount: paid, creditedAmount: credited, outstandingAmount });
}

/** The debt that a credit takes off changes with the credits, and with what is paid on it. */
function followCredits(context: TenantContext, before: Before, after: AccountingDocument): void {
  if (after.creditedAmount || before?.creditedAmount) postCreditExchange(context, after, creditsOn(context, after));
}

/** A credit note changes what is owed on its invoice, and a payment or refund what is left of the money it came from. */
export function settleLinked(context: TenantContext, ...changed: Before[]): void {
  const advanceIds = changed.flatMap((document) => document?.payments ?? []).map(({ advanceId }) => advanceId);
  for (const id of new Set([...changed.map((document) => document?.linkedDocumentId), ...advanceIds])) {
    const linked = documents.find(context, id);
    if (!linked) continue;
    const after = documents.update(context, linked.invoiceId, settled(context, linked));
    followCredits(context, linked, after);
    followers.get(linked.sourceModule)?.(context, linked, after);
    // The invoice knows how much of it the credit may hold.
    if (
      after.documentType !== 'customer_advance' &&
      after.paidAmount !== linked.paidAmount &&
      holdingAccount(after.documentType)
    )
      settleLinked(context, after);
  }
}

const betweenBranches = (paymentId: string) => ({ type: 'held_in_another_branch', id: paymentId });

/** What pays a document of another branch leaves the one that held it. The two then owe it to each other. */
function takeFromBranch(
  context: TenantContext,
  { branchId, documentType }: AccountingDocument,
  { advanceId, paymentId, amount, exchangeRate, accountCode }: DocumentPayment,
  { date, narration }: Posting,
): void {
  const holder = documents.find(context, advanceId);
  if (!branchId || !holder?.branchId || holder.branchId === branchId) return;
  ensureStandardAccounts(context, [ACCOUNT.stockInTransit]);
  const taken = toMinorUnits(amount * exchangeRate) * (documentType === 'invoice' ? 1 : -1);
  for (const [place, cents] of [
    [holder.branchId, taken],
    [branchId, -taken],
  ] as const) {
    const lines = [debit(accountCode, cents), credit(ACCOUNT.stockInTransit, cents)];
    postEntry(context, { date, narration, branchId: place, source: betweenBranches(paymentId), lines });
  }
}

const drawersOf = (context: TenantContext, { drawnBy = [] }: AccountingDocument) =>
  drawnBy.flatMap((id) => documents.find(context, id) ?? []);

/** Books between two branches what one has held and the other owed, also where both were of one branch when it was paid. */
export function partBranches(context: TenantContext, document: AccountingDocument): void {
  for (const drawer of [document, ...drawersOf(context, document)]) {
    const postings = paymentPostings(drawer);
    for (const payment of drawer.payments.filter(({ advanceId }) => advanceId)) {
      const posting = postings.get(payment.paymentId);
      if (!posting || isPosted(context, betweenBranches(payment.paymentId))) continue;
      takeFromBranch(context, drawer, payment, { ...posting, date: firstOpenDay(context, payment.paymentDate) });
    }
  }
}

/** Once a credit turns out to belong to another branch, that one has held what it paid elsewhere. */
export function moveHolderAlong(context: TenantContext, before: AccountingDocument, after: AccountingDocument): void {
  if (before.branchId === after.branchId || !holdingAccount(after.documentType)) return;
  for (const { paymentId, advanceId } of drawersOf(context, after).flatMap(({ payments }) => payments))
    if (advanceId === after.invoiceId) reverseEntries(context, betweenBranches(paymentId));
  partBranches(context, after);
}

function postPayments(context: TenantContext, before: Before, after: AccountingDocument): DocumentPayment[] {
  const [posted, wanted] = [paymentPostings(before), paymentPostings(after)];
  const stands = (paymentId: string) => isDeepStrictEqual(posted.get(paymentId), wanted.get(paymentId));
  for (const { paymentId, journalEntryId, advanceId } of before?.payments ?? []) {
    if (!journalEntryId || stands(paymentId)) continue;
    reverseEntries(context, { journalEntryId });
    if (advanceId) reverseEntries(context, betweenBranches(paymentId));
  }
  return after.payments.map((payment) => {
    const posting = wanted.get(payment.paymentId);
    if (!posting || stands(payment.paymentId)) return payment;
    const journalEntryId = postEntry(context, posting);
    if (payment.advanceId) takeFromBranch(context, after, payment, posting);
    return { ...payment, journalEntryId };
  });
}

/** A sale is taken back once: by its credit note, or by voiding it. */
function requireOneReversal(context: TenantContext, before: Before, after: AccountingDocument): void {
  const [note] = creditsOn(context, after);
  if (note && before && isInForce(before) && !isInForce(after)) {
    refuse(409, 'credit_stands', [
      `${note.referenceNumber} credits ${after.referenceNumber}. Void or delete that credit first.`,
      `${note.referenceNumber} ni krediti ya ${after.referenceNumber}. Batilisha au futa krediti hiyo kwanza.`,
    ]);
  }
  const credited =
    documents.find(context, after.linkedDocumentId) ?? documents.findInTrash(context, after.linkedDocumentId ?? '');
  const isCredit = credited && CREDITED_BY[credited.documentType] === after.documentType;
  if (isCredit && isInForce(after) && !(before && isInForce(before)) && !isInForce(credited)) {
    refuse(409, 'nothing_to_credit', [
      `${credited.referenceNumber} is not in the books, so there is nothing to credit.`,
      `${credited.referenceNumber} haipo kwenye vitabu, kwa hiyo hakuna cha kuwekea krediti.`,
    ]);
  }
}

/** The advances and credits from which a document that counts takes money. */
function holdersOf(document: Before): string[] {
  if (!document || !isInForce(document)) return [];
  const refunded = isRefund(document) ? document.linkedDocumentId : undefined;
  return [refunded, ...document.payments.map(({ advanceId }) => advanceId)].flatMap((id) => id || []);
}

/** One that was voided or deleted meanwhile holds nothing that could be used or refunded. */
function requireHolders(context: TenantContext, before: Before, after: AccountingDocument): void {
  const earlier = holdersOf(before);
  for (const id of holdersOf(after)) {
    const holder = documents.find(context, id);
    if (earlier.includes(id) || (holder && isInForce(holder))) continue;
    refuse(409, 'advance_not_available', [
      'The advance or credit that held this money was voided or deleted.',
      'Malipo ya awali au krediti iliyoshikilia pesa hizi imebatilishwa au kufutwa.',
    ]);
  }
}

/** Held money has paid what its own customer or supplier owes, so neither side becomes somebody else's alone. */
function requireSameOwner(context: TenantContext, before: Before, after: AccountingDocument): void {
  if (!before || !isInForce(after) || isRefund(after) || isSameParty(before, after)) return;
  const paid = holdingAccount(after.documentType)
    ? (after.drawnBy ?? [])
        .flatMap((id) => documents.find(context, id) ?? [])
        .filter((drawer) => isInForce(drawer) && holdersOf(drawer).includes(after.invoiceId) && !isRefund(drawer))
        .map((drawer) => [after, drawer] as const)
    : holdersOf(after).flatMap((id) => [[documents.find(context, id) ?? after, after] as const]);
  const [pair] = paid.filter(([holder, document]) => !mayPayFor(holder, document));
  if (!pair) return;
  const [holder, document] = pair.map(({ referenceNumber }) => referenceNumber);
  refuse(409, 'held_for_another', [
    `${document} was paid with money held on ${holder}. Delete that payment first, then correct the name.`,
    `${document} ililipwa kwa pesa zilizo kwenye ${holder}. Futa malipo hayo kwanza, kisha sahihisha jina.`,
  ]);
}

/**
 * Brings the ledger and the stock from one state of a document to the next. Only what differs is touched,
 * so that an invoice of a locked period can still be paid or fiscalised today.
 */
export function keepBooks(context: TenantContext, before: Before, after: AccountingDocument): AccountingDocument {
  if (holdingAccount(after.documentType) && after.paidAmount > 0 && !isInForce(after)) {
    const isFromSupplier = after.documentType === 'vendor_credit';
    refuse(409, 'advance_applied', [
      `Money held on ${after.referenceNumber} has been used on an invoice or refunded.` +
        (isFromSupplier ? '' : ' View it in Paid Advances to see where.'),
      `Fedha zilizowekwa kwenye ${after.referenceNumber} zimeshatumika kwenye ankara au zimerudishwa.` +
        (isFromSupplier ? '' : ' Iangalie kwenye Malipo ya Awali kuona wapi.'),
    ]);
  }
  requireOneReversal(context, before, after);
  requireHolders(context, before, after);
  requireSameOwner(context, before, after);
  requireCash(context, before, after);
  const source = { type: after.documentType, id: after.invoiceId };
  const posting = documentPosting(after);
  if (!isDeepStrictEqual(documentPosting(before), posting)) {
    if (after.otherTaxRates?.length) ensureStandardAccounts(context, [ACCOUNT.otherTaxes]);
    if (posting) replaceEntry(context, source, posting);
    else reverseEntries(context, source);
  }
  moveDocumentStock(context, before, after);
  for (const observe of observers) observe(context, after, before);
  if (before) followers.get(before.sourceModule)?.(context, before, after);
  followCredits(context, before, after);
  return { ...after, payments: postPayments(context, before, after) };
}
