/*
 * Shows a customer's sign-in link in a read-only field, with its expiry in the hint and a button
 * that copies it. The field and the button use the same resolved address. A warning joins them
 * when the link points at this site and the build has no customer portal.
 */
import { Copy } from 'lucide-preact';
import { CUSTOMER_PORTAL, type PortalLink } from '#contract/accounting/portal-link.ts';
import { builtPages } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { copyLink } from '#ui/actions/copy-text.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';

export function PortalLinkDialog({ name, link }: { name: string; link: PortalLink }) {
  const site = publicOrigin();
  // A relative link resolves against this site's origin and an absolute one keeps its own host, so
  // either kind ends up as a full address.
  const address = new URL(link.magicLinkUrl, site);
  const expiry = formatDateTime(link.expiresAt);
  // The list of built pages speaks for this site alone, so a link to another origin brings no
  // warning even when the portal is not built here.
  const lacksPortal = address.origin === site && !builtPages.includes(CUSTOMER_PORTAL);
  const copy = () => copyLink(address.href, lang('Portal link copied to clipboard', 'Kiungo cha portal kimenakiliwa'));
  return (
    <Dialog
      title={lang('Portal link', 'Kiungo cha portal')}
      description={name}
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
              'Portal ya wateja bado haipo hapa, kwa hiyo kiungo hakitafunguka.',
            )}
          </Notice>
        )}
      </Stack>
    </Dialog>
  );
}
