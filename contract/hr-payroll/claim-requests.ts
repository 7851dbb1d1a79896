import type { OfTenant } from '../requests.ts';
import type { ExpenseClaim } from './expense-claim.ts';

type NewClaim = Pick<ExpenseClaim, 'employeeId' | 'category' | 'amount' | 'description' | 'receiptUrl'> & {
  expenseDate: string;
  submittedByUserId: string;
};

type Review = OfTenant & { reviewedByUserId: string };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /hr-payroll/expense-claims': {
      query: OfTenant & { status?: ExpenseClaim['status'] };
      reply: { expenseClaims?: ExpenseClaim[] };
    };
    'POST /hr-payroll/expense-claims': { body: OfTenant & NewClaim };
    'POST /hr-payroll/expense-claims/:expenseClaimId/approve': { body: Review };
    /**
     * Production: also rejects an approved or a reimbursed claim. The expense of a reimbursed one leaves the books in the
     * same step, and a locked period refuses the whole.
     */
    'POST /hr-payroll/expense-claims/:expenseClaimId/reject': { body: Review & { rejectionReason: string } };
    /**
     * Production: `payDate` is our own field. A claim that was paid back on another day is booked on that one. It is paid
     * by the branch where its employee works by then.
     */
    'POST /hr-payroll/expense-claims/:expenseClaimId/reimburse': {
      body: Review & { reimbursementRef?: string; payDate?: string };
    };
  }
}
