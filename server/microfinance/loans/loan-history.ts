/*
 * Replays a loan's events and brings the stored record, its repayments and the ledger into line
 * with the result. A new event enters through addEvent, which puts it on its day and hands the
 * whole list to rebuildLoan. The balances, lines and events are saved first, because bookSplits
 * reads the new events from the saved loan and compares the fresh splits with what the payments
 * and the loan's transfers already hold. Write-off and branch postings come last, on the loan as
 * bookSplits returned it.
 */
import { today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { isLive, type Payment } from '#contract/microfinance/loans/loan.ts';
import { transactionLock } from '#server/ledger/transaction-lock.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { changeRecord } from '../change-log.ts';
import { nothing, PARTS, type Parts, partsFrom, totalOf } from './book-lines.ts';
import { type LoanEvent, playBook, type Split, withEvent } from './loan-book.ts';
import { balancesOf } from './loan-position.ts';
import { postRepayment, postTransfers, postWriteOff, sourcesOf, takeOver } from './loan-postings.ts';
import { loans, payments, type StoredLoan } from './loan-records.ts';

interface Why {
  action: string;
  reason?: string | undefined;
}

export function requireLive(loan: StoredLoan): void {
  if (!isLive(loan))
    refuse(409, 'loan_not_live', [
      `Loan ${loan.loanNumber} is no longer running.`,
      `Mkopo ${loan.loanNumber} hauendelei tena.`,
    ]);
}

type Applied = Pick<Payment, 'principalApplied' | 'interestApplied' | 'feesApplied' | 'penaltyApplied'>;

const appliedAs = ({ principal, interest, fees, penalty }: Parts): Applied => ({
  principalApplied: principal,
  interestApplied: interest,
  feesApplied: fees,
  penaltyApplied: penalty,
});

const bookedFor = ({ principalApplied, interestApplied, feesApplied = 0, penaltyApplied }: Applied): Parts => ({
  principal: principalApplied,
  interest: interestApplied,
  fees: feesApplied,
  penalty: penaltyApplied,
});

/**
 * With times at -1 it subtracts, which is how amounts already booked are taken out.
 */
const plus = (one: Parts, other: Parts, times = 1) => partsFrom((part) => one[part] + times * other[part]);
const isSame = (one: Parts, other: Parts) => PARTS.every((part) => one[part] === other[part]);

/**
 * Books each repayment as it is split now, and only what has changed. One of a locked month keeps its split: the next one
 * that is open takes the difference, or else an entry of today. What a reschedule turns into principal is an entry of its
 * own day, also when an earlier repayment comes late, so that no later receipt bears it.
 */
function bookSplits(context: TenantContext, loan: StoredLoan, splits: readonly Split[]): StoredLoan {
  const { loanId, events, transfers = {} } = loan;
  const { date: firstOpenDay } = transactionLock.read(context);
  const received = payments.list(context, { loanId, status: 'confirmed' });
  const paymentsById = new Map(received.map((payment) => [payment.paymentId, payment]));
  const isRescheduled = (day: string) =>
    day >= firstOpenDay && events.some((event) => event.kind === 'reschedule' && event.day === day);
  // Open reschedule days start from zero and are worked out again, so one that no longer converts
  // anything is booked back to zero.
  const after = new Map(Object.entries(transfers).map(([day, parts]) => [day, isRescheduled(day) ? nothing() : parts]));
  const moved = [...after].toSorted(([first], [second]) => first.localeCompare(second));
  // What the splits so far give, less what is already booked for them. It is carried along until
  // an open payment, an open reschedule day or today takes it.
  let open = nothing();
  const takeMoved = (isDue: (day: string) => boolean) => {
    while (moved[0] && isDue(moved[0][0])) open = plus(open, moved.shift()?.[1] ?? nothing(), -1);
  };

  for (const [index, { paymentId, day, parts, isRecovery }] of splits.entries()) {
    takeMoved((earlier) => earlier < day);
    open = plus(open, parts);
    if (!paymentId && isRescheduled(day)) {
      const next = splits[index + 1]?.day;
      // Transfers between this day and the next split are taken out here too, so that the next
      // receipt does not have to make up for them.
      takeMoved((later) => !next || later < next);
      after.set(day, open);
      open = nothing();
    }
    const payment = paymentsById.get(paymentId ?? '');
    if (!payment) continue;
    const before = bookedFor(payment);
    // The first open day itself is not locked. A payment whose booked parts do not yet add up to
    // its total is booked now, even when it is dated earlier.
    const isKept = payment.paymentDate < firstOpenDay && totalOf(before) === payment.totalAmount;
    if (!isKept && !(isSame(before, open) && payment.isRecovery === isRecovery)) {
      postRepayment(context, loan, payments.update(context, payment.paymentId, { ...appliedAs(open), isRecovery }));
    }
    // A locked payment booked as 800 principal and 200 interest that now splits 700 to 300 leaves
    // -100 and +100 open. An open payment after it that splits 500 to 0 is then booked as 400 and
    // 100, still 500 in all.
    open = isKept ? plus(open, before, -1) : nothing();
  }
  takeMoved(() => true);
  // Today may already hold a transfer, and takeMoved has taken that out of the open amount, so the
  // remainder is added to it and does not replace it.
  after.set(today(), plus(after.get(today()) ?? nothing(), open));
  const changed = [...after].filter(([day, parts]) => !isSame(parts, transfers[day] ?? nothing()));
  if (changed.length === 0) return loan;

  const booked = loans.update(context, loanId, { transfers: { ...transfers, ...Object.fromEntries(changed) } });
  postTransfers(
    context,
    booked,
    changed.map(([day]) => day),
  );
  return booked;
}

/** For a loan that has moved to another branch. */
export function takeOverLoan(context: TenantContext, loan: StoredLoan): void {
  const { loanId: id, branchId, bookedBranchId, loanNumber: number } = loan;
  if (!bookedBranchId) return;
  const sources = sourcesOf(loan, payments.list(context, { loanId: id }));
  const sourceIds = sources.map((source) => source.id);
  takeOver(context, { id, branchId, number }, ACCOUNT.clientLoans, sourceIds);
}

/** Works the loan out afresh from these events: its balances, how each repayment is split, and the books. */
export function rebuildLoan(context: TenantContext, loan: StoredLoan, events: LoanEvent[], why: Why): StoredLoan {
  const book = playBook(loan.terms, events);
  const { interestRatePerAnnum } = events.findLast((event) => event.kind === 'reschedule')?.terms ?? loan.terms;
  const changes = { ...balancesOf(book), interestRatePerAnnum, events, lines: book.lines };
  const rebuilt = bookSplits(context, changeRecord(context, loans, loan.loanId, changes, why), book.splits);
  // Compared with the loan as it came in, so a replay that leaves the write-off as it was posts
  // nothing more.
  if (rebuilt.writtenOffAmount !== loan.writtenOffAmount) postWriteOff(context, rebuilt);
  takeOverLoan(context, rebuilt);
  return rebuilt;
}

export function addEvent(
  context: TenantContext,
  loan: StoredLoan,
  event: LoanEvent & { day: string },
  why: Why,
): StoredLoan {
  return rebuildLoan(context, loan, withEvent(loan.terms, loan.events, event), why);
}
