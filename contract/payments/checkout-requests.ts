import type { InferInput } from 'valibot';
import type { ListedOrBare, OfTenant, PageFacts, PageQuery } from '../requests.ts';
import type {
  CallbackEvent,
  CheckoutSession,
  checkoutInput,
  CollectedSum,
  paymentRecordInput,
  Transaction,
} from './collection.ts';
import type { GatewayKey, GatewayMode, GatewaySettings } from './gateways.ts';

/** As much of a payment link as every server gives. */
export type ListedCheckout = Pick<CheckoutSession, 'sessionId' | 'amount'> & Partial<CheckoutSession>;

type ManualPayment = InferInput<typeof paymentRecordInput> & {
  direction: 'inbound';
  counterpartyId: string;
  counterpartyType: string;
  currencyCode: string;
  createdByUserId: string | undefined;
};

declare module '#contract/requests.ts' {
  interface Requests {
    /** Latest first. */
    'GET /payments/transactions': {
      query: OfTenant & PageQuery & { source?: 'gateway' | 'manual' };
      reply: PageFacts & { transactions: Transaction[] };
      own: true;
    };
    /** Of this month. */
    'GET /payments/collected-days': { query: OfTenant; reply: { days: CollectedSum[] }; own: true };
    'POST /payments/records': { body: OfTenant & ManualPayment };

    'GET /payments/gateways/settings': { query: OfTenant; reply: GatewaySettings };
    'POST /payments/gateways/credentials': {
      body: OfTenant & {
        provider: GatewayKey;
        mode: GatewayMode;
        credentials: Record<string, string>;
        createdByUserId: string;
      };
    };
    'POST /payments/gateways/credentials/verify': { body: OfTenant & { provider: GatewayKey } };
    'GET /payments/gateways/providers': {
      query: OfTenant;
      reply: { providers?: { provider: string; configured?: boolean; displayName?: string }[] };
    };

    'GET /payments/gateways/checkout-sessions': {
      query: OfTenant;
      reply: ListedOrBare<'sessions?', ListedCheckout>;
    };
    /**
     * Production: money that comes by a replaced or declined link is booked too. What the payer of a link without an
     * invoice pays lies with the hotel stay whose code is in the description, or else with their own, where their phone, or
     * else their name, has one that is booked or in house. It also does once a booking is made, restored or checked in
     * later, its folio is opened again, or its guest's name or phone is corrected. Where the bill is split to the payer's
     * name, it pays that share, also after check-out. A link for an invoice that was voided since pays the one that its own
     * record, such as a corrected hotel bill, has now.
     */
    'POST /payments/gateways/checkout-sessions': { body: OfTenant & InferInput<typeof checkoutInput>; own: true };
    'POST /payments/gateways/checkout-sessions/:sessionId/sync-status': { reply: { status?: string } };
    /** The page of the gateway's own, on which a customer pays. */
    'GET /payments/gateways/sandbox/:sessionId': { query: { lang?: string }; reply: Blob; sandbox: true };
    'POST /payments/gateways/sandbox/:sessionId': {
      query: { lang?: string };
      form: { decision: 'pay' | 'decline' };
      reply: Blob;
      sandbox: true;
    };
    'GET /payments/gateways/callback-events': {
      query: OfTenant;
      reply: ListedOrBare<'events?', Partial<CallbackEvent>>;
    };
  }
}
