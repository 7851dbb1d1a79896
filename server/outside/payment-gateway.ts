/*
 * Plays a payment gateway for the local server: it turns down live mode, makes up references and
 * draws the checkout page. The page only shows the session it is given and changes nothing itself;
 * its buttons post the decision back to the page's own address.
 */
import { randomBytes } from 'node:crypto';
import { inBoth } from '#contract/both-languages.ts';
import type { CheckoutSession } from '#contract/payments/collection.ts';
import { type GatewayKey, type GatewayMode, GATEWAYS } from '#contract/payments/gateways.ts';
import type { Words } from '#contract/wording.ts';
import { type SandboxPage, sandboxPage } from './sandbox-page.ts';

const STATUS_WORDS: Record<string, Words> = {
  pending: ['Awaiting payment', 'Inasubiri malipo'],
  completed: ['Paid', 'Imelipwa'],
  failed: ['Declined', 'Imekataliwa'],
};

/** Why the gateway turns the credentials down, if it does. The sandbox takes any test credentials, and no live ones. */
export function gatewayObjection(mode: GatewayMode): string | undefined {
  return mode === 'live'
    ? inBoth([
        'The local server reaches no live gateway. Choose the sandbox environment.',
        'Seva ya ndani haifikii njia halisi ya malipo. Chagua mazingira ya majaribio.',
      ])
    : undefined;
}

export function newGatewayReference(provider: GatewayKey): string {
  // Two characters of the provider and four random bytes as eight hex digits. Nothing here checks
  // for a duplicate, so uniqueness rests on chance.
  return `SBX-${provider.slice(0, 2)}${randomBytes(4).toString('hex')}`.toUpperCase();
}

/** The hosted checkout that a payment link leads to. */
export function gatewayPage(
  merchant: string,
  session: CheckoutSession,
  language: NonNullable<SandboxPage['language']>,
): Response {
  const say = (...words: Words) => words[language === 'sw' ? 1 : 0];
  const { provider, description, amount, gatewayReference, status = 'pending' } = session;
  const choices: [string, string][] = [
    ['pay', say('Pay', 'Lipa')],
    ['decline', say('Decline', 'Kataa')],
  ];
  // An empty description gives way to the reference, and a status without words is shown as it
  // stands. Buttons appear only while the session is pending, so a settled one offers no second
  // decision.
  return sandboxPage({
    language,
    title: `${say('Pay with', 'Lipa kwa')} ${GATEWAYS[provider].name}`,
    facts: [
      [say('To', 'Kwa'), merchant],
      [say('For', 'Malipo ya'), description || gatewayReference],
      [say('Amount', 'Kiasi'), `TZS ${amount.toLocaleString('en-US')}`],
      [say('Status', 'Hali'), say(...(STATUS_WORDS[status] ?? [status, status]))],
    ],
    buttons: status === 'pending' ? choices : [],
  });
}
