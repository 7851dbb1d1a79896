/*
 * Draws the dispatch screen: trip figures and a stage board, then trips without a driver, free
 * vehicles and the money drivers hold. The rules for late, unassigned and settled records live in
 * dispatch-rules, and the same tests feed both the figures and the tables, so the two stay in
 * step. Moving a card on the board hands the trip and its new status to transitionRecord. Nothing
 * is stored here; the figures are worked out again from the records on each render.
 */
import { hasStatus, isUnfinished } from '#contract/fleet/fleet-rules.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { StageBoard } from '#ui/display/stage-board.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, type Column, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { transitionRecord } from '../../drawer/record-actions.tsx';
import { label, routeText, statusLook } from '../../register/display.ts';
import { newAction, openRecord } from '../../register/openers.ts';
import { Kpis } from '../../register/panels.tsx';
import { mayKeep, rowsOf, tripNumber, vehiclePlate } from '../../register/records.ts';
import { RegisterList, statusColumn, WithRecords } from '../../register/register-list.tsx';
import { driverColumn } from '../fleet-columns.ts';
import { breaksPromise, floatTotals, isUnassigned } from './dispatch-rules.ts';

type Trip = RecordOf<'trip'>;

/**
 * Used for both the free-vehicle figure and the table of free vehicles, so a change to the two
 * statuses reaches both. The table stops at 12 rows and the figure does not: with 20 free vehicles
 * it reads 20 above 12 rows.
 */
const isFree = (vehicle: RecordOf<'vehicle'>) => hasStatus(vehicle, 'available', 'idle');

/**
 * The columns shared by the late trips and the trips awaiting a driver. It is a function so that
 * the headings follow the language in use at render, and each table adds its own columns after
 * these. A trip without a number shows the word for a trip instead, which keeps the cell from
 * being blank.
 */
const tripColumns = (): Column<Trip>[] => [
  textColumn(label('trip'), (trip) => trip.tripNumber || label('trip'), { strong: true, nowrap: true }),
  textColumn(WORDS.customer(), (trip) => trip.customerName),
  textColumn(lang('Route', 'Njia'), (trip) => routeText(trip.origin, trip.destination), { phone: 'double' }),
];

/**
 * Reads trips and vehicles, so View wraps it in WithRecords for both types. Cards can be moved
 * only when mayKeep('trip') allows it; otherwise onMove is undefined and the board gets no move
 * handler. Opening a card does not depend on that check.
 */
function Board() {
  // Everything on the board starts from this list: the active, unassigned and late figures are all
  // subsets of it, and its trips are also the board's cards.
  const active = rowsOf('trip').filter(isUnfinished);
  // A trip is late when its delivery time, or the present moment if it has none, is past the
  // promised time. Promised for 10:00 and still undelivered at 10:05, it counts; delivered at
  // 09:50, it does not, however late the page is opened. A trip without a promised time is not
  // counted. The table below applies the same test, which checks for unfinished trips itself, so
  // the full list can be filtered there.
  const breaches = active.filter(breaksPromise).length;
  return (
    <>
      <Kpis
        cards={[
          { label: lang('Active trips', 'Safari zinazoendelea'), value: formatNumber(active.length) },
          {
            label: lang('Unassigned', 'Hazina dereva'),
            value: formatNumber(active.filter(isUnassigned).length),
            tone: 'warning',
          },
          { label: lang('SLA breaches', 'Ahadi zilizovunjwa'), value: formatNumber(breaches), tone: 'danger' },
          {
            label: lang('Vehicles free', 'Magari yaliyo huru'),
            value: formatNumber(rowsOf('vehicle').filter(isFree).length),
            tone: 'success',
          },
        ]}
      />
      {breaches > 0 && (
        <RegisterList<'trip'>
          type="trip"
          heading={lang('SLA / delivery-window breaches', 'Ahadi za kufikisha zilizovunjwa')}
          rows={(trips) => trips.filter(breaksPromise)}
          search={false}
          filters={[]}
          columns={[
            ...tripColumns(),
            badgeColumn(
              lang('Promised', 'Ahadi'),
              (trip) => ({ label: formatDateTime(trip.promisedAt), tone: 'danger' }),
              { phone: 'wide' },
            ),
            statusColumn(),
          ]}
        />
      )}
      <StageBoard<Trip, string>
        label={lang('Dispatch board', 'Ubao wa upangaji')}
        stages={['scheduled', 'assigned', 'in_progress', 'completed'].map((id) => ({ id, ...statusLook(id) }))}
        cards={active}
        cardsAtFirst={4}
        cardKey={(trip) => trip.tripId}
        stageOf={(trip) => trip.status ?? 'draft'}
        empty={lang('No records', 'Hakuna rekodi')}
        onOpen={(trip) => openRecord('trip', trip.tripId)}
        onMove={mayKeep('trip') ? (trip, status) => transitionRecord('trip', trip, status) : undefined}
        drawCard={(trip) => (
          <>
            <strong>{trip.tripNumber}</strong>
            <div>{routeText(trip.origin, trip.destination)}</div>
            <small class="muted">{dotted(vehiclePlate(trip.vehicleId), trip.driverName)}</small>
          </>
        )}
      />
    </>
  );
}

