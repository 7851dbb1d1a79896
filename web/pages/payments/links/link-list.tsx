/*
 * Lists the payment links that were created and lets their addresses be copied. The address is the
 * redirect URL, completed with the public origin if it is relative, or the session id if no usable
 * URL comes out. The table shows a short form of it: the scheme is dropped, and if 24 characters
 * or more follow the first slash, only the last 8 of them remain after an ellipsis. Copying starts
 * from the full address again.
 */
import { Copy } from 'lucide-preact';
import type { ListedCheckout } from '#contract/payments/checkout-requests.ts';
import { lang } from '#core/language.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { paymentLinks } from '../payment-data.ts';
import { gatewayName, statusLook } from '../payment-labels.ts';

/**
 * Uses `||`, so an empty description also gives way to the invoice id, and that to the general
 * words.
 */
const titleOf = (link: ListedCheckout) =>
  link.description || link.invoiceId || lang('Payment Link', 'Kiungo cha Malipo');

/** A customer gets the link by message, so it must name its host. */
const addressOf = ({ redirectUrl = '', sessionId }: ListedCheckout) =>
  safeWebUrl(redirectUrl && URL.parse(redirectUrl, publicOrigin())?.href) ?? sessionId;

/** pay.example.co.tz/…/a1b2c3d4: enough to know it by. Copying gives all of it. */
const shortAddressOf = (link: ListedCheckout) =>
  addressOf(link)
    .replace(/^https?:\/\//, '')
    .replace(/^([^/]+)\/.{16,}(.{8})$/, '$1/…$2');

/**
 * Takes addressOf and not shortAddressOf, since an address with its middle cut out leads nowhere.
 */
async function copyToClipboard(link: ListedCheckout): Promise<void> {
  // The write can fail, so its outcome is awaited before either message is shown. Announcing
  // success earlier could leave the user pasting something older.
  if (await writeClipboard(addressOf(link))) toast(lang('Copied to clipboard', 'Kimenakiliwa'));
  else toast(lang('Failed to copy', 'Imeshindwa kunakili'), 'error');
}

export function View() {
  // Undefined until the list has loaded. The title then has no number, and neither does it for an
  // empty list, as 0 is falsy too.
  const count = paymentLinks.data?.length;
  return (
    <Screen
      id="tab-links"
      title={lang('Payment Links', 'Viungo vya Malipo') + (count ? ` (${count})` : '')}
      description={lang(
        'Send a link, and the payment is recorded when the customer pays.',
        'Tuma kiungo, na malipo hurekodiwa mteja anapolipa.',
      )}
      mainAction={{
        label: lang('New Payment Link', 'Kiungo Kipya cha Malipo'),
        // Goes by the name under which the page registers the action, so the dialog's module is
        // loaded only when asked for. Renaming the action there means renaming it here.
        run: () => runPageAction('openCreateCheckoutSessionModal'),
      }}
    >
      <RecordList<ListedCheckout>
        source={paymentLinks}
        rowKey={(link) => link.sessionId}
        columns={[
          textColumn(lang('Link', 'Kiungo'), titleOf, { strong: true, detail: shortAddressOf }),
          textColumn(lang('Payer', 'Mlipaji'), (link) => link.payerName),
          textColumn(lang('Gateway', 'Njia ya malipo'), (link) => gatewayName(link.provider)),
          dateColumn(lang('Created', 'Kimeundwa'), (link) => link.createdAt),
          amountColumn(WORDS.amount(), (link) => link.amount),
          badgeColumn(WORDS.status(), (link) => statusLook(link.status)),
        ]}
        rowActions={(link) => [{ label: lang('Copy', 'Nakili'), icon: Copy, run: () => copyToClipboard(link) }]}
        failed={lang('Failed to load payment links', 'Imeshindwa kupakia viungo vya malipo')}
        empty={lang(
          'No payment links yet. Create one to start accepting payments.',
          'Bado hakuna viungo vya malipo. Unda kimoja ili kuanza kupokea malipo.',
        )}
      />
    </Screen>
  );
}
