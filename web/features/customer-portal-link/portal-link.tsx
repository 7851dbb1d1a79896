import { Copy } from 'lucide-preact';
import type { Customer } from '#contract/accounting/party.ts';
import { canMintCustomerLoginLink, CUSTOMER_PORTAL, type PortalLink } from '#contract/accounting/portal-link.ts';
import { formatDateTime } from '#core/dates.ts';
import { builtPages } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/request.ts';
import { hasAppAccess } from '#core/session/access.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { Button } from '#ui/button.tsx';
import { copyLink } from '#ui/copy-text.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { Stack } from '#ui/layout.tsx';
import { Notice } from '#ui/notice.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { toast } from '#ui/toast.tsx';

type Named = Pick<Customer, 'customerId' | 'displayName'>;

function PortalLinkDialog({ customer, link }: { customer: Named; link: PortalLink }) {
  const address = new URL(link.magicLinkUrl, location.origin);
  const expiry = formatDateTime(link.expiresAt);
  const lacksPortal = address.origin === location.origin && !builtPages.includes(CUSTOMER_PORTAL);
  const copy = () => copyLink(address.href, lang('Portal link copied to clipboard', 'Kiungo cha tovuti kimenakiliwa'));
  return (
    <Dialog
      title={lang('Portal link', 'Kiungo cha tovuti')}
      description={customer.displayName}
      footer={
        <Button variant="primary" icon={Copy} onClick={copy}>
          {lang('Copy link', 'Nakili kiungo')}
        </Button>
      }
    >
      <Stack>
        <TextField
          label={lang('Sign-in link', 'Kiungo cha kuingia')}
          value={address.href}
          readOnly
          hint={lang(
            `It works once, until ${expiry}. Whoever opens it is signed in as this customer.`,
            `Kinatumika mara moja, hadi ${expiry}. Anayekifungua huingia kama mteja huyu.`,
          )}
        />
        {lacksPortal && (
          <Notice tone="warning">
            {lang(
              'This site has no customer portal yet, so the link will not open.',
              'Tovuti ya wateja bado haipo hapa, kwa hiyo kiungo hakitafunguka.',
            )}
          </Notice>
        )}
      </Stack>
    </Dialog>
  );
}

export const mayMintPortalLink = () => hasAppAccess('accounting') && canMintCustomerLoginLink(actor.value);

export async function mintCustomerPortalLink(customer: Named): Promise<void> {
  const { customerId } = customer;
  const link = await companyData.call('POST /accounting/customers/:customerId/portal-link', { params: { customerId } });
  if (link.ok) return void openDialog(() => <PortalLinkDialog customer={customer} link={link.data} />);
  const failure = failureText(link, {
    fallback: lang('Could not create the link.', 'Imeshindwa kutengeneza kiungo.'),
    codes: {
      customer_not_found: lang(
        'This customer is not in Accounting’s customer list yet. Add them there first.',
        'Mteja huyu bado hayupo kwenye orodha ya wateja ya Uhasibu. Muongeze huko kwanza.',
      ),
    },
  });
  toast(failure, 'error');
}
