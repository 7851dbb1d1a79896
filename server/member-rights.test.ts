import { expect, it } from 'vitest';
import { routeTable } from './platform/http/route-table.ts';
import { testCompany } from './platform/testing/test-company.ts';

const owner = await testCompany();
const LOOKUPS = '/api/tenants/blob/accounting-lookups';
const rates = { exchangeRates: { USD: 2600 } };
await owner.api.put(LOOKUPS, { data: rates });

const PAYROLL = /^\/api\/hr-payroll\/(?!me\b)/;
const BOOKS = /^\/api\/(reporting|procurement|accounting\/(?!accounts$|exchange-rates))/;
const COMPANY_SECRETS = /api-key|credentials|notification-settings\/(sms|email)$|backup\/(download|list)|backup-detail/;

it.each([
  ['employee', [PAYROLL, BOOKS, COMPANY_SECRETS]],
  ['sales', [PAYROLL, BOOKS, COMPANY_SECRETS]],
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
