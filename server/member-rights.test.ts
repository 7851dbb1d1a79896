import { expect, it } from 'vitest';
import { routeTable } from './platform/http/route-table.ts';
import { testCompany } from './platform/testing/test-company.ts';

const owner = await testCompany();
const LOOKUPS = '/api/tenants/blob/accounting-lookups';
const rates = { exchangeRates: { USD: 2600 } };
await owner.api.put(LOOKUPS, { data: rates });

const PAYROLL = /^\/api\/hr-payroll\/(?!me\b)/;
/** Teamwork reads the staff directory, which holds no pay. */
const PAYROLL_BUT_DIRECTORY = /^\/api\/hr-payroll\/(?!me\b|employees$)/;
const BOOKS = /^\/api\/(reporting|procurement|accounting\/(?!accounts$|exchange-rates))/;
const COMPANY_SECRETS = /api-key|credentials|notification-settings\/(sms|email)$|backup\/(download|list)|backup-detail/;

it.each([
  ['employee', [PAYROLL_BUT_DIRECTORY, BOOKS, COMPANY_SECRETS]],
  ['sales', [PAYROLL, BOOKS, COMPANY_SECRETS]],
  ['night_watchman', [PAYROLL, BOOKS, COMPANY_SECRETS]],
  ['cashier', [PAYROLL, COMPANY_SECRETS]],
])('keeps a member with the role %s out of what is not theirs, route by route', async (role, closed) => {
  const { api } = owner.addMember({ roles: [role] });
  const routes = routeTable().filter(({ path, tokenKind }) => tokenKind && closed.some((area) => area.test(path)));
  expect(routes.length).toBeGreaterThan(50);
  for (const { method, path } of routes) {
    expect((await api.send(method, path)).status, `${method} ${path}`).toBe(403);
  }
});

it.each([
  ['employee', 'GET', LOOKUPS, undefined, 200],
  ['employee', 'PUT', LOOKUPS, { data: { ...rates, customUnits: ['debe'] } }, 403],
  ['inventory_manager', 'PUT', LOOKUPS, { data: { ...rates, customUnits: ['debe'] } }, 200],
  ['inventory_manager', 'PUT', LOOKUPS, { data: { exchangeRates: { USD: 1 } } }, 403],
  ['inventory_manager', 'PUT', LOOKUPS, { data: {} }, 403],
  ['accountant', 'PUT', LOOKUPS, { data: { exchangeRates: { USD: 2650 } } }, 200],
  ['employee', 'GET', '/api/tenants/blob/stock-takes', undefined, 403],
  ['employee', 'PUT', '/api/tenants/blob/stock-takes', { data: {} }, 403],
  ['inventory_manager', 'PUT', '/api/tenants/blob/stock-takes', { data: {} }, 200],
  ['employee', 'PATCH', '/api/settings', { taxTypes: [] }, 403],
  ['cashier', 'PATCH', '/api/tenants/settings', { paymentDetails: 'Pay me' }, 403],
])('%s: %s %s %j answers %i', async (role, method, path, body, status) => {
  const response = await owner.addMember({ roles: [role] }).api.send(method, path, body);
  expect(response.status).toBe(status);
});

it.each([
  '/api/bulk-sms/messages',
  '/api/messaging/bulk-sms/send',
  '/api/messaging/send',
  '/api/email/send-message',
  '/api/social-media/whatsapp/send',
])('lets no member without a module send through %s', async (path) => {
  for (const member of [{ roles: [] }, { roles: ['employee'], moduleAccess: [] }]) {
    expect((await owner.addMember(member).api.send('POST', path, {})).status).toBe(403);
  }
  expect((await owner.addMember({ roles: ['employee'] }).api.send('POST', path, {})).status).toBe(400);
});

it('gives a member of Teamwork alone, or of a plant role without prices, the items without their costs', async () => {
  const ITEMS = '/api/inventory/items';
  const cement = { name: 'Cement', standardCost: 17_431, sellingPrice: 21_000, quantity: 4 };
  const { itemId } = await owner.api.post<{ itemId: string }>(ITEMS, cement);
  await owner.api.post(ITEMS, { name: 'Slab', itemType: 'package', packageComponents: [{ itemId, quantity: 2 }] });

  for (const path of [ITEMS, `${ITEMS}/${itemId}`, `${ITEMS}?format=csv`]) {
    const readAs = async (role: string) => (await owner.addMember({ roles: [role] }).api.send('GET', path)).text();
    expect(await readAs('accountant')).toContain('17431');
    expect(await readAs('crushing_production_manager')).toContain('17431');
    for (const role of ['employee', 'gate_officer', 'warehouse_manager']) {
      expect(await readAs(role), role).toContain('21000');
      expect(await readAs(role), role).not.toContain('17431');
    }
  }
});

it('lets a module that sells or makes an item change its description, and neither its price nor its stock', async () => {
  const { itemId } = await owner.api.post<{ itemId: string }>('/api/inventory/items', { name: 'Lime', quantity: 4 });
  const answers = async (role: string) => {
    const { api } = owner.addMember({ roles: [role] });
    const change = (body: object) => api.send('PUT', `/api/inventory/items/${itemId}`, body);
    const adjustment = { itemId, branchId: owner.branchId, quantity: 1, movementType: 'adjustment_in' };
    const sent = [
      await change({ description: 'Hydrated' }),
      await change({ sellingPrice: 1 }),
      await api.send('POST', '/api/inventory/stock-movements', adjustment),
    ];
    return sent.map(({ status }) => status);
  };
  expect(await answers('gate_officer')).toEqual([200, 403, 403]);
  expect(await answers('inventory_manager')).toEqual([200, 200, 201]);
});

it('gives a member who holds only Inventory the bills that its supplier report counts, and no other document', async () => {
  const { api } = owner.addMember({ roles: ['cashier'], moduleAccess: ['inventory'] });
  const read = async (query: string) => (await api.send('GET', `/api/accounting/invoices${query}`)).status;
  expect(await Promise.all(['?documentType=bill', '?documentType=invoice', ''].map(read))).toEqual([200, 403, 403]);
});
