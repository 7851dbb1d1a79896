import { expect, test, vi } from 'vitest';
import { createPurge } from './purge-run.ts';

test('a client whose services are not told is not taken for one without any', async () => {
  const server = vi.fn<(url: string, init: RequestInit) => Promise<Response>>(async () =>
    Response.json({ details: {}, users: [] }),
  );
  vi.stubGlobal('fetch', server);
  const { log, purge } = createPurge();

  expect(await purge({ clientId: '7', label: 'Asha' }, ['terminate', 'client'])).toBe(false);
  expect(log.value.map(({ state }) => state)).toEqual(['fail']);
  expect(server.mock.calls.map(([, { method }]) => method)).toEqual(['GET']);
});
