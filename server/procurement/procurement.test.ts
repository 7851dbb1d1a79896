/*
 * Drives orders, receipts, supplier invoices and payments through the API of a test company, and
 * reads the outcome from stock balances, ledger accounts and stored documents. `cementOrder` sets
 * up a company with one draft order and returns helpers bound to it, so that a test reads as a
 * sequence of steps. Their order matters: an order is approved before goods come in, goods come in
 * before they are invoiced, and an invoice exists before it is paid. Expected amounts follow from
 * that order's unit cost of 20,000 and tax of 18% unless a test sets its own.
 */
import { expect, test } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import type { Item } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { OrderRequest } from '#contract/procurement/order-request.ts';
import type { PurchaseInvoice } from '#contract/procurement/purchase-invoice.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import type { ServedOrder } from '#contract/procurement/served-records.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { addBranch, defaultWarehouse } from '#server/platform/company/locations.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { issueStock } from '#server/stock/move-stock.ts';
import { stockBalances } from '#server/stock/stock-balances.ts';
import { receipts } from './procurement-records.ts';

const ORDERS = '/api/procurement/purchase-orders';
const SUPPLIER = { supplierId: 'Wazo', supplierName: 'Wazo' };
const FREIGHT = { charges: [{ kind: 'freight', amount: 12_000 }] };

/**
 * The order is worth 10 × 20,000 × 1.18 = 236,000 of cement plus 50,000 for an untaxed delivery,
 * 286,000 in all. It starts as a draft, so a test that wants goods or bills calls `approve` first.
 * `more` is spread last and can replace the fields before it or add to them, as the dollar test
 * does with currency and rate.
 */
async function cementOrder(more: object = {}) {
  const company = await testCompany();
  const { api, context } = company;
  const { itemId } = await api.post<Item>('/api/inventory/items', { name: 'Cement', itemType: 'goods' });
  const order = await api.post<PurchaseOrder>(ORDERS, {
    ...SUPPLIER,
    branchId: 'main',
    lines: [
      { description: 'Cement', itemId, quantity: 10, unitCost: 20_000, taxRate: 0.18 },
      { description: 'Delivery', quantity: 1, unitCost: 50_000 },
    ],
    ...more,
  });
  const path = `${ORDERS}/${order.purchaseOrderId}`;
  // Only the ids are kept, so a body built from them has no quantity, price or tax except what the
  // test gives it.
  const [cement, delivery] = order.lines.map(({ purchaseOrderLineId }) => ({ purchaseOrderLineId }));
  return {
    ...company,
    itemId,
    order,
    path,
    // The price defaults to the ordered one. Another price makes the invoice differ from the value
    // at which the goods came in.
    cement: (quantity: number, unitPrice = 20_000) => ({ ...cement, quantity, unitPrice, taxRate: 0.18 }),
    delivery: { ...delivery, quantity: 1, unitPrice: 50_000 },
    approve: () => api.post(`${path}/approve`),
    // Each quantity becomes an entry of its own for the same cement line: `receive(6, 5)` asks for
    // 11 in one request. A negative quantity takes goods back.
    receive: (...quantities: number[]) =>
      api.post(`${path}/receive`, { lines: quantities.map((quantityReceived) => ({ ...cement, quantityReceived })) }),
    // `rest` comes last, so a second invoice can replace the number W-1. `as` sends the request
    // with the rights of another member.
    async invoice(lines: object[], rest: object = {}, as = api) {
      const body = { supplierInvoiceNumber: 'W-1', supplierInvoiceDate: today(), dueDate: today(), lines, ...rest };
      return (await as.post<{ purchaseInvoice: PurchaseInvoice }>(`${path}/invoices`, body)).purchaseInvoice;
    },
    // The amount is in the currency of the order: 100 at a rate of 2900 takes 290,000 out of cash.
    pay: (amount: number, exchangeRate?: number) => api.post<PurchaseOrder>(`${path}/pay`, { amount, exchangeRate }),
    // Debits come out positive and credits negative, so a debt in `payables` and money paid out of
    // `cash` are below zero.
    balances: (...names: (keyof typeof ACCOUNT)[]) => names.map((name) => accountBalance(context, ACCOUNT[name])),
  };
}

/**
 * Compares the error code alone, so the wording shown to users may change. The result has to be
 * awaited, or the next step would run before the refusal is known.
 */
const refused = (call: Promise<unknown>, error: string) => expect(call).rejects.toMatchObject({ error });

