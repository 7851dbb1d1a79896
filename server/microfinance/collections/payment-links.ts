/*
 * Gives the address at which a borrower can pay what the loan asks for now, reusing a pending
 * checkout session where its amount still fits. A loan with nothing to ask is refused before any
 * session is looked up or opened. The result is undefined when no gateway is ready, and callers
 * must allow for that.
 */
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import type { CheckoutSession } from '#contract/payments/collection.ts';
import { GATEWAY_KEYS } from '#contract/payments/gateways.ts';
import { checkoutSessions, openCheckout } from '#server/payments/checkout-sessions.ts';
import { isGatewayReady } from '#server/payments/gateway-credentials-area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { publicLink } from '#server/platform/http/own-hosts.ts';
import { refuse } from '#server/platform/refuse.ts';
import { amountToAsk } from './reminders.ts';

/** A loan has one open link: the same again while the amount holds, else a new one. None without a gateway. */
function linkFor(context: TenantContext, loan: Loan): CheckoutSession | undefined {
  // The first ready gateway wins, so the order of GATEWAY_KEYS is the order of preference.
  const provider = GATEWAY_KEYS.find((key) => isGatewayReady(context, key));
  if (!provider) return undefined;
  const { loanId, branchId } = loan;
  const amount = amountToAsk(loan);
  const waiting = checkoutSessions.findBy(context, { loanId, status: 'pending' });
  // With a link waiting for 5,000, a loan that still asks 5,000 gets that link again. If it now
  // asks 7,500, the link is cancelled below and a new one is opened.
  if (waiting?.amount === amount) return waiting;
  if (waiting) checkoutSessions.update(context, waiting.sessionId, { status: 'cancelled' });
  const payer = { payerName: loan.clientName, payerPhone: loan.clientPhone };
  return openCheckout(context, {
    ...payer,
    provider,
    amount,
    loanId,
    branchId,
    description: `Loan ${loan.loanNumber}`,
  });
}

/** The whole address at which the borrower pays what is due. */
export function paymentAddress(context: TenantContext & { request: Request }, loan: Loan): string | undefined {
  if (amountToAsk(loan) === 0)
    refuse(409, 'loan_completed', [
      'Nothing is left to pay on this loan.',
      'Hakuna kilichobaki kulipwa kwenye mkopo huu.',
    ]);
  const address = linkFor(context, loan)?.redirectUrl;
  return address && publicLink(address, context.request);
}
