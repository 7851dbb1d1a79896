/*
 * Works out the hotel's daily figures and derives from them the metrics, the desk's overview and
 * the stored snapshots. figuresByDay is the common source: it reads the stays and folios of a
 * range once and counts each day from them. The overview asks it for today alone, while
 * keepSnapshots runs it from the last kept day up to today and writes one snapshot for each day.
 */
import { isDeepStrictEqual } from 'node:util';
import { addDays, calendarDay, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import type { HotelOverview, Metric } from '#contract/hotel/hotel-requests.ts';
import type { StoredReservation } from '#contract/hotel/stays.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { percentOf } from '#contract/numbers.ts';
import type { Caller } from '#server/platform/company/module-roles.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { holdsNight, nightsOf, roomsInService, staysWithin } from './availability.ts';
import { listedFolios, upToDate } from './folios.ts';
import { priceOfNight } from './prices.ts';
import { complaints, folios, reservations, rooms, snapshots } from './records.ts';
import { reservationPresenter } from './reservations.ts';

/** How far back missed snapshots are made up for. */
const SNAPSHOT_CATCH_UP_DAYS = 30;

/**
 * Raw counts, which METRICS turns into rates. `arrivals` is every stay due to begin that day,
 * cancelled and no-show ones included, so it is the whole that those two rates are a share of.
 */
interface DayFigures {
  date: string;
  inService: number;
  sleptIn: number;
  revenue: number;
  arrivals: number;
  cancellations: number;
  noShows: number;
}

const hasBegun = ({ status }: StoredReservation) => status === 'checked-in' || status === 'checked-out';

/**
 * Both `from` and `to` are counted. Stays end on a departure day that is no night, hence the extra
 * day in the range: `from` equal to `to` gives exactly one entry.
 */
export function figuresByDay(context: TenantContext, from: string, to: string): DayFigures[] {
  const range = { checkIn: from, checkOut: addDays(to, 1) };
  const stays = staysWithin(context, range);
  const reservationId = { in: stays.filter(hasBegun).map((stay) => stay.reservationId) };
  // The folio's line for the night tells the revenue, even when it is 0. The price of the night is
  // used only where there is no such line.
  const linesOf = new Map(
    folios.list(context, { reservationId }).map((folio) => [folio.reservationId, upToDate(context, folio).lines]),
  );
  // Tonight is charged tomorrow to a guest who stays on.
  const revenueOf = (stay: StoredReservation, date: string) =>
    linesOf.get(stay.reservationId)?.find(({ night }) => night === date)?.amount ?? priceOfNight(context, stay, date);
  // Counted once, as the rooms stand now, and used for every day in the range.
  const inService = roomsInService(context);
  const lastNight = today();

  return nightsOf(range).map((date) => {
    // Nights after today count nobody as asleep, even if a guest in the house is booked for them.
    const asleep = stays.filter((stay) => hasBegun(stay) && date <= lastNight && holdsNight(stay, date));
    const due = stays.filter(({ checkIn }) => checkIn === date);
    return {
      date,
      inService,
      sleptIn: asleep.length,
      revenue: sumBy(asleep, (stay) => revenueOf(stay, date)),
      arrivals: due.length,
      cancellations: due.filter(({ status }) => status === 'cancelled').length,
      noShows: due.filter(({ status }) => status === 'no-show').length,
    };
  });
}

/**
 * With no rooms, or nobody asleep, the answer is 0 and not a division by zero.
 */
const perRoom = (revenue: number, roomCount: number) => (roomCount > 0 ? roundMoney(revenue / roomCount) : 0);
/**
 * Rounded to one decimal: 7 of 12 is 58.33…, times ten rounds to 583, which gives 58.3.
 */
const share = (part: number, whole: number) => Math.round(percentOf(part, whole) * 10) / 10;

export const METRICS: Record<Metric, (day: DayFigures) => number> = {
  occupancy: ({ sleptIn, inService }) => share(sleptIn, inService),
  adr: ({ revenue, sleptIn }) => perRoom(revenue, sleptIn),
  revpar: ({ revenue, inService }) => perRoom(revenue, inService),
  'cancellation-rate': ({ cancellations, arrivals }) => share(cancellations, arrivals),
  'no-show-rate': ({ noShows, arrivals }) => share(noShows, arrivals),
};

/** Late arrivals and overdue departures stay on the lists until the desk has dealt with them. */
export function overviewOf(context: Caller): HotelOverview {
  const present = reservationPresenter(context);
  const inHouse = reservations.list(context, { status: 'checked-in' }).map(present);
  const [tonight] = figuresByDay(context, today(), today());
  return {
    arrivals: reservations.list(context, { status: 'booked', checkIn: { to: today() } }).map(present),
    departures: inHouse.filter(({ checkOut }) => checkOut <= today()),
    inHouse,
    occupancyPct: tonight ? METRICS.occupancy(tonight) : 0,
    roomsTaken: tonight?.sleptIn,
    roomsInService: roomsInService(context),
    dirtyRooms: rooms.count(context, { status: 'dirty' }),
    owing: listedFolios(context, folios.list(context, { status: 'open' }))
      .filter(({ balance }) => balance > 0)
      .toSorted((first, second) => second.balance - first.balance),
  };
}

/** Today's snapshot follows the day. Once the day is over it is final, and the AI CPA answers from it. */
export function keepSnapshots(context: TenantContext): void {
  // A company without rooms gets no snapshots.
  if (rooms.count(context) === 0) return;
  const [latest] = snapshots.latest(context, 1);
  const [first] = reservations.list(context, {}, { orderBy: 'checkIn', limit: 1 });
  // Starts on the latest kept day itself and not the day after, because that snapshot may have
  // been taken while the day was still running. With none kept, the first check-in is the start.
  const start = latest?.snapshotDate ?? first?.checkIn ?? today();
  const earliest = addDays(today(), -SNAPSHOT_CATCH_UP_DAYS);
  // The middle of the three sorted days keeps the start between the catch-up limit and today. If
  // today is day 40 and the limit day 10, a start on day 2 becomes 10, one on day 35 stays, and a
  // first check-in on day 45 becomes 40.
  const from = [earliest, start, today()].toSorted()[1] ?? today();
  const complaintDays = complaints.list(context).map(({ createdAt }) => calendarDay(createdAt));

  for (const day of figuresByDay(context, from, today())) {
    const kpis = {
      occupancyPct: METRICS.occupancy(day),
      reservations: day.arrivals,
      cancellations: day.cancellations,
      complaints: complaintDays.filter((logged) => logged === day.date).length,
    };
    // Only a day that is over gets the time of sending; today's stays without it, which leaves it
    // open to change.
    const snapshot = {
      snapshotDate: day.date,
      kpis,
      sentToAiCpaAt: day.date < today() ? now().toISOString() : undefined,
    };
    // A day that is over is written even if its figures are the same, so that its time of sending
    // is stored. Today's is written again only when a figure has changed.
    const kept = snapshots.find(context, day.date);
    if (!kept) snapshots.insert(context, snapshot);
    else if (snapshot.sentToAiCpaAt || !isDeepStrictEqual(kept.kpis, kpis))
      snapshots.update(context, day.date, snapshot);
  }
}
