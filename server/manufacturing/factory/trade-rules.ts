import type { DocumentInput } from '#contract/accounting/document.ts';
import { WALK_IN } from '#contract/accounting/walk-in.ts';
import { inBoth } from '#contract/both-languages.ts';
import type { Item } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { CATALOGUE_TYPES, detailNumber, type Details, detailText, itemRows } from '#contract/manufacturing/action.ts';
import {
  CATALOGUE_PRICE_KEYS,
  catalogueName,
  hasOwnCost,
  ownCostOf,
  RECEIPT_TOTAL_KEYS,
  type ReceivedRow,
  receivedRows,
  SALE_KEYS,
  soldRow,
  vatRateIn,
} from '#contract/manufacturing/trade-lines.ts';
import { sumBy } from '#contract/money.ts';
import { isSameName, nameKey } from '#contract/name-key.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { linkTypedLines } from '#server/accounting/documents/typed-lines.ts';
import { lineWithVatIncluded } from '#server/accounting/documents/vat-included.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import { bookDocument, currencyOf, dayOf, movedBy, movementsOf, withStockTakenBack } from '../action-books.ts';
import { type ActionRecord, actions, liveActions } from '../action-records.ts';
import { defineActionRules, requirePositive, requireText, requireVatRate } from '../action-rules.ts';
import { comboNamed, followCataloguePrice, goodsOf, itemSold, packageNamed } from './product-items.ts';
import { requireQuantities, stockedItemOf } from './stocked-rows.ts';

/** Nothing when the rows cost nothing. */
function purchaseOf(rows: ReceivedRow[], head: DocumentInput): DocumentInput | undefined {
  const lines = rows
    .filter(({ cost }) => cost > 0)
    .map(({ name, qty, unit, cost }) => ({
      description: qty ? `${name} (${`${qty} ${unit}`.trim()})` : name,
      quantity: 1,
      unitPrice: cost,
      taxRate: 0,
    }));
  return lines.length > 0 ? { ...head, lines } : undefined;
}

/** A total that is left empty is what its rows come to. */
function requireCostsToAgree(details: Details): void {
  const rows = itemRows(details.items);
  const [total, own] = [detailNumber(details, ...RECEIPT_TOTAL_KEYS), ownCostOf(rows)];
  const isShared = rows.some((row) => !hasOwnCost(row));
  if (total > 0 && (own > total || (!isShared && own !== total))) {
    const [ofItems, ofAll] = [own, total].map((amount) => amount.toLocaleString('en-US'));
    refuse(400, 'costs_differ', [
      `The items cost ${ofItems} together, and the total is ${ofAll}.`,
      `Bidhaa zinagharimu ${ofItems} kwa pamoja, lakini jumla ni ${ofAll}.`,
    ]);
  }
}

defineActionRules('stock-receive', {
  check(details) {
    const rows = receivedRows(details);
    requireQuantities(rows);
    currencyOf(details);
    if (rows.some(({ cost }) => cost < 0))
      refuse(400, 'invalid_number', ['The cost cannot be below 0.', 'Gharama haiwezi kuwa chini ya 0.']);
    requireCostsToAgree(details);
  },
  apply(context, action) {
    const rows = receivedRows(action.details);
    const stocked = rows.filter((row) => stockedItemOf(context, row));
    for (const { inventoryItemId = '', qty, cost } of stocked) {
      const quantity = qty ?? 0;
      receiveStock(context, {
        ...movedBy(action),
        itemId: inventoryItemId,
        quantity,
        bookCost: (cost * currencyOf(action.details).exchangeRate) / quantity,
        movementType: 'purchase_receipt',
        narration: inBoth(['Materials received', 'Malighafi zimepokelewa']),
      });
    }
    for (const item of stocked.flatMap((row) => stockedItemOf(context, row) ?? []))
      issueEarlierSales(context, item, dayOf(action));
    const customerName = detailText(action.details, 'Supplier');
    const bill = { customerName, documentType: 'bill', accountCode: ACCOUNT.goodsReceivedNotInvoiced } as const;
    const others = rows.filter((row) => !stocked.includes(row));
    bookDocument(context, action, 'stock', purchaseOf(stocked, bill));
    bookDocument(context, action, 'expense', purchaseOf(others, { customerName, documentType: 'expense' }));
  },
});

