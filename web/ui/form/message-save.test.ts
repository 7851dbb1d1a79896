/*
 * Plays the store-then-send sequence against a stubbed fetch that can lose the reply to a send,
 * with a fresh form for each try, so that only what is kept outside the form can link one try to
 * the next.
 */
import { expect, it, vi } from 'vitest';
import { createRequest, succeed } from '#core/requests/request.ts';
import { createStoredMessage } from './message-save.ts';

const request = createRequest();
const openForm = () =>
  createStoredMessage({
    create: (text: string) => request<{ id: number }>('POST', '/texts', { body: { text } }),
    // Every correction is refused as already sent, so a `store` that reaches `change` ends in the
    // went-through message.
    change: async () => ({ ok: false, status: 409, data: { error: 'already_sent' } }),
    idOf: ({ id }) => String(id),
    find: (id) => succeed({ id: Number(id) }),
  });

it('sends a text once that got no reply, was closed and is written again, and never calls it a draft', async () => {
  vi.stubGlobal('document', { documentElement: { dataset: { access: 'signed-in' } } });
  const done = new Map<string | null, string>();
  let isLost = true;
  vi.stubGlobal('fetch', async (address: string, { headers }: RequestInit) => {
    // A repeat under the same key overwrites its entry, so two entries after two tries mean that
    // the second send reused the first one's key.
    done.set(new Headers(headers).get('idempotency-key'), address);
    if (isLost && address.endsWith('/send')) throw new TypeError('Failed to fetch');
    return Response.json({ id: done.size });
  });
  const write = async () => {
    const { store, send } = openForm();
    const stored = await store('Habari');
    if (typeof stored === 'string' || !stored.ok) throw new Error('It was not stored.');
    return send(() => request('POST', `/texts/${stored.data.id}/send`));
  };
  expect(await write()).toMatchObject({ ok: false });
  isLost = false;
  expect(await write()).toMatchObject({ ok: true });
  expect([...done.values()]).toEqual(['/api/texts', '/api/texts/1/send']);

  isLost = true;
  // This send is lost too; `staysDraft` then makes `store` call `change` though the text is the
  // same.
  await write();
  expect(await openForm().store('Habari', true)).toContain('went through');
});
