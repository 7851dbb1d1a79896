import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { isSameParty } from '#contract/accounting/held-money.ts';
import type { CallbackEvent, CheckoutSession } from '#contract/payments/collection.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { newGatewayReference } from '#server/outside/payment-gateway.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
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

/** It keeps whose invoice it is for: the invoice may be gone once the money comes. */
export function openCheckout(context: TenantContext, checkout: NewCheckout): CheckoutSession {
  const sessionId = newLinkId('checkout');
  return checkoutSessions.insert(context, {
    customerId: documents.find(context, checkout.invoiceId)?.customerId || undefined,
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

/** A corrected hotel bill voids its invoices and raises others, while the link for the old one may be with its payer. */
function standingInvoice(context: TenantContext, invoiceId: string | undefined): AccountingDocument | undefined {
  const invoice = documents.find(context, invoiceId);
  if (!invoice?.sourceModule || !invoice.sourceRecordId || invoice.status !== 'voided') return invoice;
  const { documentType, sourceModule, sourceRecordId } = invoice;
  const others = documents.list(context, {
    documentType,
    sourceModule,
    sourceRecordId,
    outstandingAmount: { above: 0 },
  });
  return others.find((other) => isInForce(other) && isSameParty(other, invoice)) ?? invoice;
}

/** Settles the link's invoice. What it cannot take is held as an advance of whoever the link was for. */
export function settleCheckout(context: TenantContext, session: CheckoutSession): void {
  const { invoiceId, customerId, payerName: customerName, payerPhone: customerPhone } = session;
  settleOrHold(context, standingInvoice(context, invoiceId), {
    ...only(session, 'sessionId', 'amount', 'branchId'),
    paymentMethod: 'mobile_money',
    reference: session.gatewayReference,
    payer: { customerId, customerName, customerPhone },
  });
}

/** The money goes where the link's module books it, or settles its invoice. */
function bookPayment(context: TenantContext, session: CheckoutSession): void {
  if (!claimants.some((claim) => claim(context, session))) settleCheckout(context, session);
}

/**
 * Takes a gateway's word on a payment. Gateways repeat themselves, so only the first word on a session counts. Money is
 * booked even so, once: it also comes by a link that was replaced while its payer was paying.
 */
export function receiveCallback(context: TenantContext, session: CheckoutSession, status: 'completed' | 'failed') {
  const startedAt = performance.now();
  const { sessionId, provider, branchId, gatewayReference: reference } = session;
  const isNews = session.status === 'pending' || (status === 'completed' && session.status !== status);

  if (isNews) checkoutSessions.update(context, sessionId, { status });
  if (isNews && status === 'completed') bookPayment(context, session);
  callbackEvents.insert(context, {
    branchId,
    provider,
    reference,
    sessionId,
    receivedAt: new Date().toISOString(),
    eventType: `payment.${status}`,
    httpStatus: 200,
    durationMs: Math.ceil(performance.now() - startedAt),
    status: isNews ? 'processed' : 'duplicate',
  });
}
