/*
 * Checks what requests carry and when they are sent at all, from the choice of branch and shop to
 * the wrappers around `fetch`. The fake page records each request in `sent`, where a test can
 * inspect its headers or answer it later. Choices and cached lists are stored per company, so
 * `signInTo` switches between separate sets of them.
 */
import { expect, test, vi } from 'vitest';
import { createRequest } from '#core/requests/request.ts';
import {
  cachedBranches,
  cachedWarehouses,
  getActiveBranchId,
  getActiveWarehouseId,
  setActiveBranch,
  setActiveWarehouse,
} from '../active-location.ts';
import { openFakePage, signInTo } from '../testing/fake-page.ts';
import { sendLongTextsInPieces } from './long-texts.ts';
import { isOurOriginUrl } from './own-origin.ts';
import { coalesceReads } from './read-coalescer.ts';
import { wrapRequests } from './request-wrapper.ts';

// The backslash address resolves to another host, as a browser would take it. The last two fail
// because a host must equal `vexla.example` or end with it after a dot.
test.each([
  ['/api/items', true],
  ['api/items', true],
  ['https://pos.vexla.example/api/items', true],
  ['//evil.example/api/items', false],
  ['/\\evil.example/api/items', false],
  ['https://vexla.example.evil.example/api/', false],
  ['https://notvexla.example/?vexla.example', false],
])('%s is ours: %s', (address, isOurs) => {
  openFakePage();
  expect(isOurOriginUrl(address, ['vexla.example'])).toBe(isOurs);
});

// `register-solvane` goes without a token because the pattern for such paths has no end anchor, so
// `register` matches as a beginning. The names are in alphabetical order since `Headers` lists
// them so.
test.each([
  ['GET', '/api/items', ['accept-language', 'authorization', 'x-active-branch']],
  ['POST', '/api/items', ['accept-language', 'authorization', 'x-active-branch', 'x-csrf-token']],
  ['POST', '/api/auth/register-solvane', ['accept-language', 'x-active-branch', 'x-csrf-token']],
  ['GET', '/api/tenants/branches?tenantId=t-1', ['accept-language', 'authorization']],
  ['GET', '/icon.svg', []],
  ['POST', 'https://evil.example/api/items', []],
])('%s %s carries %j', (method, address, names) => {
  const sent = openFakePage();
  setActiveBranch('branch-1');
  // Nothing needs awaiting: the wrapper reaches `send` before its first `await`, so the request is
  // already recorded on the next line.
  void wrapRequests(fetch)(address, { method });
  expect([...(sent[0]?.headers.keys() ?? [])]).toEqual(names);
});

test("the caller's own header wins", () => {
  const sent = openFakePage();
  void wrapRequests(fetch)('/api/portal', { headers: { authorization: 'Bearer portal' } });
  expect(sent[0]?.headers.get('Authorization')).toBe('Bearer portal');
});

test('a branch is chosen for one company, and forgotten once the list lacks it', () => {
  openFakePage();
  setActiveBranch('branch-1');
  signInTo('t-2');
  expect(getActiveBranchId()).toBe('');
  signInTo('t-1');
  expect(getActiveBranchId()).toBe('branch-1');

  // An id that a non-empty list lacks is dropped on the next read, and its stored choice is
  // deleted with it. Until this write there was no list to judge by, so `branch-1` stood.
  cachedBranches.write([{ branchId: 'branch-2', name: 'Arusha', isHq: true, status: 'active' }]);
  expect(getActiveBranchId()).toBe('');
  expect(localStorage.getItem('activeBranch:t-1')).toBeNull();
});