test('an order is received, invoiced and paid, and stock and ledger agree', async () => {
  const { order, approve, receive, invoice, pay, cement, delivery, balances } = await cementOrder();
  expect(order.totalAmount).toBe(286_000);
  await refused(receive(6), 'order_not_placed');
  await approve();
  // Each entry would fit alone, but together they ask for 11 of 10. The whole request is refused
  // before any goods move, which is why the 6 can still be received next.
  await refused(receive(6, 5), 'over_receipt');
  await receive(6);
  // Nothing is invoiced yet, so even 1 is more than is owed.
  await refused(pay(1), 'overpayment');
  await refused(invoice([cement(7)]), 'over_invoiced');

  // Cement 120,000, its VAT 21,600, delivery 50,000 and freight 10,000 make 201,600. The 2% is
  // withheld on the 170,000 of cement and delivery, without VAT or freight: 3400.
  const more = { charges: [{ kind: 'freight', amount: 10_000 }], withholdingTaxRate: 0.02 };
  expect(await invoice([cement(6), delivery], more)).toMatchObject({
    totalAmount: 201_600,
    withholdingTaxAmount: 3400,
  });
  // What the supplier gets is 201,600 − 3400 = 198,200, so one shilling more is refused and the
  // two payments below settle it exactly.
  await refused(pay(198_201), 'overpayment');
  await pay(100_000);
  await pay(98_200);
  // Freight is part of what the cement cost: 120,000 + 10,000 = 130,000. The receipt's credit in
  // `goodsReceivedNotInvoiced` is cleared by the invoice, and the tax withheld is still owed.
  expect(
    balances('inventory', 'goodsReceivedNotInvoiced', 'payables', 'withholdingTaxPayable', 'inputVat', 'cash'),
  ).toEqual([130_000, 0, 0, -3400, 21_600, -198_200]);
});

test('orders of one supplier and status are added up for the dashboard', async () => {
  const { api, order, approve } = await cementOrder();
  const lines = [{ description: 'Nails', quantity: 2, unitCost: 7000 }];
  await api.post(ORDERS, { ...SUPPLIER, branchId: 'main', lines });
  const sums = async () =>
    (await api.get<{ purchaseOrders: ServedOrder[] }>(`${ORDERS}?summed=1`)).purchaseOrders.map((sum) => [
      sum.supplierName,
      sum.status,
      sum.count,
      sum.totalAmount,
    ]);
  // Two drafts of one supplier make a single row: 286,000 + 2 × 7000 = 300,000.
  expect(await sums()).toEqual([['Wazo', 'draft', 2, order.totalAmount + 14_000]]);
  await approve();
  // Once one of them is approved the two differ in status, so each gets a row of its own.
  expect(await sums()).toHaveLength(2);
});

// Follows the cement count through corrections: 8 come, 2 are taken back, 6 are invoiced, and one
// more comes, goes and comes again. That leaves 7 received and 6 invoiced when the order is
// cancelled.
test('a wrong receipt is taken back from its place, and the rest of a short delivery is given up', async () => {
  const { api, context, path, itemId, approve, receive, invoice, pay, cement, delivery, balances } =
    await cementOrder();
  await approve();
  const approved = await api.get<PurchaseOrder>(path);
  await receive(8);
  // 2 more would fit within the 10 ordered, so the only reason left to refuse is the record
  // version, which dates from before the receipt of 8.
  const lines = approved.lines.slice(0, 1).map((line) => ({ ...line, quantityReceived: 2 }));
  const unaware = api.withHeaders({ 'x-record-version': approved.updatedAt }).post(`${path}/receive`, { lines });
  await refused(unaware, 'outdated');
  await refused(receive(-9), 'over_return');
  await receive(-2);
  await invoice([cement(6)]);
  // All 6 that remain are invoiced. Only goods that are received and not yet invoiced can be taken
  // back through the order.
  await refused(receive(-1), 'over_return');
  expect(balances('inventory', 'goodsReceivedNotInvoiced')).toEqual([120_000, 0]);
  await receive(1);
  // 7 came and 7 are issued, so nothing is on the shelf when the next correction takes one back.
  // Stock may go below zero for that: the count becomes −1.
  issueStock(context, { itemId, quantity: 7, movementType: 'sale_issue' });
  // It was typed wrong, though some of it is sold.
  await receive(-1);
  expect(stockBalances(context).map(({ quantityOnHand }) => quantityOnHand)).toEqual([-1]);
  await receive(1);

  expect(await api.post(`${path}/cancel`)).toMatchObject({ status: 'cancelled' });
  // The code is `over_receipt` and not `order_not_placed`: a cancelled order that has received
  // goods still counts as placed, but nothing is left to receive on it.
  await refused(receive(1), 'over_receipt');
  // Cancelling gives up only what has not come. The seventh bag and the delivery can still be
  // billed and paid: 7 × 20,000 × 1.18 = 165,200 for the cement, then 50,000.
  await invoice([cement(1)], { supplierInvoiceNumber: 'W-2' });
  expect(await pay(165_200)).toMatchObject({ paymentStatus: 'paid' });
  await invoice([delivery], { supplierInvoiceNumber: 'W-3' });
  expect(await pay(50_000)).toMatchObject({ paymentStatus: 'paid' });
  // 7 of 10 had come, so the order returns as partly received and the last 3 are open again.
  expect(await api.post(`${path}/restore`, { reinstate: true })).toMatchObject({ status: 'partially_received' });
  await receive(3);
});

