import type { OfTenant } from '../requests.ts';
import type { Amendment, PosPaymentMethod, PosReport } from './pos-records.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    /** Calendar days, both included. Without a branch, every branch that the member may see. */
    'GET /pos/report': {
      query: OfTenant & { from: string; to: string; branchId?: string };
      reply: PosReport;
      own: true;
    };
    /** Null turns it off. */
    'PUT /pos/desk-settings': { body: OfTenant & { autoCancelMinutes: number | null } };
    /** The id of a waiting correction replaces it. */
    'POST /pos/debts/payments/:collectionId/amendments': {
      body: { amendmentId: string; amount: number; paymentMethod: PosPaymentMethod; reason?: string };
      reply: { amendment?: Partial<Amendment> };
    };
    'POST /pos/debts/amendments/:amendmentId/approve': { own: true };
    'POST /pos/debts/amendments/:amendmentId/reject': { own: true };
  }
}
