/*
 * Runs trips from draft to delivery, together with the registers for drivers' cash, logs, events
 * and scorecards. Saving a trip first passes prepareTrip, which checks it and fills in derived
 * fields, and then afterTrip, which books its expense and brings the vehicle's status up to date.
 * Route planning and proof of delivery write their results back to the trip through changeRecord.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { requiredName } from '#contract/field-shapes.ts';
import { tripExpense } from '#contract/fleet/fleet-rules.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { planRoute } from '#server/outside/route-planner.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import type { Stored } from '#server/platform/store/collection.ts';
import { bookDriverCash, checkDriverCash } from './driver-cash.ts';
import { getRecord, requireRight } from './fleet-access.ts';
import { keepExpense, TRANSPORT_AND_FUEL } from './fleet-books.ts';
import { recordsOf } from './fleet-store.ts';
import { changeRecord, defineRegister, moveRecord } from './register.ts';
import { blockingDefect, refreshVehicleStatus } from './vehicle-status.ts';

type Trip = RecordOf<'trip'>;

function prepareTrip(context: TenantContext, trip: Trip, before: Trip | undefined) {
  // The defaults let an unfinished trip through: without an ending mileage the comparison is
  // against Infinity. A start of 120 with an end of 100 is refused.
  const { vehicleId, status, startingMileage = 0, endingMileage = Infinity } = trip;
  if (endingMileage < startingMileage)
    refuse(400, 'invalid_mileage', [
      'The ending mileage is below the starting mileage.',
      'Kilomita za mwisho ni chini ya za kuanzia.',
    ]);
  // True when the trip gets under way, or when a running trip changes vehicle. A defect reported
  // during the journey therefore doesn't stop later edits of that same trip.
  const setsOff = status === 'in_progress' && (before?.status !== status || before.vehicleId !== vehicleId);
  const defect = setsOff && vehicleId && blockingDefect(context, vehicleId);
  if (defect)
    refuse(409, 'vehicle_blocked', [
      `The vehicle may not leave until this is resolved: ${defect.title}.`,
      `Gari haliwezi kuondoka kabla hili halijatatuliwa: ${defect.title}.`,
    ]);
  // An expense of 0 is left undefined rather than stored as a zero.
  return { tripDate: trip.tripDate ?? today(), expenseAmount: tripExpense(trip) || undefined };
}

/** A trip's own costs are booked once it has been made, as a repair's are. */
function afterTrip(context: TenantContext, trip: Stored<Trip>, before: Stored<Trip> | undefined): void {
  const { tripId, tripNumber, tripDate, vehicleId, driverName = 'Driver', status } = trip;
  const plate = recordsOf('vehicle').find(context, vehicleId)?.plateNumber;
  // Called at each save with the same reference, with amount 0 unless the trip is completed, so a
  // trip that leaves that status passes 0 for what it booked before. A vehicle that isn't found
  // merely leaves the plate out of the description.
  keepExpense(
    context,
    { recordType: 'trip', recordId: tripId },
    {
      amount: status === 'completed' ? tripExpense(trip) : 0,
      description: [inBoth([`Trip ${tripNumber}`, `Safari ${tripNumber}`]), plate].filter(Boolean).join(', '),
      accountCode: TRANSPORT_AND_FUEL,
      day: tripDate,
      paidTo: driverName,
    },
  );
  // The earlier version goes along so that a vehicle which the trip no longer uses is worked out
  // again too.
  refreshVehicleStatus(context, trip, before);
}

const ofTrip = v.object({ tripId: requiredName() });

export const tripsArea = defineArea({
  modules: ['tarvolt360'],
  routes: [
    defineRegister('trip', {
      status: 'draft',
      number: ['tripNumber', 'TRP-'],
      prepare: prepareTrip,
      saved: afterTrip,
    }),
    serve(
      'POST /tarvolt360/trips/status',
      { modules: ['tarvolt360', 'manufacturing'], body: v.object({ ...ofTrip.entries, status: requiredName() }) },
      (context) => moveRecord(context, 'trip', context.body.tripId, context.body.status),
    ),
    serve('POST /tarvolt360/trips/optimize-route', { body: ofTrip }, (context) => {
      requireRight(context, 'trip', 'write');
      // Loaded for writing before the planner is asked, so a trip that the member may not change
      // costs no planning.
      const { tripId, stops = [] } = getRecord(context, 'trip', context.body.tripId, 'write');
      if (stops.length < 2)
        refuse(400, 'too_few_stops', [
          'Add at least two route stops before optimizing.',
          'Weka angalau vituo viwili kabla ya kuboresha njia.',
        ]);
      // The note is split off because it goes into the answer but not into the trip. A planner
      // that returns nothing means a stop without a usable position, and refuse ends the request
      // before anything is stored.
      const { sandboxNote, ...route } =
        planRoute(stops) ??
        refuse(422, 'unknown_stop', [
          'Give each stop its latitude and longitude.',
          'Weka latitudo na longitudo ya kila kituo.',
        ]);
      changeRecord(context, 'trip', tripId, route);
      return { ...route, sandboxNote };
    }),
    defineRegister('proof_of_delivery', {
      status: 'captured',
      prepare: (_context, { deliveredAt = now().toISOString() }) => ({ deliveredAt }),
      // The trip takes over the moment of delivery, including one that was filled in just above;
      // void drops the result of the change.
      saved: (context, { tripId, deliveredAt }) => void changeRecord(context, 'trip', tripId, { deliveredAt }),
    }),
    defineRegister('driver_float', {
      status: 'requested',
      prepare: checkDriverCash,
      saved: bookDriverCash,
    }),
    defineRegister('driver_log', { status: 'open' }),
    defineRegister('driver_event', {}),
    defineRegister('driver_scorecard', { status: 'active' }),
  ],
});
