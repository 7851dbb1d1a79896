import { isLive } from '#contract/microfinance/loans/loan.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { changeRecord } from '../change-log.ts';
import { type Allocation, type LoanEvent, playBook } from './loan-book.ts';
import { balancesOf } from './loan-position.ts';
import { postRepayment, postWriteOff } from './loan-postings.ts';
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

const appliedAs = ({ principal, interest, fees, penalty, isRecovery }: Allocation) => ({
  principalApplied: principal,
  interestApplied: interest,
  feesApplied: fees,
  penaltyApplied: penalty,
  isRecovery,
});

/** Only what has changed is posted again, so that a new repayment leaves a closed month alone. */
function reallocate(context: TenantContext, loan: StoredLoan, allocations: Map<string, Allocation>): void {
  for (const payment of payments.list(context, { loanId: loan.loanId, status: 'confirmed' })) {
    const allocation = allocations.get(payment.paymentId);
    if (!allocation) continue;
    const applied = appliedAs(allocation);
    if (Object.entries(applied).every(([field, value]) => Reflect.get(payment, field) === value)) continue;
    postRepayment(context, loan, payments.update(context, payment.paymentId, applied));
  }
}

/** Works the loan out afresh from these events: its balances, how each repayment is split, and the books. */
export function rebuildLoan(context: TenantContext, loan: StoredLoan, events: LoanEvent[], why: Why): StoredLoan {
  const book = playBook(loan.terms, events);
  const { interestRatePerAnnum } = events.findLast((event) => event.kind === 'reschedule')?.terms ?? loan.terms;
  const changes = { ...balancesOf(book), interestRatePerAnnum, events, lines: book.lines };
  const rebuilt = changeRecord(context, loans, loan.loanId, changes, why);
  reallocate(context, rebuilt, book.allocations);
  if (rebuilt.writtenOffAmount !== loan.writtenOffAmount) postWriteOff(context, rebuilt);
  return rebuilt;
}

export function addEvent(context: TenantContext, loan: StoredLoan, event: LoanEvent, why: Why): StoredLoan {
  return rebuildLoan(context, loan, [...loan.events, event], why);
}
