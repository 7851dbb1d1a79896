/*
 * Tests drive backups mostly through the API: a company connects, backs up, loses or changes
 * something, and restores. The results are checked in the ledger, the stock and the stored
 * records, since a restore must bring back what is missing without doubling what is still there or
 * has moved on. The last two tests and the one on due times set the clock themselves and run the
 * due work at chosen moments.
 */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import type { DriveStats, ManifestTable, RestoreReply } from '#contract/backup/drive-backup.ts';
import type { Warehouse } from '#contract/company/location.ts';
import type { Item } from '#contract/inventory/item.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { schedules } from '#server/accounting/recurring/issue-due-documents.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { credit, debit, deleteEntries, postEntry } from '#server/ledger/posting.ts';
import { trialBalance } from '#server/ledger/statements.ts';
import { smsCampaigns } from '#server/messaging/sms-campaigns.ts';
import { addGroup } from '#server/messaging/testing/audience.ts';
import { runDueWork } from '#server/platform/scheduler.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { decideInSandbox } from '#server/platform/testing/sandbox-decision.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { posts } from '#server/social-media/posts.ts';
import { planWedding } from '#server/solvane/testing/wedding.ts';
import { issueStock } from '#server/stock/move-stock.ts';
import { stockBalances } from '#server/stock/stock-balances.ts';
import { companyFolder } from './backup-folder.ts';
import { backupOfSnapshot } from './backup-store.ts';
import { manifestOf, restoreTables } from './restore-tables.ts';

const DRIVE = '/api/backup/drive';

/**
 * Goes through the real consent flow, because every drive route that touches backups refuses with
 * 409 until a decision has stored the connection.
 */
async function connectedCompany() {
  const owner = await testCompany();
  const { authorizeUrl } = await owner.api.post<{ authorizeUrl: string }>(`${DRIVE}/connect`, { returnUrl: '/crm/' });
  await decideInSandbox(authorizeUrl, 'allow');
  return owner;
}

/**
 * The timestamp returned is the name of the backup file without its ending, and is what the detail
 * and restore routes take to find it again.
 */
async function backUp({ api }: SignedIn) {
  return (await api.post<{ timestamp: string }>(`${DRIVE}/sync-now`)).timestamp;
}

function restore({ api }: SignedIn, timestamp: string, ...tables: string[]) {
  return api.post<RestoreReply>(`${DRIVE}/restore`, { timestamp, tables, dedupe: 'skip' });
}

// Some tests below replace Date. Without this reset their clock would carry over into the tests
// that follow.
afterEach(() => vi.useRealTimers());

// Nothing changes between the backup and the restore, so every row is still present and none may
// be written again.
test('a backup holds no credential or credit, and restoring all of it changes nothing', async () => {
  const owner = await connectedCompany();
  const timestamp = await backUp(owner);
  const { manifest } = await owner.api.get<{ manifest: { tables: ManifestTable[] } }>(
    `${DRIVE}/backup-detail?timestamp=${timestamp}`,
  );
  const names = manifest.tables.map(({ name }) => name);

  // The names are joined into one string, so a forbidden word is found anywhere within a table
  // name, not just as a whole name.
  expect(names.join()).not.toMatch(/token|password|members|sms_credit|backup/);
  expect((await restore(owner, timestamp, ...names)).totals).toMatchObject({ written: 0, failed: 0 });
});

test('a lost entry returns with its lines, but not beside a newer posting of its document', async () => {
  const owner = await connectedCompany();
  const [lost, edited] = [
    { type: 'sale', id: 'lost' },
    { type: 'sale', id: 'edited' },
  ];
  // Posts the same two lines for either source, with amounts in cents; accountBalance below
  // answers in whole units.
  const post = (source: typeof lost, cents: number) =>
    postEntry(owner.context, { narration: 'Sale', source, lines: [debit('1000', cents), credit('4000', cents)] });
  post(lost, 500);
  post(edited, 70);
  const timestamp = await backUp(owner);
  deleteEntries(owner.context, lost);
  deleteEntries(owner.context, edited);
  // The edited sale now has a posting of 90 cents that the backup does not know. Its old entry of
  // 70 cents must stay out, or the sale would be booked twice.
  post(edited, 90);

  const { totals } = await restore(owner, timestamp, 'accounting_journal_entries');
  expect(totals).toEqual({ written: 1, skipped: 1, failed: 0 });
  // 500 cents restored and 90 cents posted anew make 5.90. Had the old 70 cents returned as well,
  // it would be 6.60.
  expect(accountBalance(owner.context, '1000')).toBe(5.9);
});

