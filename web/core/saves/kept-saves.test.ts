import { afterEach, expect, it, vi } from 'vitest';
import type { Method } from '#core/requests/request.ts';

const stored = new Map<string, string>();
const done = new Set<string | null>();

afterEach(() => void vi.unstubAllGlobals());

/** A page that has just been loaded in the tab. */
async function openPage() {
  vi.resetModules();
  const { createRequest } = await import('#core/requests/request.ts');
  const { createSave } = await import('./save.ts');
  await import('./kept-saves.ts');
  return async (path: string, amount: number, { method = 'POST' as Method, isLost = false } = {}) => {
    vi.stubGlobal('fetch', async (_address: string, { headers }: RequestInit) => {
      done.add(new Headers(headers).get('idempotency-key'));
      if (isLost) throw new TypeError('Failed to fetch');
      return Response.json({});
    });
    await createSave().attempt(() => createRequest()(method, path, { body: { amount } }), { press: 'new' });
  };
}

const expectKept = (isKept: boolean) => expect.poll(() => stored.size > 0, { timeout: 10_000 }).toBe(isKept);

it('books once what a form sends again after a reload, unless it was answered or taken back since', async () => {
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  });
  let send = await openPage();
  await send('/payments', 30, { isLost: true });
  await expectKept(true);

  send = await openPage();
  await send('/payments', 40);
  await expectKept(true);
  await send('/payments', 30);
  await expectKept(false);
  expect(done.size).toBe(2);

  send = await openPage();
  await send('/payments', 30, { isLost: true });
  await expectKept(true);
  expect(done.size).toBe(3);

  send = await openPage();
  await send('/payments/8', 0, { method: 'DELETE' });
  await expectKept(false);
  await send('/payments', 30);
  expect(done.size).toBe(5);
});
