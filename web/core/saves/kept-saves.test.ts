import { afterEach, expect, it, vi } from 'vitest';
import type { Method } from '#core/requests/request.ts';

const stored = new Map<string, string>();
const done = new Set<string | null>();

afterEach(() => void vi.unstubAllGlobals());

/** A page that has just been loaded in the tab. It answers whether anything is kept for the next one. */
async function openPage() {
  vi.resetModules();
  const { createRequest } = await import('#core/requests/request.ts');
  const { createSave } = await import('./save.ts');
  return async (path: string, amount: number, { method = 'POST' as Method, isLost = false } = {}) => {
    vi.stubGlobal('fetch', async (_address: string, { headers }: RequestInit) => {
      done.add(new Headers(headers).get('idempotency-key'));
      if (isLost) throw new TypeError('Failed to fetch');
      return Response.json({});
    });
    await createSave().attempt(() => createRequest()(method, path, { body: { amount } }), { press: 'new' });
    await new Promise((resolve) => setTimeout(resolve, 20));
    return stored.size > 0;
  };
}

it('books once what a form sends again after a reload, unless it was answered or taken back since', async () => {
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  });
  let send = await openPage();
  expect(await send('/payments', 30, { isLost: true })).toBe(true);

  send = await openPage();
  expect(await send('/payments', 40)).toBe(true);
  expect(await send('/payments', 30)).toBe(false);
  expect(done.size).toBe(2);

  send = await openPage();
  await send('/payments', 30, { isLost: true });
  expect(done.size).toBe(3);

  send = await openPage();
  expect(await send('/payments/8', 0, { method: 'DELETE' })).toBe(false);
  await send('/payments', 30);
  expect(done.size).toBe(5);
});
