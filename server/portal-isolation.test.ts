import { expect, it } from 'vitest';
import { documents } from './accounting/documents/document-store.ts';
import { customers } from './accounting/parties/party-books.ts';
import { clients } from './attorneys/firm-records.ts';
import { customerPortal, personOf, visitorFor, visitors } from './customer-portal/visitors.ts';
import { clients as borrowers } from './microfinance/records.ts';
import { createApiClient } from './platform/api-client.ts';
import { type Area, definedAreas } from './platform/area.ts';
import { openDemoCompany } from './platform/demo.ts';
import { createApiHandler } from './platform/http/api-app.ts';
import { type MountedRoute, routeTable } from './platform/http/route-table.ts';
import { definePortal, type Portal } from './platform/portal.ts';
import { definedCollections } from './platform/store/collection.ts';
import { testBackend, testCompany } from './platform/testing/test-company.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /visits/invoices/:id': {};
    'GET /visits/careless/:id': {};
    'DELETE /visits/careless/:id': {};
    'GET /visits/me/:sessionId': {};
    'POST /visits/me': { body: { sessionId: string } };
  }
}

const backend = await testBackend();
const demo = await openDemoCompany(backend);

// Two samples stand beside the real portals. The careless routes show that the check finds a leak.
const byHeader = definePortal({ kind: 'sample', subjects: customers, admits: ({ notes }) => notes !== 'closed' });
const byField = definePortal({ kind: 'sample-named', subjects: customers, tokenField: 'sessionId' });
const sample: Area = {
  modules: [],
  routes: [
    byHeader.portalRoute('GET /visits/invoices/:id', (context) =>
      context.own(documents, context.params.id, 'customerId'),
    ),
    byHeader.portalRoute('GET /visits/careless/:id', (context) => documents.get(context, context.params.id)),
    byHeader.portalRoute('DELETE /visits/careless/:id', (context) => ({
      done: !!documents.trash(context, context.params.id),
    })),
    byField.portalRoute('GET /visits/me/:sessionId', ({ subject }) => subject),
    byField.portalRoute('POST /visits/me', ({ subject }) => subject),
  ],
};

// The first visitor has every mode of the customer portal. These are others of each.
for (const { clientId } of clients.list(demo.context)) visitorFor(demo.context, { clientId });
for (const { email } of borrowers.list(demo.context)) if (email) visitorFor(demo.context, { contact: email });

const table = routeTable([...definedAreas(), sample]);
const visitor = createApiClient(createApiHandler(backend.services, table));
const bearing = (token: string) => visitor.withHeaders({ authorization: `Bearer ${token}` });
const portals = [...new Set(table.flatMap(({ portal }) => portal ?? []))];
const nameOf = ({ method, path }: MountedRoute) => `${method} ${path}`;

/** `named` goes into the query or the body, as what a caller claims. */
function call({ method, path, portal }: MountedRoute, token: string, id = 'any', named = {}): Promise<Response> {
  const field = portal?.tokenField;
  const sent = { ...named, ...(field && { [field]: token }) };
  const address = path.replaceAll(/:([^/]+)/g, (_, name) => encodeURIComponent(name === field ? token : id));
  if (method === 'GET') return bearing(token).send(method, `${address}?${new URLSearchParams(sent)}`);
  return bearing(token).send(method, address, sent);
}

function allRecords() {
  return definedCollections()
    .filter(({ inBackups }) => inBackups)
    .flatMap((collection) =>
      collection.list(demo.context).map((record) => ({
        collection,
        id: String(Reflect.get(record, collection.idField)),
        text: JSON.stringify(record),
      })),
    );
}

function peopleOf(portal: Portal): [string, ...string[]] {
  const [person, ...others] = portal.subjectIds(demo.context);
  if (!person || others.length === 0)
    throw new Error(`The demo company needs two people of the portal ${portal.kind}.`);
  return [person, ...others];
}

/** The ids by which records name a person. A customer portal's visitor may be a client, a borrower and an employee. */
function namesOf(portal: Portal, id: string): string[] {
  if (portal.kind !== customerPortal.kind) return [id];
  const { client, matter, borrower, employee, customerIds } = personOf(demo.context, visitors.get(demo.context, id));
  const ids = [client?.clientId, matter?.matterId, borrower?.clientId, employee?.employeeId, ...customerIds];
  return ids.filter((name) => name !== undefined);
}

/** Whether the route shows or changes a record that names another of the portal's people, and not the caller. */
async function reachesOthers(route: MountedRoute, portal: Portal): Promise<boolean> {
  const [person, ...people] = peopleOf(portal);
  const own = namesOf(portal, person);
  const others = people.flatMap((other) => namesOf(portal, other)).filter((name) => !own.includes(name));
  const foreignRecords = () =>
    allRecords().filter(
      ({ text }) => !own.some((name) => text.includes(name)) && others.some((name) => text.includes(name)),
    );
  const foreign = foreignRecords();
  const oneOfEachKind = new Map(foreign.map(({ collection, id }) => [collection, id]));
  const claimed = Object.fromEntries(foreign.map(({ collection, id }) => [collection.idField, id]));

  for (const id of route.path.includes(':') ? oneOfEachKind.values() : ['']) {
    const response = await call(route, portal.signIn(demo.context, person).token, id, claimed);
    expect(response.status, nameOf(route)).not.toBe(500);
    const text = await response.text();
    if (response.ok && foreign.some((record) => text.includes(`"${record.id}"`))) return true;
  }
  const left = new Set(foreignRecords().map(({ text }) => text));
  return foreign.some(({ text }) => !left.has(text));
}

it("opens a portal to its own kind of token alone, and nothing else to a portal's token", async () => {
  const tokens = portals.map((portal) => ({ portal, ...portal.signIn(demo.context, peopleOf(portal)[0]) }));
  for (const route of table.filter(({ tokenKind }) => tokenKind)) {
    const strangers = [...tokens, { portal: undefined, token: demo.token }].filter(
      (one) => one.portal !== route.portal,
    );
    for (const { token } of strangers) expect((await call(route, token)).status, nameOf(route)).toBe(401);
  }
});

it("neither shows nor changes another person's records through any portal", { timeout: 120_000 }, async () => {
  const leaks: string[] = [];
  for (const route of table.filter(({ path }) => !path.endsWith('/stream'))) {
    if (route.portal && (await reachesOthers(route, route.portal))) leaks.push(nameOf(route));
  }
  expect(leaks).toEqual(['DELETE /api/visits/careless/:id', 'GET /api/visits/careless/:id']);
});

it('finds the person of a token, until their access is closed or they are signed out', async () => {
  const { context, api } = await testCompany();
  await api.post('/api/accounting/customers', { displayName: 'Juma Builders' });
  const [customerId = ''] = byField.subjectIds(context);
  const sessionId = byField.signIn(context, customerId).token;
  const customer = bearing(byHeader.signIn(context, customerId).token);

  expect(await visitor.post('/api/visits/me', { sessionId })).toMatchObject({ customerId });
  expect(await visitor.get(`/api/visits/me/${sessionId}`)).toMatchObject({ customerId });
  byField.signOutEverywhere(context, customerId);
  await expect(visitor.post('/api/visits/me', { sessionId })).rejects.toMatchObject({ status: 401 });

  const ofAnotherCompany = `/api/visits/careless/${documents.list(demo.context)[0]?.invoiceId}`;
  await expect(customer.get(ofAnotherCompany)).rejects.toMatchObject({ status: 404 });
  customers.update(context, customerId, { notes: 'closed' });
  await expect(customer.get(ofAnotherCompany)).rejects.toMatchObject({ status: 401 });
});
