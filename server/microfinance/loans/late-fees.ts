import { addDays, daysBetween } from '#contract/calendar-day.ts';
import type { PenaltyTerms } from '#contract/microfinance/applications/product.ts';
import { chargeOn } from '#contract/microfinance/loans/loan-schedule.ts';
import { type BookLine, owedLines, unpaid } from './book-lines.ts';

export interface LateFee {
  dueDate: string;
  /** How often its instalment has been charged by then. */
  times: number;
  amount: number;
}

const DAYS_A_MONTH = 30;

function feeOn(line: BookLine, daysLate: number, { penaltyType, penaltyValue }: PenaltyTerms): LateFee {
  const isFixed = penaltyType === 'flat' || penaltyType === 'flat_per_installment';
  const times = isFixed ? 1 : Math.ceil(daysLate / DAYS_A_MONTH);
  // No penalty is charged on a penalty.
  const base =
    penaltyType === 'percentage_principal' ? unpaid([line], 'principal') : unpaid([line]) - unpaid([line], 'penalty');
  const each = chargeOn(base, isFixed ? 'flat' : 'percentage', penaltyValue);
  return { dueDate: line.dueDate, times, amount: each * (times - (line.timesPenalised ?? 0)) };
}

/** The fees that have become due by this day and have not been charged. */
export function lateFeesDue(lines: readonly BookLine[], terms: PenaltyTerms, day: string): LateFee[] {
  if (!terms.penaltyType) return [];
  const daysLate = (line: BookLine) => daysBetween(line.dueDate, day) - (terms.penaltyGraceDays ?? 0);
  const late = owedLines(lines).filter((line) => daysLate(line) > 0);
  const liable = terms.penaltyType === 'flat' ? late.slice(0, 1) : late;
  return liable.map((line) => feeOn(line, daysLate(line), terms)).filter(({ amount }) => amount > 0);
}

/** The first day on which a fee could be charged. */
export function firstDayOf({ dueDate, times }: LateFee, { penaltyGraceDays }: PenaltyTerms): string {
  return addDays(dueDate, (penaltyGraceDays ?? 0) + 1 + DAYS_A_MONTH * (times - 1));
}
