/*
 * Drives a store through requests from a buyer and a shopkeeper, then checks the orders, invoices,
 * stock and pages they leave behind. The visitor posts forms to the storefront, while the
 * company's `api` changes records as the shop would. The same figures recur: a bag costs 20,000,
 * delivery 5,000 and stock starts at ten, so expected totals can be worked out by hand.
 * `toMatchObject` on a list also checks its length, so a list of one element says that there is no
 * second record.
 */
import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { payDocument, paymentTrash, refundHeld } from '#server/accounting/documents/payments.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { transactionLock } from '#server/ledger/transaction-lock.ts';
import { companies } from '#server/platform/company/members.ts';
import { everyOrder } from '#server/platform/testing/same-facts.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { priceField, quantityField, type Typed } from './place-order.ts';
import { stockForOrders } from './shelf.ts';
import { coupons, orders, reviews, shoppers } from './store-records.ts';
import { openRiceStore } from './testing/rice-store.ts';

const STORE = '/api/ecommerce';

/**
 * Puts a company, a visitor and a rice store together with the helpers that act on them. `order`
 * goes through `send`, so both post as the visitor. `stock` is a function because the count has to
 * be taken again after a change.
 */
async function riceStore() {
  const [company, visitor] = [await testCompany(), await testVisitor()];
  const store = await openRiceStore(company);
  // `typed` is spread last, so a test can replace the name, phone or form key. The random key
  // makes a call count as a new form; passing a fixed key sends the same form again.
  const send = (form: string, typed: Typed) =>
    visitor.send('POST', store.home + form, { formKey: randomUUID(), name: 'Asha', phone: '0712 345 678', ...typed });
  return {
    ...company,
    ...store,
    send,
    // The delivery key begins with its price, here 5,000, and a test can replace it through
    // `typed`.
    order: (quantity: number, typed: Typed = {}) =>
      send('orders', {
        [quantityField(store.productId)]: String(quantity),
        delivery: '5000 Ilala: Standard',
        ...typed,
      }),
    read: async (path = '') => (await visitor.send('GET', store.home + path)).text(),
    stock: () => stockForOrders(company.context)(store.itemId),
  };
}

test('an order raises one invoice, draws on stock and follows its payment', async () => {
  const { api, context, order, stock } = await riceStore();
  await api.post(`${STORE}/coupons`, { code: 'ten', value: 10, maximumUses: 1 });
  const typed = { coupon: 'ten', formKey: 'once' };
  // Both sends carry the key `once`. The second is also answered with a redirect, but adds no
  // invoice and takes no stock: ten bags less three leaves seven.
  expect([(await order(3, typed)).status, (await order(3, typed)).status]).toEqual([303, 303]);
  // Three bags make 60,000, the coupon takes ten percent off the goods alone, and delivery adds
  // 5,000: 54,000 + 5,000 = 59,000.
  expect(documents.list(context)).toMatchObject([{ totalAmount: 59_000 }]);
  expect(stock()).toBe(7);

  // `sourceRecordId` is the id of the order behind the invoice. Once the invoice is paid, neither
  // cancelling nor deleting that order takes the sale back.
  for (const invoice of documents.list(context)) {
    payDocument(context, invoice, { paidAmount: 59_000 });
    await api.put(`${STORE}/orders/${invoice.sourceRecordId}/status`, { status: 'cancelled' });
    expect(orders.list(context)).toMatchObject([{ total: 59_000, paymentStatus: 'paid' }]);
    await api.delete(`${STORE}/orders/${invoice.sourceRecordId}`);
  }
  expect(documents.list(context)).toMatchObject([{ status: 'paid' }]);
  // The deleted order's coupon use still counts because it was paid, and `TEN` finds the coupon
  // created as `ten`. Its three bags stay out of stock as well, so eight are refused.
  expect(await (await order(1, { coupon: 'TEN' })).text()).toContain('used up');
  expect(await (await order(8)).text()).toContain('Only 7 of');
});

