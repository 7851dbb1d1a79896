/*
 * Gathers the loan requests, so that the screens and dialogs name no loan path of their own for
 * them. The register is a shared resource, while the functions each send one call and hand back
 * its result for the caller to check.
 */
import type { Loan, LoanInput, Repayment } from '#contract/accounting/loan.ts';
import { mapResult } from '#core/requests/request.ts';
import { accountingData } from '../accounting-api.ts';

/**
 * Picks the id alone, so no other field of the loan travels as a path parameter.
 */
const paramsOf = ({ loanId }: Loan) => ({ loanId });

export const loanRegister = accountingData.resource('GET /accounting/loans');

export const fetchLoan = (loan: Loan) =>
  accountingData.call('GET /accounting/loans/:loanId', { params: paramsOf(loan) });

/**
 * For callers that hold only an id. The same answer as fetchLoan's is narrowed to the loan,
 * leaving out what came beside it.
 */
export async function readLoan(loanId: string) {
  return mapResult(
    await accountingData.call('GET /accounting/loans/:loanId', { params: { loanId } }),
    ({ loan }) => loan,
  );
}

export function fetchLoanActivity(loan: Loan) {
  return accountingData.call('GET /accounting/loans/:loanId/activity', { params: paramsOf(loan) });
}

/**
 * The stored loan alone decides between update and creation; the body has the same shape for both.
 */
export function saveLoan(stored: Loan | undefined, body: LoanInput) {
  return stored
    ? accountingData.call('PUT /accounting/loans/:loanId', { params: paramsOf(stored), body })
    : accountingData.call('POST /accounting/loans', { body });
}

export function saveRepayment(loan: Loan, body: Omit<Repayment, 'repaymentId'>) {
  return accountingData.call('POST /accounting/loans/:loanId/repayments', { params: paramsOf(loan), body });
}

export function deleteRepayment(loan: Loan, { repaymentId }: Repayment) {
  const params = { ...paramsOf(loan), repaymentId };
  return accountingData.call('DELETE /accounting/loans/:loanId/repayments/:repaymentId', { params, bare: true });
}