test('an order that was cancelled stays so when all that came is taken back', async () => {
  const { api, context, path, approve, receive } = await cementOrder();
  await approve();
  await receive(3);
  const page = await api.get('/api/procurement/receipts?limit=5&offset=0&search=PO-');
  expect(page).toMatchObject({ total: 1, offset: 0, receipts: [{}] });
  await api.post(`${path}/cancel`);
  // Without its receipts the order still says that 3 came, but not where. Taking them back is
  // refused, since no place is known from which they should leave.
  for (const { receiptId } of receipts.list(context)) receipts.trash(context, receiptId);
  await refused(receive(-3), 'receipt_missing');
  for (const { receiptId } of receipts.listTrash(context)) receipts.restore(context, receiptId);
  // With the receipts restored the same request succeeds. The count falls to zero, which changes
  // the status that reinstating will lead to, but not the cancelled status itself.
  await receive(-3);
  expect(await api.get(path)).toMatchObject({ status: 'cancelled' });
  expect(await api.post(`${path}/restore`, { reinstate: true })).toMatchObject({ status: 'approved' });
});

// The delivery is owed at 50,000 less 5%, 47,500, and the cement at 236,000. The first payment of
// 60,000 covers the delivery and leaves 12,500 for the cement, so 223,500 stays open and 283,500
// is paid in all.
test('one payment settles several invoices, the oldest first', async () => {
  const { approve, receive, invoice, pay, cement, delivery, balances } = await cementOrder();
  await approve();
  await receive(10);
  await invoice([delivery], { withholdingTaxRate: 0.05 });
  await invoice([cement(10)]);
  expect(await pay(60_000)).toMatchObject({ paymentStatus: 'partially_paid' });
  expect(balances('withholdingTaxPayable')).toEqual([-2500]);
  expect(await pay(223_500)).toMatchObject({ paymentStatus: 'paid', amountPaid: 283_500 });
});

// Each row gives the price and options of an invoice for 6 bags, of which 4 are on the shelf and 2
// are sold, then the expected inventory, cost of sales and freight expense. Freight of 12,000 adds
// 2000 a bag: 4 × 22,000 and 2 × 22,000. At 19,000 both shares fall by 1000 a bag. VAT that cannot
// be claimed makes a bag cost 23,600.
test.each([
  ['freight by value', 20_000, FREIGHT, [88_000, 44_000, 0]],
  ['freight as an expense', 20_000, { ...FREIGHT, landedCostMethod: 'none' }, [80_000, 40_000, 12_000]],
  ['a lower price', 19_000, {}, [76_000, 38_000, 0]],
  ['VAT that cannot be claimed', 20_000, { inputVatRecoverable: false }, [94_400, 47_200, 0]],
])('%s is shared between the shelf and what was sold', async (_name, price, more, expected) => {
  const { context, itemId, approve, receive, invoice, cement, balances } = await cementOrder();
  await approve();
  await receive(6);
  // Sold before the invoice arrives, so these two leave at the ordered cost and the difference has
  // to reach `costOfSales` afterwards.
  issueStock(context, { itemId, quantity: 2, movementType: 'sale_issue' });
  await invoice([cement(6, price)], more);
  // The final zero holds for each row: whatever the price or the charges, the invoice clears
  // exactly what the receipt booked.
  expect(balances('inventory', 'costOfSales', 'freight', 'goodsReceivedNotInvoiced')).toEqual([...expected, 0]);
});

test('the bill has the total of the supplier, who rounds every line', async () => {
  const { approve, receive, invoice, cement } = await cementOrder();
  await approve();
  await receive(3);
  // A line of 0.25 with 18% tax is 0.295, which rounds to 0.30, and three of them make 0.90.
  // Rounding only the sum, 0.885, would miss the supplier's total.
  expect((await invoice([cement(1, 0.25), cement(1, 0.25), cement(1, 0.25)])).totalAmount).toBe(0.9);
});

