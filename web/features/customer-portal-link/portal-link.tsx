/*
 * Asks Accounting for a customer's portal link and opens a dialog with it. A failure goes to the
 * caller's own step when the customer is unknown there and such a step was given; otherwise it
 * ends as an error toast.
 */
import type { Customer } from '#contract/accounting/party.ts';
import { canMintCustomerLoginLink } from '#contract/accounting/portal-link.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { actor } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';

/**
 * Both conditions must hold. As a function it reads the actor when called, not when the module
 * loads.
 */
export const mayMintPortalLink = () => hasAppAccess('accounting') && canMintCustomerLoginLink(actor.value);

/** `whenUnknown` takes over where Accounting has no such customer. */
export async function mintCustomerPortalLink(
  customer: Pick<Customer, 'customerId' | 'displayName'>,
  whenUnknown?: () => Promise<void>,
): Promise<void> {
  const { customerId } = customer;
  const link = await companyData.call('POST /accounting/customers/:customerId/portal-link', { params: { customerId } });
  if (link.ok) {
    // Imported only once there is a link to show, so a failed request does not load the dialog.
    const { PortalLinkDialog } = await import('./portal-link-dialog.tsx');
    return void openDialog(() => <PortalLinkDialog name={customer.displayName} link={link.data} />);
  }
  // Without `whenUnknown` the same error falls through to the toast, where `customer_not_found`
  // has a text of its own.
  if (whenUnknown && link.data.error === 'customer_not_found') return whenUnknown();
  const failure = failureText(link, {
    fallback: lang('Could not create the link.', 'Imeshindwa kutengeneza kiungo.'),
    codes: {
      customer_not_found: lang(
        'This customer is not in Accounting’s customer list yet. Add them there first.',
        'Mteja huyu bado hayupo kwenye orodha ya wateja ya Uhasibu. Mwongeze huko kwanza.',
      ),
    },
  });
  toast(failure, 'error');
}
