/*
 * Checks when a reply fetched ahead of the page may stand in for a real request. `startPage` sends
 * the early read through one stubbed fetch and gives the wrapper another sender, so the text that
 * comes back, `early` or `late`, tells which of them answered.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { whileSaving } from '#core/saves/underway.ts';
import { answerFromEarlyReads, sendEarlyReads } from './early-reads.ts';

const OWN = { headers: { Authorization: 'Bearer own', 'Accept-Language': 'en' } };

function startPage(sessionStatus: number) {
  vi.stubGlobal('fetch', async () => new Response('early'));
  vi.stubGlobal('__vexlaEarlyReads', undefined);
  vi.stubGlobal('__vexlaSessionPrefetch', {
    token: 'own',
    promise: Promise.resolve(new Response('{}', { status: sessionStatus })),
  });
  // With no branch stored, the empty `&branchId=` is cut from the address, so the reply is filed
  // under `/api/items?kind=goods`, the very address that `read` asks for.
  sendEarlyReads(['/items?kind=goods&branchId=:branch']);
  const send = answerFromEarlyReads(async () => new Response('late'));
  const read = async (init: RequestInit) => (await send('/api/items?kind=goods', init)).text();
  return read;
}

afterEach(() => vi.unstubAllGlobals());

test('an early reply serves once, and only the session, branch and language that asked for it', async () => {
  const read = startPage(200);
  expect(await read({ headers: { ...OWN.headers, Authorization: 'Bearer other' } })).toBe('late');
  expect(await read({ headers: { ...OWN.headers, 'X-Active-Branch': 'arusha' } })).toBe('late');
  expect(await read({ headers: { ...OWN.headers, 'Accept-Language': 'sw' } })).toBe('late');
  expect([await read(OWN), await read(OWN)]).toEqual(['early', 'late']);
});

test('no early reply serves after a write', async () => {
  const read = startPage(200);
  expect([await read({ ...OWN, method: 'POST' }), await read(OWN)]).toEqual(['late', 'late']);
});

test('no early reply serves what a save is worked out from', async () => {
  const read = startPage(200);
  expect(await whileSaving(() => read(OWN))).toBe('late');
});

test('no early reply serves under a session that was refused', async () => {
  // The early fetch itself succeeds; the 401 of the session check turns its reply into null, and
  // the read falls through to the ordinary sender.
  expect(await startPage(401)(OWN)).toBe('late');
});

test.each([
  ['the remembered record', 'b'],
  ['the first that is listed, where none is remembered', 'a'],
])('a read of the chosen record asks for %s', async (_what, id) => {
  const asked: string[] = [];
  startPage(200);
  vi.stubGlobal('fetch', async (address: string) => {
    asked.push(address);
    return Response.json({ events: [{ id: 'a' }, { id: 'b' }] });
  });
  // With `b` remembered both reads leave at once. Without it, the guests wait for the reply to
  // `/events` and take the id `a` from its first array.
  sendEarlyReads(['/events', '/events/:chosen/guests'], id === 'b' ? id : null);
  await vi.waitFor(() => expect(asked).toEqual(['/api/events', `/api/events/${id}/guests`]));
});
