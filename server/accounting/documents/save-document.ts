import { isInForce, isPayable, isQuotation } from '#contract/accounting/document-status.ts';
import { documentTotals } from '#contract/accounting/document-totals.ts';
import type {
  AccountingDocument,
  DocumentInput,
  DocumentLine,
  DocumentType,
  LineInput,
} from '#contract/accounting/document.ts';
import { isSameParty } from '#contract/accounting/held-money.ts';
import { holdingAccount, isFromHeld, isRefund } from '#contract/accounting/holding-accounts.ts';
import { owedBefore } from '#contract/accounting/old-debts.ts';
import { otherTaxOf, otherTaxRates } from '#contract/accounting/other-tax.ts';
import { isWalkIn, WALK_IN } from '#contract/accounting/walk-in.ts';
import { firstLineOf, inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { BASE_CURRENCY, MAX_AMOUNT, roundMoney } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import { restoreBy } from '#server/backup/restore-rules.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { newId } from '#server/platform/store/ids.ts';
import { items } from '#server/stock/items.ts';
import { chosenShopIn, isOpenPlace, placesFor, type StockContext } from '#server/stock/places.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { partyOfDocument } from '../parties/party-books.ts';
import { referenceFor, requireFreeReference } from './document-numbers.ts';
import { cashAccountFor } from './document-postings.ts';
import { moveCreditsAlong, withCreditedProject } from './document-project.ts';
import { withGoodsPlaces } from './document-stock.ts';
import { documents } from './document-store.ts';
import { keepBooks, moveHolderAlong, settled, settleLinked } from './keep-books.ts';
import { newPayment } from './new-payment.ts';
import { withPackageContents } from './package-contents.ts';

/** These have no step that issues them later, so they take effect at once unless saved as a draft. */
const ISSUED_AT_ONCE = new Set<DocumentType>(['credit_note', 'vendor_credit', 'customer_advance']);

function priceLine(context: TenantContext, line: LineInput): DocumentLine {
  const { subtotalAmount, totalAmount } = documentTotals([line]);
  return {
    ...line,
    sku: line.sku ?? items.find(context, line.productId)?.sku,
    itemName: firstLineOf(line.description),
    lineSubtotal: subtotalAmount,
    lineTotal: totalAmount,
  };
}

/** A bare amount, as that of an advance, becomes the document's one line. */
function linesOf(input: DocumentInput, stored: readonly LineInput[]): readonly LineInput[] {
  if (input.lines?.length) return input.lines;
  const keepsLines = stored.length > 1 || documentTotals(stored).totalAmount === input.totalAmount;
  if (!input.totalAmount || keepsLines) return input.lines ?? stored;
  const description = stored[0]?.description ?? (input.subject || input.notes || 'Amount');
  return [{ description, quantity: 1, unitPrice: roundMoney(input.totalAmount), taxRate: 0 }];
}

/**
 * The company's own taxes among the lines. A rate that the document, or the one that it credits, had before means what it
 * meant then, and any other what the company's taxes say while it is written: so a later change rewrites no books.
 */
function otherRatesAmong(context: TenantContext, stored: AccountingDocument, lines: readonly LineInput[]): number[] {
  const { taxTypes } = readSettings(context);
  const now = otherTaxRates(Array.isArray(taxTypes) ? taxTypes : []);
  const credited = documents.find(context, stored.linkedDocumentId);
  const earlier = [stored, ...(credited && holdingAccount(stored.documentType) ? [credited] : [])];
  return [...new Set(lines.map(({ taxRate }) => taxRate))].filter((rate) => {
    const known = earlier.find((document) => document.lines.some(({ taxRate }) => taxRate === rate));
    return (known?.otherTaxRates ?? now).includes(rate);
  });
}

/**
 * The typed name by which a document came to its party, who was not picked. What follows from it, such as a credit note,
 * came by the same.
 */
function adoptedNameOf(
  context: TenantContext,
  stored: AccountingDocument,
  party: Pick<AccountingDocument, 'customerId' | 'customerName'>,
  input: DocumentInput,
): string | undefined {
  const { customerId, customerName } = party;
  if (stored.customerId === customerId && isSameName(stored.customerName, customerName)) return stored.adoptedAs;
  if (customerId && customerId !== (input.customerId || input.vendorId)) return customerName;
  const source = documents.find(context, input.linkedDocumentId || input.convertedFromQuoteId);
  return source?.customerId === customerId ? source?.adoptedAs : undefined;
}

function merged(context: TenantContext, stored: AccountingDocument, input: DocumentInput): AccountingDocument {
  const { referenceGenerated: _generated, ...changes } = input;
  const lines = linesOf(input, stored.lines);
  const branchId = input.branchId || stored.branchId;
  const currencyCode = input.currencyCode ?? stored.currencyCode;
  const keptRate = currencyCode === stored.currencyCode ? stored.exchangeRate : undefined;
  const exchangeRate = currencyCode === BASE_CURRENCY ? 1 : (input.exchangeRate ?? keptRate);
  if (!exchangeRate)
    refuse(400, 'exchange_rate_required', [
      `Enter a valid exchange rate for ${currencyCode}.`,
      `Weka kiwango sahihi cha ubadilishaji wa ${currencyCode}.`,
    ]);
  if (lines.length === 0) refuse(400, 'lines_required', ['Add at least one line item.', 'Ongeza angalau bidhaa moja.']);
  const totals = documentTotals(lines);
  if (totals.totalAmount * exchangeRate > MAX_AMOUNT)
    refuse(400, 'invalid_amount', ['The total is too large.', 'Jumla ni kubwa mno.']);

  const linkedDocumentId = input.linkedDocumentId ?? stored.linkedDocumentId;
  const linked = documents.find(context, linkedDocumentId);
  const earlier = [...stored.lines, ...(linked?.lines ?? [])];
  const { documentType } = stored;
  // What is taken off an old debt was no sale or cost of these books either.
  const isOffOldDebt =
    holdingAccount(documentType) !== undefined && !!linked?.owedBefore && linked.owedBefore >= linked.totalAmount;
  const priced = lines.map((line) => {
    const isTyped = isOffOldDebt && !line.accountCode && !line.productId;
    const own = isTyped ? { ...line, accountCode: ACCOUNT.openingBalances } : line;
    return priceLine(context, withPackageContents(context, own, { documentType, currencyCode }, earlier));
  });
  const otherRates = input.lines
    ? otherRatesAmong(context, { ...stored, linkedDocumentId }, lines)
    : stored.otherTaxRates;
  const party = partyOfDocument(context, stored, input);
  const owed = owedBefore(priced);
  return {
    ...stored,
    ...changes,
    ...party,
    adoptedAs: adoptedNameOf(context, stored, party, input),
    writtenTo: party.customerId === stored.customerId ? stored.writtenTo : undefined,
    ...totals,
    // A change of Paid From repeats the method here, where it would replace the instructions or a receipt's link.
    ...(input.paymentMethod &&
      input.paymentDetails === input.paymentMethod && { paymentDetails: stored.paymentDetails }),
    documentType: stored.documentType,
    referenceNumber: stored.referenceNumber,
    branchId,
    warehouseId: input.warehouseId || (branchId === stored.branchId ? stored.warehouseId : undefined),
    issueDate: input.issueDate || stored.issueDate,
    currencyCode,
    exchangeRate,
    lines: priced,
    otherTaxRates: otherRates,
    otherTaxAmount: otherTaxOf({ lines: priced }, otherRates),
    owedBefore: owed,
    // An old debt that turns out to be a sale of these books, or gets one beside it, needs its receipt.
    isImported: stored.isImported !== undefined && stored.owedBefore ? owed >= totals.totalAmount : stored.isImported,
  };
}

function paidInFull(document: AccountingDocument, before?: AccountingDocument): AccountingDocument {
  const { totalAmount, paymentMethod, issueDate, paymentRate: exchangeRate } = document;
  const payment = newPayment(document, {
    paidAmount: totalAmount,
    paymentMethod,
    exchangeRate,
    paymentDate: issueDate,
  });
  const earlier = before?.payments[0];
  if (!earlier) return { ...document, payments: [payment] };
  // A payment that is restated keeps its identity, its journal entry, through which it is later reversed, and its own day.
  const { paymentId, journalEntryId, paymentReference } = earlier;
  const paymentDate = earlier.paymentDate === before.issueDate ? issueDate : earlier.paymentDate;
  return { ...document, payments: [{ ...payment, paymentId, journalEntryId, paymentReference, paymentDate }] };
}

function followPayments(
  before: AccountingDocument,
  after: AccountingDocument,
  input: DocumentInput,
  isPaidAtOnce: boolean,
): AccountingDocument {
  const restatesPayment = isPaidAtOnce && input.status === 'paid' && before.payments.length <= 1;
  if (restatesPayment && (input.lines || before.payments.length === 0)) return paidInFull(after, before);
  if (after.currencyCode !== before.currencyCode && holdingAccount(before.documentType) && before.paidAmount > 0) {
    refuse(409, 'advance_applied', [
      `Money held on ${before.referenceNumber} has been used on an invoice or refunded. Delete that before changing the currency.`,
      `Fedha zilizowekwa kwenye ${before.referenceNumber} zimeshatumika kwenye ankara au zimerudishwa. Futa hilo kabla ya kubadilisha sarafu.`,
    ]);
  }
  if (after.payments.length === 0) return after;

  if (after.status === 'draft')
    refuse(409, 'document_has_payments', [
      'A document with payments cannot go back to draft.',
      'Hati yenye malipo haiwezi kurudi kuwa rasimu.',
    ]);
  if (after.currencyCode !== before.currencyCode) {
    refuse(409, 'document_has_payments', [
      'Delete the payments before changing the currency.',
      'Futa malipo kabla ya kubadilisha sarafu.',
    ]);
  }
  // Tax that the document itself states as kept back has its day.
  const payments = after.payments.map((payment) =>
    payment.isKeptBack && payment.paymentDate === before.issueDate
      ? { ...payment, paymentDate: after.issueDate }
      : payment,
  );
  const { paymentMethod } = input;
  if (!paymentMethod || paymentMethod === before.paymentMethod) return { ...after, payments };
  const accountCode = cashAccountFor(paymentMethod);
  // What an advance or a credit paid came into no cash account, and cannot move to another.
  const moved = payments.map((payment) => (isFromHeld(payment) ? payment : { ...payment, paymentMethod, accountCode }));
  return { ...after, payments: moved };
}

function audit(context: TenantContext, action: string, document: AccountingDocument): void {
  recordAudit(context, {
    entityType: 'invoice',
    kind: document.documentType,
    entityId: document.invoiceId,
    action,
    summary: document.referenceNumber,
  });
}

const partyOf = (document: AccountingDocument) => ({
  customerId: document.customerId,
  customerName: document.customerName,
  customerCompanyName: document.customerCompanyName,
  customerEmail: document.customerEmail,
  customerPhone: document.customerPhone,
  customerTin: document.customerTin,
  customerAddress: document.customerAddress,
});

/** What credits a document or gives its money back is the same person's, also once another one turns out to be meant. */
function movePartyAlong(context: TenantContext, before: AccountingDocument, after: AccountingDocument): void {
  const party = partyOf(after);
  if (before.customerId === party.customerId && before.customerName === party.customerName) return;
  const goesAlong = (linked: AccountingDocument) =>
    !linked.sourceModule && isSameParty(linked, before) && (isRefund(linked) || holdingAccount(linked.documentType));
  const { invoiceId: linkedDocumentId } = after;
  for (const linked of documents.list(context, { linkedDocumentId }).filter(goesAlong))
    storeDocument(context, linked, { ...linked, ...party }, 'updated');
  for (const { invoiceId } of documents.listTrash(context, { linkedDocumentId }).filter(goesAlong))
    documents.updateInTrash(context, invoiceId, party);
}

/** Held money is used and given back at the rate at which it is held, also once that turns out to be another one. */
function moveRateAlong(context: TenantContext, before: AccountingDocument, after: AccountingDocument): void {
  const { invoiceId, exchangeRate, drawnBy = [] } = after;
  if (before.exchangeRate === exchangeRate || !holdingAccount(after.documentType)) return;
  for (const drawer of drawnBy.flatMap((id) => documents.find(context, id) ?? [])) {
    const payments = drawer.payments.map((payment) =>
      payment.advanceId === invoiceId ? { ...payment, exchangeRate } : payment,
    );
    storeDocument(context, drawer, { ...drawer, payments }, 'updated');
  }
  for (const refund of documents.list(context, { linkedDocumentId: invoiceId }).filter(isRefund))
    storeDocument(context, refund, { ...refund, exchangeRate }, 'updated');
}

type Payer = (context: TenantContext, invoice: AccountingDocument) => AccountingDocument;

const payers = new Map<string | undefined, Payer>();

/** Lets the module that raised an invoice pay it, as soon as it is sent, from what the customer has paid ahead. */
export function payWhenSent(sourceModule: string, payer: Payer): void {
  payers.set(sourceModule, payer);
}

type PurchaseFollower = (context: TenantContext, purchase: AccountingDocument, before?: AccountingDocument) => void;

const purchaseFollowers: PurchaseFollower[] = [];

/** Lets a module hear of a bill or an expense that was typed by hand, once it is stored or in the trash. */
export function followPurchases(follower: PurchaseFollower): void {
  purchaseFollowers.push(follower);
}

const isTypedPurchase = ({ sourceModule, documentType }: AccountingDocument) =>
  !sourceModule && ['bill', 'expense'].includes(documentType);

/** Stores the next state of a document and brings the books, the stock and its linked document into line. */
export function storeDocument(
  context: TenantContext,
  before: AccountingDocument | undefined,
  next: AccountingDocument,
  action: string,
): AccountingDocument {
  const isTakenBack = before && isInForce(before) && !isInForce(next);
  const named = isWalkIn(next) ? { ...next, customerName: inBoth(WALK_IN) } : next;
  const after = keepBooks(
    context,
    before,
    settled(context, isTakenBack ? withGoodsPlaces(context, before, named) : named),
  );
  const stored = before ? documents.update(context, after.invoiceId, after) : documents.insert(context, after);
  settleLinked(context, before, stored);
  if (before) {
    moveCreditsAlong(context, before, stored);
    movePartyAlong(context, before, stored);
    moveRateAlong(context, before, stored);
    moveHolderAlong(context, before, stored);
  }
  audit(context, action, stored);
  const isSent = isInForce(stored) && !(before && isInForce(before));
  if (isTypedPurchase(stored)) {
    for (const follow of purchaseFollowers) follow(context, stored, before);
    return documents.get(context, stored.invoiceId);
  }
  return (isSent && payers.get(stored.sourceModule)?.(context, stored)) || stored;
}

function markQuotationInvoiced(context: TenantContext, quotationId: string | undefined): void {
  const quotation = documents.find(context, quotationId);
  if (quotation && isQuotation(quotation.documentType) && quotation.status !== 'invoiced') {
    storeDocument(context, quotation, { ...quotation, status: 'invoiced' }, 'invoiced');
  }
}

/** A sale remembers the shop that it was made in, so that every later change moves the goods there. */
function withShop(context: StockContext, document: AccountingDocument): AccountingDocument {
  const { documentType, branchId = '', warehouseId } = document;
  const isCredit = documentType === 'credit_note';
  if (warehouseId) {
    // What is returned comes into the member's own shop when the invoice's is closed to them.
    const isOpen = !isCredit || isOpenPlace(context, { branchId, warehouseId });
    return isOpen ? document : { ...document, warehouseId: placesFor(context, { branchId })[0].warehouseId };
  }
  const isFree = documentType === 'invoice' || (isCredit && !document.linkedDocumentId);
  return isFree ? { ...document, warehouseId: chosenShopIn(context, branchId)?.warehouseId } : document;
}

export function createDocument(context: TenantContext, input: DocumentInput): AccountingDocument {
  const documentType = input.documentType ?? 'invoice';
  const issueDate = input.issueDate || today();
  const isCost = documentType === 'expense' || documentType === 'bill';
  const blank: AccountingDocument = {
    invoiceId: newId('doc'),
    documentType,
    referenceNumber: referenceFor(context, documentType, issueDate, input),
    status: ISSUED_AT_ONCE.has(documentType) ? 'issued' : 'draft',
    branchId: context.homeBranchId,
    customerId: '',
    customerName: '',
    issueDate,
    currencyCode: BASE_CURRENCY,
    exchangeRate: 1,
    ...(isCost && { accountCode: input.lines?.[0]?.accountCode || ACCOUNT.generalExpenses }),
    lines: [],
    ...documentTotals([]),
    paidAmount: 0,
    creditedAmount: 0,
    outstandingAmount: 0,
    payments: [],
    createdAt: new Date().toISOString(),
  };
  const document = withCreditedProject(context, withShop(context, merged(context, blank, input)));
  const arrivesPaid = isPayable(documentType) && input.status === 'paid';
  markQuotationInvoiced(context, input.convertedFromQuoteId);
  return storeDocument(context, undefined, arrivesPaid ? paidInFull(document) : document, 'created');
}

/**
 * Changes only the fields that are given. What was entered together with its payment, as every expense is, takes that
 * payment along.
 */
export function updateDocument(
  context: TenantContext,
  stored: AccountingDocument,
  input: DocumentInput,
  { isPaidAtOnce = stored.documentType === 'expense' } = {},
): AccountingDocument {
  if (stored.status === 'voided' && input.lines)
    refuse(409, 'document_voided', ['A voided document cannot be edited.', 'Hati iliyobatilishwa haiwezi kuhaririwa.']);
  const typed = input.referenceNumber?.trim();
  const isRenumbered = typed && typed !== stored.referenceNumber;
  const referenceNumber = isRenumbered
    ? requireFreeReference(context, stored.documentType, typed)
    : stored.referenceNumber;
  const next = followPayments(stored, merged(context, { ...stored, referenceNumber }, input), input, isPaidAtOnce);
  if (input.convertedFromQuoteId !== stored.convertedFromQuoteId)
    markQuotationInvoiced(context, input.convertedFromQuoteId);
  const isVoiding = next.status === 'voided' && isInForce(stored);
  return storeDocument(context, stored, next, isVoiding ? 'voided' : 'updated');
}

export function trashDocument(context: TenantContext, document: AccountingDocument): void {
  documents.update(context, document.invoiceId, withGoodsPlaces(context, document, document));
  const trashed = keepBooks(context, document, documents.trash(context, document.invoiceId));
  settleLinked(context, document);
  if (isTypedPurchase(trashed)) for (const follow of purchaseFollowers) follow(context, trashed, document);
  audit(context, 'deleted', document);
}

export function restoreDocument(context: TenantContext, trashed: AccountingDocument): AccountingDocument {
  return storeDocument(context, trashed, documents.restore(context, trashed.invoiceId), 'restored');
}

restoreBy('accounting-documents', {
  revive(context, id) {
    const trashed = documents.findInTrash(context, id);
    if (trashed) restoreDocument(context, trashed);
  },
});
