import type { OfTenant } from '../requests.ts';

/** As much of an entry as every server gives. Amounts may come as numeric text. */
export interface ListedEntry {
  postedAt?: string;
  createdAt?: string;
  lines?: { accountCode?: string; debitAmount?: number | string; creditAmount?: number | string }[];
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/journal-entries': { query: OfTenant; reply: { entries?: ListedEntry[] } };
  }
}
