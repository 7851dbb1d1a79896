import type { GatewayMode } from '#contract/payments/gateways.ts';

/** Why the gateway turns the credentials down, if it does. The sandbox takes any test credentials, and no live ones. */
export function gatewayObjection(mode: GatewayMode): string | undefined {
  return mode === 'live' ? 'The local server reaches no live gateway. Choose the sandbox environment.' : undefined;
}