// The order, the sale and the item spell the name differently, in capitals and in the double
// space, and still have to meet. Neither the order line nor the sale has an item id when it is
// written.
test('goods that were ordered and invoiced by name come and go as the item that was entered meanwhile', async () => {
  const { api, context, addMember } = await testCompany();
  const { branchId } = addBranch(context, { name: 'Mwanza' });
  const lines = [{ description: 'River  sand', quantity: 10, unitCost: 1000 }];
  const order = await api.post<PurchaseOrder>(ORDERS, { ...SUPPLIER, branchId, lines });
  const path = `${ORDERS}/${order.purchaseOrderId}`;
  await api.post(`${path}/approve`);
  const sold = { description: 'River sand', quantity: 3, unitPrice: 2000 };
  // Sold before Inventory has the item, so no stock can leave yet. The first receipt links this
  // line to the item and issues its 3.
  await api.post('/api/accounting/invoices', { customerName: 'Juma', status: 'sent', lines: [sold] });
  await api.post('/api/inventory/items', { name: 'river sand' });
  const { purchaseOrderLineId } = order.lines[0] ?? {};
  // The storekeeper reaches only the Mwanza branch, where the goods arrive.
  const storekeeper = addMember({ roles: ['procurement'], accessAllBranches: false, branchIds: [branchId] });
  // The first receipt gives the order line its item id, so the second comes in under the same
  // item.
  for (const quantityReceived of [4, 6])
    await storekeeper.api.post(`${path}/receive`, { lines: [{ purchaseOrderLineId, quantityReceived }] });
  const dated = { supplierInvoiceNumber: 'W-1', supplierInvoiceDate: today(), dueDate: today() };
  await api.post(`${path}/invoices`, { ...dated, lines: [{ purchaseOrderLineId, quantity: 10, unitPrice: 1000 }] });
  // The 10 lie where they came, while the sale leaves its own place at −3. Together that is 7 ×
  // 1000 in the ledger.
  expect(stockBalances(context).map(({ quantityOnHand }) => quantityOnHand)).toEqual([10, -3]);
  expect(accountBalance(context, ACCOUNT.inventory)).toBe(7000);
  expect(accountBalance(context, ACCOUNT.goodsReceivedNotInvoiced)).toBe(0);
});

test('goods whose item was deleted come in as the one that bears its name, and not before there is one', async () => {
  const { api, context, itemId, approve, receive, invoice, cement, balances } = await cementOrder();
  await approve();
  await receive(4);
  await api.delete(`/api/inventory/items/${itemId}`);
  // With no item of that name there is nothing to receive into, so the goods are refused and not
  // booked under the deleted one.
  await refused(receive(6), 'item_deleted');
  await api.post('/api/inventory/items', { name: 'Cement', itemType: 'goods' });
  await receive(6);
  expect(stockBalances(context).map(({ quantityOnHand }) => quantityOnHand)).toEqual([6]);
  const books = () => balances('inventory', 'stockAdjustments', 'goodsReceivedNotInvoiced');
  // Freight is 1200 a bag. The 6 under the new item carry 120,000 + 7200. The 4 that went with the
  // deleted item were written off to `stockAdjustments`, so their 80,000 grows there by 4800.
  const { accountingBillId, landedCost } = await invoice([cement(10)], FREIGHT);
  expect([landedCost?.status, ...books()]).toEqual(['applied', 127_200, 84_800, 0]);
  await api.delete(`/api/accounting/invoices/${accountingBillId}`);
  // Deleting the bill makes all 10 returnable again. 6 leave the new item, and for the 4 of the
  // deleted one the loss is reversed, since there is no stock to take.
  await receive(-10);
  expect(books()).toEqual([0, 0, 0]);
});

