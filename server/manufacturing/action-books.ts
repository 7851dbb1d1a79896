import { isInForce } from '#contract/accounting/document-status.ts';
import { documentTotals } from '#contract/accounting/document-totals.ts';
import type { AccountingDocument, DocumentInput } from '#contract/accounting/document.ts';
import { normalisePaymentSource } from '#contract/accounting/payment-source.ts';
import { calendarDay, parseDayFirst } from '#contract/calendar-day.ts';
import { detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { SALE_KEYS } from '#contract/manufacturing/trade-lines.ts';
import { BASE_CURRENCY, currencyCode } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { createDocument, updateDocument } from '#server/accounting/documents/save-document.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { inOneRun } from '#server/stock/cost-run.ts';
import { items } from '#server/stock/items.ts';
import { holdingAt, undoMovements } from '#server/stock/record-movement.ts';
import { movements } from '#server/stock/stock-records.ts';
import { type ActionRecord, actions } from './action-records.ts';

const SOURCE_MODULE = 'manufacturing';

/** The documents that their own record is restating just now. */
const restating = new Set<string>();

// The record says what was paid and when, so Accounting cannot change that alone. What is owed may still be paid.
followDocumentsOf(SOURCE_MODULE, (context, before, after) => {
  const isOwed = actions.find(context, before.sourceRecordId)?.owedIds?.includes(before.invoiceId);
  const facts = (document: AccountingDocument) =>
    JSON.stringify([
      [isInForce(document), document.sourceModule, document.issueDate],
      [document.currencyCode, document.exchangeRate, document.totalAmount],
      document.paymentMethod && document.documentType !== 'bill' && !isOwed ? document.paidAmount : null,
    ]);
  if (!restating.has(before.invoiceId) && facts(before) !== facts(after)) {
    refuse(409, 'document_follows_record', [
      'This belongs to a record in Manufacturing. Correct it there.',
      'Hii ni ya rekodi iliyo kwenye Uzalishaji. Irekebishe huko.',
    ]);
  }
});

/** A payment that Accounting recorded stands in the way of a lower total, and is corrected there. */
function requirePaymentToFit({ referenceNumber, paidAmount, currencyCode }: AccountingDocument, input: DocumentInput) {
  if (!input.lines || documentTotals(input.lines).totalAmount >= paidAmount) return;
  const paid = `${currencyCode} ${paidAmount.toLocaleString('en-US')}`;
  refuse(409, 'total_below_payments', [
    `${paid} has been paid on ${referenceNumber}, more than it would come to. Delete that payment in Accounting, correct this record, then record the payment again.`,
    `${referenceNumber} imeshalipwa ${paid}, zaidi ya jumla mpya. Futa malipo hayo kwenye Uhasibu, rekebisha rekodi hii, kisha rekodi malipo upya.`,
  ]);
}

function restateDocument(context: TenantContext, document: AccountingDocument, input: DocumentInput): void {
  restating.add(document.invoiceId);
  try {
    updateDocument(context, document, input, { isPaidAtOnce: input.status === 'paid' });
  } finally {
    restating.delete(document.invoiceId);
  }
}

export function currencyOf(details: Details) {
  const code = currencyCode(detailText(details, 'Currency'));
  if (!/^[A-Z]{3}$/.test(code)) refuse(400, 'invalid_currency', ['The currency is not valid.', 'Sarafu si sahihi.']);
  const exchangeRate = code === BASE_CURRENCY ? 1 : detailNumber(details, 'Exchange rate');
  if (!(exchangeRate > 0))
    refuse(400, 'exchange_rate_required', [
      `Enter a valid exchange rate for ${code}.`,
      `Weka kiwango sahihi cha ubadilishaji wa ${code}.`,
    ]);
  return { currencyCode: code, exchangeRate };
}

/** The day that its form named, else the day on which it was recorded. */
export function dayOf({ details, createdAt }: ActionRecord): string {
  const named = detailText(details, 'Date').slice(0, 10);
  if (named && parseDayFirst(named) !== named)
    refuse(400, 'invalid_date', ['The date is not valid.', 'Tarehe si sahihi.']);
  return named || calendarDay(createdAt);
}

/**
 * Makes this the record's one document for that part, paid unless it says otherwise; without one, voids the earlier.
 * The day, the currency and the way of paying come from the record.
 */
export function bookDocument(context: TenantContext, action: ActionRecord, part: string, input?: DocumentInput): void {
  const { documentIds = {}, owedIds = [] } = actions.get(context, action.actionId);
  const { [part]: earlierId, ...others } = documentIds;
  const earlier = documents.find(context, earlierId);
  const wanted: DocumentInput | undefined = input && {
    status: 'paid',
    branchId: action.branchId,
    issueDate: dayOf(action),
    paymentMethod: normalisePaymentSource(detailText(action.details, ...SALE_KEYS.method) || 'cash'),
    ...currencyOf(action.details),
    ...input,
    sourceModule: SOURCE_MODULE,
    sourceRecordId: action.actionId,
  };
  const isOwed = wanted && wanted.status !== 'paid';
  // Its number, its payment and what credits it stay. So does what Accounting has had paid since on one that is owed.
  if (earlier && wanted && isOwed === owedIds.includes(earlier.invoiceId)) {
    if (isOwed) requirePaymentToFit(earlier, wanted);
    return restateDocument(context, earlier, isOwed ? { ...wanted, paymentMethod: earlier.paymentMethod } : wanted);
  }
  if (earlier) restateDocument(context, earlier, { status: 'voided' });
  const invoiceId = wanted && createDocument(context, wanted).invoiceId;
  if (!earlier && !invoiceId) return;
  actions.update(context, action.actionId, {
    documentIds: { ...others, ...(invoiceId && { [part]: invoiceId }) },
    owedIds: [...owedIds.filter((id) => id !== earlierId), ...(invoiceId && isOwed ? [invoiceId] : [])],
  });
}

export function voidDocuments(context: TenantContext, action: ActionRecord): void {
  for (const part of Object.keys(action.documentIds ?? {})) bookDocument(context, action, part);
}

const sourceOf = ({ actionId }: ActionRecord) => ({ type: 'manufacturing_action', id: actionId });

/** Spread into a receipt or an issue of `server/stock`, so that a correction can take the movement back. */
export function movedBy(action: ActionRecord) {
  return { source: sourceOf(action), branchId: action.branchId, occurredAt: dayOf(action) };
}

export function movementsOf(context: TenantContext, action: ActionRecord) {
  return movements.list(context, { referenceType: sourceOf(action).type, referenceId: action.actionId });
}

/**
 * Takes the record's movements back before `restate`. Goods that it brought in and that have since been used cannot be
 * taken back. What it took out may go as far below zero as a new record's may.
 */
export function withStockTakenBack(context: TenantContext, action: ActionRecord, restate: () => void): void {
  const broughtIn = movementsOf(context, action).filter(({ direction }) => direction === 'in');
  const moved = broughtIn.map((movement) => {
    const held = () => holdingAt(context, movement.itemId, movement).quantity;
    return { itemName: movement.itemName, held, least: Math.min(held(), 0) };
  });
  inOneRun(context, () => {
    undoMovements(context, sourceOf(action));
    restate();
  });
  const short = moved.find(({ held, least }) => held() < least);
  if (short)
    refuse(409, 'stock_already_used', [
      `Some of that ${short.itemName} has already been used.`,
      `Sehemu ya ${short.itemName} hiyo imeshatumika.`,
    ]);
}

/** The item of that name, else one that had it before: a plant's catalogue, combos and orders go on saying so. */
export function itemNamed(context: TenantContext, name: string) {
  const alike = (field: 'name' | 'earlierNames') =>
    items.list(context, {}, { search: { text: name, fields: [field] } });
  return (
    alike('name').find((item) => isSameName(item.name, name)) ??
    alike('earlierNames').findLast(({ earlierNames }) => earlierNames?.some((earlier) => isSameName(earlier, name)))
  );
}
