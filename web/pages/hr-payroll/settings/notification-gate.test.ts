/*
 * Checks that repeating a send after a lost reply carries the same idempotency key, using a
 * stubbed fetch and the real request code.
 */
import { expect, test, vi } from 'vitest';
import { createRequest } from '#core/requests/request.ts';
import { sendThroughGate } from './notification-gate.ts';

test('a notice whose reply was lost goes out once, however often it is asked for', async () => {
  const keys: (string | null)[] = [];
  vi.stubGlobal('fetch', async (_address: string, { headers }: RequestInit) => {
    keys.push(new Headers(headers).get('idempotency-key'));
    // The key is recorded before the throw, as if the request had left and its reply was lost.
    if (keys.length === 1) throw new TypeError('Failed to fetch');
    return Response.json({ sent: 1 });
  });
  const request = createRequest();
  const send = () => sendThroughGate('payslip_ready', () => request('POST', '/runs/1/send-payslips'));
  expect(await send()).toMatchObject({ ok: false });
  expect(await send()).toMatchObject({ ok: true });
  // Exactly two requests went out. Matching any string rules out null, which two missing headers
  // would also share.
  expect(keys).toEqual([expect.any(String), keys[0]]);
});
