/*
 * Checks which sign-up tries lead back to an account opened earlier and which open another, with a
 * stubbed `fetch` that remembers idempotency keys. Each test sends its tries in turn through one
 * save, since that save holds the earlier tries that a later one is compared with.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { createRequest } from '#core/requests/request.ts';
import { createSignUpSave } from './sign-up-save.ts';

afterEach(() => void vi.unstubAllGlobals());

it('opens another account for a corrected address, and none for a corrected name', async () => {
  const opened = new Map<string | null, string>();
  let losesReply = true;
  vi.stubGlobal('fetch', async (_address: string, { headers, body }: RequestInit & { body: string }) => {
    const key = new Headers(headers).get('idempotency-key');
    // The first body under a key stays, so a repeat with the corrected name is answered with
    // 'Asha', not 'Asha Juma'.
    if (!opened.has(key)) opened.set(key, body);
    if (losesReply) throw new TypeError('Failed to fetch');
    return Response.json(JSON.parse(opened.get(key) ?? ''));
  });
  const request = createRequest();
  const register = createSignUpSave(
    (body: { email: string; name: string }) => request('POST', '/register', { body }),
    ({ email }) => [email],
  );

  await register({ email: 'asha@gmial.com', name: 'Asha' });
  await register({ email: 'asha@gmail.com', name: 'Asha' });
  losesReply = false;
  const last = await register({ email: 'asha@gmail.com', name: 'Asha Juma' });
  expect(last).toMatchObject({ result: { ok: true, data: { name: 'Asha' } }, warning: expect.any(String) });
  expect([...opened.values()].map((body) => JSON.parse(body).email)).toEqual(['asha@gmial.com', 'asha@gmail.com']);
});

it('leads into the account that an earlier try has opened where only the address or the number was corrected', async () => {
  let opened = '';
  vi.stubGlobal('fetch', async (_address: string, { headers }: RequestInit) => {
    const key = new Headers(headers).get('idempotency-key') ?? '';
    // Once an account is open, only its own key succeeds; a 409 sends the save back to an earlier
    // try.
    if (opened) return key === opened ? Response.json({}) : Response.json({ error: 'account_exists' }, { status: 409 });
    opened = key;
    throw new TypeError('Failed to fetch');
  });
  const request = createRequest();
  const register = createSignUpSave(
    (body: { email: string; phone: string }) => request('POST', '/join', { body }),
    ({ email, phone }) => [email, phone],
  );
  await register({ email: 'zuhra@gmail.com', phone: '0754000111' });
  // Neither value matches the first try, so there is none to fall back on and the 409 stands.
  const stranger = { email: 'zuhura@gmail.com', phone: '0754000222' };
  expect(await register(stranger)).toMatchObject({ result: { ok: false } });
  // Shares its number with the first try and its address with the second. The first is found
  // first, and its key opened the account.
  const last = await register({ email: 'zuhura@gmail.com', phone: '0754000111' });
  expect(last).toMatchObject({ result: { ok: true }, warning: expect.any(String) });
});