test('an order holds what its invoice holds by now, and is taken at no price that the visitor has not seen', async () => {
  const { api, context, itemId, productId, order, read } = await riceStore();
  // Stands for the hidden price field of a page drawn while a bag cost 20,000.
  const seen = { [priceField(productId)]: '20000' };
  expect((await order(2, seen)).status).toBe(303);
  const invoiceId = documents.list(context)[0]?.invoiceId ?? '';
  // One bag instead of two and a dearer delivery: 20,000 + 7,000 = 27,000, which the order list
  // must report. An invoice line's `productId` is the inventory item's id, while the order list
  // answers with the store's own product id.
  const lines = [{ description: 'Rice', productId: itemId, quantity: 1, unitPrice: 20_000, taxRate: 0 }];
  await api.put(`/api/accounting/invoices/${invoiceId}`, {
    lines: [...lines, { description: 'Delivery (Kinondoni)', quantity: 1, unitPrice: 7000, taxRate: 0 }],
  });
  const changed = { total_amount: 27_000, items: [{ productId, quantity: 1 }], services: ['Delivery (Kinondoni)'] };
  expect(await api.get(`${STORE}/orders`)).toMatchObject({ orders: [changed] });

  // The old form still says 20,000, so the order is refused and the count stays at one. A page
  // drawn now carries the new price in its hidden field.
  await api.put(`/api/inventory/items/${itemId}`, { sellingPrice: 24_000 });
  expect(await (await order(1, seen)).text()).toContain('now costs TSh 24,000');
  expect(await read()).toContain(`name="${priceField(productId)}" value="24000"`);
  expect(orders.count(context)).toBe(1);
});

test('what a store has sold costs what the goods did, in whichever order that is entered', async () => {
  // The callback opens a store in the company it is given and returns named steps. The steps are
  // functions, so each looks up its records when it runs and not while the steps are being listed.
  await everyOrder(async (company) => {
    const { home, itemId, productId } = await openRiceStore(company);
    const visitor = await testVisitor();
    const { api, context } = company;
    const buy = (quantity: number) =>
      visitor.send('POST', `${home}orders`, {
        formKey: randomUUID(),
        name: 'Asha',
        phone: '0765000111',
        delivery: '5000 Ilala: Standard',
        [quantityField(productId)]: String(quantity),
      });
    // Tells the two orders apart by total: three bags with delivery make 65,000, two make 45,000.
    const mistaken = () => orders.list(context).find(({ total }) => total === 65_000);
    return {
      ordered: () => buy(2),
      'ordered by mistake': () => buy(3),
      cancelled: () => api.put(`${STORE}/orders/${mistaken()?.orderId}/status`, { status: 'cancelled' }),
      'cost price corrected': () => api.put(`/api/inventory/items/${itemId}`, { openingRate: 12_000 }),
      'more came': () =>
        api.post('/api/inventory/stock-movements', {
          itemId,
          movementType: 'adjustment_in',
          quantity: 10,
          unitCost: 15_000,
        }),
    };
  });
});

test("a buyer is an existing customer only with that customer's phone number", async () => {
  const { context, order } = await riceStore();
  // A number written with the country code equals the one with a leading zero, so the first order
  // goes to this customer. The second and third orders share one number in two spellings and make
  // one new customer, the fourth makes another: three in all. The new ones get their number added
  // to the name.
  const asha = { displayName: 'Asha', phone: '+255 712 345 678' };
  const { customerId } = customers.insert(context, { customerId: 'asha', ...asha });
  for (const phone of ['0712345678', '0765 000 111', '+255765000111', '0765000222'])
    expect((await order(1, { phone })).status).toBe(303);
  const names = ['Asha', 'Asha (0765000111)', 'Asha (0765000111)', 'Asha (0765000222)'];
  expect(documents.list(context).map((invoice) => invoice.customerName)).toEqual(names);
  expect(documents.list(context, { customerId })).toHaveLength(1);
  expect(customers.list(context)).toHaveLength(3);
});

test('goods that name no tax bear the VAT of a registered company, and withheld tax makes none dearer', async () => {
  const { api, context, itemId, order, read } = await riceStore();
  // With a VRN on the company, 18 percent comes on top of the bag: 20,000 becomes 23,600. Delivery
  // stays at 5,000, which gives 28,600.
  companies.update(context, context.tenantId, { vrn: '40-031245-K' });
  expect(await read()).toContain('23,600');
  await order(1);
  expect(orders.list(context)).toMatchObject([{ total: 28_600 }]);
  // Withheld tax is not added to the price, so despite the rate of 0.05 the bag is back at 20,000
  // and the new order totals 25,000. The earlier order keeps its 28,600.
  await api.put(`/api/inventory/items/${itemId}`, { taxCode: 'wht-5', taxRate: 0.05 });
  expect(await read()).toContain('20,000');
  await order(1);
  expect(orders.list(context)).toMatchObject([{ total: 28_600 }, { total: 25_000 }]);
});

