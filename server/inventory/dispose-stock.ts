import { isDeepStrictEqual } from 'node:util';
import * as v from 'valibot';
import { isInForce } from '#contract/accounting/document-status.ts';
import { documentTotals } from '#contract/accounting/document-totals.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import { unitAmount } from '#contract/field-shapes.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { createDocument, followPurchases, updateDocument } from '#server/accounting/documents/save-document.ts';
import { shillingsPerUnit } from '#server/ledger/exchange-rate.ts';
import { credit, debit, postEntry, reverseEntries } from '#server/ledger/posting.ts';
import { isOpenDay } from '#server/ledger/transaction-lock.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { newId } from '#server/platform/store/ids.ts';
import { items } from '#server/stock/items.ts';
import { issueStock } from '#server/stock/move-stock.ts';
import { placesFor } from '#server/stock/places.ts';
import { undoMovements } from '#server/stock/record-movement.ts';
import { type MovementRecord, movements } from '#server/stock/stock-records.ts';

/** The source of the credits for what went back to a supplier. */
export const STOCK_RETURN = 'stock_return';

const sourceOf = (id: string) => ({ type: STOCK_RETURN, id });

// A return that was recorded by mistake is taken back as a whole by voiding or deleting its credit.
followDocumentsOf(STOCK_RETURN, (context, before, after) => {
  if (!after.sourceRecordId || isInForce(before) === isInForce(after)) return;
  if (isInForce(after)) {
    refuse(409, 'return_taken_back', [
      'The goods of this credit are back on the shelf. Return them to the supplier again in Inventory.',
      'Bidhaa za krediti hii zimesharudi kwenye stoki. Zirudishe tena kwa msambazaji kupitia Stoki.',
    ]);
  }
  undoMovements(context, sourceOf(after.sourceRecordId));
  reverseEntries(context, sourceOf(after.sourceRecordId));
});

/** Amounts are in the item's currency. */
export const disposalInput = v.object({
  itemId: v.string(),
  branchId: v.optional(v.string()),
  warehouseId: v.optional(v.string()),
  quantity: unitAmount,
  outcome: v.picklist(['disposed', 'returned']),
  /** The whole value of the stock when absent. */
  supplierCredit: v.optional(unitAmount),
  /** Whoever takes the goods back. */
  supplierId: v.optional(v.string()),
  returnCost: v.optional(unitAmount, 0),
  narration: v.optional(v.string(), ''),
});

type Disposal = v.InferOutput<typeof disposalInput>;

export interface UnbilledReturn {
  itemId: string;
  quantity: number;
  supplierId?: string | undefined;
  warehouseId: string;
  narration: string;
}

type UnbilledTaker = (context: MemberContext, goods: UnbilledReturn) => MovementRecord[];

const unbilledTakers: UnbilledTaker[] = [];

/** Lets the module that orders goods take back what nobody has billed yet, so that no credit is needed for it. */
export function takeUnbilledBack(taker: UnbilledTaker): void {
  unbilledTakers.push(taker);
}

function purchasesOf(context: TenantContext, itemId: string): AccountingDocument[] {
  return documents
    .list(context, { documentType: { in: ['bill', 'expense'] } })
    .filter((document) => isInForce(document) && document.lines.some(({ productId }) => productId === itemId));
}

/** The document by which the item was last bought, from this supplier if it ever came from there. */
function lastPurchase(context: MemberContext, itemId: string, supplierId: string | undefined) {
  const bought = purchasesOf(context, itemId).toSorted((first, second) =>
    first.issueDate.localeCompare(second.issueDate),
  );
  return bought.findLast(({ customerId }) => customerId === supplierId) ?? bought.at(-1);
}

/** Goods may have been bought by another branch than the one where they lie. The credit then comes off its debt. */
function buyingBranch(context: MemberContext, { itemId, supplierId }: Disposal, branchId: string): string {
  const buyers = purchasesOf(context, itemId).flatMap((one) =>
    one.customerId === supplierId ? one.branchId || [] : [],
  );
  return buyers.includes(branchId) ? branchId : (buyers.at(-1) ?? branchId);
}

type Booked = Pick<AccountingDocument, 'customerId' | 'branchId' | 'currencyCode'>;

/** A bill that the credit can lessen, so that nobody pays for what went back: that of these goods, if it can. */
function openBill(
  context: MemberContext,
  booked: Booked,
  itemId: string,
  credited: number,
): AccountingDocument | undefined {
  const bills = documents
    .list(context, { documentType: 'bill', ...booked })
    .filter((bill) => isInForce(bill) && bill.outstandingAmount >= roundMoney(credited));
  return bills.find(({ lines }) => lines.some(({ productId }) => productId === itemId)) ?? bills[0];
}

/** What a purchase says about the goods that went back of it. */
const termsOf = ({ customerId, branchId, currencyCode, exchangeRate, lines }: AccountingDocument) => [
  [customerId, branchId, currencyCode, exchangeRate],
  lines.map(({ productId, taxRate, lineTotal }) => [productId, taxRate, lineTotal]),
];

/** Goods may go back in the month of their purchase and before it is typed, if nobody has typed another one of theirs. */
function mayBeOf(context: TenantContext, credited: AccountingDocument, purchase: AccountingDocument, itemId: string) {
  const { invoiceId, customerId, issueDate } = purchase;
  if (credited.linkedDocumentId === invoiceId) return true;
  const isEarlier = issueDate.slice(0, 7) <= credited.issueDate && credited.paidAmount === 0;
  return (
    isEarlier &&
    purchasesOf(context, itemId).every((one) => one.invoiceId === invoiceId || one.customerId !== customerId)
  );
}

