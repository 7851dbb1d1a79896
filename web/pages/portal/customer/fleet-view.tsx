/*
 * Shows a customer's clearing jobs and vehicle bookings in one tab and a rental desk in the other.
 * Snapshot loads both record lists in one request and spreads them into Records, where a clearing
 * job can also open its tracker. The rental tab works apart from that: desk supplies its search
 * and booking requests, and View adds the hirer's details from the current visit.
 */
import { Car, Package } from 'lucide-preact';
import type { FleetSnapshot } from '#contract/customer-portal/mode-requests.ts';
import { typedPhone } from '#contract/phone-number.ts';
import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { jobStatuses } from '#features/clearing/clearing-terms.ts';
import { RentalDesk, type RentalDeskProps } from '#features/rental-desk/rental-desk.tsx';
import { bookingStatuses } from '#features/rental-desk/rental-terms.ts';
import { PortalTabs } from '#shell/portal/portal-frame.tsx';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { portal, visit } from './session/visit.ts';

/**
 * The defaults apply from left to right, so the label can be built from a status that was itself
 * defaulted. Records passes undefined for both when a record has no status, and the badge then
 * words "unknown".
 */
function Status({ status = 'unknown', label = inWords(status) }: { status: string | undefined; label?: string }) {
  // This is only the tone for a status that is not finished, because the success test in the badge
  // is checked first. So "delivered" is success, "in_transit" is warning and "cancelled" is
  // neutral.
  const underWay = /in_transit|in_progress|dispatched|customs|draft|pending/.test(status) ? 'warning' : 'neutral';
  return (
    <Badge tone={/delivered|completed|released|paid|confirmed/.test(status) ? 'success' : underWay}>{label}</Badge>
  );
}

/**
 * The link is asked for on each click instead of being part of the snapshot. Every failure ends in
 * an alert, so the click handler has no result to deal with.
 */
async function openTracker(clearingJobId: string): Promise<void> {
  const result = await portal.call('POST /portals/customer/tarvolt/clearing-link', { body: { clearingJobId } });
  const failed = lang('Could not open clearing tracker.', 'Imeshindwa kufungua ufuatiliaji wa mzigo.');
  // The same text covers a refusal without its own message and a server that cannot be reached.
  if (!result.ok) return vxAlert(failureText(result, { fallback: failed, unreachable: failed }));
  // A successful answer may still lack a link. The address is then undefined, and a falsy return
  // from openAnsweredPage leads to the same alert as a failed request.
  const address = result.data.portalLink?.url;
  if (!openAnsweredPage(address)) await vxAlert(failed);
}

/**
 * A list absent from the snapshot becomes empty, so its card shows the empty text instead of
 * failing on map. Infinity is passed as the limit, because these cards are the full record and not
 * a preview.
 */
function Records({ clearingJobs = [], bookings = [] }: FleetSnapshot) {
  return (
    <Grid align="start">
      <Card title={lang('Clearing jobs', 'Mizigo bandarini')}>
        <ShortList most={Infinity} empty={lang('No clearing jobs yet.', 'Bado hakuna mizigo.')}>
          {clearingJobs.map(({ clearingJobId, jobNumber, portPoint, status }) => (
            <Item
              key={clearingJobId}
              title={jobNumber}
              detail={portPoint}
              trailing={
                <Row justify="end">
                  <Status status={status} label={status && inWords(jobStatuses.label(status))} />
                  <Button size="small" onClick={() => openTracker(clearingJobId)}>
                    {lang('Track', 'Fuatilia')}
                  </Button>
                </Row>
              }
            />
          ))}
        </ShortList>
      </Card>
      <Card title={lang('Rental bookings', 'Magari uliyokodi')}>
        <ShortList most={Infinity} empty={lang('No bookings yet.', 'Bado hujakodi gari.')}>
          {bookings.map(({ bookingNumber, pickupAt, returnAt, status }) => (
            <Item
              key={bookingNumber}
              title={bookingNumber}
              detail={`${formatDateTime(pickupAt)} → ${formatDateTime(returnAt)}`}
              trailing={<Status status={status} label={status && inWords(bookingStatuses.label(status))} />}
            />
          ))}
        </ShortList>
      </Card>
    </Grid>
  );
}

function Snapshot() {
  // One request serves both cards, so they load, fail and appear together.
  const snapshot = portal.useResource('GET /portals/customer/tarvolt/snapshot');
  return (
    <Loaded
      resource={snapshot}
      failed={lang('Could not load Tarvolt records.', 'Imeshindwa kupakia kumbukumbu za Tarvolt.')}
    >
      {(records) => <Records {...records} />}
    </Loaded>
  );
}

/**
 * Holds what is the same for every customer. It lives outside View, so these functions keep their
 * identity between draws.
 */
const desk: RentalDeskProps = {
  rentalType: 'self_drive',
  // The rental type comes after the spread and so replaces the one in the search. An empty string
  // also falls back to self_drive, which the || operator ensures and ?? would not.
  search: (search) =>
    portal.call('GET /portals/customer/tarvolt/rental/availability', {
      query: { ...search, rentalType: search.rentalType || 'self_drive' },
    }),
  book: (body) => portal.call('POST /portals/customer/tarvolt/rental/booking-requests', { body }),
};

export function View() {
  // Missing visit details become empty strings, so the desk always gets text for the name and
  // email, and typedPhone never gets undefined.
  const { counterpartyName: customerName = '', phone = '', email = '' } = visit.value;
  const hirer = { customerName, phone: typedPhone(phone), email };
  return (
    <PortalTabs
      label="Tarvolt"
      tabs={[
        { id: 'records', icon: Package, label: lang('Jobs and bookings', 'Mizigo na magari'), panel: <Snapshot /> },
        {
          id: 'rental',
          icon: Car,
          label: lang('Hire a vehicle', 'Kodi gari'),
          panel: <RentalDesk {...desk} hirer={hirer} />,
        },
      ]}
    />
  );
}
