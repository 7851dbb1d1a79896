/*
 * Checks when a token is renewed and which tab's token survives, by moving fake time up to the
 * planned refresh and answering its request by hand.
 */
import { expect, test, vi } from 'vitest';
import { DAY_MS } from '#contract/durations.ts';
import { token } from './session-store.ts';
import { keepSessionAlive, refreshDelay } from './silent-refresh.ts';
import { openFakePage, signInTo } from './testing/fake-page.ts';

const DAY = DAY_MS;
/**
 * Counts from the fake clock, so `openFakePage` has to run first for the delays to come out exact.
 */
const inDays = (days: number) => new Date(Date.now() + days * DAY).toISOString();

test('a refresh is due a week before the expiry, within what a timer can wait', () => {
  openFakePage();
  // 30 days less 7 gives 23; 3 less 7 is past due and becomes 5000 ms; 60 less 7 is cut to 24
  // days; the last two are no dates.
  const expiries = [inDays(30), inDays(3), inDays(60), 'soon', null];
  expect(expiries.map((expiry) => refreshDelay(expiry))).toEqual([23 * DAY, 5000, 24 * DAY, null, null]);
});

test("a renewed token is stored, but never over another tab's newer session", async () => {
  const sent = openFakePage();
  signInTo('t-1', inDays(3));
  keepSessionAlive();
  await vi.advanceTimersByTimeAsync(5000);
  await sent[0]?.answer({ token: 'second', session: { expiresAt: inDays(8) } });
  expect(localStorage.getItem('vexla-auth-token')).toBe('second');

  localStorage.setItem('vexla-auth-token', 'another-company');
  localStorage.setItem('vexla-auth-actor', JSON.stringify({ tenantId: 't-2', userId: 'user-1' }));
  // The second token has 8 days, so its refresh falls due after one. The stored actor is now in
  // `t-2`, so this page keeps its own token and asks with that.
  await vi.advanceTimersByTimeAsync(DAY);
  await sent[1]?.answer({ token: 'third', session: { expiresAt: inDays(30) } });
  expect([token.value, localStorage.getItem('vexla-auth-token')]).toEqual(['third', 'another-company']);
});

test('a tab takes the token that another has just renewed, and does not ask with the old one', async () => {
  const sent = openFakePage();
  signInTo('t-1', inDays(3));
  keepSessionAlive();
  // No storage event fires here: the token is picked up only when the timer runs, just before it
  // would ask.
  localStorage.setItem('vexla-auth-token', 'renewed-elsewhere');
  await vi.advanceTimersByTimeAsync(5000);
  expect([token.value, sent.length]).toEqual(['renewed-elsewhere', 0]);
});
