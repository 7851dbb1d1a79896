import type { CallbackEvent, CheckoutSession } from '#contract/payments/collection.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { settleOrHold } from './collect-money.ts';

export const checkoutSessions = defineCollection<CheckoutSession, 'sessionId'>({
  name: 'payments-checkout-sessions',
  module: 'payments',
  noun: 'checkout session',
  idField: 'sessionId',
  idPrefix: 'checkout',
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

/** Takes a gateway's word on a payment. Gateways repeat themselves, so only the first word on a session counts. */
export function receiveCallback(context: TenantContext, session: CheckoutSession, status: 'completed' | 'failed') {
  const startedAt = performance.now();
  const { sessionId, provider, branchId, gatewayReference: reference } = session;
  const isFirst = session.status === 'pending';

  if (isFirst) checkoutSessions.update(context, sessionId, { status });
  if (isFirst && status === 'completed') {
    settleOrHold(context, documents.find(context, session.invoiceId), {
      amount: session.amount,
      paymentMethod: 'mobile_money',
      reference,
      branchId,
      payer: { customerName: session.payerName, customerPhone: session.payerPhone },
    });
  }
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