/**
 * Sums up the records listed in the table above it. View leaves it out while there are no float
 * records, so an empty register does not show a card of zeros.
 */
function FloatTotals() {
  // Outstanding covers advances and fuel floats not yet reconciled, collected covers all counted
  // cash on delivery, and toReconcile is the unreconciled part of collected. Take counted records
  // of an open advance of 50,000, a reconciled fuel float of 20,000, and collections of 30,000
  // reconciled and 10,000 open. Outstanding is then 50,000, collected 40,000 and toReconcile
  // 10,000. Do not add the last two together, as that would count open collections twice.
  const { outstanding, collected, toReconcile } = floatTotals(rowsOf('driver_float'));
  return (
    <Card>
      <Facts
        facts={[
          { label: lang('Float outstanding', 'Fedha zilizo kwa madereva'), value: formatMoney(outstanding) },
          { label: lang('COD collected', 'COD iliyokusanywa'), value: formatMoney(collected) },
          { label: lang('COD to reconcile', 'COD ya kusuluhisha'), value: formatMoney(toReconcile) },
        ]}
      />
    </Card>
  );
}

/**
 * Each WithRecords names the types its panel reads, and the panel is passed as a function so that
 * it is not built before WithRecords calls it. A panel that starts reading another type needs that
 * type added to its list. A trip leaves the awaiting table once it has either a driver's employee
 * id or just a driver's name, so a driver entered by name alone is enough. A trip without a
 * priority is shown as normal.
 */
export function View() {
  return (
    <Screen title={lang('Dispatch board', 'Ubao wa upangaji')} mainAction={newAction('trip', label('trip'))}>
      <WithRecords types={['trip', 'vehicle']}>{() => <Board />}</WithRecords>
      <RegisterList<'trip'>
        type="trip"
        heading={lang('Awaiting assignment', 'Zinazosubiri dereva')}
        rows={(trips) => trips.filter(isUnassigned)}
        search={false}
        filters={[]}
        emptyAction={false}
        empty={lang(
          'All active trips have a driver assigned. Open a trip to set the driver/vehicle and SLA.',
          'Safari zote zina dereva. Fungua safari ili kuweka dereva, gari na ahadi.',
        )}
        columns={[
          ...tripColumns(),
          textColumn(lang('Priority', 'Kipaumbele'), (trip) => label(trip.priority ?? 'normal')),
          dateColumn(lang('Promised', 'Ahadi'), (trip) => trip.promisedAt, { withTime: true, phone: 'double' }),
        ]}
      />
      <RegisterList<'vehicle'>
        type="vehicle"
        heading={lang('Free vehicles', 'Magari yaliyo huru')}
        rows={(vehicles) => vehicles.filter(isFree).slice(0, 12)}
        search={false}
        emptyAction={false}
        empty={lang('No free vehicles right now.', 'Hakuna gari lililo huru kwa sasa.')}
        columns={[
          textColumn(label('vehicle'), (vehicle) => vehicle.plateNumber, { strong: true }),
          textColumn(WORDS.type(), (vehicle) => label(vehicle.vehicleType)),
          textColumn(label('driver'), (vehicle) => vehicle.currentDriverName),
        ]}
      />
      <RegisterList<'driver_float'>
        type="driver_float"
        needs={['trip']}
        heading={lang('Driver float & COD reconciliation', 'Usuluhisho wa fedha za madereva na COD')}
        search={lang('Search trip, customer, driver…', 'Tafuta safari, mteja, dereva…')}
        buttons={[newAction('driverFloat', lang('Float / COD', 'Fedha / COD'))]}
        empty={lang(
          'No driver floats yet. Disburse mobile-money advances/fuel floats and reconcile cash-on-delivery against trips.',
          'Bado hakuna fedha za madereva. Toa malipo ya awali au fedha za mafuta, na usuluhishe COD kwa kila safari.',
        )}
        columns={[
          textColumn(WORDS.type(), (float) => label(float.floatType), { detail: (float) => float.reference }),
          driverColumn(),
          textColumn(label('trip'), (float) => tripNumber(float.tripId)),
          amountColumn(WORDS.amount(), (float) => float.amount),
          textColumn(WORDS.method(), (float) => dotted(label(float.method), label(float.provider))),
          statusColumn(),
        ]}
      />
      <WithRecords types={['driver_float']}>{() => rowsOf('driver_float').length > 0 && <FloatTotals />}</WithRecords>
    </Screen>
  );
}