// The main branch places the order and owes for it, while the goods arrive in the warehouse of
// Mwanza. `stockInTransit` carries the value between the two, so each branch balances by itself.
test('what one branch orders for another is its own debt, also when some of it goes back', async () => {
  const { api, context, branchId: head, itemId } = await cementOrder();
  const { branchId } = addBranch(context, { name: 'Mwanza' });
  const { warehouseId } = defaultWarehouse(context, branchId);
  const ordered = {
    branchId: head,
    warehouseId,
    lines: [{ description: 'C', itemId, quantity: 10, unitCost: 20_000 }],
  };
  const order = await api.post<PurchaseOrder>(ORDERS, { ...SUPPLIER, ...ordered });
  const path = `${ORDERS}/${order.purchaseOrderId}`;
  const [line] = order.lines.map(({ purchaseOrderLineId }) => ({ purchaseOrderLineId }));
  const receive = (quantityReceived: number) => api.post(`${path}/receive`, { lines: [{ ...line, quantityReceived }] });
  const NAMES = ['inventory', 'goodsReceivedNotInvoiced', 'payables', 'stockInTransit'] as const;
  const books = () =>
    [head, branchId].map((id) => NAMES.map((name) => accountBalance(context, ACCOUNT[name], { branchIds: [id] })));

  await api.post(`${path}/approve`);
  await receive(8);
  await receive(-3);
  // 8 came and 3 went back, which leaves 5 × 20,000. The first row is the branch that ordered, the
  // second the one that holds the goods.
  expect(books()).toEqual([
    [0, -100_000, 0, 100_000],
    [100_000, 0, 0, -100_000],
  ]);
  const dated = { supplierInvoiceNumber: 'W-1', supplierInvoiceDate: today(), dueDate: today() };
  const lines = [{ ...line, quantity: 5, unitPrice: 20_000 }];
  const { purchaseInvoice } = await api.post<{ purchaseInvoice: PurchaseInvoice }>(`${path}/invoices`, {
    ...dated,
    ...FREIGHT,
    lines,
  });
  // The 12,000 of freight follows the same path: owed by the main branch, added to the goods in
  // Mwanza, and matched in `stockInTransit` on both sides.
  expect(books()).toEqual([
    [0, 0, -112_000, 112_000],
    [112_000, 0, 0, -112_000],
  ]);
  const back = {
    itemId,
    warehouseId,
    quantity: 1,
    outcome: 'returned',
    supplierId: SUPPLIER.supplierId,
    returnCost: 0,
  };
  await api.post('/api/inventory/stock-disposals', back);
  // A bag now costs 112,000 ÷ 5 = 22,400, and returning one lowers the debt to 89,600. The goods
  // leave Mwanza, but its own `payables` stays at zero.
  expect(books().map(([, , owed]) => owed)).toEqual([-89_600, 0]);
  const [credit] = documents.list(context, { documentType: 'vendor_credit' });
  // With both the credit and the bill voided, the 5 bags count as received and not invoiced, so
  // they can go back through the order and leave every account here at zero.
  await api.put(`/api/accounting/invoices/${credit?.invoiceId}`, { status: 'voided' });
  await api.put(`/api/accounting/invoices/${purchaseInvoice.accountingBillId}`, { status: 'voided' });
  await receive(-5);
  expect(books().flat().filter(Boolean)).toEqual([]);
});

// The clerk may invoice but has no access to a warehouse, so adding freight to the goods fails
// while the invoice itself stands.
test('a failed landed cost leaves the invoice, and is added once however often it is retried', async () => {
  const company = await cementOrder();
  const { api, approve, receive, invoice, cement, balances } = company;
  await approve();
  await receive(6);
  const clerk = company.addMember({ roles: ['procurement'], accessAllWarehouses: false, warehouseIds: [] });
  const { purchaseInvoiceId, landedCost } = await invoice([cement(6)], FREIGHT, clerk.api);
  expect(landedCost?.status).toBe('failed');
  await api.post(`/api/procurement/purchase-invoices/${purchaseInvoiceId}/landed-cost`);
  // The second retry must change nothing: 120,000 + 12,000 = 132,000, and not 144,000.
  await api.post(`/api/procurement/purchase-invoices/${purchaseInvoiceId}/landed-cost`);
  expect(balances('inventory', 'goodsReceivedNotInvoiced')).toEqual([132_000, 0]);
});

test('deleting the bill in accounting takes the invoice back; editing its amounts is refused', async () => {
  const { api, approve, receive, invoice, cement, balances } = await cementOrder();
  await approve();
  await receive(6);
  const bill = `/api/accounting/invoices/${(await invoice([cement(6)], FREIGHT)).accountingBillId}`;
  await refused(api.put(bill, { lines: [{ description: 'Cement', unitPrice: 1 }] }), 'bill_from_order');
  const { lines } = await api.get<AccountingDocument>(bill);
  // 600 pieces at 200 come to the same amount as 6 bags at 20,000, so only the quantity gives the
  // change away. It would no longer match what was received.
  const asPieces = lines.map((line) => ({ ...line, quantity: line.quantity * 100, unitPrice: line.unitPrice / 100 }));
  await expect(api.put(bill, { lines: asPieces })).rejects.toThrow('correct the receipt');
  // The same lines sent back unchanged are accepted, so notes can be edited on a bill that came
  // from an order.
  await api.put(bill, { lines, notes: 'By lorry' });
  await api.delete(bill);
  // The freight leaves the goods together with the bill: 132,000 falls back to 120,000.
  expect(balances('inventory', 'payables')).toEqual([120_000, 0]);
  await invoice([cement(6)]);
  // The 6 bags are billed anew by now. Restoring the first bill would invoice 12 of 6.
  await refused(api.post(`${bill}/restore`), 'over_invoiced');
});

