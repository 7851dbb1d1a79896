import { daysBetween } from '#contract/calendar-day.ts';
import { roundMoney, sumBy } from '#contract/money.ts';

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

export const totalOf = (parts: Parts) => roundMoney(sumBy(PARTS, (part) => parts[part]));

/** What is left to pay of one part, or of all. */
export function unpaid(lines: readonly BookLine[], part?: Part): number {
  return roundMoney(sumBy(lines, ({ due, paid }) => (part ? due[part] - paid[part] : totalOf(due) - totalOf(paid))));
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
