/*
 * Adds to the shared table what a company needs to buy SMS credits: the balance, the price
 * schemes, a checkout on a hosted page and a request for a top-up without one. The sandbox entries
 * stand in for the payment page locally, where a form says whether the buyer pays or cancels.
 */
import type { OfTenant } from '../requests.ts';
import type { SmsBalance } from './sms-credits.ts';
import type { SmsScheme } from './sms-pricing.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    /** A 403 tells that the member has no access to messaging. */
    'GET /sms-credits/balance': { query: OfTenant; reply: SmsBalance };
    'GET /sms-pricing/schemes': { reply: { schemes?: SmsScheme[] } };

    'POST /sms-credits/checkout': {
      body: OfTenant & {
        quantity: number;
        /** Where the payment page returns the buyer. */
        redirectUrl: string;
        customerName: string;
        customerEmail?: string | undefined;
        customerPhone?: string | undefined;
        requestedByUserId?: string | undefined;
      };
      /**
       * Both fields are optional, so a caller must look for the address before it sends the buyer
       * there.
       */
      reply: { checkoutUrl?: string; error?: string };
    };
    /** The hosted payment page. */
    'GET /sms-credits/sandbox/:checkoutId': { reply: Blob; sandbox: true };
    'POST /sms-credits/sandbox/:checkoutId': { form: { decision: 'pay' | 'cancel' }; reply: Blob; sandbox: true };
    'POST /sms-credits/top-up-request': {
      body: OfTenant & { quantity: number; paymentRef?: string | undefined; requestedByUserId?: string | undefined };
    };
  }
}