test('what went back before it was invoiced is never owed, and a credit for the rest lowers what it cost', async () => {
  const company = await cementOrder();
  const { api, context, itemId, approve, receive, invoice, cement, balances } = company;
  await approve();
  await receive(10);
  issueStock(context, { itemId, quantity: 4, movementType: 'sale_issue' });
  const back = { itemId, quantity: 2, outcome: 'returned', supplierId: SUPPLIER.supplierId };
  await api.post('/api/inventory/stock-disposals', back);
  // Of 10 bags 4 are sold and 2 returned, which leaves 4 on the shelf. The supplier has 8 to bill,
  // 160,000, and no gain or loss arises, since the return undoes the receipt at its own cost.
  expect(balances('inventory', 'goodsReceivedNotInvoiced', 'stockAdjustments')).toEqual([80_000, -160_000, 0]);
  const toWarehouseId = defaultWarehouse(context, addBranch(context, { name: 'Mwanza' }).branchId).warehouseId;
  await api.post('/api/inventory/stock-transfers', { itemId, quantity: 3, toWarehouseId });
  // This bag was received at the main warehouse and sent on. Returning it from Mwanza still
  // reduces what is to be billed, to 7 × 20,000, and does not touch the bag on the main shelf.
  await api.post('/api/inventory/stock-disposals', { ...back, quantity: 1, warehouseId: toWarehouseId });
  expect(stockBalances(context).map(({ quantityOnHand }) => quantityOnHand)).toEqual([1, 2]);
  expect(balances('inventory', 'goodsReceivedNotInvoiced', 'stockAdjustments')).toEqual([60_000, -140_000, 0]);
  const { accountingBillId } = await invoice([cement(7)]);
  const bill = await api.get<AccountingDocument>(`/api/accounting/invoices/${accountingBillId}`);
  // The credit copies the lines of the bill, with whatever ties them to their goods, and changes
  // only the price.
  const credit = (unitPrice: number) =>
    api.post('/api/accounting/invoices', {
      documentType: 'vendor_credit',
      linkedDocumentId: accountingBillId,
      lines: bill.lines.map((line) => ({ ...line, unitPrice })),
    });
  await credit(1000);
  // 1000 off each of 7 bags: 3 are still in stock and 4 are sold, so inventory falls by 3000 and
  // cost of sales by 4000.
  expect(balances('inventory', 'costOfSales', 'goodsReceivedNotInvoiced')).toEqual([57_000, 76_000, 0]);
});

test('a credit lowers what the item cost that it names, and no other on its bill', async () => {
  const { api, context } = await testCompany();
  const lines = await Promise.all(
    ['Tyre', 'Pads'].map(async (name) => {
      const { itemId } = await api.post<Item>('/api/inventory/items', { name, itemType: 'goods' });
      return { description: name, itemId, quantity: 10, unitCost: 1000 };
    }),
  );
  const { purchaseOrderId, lines: ordered } = await api.post<PurchaseOrder>(ORDERS, { ...SUPPLIER, lines });
  const path = `${ORDERS}/${purchaseOrderId}`;
  const came = ordered.map(({ purchaseOrderLineId }) => ({ purchaseOrderLineId, quantityReceived: 10 }));
  const billed = ordered.map(({ purchaseOrderLineId }) => ({ purchaseOrderLineId, quantity: 10, unitPrice: 1000 }));
  await api.post(`${path}/approve`);
  await api.post(`${path}/receive`, { lines: came });
  const dates = { supplierInvoiceDate: today(), dueDate: today() };
  await api.post(`${path}/invoices`, { supplierInvoiceNumber: 'T-1', ...dates, lines: billed });
  const [bill] = documents.list(context, { documentType: 'bill' });
  // Only the line for the pads is credited: 10 × 200 lowers their value to 8000, and the tyres
  // keep their 10,000.
  const credited = bill?.lines.filter(({ description }) => description === 'Pads');
  await api.post('/api/accounting/invoices', {
    documentType: 'vendor_credit',
    linkedDocumentId: bill?.invoiceId,
    lines: credited?.map((line) => ({ ...line, unitPrice: 200 })),
  });
  const values = stockBalances(context).map(({ itemName, inventoryValue }) => [itemName, inventoryValue]);
  expect(Object.fromEntries(values)).toEqual({ Tyre: 10_000, Pads: 8000 });
});

