/*
 * Sends wrong and right passwords from chosen addresses and reads the statuses that come back. The
 * first test builds up one account's tries step by step while the clock stands still, so each
 * expectation depends on the tries before it. The second guesses from within a signed-in session.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { MINUTE_MS } from '#contract/durations.ts';
import { fromAddress } from '#server/platform/http/caller-address.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';

const visitor = await testVisitor();
afterEach(() => void vi.useRealTimers());

test('five wrong passwords make their sender wait and nobody else, unless the account is guessed at from everywhere', async () => {
  // Fixes the clock, so that the waits below come out exact however slowly the requests run.
  vi.setSystemTime(Date.now());
  const email = 'asha@example.test';
  const right = 'mlima-mrefu';
  await visitor.post('/api/referrals/auth/register', { email, password: right, fullName: 'Asha Mrisho' });
  const signIn = (address: string, password: string) =>
    fromAddress(address, () => visitor.send('POST', '/api/referrals/auth/login', { email, password }));
  const statuses = async (address: string, ...passwords: string[]) => {
    const given: number[] = [];
    for (const password of passwords) given.push((await signIn(address, password)).status);
    return given;
  };

  expect(await statuses('10.0.0.1', 'a', 'b', 'c', 'd', right)).toEqual([401, 401, 401, 401, 200]);
  // The right password above cleared this address's four misses. Had they stayed, the second wrong
  // one here would already get 429.
  expect(await statuses('10.0.0.1', 'a', 'b', 'c', 'd', 'e', right)).toEqual([401, 401, 401, 401, 401, 429]);
  // Leaves 6.5 of the 10 minutes, which the message rounds up to 7.
  vi.setSystemTime(Date.now() + 3.5 * MINUTE_MS);
  expect(await (await signIn('10.0.0.1', right)).json()).toMatchObject({
    message: 'Too many tries. Please try again in 7 minutes.',
  });
  expect(await statuses('10.0.0.2', right)).toEqual([200]);

  for (let host = 10; host < 19; host += 1) await statuses(`10.0.0.${host}`, 'a', 'b', 'c', 'd', 'e');
  expect(await statuses('10.0.0.20', 'a', right)).toEqual([401, 429]);
  expect(await statuses('10.0.0.21', right)).toEqual([200]);
  // The latest misses are now exactly 10 minutes old, which is no longer recent.
  vi.setSystemTime(Date.now() + 10 * MINUTE_MS);
  expect(await statuses('10.0.0.1', right)).toEqual([200]);
});

test('a stolen session cannot find out the password by changing it', async () => {
  const { api } = await testCompany();
  const change = (currentPassword: string) =>
    api.post('/api/auth/change-password', { currentPassword, newPassword: 'another-one' });
  for (let miss = 0; miss < 5; miss += 1) await expect(change('guess')).rejects.toMatchObject({ status: 400 });
  await expect(change('guess')).rejects.toMatchObject({ status: 429 });
});
