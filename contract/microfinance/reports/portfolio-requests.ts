/*
 * Types the calls for the dashboard, the portfolio's risk on a given day, and the recording of
 * working capital.
 */
import type { OfTenant } from '#contract/requests.ts';
import type { CapitalAccount, CapitalStatus, Dashboard, PortfolioRisk } from './portfolio.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /mf/dashboard': {
      query: OfTenant & { branchId?: string };
      /**
       * Only `figures` and `portfolio` are certain. The trend, the branches and both lists of
       * applications may be absent.
       */
      reply: Partial<Dashboard> & Pick<Dashboard, 'figures' | 'portfolio'>;
      own: true;
    };
    'GET /mf/portfolio': { query: OfTenant & { asOfDate: string }; reply: PortfolioRisk };
    /** Production: `accounts` only for a member who may record capital. */
    'GET /mf/accounting/capital-status': { query: OfTenant; reply: CapitalStatus };
    'POST /mf/accounting/working-capital': {
      /**
       * `CapitalAccount` admits just the bank, mobile money and cash codes, so a line for another
       * ledger account does not compile.
       */
      body: OfTenant & { lines: { accountCode: CapitalAccount; amount: number }[]; date: string; reference: string };
      reply: { total: number };
    };
  }
}
