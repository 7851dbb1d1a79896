import type { OfTenant } from '../requests.ts';
import type { LoanDetail, LoanEvent, LoanInput, LoanProgress, LoanRegister, Repayment } from './loan.ts';

/** With a `postingError`, the record was saved but could not be posted to the ledger. */
type Saved = Partial<Pick<LoanDetail, 'loan' | 'postingError'>>;

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/loans': { query: OfTenant; reply: LoanRegister };
    /**
     * Production: posts a foreign loan at its `exchangeRate`, and a repayment at its own: the bank pays what it paid that
     * day, and the difference on the principal is an exchange gain or loss.
     */
    'POST /accounting/loans': { body: OfTenant & LoanInput; reply: Saved };
    'GET /accounting/loans/:loanId': { query: OfTenant; reply: Omit<LoanDetail, 'postingError'> };
    /**
     * Production: on a loan that is said to be settled, the last repayment has paid what is left of the principal, and
     * that much less interest; what went beyond the schedule was interest too. Where its month is locked, that is refused
     * with the reason.
     */
    'PUT /accounting/loans/:loanId': { body: OfTenant & LoanInput; reply: Saved };
    /** Production: repayments are spread over the schedule in the order of their days, whenever they were typed. */
    'POST /accounting/loans/:loanId/repayments': {
      body: OfTenant & Omit<Repayment, 'repaymentId'>;
      reply: Saved;
    };
    /**
     * Production: takes back a repayment that was recorded by mistake, with its ledger entry. Those that stay are spread
     * over the schedule anew, and a settled loan that owes again is active. The page offers it where the loan's record
     * lists its `repayments`.
     */
    'DELETE /accounting/loans/:loanId/repayments/:repaymentId': { reply: Saved };
    'GET /accounting/loans/:loanId/activity': {
      query: OfTenant;
      reply: { activity?: LoanEvent[]; progress?: LoanProgress };
    };
  }
}
