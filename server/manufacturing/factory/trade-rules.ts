/*
 * Checks and books what the plant takes in and pays for, and keeps the catalogue's names unique.
 * The checks look at the typed details alone, while the apply steps work on stock, documents and
 * prices. A receipt is split in two: rows of stocked items go into stock and onto a bill, and the
 * others become an expense. Sales and scrap typed before the goods are settled in between, once
 * the goods are in.
 */
import type { DocumentInput } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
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
} from '#contract/manufacturing/trade-lines.ts';
import { nameKey } from '#contract/name-key.ts';
import { refuse } from '#server/platform/refuse.ts';
import { receiveStock } from '#server/stock/move-stock.ts';
import { bookDocument, currencyOf, dayOf, movedBy } from '../action-books.ts';
import { liveActions } from '../action-records.ts';
import { defineActionRules, requirePositive, requireText } from '../action-rules.ts';
import { costAccount } from '../cost-accounts.ts';
import { issueEarlierSales } from './counter-sales.ts';
import { followCataloguePrice } from './product-items.ts';
import { takeOutEarlierScrap } from './scrap-rules.ts';
import { requireQuantities, stockedItemOf } from './stocked-rows.ts';

/** Nothing when the rows cost nothing. */
function purchaseOf(rows: ReceivedRow[], head: DocumentInput): DocumentInput | undefined {
  // The whole cost of a row is one unit, with the real quantity only in the description. So 3 kg
  // for 1,000 stays 1,000, with no price of 333.33 to round.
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
  // With a total of 100, rows of 60 and 30 are refused if both have their own cost, but pass if a
  // third row has none. Own costs above the total are always refused, and without a total there is
  // nothing to compare.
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
    // The result is not used here, so the call matters only for what it refuses.
    currencyOf(details);
    if (rows.some(({ cost }) => cost < 0))
      refuse(400, 'invalid_number', ['The cost cannot be below 0.', 'Gharama haiwezi kuwa chini ya 0.']);
    requireCostsToAgree(details);
  },
  apply(context, action) {
    const rows = receivedRows(action.details);
    // These are the same row objects as in rows. The split into two documents below finds them by
    // identity, so a copy made here would be booked twice.
    const stocked = rows.filter((row) => stockedItemOf(context, row));
    for (const { inventoryItemId = '', qty, cost } of stocked) {
      const quantity = qty ?? 0;
      // The cost is that of the whole row, so it is converted and then divided: 10 pieces for 50
      // at a rate of 2,500 come in at 12,500 each.
      receiveStock(context, {
        ...movedBy(action),
        itemId: inventoryItemId,
        quantity,
        bookCost: (cost * currencyOf(action.details).exchangeRate) / quantity,
        movementType: 'purchase_receipt',
        narration: inBoth(['Materials received', 'Malighafi zimepokelewa']),
      });
    }
    // This waits until all rows are in stock, since an earlier sale may have used several of these
    // items. Within one loop it could look for goods that are still to come.
    for (const item of stocked.flatMap((row) => stockedItemOf(context, row) ?? [])) {
      issueEarlierSales(context, item, dayOf(action));
      takeOutEarlierScrap(context, item, dayOf(action));
    }
    const customerName = detailText(action.details, 'Supplier');
    const bill = { customerName, documentType: 'bill', accountCode: ACCOUNT.goodsReceivedNotInvoiced } as const;
    const others = rows.filter((row) => !stocked.includes(row));
    // One receipt can need both documents, and 'stock' and 'expense' tell them apart.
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
  apply(context, action, before) {
    const { details } = action;
    const description = detailText(details, 'Expense type');
    const accountCode = costAccount(context, action, before, 'Expense type');
    // The amount is booked whole, as a single line without tax.
    bookDocument(context, action, 'expense', {
      documentType: 'expense',
      customerName: detailText(details, 'Paid to'),
      notes: detailText(details, 'Notes'),
      lines: [{ description, quantity: 1, unitPrice: detailNumber(details, 'Amount'), taxRate: 0, accountCode }],
    });
  },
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
    // The record being applied is among the live ones too, so one match is its own and only a
    // second means that the name is taken. Names are compared by their key, across all catalogue
    // types.
    if (names.filter((other) => other === nameKey(name)).length > 1) {
      refuse(409, 'catalogue_name_taken', [
        `${name} is already in the catalogue.`,
        `${name} tayari ipo kwenye katalogi.`,
      ]);
    }
    followCataloguePrice(context, details, before?.details);
  },
});
