import { daysBetween } from '#contract/calendar-day.ts';
import type { OutsideCosts, PenaltyTerms } from '#contract/microfinance/applications/product.ts';
import { chargeOn, type LoanAsk, type Pricing, repaymentPlan } from '#contract/microfinance/loans/loan-schedule.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import {
  type BookLine,
  daysOverdue,
  isOpen,
  nothing,
  owedLines,
  paidIn,
  PARTS,
  type Parts,
  partsFrom,
  totalOf,
  unpaid,
} from './book-lines.ts';
import { firstDayOf, type LateFee, lateFeesDue } from './late-fees.ts';

/** What was agreed when the loan was approved. Later changes to the product do not reach it. */
export type LoanTerms = Pricing & PenaltyTerms & OutsideCosts & LoanAsk;

type NewTerms = Pick<LoanTerms, 'duration' | 'durationUnit' | 'startDate' | 'interestRatePerAnnum'>;

/** A penalty or a waiver of a loan's early history has no `day`, and stands as it was entered. */
export type LoanEvent =
  | { kind: 'payment' | 'settlement'; paymentId: string; amount: number; day: string }
  | ({ kind: 'penalty'; day?: string } & LateFee)
  | { kind: 'waiver'; amount: number; day?: string; byDueDate?: Record<string, number> }
  /** Without `creditsInterest` it was agreed while interest that was paid ahead did not count, and its plan stands. */
  | { kind: 'reschedule'; day: string; terms: NewTerms; feePercent: number; creditsInterest?: boolean }
  /** With `afterDays` it holds only while the loan was later than that. */
  | { kind: 'write_off'; day: string; feePercent: number; afterDays?: number };

type Waiver = Extract<LoanEvent, { kind: 'waiver' }>;
type Reschedule = Extract<LoanEvent, { kind: 'reschedule' }>;

/** How an event's money is split. Without a payment, it turns interest that was paid ahead into principal. */
export interface Split {
  paymentId?: string;
  day: string;
  parts: Parts;
  /** It came after the write-off, so its principal is no longer in the books. */
  isRecovery: boolean;
  /** How late the loan was as the day began, whichever of its repayments was entered first. */
  daysLate?: number;
}

export interface Book {
  lines: BookLine[];
  splits: Split[];
  installmentAmount: number;
  /** By how much the plan differs from its stated instalment, paid each time. */
  rounding: number;
  /** What came in beyond all that was owed. */
  surplus: number;
  /** What each waiver has yet to take off. */
  waivers: Map<Waiver, Record<string, number>>;
  rescheduledAt?: string;
  writeOff?: { day: string; principal: number };
}

/** Ten days into a 30-day period, a third of its interest. */
function interestEarned({ startDate, dueDate, due, carriedInterest = 0 }: BookLine, day: string): number {
  if (dueDate <= day) return due.interest;
  const share = Math.max(0, daysBetween(startDate, day) / daysBetween(startDate, dueDate));
  return carriedInterest + Math.round((due.interest - carriedInterest) * share);
}

/** Clears the instalments in their order, and answers what is left over. */
function spread(lines: readonly BookLine[], amount: number): number {
  let left = amount;
  for (const line of lines) {
    if (!isOpen(line)) continue;
    for (const part of PARTS) {
      const share = Math.min(left, unpaid([line], part));
      line.paid[part] = roundMoney(line.paid[part] + share);
      left = roundMoney(left - share);
    }
    if (left === 0) break;
  }
  return left;
}

/** What nothing is owed for is the lender's, as interest. */
function keepAsInterest(line: BookLine | undefined, amount: number): void {
  if (!line) return;
  line.due.interest = roundMoney(line.due.interest + amount);
  line.paid.interest = roundMoney(line.paid.interest + amount);
}

/** The interest of the days to come is waived. What was paid of it counts towards the rest. */
function stopInterest(lines: readonly BookLine[], day: string, isCredited = true): void {
  let paidAhead = 0;
  for (const line of lines) {
    line.due.interest = Math.max(interestEarned(line, day), isCredited ? 0 : line.paid.interest);
    const ahead = Math.max(0, line.paid.interest - line.due.interest);
    line.paid.interest = roundMoney(line.paid.interest - ahead);
    paidAhead = roundMoney(paidAhead + ahead);
  }
  keepAsInterest(lines.at(-1), spread(lines, paidAhead));
}