test('cancelling an unpaid order voids its invoice, returns the stock and the coupon, and is final', async () => {
  const { api, context, order, stock } = await riceStore();
  await api.post(`${STORE}/coupons`, { code: 'TEN', value: 10, maximumUses: 1 });
  await order(2, { coupon: 'TEN' });
  expect(stock()).toBe(8);
  const path = `${STORE}/orders/${orders.list(context)[0]?.orderId}/status`;
  await api.put(path, { status: 'cancelled' });
  expect([stock(), documents.list(context)[0]?.status]).toEqual([10, 'voided']);
  // The stock and the coupon use have been given back by now, so reopening the order is refused
  // with a conflict.
  await expect(api.put(path, { status: 'pending' })).rejects.toMatchObject({ status: 409 });
  expect(coupons.list(context)).toMatchObject([{ usedCount: 0 }]);
});

test.each([
  ['TRA has its receipt', { fiscalizationStatus: 'submitted' }],
  ['its month is locked', { issueDate: addDays(today(), -1) }],
])('an unpaid order is cancelled only after its invoice was credited where %s', async (_why, invoice) => {
  const { api, context, order } = await riceStore();
  await order(2);
  const [placed] = orders.list(context);
  const invoiceId = placed?.invoiceId ?? '';
  // Writes the state of each case straight onto the invoice: a submitted fiscal status, or an
  // issue date of yesterday under a lock dated today.
  documents.update(context, invoiceId, invoice);
  transactionLock.merge(context, { date: today() });
  const cancel = () => api.put(`${STORE}/orders/${placed?.orderId}/status`, { status: 'cancelled' });
  await expect(cancel()).rejects.toMatchObject({ error: 'invoice_kept' });
  // The refusal leaves the order pending, so the same `cancel` can be tried again once a credit
  // note exists.
  expect(orders.list(context)).toMatchObject([{ status: 'pending' }]);
  // A single line worth the invoice's whole total credits it in full. Nothing is outstanding after
  // that, and the second cancel goes through.
  const { totalAmount } = documents.get(context, invoiceId);
  const lines = [{ description: 'Refused', quantity: 1, unitPrice: totalAmount, taxRate: 0 }];
  createDocument(context, { documentType: 'credit_note', linkedDocumentId: invoiceId, lines });
  await cancel();
  expect(documents.get(context, invoiceId)).toMatchObject({ outstandingAmount: 0, creditedAmount: totalAmount });
});

test('a customer is not deleted while an order of theirs is on its way', async () => {
  const { api, context, order } = await riceStore();
  await order(1);
  const [placed] = orders.list(context);
  const remove = () => api.delete(`${STORE}/customers/${placed?.customerId}`);
  // The refusal has to name the order that stands in the way. The `-` only keeps the matcher's
  // argument a string if no order was placed.
  await expect(remove()).rejects.toMatchObject({ message: expect.stringContaining(placed?.orderNumber ?? '-') });
  await api.put(`${STORE}/orders/${placed?.orderId}/status`, { status: 'delivered' });
  await remove();
  expect(shoppers.count(context)).toBe(0);
});

test('a payment typed on a cancelled order by mistake leaves nothing sold once it is deleted, and restored brings the sale back', async () => {
  const { api, context, order, stock } = await riceStore();
  await api.post(`${STORE}/coupons`, { code: 'TEN', value: 10, maximumUses: 1 });
  await order(2, { coupon: 'TEN' });
  const [placed] = orders.list(context);
  const invoice = documents.get(context, placed?.invoiceId ?? '');
  // The payment comes before the cancel, so the cancel meets a paid invoice. Deleting the payment
  // afterwards leaves a cancelled order with nothing paid: its invoice is voided and the two bags
  // return, from eight to ten.
  payDocument(context, invoice, { paidAmount: invoice.totalAmount });
  await api.put(`${STORE}/orders/${placed?.orderId}/status`, { status: 'cancelled' });
  await api.post(`/api/accounting/invoices/${invoice.invoiceId}/delete-payments`, {});
  expect([stock(), documents.list(context)[0]?.status, orders.list(context)[0]?.paymentStatus]).toEqual([
    10,
    'voided',
    'voided',
  ]);
  // Restoring the payment turns all of that round: two bags leave the stock again, the invoice is
  // paid and the coupon use counts once more.
  const [deleted] = paymentTrash.list(context);
  await api.post(`/api/accounting/payment-trash/${deleted?.trashId}/restore`, {});
  expect([stock(), documents.list(context)[0]?.status, coupons.list(context)[0]?.usedCount]).toEqual([8, 'paid', 1]);
});

