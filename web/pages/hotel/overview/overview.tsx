/*
 * Builds the front desk's overview: a strip of key figures above four lists of arrivals,
 * departures, guests in house and open balances. Everything comes from the shared overview
 * resource. The strip is drawn at once, with values missing until the data arrives, whereas the
 * lists wait inside Loaded. Clicking a row opens the reservation or folio drawer if the user may
 * read such records.
 */
import { BedDouble, LogIn, LogOut, Users, Wallet } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import type { HotelOverview } from '#contract/hotel/hotel-requests.ts';
import type { Reservation } from '#contract/hotel/stays.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiCard, KpiStrip } from '#ui/display/kpi-card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { ScreenNextStep } from '#ui/feedback/next-step.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { may } from '../frame/access.ts';
import { actionButton } from '../frame/hotel-actions.ts';
import { phoneOf } from '../guests/guest-phone.ts';
import { overview } from '../hotel-data.ts';
import { showFolio, showReservation } from '../open-records.ts';
import { roomName } from '../terms.ts';
import { keyFigures, nextStep } from './home-figures.ts';

/**
 * Passed to the four lists as their limit. The key figures are worked out from the full arrays, so
 * a tile can say 12 arrivals above a list limited to 8.
 */
const MOST_LISTED = 8;

/**
 * Shows the room number once a room is assigned and the room type until then. Without the
 * stays.read permission the click handler is undefined, so the row opens nothing.
 */
function StayCard({
  title,
  stays,
  due,
  empty,
}: {
  title: string;
  stays: Reservation[];
  /**
   * Picks the date to show and to judge lateness by. A date before today gets the danger tone and
   * today itself stays neutral: on 5 June, a guest due out on 4 June is marked and one due out on
   * 5 June is not. The comparison relies on calendar-day values sorting in date order.
   */
  due: 'checkIn' | 'checkOut';
  empty: string;
}) {
  return (
    <Card title={title} flush>
      <ShortList most={MOST_LISTED} empty={empty}>
        {stays.map((stay) => (
          <Item
            key={stay.reservationId}
            title={stay.guestName}
            detail={dotted(phoneOf(stay), stay.code, stay.roomNumber ? roomName(stay.roomNumber) : stay.roomTypeName)}
            trailing={
              <Text size="small" tone={stay[due] < today() ? 'danger' : 'neutral'}>
                {`${due === 'checkIn' ? lang('From', 'Kuanzia') : lang('Until', 'Hadi')} ${formatCalendarDate(stay[due])}`}
              </Text>
            }
            onClick={may('stays.read') ? () => showReservation(stay) : undefined}
          />
        ))}
      </ShortList>
    </Card>
  );
}

/**
 * Card titles are taken from keyFigures, so a list and its tile in the strip carry the same
 * wording. Guests in house are judged by checkOut, which marks those who have stayed past their
 * date. An empty house has two explanations, and roomsInService decides between no room in service
 * and every room free.
 */
function DeskLists({ arrivals, departures, inHouse, owing, roomsInService }: HotelOverview) {
  // Only the labels are used here; the rows come from the props.
  const figures = keyFigures();
  return (
    <Grid>
      <StayCard
        title={figures.arrivals.label}
        stays={arrivals}
        due="checkIn"
        empty={lang('Nobody is due today.', 'Hakuna anayefika leo.')}
      />
      <StayCard
        title={figures.departures.label}
        stays={departures}
        due="checkOut"
        empty={lang('Nobody leaves today.', 'Hakuna anayeondoka leo.')}
      />
      <StayCard
        title={figures.inHouse.label}
        stays={inHouse}
        due="checkOut"
        empty={
          roomsInService === 0
            ? lang('No room is in service.', 'Hakuna chumba kinachotumika.')
            : lang('Every room is free.', 'Vyumba vyote viko wazi.')
        }
      />
      <Card title={figures.owed.label} flush>
        <ShortList most={MOST_LISTED} empty={lang('No guest owes anything.', 'Hakuna mgeni anayedaiwa.')}>
          {owing.map((folio) => (
            <Item
              key={folio.folioId}
              title={folio.guestName}
              detail={dotted(phoneOf(folio), folio.reservationCode, roomName(folio.roomNumber))}
              trailing={
                <Text strong figure>
                  {formatMoney(folio.balance)}
                </Text>
              }
              onClick={may('folios.read') ? () => showFolio(folio) : undefined}
            />
          ))}
        </ShortList>
      </Card>
    </Grid>
  );
}

/**
 * If roomsTaken is undefined, the number of stays in house stands in for it; a real 0 is kept.
 * inHouse must come before roomsTaken in the pattern, since the default reads it. With 3 stays, no
 * roomsTaken, 10 rooms in service and 2 dirty, the Swahili text is: Vyumba 3 kati ya 10 · vichafu
 * 2.
 */
function roomsCaption({ inHouse, roomsTaken = inHouse.length, roomsInService, dirtyRooms }: HotelOverview): string {
  return lang(
    `${roomsTaken} of ${counted(roomsInService, 'room')} · ${dirtyRooms} dirty`,
    `Vyumba ${roomsTaken} kati ya ${roomsInService} · vichafu ${dirtyRooms}`,
  );
}

export function View() {
  // keyFigures and nextStep merely read what the shared resources hold, so this hook is where the
  // screen asks for up-to-date data.
  useFresh(overview);
  // The label and value pairs are spread straight into the tiles, which add only icon, tone and
  // caption.
  const { occupancy, arrivals, departures, inHouse, owed } = keyFigures();
  return (
    <Screen id="tab-overview" title={WORDS.overview()} mainAction={actionButton('new-reservation')}>
      <ScreenNextStep step={nextStep()} />
      <div class="vxmh-repeat">
        <KpiStrip>
          <KpiCard
            {...occupancy}
            icon={BedDouble}
            tone="highlight"
            caption={overview.data && roomsCaption(overview.data)}
          />
          <KpiCard {...arrivals} icon={LogIn} tone="info" caption={lang('Due by today', 'Kufikia leo')} />
          <KpiCard {...departures} icon={LogOut} tone="info" caption={lang('Due by today', 'Kufikia leo')} />
          <KpiCard
            {...inHouse}
            icon={Users}
            tone="success"
            caption={lang('Adults and kids', 'Watu wazima na watoto')}
          />
          <KpiCard {...owed} icon={Wallet} tone="warning" caption={lang('On open folios', 'Kwenye bili zilizo wazi')} />
        </KpiStrip>
      </div>
      <Loaded resource={overview}>{(day) => <DeskLists {...day} />}</Loaded>
    </Screen>
  );
}
