import type { CallbackEvent, CheckoutSession } from '#contract/payments/collection.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { newGatewayReference } from '#server/outside/payment-gateway.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { newLinkId } from '#server/platform/store/ids.ts';
import { settleOrHold } from './collect-money.ts';

export const checkoutSessions = defineCollection<CheckoutSession, 'sessionId'>({
  name: 'payments-checkout-sessions',
  module: 'payments',
  noun: 'checkout session',
  idField: 'sessionId',
  indexes: ['sessionId'],
  byBranch: true,
});

export const callbackEvents = defineCollection<CallbackEvent, 'eventId'>({
  name: 'payments-callback-events',
  module: 'payments',
  noun: 'callback event',
  idField: 'eventId',
  byBranch: true,
});

export const sandboxAddress = (sessionId: string) => `/api/payments/gateways/sandbox/${sessionId}`;

type NewCheckout = Omit<CheckoutSession, 'sessionId' | 'branchId' | 'gatewayReference'> & { branchId?: string };

export function openCheckout(context: TenantContext, checkout: NewCheckout): CheckoutSession {
  const sessionId = newLinkId('checkout');
  return checkoutSessions.insert(context, {
    ...checkout,
    sessionId,
    redirectUrl: sandboxAddress(sessionId),
    gatewayReference: newGatewayReference(checkout.provider),
    status: 'pending',
  });
}

type Claimant = (context: TenantContext, session: CheckoutSession) => boolean;

const claimants: Claimant[] = [];

/** Lets a module book the payments of the links that it opened. It answers whether the link was its own. */
export function claimCheckouts(claimant: Claimant): void {
  claimants.push(claimant);
}

/** The money goes where the link's module books it, or settles its invoice. What neither can take is held as an advance. */
function bookPayment(context: TenantContext, session: CheckoutSession): void {
  const { sessionId, amount, branchId, gatewayReference: reference } = session;
  if (claimants.some((claim) => claim(context, session))) return;
  settleOrHold(context, documents.find(context, session.invoiceId), {
    amount,
    paymentMethod: 'mobile_money',
    reference,
    branchId,
    sessionId,
    payer: {
      customerId: session.customerId,
      customerName: session.payerName,
      customerPhone: session.payerPhone,
    },
  });
}

/** Takes a gateway's word on a payment. Gateways repeat themselves, so only the first word on a session counts. */
export function receiveCallback(context: TenantContext, session: CheckoutSession, status: 'completed' | 'failed') {
  const startedAt = performance.now();
  const { sessionId, provider, branchId, gatewayReference: reference } = session;
  const isFirst = session.status === 'pending';

  if (isFirst) checkoutSessions.update(context, sessionId, { status });
  if (isFirst && status === 'completed') bookPayment(context, session);
  callbackEvents.insert(context, {
    branchId,
    provider,
    reference,
    sessionId,
    receivedAt: new Date().toISOString(),
    eventType: `payment.${status}`,
    httpStatus: 200,
    durationMs: Math.ceil(performance.now() - startedAt),
    status: isFirst ? 'processed' : 'duplicate',
  });
}
