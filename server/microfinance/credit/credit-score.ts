import { today } from '#contract/calendar-day.ts';
import { isLive } from '#contract/microfinance/loans/loan.ts';
import type { ScoreFactor } from '#contract/microfinance/reports/credit-report.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { clamp, wholePercentOf } from '#contract/numbers.ts';
import { daysOverdue, isOpen, totalOf, unpaid } from '../loans/book-lines.ts';
import type { StoredLoan } from '../loans/loan-records.ts';

/** The limit is a multiple of the largest loan so far. */
const GRADES = [
  { least: 800, grade: 'A', multiple: 2 },
  { least: 700, grade: 'B', multiple: 1.5 },
  { least: 550, grade: 'C', multiple: 1 },
  { least: 400, grade: 'D', multiple: 0.5 },
];
const LOWEST_GRADE = { grade: 'E', multiple: 0 };

/** For each instalment that is paid or late: whether the repayments up to its day covered it and all before it. */
function punctualityOf({ lines, events }: StoredLoan): boolean[] {
  const receipts = events.filter((event) => 'paymentId' in event);
  let dueSoFar = 0;
  return lines.flatMap((line, index) => {
    dueSoFar = roundMoney(dueSoFar + totalOf(line.due));
    if (isOpen(line) && line.dueDate >= today()) return [];
    const received = sumBy(receipts, ({ day, amount }) => (day <= line.dueDate ? amount : 0));
    // Less than a shilling an instalment is rounding.
    return dueSoFar - received < index + 1;
  });
}

/** In percent. Null until an instalment has fallen due or been paid. */
export function onTimeRate(held: readonly StoredLoan[]): number | null {
  const record = held.flatMap(punctualityOf);
  return record.length > 0 ? wholePercentOf(record.filter(Boolean).length, record.length) : null;
}

function daysLate({ lines }: StoredLoan): number {
  return daysOverdue(lines, today());
}

/** A client's standing, from all the loans that they have had. */
export function creditStanding(held: readonly StoredLoan[]) {
  const onTimePaymentRate = onTimeRate(held);
  const live = held.filter(isLive);
  const completedLoansCount = held.filter(({ status, writtenOffAt }) => status === 'completed' && !writtenOffAt).length;
  const factors: ScoreFactor[] = [
    { factor: 'start', points: 500 },
    { factor: 'punctuality', points: ((onTimePaymentRate ?? 50) - 50) * 6 },
    { factor: 'completed', points: Math.min(200, completedLoansCount * 50) },
    { factor: 'arrears', points: 0 - Math.min(300, Math.max(0, ...live.map(daysLate)) * 5) },
    { factor: 'written_off', points: held.some(({ status }) => status === 'written_off') ? -400 : 0 },
  ];
  const creditScore = clamp(
    sumBy(factors, ({ points }) => points),
    0,
    1000,
  );
  const { grade, multiple } = GRADES.find(({ least }) => creditScore >= least) ?? LOWEST_GRADE;
  return {
    creditScore,
    riskGrade: grade,
    factors,
    onTimePaymentRate,
    activeLoansCount: live.length,
    completedLoansCount,
    totalBorrowed: sumBy(held, ({ principalAmount }) => principalAmount),
    outstandingBalance: unpaid(held.flatMap(({ lines }) => lines)),
    recommendedCreditLimit: Math.max(0, ...held.map(({ principalAmount }) => principalAmount)) * multiple,
  };
}
