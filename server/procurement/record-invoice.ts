/*
 * Books a supplier's invoice against a purchase order as an accounting bill plus a purchase
 * invoice record, each holding the other's id. recordInvoice gets the bill's lines from billLines,
 * which has matchInvoice check the quantities against what the order still has open, then stores
 * both records and passes the invoice to applyLandedCosts. followBill works from the accounting
 * side: given the bill before and after a change, it refuses altered postings or goods quantities,
 * and applies landed costs again when the bill's recorded standing or credited amount has changed.
 */
import { isDeepStrictEqual } from 'node:util';
import { documentTotals } from '#contract/accounting/document-totals.ts';
import type { AccountingDocument, LineInput } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { roundMoney } from '#contract/money.ts';
import { lineNet, purchaseInvoiceTotals } from '#contract/procurement/invoice-totals.ts';
import { poInvoiceableLines } from '#contract/procurement/order-progress.ts';
import type { Charge, PurchaseInvoiceInput } from '#contract/procurement/purchase-invoice.ts';
import { documentPosting } from '#server/accounting/documents/document-postings.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { newId } from '#server/platform/store/ids.ts';
import { applyLandedCosts, costWithVat, stockedLines } from './landed-cost.ts';
import { billedInvoices, isRecorded, presentOrder } from './order-standing.ts';
import { type InvoiceRecord, type OrderRecord, purchaseInvoices, purchaseOrders } from './procurement-records.ts';
import { matchOpenLines } from './receive-goods.ts';
import { auditOrder } from './save-order.ts';

/**
 * The Record type makes the compiler demand a label as soon as Charge gains another kind.
 */
const CHARGE_NAMES: Record<Charge['kind'], string> = {
  freight: inBoth(['Freight', 'Usafirishaji']),
  insurance: inBoth(['Insurance', 'Bima']),
  customs_duty: inBoth(['Customs duty', 'Ushuru wa forodha']),
  excise_duty: inBoth(['Excise duty', 'Ushuru wa bidhaa']),
  clearing: inBoth(['Clearing', 'Ugomboaji']),
  other: inBoth(['Other charge', 'Gharama nyingine']),
};

/**
 * Pairs the invoice's lines with the order lines they bill, or refuses when a quantity exceeds
 * what is open. billLines needs the pairs; followBill calls it for the refusal alone.
 */
function matchInvoice(context: TenantContext, order: OrderRecord, invoice: PurchaseInvoiceInput, ownId?: string) {
  // An invoice already stored is left out by its own id, or its quantities could count as taken
  // and it would be refused against itself. Without ownId every billed invoice counts, which suits
  // a new one that is not stored yet.
  const others = billedInvoices(context, order.purchaseOrderId).filter(
    (billed) => billed.invoice.purchaseInvoiceId !== ownId,
  );
  const standing = presentOrder(context, order, others);
  return matchOpenLines(standing, poInvoiceableLines(standing), invoice.lines, (line) =>
    refuse(409, 'over_invoiced', [
      `More than is open to invoice for ${line.itemName}`,
      `Ni zaidi ya kinachoweza kuwekwa kwenye ankara kwa ${line.itemName}`,
    ]),
  );
}

/** Whatever belongs to stock goes to Goods Received Not Invoiced, which the receipt and the landed cost clear. */
function billLines(context: TenantContext, order: OrderRecord, invoice: PurchaseInvoiceInput): LineInput[] {
  const stocked = stockedLines(context, order);
  const hasGoods = invoice.lines.some((line) => stocked.has(line.purchaseOrderLineId));
  // An invoice with charges alone has no stocked line, so its charges go to the freight account
  // whatever landedCostMethod says.
  const chargesGoToStock = hasGoods && invoice.landedCostMethod !== 'none';
  // The unit price is the line's cost divided by its quantity and left unrounded: a cost of 100
  // for 3 units gives 33.333…, which comes back to 100 when multiplied. The quantity must
  // therefore not be zero. When input VAT is not recoverable the rate becomes 0, so the bill adds
  // no tax on top of the cost.
  const priced = (quantity: number, net: number, taxRate: number) => ({
    quantity,
    unitPrice: costWithVat(invoice, net, taxRate) / quantity,
    taxRate: invoice.inputVatRecoverable ? taxRate : 0,
  });
  const lines = [
    ...matchInvoice(context, order, invoice).map(({ line, ...billed }) => ({
      ...priced(billed.quantity, lineNet(billed), billed.taxRate),
      description: line.description,
      productId: line.itemId,
      unitOfMeasure: line.unitOfMeasure,
      accountCode: stocked.has(line.purchaseOrderLineId) ? ACCOUNT.goodsReceivedNotInvoiced : ACCOUNT.generalExpenses,
    })),
    ...invoice.charges.map(({ kind, description, amount, taxRate }) => ({
      ...priced(1, amount, taxRate),
      description: [CHARGE_NAMES[kind], description].filter(Boolean).join(': '),
      accountCode: chargesGoToStock ? ACCOUNT.goodsReceivedNotInvoiced : ACCOUNT.freight,
    })),
  ];
  // A bill rounds its tax once and the supplier's invoice on every line, which may differ by a cent.
  const unitPrice = roundMoney(purchaseInvoiceTotals(invoice).total - documentTotals(lines).totalAmount);
  // Three lines of 1.03 net at 18% carry 0.19 tax each on the supplier's invoice, 3.66 in all,
  // while the bill taxes 3.09 once at 0.56 and reaches 3.65. The extra line of 0.01 makes the bill
  // equal what the supplier asks; it is negative when the bill comes out higher.
  const rounding = {
    description: inBoth(['Rounding', 'Kukadiria senti']),
    quantity: 1,
    unitPrice,
    taxRate: 0,
    accountCode: ACCOUNT.inputVat,
  };
  return unitPrice === 0 ? lines : [...lines, rounding];
}

