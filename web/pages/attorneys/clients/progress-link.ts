/*
 * Sends a client the link to their progress, and opens the client portal as that client for a
 * member of the firm. The answer to a sent link goes to tellProgressLink, which turns it into one
 * toast. Opening the portal has a fixed order: a blank tab, then the session request, then either
 * the tab goes to the address or it is closed and a toast tells why.
 */
import { CUSTOMER_PORTAL } from '#contract/accounting/portal-link.ts';
import type { ProgressLink } from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import { safeLinkUrl } from '#core/outside-text/safe-url.ts';
import { failureText } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { firm } from '../firm-data.ts';
import { channels } from '../labels/terms.ts';

const undelivered = () => lang('Progress link could not be delivered', 'Kiungo cha maendeleo hakikuweza kufikishwa');

/**
 * A channel counts when it is ok and was not skipped. Without channels the list is empty, which
 * the caller reads as not delivered.
 */
function deliveredBy({ channels: sent = [] }: ProgressLink): string[] {
  return sent
    .filter(({ ok, deliveryStatus }) => ok && deliveryStatus !== 'skipped')
    .map(({ channel }) => channels.label(channel));
}

/** Tells by which channels a client's link went out, or why it did not. */
export function tellProgressLink(link: ProgressLink = {}): void {
  const names = deliveredBy(link).join(', ');
  // Checked before the names, so this reason decides the message even if a channel is listed.
  if (link.reason === 'notifications_disabled') {
    const text = lang(
      'Portal invites are switched off in Settings → Notifications',
      'Mialiko ya portal ya mteja imezimwa katika Mipangilio → Arifa',
    );
    toast(text, 'warning');
  } else if (names) toast(lang(`Progress link sent — ${names}`, `Kiungo cha maendeleo kimetumwa — ${names}`));
  else toast(undelivered(), 'error');
}

export async function sendClientProgressLink(clientId: string): Promise<void> {
  const sent = await saveOnce(() =>
    firm.call('POST /attorneys/clients/:clientId/progress-link', { params: { clientId }, body: {} }),
  );
  if (sent.ok) return tellProgressLink(sent.data.progressLink);
  const needsContact = lang("Add the client's phone or email first", 'Ongeza simu au barua pepe ya mteja kwanza');
  toast(failureText(sent, { fallback: undelivered(), codes: { portal_contact_required: needsContact } }), 'error');
}

export async function impersonateClientPortal(clientId: string): Promise<void> {
  // A browser allows a new tab only during the click, so it is opened before its address is known.
  const tab = window.open('about:blank');
  const session = await firm.call('POST /attorneys/clients/:clientId/portal-session', {
    params: { clientId },
    body: {},
  });
  const { portalUrl, token } = session.ok ? session.data : {};
  // A full address from the answer comes first; a token alone is added to the portal page, encoded
  // because it stands in a query. After a failed request both are undefined.
  const address = safeLinkUrl(portalUrl || (token && `${CUSTOMER_PORTAL}?token=${encodeURIComponent(token)}`));
  if (address) {
    // The tab is null when the browser blocked it, and the address then goes to openAnsweredPage.
    if (tab) tab.location.href = address;
    else openAnsweredPage(address);
    return;
  }
  tab?.close();
  const fallback = lang('Could not open client portal', 'Imeshindwa kufungua portal ya mteja');
  const denied = lang(
    'Only an admin or partner can log in as a client',
    'Ni msimamizi au mbia pekee anayeweza kuingia kama mteja',
  );
  // A request can succeed and still give no address to open; there is no failure to word then, so
  // the fallback is shown.
  toast(session.ok ? fallback : failureText(session, { fallback, codes: { permission_denied: denied } }), 'error');
}
