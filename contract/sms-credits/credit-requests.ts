import type { OfTenant } from '../requests.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /sms-credits/top-up-request': {
      body: OfTenant & { quantity: number; paymentRef?: string | undefined; requestedByUserId?: string | undefined };
    };
  }
}
