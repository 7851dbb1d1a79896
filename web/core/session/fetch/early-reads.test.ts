import { afterEach, expect, test, vi } from 'vitest';
import { answerFromEarlyReads, sendEarlyReads } from './early-reads.ts';

const OWN = { headers: { Authorization: 'Bearer own' } };

function startPage(token = 'own') {
  const early = vi.fn<typeof fetch>(async () => new Response('early'));
  vi.stubGlobal('fetch', early);
  vi.stubGlobal('__vexlaEarlyReads', undefined);
  vi.stubGlobal('__vexlaSessionPrefetch', token ? { token, promise: new Promise(() => {}) } : undefined);
  sendEarlyReads(['/items?kind=goods&branchId=:branch']);
  const send = answerFromEarlyReads(async () => new Response('late'));
  const read = async (init: RequestInit) => (await send('/api/items?kind=goods', init)).text();
  return { early, read };
}

afterEach(() => vi.unstubAllGlobals());

test('an early reply serves once, and only the session and branch that asked for it', async () => {
  const { read } = startPage();
  expect(await read({ headers: { Authorization: 'Bearer other' } })).toBe('late');
  expect(await read({ headers: { ...OWN.headers, 'X-Active-Branch': 'arusha' } })).toBe('late');
  expect([await read(OWN), await read(OWN)]).toEqual(['early', 'late']);
});

test('no early reply serves after a write', async () => {
  const { read } = startPage();
  expect([await read({ ...OWN, method: 'POST' }), await read(OWN)]).toEqual(['late', 'late']);
});

test('the reads do not wait for the session check, and nothing is read without a session', () => {
  expect(startPage().early).toHaveBeenCalledOnce();
  expect(startPage('').early).not.toHaveBeenCalled();
});