test("a day's entries return in the order in which they were posted", async () => {
  const owner = await connectedCompany();
  // The ids are posted in an order that is neither alphabetical nor its reverse, so sorting by
  // them could not produce the expected journal by chance.
  const sources = ['third', 'first', 'second'].map((id) => ({ type: 'sale', id }));
  for (const source of sources) {
    postEntry(owner.context, { narration: source.id, source, lines: [debit('1000', 500), credit('4000', 500)] });
  }
  const journal = () => owner.api.get('/api/accounting/journal-entries');
  const before = await journal();
  const timestamp = await backUp(owner);
  for (const source of sources) deleteEntries(owner.context, source);

  await restore(owner, timestamp, 'accounting_journal_entries');
  // Compares the whole answer, so the restored entries must match in content as well as in order.
  expect(await journal()).toEqual(before);
});

test('a document deleted since the backup returns to the books and takes its goods again', async () => {
  const owner = await connectedCompany();
  const { api, context } = owner;
  const { itemId } = await api.post<Item>('/api/inventory/items', { name: 'Nails', standardCost: 600, quantity: 5 });
  const lines = [{ description: 'Nails', productId: itemId, quantity: 2, unitPrice: 1000 }];
  const { invoiceId } = await api.post<AccountingDocument>('/api/accounting/invoices', {
    customerName: 'Juma',
    status: 'sent',
    lines,
  });
  await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 500 });
  // Taken after the part payment, so the restore has to bring back the payment's postings as well
  // as those of the sale.
  const booked = trialBalance(context).rows;
  const timestamp = await backUp(owner);
  const tables = ['accounting_documents', 'inventory_stock_movements', 'accounting_journal_entries'];

  // The invoice is deleted once without and once with the permanent flag. Both rounds use the same
  // backup, so the second also shows that a restored invoice can be deleted and restored again.
  for (const permanent of [false, true]) {
    await api.delete(`/api/accounting/invoices/${invoiceId}?permanent=${permanent}`);
    // Each table goes in a request of its own, so the books and the stock must come out right even
    // when documents, movements and entries do not return together.
    for (const table of tables) await restore(owner, timestamp, table);
    expect(trialBalance(context).rows).toEqual(booked);
    // Five nails were in stock and the invoice took two, which leaves three. Five would mean that
    // the sale returned without taking its goods.
    expect(await api.get(`/api/inventory/items/${itemId}`)).toMatchObject({ quantityOnHand: 3 });
  }
});

test('an item deleted since the backup returns with its stock, in the books too', async () => {
  const owner = await connectedCompany();
  const { api, context } = owner;
  const { itemId } = await api.post<Item>('/api/inventory/items', { name: 'Nails', standardCost: 600, quantity: 5 });
  const booked = trialBalance(context).rows;
  const timestamp = await backUp(owner);
  await api.delete(`/api/inventory/items/${itemId}`);
  // Shows that the deletion really took the value of the stock out of the books, so that the
  // comparison at the end proves something.
  expect(accountBalance(context, '1300')).toBe(0);

  // The journal is not among the restored tables, yet the trial balance must match again: the
  // value of the stock has to return along with its movements.
  const tables = ['items', 'stock_holdings', 'stock_movements'].map((name) => `inventory_${name}`);
  await restore(owner, timestamp, ...tables);
  expect(await api.get(`/api/inventory/items/${itemId}`)).toMatchObject({ quantityOnHand: 5 });
  expect(trialBalance(context).rows).toEqual(booked);
});

test('a sale that was voided since the backup stays so, also as all that its item ever moved', async () => {
  const owner = await connectedCompany();
  const { api, context } = owner;
  // The item is created without a quantity, so the sale is the only thing that ever moves it.
  // After the void, nothing else about the item is left to tell the restore that the movement was
  // undone.
  const { itemId } = await api.post<Item>('/api/inventory/items', { name: 'Nails', standardCost: 600 });
  const lines = [{ description: 'Nails', productId: itemId, quantity: 2, unitPrice: 1000 }];
  const sale = { customerName: 'Juma', status: 'sent', lines };
  const { invoiceId } = await api.post<AccountingDocument>('/api/accounting/invoices', sale);
  const timestamp = await backUp(owner);
  await api.put(`/api/accounting/invoices/${invoiceId}`, { status: 'voided' });
  await restore(owner, timestamp, 'inventory_stock_movements', 'accounting_journal_entries');
  // The sale was all that was booked, so an empty trial balance means that neither its goods nor
  // its entries came back.
  expect(trialBalance(context).rows).toEqual([]);
});

