import { MINUTE_MS } from '#contract/durations.ts';
import { schemeInForce } from '#contract/sms-credits/sms-pricing.ts';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { failureText, isNetworkFailure, mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { serverData } from '#core/requests/server-data.ts';
import { askOnce } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor, tenantId } from '#core/session/session-store.ts';
import { poll } from '#core/time/polling.ts';
import { goToUnasked } from '#core/unsaved-work.ts';

/** The pricing scheme in force, if the server has one. */
export const smsRateCard = createResource(async () =>
  mapResult(await serverData.rows('GET /sms-pricing/schemes', 'schemes?'), schemeInForce),
);

function checkoutRequest(quantity: number, redirectUrl: string) {
  const member = actor.peek();
  return {
    quantity,
    redirectUrl,
    customerName: member?.companyName || member?.fullName || tenantId(),
    customerEmail: member?.email || undefined,
    customerPhone: member?.phone || undefined,
    requestedByUserId: member?.userId || undefined,
  };
}

/** Why an order for this many messages cannot be placed. */
export function orderProblem(quantity: number): string | undefined {
  if (!tenantId()) return lang('No active tenant.', 'Hakuna kampuni inayotumika.');
  const isValid = Number.isInteger(quantity) && quantity >= 1;
  return isValid ? undefined : lang('Enter a valid SMS quantity.', 'Weka idadi sahihi ya SMS.');
}

let watch: AbortController | undefined;

/** Paid credits arrive only once the gateway has told the server. */
function watchBalance(): void {
  watch?.abort();
  watch = new AbortController();
  void poll(() => announceChanges('/sms-credits'), { everyMs: 5000, forMs: 5 * MINUTE_MS, signal: watch.signal });
}

/**
 * Leaves for the payment page, by default in this tab because the browsers inside phone apps often block new ones.
 * Answers why it could not.
 */
export async function startSmsCheckout(
  quantity: number,
  redirectUrl: string,
  open: (paymentPage: string) => unknown = goToUnasked,
): Promise<string | undefined> {
  const problem = orderProblem(quantity);
  if (problem) return problem;

  const body = checkoutRequest(quantity, redirectUrl);
  // Nobody has paid for the first order: with another quantity it is another one.
  const result = await askOnce(() => companyData.call('POST /sms-credits/checkout', { body }));
  const paymentPage = result.ok && safeWebUrl(result.data.checkoutUrl);
  if (paymentPage) {
    open(paymentPage);
    watchBalance();
    return undefined;
  }
  if (!result.ok && isNetworkFailure(result)) {
    return lang('Network error starting checkout.', 'Hitilafu ya mtandao wakati wa kuanza malipo.');
  }
  const code = result.data.error ?? String(result.status);
  return (
    lang('Could not start checkout: ', 'Imeshindwa kuanza malipo: ') + (result.ok ? code : failureText(result, code))
  );
}
