/*
 * Types four clearing requests by merging them into the shared `Requests` map, where the method
 * and path form the key and `query`, `body` and `reply` describe what travels.
 */
import type { Scoped } from '../register-requests.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /tarvolt360/clearing-quotations/:quotationId/convert': {
      /**
       * An object without any properties: the quotation to convert is named in the path alone.
       */
      body: Record<string, never>;
      reply: { clearingJob?: { clearingJobId?: string; jobNumber?: string } };
    };
    'POST /tarvolt360/customs-declarations/lodge': {
      query: Scoped;
      body: { declarationId: string };
      reply: { tansadNumber?: string; assessmentStatus?: string; sandboxNote?: string };
    };
    'POST /tarvolt360/clearing-packages/port-status': {
      query: Scoped;
      body: { packageId: string };
      reply: { gateStatus?: string; status?: string; sandboxNote?: string };
    };
    'POST /tarvolt360/clearing-jobs/portal-link': {
      body: { clearingJobId: string };
      reply: { portalLink: { url: string } };
      own: true;
    };
  }
}
