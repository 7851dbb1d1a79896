/*
 * Asks the server for a signed-in address in the billing system and opens that page. Both exports
 * go through one shared request: one names an invoice, the other a service plus a destination, and
 * each brings its own failure wording. Nothing is returned to the caller about success; the
 * outcome shows as an opened page or a toast.
 */
import type { Id } from '#contract/hosting/billing.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { byMember, hosting } from './account.ts';

interface Wanted {
  destination: string;
  whmcsServiceId?: Id;
  whmcsInvoiceId?: Id;
}

/** Opens the billing system's own screen, signed in. */
async function signOn(wanted: Wanted, { failed, noAddress }: { failed: string; noAddress: string }) {
  // wanted is spread last, so its keys win over equal ones from byMember().
  const result = await worded(hosting.call('POST /web-hosting/sso', { body: { ...byMember(), ...wanted } }));
  if (!result.ok) return toast(failureText(result, { opening: failed }), 'error');
  // A successful reply can still fail to open a page, hence the second message.
  if (!openAnsweredPage(result.data.redirectUrl)) toast(noAddress, 'error');
}

export const payInvoice = (whmcsInvoiceId: Id) =>
  signOn(
    { destination: 'invoice', whmcsInvoiceId },
    {
      failed: lang('Could not open payment link: ', 'Imeshindwa kufungua kiungo cha malipo: '),
      noAddress: lang('No payment link returned', 'Hakuna kiungo cha malipo'),
    },
  );

export function openSso(whmcsServiceId: Id, destination: string) {
  toast(lang('Opening your hosting portal…', 'Inafungua portal ya hosting…'), 'info');
  return signOn(
    { destination, whmcsServiceId },
    {
      failed: lang('Could not open: ', 'Imeshindwa kufungua: '),
      noAddress: lang('No redirect URL returned', 'Hakuna kiungo kilichorudishwa'),
    },
  );
}
