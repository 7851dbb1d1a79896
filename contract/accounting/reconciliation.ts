/** A bank statement's closing balance set against the books. */
export interface Reconciliation {
  accountCode?: string;
  accountName?: string;
  statementDate?: string;
  statementBalance?: number;
  bookBalance?: number;
}
