/*
 * Plays a quarry's work through the API and checks stock, invoices, bills and rights along the
 * way. `quarry` and `soldDust` set up the stock, and `held` reads it back in the order of the
 * products in the settings. The central rule is that a load leaves the stock once: by its invoice
 * while the stone is not yet weighed, by its ticket afterwards. Where the order of the papers
 * could matter, `everyOrder` plays the same steps in different orders.
 */
import { expect, test } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Branch } from '#contract/company/location.ts';
import type { ManufacturingAction } from '#contract/manufacturing/action.ts';
import { PASS_KEY, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { sumBy } from '#contract/money.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { restoreDocument, trashDocument } from '#server/accounting/documents/save-document.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { everyOrder } from '#server/platform/testing/same-facts.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import { holdings } from '#server/stock/stock-records.ts';
import { actions } from '../action-records.ts';
import { record, stockedItem } from '../testing/plant.ts';
import { crushingSettings } from './crushing-rights.ts';
import { loadPapers } from './load-papers.ts';

/**
 * Net weight 32,400 − 12,150 = 20,250 kg, or 20.25 t. Tests override single fields, and the tare
 * of 12,150 stays the base of their sums.
 */
const TICKET = {
  'Ticket ID': 'WB-1',
  Vehicle: 'T1',
  Product: 'Aggregate',
  'Gross (kg)': '32400',
  'Tare (kg)': '12150',
};
const PASS = { 'Pass type': 'customer-sale', Vehicle: 'T1', 'Weighbridge ticket': 'WB-1' };

/**
 * Compares the error code and not the message. The answer is a promise, so a call without `await`
 * would let a failure slip by.
 */
const refusedAs = (work: Promise<unknown>, error: string) => expect(work).rejects.toMatchObject({ error });

/**
 * Keeps the order of the products, so index 0 is the item of the first product that was sent.
 */
const itemIds = ({ context }: SignedIn) =>
  crushingSettings(context).products.map(({ inventoryItemId }) => inventoryItemId);

/**
 * Adds up an item's holdings wherever they lie, so a test sees the total and not in which
 * warehouse it is.
 */
const held = (owner: SignedIn) =>
  itemIds(owner).map((itemId) => sumBy(holdings.list(owner.context, { itemId }), ({ quantity }) => quantity));

/**
 * Leaves 69.75 t of Aggregate (120 − 30 blended − 20.25 weighed), 50 t of Base and 40 t of Dust
 * (60 − 20 blended). Loads need a clearance here.
 */
async function quarry() {
  const owner = await testCompany();
  const products = ['Aggregate', 'Base', 'Dust'].map((name) => ({ id: name, name }));
  await owner.api.put('/api/manufacturing/crushing/settings', {
    settings: { products, dispatchClearanceRequired: true },
  });
  await record(owner, TYPE.run, { 'Output: Aggregate (t)': '120', 'Output: Dust (t)': '60' });
  await record(owner, TYPE.mix, {
    Product: 'Base',
    'Quantity (t)': '50',
    'Consumed Aggregate (t)': '30',
    'Consumed Dust (t)': '20',
  });
  await record(owner, TYPE.ticket, TICKET);
  return owner;
}

test('a weighed and invoiced load leaves once, when it is paid, and its transport is billed once', async () => {
  const owner = await quarry();
  const [ticket] = actions.list(owner.context, { actionType: TYPE.ticket });
  expect(held(owner)).toEqual([69.75, 50, 40]);
  await refusedAs(record(owner, TYPE.ticket, TICKET), 'ticket_number_taken');
  // The weight is judged before the number: `WB-1` is taken here too, yet the refusal is about the
  // weight. A gross equal to the tare is already too little.
  await refusedAs(record(owner, TYPE.ticket, { ...TICKET, 'Gross (kg)': '12150' }), 'gross_not_above_tare');

  const invoice = await owner.api.post<AccountingDocument>('/api/accounting/invoices', {
    status: 'sent',
    customerName: 'Pwani',
    lines: [{ description: 'Aggregate', quantity: 20.25, unitPrice: 40_000, productId: itemIds(owner)[0] }],
  });
  // The invoice takes nothing, because the ticket took these 20.25 t before.
  expect(held(owner)).toEqual([69.75, 50, 40]);

  const sale = {
    ...PASS,
    'Invoice ref': invoice.referenceNumber,
    Transporter: 'Mwambao',
    'Transport amount (TZS)': '120000',
  };
  // Typing the clearance into the pass does not help while the invoice is unpaid; the pass below
  // gets it by itself once 20.25 × 40,000 = 810,000 is paid.
  await refusedAs(record(owner, TYPE.pass, { ...sale, 'Dispatch cleared by': 'paid' }), 'dispatch_not_cleared');
  await owner.api.post(`/api/accounting/invoices/${invoice.invoiceId}/pay`, { paidAmount: 810_000 });
  const pass = await record(owner, TYPE.pass, sale);
  expect(pass.details['Dispatch cleared by']).toBe('paid');
  expect(held(owner)).toEqual([69.75, 50, 40]);

  await refusedAs(record(owner, TYPE.pass, sale), 'ticket_has_pass');

  const delivery = { [PASS_KEY]: pass.actionId, Receiver: 'Mallya' };
  // The delivery brings the transporter's bill, and the refused second one must not add another.
  const { actionId: targetId } = await record(owner, TYPE.delivery, delivery);
  await refusedAs(record(owner, TYPE.delivery, delivery), 'already_delivered');
  const bills = () => documents.list(owner.context, { documentType: 'bill' });
  expect(bills()).toMatchObject([{ customerName: 'Mwambao', outstandingAmount: 120_000 }]);

  await owner.api.post(`/api/accounting/invoices/${bills()[0]?.invoiceId}/pay`, { paidAmount: 50_000 });
  const correct = (id: string, patch: object) =>
    owner.api.post('/api/manufacturing/amendments', {
      targetKind: 'action',
      targetId: id,
      changeKind: 'edit',
      reason: 'Misspelt',
      patch,
    });
  // Correcting the receiver must keep the bill's payment: 120,000 − 50,000 leaves 70,000 open.
  await correct(targetId, { Receiver: 'Malya' });
  expect(bills()).toMatchObject([{ status: 'partially_paid', outstandingAmount: 70_000 }]);

  // The later papers of the load follow its ticket and its pass.
  await correct(ticket?.actionId ?? '', { 'Ticket ID': 'WB-7', Vehicle: 'T2' });
  await correct(pass.actionId, { Transporter: 'Rumuli', 'Transport amount (TZS)': '150000' });
  // The pass has followed its ticket to the new number, so `WB-7` counts as having one.
  await refusedAs(record(owner, TYPE.pass, { ...sale, 'Weighbridge ticket': 'WB-7' }), 'ticket_has_pass');
  // The same bill is changed and not replaced: the 50,000 paid before still count against the new
  // 150,000.
  expect(bills()).toMatchObject([{ customerName: 'Rumuli', outstandingAmount: 100_000 }]);
  // The vehicle was corrected on the ticket alone and reaches the bill from there.
  expect(bills()[0]?.lines[0]?.description).toContain('T2');

  const cancel = (id?: string) =>
    owner.api.post('/api/manufacturing/amendments', {
      targetKind: 'action',
      targetId: id,
      changeKind: 'void',
      reason: 'Entered twice',
    });
  const inTheWay = [
    [ticket?.actionId, 'Cancel the gate pass of this ticket first.'],
    [pass.actionId, 'Cancel the delivery of this pass first.'],
  ] as const;
  // A paper that a later one rests on cannot be cancelled, so the line below goes backwards from
  // delivery to pass to ticket.
  for (const [id, reason] of inTheWay) await expect(cancel(id)).rejects.toThrow(reason);
  for (const id of [targetId, pass.actionId, ticket?.actionId]) await cancel(id);
});

// A paper written inside a transaction must show up at once, and vanish again when the transaction
// is rolled back. Corrections and voids must show up as well.
test('the papers of loads are kept in mind, but not those of a save that was undone', async () => {
  const { context } = await quarry();
  const numbers = () => loadPapers(context, TYPE.ticket).map(({ number }) => number);
  // Inserts the bare record without going through the API, so that nothing but the list of papers
  // is under test.
  const weigh = (number: string) =>
    actions.insert(context, {
      actionType: TYPE.ticket,
      details: { 'Ticket ID': number },
      isVoided: false,
      summary: '',
      actorUserId: '',
    });
  const undone = () =>
    context.db.transaction(() => {
      // The list is read inside the transaction on purpose, so that the unsaved ticket has been
      // taken up before the throw undoes it.
      weigh('Undone');
      expect(numbers()).toEqual(['wb-1', 'undone']);
      throw new Error('Refused');
    });
  expect(undone).toThrow('Refused');
  const { actionId } = weigh('WB-2');
  // `Undone` must be gone although it was listed a moment ago. Numbers come back in lower case.
  expect(numbers()).toEqual(['wb-1', 'wb-2']);
  actions.update(context, actionId, { details: { 'Ticket ID': 'WB-3' } });
  expect(numbers()).toEqual(['wb-1', 'wb-3']);
  actions.update(context, actionId, { isVoided: true });
  expect(numbers()).toEqual(['wb-1']);
});

// Stock may fall below zero here, since stone is often weighed before its production has been
// entered.
test('a ticket or a blend is corrected upwards before any production was recorded', async () => {
  const owner = await testCompany();
  const products = ['Aggregate', 'Dust'].map((name) => ({ id: name, name }));
  await owner.api.put('/api/manufacturing/crushing/settings', { settings: { products } });
  const correct = ({ actionId: targetId }: ManufacturingAction, patch: object) =>
    owner.api.post('/api/manufacturing/amendments', {
      targetKind: 'action',
      targetId,
      changeKind: 'edit',
      reason: 'Misread',
      patch,
    });
  const ticket = await record(owner, TYPE.ticket, TICKET);
  await correct(ticket, { 'Gross (kg)': 42_150 });
  const blend = await record(owner, TYPE.mix, {
    Product: 'Aggregate',
    'Quantity (t)': '10',
    'Consumed Dust (t)': '10',
  });
  await correct(blend, { 'Quantity (t)': 12, 'Consumed Dust (t)': 12 });
  // Aggregate: 12 blended − 30 weighed (42,150 − 12,150 kg) = −18. Dust: −12 for the blend. The
  // figures of the corrected records count once, not on top of the first ones.
  expect(held(owner)).toEqual([-18, -12]);
});

// The goods left by weight with the ticket from `quarry`, so the invoice can return with its full
// 810,000 although the item no longer exists.
test('an invoice for weighed goods returns from the Trash after its item was deleted', async () => {
  const owner = await quarry();
  const [itemId] = itemIds(owner);
  const { invoiceId } = await owner.api.post<AccountingDocument>('/api/accounting/invoices', {
    status: 'sent',
    customerName: 'Pwani',
    lines: [{ description: 'Aggregate', quantity: 20.25, unitPrice: 40_000, productId: itemId }],
  });
  trashDocument(owner.context, documents.get(owner.context, invoiceId));
  await owner.api.delete(`/api/inventory/items/${itemId}`);
  const trashed = documents.findInTrash(owner.context, invoiceId);
  expect(trashed && restoreDocument(owner.context, trashed)).toMatchObject({ outstandingAmount: 810_000 });
});

test('a role reaches only its own work, and none of the money', async () => {
  const owner = await quarry();
  await record(owner, TYPE.fuel, { 'Entry type': 'purchase', Litres: '100', 'Amount (TZS)': '300000' });
  // Each member is a cashier as well, which shows that the crushing role limits what the other
  // role would open.
  const withRole = (role: string) => owner.addMember({ roles: ['cashier', role], moduleAccess: ['manufacturing'] });
  const officer = withRole('weighbridge_officer');
  await record(officer, TYPE.ticket, { ...TICKET, 'Ticket ID': 'WB-2' });
  await refusedAs(record(officer, TYPE.pass, PASS), 'role_required');
  await refusedAs(record(officer, 'expense-record', { 'Expense type': 'Gas', Amount: '1' }), 'permission_denied');
  await refusedAs(officer.api.get('/api/accounting/customers'), 'module_access_denied');
  // Nothing is compared here; the call merely has to succeed where the weighbridge officer was
  // refused.
  await withRole('gate_officer').api.get('/api/accounting/customers');

  const fuelFor = ({ api }: SignedIn) =>
    api.get<{ actions: ManufacturingAction[] }>(`/api/manufacturing/actions?type=${TYPE.fuel}`);
  // One undefined amount means that the record is listed without its price. An empty list would
  // mean that it is hidden, as for the unknown role below.
  expect((await fuelFor(officer)).actions.map(({ details }) => details['Amount (TZS)'])).toEqual([undefined]);
  expect((await fuelFor(withRole('crushing_deleted_role'))).actions).toEqual([]);
});

test('fuel that is paid as it is bought leaves nothing open in Procurement', async () => {
  const owner = await testCompany();
  const bought = { 'Entry type': 'purchase', Litres: '100', 'Amount (TZS)': '300000' };
  const { actionId } = await record(owner, TYPE.fuel, bought);
  const orders = () => owner.api.get<{ purchaseOrders: PurchaseOrder[] }>('/api/procurement/purchase-orders');
  const [order] = (await orders()).purchaseOrders;
  expect(order).toMatchObject({ status: 'fully_received', paymentStatus: 'paid', amountPaid: 300_000 });
  // Procurement cannot cancel the order by itself. Cancelling the fuel record is the way, and it
  // takes the order along.
  await refusedAs(owner.api.post(`/api/procurement/purchase-orders/${order?.purchaseOrderId}/cancel`), 'order_in_use');

  const correction = { targetKind: 'action', targetId: actionId, changeKind: 'void', reason: 'Entered twice' };
  await owner.api.post('/api/manufacturing/amendments', correction);
  expect((await orders()).purchaseOrders).toMatchObject([{ status: 'cancelled' }]);
});

// The customer leaves the credit list after the load has gone. A new vehicle must not reopen the
// clearance, but a new customer must be cleared afresh and is refused.
test('a corrected gate pass still tells how its load was cleared when it left', async () => {
  const owner = await testCompany();
  const listed = (creditApprovedCustomers: string[]) =>
    owner.api.put('/api/manufacturing/crushing/settings', {
      settings: { dispatchClearanceRequired: true, creditApprovedCustomers },
    });
  await listed(['Pwani']);
  const { actionId: targetId } = await record(owner, TYPE.pass, { ...PASS, Customer: 'Pwani' });
  await listed([]);
  const correct = (patch: object) => {
    const correction = { targetKind: 'action', targetId, changeKind: 'edit', reason: 'Misspelt', patch };
    return owner.api.post('/api/manufacturing/amendments', correction);
  };
  await correct({ Vehicle: 'T2' });
  const { actions } = await owner.api.get<{ actions: ManufacturingAction[] }>(
    `/api/manufacturing/actions?type=${TYPE.pass}`,
  );
  expect(actions).toMatchObject([{ details: { Vehicle: 'T2', 'Dispatch cleared by': 'credit_listed' } }]);
  await refusedAs(correct({ Customer: 'Mwambao' }), 'apply_failed');
});

// The officer's correction waits for approval. The ticket had no `locationName`, so the list of
// changes has to include added fields and not just altered ones.
test('whoever approves a correction sees what it adds', async () => {
  const owner = await testCompany();
  const { actionId: targetId } = await record(owner, TYPE.ticket, TICKET);
  const officer = owner.addMember({ roles: ['cashier', 'weighbridge_officer'], moduleAccess: ['manufacturing'] });
  const correction = { targetKind: 'action', targetId, changeKind: 'edit', reason: 'Weighed there' };
  await officer.api.post('/api/manufacturing/amendments', { ...correction, patch: { locationName: 'Mill' } });
  expect(await owner.api.get('/api/manufacturing/amendments')).toMatchObject({
    amendments: [{ status: 'pending', changes: [{ field: 'locationName', after: 'Mill' }] }],
  });
});

/** 40 t of dust that nobody has weighed yet, and one invoice of the day before yesterday and one of today. */
async function soldDust() {
  // The ticket of `quarry` weighed Aggregate and not Dust, so invoices still take the dust out: 40
  // − 4 − 10 = 26 t.
  const owner = await quarry();
  const [, , productId] = itemIds(owner);
  const document = (quantity: number, more: object = {}) =>
    owner.api.post<AccountingDocument>('/api/accounting/invoices', {
      status: 'sent',
      customerName: 'Pwani',
      lines: [{ description: 'Dust', quantity, unitPrice: 20_000, productId }],
      ...more,
    });
  const early = await document(4, { issueDate: addDays(today(), -2) });
  const late = await document(10);
  // Weighs 21,650 − 12,150 = 9,500 kg, or 9.5 t. That differs from both invoices, so a total shows
  // which of the papers counted.
  const weigh = (day = today()) =>
    record(owner, TYPE.ticket, {
      ...TICKET,
      'Ticket ID': 'WB-2',
      Product: 'Dust',
      'Gross (kg)': '21650',
      Date: day,
    });
  // Without a patch the record is cancelled, otherwise it is corrected.
  const amend = ({ actionId: targetId }: ManufacturingAction, patch?: object) =>
    owner.api.post('/api/manufacturing/amendments', {
      targetKind: 'action',
      targetId,
      changeKind: patch ? 'edit' : 'void',
      reason: 'Misread',
      patch,
    });
  // A function, because the stock has to be read anew after each step.
  const dust = () => held(owner)[2];
  expect(dust()).toBe(40 - 4 - 10);
  return { ...owner, productId, document, early, late, weigh, amend, dust };
}

test('stone leaves by its invoices until the day of its first ticket, and from then on by weight alone', async () => {
  const { document, early, late, weigh, amend, dust } = await soldDust();
  const ticket = await weigh();
  // Today's invoice of 10 t gives way to the ticket's 9.5 t, as the day of the first ticket
  // already goes by weight. The early invoice stands.
  expect(dust()).toBe(40 - 4 - 9.5);
  const credit = ({ invoiceId: linkedDocumentId }: AccountingDocument, quantity: number) =>
    document(quantity, { documentType: 'credit_note', linkedDocumentId });
  await credit(early, 1);
  await credit(late, 2);
  // A credit note follows its invoice: the 1 t for the early one comes back, while the 2 t for the
  // late one change nothing because that invoice took no stock.
  expect(dust()).toBe(40 - 4 + 1 - 9.5);
  await amend(ticket, { Date: addDays(today(), -2) });
  // With the first ticket moved to the early invoice's day, both invoices and both credit notes
  // stop counting.
  expect(dust()).toBe(40 - 9.5);
  await amend(ticket);
  // Without a ticket all four documents count again: 40 − 4 + 1 − 10 + 2 = 29 t.
  expect(dust()).toBe(40 - 4 + 1 - 10 + 2);
});

// The item and the invoice line both say 9000, but the cost shown must follow the value of the
// stock in the books.
test('what was sold by weight costs what the stone does in the books, whatever its cost price says', async () => {
  const { api, context, productId, late, weigh } = await soldDust();
  await api.put(`/api/inventory/items/${productId}`, { standardCost: 9000 });
  receiveStock(context, { itemId: productId ?? '', quantity: 56, movementType: 'adjustment_in', bookCost: 8000 });
  await weigh();
  const lines = [
    { description: 'Dust', itemName: 'Dust', quantity: 10, unitPrice: 20_000, costPrice: 9000, productId },
  ];
  await api.put(`/api/accounting/invoices/${late.invoiceId}`, { lines });
  // Keeps to today, which leaves out the early invoice and makes the late one the single result.
  // The plain list and the one summed by item have to agree.
  const of = `documentType=invoice&periodStart=${today()}&periodEnd=${today()}`;
  for (const summed of ['', 'item']) {
    const { invoices } = await api.get<{ invoices: AccountingDocument[] }>(
      `/api/accounting/invoices?${of}&summed=${summed}`,
    );
    expect(invoices.map(({ lines: [line] }) => line?.costPrice)).toEqual([4000]);
  }
});

// While the ticket stands, neither invoice counts. Cancelling it brings back today's 10 t, but not
// the 4 t of the early invoice, whose day is locked by then.
test('a first ticket that is cancelled leaves the invoices of locked months as they are', async () => {
  const { api, weigh, amend, dust } = await soldDust();
  const ticket = await weigh(addDays(today(), -2));
  await api.put('/api/accounting/transaction-lock', { date: today() });
  await amend(ticket);
  expect(dust()).toBe(40 - 10);
});

test('what an earlier release put back for a weighed invoice goes along with that invoice', async () => {
  const { api, context, productId: itemId = '', early, weigh, dust } = await soldDust();
  const source = { type: 'crushing_weighed_goods', id: early.invoiceId };
  // Offsets the 4 t that the early invoice took out, under a source that names this invoice.
  receiveStock(context, { itemId, quantity: 4, movementType: 'adjustment_in', source });
  await weigh(addDays(today(), -1));
  expect(dust()).toBe(40 - 9.5);
  await api.delete(`/api/accounting/invoices/${early.invoiceId}`);
  // Deleting the invoice undoes its issue of 4 t and the matching receipt together. If one of them
  // stayed, the total would be off by 4.
  expect(dust()).toBe(40 - 9.5);
});

test('an earlier first ticket leaves the invoices since the next one alone, also what left twice before', async () => {
  const { context, productId: itemId = '', late, weigh, amend, dust } = await soldDust();
  const ticket = await weigh();
  const source = { type: 'invoice_goods', id: late.invoiceId };
  // Makes the late invoice's goods leave a second time, on top of the ticket's 9.5 t.
  issueStock(context, { itemId, quantity: 10, movementType: 'sale_issue', source });
  await amend(ticket, { Date: addDays(today(), -1) });
  // Moving the ticket from today to yesterday affects invoices between the two days, and there are
  // none. The doubled 10 t therefore stay as they are: 40 − 4 − 9.5 − 10 = 16.5.
  expect(dust()).toBe(40 - 4 - 9.5 - 10);
});

// The first ticket has to give back what the invoice of another branch took, although the officer
// has no access to that branch's warehouse. The cement on the same invoice makes it a mixed one.
test('an officer weighs the first load of stone that a shop closed to him has sold with other goods', async () => {
  const owner = await quarry();
  const { branch } = await owner.api.post<{ branch: Branch }>('/api/tenants/branches', { name: 'Arusha' });
  const lines = [itemIds(owner)[2], await stockedItem(owner, 'Cement')].map((productId) => ({
    description: 'Building material',
    quantity: 5,
    unitPrice: 20_000,
    productId,
  }));
  await owner.api.post('/api/accounting/invoices', { status: 'sent', branchId: branch.branchId, lines });
  const officer = owner.addMember({
    roles: ['cashier', 'weighbridge_officer'],
    moduleAccess: ['manufacturing'],
    accessAllWarehouses: false,
    warehouseIds: [owner.warehouseId],
  });
  await record(officer, TYPE.ticket, { ...TICKET, 'Ticket ID': 'WB-2', Product: 'Dust', 'Gross (kg)': '16150' });
  // The 5 t sold are replaced by the 4 t weighed (16,150 − 12,150 kg).
  expect(held(owner)[2]).toBe(40 - 4);
});

test('a load leaves the stock once, in whatever order its invoice, payment, ticket and gate pass come', async () => {
  await everyOrder(
    async (owner) => {
      const products = [{ id: 'Aggregate', name: 'Aggregate' }];
      await owner.api.put('/api/manufacturing/crushing/settings', { settings: { products } });
      await record(owner, TYPE.run, { 'Output: Aggregate (t)': '120' });
      // The invoice says 20 t, while the ticket weighs 20.04 t and 20.09 t after its correction,
      // so stock taken by the wrong paper would show.
      const lines = [{ description: 'Aggregate', quantity: 20, unitPrice: 40_000, productId: itemIds(owner)[0] }];
      // Declared inside the set-up so that each run starts with fresh ids; steps share them
      // through these variables.
      let invoiceId = '';
      let targetId = '';
      return {
        async invoice() {
          const sent = { status: 'sent', customerName: 'Pwani', lines };
          ({ invoiceId } = await owner.api.post<AccountingDocument>('/api/accounting/invoices', sent));
        },
        payment: () => owner.api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 800_000 }),
        async ticket() {
          ({ actionId: targetId } = await record(owner, TYPE.ticket, { ...TICKET, 'Gross (kg)': '32190' }));
        },
        'gate pass': () => record(owner, TYPE.pass, { ...PASS, Customer: 'pwani' }),
        'ticket corrected': () =>
          owner.api.post('/api/manufacturing/amendments', {
            targetKind: 'action',
            targetId,
            changeKind: 'edit',
            patch: { 'Tare (kg)': '12100' },
            reason: 'Misread',
          }),
      };
    },
    undefined,
    24,
  );
});

