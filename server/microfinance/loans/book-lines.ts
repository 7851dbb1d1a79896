import { daysBetween } from '#contract/calendar-day.ts';
import { roundMoney } from '#contract/money.ts';

/** In the order in which a repayment clears an instalment. */
export const PARTS = ['penalty', 'fees', 'interest', 'principal'] as const;
export type Part = (typeof PARTS)[number];
export type Parts = Record<Part, number>;

export interface BookLine {
  /** Its interest is earned from this day to the due date. */
  startDate: string;
  dueDate: string;
  due: Parts;
  paid: Parts;
  /** Interest that was earned before a reschedule, and so is owed in full from the start. */
  carriedInterest?: number;
  timesPenalised?: number;
}

export const partsFrom = (valueOf: (part: Part) => number): Parts => ({
  penalty: roundMoney(valueOf('penalty')),
  fees: roundMoney(valueOf('fees')),
  interest: roundMoney(valueOf('interest')),
  principal: roundMoney(valueOf('principal')),
});

export const nothing = (): Parts => partsFrom(() => 0);

const sumOf = ({ penalty, fees, interest, principal }: Parts) => penalty + fees + interest + principal;

export const totalOf = (parts: Parts) => roundMoney(sumOf(parts));

/** What is left to pay of one part, or of all. Rounded once, since a loan of daily instalments asks it without end. */
export function unpaid(lines: readonly BookLine[], part?: Part): number {
  let left = 0;
  for (const { due, paid } of lines) left += part ? due[part] - paid[part] : sumOf(due) - sumOf(paid);
  return roundMoney(left);
}

export function paidIn(lines: readonly BookLine[]): Parts {
  const sums = nothing();
  for (const { paid } of lines) {
    sums.penalty += paid.penalty;
    sums.fees += paid.fees;
    sums.interest += paid.interest;
    sums.principal += paid.principal;
  }
  return partsFrom((part) => sums[part]);
}

export const isOpen = (line: BookLine) => unpaid([line]) > 0;

/**
 * The instalments that are still to be paid. Whoever has paid the stated instalment each time may be short of the exact
 * one by its rounding, less than a shilling each, and owes nothing for it.
 */
export function owedLines<Line extends BookLine>(lines: readonly Line[]): Line[] {
  let owed = 0;
  return lines.filter((line, index) => {
    owed = roundMoney(owed + unpaid([line]));
    return isOpen(line) && owed >= index + 1;
  });
}

export const overdueLines = (lines: readonly BookLine[], day: string) =>
  owedLines(lines).filter(({ dueDate }) => dueDate < day);

export function daysOverdue(lines: readonly BookLine[], day: string): number {
  const [oldest] = overdueLines(lines, day);
  return oldest ? daysBetween(oldest.dueDate, day) : 0;
}
