import { DatabaseSync } from 'node:sqlite';
import { expect, it } from 'vitest';
import { inBoth } from '#contract/both-languages.ts';
import { pageInView } from '../company/branch-scope.ts';
import { testCompany } from '../testing/test-company.ts';
import { defineCollection, type ListOptionsOf, type Where } from './collection.ts';
import { upgradeData } from './data-version.ts';
import { pagingOf } from './query.ts';
import { withWholeNames } from './whole-names.ts';

interface Trip {
  id: string;
  town: string;
  day: string;
  km: number;
  status?: string;
  branchId?: string;
}

const trips = defineCollection<Trip, 'id'>({
  name: 'inventory-trips',
  module: 'inventory',
  noun: 'trip',
  idField: 'id',
  byBranch: true,
});
const owner = await testCompany();
const { context } = owner;
trips.insert(context, { id: 'a', town: 'Tanga', day: '2025-03-01', km: 350, status: 'done' });
trips.insert(context, { id: 'b', town: 'arusha', day: '2025-03-15', km: 90, status: 'open', branchId: 'north' });
trips.insert(context, { id: 'c', town: 'Mtwara', day: '2025-04-01', km: 1000 });

it.each<[string, Where<Trip>, ListOptionsOf<Trip>]>([
  ['ab', { day: { from: '2025-03-01', to: '2025-03-15' } }, {}],
  ['a', { km: { above: 90, below: 1000 } }, {}],
  ['abc', { day: { from: undefined }, status: undefined }, {}],
  ['bc', { status: { in: ['open', null] } }, {}],
  ['', { status: { in: [] } }, {}],
  ['bc', { status: { not: 'done' } }, {}],
  ['bca', {}, { orderBy: 'town' }],
  ['ab', {}, { orderBy: 'km', descending: true, limit: 2, offset: 1 }],
  ['bc', {}, { search: { text: ' AR', fields: ['town', 'status'] } }],
  ['', {}, { search: { text: '%', fields: ['town'] } }],
])('finds "%s" by %j %j', (ids, where, options) => {
  expect(
    trips
      .list(context, where, options)
      .map(({ id }) => id)
      .join(''),
  ).toBe(ids);
});

it('reads single fields of each record', () => {
  expect(trips.listFields(context, ['id', 'status'], { km: { above: 90 } })).toEqual([
    { id: 'a', status: 'done' },
    { id: 'c', status: undefined },
  ]);
  expect(trips.listFields(context, ['id'], { town: 'Moshi' })).toEqual([]);
});

it("counts and pages within the member's branches", () => {
  const clerk = owner.addMember({ accessAllBranches: false, branchIds: [owner.branchId] });
  const page = pageInView(clerk.context, trips, {}, pagingOf({ page: '2', limit: '1' }));
  expect(page).toMatchObject({ total: 2, rows: [{ id: 'c' }] });
  expect(pagingOf({ limit: '1e99', offset: '-1', page: '0' })).toEqual({ limit: 50, offset: 0 });
});

it('finds nobody by a value that is missing', () => {
  expect(() => trips.acrossTenants(context, { status: undefined })).toThrow('status is required');
  expect(() => trips.findBy(context, { town: 'Tanga', status: undefined })).toThrow('status is required');
});

it('upgrades older data once, and refuses what it cannot read', () => {
  const sqlite = new DatabaseSync(':memory:');
  upgradeData(sqlite, '.data', [null]);
  sqlite.exec('CREATE TABLE prices (amount); INSERT INTO prices VALUES (5)');
  const upgrades = [null, 'UPDATE prices SET amount = amount * 100'];
  upgradeData(sqlite, '.data', upgrades);
  upgradeData(sqlite, '.data', upgrades);
  expect(sqlite.prepare('SELECT amount FROM prices').get()).toEqual({ amount: 500 });
  expect(() => upgradeData(sqlite, '.data', [null])).toThrow('.data is from a newer version');
  expect(() => upgradeData(sqlite, '.data', [...upgrades, null])).toThrow('too old');
});

it('takes an item name that was cut within its two languages from the description again', () => {
  const line = { itemName: '\uE010Permit', description: inBoth(['Permit\nTemeke', 'Kibali\nTemeke']) };
  const stored = JSON.stringify({ lines: [line, { itemName: 'Cement', description: 'Cement\n50 kg' }] });
  const { lines } = JSON.parse(withWholeNames(stored));
  expect(lines).toMatchObject([{ itemName: inBoth(['Permit', 'Kibali']) }, { itemName: 'Cement' }]);
});

it('makes one customer of the counter sales that were stored in two languages', () => {
  const sqlite = new DatabaseSync(':memory:');
  sqlite.exec(`CREATE TABLE records (tenant_id, collection, data); INSERT INTO records (collection, data) VALUES
    ('accounting-documents', '{"customerName":"Mteja wa Kawaida"}'),
    ('accounting-documents', '{"customerName":"Walk-in Customer","customerId":""}'),
    ('accounting-documents', '{"customerName":"Walk-in Customer","customerId":"cus-1"}')`);
  upgradeData(sqlite, '.data');
  const names = sqlite.prepare(`SELECT data ->> '$.customerName' AS name FROM records`).all();
  const walkIn = inBoth(['Walk-in Customer', 'Mteja wa Kawaida']);
  expect(names.map(({ name }) => name)).toEqual([walkIn, walkIn, 'Walk-in Customer']);
});

it('knows the invoices that were imported together from those that were typed', () => {
  const sqlite = new DatabaseSync(':memory:');
  sqlite.exec('CREATE TABLE records (tenant_id, collection, data)');
  const add = (referenceNumber: string, second: string, more: object = {}) =>
    sqlite.prepare(`INSERT INTO records VALUES ('t', 'accounting-documents', ?)`).run(
      JSON.stringify({
        documentType: 'invoice',
        referenceNumber,
        createdByUserId: 'u',
        createdAt: `2026-03-02T08:00:${second}Z`,
        ...more,
      }),
    );
  add('OLD-1', '01.120');
  add('OLD-2', '01.131');
  add('INV-2026-00007', '01.140');
  add('WEB-3', '01.150', { sourceModule: 'hosting' });
  add('77', '01.160', { paymentTerms: 'Due on receipt' });
  add('78', '40.000');
  upgradeData(sqlite, '.data');
  const imported = sqlite.prepare(`SELECT data ->> '$.referenceNumber' AS name FROM records
    WHERE json_type(data, '$.isImported') = 'true'`);
  expect(imported.all().map(({ name }) => name)).toEqual(['OLD-1', 'OLD-2']);
});

it('gives the attachments of an unstamped folder their owner', () => {
  const sqlite = new DatabaseSync(':memory:');
  sqlite.exec(`CREATE TABLE records (tenant_id, collection, data); INSERT INTO records (collection, data) VALUES
    ('accounting-attachments', '{"invoiceId":"a"}'), ('accounting-attachments', '{"ownerId":"b"}'), ('payments', '{"invoiceId":"c"}')`);
  upgradeData(sqlite, '.data');
  const stored = sqlite.prepare('SELECT data FROM records').all();
  expect(stored.map(({ data }) => data)).toEqual(['{"ownerId":"a"}', '{"ownerId":"b"}', '{"invoiceId":"c"}']);
});