// Three items share one warehouse and each leaves it differently after the backup: one is sold
// out, one is deleted, and one moves to another warehouse when the first closes. Restoring every
// table must return only the deleted one.
test('the goods of a shop that was closed since the backup are not there twice', async () => {
  const owner = await connectedCompany();
  const { api, context, branchId, warehouseId: destinationWarehouseId } = owner;
  const { warehouse } = await api.post<{ warehouse: Warehouse }>('/api/tenants/warehouses', { name: 'Ghala' });
  const { warehouseId } = warehouse;
  const add = (name: string) =>
    api.post<Item>('/api/inventory/items', { name, standardCost: 600, quantity: 30, warehouseId });
  // The third item, Cement, needs no name of its own, since nothing is done to it directly; it
  // moves only because its warehouse is closed.
  const [sold, lost] = [await add('Nails'), await add('Paint'), await add('Cement')];
  const timestamp = await backUp(owner);
  const { manifest } = await api.get<{ manifest: { tables: ManifestTable[] } }>(
    `${DRIVE}/backup-detail?timestamp=${timestamp}`,
  );
  issueStock(context, { itemId: sold.itemId, warehouseId, quantity: 30, movementType: 'sale_issue' });
  await api.delete(`/api/inventory/items/${lost.itemId}`);
  const closing = { kind: 'warehouse', locationId: warehouseId, destinationBranchId: branchId, destinationWarehouseId };
  await api.post('/api/tenants/branches/trash', closing);

  await restore(owner, timestamp, ...manifest.tables.map(({ name }) => name));
  const held = new Map(stockBalances(context).map(({ itemName, quantityOnHand }) => [itemName, quantityOnHand]));
  // Nails stay sold, Paint returns, and Cement counts once, in its new warehouse; 60 would mean
  // that its old holding had come back too. An item with no stock may be missing from the
  // balances, hence the zero for Nails.
  expect([held.get('Nails') ?? 0, held.get('Paint'), held.get('Cement')]).toEqual([0, 30, 30]);
  // 30 Paint and 30 Cement at a cost of 600 each make 36,000.
  expect(accountBalance(context, '1300')).toBe(36_000);
});

// The backup is taken while a schedule, a campaign and a post are still waiting for their moment.
// They then run and are deleted, so a plain copy from the backup would put them back as waiting
// and make them act again.
test('what has billed, sent or published since the backup comes back at rest, and does it no second time', async () => {
  const owner = await connectedCompany();
  const { api, context } = owner;
  const lines = [{ description: 'Rent', unitPrice: 500_000 }];
  const { invoiceId } = await api.post<AccountingDocument>('/api/accounting/invoices', { customerName: 'Juma', lines });
  const { recurringId } = await api.post<RecurringSchedule>(`/api/accounting/invoices/${invoiceId}/recurring`, {
    startDate: '2099-03-02',
  });
  const groupKeys = [await addGroup(owner, 'Wote', ['0712000001'])];
  const campaign = { name: 'Ofa', audienceSegment: '', estimatedRecipients: 0, senderId: '', body: 'Ofa', groupKeys };
  const scheduledFor = '2099-03-02T09:00:00+03:00';
  const { campaignId } = await api.post<{ campaignId: string }>('/api/bulk-sms/campaigns', {
    ...campaign,
    scheduledFor,
  });
  const post = { connectionId: 'page', provider: 'facebook', body: 'Ofa', status: 'scheduled', scheduledFor };
  // The post goes straight into the store, with no request to the API.
  const { postId } = posts.insert(context, post);
  const { path, event, invite } = await planWedding(owner);
  await api.post(`${path}/automations/guest_invite/switch`, { active: true });
  await invite({ fullName: 'Asha', phone: '0754000001' });
  const timestamp = await backUp(owner);
  const { manifest } = await api.get<{ manifest: { tables: ManifestTable[] } }>(
    `${DRIVE}/backup-detail?timestamp=${timestamp}`,
  );
  const texts = () => context.outbox.messages().filter(({ channel }) => channel === 'sms').length;
  const invoices = () => documents.count(context, { documentType: 'invoice' });

  // Runs what is due at the planned moment, after the backup, so the backup knows nothing of it.
  owner.runDueWork(scheduledFor);
  // The group has one number and the wedding one guest, which makes two texts. The first invoice
  // and the one issued by its schedule make two invoices.
  expect([texts(), invoices()]).toEqual([2, 2]);
  await api.delete(`/api/accounting/recurring-invoices/${recurringId}`);
  await api.delete(`/api/bulk-sms/campaigns/${campaignId}`);
  await api.delete(`/api/social-media/posts/${postId}`);
  await api.delete(path);
  // The wedding is deleted first and then removed from the trash as well, so the restore finds
  // nothing of it there.
  await api.delete(`/api/solvane/trash/${event.id}`);

  await restore(owner, timestamp, ...manifest.tables.map(({ name }) => name));
  // One run comes an hour after the planned moment and one two months later, when an active
  // schedule would have billed again. The counts must stay at two and two.
  owner.runDueWork('2099-03-02T10:00+03:00');
  owner.runDueWork('2099-05-02T10:00+03:00');
  expect([texts(), invoices()]).toEqual([2, 2]);
  // Unchanged counts alone could also mean that nothing was restored. Reading the three records
  // shows that they are back, but at rest until someone starts them again.
  expect([
    schedules.get(context, recurringId).status,
    smsCampaigns.get(context, campaignId).status,
    posts.get(context, postId).status,
  ]).toEqual(['paused', 'draft', 'draft']);
});

