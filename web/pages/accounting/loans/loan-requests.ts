import type {
  Loan,
  LoanDetail,
  LoanEvent,
  LoanInput,
  LoanProgress,
  LoanRegister,
  Repayment,
} from '#contract/accounting/loan.ts';
import { tenantId } from '#core/session/session-store.ts';
import { accountingApi, booksResource } from '../accounting-api.ts';

const LOANS = '/accounting/loans';

const loanPath = (loanId: string, below = '') => `${LOANS}/${encodeURIComponent(loanId)}${below}`;

type Saved = Pick<LoanDetail, 'postingError'>;

export const loanRegister = booksResource(() => accountingApi.get<LoanRegister>(LOANS));

export const fetchLoan = (loanId: string) => accountingApi.get<LoanDetail>(loanPath(loanId));

export function fetchLoanActivity(loanId: string) {
  return accountingApi.get<{ activity?: LoanEvent[]; progress?: LoanProgress }>(loanPath(loanId, '/activity'));
}

export function saveLoan(stored: Loan | undefined, input: LoanInput) {
  const body = { ...input, tenantId: tenantId() };
  return stored ? accountingApi.put<Saved>(loanPath(stored.loanId), body) : accountingApi.post<Saved>(LOANS, body);
}

export function saveRepayment(loanId: string, repayment: Omit<Repayment, 'repaymentId'>) {
  return accountingApi.post<Saved>(loanPath(loanId, '/repayments'), { ...repayment, tenantId: tenantId() });
}
