import { inBoth } from '#contract/both-languages.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { policyNumber } from '#contract/microfinance/lending-policy.ts';
import { isLive } from '#contract/microfinance/loans/loan.ts';
import { sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { resolveCasesOnceCurrent } from '../collections/cases.ts';
import { eodRuns } from '../office/eod-runs.ts';
import { daysOverdue, owedLines, unpaid } from './book-lines.ts';
import { lateFeesDue } from './late-fees.ts';
import { eventsUntil, type LoanEvent, playBook, withEvent } from './loan-book.ts';
import { addEvent, rebuildLoan } from './loan-history.ts';
import type { StoredLoan } from './loan-records.ts';

/** A loan that was late, or still ran, for nothing but the rounding of its instalments is put right. */
function withoutRounding(context: TenantContext, loan: StoredLoan): StoredLoan {
  const { events, lines, terms } = loan;
  const isSuspect = owedLines(lines).length === 0 || events.some(({ kind, day }) => kind === 'penalty' && !day);
  if (!isSuspect || unpaid(playBook(terms, events).lines) === unpaid(lines)) return loan;
  const reason = inBoth([
    'Only the rounding of its instalments was left',
    'Ilibaki tofauti ndogo tu ya kukadiria senti',
  ]);
  const rebuilt = rebuildLoan(context, loan, events, { action: 'rounding_forgiven', reason });
  resolveCasesOnceCurrent(context, rebuilt);
  return rebuilt;
}

/**
 * Adds the late fees that a check on this day charges. An instalment that was late the evening before bears its fee, at
 * whatever hour of this day it is paid; one that becomes late on this day can still be paid without.
 */
function withLateFees(loan: StoredLoan, day: string): LoanEvent[] {
  const { terms, rescheduledAt } = loan;
  let { events } = loan;
  for (const evening of rescheduledAt === day ? [day] : [addDays(day, -1), day]) {
    const known = eventsUntil(terms, events, evening);
    const isAsStored = events === loan.events && known.length === events.length;
    const lines = isAsStored ? loan.lines : playBook(terms, known).lines;
    for (const fee of lateFeesDue(lines, terms, evening)) {
      events = withEvent(terms, events, { kind: 'penalty', day: evening, ...fee });
    }
  }
  return events;
}

/**
 * A loan that is entered late, or once more after a slip, was not there when the days since were closed. It bears the late
 * fees of those days, and its repayments, once they are typed, take back what was never due. A day that is closed late may
 * leave more unpaid on the days `after` it.
 */
export function chargeClosedDays(
  context: TenantContext,
  loan: StoredLoan,
  after = loan.lines[0]?.dueDate ?? '',
): StoredLoan {
  const closed = eodRuns.list(context, { runDate: { above: after } }).flatMap(({ runDate }) => runDate ?? []);
  let { events, lines } = loan;
  for (const day of closed.toSorted((first, second) => first.localeCompare(second))) {
    const charged = withLateFees({ ...loan, events, lines }, day);
    if (charged !== events) ({ lines } = playBook(loan.terms, charged));
    events = charged;
  }
  return events === loan.events ? loan : rebuildLoan(context, loan, events, { action: 'penalty_charged' });
}

/** Charges the late fees that are due, and writes the loan off once the policy says so. A repeat charges nothing. */
export function updateArrears(context: TenantContext, stored: StoredLoan, day = today()) {
  if (!isLive(stored)) return { penaltyCharged: 0, writtenOff: false };
  let loan = withoutRounding(context, stored);
  const events = withLateFees(loan, day);
  const fees = events.filter((event) => !loan.events.includes(event));
  if (fees.length > 0)
    loan = chargeClosedDays(context, rebuildLoan(context, loan, events, { action: 'penalty_charged' }), day);

  const limit = policyNumber(readSettings(context), 'mfAutoWriteoffDays');
  const writtenOff = limit > 0 && daysOverdue(loan.lines, day) > limit;
  if (writtenOff) {
    const reason = inBoth([`More than ${limit} days in arrears`, `Umechelewa zaidi ya siku ${limit}`]);
    writeOff(context, loan, day, reason, limit);
  }
  return { penaltyCharged: sumBy(fees, (fee) => (fee.kind === 'penalty' ? fee.amount : 0)), writtenOff };
}

/** An end of day that is repeated judges the write-offs of its day by the limit that holds now. Answers 1 for a change. */
export function judgeWriteOff(context: TenantContext, loan: StoredLoan, day: string): number {
  const limit = policyNumber(readSettings(context), 'mfAutoWriteoffDays');
  const isOutdated = (event: LoanEvent) =>
    event.kind === 'write_off' && event.day === day && event.afterDays !== undefined && event.afterDays !== limit;
  if (!loan.events.some(isOutdated)) return 0;
  const events = loan.events.flatMap((event) => {
    if (!isOutdated(event)) return [event];
    return limit > 0 ? [{ ...event, afterDays: limit }] : [];
  });
  const reason = inBoth([
    `Loans are now written off after ${limit} days`,
    `Mikopo sasa hufutwa baada ya siku ${limit}`,
  ]);
  rebuildLoan(context, loan, events, { action: 'write_off_judged', reason });
  return 1;
}

/**
 * The principal leaves the books. The client still owes it, with the policy's recovery fee. With `afterDays`, a
 * repayment that is entered late, and shows that the loan was not so late, brings it back.
 */
export function writeOff(
  context: TenantContext,
  loan: StoredLoan,
  day: string,
  reason: string,
  afterDays?: number,
): void {
  const feePercent = policyNumber(readSettings(context), 'mfPolicyRecoveryFee');
  addEvent(context, loan, { kind: 'write_off', day, feePercent, afterDays }, { action: 'written_off', reason });
}