test('a load for two invoices, and an invoice for two loads, leave the stock once in every order', async () => {
  const products = [{ id: 'Aggregate', name: 'Aggregate' }];
  // Adds the load to the tare, so the net weight is exactly `kg`.
  const weigh = (owner: SignedIn, number: string, kg: number) =>
    record(owner, TYPE.ticket, {
      ...TICKET,
      'Ticket ID': number,
      'Gross (kg)': String(12_150 + kg),
      Customer: 'Pwani',
    });
  await everyOrder(
    async (owner) => {
      await owner.api.put('/api/manufacturing/crushing/settings', { settings: { products } });
      await record(owner, TYPE.run, { 'Output: Aggregate (t)': '120' });
      const bill = (quantity: number) =>
        owner.api.post<AccountingDocument>('/api/accounting/invoices', {
          status: 'sent',
          customerName: 'Pwani',
          lines: [{ description: 'Aggregate', quantity, unitPrice: 40_000, productId: itemIds(owner)[0] }],
        });
      // Holds the id of the mistyped invoice for the step that corrects it from 33 to 23 t.
      let slip = '';
      return {
        'load of 30 t': () => weigh(owner, 'A', 30_000),
        'load of 5 t': () => weigh(owner, 'B', 5000),
        'invoice of 12 t': () => bill(12),
        'invoice of 23 t, typed as 33': async () => ({ invoiceId: slip } = await bill(33)),
        'invoice corrected': async () => {
          const lines = [{ description: 'Aggregate', quantity: 23, unitPrice: 40_000, productId: itemIds(owner)[0] }];
          await owner.api.put(`/api/accounting/invoices/${slip}`, { lines });
        },
      };
    },
    (owner) => {
      // 120 − 30 − 5 = 85. The invoices come to the same 35 t (12 + 23), though neither matches a
      // single load.
      expect(held(owner)).toEqual([85]);
      return {};
    },
    24,
  );
});