test('deleting an order undoes it only while it is neither shipped nor paid', async () => {
  const { api, context, order, stock } = await riceStore();
  // A processing order is undone by the delete, so its two bags return. A shipped one is not, and
  // neither is the pending one, because 1,000 has been paid on it. Two orders of two bags stay
  // sold, which leaves six of ten.
  for (const status of ['processing', 'shipped', 'pending']) {
    await order(2);
    // Earlier rounds have deleted their orders, so the pending one found here is the one just
    // placed.
    const [placed] = orders.list(context, { status: 'pending' });
    const invoice = documents.get(context, placed?.invoiceId ?? '');
    if (status === 'pending') payDocument(context, invoice, { paidAmount: 1000 });
    await api.put(`${STORE}/orders/${placed?.orderId}/status`, { status });
    await api.delete(`${STORE}/orders/${placed?.orderId}`);
  }
  expect(orders.count(context)).toBe(0);
  expect(stock()).toBe(6);
  expect(documents.list(context).map(({ status }) => status === 'voided')).toEqual([true, false, false]);
});

test('a refused order changes nothing, and a discount never exceeds the goods', async () => {
  const { api, context, order, storeId, itemId } = await riceStore();
  await api.post(`${STORE}/coupons`, { code: 'BIG', type: 'fixed', value: 90_000, minimumOrderAmount: 40_000 });
  await api.post(`${STORE}/coupons`, { code: 'OFF', value: 5, is_active: false });
  // Refused in turn for no quantity, a negative one, a fraction, a short phone number, goods of
  // 20,000 under the minimum of 40,000, an inactive coupon, and a delivery key whose price is not
  // the 5,000 on offer.
  const refused: [number, Typed][] = [
    [0, {}],
    [-1, {}],
    [1.5, {}],
    [1, { phone: '12' }],
    [1, { coupon: 'BIG' }],
    [1, { coupon: 'OFF' }],
    [2, { coupon: 'BIG', delivery: '0 Ilala: Standard' }],
  ];
  for (const [quantity, typed] of refused)
    expect(await (await order(quantity, typed)).text()).toContain('role="alert"');
  // Both coupons still have a use count of 0, and no shopper was left behind by a refused form.
  expect([orders.count(context), shoppers.count(context), coupons.count(context, { usedCount: 0 })]).toEqual([0, 0, 2]);

  // Two bags come to 40,000, just enough for the coupon. Its 90,000 is cut down to those goods, so
  // only the delivery of 5,000 remains, and with pickup the total is 0.
  await order(2, { coupon: 'BIG' });
  await order(2, { coupon: 'BIG', delivery: '0 Pickup at Store', phone: '+255712345678' });
  // Neither the order sent to a draft store nor the one for an item priced at 0 is taken, so the
  // list below has two totals. The two orders used spellings of one phone number, hence one
  // shopper.
  await api.put(`${STORE}/stores/${storeId}`, { storeStatus: 'draft' });
  await order(1);
  await api.put(`${STORE}/stores/${storeId}`, { storeStatus: 'published' });
  await api.put(`/api/inventory/items/${itemId}`, { sellingPrice: 0 });
  await order(1);
  expect(orders.list(context).map(({ total }) => total)).toEqual([5000, 0]);
  expect(shoppers.count(context)).toBe(1);
});

test('only a buyer is verified, and only an approved review is shown', async () => {
  const { api, context, order, send, read, productId } = await riceStore();
  await order(1);
  // This review is sent with the phone number that has just ordered, the next with another, so
  // only the first is marked as a buyer's.
  await send('reviews', { productId, rating: '5', body: 'Tamu <b>sana</b>' });
  await send('reviews', { productId, rating: '1', phone: '0755 000 111' });
  const listed = reviews.list(context);
  expect(listed.map((review) => review.isVerifiedBuyer)).toEqual([true, false]);
  expect(await read()).not.toContain('Tamu');
  // Once approved, the review appears with its tags escaped, so a browser shows them as text.
  await api.put(`${STORE}/reviews/${listed[0]?.reviewId}`, { status: 'approved' });
  expect(await read()).toContain('Tamu &lt;b&gt;');
});

