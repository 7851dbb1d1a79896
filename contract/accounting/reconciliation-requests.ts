import type { OfTenant } from '../requests.ts';
import type { Reconciliation } from './reconciliation.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /accounting/reconciliations': { query: OfTenant; reply: { reconciliations?: Reconciliation[] } };
  }
}
