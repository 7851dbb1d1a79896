import type { OfTenant } from '../requests.ts';

/** A bank statement's closing balance set against the books. */
export interface Reconciliation {
  accountCode?: string;
  accountName?: string;
  statementDate?: string;
  statementBalance?: number;
  bookBalance?: number;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/reconciliations': { query: OfTenant; reply: { reconciliations?: Reconciliation[] } };
  }
}
