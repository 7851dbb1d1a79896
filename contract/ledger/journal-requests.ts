import type { OfTenant } from '../requests.ts';

/** As much of an entry as every server gives. Amounts may come as numeric text. */
export interface ListedEntry {
  postedAt?: string;
  createdAt?: string;
  lines?: {
    accountCode?: string;
    debitAmount?: number | string;
    debit?: number | string;
    creditAmount?: number | string;
  }[];
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/journal-entries': {
      /** Narrowed to what one record posted: an expense's or a bill's, by its id. */
      query: OfTenant & { referenceType?: string; referenceId?: string };
      reply: { entries?: ListedEntry[] };
    };
  }
}