test('goods priced in dollars are credited on their own bill, in its money', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const { itemId } = await api.post<Item>('/api/inventory/items', { name: 'Filter', currencyCode: 'USD' });
  const money = { currencyCode: 'USD', exchangeRate: 2500 };
  // An earlier bill of the same supplier in the same currency. The credit for returned goods must
  // pass it by, though it is older.
  const other = { documentType: 'bill', status: 'received', customerId: SUPPLIER.supplierId, totalAmount: 900 };
  await api.post('/api/accounting/invoices', { ...other, ...money });
  const lines = [{ description: 'Filter', itemId, quantity: 20, unitCost: 20 }];
  const { purchaseOrderId, lines: ordered } = await api.post<PurchaseOrder>(ORDERS, { ...SUPPLIER, ...money, lines });
  const path = `${ORDERS}/${purchaseOrderId}`;
  await api.post(`${path}/approve`);
  const purchaseOrderLineId = ordered[0]?.purchaseOrderLineId;
  await api.post(`${path}/receive`, { lines: [{ purchaseOrderLineId, quantityReceived: 20 }] });
  const billed = [{ purchaseOrderLineId, quantity: 20, unitPrice: 20 }];
  const dates = { supplierInvoiceDate: today(), dueDate: today() };
  await api.post(`${path}/invoices`, { supplierInvoiceNumber: 'F-1', ...dates, lines: billed });
  const back = { itemId, quantity: 10, outcome: 'returned', supplierId: SUPPLIER.supplierId };
  await api.post('/api/inventory/stock-disposals', back);
  expect(documents.list(context, { documentType: 'vendor_credit' })).toMatchObject([{ ...money, totalAmount: 200 }]);
  // The order's bill of 20 × 20 = 400 drops by the 10 returned to 200, and the unrelated one still
  // has its 900 outstanding.
  expect(documents.list(context, { documentType: 'bill' })).toMatchObject([
    { outstandingAmount: 900 },
    { outstandingAmount: 200 },
  ]);
  expect(accountBalance(context, ACCOUNT.stockAdjustments)).toBe(0);

  // Whatever a dollar costs today.
  const [held] = stockBalances(context);
  expect(held).toMatchObject({ inventoryValue: 200, exchangeRate: 2500 });
});

test('a paid bill that was credited in full is recorded again at the right price', async () => {
  const { api, context, path, itemId, approve, receive, invoice, pay, cement, balances } = await cementOrder();
  await approve();
  await receive(6);
  issueStock(context, { itemId, quantity: 3, movementType: 'sale_issue' });
  // Billed at ten times the ordered price: 6 × 200,000 × 1.18 = 1,416,000, which is then paid in
  // full.
  const { accountingBillId } = await invoice([cement(6, 200_000)]);
  await pay(1_416_000);
  const { lines } = await api.get<AccountingDocument>(`/api/accounting/invoices/${accountingBillId}`);
  const credit = await api.post<AccountingDocument>('/api/accounting/invoices', {
    documentType: 'vendor_credit',
    linkedDocumentId: accountingBillId,
    lines,
  });
  // The credit undoes the price difference on the 3 in stock and on the 3 sold. The goods are back
  // at their ordered cost and wait for a bill again, hence the −120,000.
  expect(balances('inventory', 'costOfSales', 'goodsReceivedNotInvoiced')).toEqual([60_000, 60_000, -120_000]);
  await invoice([cement(6)], { supplierInvoiceNumber: 'W-2' });
  expect(balances('inventory', 'costOfSales', 'goodsReceivedNotInvoiced')).toEqual([60_000, 60_000, 0]);
  // Only the second bill counts, 6 × 20,000 × 1.18. Without the credit the first would count again
  // too, which is why deleting the credit is refused.
  expect(await api.get(path)).toMatchObject({ invoicedAmount: 141_600 });
  await refused(api.delete(`/api/accounting/invoices/${credit.invoiceId}`), 'over_invoiced');
});

test('paying a foreign order at a higher rate is an exchange loss', async () => {
  const { approve, invoice, pay, delivery, balances } = await cementOrder({ currencyCode: 'USD', exchangeRate: 2850 });
  await approve();
  // The delivery line can be invoiced though nothing was received. The debt of 100 is booked at
  // 2850, 285,000, and paid at 2900, 290,000: the loss is 5000.
  await invoice([{ ...delivery, unitPrice: 100 }]);
  await pay(100, 2900);
  expect(balances('exchangeLoss', 'payables', 'cash')).toEqual([5000, 0, -290_000]);
});