test('an older backup restores under the table names and shapes of today', async () => {
  const { context } = await testCompany();
  // Builds a table as a snapshot holds it, with the record itself as JSON text in the data cell.
  const rowsOf = (record: object) => [{ cells: { id: 'one', trashed: 0, data: JSON.stringify(record) } }];
  // The first table has a former name and the second a former shape, so renaming and rewriting are
  // each tested by themselves.
  const backup = backupOfSnapshot({
    hr_goals: rowsOf({ title: 'Sell' }),
    accounting_attachments: rowsOf({ invoiceId: 'inv-1' }),
  });

  const names = manifestOf(context, backup).map(({ name }) => name);
  expect(names).toEqual(expect.arrayContaining(['hr_payroll_goals', 'accounting_attachments']));
  await restoreTables(context, backup, names);
  // Both rows have the same id in different collections. Sorting by the JSON text fixes their
  // order, as "ownerId" comes before "title".
  const stored = context.db.all<{ data: string }>(`SELECT data FROM records WHERE id = 'one' ORDER BY data`);
  expect(stored.map(({ data }) => JSON.parse(data))).toEqual([{ ownerId: 'inv-1' }, { title: 'Sell' }]);
});

test('only an administrator of the same company restores', async () => {
  const owner = await connectedCompany();
  const timestamp = await backUp(owner);
  // An ordinary member of the same company is stopped by the admin rule of the route, hence 403.
  await expect(restore(owner.addMember({}), timestamp, 'tenant_branches')).rejects.toMatchObject({ status: 403 });
  // The other company's owner may restore, but only from that company's own backups, where this
  // timestamp is not found: 404.
  await expect(restore(await connectedCompany(), timestamp, 'tenant_branches')).rejects.toMatchObject({ status: 404 });
});

test('backups fall due at 02:00 in East Africa unless paused, and only the newest are kept', async () => {
  // Only Date is replaced. Real timers keep running, so requests that wait on them can still
  // finish.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-03-01T10:00:00+03:00') });
  const owner = await connectedCompany();
  const { api } = owner;
  await api.put(`${DRIVE}/settings`, { retentionCount: 2 });
  // Moves the clock to a moment of March in East Africa Time, runs the due work and returns how
  // many backups there are then.
  const countAt = async (moment: string) => {
    vi.setSystemTime(Date.parse(`2026-03-${moment}:00+03:00`));
    owner.runDueWork();
    return (await api.get(`${DRIVE}/stats`)).backupCount;
  };

  // The company connected on 1 March and the cycle is one day, so the first backup falls due on
  // the 2nd at 02:00: none a minute before, one on the hour. The next is due on the 3rd, so 23:00
  // adds nothing.
  expect([await countAt('02T01:59'), await countAt('02T02:00'), await countAt('02T23:00')]).toEqual([0, 1, 1]);
  await api.put(`${DRIVE}/settings`, { paused: true });
  expect(await countAt('03T08:00')).toBe(1);
  await api.put(`${DRIVE}/settings`, { paused: false });
  // With the pause lifted, the backup missed at 02:00 on the 3rd is made at 09:00, the second in
  // all. The 4th brings a third, and the oldest goes because two are kept.
  expect([await countAt('03T09:00'), await countAt('04T09:00')]).toEqual([2, 2]);
});