defineActionRules('expense-record', {
  check(details) {
    requireText(details, 'Expense type');
    requirePositive(details, 'Amount');
    currencyOf(details);
  },
  apply(context, action) {
    const { details } = action;
    const description = detailText(details, 'Expense type');
    bookDocument(context, action, 'expense', {
      documentType: 'expense',
      customerName: detailText(details, 'Paid to'),
      notes: detailText(details, 'Notes'),
      lines: [{ description, quantity: 1, unitPrice: detailNumber(details, 'Amount'), taxRate: 0 }],
    });
  },
});

/** The detail of a sale that says what was in its combo. */
const COMBO_KEY = '_combo';

function bookSale(context: MemberContext, action: ActionRecord): void {
  const { name, qty, unitPrice } = soldRow(action.details);
  const held = itemRows(action.details[COMBO_KEY] ?? comboNamed(context, name));
  const isCombo = held.length > 0;
  const sold = itemSold(context, name, isCombo) ?? (isCombo ? undefined : packageNamed(context, name));
  const productId = sold?.itemId;
  const issued = (productId ? [] : goodsOf(context, held, qty)).flatMap(({ item, quantity }) =>
    issueStock(context, {
      ...movedBy(action),
      itemId: item.itemId,
      quantity,
      movementType: 'sale_issue',
      narration: name,
      allowNegative: true,
    }),
  );
  const costPrice = issued.length > 0 ? -sumBy(issued, ({ bookValue }) => bookValue) / qty : undefined;
  bookDocument(context, action, 'sale', {
    documentType: 'invoice',
    customerName: detailText(action.details, ...SALE_KEYS.customer) || inBoth(WALK_IN),
    lines: [
      lineWithVatIncluded(
        { description: name, quantity: qty, unitPrice, productId, costPrice },
        vatRateIn(action.details),
      ),
    ],
  });
}

/** The day that a record's form named, else the day on which it was recorded. */
const DAY = `coalesce(nullif(substr(data ->> '$.details.Date', 1, 10), ''), date(data ->> '$.createdAt', '+3 hours'))`;

/**
 * Goods may be sold before anything brings them into Inventory: in the morning, where the batch is typed in the evening.
 * What was sold or invoiced from that day on leaves the stock then. A locked month stays as it is.
 */
export function issueEarlierSales(context: MemberContext, item: Item, day: string): void {
  const { itemId, name } = item;
  const since = firstOpenDay(context, day);
  linkTypedLines(context, item, since);
  const sales = actions.list(
    context,
    { actionType: 'sale-record', isVoided: false },
    { conditions: [[`${DAY} >= ?`, since]] },
  );
  for (const sale of sales) {
    const isInCombo = itemRows(sale.details[COMBO_KEY]).some((part) => isSameName(part.name, name));
    if (!isInCombo && !isSameName(soldRow(sale.details).name, name)) continue;
    const hasLeft = isInCombo
      ? movementsOf(context, sale).some((moved) => moved.itemId === itemId)
      : documents.find(context, sale.documentIds?.sale)?.lines[0]?.productId;
    if (!hasLeft) withStockTakenBack(context, sale, () => bookSale(context, sale));
  }
}

defineActionRules('sale-record', {
  check(details) {
    requireText(details, ...SALE_KEYS.name, 'Item');
    requirePositive(details, ...SALE_KEYS.qty, 'Qty');
    requirePositive(details, ...SALE_KEYS.unitPrice, 'Bei');
    requireVatRate(details);
  },
  // What a combo holds may change later, and a sale of before keeps what it held.
  complete(context, details, before) {
    const { name } = soldRow(details);
    const isAsBefore = before && isSameName(soldRow(before.details).name, name);
    return isAsBefore ? {} : { [COMBO_KEY]: comboNamed(context, name) };
  },
  apply: bookSale,
});

defineActionRules(CATALOGUE_TYPES, {
  check(details) {
    if (!catalogueName(details)) refuse(400, 'detail_required', ['A name is required.', 'Jina linahitajika.']);
    if (detailNumber(details, ...CATALOGUE_PRICE_KEYS) < 0)
      refuse(400, 'invalid_number', ['A price cannot be below 0.', 'Bei haiwezi kuwa chini ya 0.']);
  },
  // A second record of one name would leave the first one's price in force.
  apply(context, { details }, before) {
    const name = catalogueName(details);
    const names = liveActions(context, ...CATALOGUE_TYPES).map((item) => nameKey(catalogueName(item.details)));
    if (names.filter((other) => other === nameKey(name)).length > 1) {
      refuse(409, 'catalogue_name_taken', [
        `${name} is already in the catalogue.`,
        `${name} tayari ipo kwenye katalogi.`,
      ]);
    }
    followCataloguePrice(context, details, before?.details);
  },
});
