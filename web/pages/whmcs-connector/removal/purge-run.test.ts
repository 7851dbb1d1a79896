/*
 * Runs purge against a stubbed fetch and checks three things together: what it returns, which
 * states it logs and whether it sent more than reads. Each test makes its own purge, so its log
 * starts empty.
 */
import { expect, test, vi } from 'vitest';
import { addDays, today } from '#contract/calendar-day.ts';
import { createPurge } from './purge-run.ts';

test('a client whose services are not told is not taken for one without any', async () => {
  const server = vi.fn<(url: string, init: RequestInit) => Promise<Response>>(async () =>
    Response.json({ details: {}, users: [] }),
  );
  vi.stubGlobal('fetch', server);
  const { log, purge } = createPurge();

  // Although two steps were asked for, the missing lists fail the read before a task exists, hence
  // a single GET.
  expect(await purge({ clientId: '7', label: 'Asha' }, ['terminate', 'client'])).toBe(false);
  expect(log.value.map(({ state }) => state)).toEqual(['fail']);
  expect(server.mock.calls.map(([, { method }]) => method)).toEqual(['GET']);
});

// The limit below is 90 days: 200 days fails on status, 5 on age, and exactly 90 still counts as
// overdue.
test.each([
  ['has paid', [{ status: 'Paid', daysAgo: 200 }], 'left'],
  ['has paid, and has a new invoice', [{ status: 'Unpaid', daysAgo: 5 }], 'left'],
  ['still owes', [{ status: 'Unpaid', daysAgo: 90 }], 'ok'],
])('of the dormant accounts, one that %s', async (_, invoices, state) => {
  const dated = invoices.map(({ status, daysAgo }) => ({ status, dueDate: addDays(today(), -daysAgo) }));
  const server = vi.fn<(url: string, init: RequestInit) => Promise<Response>>(async () =>
    Response.json({ services: [{ id: 3, status: 'Active' }], domains: [], invoices: dated, users: [] }),
  );
  vi.stubGlobal('fetch', server);
  const { log, purge } = createPurge();

  // A client left out also gives true, so the log state is what tells the two outcomes apart.
  expect(await purge({ clientId: '7', label: 'Asha', minDaysOverdue: 90 }, ['terminate'])).toBe(true);
  expect(log.value.map((line) => line.state)).toEqual([state]);
  expect(server.mock.calls.some(([, { method }]) => method !== 'GET')).toBe(state === 'ok');
});