test('only administrators cancel and delete, and never an order that is in the books', async () => {
  const company = await cementOrder();
  const { api, path, approve, receive, invoice, delivery } = company;
  const buyer = company.addMember({ roles: ['procurement'] }).api;
  await approve();
  await refused(buyer.post(`${path}/cancel`), 'admin_required');
  await refused(buyer.delete(path), 'admin_required');
  const { accountingBillId } = await invoice([delivery]);
  // Being an administrator does not help here: the order has a bill and no goods, and it can be
  // cancelled only once that bill is gone.
  await refused(api.post(`${path}/cancel`), 'order_in_use');
  await api.delete(`/api/accounting/invoices/${accountingBillId}`);
  await api.post(`${path}/cancel`);
  // Nothing had come when it was cancelled, so it no longer counts as placed. After a partial
  // delivery the same request is refused as `over_receipt`.
  await refused(receive(1), 'order_not_placed');
  await api.delete(path);
  // One call brings the order back from deletion and lifts the cancellation as well.
  expect(await api.post(`${path}/restore`, { reinstate: true })).toMatchObject({ status: 'approved' });
  await receive(10);
  await api.post(`${path}/receive`, { lines: [{ ...delivery, quantityReceived: 1 }] });
  // Both lines have come in full, so there is no rest to give up, unlike after a short delivery.
  await refused(api.post(`${path}/cancel`), 'order_in_use');
  await refused(api.delete(`${path}?permanent=1`), 'order_in_use');
});

test('an order made from a request has the text and tax of its item, and the note and unit that were asked for', async () => {
  const { api } = await testCompany();
  const { itemId } = await api.post<Item>('/api/inventory/items', {
    name: 'Cement',
    description: '42.5N, 50 kg',
    taxRate: 0.18,
  });
  const asked = { itemId, itemName: 'Cement', quantityRequested: 2, unitOfMeasure: 'bag', note: 'Dry ones' };
  const request = await api.post<OrderRequest>('/api/procurement/order-requests', {
    status: 'submitted',
    lines: [asked],
  });
  const { orderRequestLineId } = request.lines[0] ?? {};
  const path = `/api/procurement/order-requests/${request.orderRequestId}/purchase-orders`;
  // The request line is the only link to the item: text and tax are filled in from there, and 2 ×
  // 10,000 × 1.18 gives the 23,600.
  const lines = [{ orderRequestLineId, quantity: 2, unitCost: 10_000 }];
  expect(await api.post(path, { ...SUPPLIER, lines })).toMatchObject({
    purchaseOrder: {
      totalAmount: 23_600,
      lines: [{ itemName: 'Cement', description: 'Cement\n42.5N, 50 kg', unitOfMeasure: 'bag', note: 'Dry ones' }],
    },
  });
});

test('what is open on a request follows its orders', async () => {
  const { api } = await testCompany();
  const request = await api.post<OrderRequest>('/api/procurement/order-requests', {
    status: 'submitted',
    lines: [{ itemName: 'Paper', quantityRequested: 5 }],
  });
  const path = `/api/procurement/order-requests/${request.orderRequestId}`;
  const orderSome = (quantity: number) =>
    api.post<{ purchaseOrder: PurchaseOrder }>(`${path}/purchase-orders`, {
      ...SUPPLIER,
      lines: [{ orderRequestLineId: request.lines[0]?.orderRequestLineId, quantity, unitCost: 9000 }],
    });
  const { purchaseOrder: order } = await orderSome(5);
  // The first order takes all 5 that were requested, so not even 1 is left for another.
  await refused(orderSome(1), 'over_ordered');

  // Twice, as when the first reply was lost.
  const again = { ...order, lines: [{ ...order.lines[0], quantity: 3 }] };
  // The change from 5 to 3 must free 2 however often it arrives. Were it counted anew for each
  // request, the open quantity would be wrong after the second.
  await api.put(`${ORDERS}/${order.purchaseOrderId}`, again);
  await api.put(`${ORDERS}/${order.purchaseOrderId}`, again);
  expect(await api.get(path)).toMatchObject({ status: 'partially_ordered', lines: [{ quantityOpen: 2 }] });
  await api.delete(`${ORDERS}/${order.purchaseOrderId}`);
  // Deleting the order gives back everything it had taken, and the request stands as it did before
  // its first order.
  expect(await api.get(path)).toMatchObject({ status: 'submitted', lines: [{ quantityOpen: 5, allocations: [] }] });
});
