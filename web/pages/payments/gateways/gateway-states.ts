/*
 * Turns the gateway settings into what the screens draw: one merged state for each gateway, an
 * icon, and a label with a tone for its status.
 */
import { CreditCard, Globe, Landmark, type LucideIcon, Smartphone } from 'lucide-preact';
import type { GatewaySettings, GatewayState } from '#contract/payments/gateways.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';

const ICONS: Record<string, LucideIcon> = { azampay: Smartphone, pesapal: Globe, clickpesa: Landmark };

export const gatewayIcon = (provider: string) => ICONS[provider] ?? CreditCard;

/** One entry for each gateway, in order of first mention. What its credentials say holds. */
export function mergedStates({ providers = [], credentials = [] }: GatewaySettings): GatewayState[] {
  // A Map keeps a key in its first place when it is set again, which gives the order of first
  // mention.
  const states = new Map<string, GatewayState>();
  // Credentials come last so that their fields win. With pesapal "verified" among the providers
  // and "active" among the credentials, the one entry says "active" and keeps the fields that only
  // the provider entry has.
  for (const entry of [...providers, ...credentials])
    states.set(entry.provider, { ...states.get(entry.provider), ...entry });
  return [...states.values()];
}

/**
 * A status outside these three is shown as it came, in the warning tone.
 */
export function gatewayLook(status: string | undefined): BadgeLook {
  if (status === 'active') return { label: lang('Active', 'Inatumika'), tone: 'success' };
  if (status === 'verified') return { label: lang('Verified', 'Imethibitishwa'), tone: 'info' };
  if (status === 'failed') return { label: lang('Failed', 'Imeshindwa'), tone: 'danger' };
  return { label: status || lang('Not Set', 'Haijawekwa'), tone: 'warning' };
}