/**
 * Refusals come before the first write: billLines is evaluated as an argument of createDocument,
 * so an over-invoiced line stops the call before a bill exists.
 */
export function recordInvoice(context: TenantContext, order: OrderRecord, input: PurchaseInvoiceInput): InvoiceRecord {
  if (order.isPaidAsExpense)
    refuse(409, 'order_paid_as_expense', [
      'This order is already paid and booked as an expense.',
      'Oda hii imeshalipwa na kuingizwa kama matumizi.',
    ]);
  if (input.dueDate < input.supplierInvoiceDate) {
    refuse(400, 'due_before_invoice', [
      'The due date cannot be before the invoice date',
      'Tarehe ya kulipa haiwezi kutangulia tarehe ya ankara',
    ]);
  }
  // Currency and exchange rate come from the order, so the bill is booked at the order's rate and
  // not at one of the invoice date.
  const { purchaseOrderId, purchaseOrderNumber, branchId, currencyCode, exchangeRate } = order;
  // The id is drawn before either record exists because the bill must name the invoice as its
  // source, and the invoice in turn stores the id of the bill.
  const purchaseInvoiceId = newId('purchase-invoice');
  const bill = createDocument(context, {
    documentType: 'bill',
    status: 'received',
    referenceNumber: input.supplierInvoiceNumber,
    orderNumber: purchaseOrderNumber,
    customerId: order.supplierId,
    customerName: order.supplierName,
    issueDate: input.supplierInvoiceDate,
    dueDate: input.dueDate,
    notes: input.notes,
    branchId,
    currencyCode,
    exchangeRate,
    sourceModule: 'procurement',
    sourceRecordId: purchaseInvoiceId,
    lines: billLines(context, order, input),
  });
  documents.update(context, bill.invoiceId, { adoptedAs: order.adoptedAs });
  // The input is spread first, so the ids, numbers and currency set below win over fields of the
  // same name in it.
  const invoice = purchaseInvoices.insert(context, {
    ...input,
    purchaseInvoiceId,
    purchaseOrderId,
    purchaseOrderNumber,
    branchId,
    currencyCode,
    accountingBillId: bill.invoiceId,
    accountingBillNumber: bill.referenceNumber,
    totalAmount: bill.totalAmount,
    withholdingTaxAmount: purchaseInvoiceTotals(input).withheld,
  });
  auditOrder(context, order, 'invoiced');
  applyLandedCosts(context, invoice);
  // Read again after the landed costs are applied, so the caller gets the record as it now stands
  // rather than as inserted.
  return purchaseInvoices.get(context, invoice.purchaseInvoiceId);
}

/**
 * Only lines on Goods Received Not Invoiced count, in bill order; quantities of expenses and
 * charges on other accounts are ignored.
 */
const quantitiesOnOrder = ({ lines }: AccountingDocument) =>
  lines.flatMap(({ accountCode, quantity }) => (accountCode === ACCOUNT.goodsReceivedNotInvoiced ? quantity : []));

/**
 * Voiding or deleting the bill in accounting is how a purchase invoice is taken back. Its amounts cannot be edited there, nor
 * what came: 1,000 tablets for 10 boxes are another receipt.
 */
export function followBill(context: TenantContext, before: AccountingDocument, after: AccountingDocument): void {
  const invoice = purchaseInvoices.find(context, before.sourceRecordId);
  // A bill without a matching invoice also ends here, since undefined never equals its id.
  if (invoice?.accountingBillId !== before.invoiceId) return;

  // Both versions are posted as if received and not deleted, so voiding or deleting alone shows no
  // difference and only a change in the posting itself is refused.
  const asIssued = (bill: AccountingDocument) =>
    documentPosting({ ...bill, status: 'received', deletedAt: undefined })?.lines;
  if (!isDeepStrictEqual(asIssued(before), asIssued(after))) {
    refuse(409, 'bill_from_order', [
      `This bill belongs to ${invoice.purchaseOrderNumber}: delete it and record the purchase invoice again.`,
      `Bili hii ni ya ${invoice.purchaseOrderNumber}: ifute kisha urekodi upya ankara ya manunuzi.`,
    ]);
  }
  // Postings hold amounts, so 10 at 100 turned into 1,000 at 1 would pass the check above; the
  // quantities are compared separately.
  if (!isDeepStrictEqual(quantitiesOnOrder(before), quantitiesOnOrder(after))) {
    refuse(409, 'bill_from_order', [
      `These goods came in with ${invoice.purchaseOrderNumber}. Delete this bill, correct the receipt, then order the right quantity anew.`,
      `Bidhaa hizi ziliingia kwa ${invoice.purchaseOrderNumber}. Futa bili hii, sahihisha mapokezi, kisha uagize upya idadi sahihi.`,
    ]);
  }
  const [stood, stands] = [before, after].map((bill) => isRecorded(context, bill));
  if (stood === stands && before.creditedAmount === after.creditedAmount) return;
  const { purchaseOrderId, purchaseInvoiceId } = invoice;
  // A bill that counts again needs its quantities back, and another invoice may have taken them
  // meanwhile.
  if (stands && !stood) matchInvoice(context, purchaseOrders.get(context, purchaseOrderId), invoice, purchaseInvoiceId);
  applyLandedCosts(context, invoice, after);
}
