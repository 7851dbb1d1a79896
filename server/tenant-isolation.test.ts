/*
 * Tries to reach one company's records from another, through the collections directly and through
 * the guarded routes. Loading the module fills a demo company and records the writes that built
 * it. The tests then replay those writes and the demo's ids as a stranger, looking for leaked ids
 * in the answers and for changes in the demo's data.
 */
import { expect, it } from 'vitest';
import { openDemoCompany } from './platform/demo.ts';
import { routeTable } from './platform/http/route-table.ts';
import { definedCollections } from './platform/store/collection.ts';
import { testBackend, testCompany, testVisitor } from './platform/testing/test-company.ts';

const backend = await testBackend();

/** The writes that made the demo company, by address: each is valid there, and full of the company's ids. */
const samples = new Map<string, object>();
const demo = await openDemoCompany({
  ...backend,
  async handle(request) {
    const { method, url } = request;
    // The body is read from a clone, because a request body can be consumed once and the backend
    // still needs it.
    const text = method === 'GET' ? '' : await request.clone().text();
    const response = await backend.handle(request);
    if (response.ok && text.startsWith('{')) samples.set(`${method} ${new URL(url).pathname}`, JSON.parse(text));
    return response;
  },
});
const stranger = await testCompany();
const guardedRoutes = routeTable().filter(({ tokenKind }) => tokenKind);

/**
 * Serialises the demo's records in all collections, so two snapshots compare as plain strings.
 */
const snapshot = () => JSON.stringify(definedCollections().map((collection) => collection.list(demo.context)));
const withParams = (path: string, id: string) => path.replaceAll(/:[^/]+/g, encodeURIComponent(id));

/** One record id of each collection that the demo company uses, and that the stranger does not have too. */
const demoIds = definedCollections().flatMap((collection) => {
  // The first record stands for its collection. The Map allows a lookup by a field name known only
  // at run time.
  const id = new Map(Object.entries(collection.list(demo.context)[0] ?? {})).get(collection.idField);
  // Demanding 18 hex digits in a row drops readable keys, such as a blob key, which both companies
  // could hold.
  return typeof id === 'string' && /[0-9a-f]{18}/.test(id) ? [{ collection, id }] : [];
});

function sampleOf(method: string, path: string): [address: string, body: object] | undefined {
  const route = new RegExp(`^${method} ${path.replaceAll(/:[^/]+/g, '[^/]+')}$`);
  // Parameters become one-segment wildcards, so the first recorded write that fits supplies a real
  // address and a body.
  return [...samples].find(([address]) => route.test(address));
}

/** The ids that could belong in a path: those of the collections that it names. */
function idsToTry(path: string): string[] {
  // Five letters of each word of the noun are enough to survive a plural: category gives categ,
  // which is found in categories.
  const named = demoIds.filter(({ collection: { noun, idField } }) =>
    [`:${idField}`, ...noun.split(' ').map((word) => word.slice(0, 5))].some((hint) => path.includes(hint)),
  );
  // A path without parameters yields one empty id, so it is still tried once. A parameter that no
  // collection matches yields none, leaving just the recorded address.
  return path.includes(':') ? named.map(({ id }) => id) : [''];
}

it('refuses every guarded route without a token', async () => {
  const visitor = await testVisitor();
  for (const { method, path } of guardedRoutes) {
    expect((await visitor.send(method, withParams(path, 'any'))).status, `${method} ${path}`).toBe(401);
  }
});

it("keeps every collection's records from another company", () => {
  // Guards against an empty demo, with which the loop below would pass without checking a thing.
  expect(demoIds.length).toBeGreaterThan(5);
  for (const { collection, id } of demoIds) {
    expect(collection.find(stranger.context, id), collection.name).toBeUndefined();
    expect(() => collection.trash(stranger.context, id), collection.name).toThrow(/not found/);
    expect(() => collection.remove(stranger.context, id), collection.name).toThrow(/not found/);
  }
});

it("neither shows nor changes another company's records through any route", { timeout: 300_000 }, async () => {
  const before = snapshot();
  const claim = { tenantId: demo.tenantId };

  for (const { method, path } of guardedRoutes.filter((route) => !route.path.endsWith('/stream'))) {
    // A company of its own for each write, since one of them signs out or closes the company.
    const { api } = method === 'GET' ? stranger : await testCompany();
    const [sampled = '', body] = sampleOf(method, path) ?? [];
    // The claim is spread last, so it overrides a tenantId in the sample. The query string makes
    // the same claim.
    const sent = method === 'GET' ? undefined : { ...body, ...claim };
    const addresses = new Set(idsToTry(path).map((id) => withParams(path, id)));
    if (body) addresses.add(sampled.slice(method.length + 1));
    for (const address of addresses) {
      const response = await api.send(method, `${address}?tenantId=${demo.tenantId}`, sent);
      const text = await response.text();
      const named = address + JSON.stringify({ ...sent, ...claim });
      // An id that the request itself contained may be echoed back; one that it did not name must
      // have come from the demo's records.
      const leaked = demoIds.filter(({ id }) => !named.includes(id) && text.includes(id));
      expect(response.status, `${method} ${address}`).not.toBe(500);
      expect(leaked, `${method} ${address}`).toEqual([]);
    }
  }
  expect(snapshot()).toBe(before);
});
