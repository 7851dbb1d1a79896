/*
 * Opens payment links for members, shows their sandbox page and takes the payer's decision. A
 * member's request goes through createSession, which checks the gateway and any invoice before
 * openCheckout stores a pending session. The payer has no login, so the public session routes find
 * the session by its id in openLink and work on under the tenant stored in it. A decision goes to
 * receiveCallback, which updates the session, books a payment and logs an event. The listing
 * routes read those same two collections back in reverse order.
 */
import * as v from 'valibot';
import { isInForce } from '#contract/accounting/document-status.ts';
import { exactPayment } from '#contract/accounting/shown-sums.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { checkoutInput } from '#contract/payments/collection.ts';
import { GATEWAY_KEYS, GATEWAYS } from '#contract/payments/gateways.ts';
import { gatewayPage } from '#server/outside/payment-gateway.ts';
import { pageLanguage, returnFromSandbox } from '#server/outside/sandbox-page.ts';
import { defineArea } from '#server/platform/area.ts';
import { requireGrant } from '#server/platform/company/authenticate.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import { companyOf } from '#server/platform/company/members.ts';
import { SESSION } from '#server/platform/company/tokens.ts';
import { forTenant, type MemberContext, type Services } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply, type RequestParts } from '#server/platform/route.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import {
  callbackEvents,
  checkoutSessions,
  openCheckout,
  receiveCallback,
  sandboxAddress,
} from './checkout-sessions.ts';
import { isGatewayReady } from './gateway-credentials-area.ts';
import { invoiceInScope } from './transactions.ts';

function collectableInvoice(context: MemberContext, invoiceId: string, amount: number) {
  const invoice = invoiceInScope(context, invoiceId);
  if (invoice.currencyCode !== BASE_CURRENCY) {
    refuse(409, 'currency_not_supported', [
      'A payment link can only collect shillings.',
      'Kiungo cha malipo hupokea shilingi pekee.',
    ]);
  }
  // An invoice that is not in force gets the same refusal as too large a sum. The amount passes
  // through exactPayment first because gateways bring whole shillings: with 78,666.67 owed, 78,667
  // counts as the exact sum and passes, while 100,001 against 100,000 is refused.
  if (
    !isInForce(invoice) ||
    exactPayment(amount, invoice.outstandingAmount, BASE_CURRENCY) > invoice.outstandingAmount
  ) {
    refuse(409, 'overpayment', [
      `The amount is more than what is left to pay on ${invoice.referenceNumber}.`,
      `Kiasi kinazidi kilichobaki kulipwa kwenye ${invoice.referenceNumber}.`,
    ]);
  }
  return invoice;
}

function createSession(context: MemberContext, input: v.InferOutput<typeof checkoutInput>) {
  // Checked before the invoice is read, so a gateway that is not ready is the refusal given even
  // when the invoice would be refused too.
  if (!isGatewayReady(context, input.provider)) {
    refuse(409, 'gateway_not_configured', [
      `Set up and verify ${GATEWAYS[input.provider].name} first.`,
      `Weka na uthibitishe ${GATEWAYS[input.provider].name} kwanza.`,
    ]);
  }
  // A link may stand without an invoice. Its money is then held as an advance, unless a module
  // that claims checkouts books it.
  const invoice = input.invoiceId ? collectableInvoice(context, input.invoiceId, input.amount) : undefined;
  // These fields come after the spread, so the invoice's branch wins over the input. An empty
  // description or payer name also falls back to the invoice, not just an absent one.
  return openCheckout(context, {
    ...input,
    branchId: invoice?.branchId,
    description: input.description || invoice?.referenceNumber,
    payerName: input.payerName || invoice?.customerName,
  });
}

/** The customer has no session: the unguessable id in the link names the company. */
function openLink(services: Services, sessionId: string) {
  // The tenant is not known until the session is found, hence the search across all of them.
  const session = checkoutSessions.acrossTenants(services, { sessionId })[0] ?? refuseAsMissing('checkout session');
  return { session, tenant: forTenant(services, session.tenantId) };
}

/** A member asks about their own company. A customer has no token, and names the one that they want to pay. */
function askedCompany(context: Services & Pick<RequestParts, 'request' | 'query'>) {
  const { request, query } = context;
  // A request that carries an authorization header is answered for the company of its grant,
  // whatever tenantId the query has.
  const named = request.headers.has('authorization') ? undefined : query.tenantId;
  return forTenant(context, named || requireGrant(context, request, SESSION).tenantId);
}

export const checkoutArea = defineArea({
  modules: ['payments'],
  routes: [
    servePublic('GET /payments/gateways/providers', (context) => ({
      providers: GATEWAY_KEYS.map((provider) => ({
        provider,
        displayName: GATEWAYS[provider].name,
        configured: isGatewayReady(askedCompany(context), provider),
      })),
    })),

    serve('GET /payments/gateways/checkout-sessions', (context) => ({
      sessions: listInView(context, checkoutSessions).toReversed(),
    })),

    serve('POST /payments/gateways/checkout-sessions', { body: checkoutInput }, (context) =>
      reply(201, { ...createSession(context, context.body), sandbox: true }),
    ),

    servePublic('POST /payments/gateways/checkout-sessions/:sessionId/sync-status', (context) => ({
      status: openLink(context, context.params.sessionId).session.status,
    })),

    serve('GET /payments/gateways/callback-events', (context) => ({
      events: listInView(context, callbackEvents).toReversed(),
    })),

    servePublic('GET /payments/gateways/sandbox/:sessionId', (context) => {
      const { session, tenant } = openLink(context, context.params.sessionId);
      return gatewayPage(companyOf(tenant).displayName, session, pageLanguage(context.query.lang));
    }),

    servePublic(
      'POST /payments/gateways/sandbox/:sessionId',
      { body: v.object({ decision: v.picklist(['pay', 'decline']) }) },
      (context) => {
        const { session, tenant } = openLink(context, context.params.sessionId);
        // The session must be as it was before this decision, because receiveCallback compares its
        // old status with the new one. Decline and then pay are both processed; a second pay is
        // logged as a duplicate and books nothing.
        receiveCallback(tenant, session, context.body.decision === 'pay' ? 'completed' : 'failed');
        // Without a return path the payer goes back to the sandbox page of the same link, in the
        // language they were reading.
        return session.returnPath
          ? returnFromSandbox(session.returnPath)
          : returnFromSandbox(sandboxAddress(session.sessionId), { lang: pageLanguage(context.query.lang) });
      },
    ),
  ],
});
