import type { OfTenant } from '../requests.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    /** Raises an invoice for this much of a customer's advance, and settles it from there. */
    'POST /accounting/customer-advances/:advanceId/convert': {
      query: OfTenant;
      body: OfTenant & { amount: number };
      reply: { invoice?: { referenceNumber?: string } };
    };
  }
}
