import { daysBetween } from '#contract/calendar-day.ts';
import type { OutsideCosts, PenaltyTerms } from '#contract/microfinance/applications/product.ts';
import { chargeOn, type LoanAsk, type Pricing, repaymentPlan } from '#contract/microfinance/loans/loan-schedule.ts';
import { roundMoney, sumBy } from '#contract/money.ts';

/** In the order in which a repayment clears an instalment. */
const PARTS = ['penalty', 'fees', 'interest', 'principal'] as const;
type Part = (typeof PARTS)[number];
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

/** The product's terms on the day of the payout. Later changes to the product do not reach the loan. */
export type LoanTerms = Pricing & PenaltyTerms & OutsideCosts & LoanAsk;

type NewTerms = Pick<LoanTerms, 'duration' | 'durationUnit' | 'startDate' | 'interestRatePerAnnum'>;

export type LoanEvent =
  | { kind: 'payment' | 'settlement'; paymentId: string; amount: number; day: string }
  | { kind: 'penalty'; dueDate: string; amount: number; times: number }
  | { kind: 'waiver'; amount: number }
  | { kind: 'reschedule'; day: string; terms: NewTerms; feePercent: number }
  | { kind: 'write_off'; day: string; feePercent: number };

export interface Allocation extends Parts {
  /** It came after the write-off, so its principal is no longer in the books. */
  isRecovery: boolean;
}

export interface Book {
  lines: BookLine[];
  allocations: Map<string, Allocation>;
  installmentAmount: number;
  rescheduledAt?: string;
  writeOff?: { day: string; principal: number };
}

const nothing = (): Parts => ({ penalty: 0, fees: 0, interest: 0, principal: 0 });

export const totalOf = (parts: Parts) => roundMoney(sumBy(PARTS, (part) => parts[part]));

/** What is left to pay of one part, or of all. */
export function unpaid(lines: readonly BookLine[], part?: Part): number {
  return roundMoney(sumBy(lines, ({ due, paid }) => (part ? due[part] - paid[part] : totalOf(due) - totalOf(paid))));
}

export const isOpen = (line: BookLine) => unpaid([line]) > 0;

/** Ten days into a 30-day period, a third of its interest. What was paid ahead is not given back. */
function interestEarned({ startDate, dueDate, due, paid, carriedInterest = 0 }: BookLine, day: string): number {
  const share = Math.min(1, Math.max(0, daysBetween(startDate, day) / daysBetween(startDate, dueDate)));
  return Math.max(paid.interest, carriedInterest + Math.round((due.interest - carriedInterest) * share));
}

export function settlementQuote(lines: readonly BookLine[], day: string) {
  const interestSaved = roundMoney(sumBy(lines, (line) => line.due.interest - interestEarned(line, day)));
  return {
    outstandingPrincipal: unpaid(lines, 'principal'),
    accruedInterestToDate: roundMoney(unpaid(lines, 'interest') - interestSaved),
    accruedPenalty: unpaid(lines, 'penalty'),
    outstandingFees: unpaid(lines, 'fees'),
    interestSaved,
    totalSettlementAmount: roundMoney(unpaid(lines) - interestSaved),
  };
}

function plannedLines(terms: LoanTerms): BookLine[] {
  return repaymentPlan(terms, terms).installments.map(({ dueDate, principal, interest, fees }, index, all) => ({
    startDate: all[index - 1]?.dueDate ?? terms.startDate,
    dueDate,
    due: { penalty: 0, fees, interest, principal },
    paid: nothing(),
  }));
}

function pay(book: Book, paymentId: string, amount: number): void {
  const applied = nothing();
  let left = amount;
  for (const line of book.lines) {
    for (const part of PARTS) {
      const share = Math.min(left, unpaid([line], part));
      line.paid[part] = roundMoney(line.paid[part] + share);
      applied[part] = roundMoney(applied[part] + share);
      left = roundMoney(left - share);
    }
    if (left === 0) break;
  }
  book.allocations.set(paymentId, { ...applied, isRecovery: book.writeOff !== undefined });
}

function waivePenalty({ lines }: Book, amount: number): void {
  let left = amount;
  for (const line of lines) {
    const share = Math.min(left, unpaid([line], 'penalty'));
    line.due.penalty = roundMoney(line.due.penalty - share);
    left = roundMoney(left - share);
  }
}

/** The principal that is left is planned afresh. Whatever else is owed that day falls due with the first new instalment. */
function reschedule(book: Book, terms: LoanTerms, day: string, feePercent: number): void {
  const owed = settlementQuote(book.lines, day);
  const kept = book.lines
    .filter(({ paid }) => totalOf(paid) > 0)
    .map((line) => ({ ...line, due: { ...line.paid }, carriedInterest: 0 }));
  const fresh = plannedLines({ ...terms, amount: owed.outstandingPrincipal, processingFeeValue: 0 });
  const [first] = fresh;
  if (!first) return;

  book.installmentAmount = totalOf(first.due);
  first.carriedInterest = owed.accruedInterestToDate;
  first.due = {
    penalty: owed.accruedPenalty,
    fees: owed.outstandingFees + chargeOn(owed.outstandingPrincipal, 'percentage', feePercent),
    interest: first.due.interest + owed.accruedInterestToDate,
    // A plan is made in whole shillings, and a repayment may have left cents.
    principal: roundMoney(first.due.principal + owed.outstandingPrincipal - unpaid(fresh, 'principal')),
  };
  book.lines = [...kept, ...fresh];
  book.rescheduledAt = day;
}

function apply(book: Book, terms: LoanTerms, event: LoanEvent): void {
  switch (event.kind) {
    case 'payment':
      return pay(book, event.paymentId, event.amount);
    case 'settlement':
      // Once an earlier repayment is reversed it no longer settles the loan, and counts as any other.
      if (event.amount >= settlementQuote(book.lines, event.day).totalSettlementAmount) {
        for (const line of book.lines) line.due.interest = interestEarned(line, event.day);
      }
      return pay(book, event.paymentId, event.amount);
    case 'penalty': {
      const line = book.lines.findLast(({ dueDate }) => dueDate === event.dueDate);
      if (!line) return;
      line.due.penalty += event.amount;
      line.timesPenalised = event.times;
      return;
    }
    case 'waiver':
      return waivePenalty(book, event.amount);
    case 'reschedule':
      return reschedule(book, { ...terms, ...event.terms }, event.day, event.feePercent);
    case 'write_off': {
      const principal = unpaid(book.lines, 'principal');
      const oldest = book.lines.find(isOpen);
      if (oldest) oldest.due.fees += chargeOn(principal, 'percentage', event.feePercent);
      book.writeOff = { day: event.day, principal };
    }
  }
}

/** A loan is its terms and what has happened to it, in order. A reversal takes one event out and plays the rest again. */
export function playBook(terms: LoanTerms, events: readonly LoanEvent[]): Book {
  const lines = plannedLines(terms);
  const book: Book = { lines, allocations: new Map(), installmentAmount: unpaid(lines.slice(0, 1)) };
  for (const event of events) apply(book, terms, event);
  return book;
}
