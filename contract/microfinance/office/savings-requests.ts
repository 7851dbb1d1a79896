import type { ListedOrBare, OfTenant } from '#contract/requests.ts';
import type { PayoutMethod } from '../loans/loan.ts';
import type { SavingsAccount, SavingsTerms, SavingsTransaction } from './savings.ts';

interface NewTransaction {
  savingsAccountId: string;
  clientId: string;
  transactionType: 'deposit' | 'withdrawal';
  amount: number;
  transactionDate: string;
  method: PayoutMethod;
  reference?: string;
  description?: string;
  performedByUserId: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /mf/savings/accounts': { query: OfTenant; reply: ListedOrBare<'accounts?', SavingsAccount> };
    'POST /mf/savings/accounts': {
      body: OfTenant & SavingsTerms & { clientId: string; linkedLoanId?: string };
      reply: Pick<SavingsAccount, 'accountNumber'>;
    };
    'GET /mf/savings/accounts/:savingsAccountId': {
      reply: { account: SavingsAccount; transactions?: SavingsTransaction[] };
      own: true;
    };
    /**
     * Production: a new rate holds from the day on which it is saved. The days before it are credited by the old one. An
     * account with less than a shilling closes, and its cents go back to the interest.
     */
    'PUT /mf/savings/accounts/:savingsAccountId': {
      body: Required<SavingsTerms> & Pick<SavingsAccount, 'status'> & { editReason: string };
      own: true;
    };

    /**
     * Production: a withdrawal of the balance in whole shillings takes it to the cent, and the interest until the day
     * before is credited at once: `interestCredited`, our own. A transaction that is dated before the last credit, or
     * reversed after it, corrects that interest at once.
     */
    'POST /mf/savings/transactions': { body: OfTenant & NewTransaction; reply: { interestCredited?: number } };
    'PUT /mf/savings/transactions/:transactionId': {
      body: { reference: string; mobileMoneyTransactionId: string; description: string; editReason: string };
    };
    /** `glError` tells of a reversal that was made although its ledger entry failed. */
    'POST /mf/savings/transactions/:transactionId/reverse': {
      body: { reason: string };
      reply: { glError?: string };
      updates: true;
    };
  }
}
