import { type ReadonlySignal, signal } from '@preact/signals';
import type { RatesReply } from '#contract/currencies.ts';
import { BASE_CURRENCY, currencyCode, toAmount } from '#contract/money.ts';
import { createResource } from './requests/resource.ts';
import { serverData } from './requests/server-data.ts';
import { outlivesFullDevice, tenantJson } from './storage/tenant-storage.ts';

const FALLBACK_DOLLAR_RATE = 2850;

/** Shillings for one unit, by upper-case currency code. */
export type Rates = Readonly<Record<string, number>>;

const _platformRates = signal<Rates>({});

/** The central bank's mean rates, as far as this page has heard them. */
export const platformRates: ReadonlySignal<Rates> = _platformRates;

/** Rates by currency code, and under `date` the day for which they were set. */
export type OwnRates = Readonly<Record<string, number | string>>;

/** The company's own rates, which serve where the central bank gives none. */
export const tenantRates = outlivesFullDevice(tenantJson<OwnRates>('vexla-exchange-rates:'));

/** A currency that the reply lacks keeps the rate it had. */
export function applyRates(reply: RatesReply | null | undefined): void {
  const heard = Object.entries(reply?.rates ?? {})
    .map(([code, rate]) => [currencyCode(code), toAmount(rate?.mean)] as const)
    .filter(([, mean]) => mean > 0);
  if (heard.length > 0) _platformRates.value = { ..._platformRates.peek(), ...Object.fromEntries(heard) };
}

/** Today's rates. A page that restates amounts calls `currentRates.load()`; `rateFor` then answers with them. */
export const currentRates = createResource(async () => {
  const result = await serverData.call('GET /accounting/exchange-rates/current');
  if (result.ok) applyRates(result.data);
  return result;
});

/** Shillings for one unit. With no rate known, forms want 0 and figures want 1, the face value. */
export function rateFor(currency: string | null | undefined, whenUnknown = 0): number {
  const code = currencyCode(currency);
  if (code === BASE_CURRENCY) return 1;
  const known = [_platformRates.value[code], tenantRates.read()?.[code]].map(toAmount).find((rate) => rate > 0);
  return known ?? (code === 'USD' ? FALLBACK_DOLLAR_RATE : whenUnknown);
}