// The credit then gets what it would have had with the purchase there first: its VAT, its money, and its debt to lessen.
followPurchases((context, purchase, before) => {
  const { invoiceId, customerId, branchId, currencyCode, exchangeRate } = purchase;
  const isAsBefore = before && isInForce(before) && isDeepStrictEqual(termsOf(before), termsOf(purchase));
  if (!customerId || !isInForce(purchase) || isAsBefore) return;
  const returns = { documentType: 'vendor_credit', sourceModule: STOCK_RETURN } as const;
  for (const credited of documents.list(context, { ...returns, linkedDocumentId: invoiceId }))
    if (credited.customerId !== customerId) updateDocument(context, credited, { linkedDocumentId: '' });
  for (const credited of documents.list(context, { ...returns, customerId })) {
    if (!isInForce(credited) || !isOpenDay(context, credited.issueDate)) continue;
    const { itemId } =
      movements.findBy(context, { referenceType: STOCK_RETURN, referenceId: credited.sourceRecordId }) ?? {};
    const bought = purchase.lines.find(({ productId }) => productId === itemId);
    if (!itemId || !bought || !mayBeOf(context, credited, purchase, itemId)) continue;
    const rate = currencyCode === credited.currencyCode ? 1 : credited.exchangeRate / exchangeRate;
    const lines = credited.lines.map((line) => ({
      ...line,
      unitPrice: line.unitPrice * rate,
      taxRate: bought.taxRate,
    }));
    const { outstandingAmount } = documents.get(context, invoiceId);
    const open = outstandingAmount + (credited.linkedDocumentId === invoiceId ? credited.totalAmount * rate : 0);
    const fits = credited.branchId === branchId && documentTotals(lines).totalAmount <= open;
    const linkedDocumentId = fits ? invoiceId : '';
    updateDocument(context, credited, { currencyCode, exchangeRate, lines, linkedDocumentId });
  }
});

/** What the supplier gives back, in the currency in which the goods were billed, at the VAT that was claimed on them. */
function creditFor(context: MemberContext, input: Disposal, issued: readonly MovementRecord[]) {
  const { itemId, supplierId } = input;
  const item = items.get(context, itemId);
  const last = lastPurchase(context, itemId, supplierId);
  const isBilled = last !== undefined && last.customerId === supplierId;
  const currencyCode = isBilled ? last.currencyCode : item.currencyCode;
  const exchangeRate = isBilled ? last.exchangeRate : shillingsPerUnit(context, currencyCode);
  const value = sumBy(issued, ({ quantity, unitCost = 0 }) => quantity * unitCost);
  const rate = -sumBy(issued, ({ bookValue }) => bookValue) / value || shillingsPerUnit(context, item.currencyCode);
  const refund = input.supplierCredit ?? value;
  return {
    currencyCode,
    exchangeRate,
    taxRate: last?.lines.find(({ productId }) => productId === itemId)?.taxRate ?? 0,
    refund: currencyCode === item.currencyCode ? refund : (refund * rate) / exchangeRate,
  };
}

/**
 * The stock is written off. For a return, the supplier's credit lessens that loss and the cost of returning adds to it.
 * The credit is a document of its own, so that the supplier's account shows it too.
 */
export function disposeStock(context: MemberContext, input: Disposal): MovementRecord[] {
  const isReturn = input.outcome === 'returned';
  const narration = [
    isReturn ? inBoth(['Returned to supplier', 'Imerudishwa kwa msambazaji']) : inBoth(['Disposed of', 'Imetupwa']),
    input.narration,
  ]
    .filter(Boolean)
    .join(': ');
  const [{ warehouseId, branchId }] = placesFor(context, input);
  const unbilled = isReturn
    ? unbilledTakers.flatMap((take) => take(context, { ...input, warehouseId, narration }))
    : [];
  const quantity = roundQuantity(input.quantity - sumBy(unbilled, (movement) => movement.quantity));
  const returnId = newId('stock-return');
  const buyer = isReturn && input.supplierId ? buyingBranch(context, input, branchId) : branchId;
  const issued =
    quantity > 0
      ? issueStock(context, {
          ...input,
          quantity,
          narration,
          source: isReturn ? sourceOf(returnId) : undefined,
          movementType: isReturn ? 'purchase_return' : 'adjustment_out',
          counterAccount: ACCOUNT.stockAdjustments,
          counterBranchId: buyer,
        })
      : [];
  if (!isReturn) return issued;

  const { name, unitOfMeasure, currencyCode } = items.get(context, input.itemId);
  const { refund, taxRate, ...money } = creditFor(context, input, issued);
  if (issued.length > 0 && roundMoney(refund) > 0) {
    const line = { description: name, quantity, unitOfMeasure, unitPrice: refund / quantity, taxRate };
    const booked = { customerId: input.supplierId ?? '', branchId: buyer, currencyCode: money.currencyCode };
    const bill = input.supplierId ? openBill(context, booked, input.itemId, refund * (1 + taxRate)) : undefined;
    createDocument(context, {
      documentType: 'vendor_credit',
      customerId: input.supplierId,
      linkedDocumentId: bill?.invoiceId,
      branchId: buyer,
      currencyCode: money.currencyCode,
      exchangeRate: bill?.exchangeRate ?? money.exchangeRate,
      notes: narration,
      sourceModule: STOCK_RETURN,
      sourceRecordId: returnId,
      lines: [{ ...line, accountCode: ACCOUNT.stockAdjustments }],
    });
  }

  const returnCost = toMinorUnits(input.returnCost * shillingsPerUnit(context, currencyCode));
  postEntry(context, {
    narration: `${name}: ${narration}`,
    branchId,
    source: sourceOf(returnId),
    lines: [debit(ACCOUNT.stockAdjustments, returnCost), credit(ACCOUNT.cash, returnCost)],
  });
  return [...unbilled, ...issued];
}
