import { addDays, today } from '#contract/calendar-day.ts';
import { ALL_TIME, type Period } from '#contract/ledger/report-period.ts';
import type { TrialBalance } from '#contract/ledger/statements.ts';
import { balanceInYear } from '#contract/ledger/year-balance.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { fiscalYearOf } from '#core/time/fiscal-year.ts';
import { fetchTrialBalance } from './statement-requests.ts';

/** For a position, from the first posting on: a server may leave out what came before the period's first day. */
export const upTo = (end: string): Period => ({ start: end < ALL_TIME.start ? end : ALL_TIME.start, end });

/** The financial year in whose books a day stands. What is dated ahead counts in the present one. */
export const bookYearOf = (day: string) => fiscalYearOf(day < today() ? day : today());

/**
 * The trial balance at the end of a day. Revenue and costs are those of the financial year, which is the day's own unless
 * another day is given: on the eve of a new year, for what that year opens with.
 */
export async function fetchYearTrialBalance(end: string, dayOfYear = end): Promise<Result<TrialBalance>> {
  const { start } = bookYearOf(dayOfYear);
  const [ever, before] = await Promise.all([fetchTrialBalance(upTo(end)), fetchTrialBalance(upTo(addDays(start, -1)))]);
  return before.ok ? mapResult(ever, (balance) => balanceInYear(balance, before.data)) : before;
}
