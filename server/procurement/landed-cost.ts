/*
 * Keeps the stock cost of an order's goods in step with the invoices for them. `applyLandedCosts`
 * allots the arrivals to the invoices by invoice date, works out in whole cents what each invoice
 * adds to the ordered cost, and compares this with the movements already made for it. Where they
 * differ, `put` takes the old movements off, makes new ones and notes the outcome on the invoice.
 * Goods whose item was deleted have no movement to adjust, so their part is posted as a loss, and
 * the invoice's `addedCosts` remember how much that was.
 */
import { isDeepStrictEqual } from 'node:util';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { fromMinorUnits, roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import { lineNet, vatOn } from '#contract/procurement/invoice-totals.ts';
import type { InvoiceLine, LandedCost, PurchaseInvoiceInput } from '#contract/procurement/purchase-invoice.ts';
import { documentPosting } from '#server/accounting/documents/document-postings.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { reverseEntries } from '#server/ledger/posting.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { Refusal } from '#server/platform/refuse.ts';
import { inOneRun } from '#server/stock/cost-run.ts';
import { items } from '#server/stock/items.ts';
import { adjustReceiptCost } from '#server/stock/move-stock.ts';
import { undoMovements } from '#server/stock/record-movement.ts';
import { movements } from '#server/stock/stock-records.ts';
import { type Arrival, arrivalsOf, changeLoss, isLost } from './arrivals.ts';
import { type BilledInvoice, billedInvoices } from './order-standing.ts';
import { type InvoiceRecord, type OrderRecord, purchaseInvoices, purchaseOrders } from './procurement-records.ts';

const sourceOf = ({ purchaseInvoiceId }: Pick<InvoiceRecord, 'purchaseInvoiceId'>) => ({
  type: 'landed_cost',
  id: purchaseInvoiceId,
});

/** The order's lines that a receipt put into stock. */
export function stockedLines(context: TenantContext, order: OrderRecord): Set<string> {
  // Looks at the parts and not at the quantity, so a line whose goods were all taken back still
  // counts.
  const stocked = arrivalsOf(context, order).filter(({ parts }) => parts.length > 0);
  return new Set(stocked.map(({ purchaseOrderLineId }) => purchaseOrderLineId));
}

/** VAT that cannot be claimed is part of what a thing costs. */
export function costWithVat(invoice: PurchaseInvoiceInput, net: number, taxRate: number): number {
  // A net of 1,000 with 180 of VAT costs 1,180 when the VAT cannot be claimed, and 1,000 when it
  // can.
  return roundMoney(net) + (invoice.inputVatRecoverable ? 0 : vatOn(net, taxRate));
}

/** Splits it by weight. Rounding the running sum makes the shares add up exactly. */
function shared<Part>(amount: number, parts: readonly Part[], weightOf: (part: Part) => number): number[] {
  // The weights must not add up to zero unless there are no parts, because the shares are divided
  // by their sum.
  const whole = sumBy(parts, weightOf);
  // 100 over three equal parts runs to 33, 67 and 100, which gives shares of 33, 34 and 33.
  const upTo = (count: number) => Math.round((amount * sumBy(parts.slice(0, count), weightOf)) / whole);
  return parts.map((_part, index) => upTo(index + 1) - upTo(index));
}

/** What the supplier's credits take off the goods. A credit for what went back to the supplier has moved its goods. */
function creditedGoods(context: TenantContext, { invoiceId }: AccountingDocument) {
  const credits = documents.list(context, { linkedDocumentId: invoiceId, documentType: 'vendor_credit' });
  return credits.filter(isInForce).flatMap((credit) => {
    // A line's own account goes before that of the whole document.
    const isGoods = ({ accountCode }: { accountCode?: string }) =>
      (accountCode || credit.accountCode) === ACCOUNT.goodsReceivedNotInvoiced;
    const posted = documentPosting(credit)?.lines.filter(isGoods) ?? [];
    const lines = credit.lines.filter((line) => isGoods(line) && line.lineSubtotal > 0);
    // The total comes from what was posted and the lines only divide it. The sign is turned, so
    // what came off the goods account is a positive amount here.
    const amounts = shared(-sumBy(posted, ({ minorUnits }) => minorUnits), lines, (line) => line.lineSubtotal);
    return lines.map(({ productId }, index) => ({ productId, amount: amounts[index] ?? 0 }));
  });
}

interface Covered {
  line: InvoiceLine;
  arrivals: Arrival[];
}

/** Each invoice is for the goods that came first, of those that no earlier one is for. */
function coveredBy(left: Arrival[], { invoice }: BilledInvoice): Covered[] {
  // Lowers the quantities in `left` itself, so the next invoice finds what this one did not take.
  // The invoices must therefore come in order of date. With arrivals of 6 and 4, an invoice for 8
  // takes 6 and 2 and leaves 2.
  return invoice.lines.map((line) => {
    let wanted = line.quantity;
    const arrivals = left.flatMap((arrival) => {
      const isOther = arrival.purchaseOrderLineId !== line.purchaseOrderLineId || arrival.parts.length === 0;
      const quantity = isOther ? 0 : Math.min(arrival.quantity, wanted);
      if (quantity <= 0) return [];
      wanted = roundQuantity(wanted - quantity);
      arrival.quantity = roundQuantity(arrival.quantity - quantity);
      // A copy with the quantity taken, since the arrival itself now holds what remains.
      return { ...arrival, quantity };
    });
    return { line, arrivals };
  });
}

interface AddedCost {
  receiptId: string;
  itemId: string;
  quantity: number;
  /** In cents. */
  amount: number;
}

/** What the invoice adds to the order's price: charges, a price difference, VAT that cannot be claimed, less credits. */
function addedCosts(
  context: TenantContext,
  order: OrderRecord,
  billed: BilledInvoice,
  covered: Covered[],
): AddedCost[] {
  const { invoice, bill } = billed;
  const goods = covered.filter(({ arrivals }) => arrivals.length > 0);
  if (goods.length === 0) return [];
  // With the method `none`, the charges stay out of the stock's cost.
  const charged =
    invoice.landedCostMethod === 'none'
      ? 0
      : sumBy(invoice.charges, ({ amount, taxRate }) => costWithVat(invoice, amount, taxRate));
  // Goods that are all free have no value to divide by, so their charges go by quantity.
  const byValue = invoice.landedCostMethod !== 'quantity' && sumBy(goods, ({ line }) => lineNet(line)) > 0;
  const weightOf = ({ line }: Covered) => (byValue ? lineNet(line) : line.quantity);
  // A line whose goods have not come gets no share. The others carry all the charges until a later
  // run counts it in.
  const charges = shared(toMinorUnits(charged), goods, weightOf).map(fromMinorUnits);
  const ordered = new Map(order.lines.map((line) => [line.purchaseOrderLineId, line]));
  const credits = new Map<Covered, number>();
  for (const { productId, amount } of creditedGoods(context, bill)) {
    // A credit for a known item goes to the lines of that item. Without a product, or when those
    // lines have no weight, it is spread over all the goods.
    const named = goods.filter(({ line }) => productId && ordered.get(line.purchaseOrderLineId)?.itemId === productId);
    const credited = sumBy(named, weightOf) > 0 ? named : goods;
    const shares = shared(amount, credited, weightOf);
    credited.forEach((one, index) => credits.set(one, (credits.get(one) ?? 0) + (shares[index] ?? 0)));
  }

  return goods.flatMap((one, index) => {
    const { line, arrivals } = one;
    const invoiced = costWithVat(invoice, lineNet(line), line.taxRate) + (charges[index] ?? 0);
    // Ten units ordered at 100 and invoiced at 105, with 30 of charges, add 1,050 + 30 - 1,000 =
    // 80. A lower price gives a negative extra, which makes the goods cheaper.
    const extra = invoiced - line.quantity * (ordered.get(line.purchaseOrderLineId)?.unitCost ?? 0);
    // `receiptId` is from here on the id of the stock movement that brought the part, not of the
    // goods receipt.
    const parts = arrivals.flatMap((arrival) =>
      arrival.parts.map(({ movementId, itemId, perUnit, costShare }) => ({
        receiptId: movementId,
        itemId,
        quantity: arrival.quantity * perUnit,
        weight: arrival.quantity * costShare,
      })),
    );
    // The extra is in the order's currency and is converted first. The credits were read from
    // ledger postings, so they come off after that.
    const amounts = shared(
      toMinorUnits(extra * order.exchangeRate) - (credits.get(one) ?? 0),
      parts,
      ({ weight }) => weight,
    );
    return parts.map(({ weight: _weight, ...part }, place) => ({ ...part, amount: amounts[place] ?? 0 }));
  });
}

function takeOff(context: TenantContext, invoice: InvoiceRecord): void {
  undoMovements(context, sourceOf(invoice));
  // Older ones had put what was sold by then straight on the cost of sales.
  reverseEntries(context, sourceOf(invoice));
}

const narrationOf = ({ supplierInvoiceNumber: number }: InvoiceRecord) =>
  inBoth([`Landed cost of ${number}`, `Gharama za kufikisha za ${number}`]);

/** In cents, what the invoice has added to goods whose item was deleted since. No movement tells it any more. */
function addedToLost(
  context: TenantContext,
  { exchangeRate }: OrderRecord,
  { landedCost, addedCosts: added = [] }: InvoiceRecord,
): number {
  // A failed attempt also leaves `addedCosts` on the invoice although nothing was applied, so its
  // status has to be checked. The amounts are stored in the order's currency and are converted
  // back.
  const lost = added.filter(({ itemId }) => landedCost?.status !== 'failed' && !items.find(context, itemId));
  return sumBy(lost, ({ amount }) => toMinorUnits(amount * exchangeRate));
}

function addToLost(context: TenantContext, { branchId }: OrderRecord, invoice: InvoiceRecord, cents: number): void {
  const date = firstOpenDay(context, invoice.supplierInvoiceDate);
  changeLoss(context, cents, { narration: narrationOf(invoice), branchId, date });
}

function put(
  context: TenantContext,
  order: OrderRecord,
  invoice: InvoiceRecord,
  added: AddedCost[],
  loss: number,
): void {
  const details = { source: sourceOf(invoice), narration: narrationOf(invoice) };
  // `none` counts as done too: the invoice was worked through and had nothing to add.
  let landedCost: LandedCost = { status: added.length > 0 ? 'applied' : 'none' };
  try {
    // The old cost comes off before the new one goes on, in one transaction, so a refusal halfway
    // does not leave the goods with a part of it.
    context.db.transaction(() =>
      inOneRun(context, () => {
        takeOff(context, invoice);
        for (const { receiptId, amount } of added)
          if (!isLost(context, receiptId)) adjustReceiptCost(context, receiptId, fromMinorUnits(amount), details);
        // Loss entries are posted without a source, so `takeOff` does not reach the earlier ones.
        // `loss` is for that reason a difference and not the full amount.
        addToLost(context, order, invoice, loss);
      }),
    );
  } catch (error) {
    // A refusal is kept on the invoice as its failure; other errors go on to the caller.
    if (!(error instanceof Refusal)) throw error;
    landedCost = { status: 'failed', error: error.message };
  }
  // Outside the transaction, so that a failure is noted as well.
  purchaseInvoices.update(context, invoice.purchaseInvoiceId, {
    landedCost,
    addedCosts: added.map(({ itemId, quantity, amount }) => ({
      itemId,
      quantity,
      amount: fromMinorUnits(amount) / order.exchangeRate,
    })),
  });
}

/**
 * Makes the goods of an order cost what its invoices say, from the day on which they came. A failure leaves the invoice,
 * and is tried again with it. What another, older invoice has put on the stock stays as it is. The invoice's `bill` may
 * just be changing.
 */
export function applyLandedCosts(
  context: TenantContext,
  { purchaseOrderId, purchaseInvoiceId: concerned }: Pick<InvoiceRecord, 'purchaseOrderId' | 'purchaseInvoiceId'>,
  bill?: AccountingDocument,
): void {
  const order = purchaseOrders.get(context, purchaseOrderId);
  const left = arrivalsOf(context, order);
  const billed = billedInvoices(context, purchaseOrderId, bill).toSorted((one, other) =>
    one.invoice.supplierInvoiceDate.localeCompare(other.invoice.supplierInvoiceDate),
  );
  const standing = new Set(billed.map(({ invoice }) => invoice.purchaseInvoiceId));
  // Looks for the concerned invoice only if it no longer stands among the billed ones. Its cost
  // then comes off before the others are worked out.
  const gone = purchaseInvoices.find(context, standing.has(concerned) ? undefined : concerned);
  if (gone) {
    takeOff(context, gone);
    // The minus takes back what was posted as a loss: 500 cents added earlier are now posted as
    // -500.
    addToLost(context, order, gone, -addedToLost(context, order, gone));
    // Emptied so that another run does not take the same loss back again. An older invoice without
    // the field stays recognisable as such.
    if (gone.addedCosts) purchaseInvoices.update(context, gone.purchaseInvoiceId, { addedCosts: [] });
  }
  for (const one of billed) {
    const invoice = purchaseInvoices.get(context, one.invoice.purchaseInvoiceId);
    // Done before the skip below, because a skipped invoice must still use up its goods; otherwise
    // the next one would be given them. Zero amounts are dropped, as they need no movement.
    const added = addedCosts(context, order, one, coveredBy(left, one)).filter(({ amount }) => amount !== 0);
    const isOlder = invoice.landedCost !== undefined && invoice.addedCosts === undefined;
    // Older and failed invoices are redone just when they are the concerned one, so a change to
    // one invoice does not retry the others.
    if ((isOlder || invoice.landedCost?.status === 'failed') && invoice.purchaseInvoiceId !== concerned) continue;
    const { type, id } = sourceOf(invoice);
    // What the stock carries from this invoice now, in the same shape as `wanted`, so the two can
    // be compared directly. The comparison also minds the order, and `put` makes the movements in
    // the order of `added`.
    const stands = movements
      .list(context, { referenceType: type, referenceId: id })
      .map(({ receiptId, carried }) => ({ receiptId, amount: carried }));
    const [wanted = [], lost = []] = [false, true].map((gone) =>
      added.flatMap(({ receiptId, amount }) => (isLost(context, receiptId) === gone ? [{ receiptId, amount }] : [])),
    );
    // If lost goods should carry 700 cents and 500 were added before, 200 more are posted. An
    // older invoice has no record of what it added, so nothing is posted for it.
    const loss = isOlder ? 0 : sumBy(lost, ({ amount }) => amount) - addedToLost(context, order, invoice);
    const isDone = invoice.landedCost && invoice.landedCost.status !== 'failed';
    // When nothing has changed, the movements stay untouched, so repeated runs do not rewrite the
    // stock's history.
    if (!isDone || loss !== 0 || !isDeepStrictEqual(stands, wanted)) put(context, order, invoice, added, loss);
  }
}
