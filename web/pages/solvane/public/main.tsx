/*
 * Shows a guest their invitation in Swahili, with the event, the ticket and what has been pledged
 * and paid. The token is taken from the address once, when the page loads, and the invitation is
 * requested with it. `LinkedPage` gets that resource and passes the loaded guest and event on to
 * the page.
 */
import type { PublicInvitation } from '#contract/solvane/card-requests.ts';
import { dotted } from '#core/dotted.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { LinkedPage, showInSwahili, SwahiliPage } from '#features/event-claims/swahili-page.tsx';
import { startPublicPage } from '#shell/start-public-page.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Row } from '#ui/screen/layout.tsx';

/**
 * Empty segments are skipped, so `/invite/abc/` gives `abc` with or without the last slash.
 */
const lastSegment = location.pathname.split('/').findLast(Boolean) ?? '';
/**
 * When the path ends in the page's own name, the token comes from the query instead.
 */
const token = ['invite', 'invite.html'].includes(lastSegment)
  ? new URLSearchParams(location.search).get('token')
  : lastSegment;
const invitation = token
  ? createModuleData().resource('GET /solvane/public/invite/:token', { params: { token } })
  : undefined;

/**
 * Missing or unreadable amounts count as 0.
 */
const amountOf = (given: unknown) => Number(given) || 0;
const shillings = (given: unknown) => `TSh ${amountOf(given).toLocaleString('en-TZ')}`;

/**
 * The order of the checks matters. A status of paid wins over the amounts, 20,000 paid without a
 * pledge reads as given, and 20,000 paid towards 50,000 still reads as pledged.
 */
function statusOf({ paymentStatus, pledgeAmountTzs, amountPaidTzs }: PublicInvitation['guest']): string {
  const [pledged, paid] = [amountOf(pledgeAmountTzs), amountOf(amountPaidTzs)];
  if (paymentStatus === 'paid') return '✓✓ Amemaliza';
  if (paid > 0 && pledged <= 0) return '✓ Ametoa';
  return paymentStatus === 'partial' || pledged > 0 ? '⏳ Ameahidi' : '○ Bado';
}

function InvitationPage() {
  return (
    <LinkedPage resource={invitation}>
      {({ guest, event }) => (
        <SwahiliPage
          title={event.title}
          sub={dotted(event.coupleNames, formatCalendarDate(event.eventDate), event.venue)}
        >
          <Row justify="center">
            <Badge tone="accent">💍 Mwaliko</Badge>
          </Row>
          <Facts
            layout="rows"
            facts={[
              { label: 'Mwalikwa', value: guest.fullName },
              {
                label: 'Tiketi',
                value: guest.ticketType === 'double' ? dotted('Watu wawili', guest.companionName) : 'Mtu mmoja',
              },
              { label: 'Ahadi', value: shillings(guest.pledgeAmountTzs) },
              { label: 'Amelipa', value: shillings(guest.amountPaidTzs) },
              { label: 'Hali', value: statusOf(guest) },
            ]}
          />
        </SwahiliPage>
      )}
    </LinkedPage>
  );
}

startPublicPage(InvitationPage, { beforeShowing: showInSwahili });
