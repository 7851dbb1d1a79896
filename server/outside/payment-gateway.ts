import { randomBytes } from 'node:crypto';
import type { CheckoutSession } from '#contract/payments/collection.ts';
import { type GatewayKey, type GatewayMode, GATEWAYS } from '#contract/payments/gateways.ts';
import { sandboxPage } from './sandbox-page.ts';

const STATUS_WORDS: Record<string, string> = { pending: 'Awaiting payment', completed: 'Paid', failed: 'Declined' };

/** Why the gateway turns the credentials down, if it does. The sandbox takes any test credentials, and no live ones. */
export function gatewayObjection(mode: GatewayMode): string | undefined {
  return mode === 'live' ? 'The local server reaches no live gateway. Choose the sandbox environment.' : undefined;
}

export function newGatewayReference(provider: GatewayKey): string {
  return `SBX-${provider.slice(0, 2)}${randomBytes(4).toString('hex')}`.toUpperCase();
}

/** The hosted checkout that a payment link leads to. */
export function gatewayPage(merchant: string, session: CheckoutSession): Response {
  const { provider, description, amount, gatewayReference, status = 'pending' } = session;
  const choices: [string, string][] = [
    ['pay', 'Pay'],
    ['decline', 'Decline'],
  ];
  return sandboxPage({
    title: `Pay with ${GATEWAYS[provider].name}`,
    facts: [
      ['To', merchant],
      ['For', description || gatewayReference],
      ['Amount', `TZS ${amount.toLocaleString('en-US')}`],
      ['Status', STATUS_WORDS[status] ?? status],
    ],
    buttons: status === 'pending' ? choices : [],
  });
}
