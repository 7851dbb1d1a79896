import { KeyRound } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { mayMintPortalLink, mintCustomerPortalLink } from '#features/customer-portal-link/portal-link.tsx';
import type { Action } from '#ui/actions/menu.tsx';

/** Opens the customer portal as this customer, who sees there the invoices, the shipments and the hires. */
export function customerLoginLink(
  customerId: string | undefined,
  displayName = '',
  whenUnknown?: () => Promise<void>,
): Action | false {
  return (
    (!!customerId || !!whenUnknown) &&
    mayMintPortalLink() && {
      label: lang('Customer login link', 'Kiungo cha mteja kuingia'),
      icon: KeyRound,
      run: () => (customerId ? mintCustomerPortalLink({ customerId, displayName }, whenUnknown) : whenUnknown?.()),
    }
  );
}