export function settlementQuote(lines: readonly BookLine[], day: string) {
  const ended = structuredClone(lines);
  stopInterest(ended, day);
  return {
    outstandingPrincipal: unpaid(ended, 'principal'),
    accruedInterestToDate: unpaid(ended, 'interest'),
    accruedPenalty: unpaid(ended, 'penalty'),
    outstandingFees: unpaid(ended, 'fees'),
    interestSaved: roundMoney(unpaid(lines) - unpaid(ended)),
    totalSettlementAmount: unpaid(ended),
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

function planFigures(lines: readonly BookLine[]) {
  const installmentAmount = unpaid(lines.slice(0, 1));
  return { installmentAmount, rounding: roundMoney(unpaid(lines) - installmentAmount * lines.length) };
}

/**
 * Three instalments of 35,333 repay 106,000 but for a shilling. The last one forgives it, and the interest bears it.
 */
function receive(book: Book, amount: number): void {
  const { lines, rounding } = book;
  const left = spread(lines, amount);
  keepAsInterest(lines.at(-1), left);
  book.surplus = roundMoney(book.surplus + left);
  if (unpaid(lines) >= lines.length && unpaid(lines) > rounding) return;
  for (const line of lines.filter(isOpen)) {
    line.due.interest = roundMoney(line.due.interest - unpaid([line]));
    line.paid = { ...line.due };
  }
}

/** What has been paid stays on its instalments, and nothing more is owed on them. */
function closed(lines: readonly BookLine[]): BookLine[] {
  return lines
    .filter(({ paid }) => totalOf(paid) !== 0)
    .map((line) => ({ ...line, due: { ...line.paid }, carriedInterest: line.paid.interest }));
}

/** Whatever is still owed, because an earlier repayment was reversed, is due at once. */
function settle(book: Book, amount: number, day: string): void {
  stopInterest(book.lines, day);
  receive(book, amount);
  const due = partsFrom((part) => unpaid(book.lines, part));
  if (totalOf(due) === 0) return;
  const rest = { startDate: day, dueDate: day, due, paid: nothing(), carriedInterest: due.interest };
  book.lines = [...closed(book.lines), rest];
}

/** The principal that is left is planned afresh. Whatever else is owed that day falls due with the first new instalment. */
function reschedule(book: Book, terms: LoanTerms, { day, feePercent, creditsInterest = false }: Reschedule): void {
  stopInterest(book.lines, day, creditsInterest);
  const owed = partsFrom((part) => unpaid(book.lines, part));
  const fresh = plannedLines({ ...terms, amount: owed.principal, processingFeeValue: 0 });
  const [first] = fresh;
  if (!first) return;

  Object.assign(book, planFigures(fresh));
  first.carriedInterest = owed.interest;
  first.due = {
    penalty: owed.penalty,
    fees: owed.fees + chargeOn(owed.principal, 'percentage', feePercent),
    interest: first.due.interest + owed.interest,
    // A plan is made in whole shillings, and a repayment may have left cents.
    principal: roundMoney(first.due.principal + owed.principal - unpaid(fresh, 'principal')),
  };
  book.lines = [...closed(book.lines), ...fresh];
  book.rescheduledAt = day;
}

/** A fee goes when its instalment turns out to have been paid by then. */
function feeFor({ lines }: Book, terms: LoanTerms, event: Extract<LoanEvent, { kind: 'penalty' }>) {
  const { day, dueDate } = event;
  if (!day) return owedLines(lines).some((line) => line.dueDate === dueDate) ? event : undefined;
  return lateFeesDue(lines, terms, day).find((fee) => terms.penaltyType === 'flat' || fee.dueDate === dueDate);
}

function charge({ lines, waivers }: Book, { dueDate, amount, times }: LateFee, day = ''): void {
  const line = lines.findLast((one) => one.dueDate === dueDate);
  if (!line) return;
  let left = amount;
  // Waived from the start, so that no repayment of the days between goes to it.
  for (const [waiver, shares] of waivers) {
    if (!waiver.day || waiver.day < day) continue;
    const share = Math.min(left, shares[dueDate] ?? 0);
    shares[dueDate] = (shares[dueDate] ?? 0) - share;
    left = roundMoney(left - share);
  }
  line.due.penalty = roundMoney(line.due.penalty + left);
  line.timesPenalised = times;
}

function waivePenalty({ lines, waivers }: Book, waiver: Waiver): void {
  const shares = waivers.get(waiver);
  let left = waiver.amount;
  for (const line of lines) {
    const share = Math.min(shares ? (shares[line.dueDate] ?? 0) : left, unpaid([line], 'penalty'));
    line.due.penalty = roundMoney(line.due.penalty - share);
    left = roundMoney(left - share);
  }
}

function apply(book: Book, terms: LoanTerms, event: LoanEvent): void {
  switch (event.kind) {
    case 'payment':
      return receive(book, event.amount);
    case 'settlement':
      return settle(book, event.amount, event.day);
    case 'penalty': {
      const fee = feeFor(book, terms, event);
      return fee && charge(book, fee, event.day);
    }
    case 'waiver':
      return waivePenalty(book, event);
    case 'reschedule':
      return reschedule(book, { ...terms, ...event.terms }, event);
    case 'write_off': {
      const { day, feePercent, afterDays } = event;
      if (book.writeOff || (afterDays && daysOverdue(book.lines, day) <= afterDays)) return;
      const principal = unpaid(book.lines, 'principal');
      const oldest = book.lines.find(isOpen);
      if (oldest) oldest.due.fees += chargeOn(principal, 'percentage', feePercent);
      book.writeOff = { day, principal };
    }
  }
}

/** A loan is its terms and what has happened to it, in order. A reversal takes one event out and plays the rest again. */
export function playBook(terms: LoanTerms, events: readonly LoanEvent[]): Book {
  const lines = plannedLines(terms);
  const waivers: Book['waivers'] = new Map();
  for (const event of events) {
    if (event.kind === 'waiver' && event.byDueDate) waivers.set(event, { ...event.byDueDate });
  }
  const book: Book = { lines, splits: [], surplus: 0, waivers, ...planFigures(lines) };
  let [day, daysLate, before] = ['', 0, nothing()];
  for (const event of events) {
    if (event.day && event.day !== day) {
      ({ day } = event);
      daysLate = daysOverdue(book.lines, day);
    }
    const isRecovery = book.writeOff !== undefined;
    apply(book, terms, event);
    const after = paidIn(book.lines);
    const parts = partsFrom((part) => after[part] - before[part]);
    before = after;
    if ('paymentId' in event)
      book.splits.push({ paymentId: event.paymentId, day: event.day, parts, isRecovery, daysLate });
    else if (PARTS.some((part) => parts[part] !== 0))
      book.splits.push({ day: event.day ?? '', parts, isRecovery: false });
  }
  return book;
}

/** A loan that is later than this is pursued, and what it then repays was recovered. */
const PURSUED_AFTER_DAYS = 30;

export function recoveredIn({ splits }: Book): number | undefined {
  const recovered = splits.filter(({ isRecovery, daysLate = 0 }) => isRecovery || daysLate > PURSUED_AFTER_DAYS);
  return roundMoney(sumBy(recovered, ({ parts }) => totalOf(parts))) || undefined;
}

/** For a stored loan that was last booked while only what followed a write-off counted as recovered. */
export function withRecoveries(data: string): string {
  if (!data.includes('"paymentId"')) return data;
  const loan: { terms?: LoanTerms; events?: LoanEvent[] } = JSON.parse(data);
  if (!loan.terms || !loan.events) return data;
  return JSON.stringify({ ...loan, recoveredAmount: recoveredIn(playBook(loan.terms, loan.events)) });
}

/** The day of each event. A waiver without one follows the penalties before it. */
function daysOf(events: readonly LoanEvent[], terms: LoanTerms): string[] {
  let latest = '';
  return events.map((event) => {
    latest = event.day ?? (event.kind === 'penalty' ? firstDayOf(event, terms) : latest);
    return latest;
  });
}

/** Within a day. What a write-off is followed by is recovered, and all else counts the repayments of its day. */
const PLACES: Partial<Record<LoanEvent['kind'], number>> = { write_off: 0, payment: 1 };
const placeOf = ({ kind }: LoanEvent) => PLACES[kind] ?? 2;

/**
 * Puts an event on its day, however late it is entered. So what a client owes depends on what was paid when, and not on
 * when it was written down.
 */
export function withEvent(
  terms: LoanTerms,
  events: readonly LoanEvent[],
  event: LoanEvent & { day: string },
): LoanEvent[] {
  const days = daysOf(events, terms);
  const isBefore = (one: LoanEvent, day = '') =>
    day < event.day || (day === event.day && placeOf(one) <= placeOf(event));
  return events.toSpliced(events.findLastIndex((one, index) => isBefore(one, days[index])) + 1, 0, event);
}

/** How the loan stood that evening. */
export function eventsUntil(terms: LoanTerms, events: readonly LoanEvent[], day: string): LoanEvent[] {
  const days = daysOf(events, terms);
  return events.filter((_event, index) => (days[index] ?? '') <= day);
}
