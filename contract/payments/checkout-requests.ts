import type { OfTenant } from '../requests.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /payments/gateways/providers': {
      query: OfTenant;
      reply: { providers?: { provider: string; configured?: boolean; displayName?: string }[] };
    };
    'POST /payments/gateways/checkout-sessions/:sessionId/sync-status': { reply: { status?: string } };
  }
}
