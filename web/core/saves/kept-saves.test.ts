/*
 * Plays page loads against kept saves and counts how many distinct writes the stubbed server has
 * seen. `openPage` resets the modules, so what a page held in memory is gone and only browser
 * storage carries over; it returns a function that makes one save per call. `fetch` notes each
 * idempotency key in `done`, so a repeat under its old key leaves the size as it was, and a new
 * key raises it. Each test loses a reply, waits with `expectKept` until the save is stored, and
 * then opens another page.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { Method } from '#core/requests/request.ts';
import { openFakePage, signInTo } from '#core/session/testing/fake-page.ts';
import { FAILED_SAVES_KEY } from '#core/storage/company-copies.ts';

/**
 * A name stays held, and its page counts as open, until `openPage` clears the whole set.
 */
const openPages = new Set<string>();
const locks = {
  request: (name: string) => Promise.resolve(openPages.add(name)),
  query: async () => ({ held: Array.from(openPages, (name) => ({ name })) }),
};
const done = new Set<string | null>();

beforeEach(() => {
  openFakePage();
  vi.useRealTimers();
  const documentElement = { dataset: { access: 'signed-in' } };
  vi.stubGlobal('document', Object.assign(new EventTarget(), { documentElement }));
  vi.stubGlobal('navigator', { onLine: true, locks });
  done.clear();
});

interface Sending {
  method?: Method;
  isLost?: boolean;
  /** A button that only sends what is stored. */
  sends?: true;
}

/** A page that has just been loaded, in place of all others or `besides` them. */
async function openPage(besides = false) {
  if (!besides) openPages.clear();
  vi.resetModules();
  const { createRequest } = await import('#core/requests/request.ts');
  const { createSave } = await import('./save.ts');
  await import('./kept-saves.ts');
  return async (path: string, amount: number, { method = 'POST', isLost = false, sends }: Sending = {}) => {
    vi.stubGlobal('fetch', async (_address: string, { headers }: RequestInit) => {
      // Noted before the loss, since a write may be done although its reply never arrives.
      done.add(new Headers(headers).get('idempotency-key'));
      if (isLost) throw new TypeError('Failed to fetch');
      return Response.json({});
    });
    const request = () => createRequest()(method, path, { body: { amount }, ...(sends && { sends }) });
    // Each call is a save of its own, so a repeated key can't come from the save object. Without
    // `press`, a POST outlasts the page only through `sends`.
    await createSave().attempt(request, sends ? {} : { press: 'new' });
  };
}

/**
 * Polls because the prints are made asynchronously. A missing entry counts as none.
 */
const expectKept = (count: number) =>
  expect.poll(() => JSON.parse(localStorage.getItem(FAILED_SAVES_KEY) ?? '[]').length, { timeout: 10_000 }).toBe(count);

it('books once what a form sends again after a reload, unless it was answered or taken back since', async () => {
  let send = await openPage();
  await send('/payments', 30, { isLost: true });
  await expectKept(1);

  send = await openPage();
  await send('/payments', 40);
  await expectKept(1);
  // Goes out under the key of the lost 30, so `done` holds two keys: one for 30, one for 40.
  await send('/payments', 30);
  await expectKept(0);
  expect(done.size).toBe(2);

  send = await openPage();
  await send('/payments', 30, { isLost: true });
  await expectKept(1);
  expect(done.size).toBe(3);

  send = await openPage();
  await send('/payments/8', 0, { method: 'DELETE' });
  await expectKept(0);
  // The DELETE dropped the kept payment, so this gets a new key: three before, one for the DELETE,
  // one here.
  await send('/payments', 30);
  expect(done.size).toBe(5);
});

it('takes over what a closed tab has left, and nothing of an open tab or another member', async () => {
  const first = await openPage();
  await first('/sales', 30, { isLost: true });
  await expectKept(1);
  // The first page still holds its lock, so the same sale gets a second key here.
  const second = await openPage(true);
  await second('/sales', 30, { isLost: true });
  await expectKept(2);
  expect(done.size).toBe(2);

  signInTo('t-1', undefined, 'user-2');
  await (
    await openPage()
  )('/sales', 30);
  expect(done.size).toBe(3);

  signInTo('t-1');
  const next = await openPage();
  await next('/sales', 30);
  // Two saves were left, so two equal sales use up both keys, and only a third adds one.
  await next('/sales', 30);
  await expectKept(0);
  expect(done.size).toBe(3);
  await next('/sales', 30);
  expect(done.size).toBe(4);
});

it('sends once what a button sends again after a reload, unless its record was corrected since', async () => {
  const payslips = '/runs/R-1/payslips';
  await (
    await openPage()
  )(payslips, 0, { sends: true, isLost: true });
  await expectKept(1);
  const send = await openPage();
  await send(payslips, 0, { sends: true });
  expect(done.size).toBe(1);
  await send(payslips, 0, { sends: true, isLost: true });
  await expectKept(1);
  expect(done.size).toBe(2);

  const next = await openPage();
  await next('/runs/R-1', 50, { method: 'PUT' });
  // The PUT changed the run that the kept send names, so this is a new send: 2 + 1 + 1 keys.
  await next(payslips, 0, { sends: true });
  expect(done.size).toBe(4);
});

it('takes up what an older release has kept in the tab', async () => {
  await (
    await openPage()
  )('/payments', 30, { isLost: true });
  await expectKept(1);
  const [{ author: _author, page: _page, ...former }] = JSON.parse(localStorage.getItem(FAILED_SAVES_KEY) ?? '');
  // Left here, it could be found without the move out of the tab's storage.
  localStorage.removeItem(FAILED_SAVES_KEY);
  sessionStorage.setItem(FAILED_SAVES_KEY, JSON.stringify([former]));
  await (
    await openPage()
  )('/payments', 30);
  expect(done.size).toBe(1);
});
