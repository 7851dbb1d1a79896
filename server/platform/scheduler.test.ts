/*
 * Tests that due work happens once per company and occasion, first by calling `onceFor` directly,
 * then through the running scheduler under a fake clock.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { today } from '#contract/calendar-day.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { refuse } from './refuse.ts';
import { onceFor, startScheduler } from './scheduler.ts';
import { testCompany } from './testing/test-company.ts';

it('does the work of an occasion once, and again only after a refusal', async () => {
  const [{ context }, other] = [await testCompany(), await testCompany()];
  const greet = vi.fn<() => void>();
  // The refusal undoes the occasion's record too, so the same name is still free below.
  expect(onceFor(context, 'birthday', () => refuse(402, 'no_credits', ['No credits.', 'Hakuna salio.']))?.error).toBe(
    'no_credits',
  );
  for (const company of [context, context, other.context]) onceFor(company, 'birthday', greet);
  // Three calls, two greetings: the second call for the first company finds the occasion taken.
  expect(greet).toHaveBeenCalledTimes(2);
});

it('catches up when it starts, and goes on by the clock with no page open', async () => {
  const { api, context } = await testCompany();
  const lines = [{ description: 'Rent', unitPrice: 500_000 }];
  const { invoiceId } = await api.post<{ invoiceId: string }>('/api/accounting/invoices', {
    customerName: 'Juma',
    lines,
  });
  await api.post(`/api/accounting/invoices/${invoiceId}/recurring`, { startDate: '2099-01-01' });
  const billedDays = () => documents.list(context, { status: { not: 'draft' } }).map(({ issueDate }) => issueDate);

  // One minute before the month ends in East Africa.
  vi.useFakeTimers({ now: new Date('2099-01-31T23:59:00+03:00') });
  onTestFinished(() => void vi.useRealTimers());
  const stop = startScheduler(context);
  // The invoice bears the day it fell due, not the day of the catching up.
  expect(billedDays()).toEqual(['2099-01-01']);
  // Four rounds of 30 seconds, several of them past midnight, add one invoice.
  vi.advanceTimersByTime(120_000);
  stop();
  expect(billedDays()).toEqual(['2099-01-01', today()]);
});