test('a chosen shop brings its branch to every request, until it is let go or switched off', () => {
  const sent = openFakePage();
  const shop = { warehouseId: 'sokoine', branchId: 'arusha', name: 'Sokoine', kind: 'shop', code: '' } as const;
  cachedWarehouses.write([{ ...shop, isDefault: true, status: 'active' }]);
  const carried = (path: string, headers?: Record<string, string>) => {
    void createRequest()('GET', path, { headers });
    return ['X-Active-Branch', 'X-Active-Warehouse'].map((name) => sent.at(-1)?.headers.get(name));
  };
  expect(carried('/items')).toEqual([null, null]);

  setActiveBranch('dar');
  setActiveBranch('all');
  setActiveWarehouse('sokoine');
  expect(carried('/items')).toEqual(['arusha', 'sokoine']);
  // The list of shops is asked for with the branch chosen by itself, here none, so the header is
  // present but empty. That keeps the chosen shop's branch from narrowing the list.
  expect(carried('/tenants/warehouses')).toEqual(['', null]);
  expect(carried('/tenants/branches')).toEqual([null, null]);
  expect(carried('/items', { 'X-Active-Branch': 'dar' })).toEqual(['dar', null]);

  setActiveWarehouse('all');
  expect(getActiveBranchId()).toBe('');
  setActiveWarehouse('sokoine');
  // The shop already lies in `arusha`, so choosing that branch keeps it. Choosing `dar` next
  // differs from the shop's branch and lets the shop go.
  setActiveBranch('arusha');
  expect(getActiveWarehouseId()).toBe('sokoine');
  setActiveBranch('dar');
  expect([getActiveBranchId(), getActiveWarehouseId()]).toEqual(['dar', '']);

  setActiveBranch('all');
  setActiveWarehouse('sokoine');
  // The shop is still listed, so its stored choice survives; it is just no longer in force, and
  // its branch goes with it.
  cachedWarehouses.write([{ ...shop, isDefault: true, status: 'inactive' }]);
  expect([getActiveBranchId(), getActiveWarehouseId()]).toEqual(['', '']);
});

test('each window keeps the branch that it has chosen, or none, and a new one begins with the latest', () => {
  openFakePage();
  const chosenElsewhere = (branchId: string) => localStorage.setItem('activeBranch:t-1', branchId);
  expect(getActiveBranchId()).toBe('');
  chosenElsewhere('arusha');
  // The read before this one settled "none" for this window, so a later choice in another window
  // does not reach it.
  expect(getActiveBranchId()).toBe('');
  setActiveBranch('dar');
  chosenElsewhere('arusha');
  expect(getActiveBranchId()).toBe('dar');

  // An empty `sessionStorage` stands for a new window, which falls back to the latest choice in
  // `localStorage`: `arusha`, not this window's `dar`.
  vi.stubGlobal('sessionStorage', new Storage());
  expect(getActiveBranchId()).toBe('arusha');
});

test('identical reads share the request in flight, but never across a branch or a company', async () => {
  const sent = openFakePage();
  // The header wrapper must be the outer one: the coalescer tells reads apart by the token and
  // branch headers, which have to be set before it builds its key.
  const request = wrapRequests(coalesceReads(fetch));
  const shared = [request('/api/items'), request('/api/items')];
  setActiveBranch('branch-1');
  void request('/api/items');
  signInTo('t-2');
  void request('/api/items');
  expect(sent).toHaveLength(3);

  await sent[0]?.answer({ items: [1] });
  for (const reply of shared) expect(await (await reply).json()).toEqual({ items: [1] });
  signInTo('t-1');
  setActiveBranch('all');
  // This read has the same key as the first pair, but their request was forgotten once answered,
  // so a fourth one goes out.
  void request('/api/items');
  expect(sent).toHaveLength(4);
});

test('the settings are remembered for five seconds, or until a write', async () => {
  const sent = openFakePage();
  const request = coalesceReads(fetch);
  const readsAfter = async (milliseconds: number) => {
    await vi.advanceTimersByTimeAsync(milliseconds);
    void request('/api/tenants/settings?tenantId=t-1');
    await sent.at(-1)?.answer({});
    return sent.filter(({ method }) => method === 'GET').length;
  };
  // The reply serves while less than 5000 ms have passed: at 4999 it still does, and one
  // millisecond later a second read is sent.
  expect([await readsAfter(0), await readsAfter(4999), await readsAfter(1)]).toEqual([1, 1, 2]);
  void request('/api/tenants/settings', { method: 'PATCH' });
  expect(await readsAfter(0)).toBe(3);
});

test('a long text arrives whole and as what it is, though it is made ready in pieces', async () => {
  openFakePage();
  const send = vi.fn<typeof fetch>();
  // The leading `a` puts each emoji's first half at an odd index, so the first cut, after index
  // 131071, would fall inside a pair. The piece must grow by one unit, or both halves would be
  // encoded as replacement characters.
  const body = `a${'🌽'.repeat(200_000)}`;
  const sending = sendLongTextsInPieces(send)('/api/farm', {
    method: 'PUT',
    headers: { 'content-type': 'application/json' },
    body,
  });
  // The encoder pauses on a timer after each piece, so `sending` settles only once the timers are
  // run.
  await vi.runAllTimersAsync();
  await sending;
  const sent = send.mock.calls[0]?.[1]?.body;
  expect(sent).toMatchObject({ type: 'application/json' });
  expect(await new Response(sent).text()).toBe(body);
});
