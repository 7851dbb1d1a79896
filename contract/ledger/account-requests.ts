/*
 * Adds the listing, creation and removal of ledger accounts to the shared `Requests` interface by
 * declaration merging, so that each route has its own types for query, body and reply.
 */
import type { ListedOrBare, OfTenant } from '../requests.ts';
import type { Account, AccountCategory } from './account.ts';

/** Older records lack a category, and may lack their side. */
export type ListedAccount = Pick<Account, 'accountId' | 'accountCode' | 'name'> & Partial<Account>;

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/accounts': {
      query: OfTenant & { branchId?: string };
      reply: ListedOrBare<'accounts', ListedAccount>;
    };
    'POST /accounting/accounts': {
      body: OfTenant & {
        accountCode: string;
        name: string;
        category: AccountCategory;
        normalBalance: Account['normalBalance'];
        description: string | null;
        createdByUserId: string;
      };
      /**
       * The fields are at the top level, and an account may also come under `account`.
       */
      reply: Account & { account?: Account };
    };
    'DELETE /accounting/accounts/:accountId': {};
  }
}