test('an invoice that is deleted and typed again leaves the load as it was weighed, in whatever order', async () => {
  await everyOrder(
    async (owner) => {
      const products = [{ id: 'Aggregate', name: 'Aggregate' }];
      await owner.api.put('/api/manufacturing/crushing/settings', { settings: { products } });
      await record(owner, TYPE.run, { 'Output: Aggregate (t)': '120' });
      const bill = (unitPrice: number) =>
        owner.api.post<AccountingDocument>('/api/accounting/invoices', {
          status: 'sent',
          customerName: 'Walk-in Customer',
          lines: [{ description: 'Aggregate', quantity: 20.25, unitPrice, productId: itemIds(owner)[0] }],
        });
      // Made before the steps, because the gate pass quotes its number and a later step deletes
      // it. The price is typed wrongly, the quantity is right.
      const slip = await bill(4000);
      return {
        ticket: () => record(owner, TYPE.ticket, TICKET),
        'gate pass': () => record(owner, TYPE.pass, { ...PASS, 'Invoice ref': slip.referenceNumber }),
        'typed again': () => bill(40_000),
        'first deleted': () => owner.api.delete(`/api/accounting/invoices/${slip.invoiceId}`),
      };
    },
    (owner) => {
      // 120 − 20.25 = 99.75: the load counts once, although two invoices were written for it and
      // one was deleted.
      expect(held(owner)).toEqual([99.75]);
      return {};
    },
  );
});