test('the storefront shows no script, draft page, cost or unchecked style', async () => {
  const { api, read } = await riceStore();
  await api.post(`${STORE}/pages`, {
    title: 'About',
    content: '<p onclick="x()">Hi</p><script>x()</script>',
    is_published: true,
  });
  // The same title gets the slug `about-2`, and without `is_published` the page stays a draft.
  await api.post(`${STORE}/pages`, { title: 'About', content: 'Unfinished' });
  // The article closing right after the paragraph shows that the click handler and the whole
  // script element are gone.
  expect(await read('pages/about')).toContain('<p>Hi</p></article>');
  expect(await read('pages/about-2')).not.toContain('Unfinished');
  // An unknown colour or font gives way to the saved one, and the tagline is escaped. The optional
  // comma in the pattern catches the number both plain and grouped.
  expect(await read('?preview=1&primaryColor=red;evil&fontFamily=evil&tagline=<script>')).not.toMatch(
    /evil|<script|13,?579/u,
  );
});

test('stores, addresses, products and categories are not doubled', async () => {
  const { api, storeSlug, itemId } = await riceStore();
  const other = await testCompany();
  // Store addresses are shared by all companies, so a second company cannot take this one. The
  // next check is about count: a company that has a store gets no second.
  await expect(other.api.post(`${STORE}/stores`, { storeName: 'Copy', storeSlug })).rejects.toMatchObject({
    error: 'slug_taken',
  });
  await expect(api.post(`${STORE}/stores`, { storeName: 'Second' })).rejects.toMatchObject({ status: 409 });
  await expect(api.post(`${STORE}/products`, { inventoryItemId: itemId })).rejects.toMatchObject({
    error: 'product_already_exists',
  });
  // The leading space is trimmed, and the sync must find this category and not add another.
  await api.post(`${STORE}/categories`, { name: ' food' });
  await api.post(`${STORE}/categories/sync-from-inventory`);
  expect(await api.get(`${STORE}/categories`)).toMatchObject({ categories: [{ name: 'food' }] });
});

// Three bags of 20,000 with a delivery of 5,000: one bag comes back.
test.each([
  [['pay', 'return', 'refund'], 65_000],
  [['pay', 'refund', 'return'], 65_000],
  [['return', 'pay'], 45_000],
])('an order that is %o counts what was kept, and asks for no more than that when cancelled', async (steps, sum) => {
  const { api, context, order, itemId } = await riceStore();
  await order(3);
  const [placed] = orders.list(context);
  const [invoiceId, path] = [placed?.invoiceId ?? '', `${STORE}/orders/${placed?.orderId}`];
  const back = { description: 'Rice', productId: itemId, quantity: 1, unitPrice: 20_000, taxRate: 0 };
  // Looked up at each call, so it also sees a note made by an earlier step.
  const credit = () => documents.findBy(context, { documentType: 'credit_note' });
  // A refund needs a credit note, so `refund` runs `return` to get one. When the `return` step
  // comes later, it finds that note through `credit` and makes no second.
  const acts: Record<string, () => unknown> = {
    pay: () => payDocument(context, documents.get(context, invoiceId), { paidAmount: sum }),
    return: () =>
      credit() ?? createDocument(context, { documentType: 'credit_note', linkedDocumentId: invoiceId, lines: [back] }),
    refund: () => refundHeld(context, acts.return?.() as AccountingDocument, { source: 'cash', amount: 20_000 }),
  };
  for (const step of steps) acts[step]?.();

  // Paying 65,000 and handing back 20,000 leaves the same 45,000 as paying only that after the
  // return: two bags and the delivery.
  expect(await api.get(`${STORE}/orders`)).toMatchObject({ orders: [{ payment_status: 'paid', kept_amount: 45_000 }] });
  expect(await api.get(`${STORE}/customers`)).toMatchObject({ customers: [{ total_spent: 45_000 }] });
  // Cancelling reports the money still held. The customer then has no order counted, but the
  // 45,000 stays in what they spent until it is refunded.
  expect(await api.put(`${path}/status`, { status: 'cancelled' })).toMatchObject({ paid_amount: 45_000 });
  expect(await api.get(`${STORE}/customers`)).toMatchObject({ customers: [{ order_count: 0, total_spent: 45_000 }] });
  // What is left on the invoice, 40,000 for two bags and 5,000 for delivery, equals the 45,000
  // refunded below, so nothing is kept.
  const rest = [
    { ...back, quantity: 2 },
    { description: 'Delivery', quantity: 1, unitPrice: 5000, taxRate: 0 },
  ];
  const last = createDocument(context, { documentType: 'credit_note', linkedDocumentId: invoiceId, lines: rest });
  refundHeld(context, last, { source: 'cash', amount: 45_000 });
  expect(await api.get(`${STORE}/orders`)).toMatchObject({ orders: [{ payment_status: 'credited', kept_amount: 0 }] });
});