test('a nightly backup that fails says why, and is tried hourly, three times a night', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-03-01T10:00:00+03:00') });
  vi.spyOn(console, 'error').mockReturnValue();
  const owner = await connectedCompany();
  const folder = companyFolder(owner.context);
  mkdirSync(dirname(folder), { recursive: true });
  // A plain file where the company's folder belongs makes each attempt to write a backup fail.
  writeFileSync(folder, 'no folder');
  const statsAt = async (moment: string) => {
    vi.setSystemTime(Date.parse(`2026-03-${moment}:00+03:00`));
    owner.runDueWork();
    const { lastError, nextBackupAt } = await owner.api.get<DriveStats>(`${DRIVE}/stats`);
    // Three hours are added so that the UTC text reads as East Africa Time, and the slice keeps
    // day and time: 23:00 UTC on the 1st becomes "02T02:00".
    return [lastError, new Date(Date.parse(nextBackupAt ?? '') + 3 * 3_600_000).toISOString().slice(8, 16)];
  };

  const reason = `The folder ${folder} cannot be written to.`;
  expect(await statsAt('02T02:00')).toEqual([reason, '02T03:00']);
  // At 02:30 the retry is not due yet, so nothing runs and the next attempt stays at 03:00.
  expect(await statsAt('02T02:30')).toEqual([reason, '02T03:00']);
  expect(await statsAt('02T03:00')).toEqual([reason, '02T04:00']);
  // This is the third failure, and a count divisible by three puts off the next attempt to 02:00
  // of the following night instead of 05:00.
  expect(await statsAt('02T04:00')).toEqual([reason, '03T02:00']);
  rmSync(folder);
  // Once the folder can be made, the backup succeeds, which clears the error and the failures, and
  // the normal cycle goes on.
  expect(await statsAt('03T02:00')).toEqual([undefined, '04T02:00']);
});

test('a failure that the full disk cannot store is known all the same, and stored later', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-03-01T10:00:00+03:00') });
  vi.spyOn(console, 'error').mockReturnValue();
  const owner = await connectedCompany();
  const { db } = owner.context;
  const folder = companyFolder(owner.context);
  mkdirSync(dirname(folder), { recursive: true });
  writeFileSync(folder, 'no folder');
  const statsAt = async (moment: string) => {
    vi.setSystemTime(Date.parse(`2026-03-02T${moment}:00+03:00`));
    runDueWork(owner.context, owner.context.tenantId, undefined, () => {});
    const { lastError, nextBackupAt } = await owner.api.get<DriveStats>(`${DRIVE}/stats`);
    return [Boolean(lastError), nextBackupAt];
  };

  // Stands in for a full disk: every update of a record is aborted, so the note about the failed
  // backup cannot be stored and stays in memory.
  db.run(`CREATE TEMP TRIGGER full BEFORE UPDATE ON records BEGIN SELECT RAISE(ABORT, 'full'); END`);
  // Midnight UTC is 03:00 in East Africa, one hour after the failure at 02:00. The retry time is
  // already known although the database could not take it.
  const inAnHour = [true, '2026-03-02T00:00:00.000Z'];
  expect(await statsAt('02:00')).toEqual(inAnHour);
  expect(await statsAt('02:01')).toEqual(inAnHour);
  db.run('DROP TRIGGER full');
  // The retry is still not due. This run only stores the waiting note, which runBackupIfDue does
  // before it looks at the time.
  expect(await statsAt('02:02')).toEqual(inAnHour);
  // Looks into the table itself, because the API adds the notes in memory to what is stored and
  // would give the same answer either way.
  expect(db.first(`SELECT 1 FROM records WHERE collection = 'backup-drive' AND data LIKE '%failedAt%'`)).toBeTruthy();
});
