import { calendarDay, daysBetween, today } from '../../calendar-day.ts';
import { isLive, type Loan } from './loan.ts';

type LateLoan = Pick<Loan, 'status' | 'daysInArrears' | 'disbursedAt'>;

/** The running loans that an end of day for this date writes off, by the policy's limit. 0 is none. */
export function toWriteOff<Row extends LateLoan>(loans: readonly Row[], day: string, limit: number): Row[] {
  const daysSince = daysBetween(day, today());
  return loans.filter(
    (loan) =>
      limit > 0 && isLive(loan) && calendarDay(loan.disbursedAt) <= day && loan.daysInArrears - daysSince > limit,
  );
}
