/*
 * Builds the entry forms for trips, proofs of delivery and driver floats, and the pick handlers
 * that carry a driver or a vehicle from one field to others. Each form is a function of the record
 * it was opened with, so a stored record and a new one can get different fields. Picking a vehicle
 * or a trip runs a handler that writes several form values together and respects a driver who was
 * named by hand. Those handlers keep state in closures, so each opened form needs its own. The
 * driver handler for vehicles and the plain trip picker are exported for other forms.
 */
import { today } from '#contract/calendar-day.ts';
import { hasStatus, isUnfinished, parseLines, tripExpenseParts } from '#contract/fleet/fleet-rules.ts';
import { numberIn, type RecordOf, STATUS_FLOW, textIn } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { createFillIn } from '#ui/form/fill-in.ts';
import { SignaturePad } from '#widgets/signature-pad.tsx';
import {
  choice,
  day,
  heading,
  lines,
  longText,
  moment,
  money,
  notes,
  number,
  text,
  textHandle,
  worded,
} from '../../forms/fields.tsx';
import { files } from '../../forms/files-field.tsx';
import type { FormField, Forms, OpenForm } from '../../forms/form-spec.ts';
import { customer } from '../../forms/other-module-pickers.tsx';
import { driver, pick, vehicle } from '../../forms/pickers.tsx';
import { label } from '../../register/display.ts';
import { incomeLabel } from '../../register/earnings.ts';
import { findRecord, vehiclePlate } from '../../register/records.ts';
import { BOOKED } from '../booked-costs.ts';

type Driven = Pick<RecordOf<'trip'>, 'driverEmployeeId' | 'driverName'>;

/** For one form: a trip brings its driver along, unless somebody else was named. `filled` came with an earlier pick. */
function takeDriverOfTrip(filled?: string) {
  // One fill-in belongs to one opened form, because it has to know whether the driver name came
  // from a pick or from the user. Sharing it between forms would mix up their histories.
  const fillIn = createFillIn<string>({ filled });
  return ({ driverEmployeeId = '', driverName = '' }: Driven, form: OpenForm): void => {
    fillIn(textHandle(form, 'driverName'), driverName);
    // The fill-in may have left another name standing, so the id follows only when the field now
    // reads this driver's name. Without the check, a name typed by hand could be saved with the id
    // of the vehicle's driver. It must run after the fill-in.
    if (form.values.driverName === driverName) form.set({ driverEmployeeId });
  };
}

/** The same for a vehicle, which also lets go of another vehicle's trip: that one would bear the cost. */
export function takeDriver(filled?: string) {
  const take = takeDriverOfTrip(filled);
  return (vehicle: RecordOf<'vehicle'>, form: OpenForm): void => {
    // A vehicle calls its driver fields by other names than a trip does, so they are mapped before
    // the shared handler sees them.
    take({ driverEmployeeId: vehicle.currentDriverEmployeeId, driverName: vehicle.currentDriverName }, form);
    const trip = findRecord('trip', textIn(form.values, 'tripId'));
    // A trip that names no vehicle yet is kept, since it contradicts nothing. Only a trip that is
    // tied to a different vehicle is emptied from the form.
    if (trip?.vehicleId && trip.vehicleId !== vehicle.vehicleId) form.set({ tripId: '' });
  };
}

/** Whether a vehicle takes over a trip that has begun with the mileage of another. */
function takesOver(opened: object, vehicleId: string): boolean {
  const first = textIn(opened, 'vehicleId');
  // Three things must hold in the record as it was opened: it is a stored trip, it had a vehicle,
  // and it had a starting mileage other than zero. A new trip therefore never counts as begun.
  const hasBegun = Boolean(textIn(opened, 'tripId') && first && numberIn(opened, 'startingMileage'));
  // With vehicle A stored at 120,000 km on an unfinished trip, picking B gives true, while picking
  // A again or having no vehicle gives false. The comparison is with the opened record, not with
  // the previous pick.
  return hasBegun && isUnfinished(opened) && vehicleId !== '' && vehicleId !== first;
}

/** The vehicle that takes over starts at its own mileage. Choosing the first again brings back what that one read. */
function takeDriverAndMileage(opened: object) {
  // On a new trip, a driver name that is there at opening counts as filled in by an earlier pick.
  // On a stored trip it is not passed on as such, so the driver saved with the trip is treated as
  // somebody who was named.
  const take = takeDriver(textIn(opened, 'tripId') ? undefined : textIn(opened, 'driverName'));
  const stored = numberIn(opened, 'startingMileage');
  // Remembers the outcome of the last pick in this form, so that a return to the first vehicle can
  // be told from picking it without having left it.
  let wasTakenOver = false;
  return (vehicle: RecordOf<'vehicle'>, form: OpenForm): void => {
    take(vehicle, form);
    const isTakenOver = takesOver(opened, vehicle.vehicleId);
    // The field is emptied only while it still shows the first vehicle's reading. With 120,000
    // stored, a field reading 120,000 is cleared for the new vehicle, but a typed 45,300 stays.
    if (isTakenOver && form.values.startingMileage === stored) form.set({ startingMileage: null });
    // Runs only on the way back from a takeover. If it ran on every pick of the first vehicle, it
    // would overwrite a correction typed into the starting mileage.
    if (wasTakenOver && !isTakenOver) form.set({ startingMileage: stored });
    // Has to come last, because the line above still needs the outcome of the previous pick.
    wasTakenOver = isTakenOver;
  };
}

function startingMileage(opened: object): FormField {
  const askFor = (plate: string) =>
    lang(`What ${plate} read when it took over this trip.`, `Kilomita za ${plate} ilipochukua safari hii.`);
  // The field is worked out from the current values, so the hint can follow the vehicle choice. It
  // names the plate of the vehicle taking over and is absent when there is no takeover.
  return worded(opened, (values) => {
    const vehicleId = textIn(values, 'vehicleId');
    return number('startingMileage', lang('Starting mileage', 'Kilomita za kuanzia'), {
      suffix: 'km',
      hint: takesOver(opened, vehicleId) && askFor(vehiclePlate(vehicleId)),
    });
  });
}

/** What a driver collected pays the invoice of its trip. An entry that is settled already stays as it is. */
function tripOfFloat(opened: object): FormField {
  // The driver's name counts as filled in only when a trip came along with it. A name that arrived
  // without a trip was not taken from one.
  const onPick = takeDriverOfTrip(textIn(opened, 'tripId') && textIn(opened, 'driverName'));
  const isOpen = !hasStatus(opened, 'reconciled', 'cancelled');
  return worded(opened, (values) => {
    const isCollected = textIn(values, 'floatType') === 'cod_collection';
    const hint = lang(
      'For cash from several trips, make one entry for each.',
      'Kwa fedha za safari kadhaa, weka ingizo moja kwa kila safari.',
    );
    // The trip is compulsory only for a `cod_collection` entry that is neither reconciled nor
    // cancelled. The hint depends on the type alone, so it also shows on a settled collection.
    return pick('tripId', label('trip'), 'trip', {
      onPick,
      required: isOpen && isCollected,
      hint: isCollected && hint,
    });
  });
}

/**
 * Has no pick handler, so choosing a trip here leaves the driver and the other fields alone.
 */
export const tripPicker = (required = false) => pick('tripId', label('trip'), 'trip', { required });

/**
 * Written out as a field of its own: `load` takes the stored reference from the record, and `draw`
 * hands the pad a handle on that same form value.
 */
const signature = (): FormField => ({
  load: (record) => ({ signatureRef: textIn(record, 'signatureRef') }),
  draw: (form) => <SignaturePad label={lang('Signature', 'Sahihi')} field={textHandle(form, 'signatureRef')} />,
});

/**
 * A coordinate that was not typed is left out of the stop instead of being stored as zero. A line
 * with only `Dodoma` gives a stop with just a name, while `Kibaha | -6.77 | 38.92` gives the name
 * with both numbers. A typed `0` is kept, being text that is not empty.
 */
function parseStops(typed: string) {
  return parseLines(typed, ['name', 'lat', 'lng']).map(({ name, lat, lng }) => ({
    name,
    ...(lat && { lat: Number(lat) }),
    ...(lng && { lng: Number(lng) }),
  }));
}

export const tripForms: Forms = {
  // A status is asked for only when the trip is new. The vehicle's pick handler is created once
  // per call with the opened record, which is what its takeover test compares against.
  trip: (opened) => ({
    title: lang('New trip', 'Safari mpya'),
    fields: [
      customer(),
      day('tripDate', lang('Trip date', 'Tarehe ya safari'), { initial: today() }),
      vehicle({ onPick: takeDriverAndMileage(opened) }),
      driver({ hint: undefined }),
      text('origin', lang('Origin', 'Inatoka')),
      text('destination', lang('Destination', 'Inakwenda')),
      longText('cargoDetails', lang('Cargo', 'Mzigo')),
      choice('priority', lang('Priority', 'Kipaumbele'), ['normal', 'low', 'high', 'urgent']),
      !textIn(opened, 'tripId') && choice('status', WORDS.status(), STATUS_FLOW.trip ?? [], { initial: 'scheduled' }),
      heading(lang('Income and costs', 'Mapato na gharama')),
      worded(opened, (values) => money('incomeAmount', incomeLabel(values))),
      money('driverAllowanceAmount', lang('Driver allowance', 'Posho ya dereva')),
      money('nightAllowanceAmount', lang('Night allowance', 'Posho ya kulala')),
      money('otherTripExpenseAmount', lang('Other trip expense', 'Gharama nyingine za safari')),
      money('expenseAmount', lang('Total trip expense', 'Jumla ya gharama za safari'), {
        hint: BOOKED.onceCompleted(),
      }),
      heading(lang('Route and timing', 'Njia na muda')),
      startingMileage(opened),
      number('endingMileage', lang('Ending mileage', 'Kilomita za mwisho'), { suffix: 'km' }),
      number('routeDistanceKm', lang('Route distance', 'Umbali wa njia'), { suffix: 'km' }),
      moment('promisedAt', lang('Promised delivery', 'Ahadi ya kufikisha')),
      moment('etaAt', lang('Expected arrival', 'Inatarajiwa kufika')),
      moment('deliveredAt', lang('Delivered', 'Ilifikishwa')),
      lines('stops', lang('Route stops', 'Vituo vya njiani'), {
        hint: lang(
          'One stop on each line: name | latitude | longitude. A large town needs only its name.',
          'Kituo kimoja kila mstari: jina | latitudo | longitudo. Mji mkubwa unahitaji jina tu.',
        ),
        // The counterpart of `parseStops`. Empty parts are dropped before joining, so a stop with
        // only a name shows as that name without trailing bars.
        write: (stop) =>
          ['name', 'lat', 'lng']
            .map((part) => textIn(stop, part))
            .filter(Boolean)
            .join(' | '),
        parse: parseStops,
      }),
      notes(),
    ],
    // A sum of zero becomes null, which leaves the total empty rather than showing a cost of zero.
    automatic: (values) => ({ expenseAmount: tripExpenseParts(values) || null }),
    // The destination is demanded only when origin, customer and vehicle are empty too; any one of
    // the four is enough. An ending mileage of null is not compared, and one equal to the starting
    // mileage passes: with a start of 120,000, an end of 119,900 is refused and 120,000 is
    // accepted.
    validate: (values) => ({
      destination:
        !['destination', 'origin', 'customerName', 'vehicleId'].some((name) => textIn(values, name)) &&
        lang('Say where the trip goes.', 'Andika safari inakwenda wapi.'),
      endingMileage:
        values.endingMileage !== null &&
        numberIn(values, 'endingMileage') < numberIn(values, 'startingMileage') &&
        lang('The ending mileage is below the starting mileage.', 'Kilomita za mwisho ni chini ya za kuanzia.'),
    }),
  }),
  // The delivery time starts at the moment the form is built, which is why the form has to be a
  // function and not a fixed object.
  pod: () => ({
    title: lang('New proof of delivery', 'Uthibitisho mpya wa kufikisha'),
    fields: [
      tripPicker(true),
      text('recipientName', lang('Received by', 'Aliyepokea'), { required: true }),
      moment('deliveredAt', lang('Delivered', 'Ilifikishwa'), { initial: new Date().toISOString() }),
      files('photoRefs', lang('Photos', 'Picha')),
      signature(),
      notes(),
    ],
  }),
  // Amount and driver are always required here, while the trip depends on the chosen type. The
  // first status is offered only for a new entry; `reconciled` and `cancelled`, which
  // `tripOfFloat` checks for, are not among its choices.
  driverFloat: (opened) => ({
    title: lang('New float / COD', 'Fedha mpya za dereva / COD'),
    fields: [
      choice('floatType', WORDS.type(), ['advance', 'fuel_float', 'cod_collection', 'reconciliation']),
      money('amount', WORDS.amount(), { required: true, min: 1 }),
      driver({ required: true, hint: undefined }),
      tripOfFloat(opened),
      choice('method', WORDS.method(), ['mobile_money', 'cash', 'bank']),
      choice('provider', lang('Provider', 'Mtoa huduma'), ['', 'mpesa', 'tigo_pesa', 'airtel_money', 'halopesa']),
      text('reference', WORDS.reference()),
      day('entryDate', WORDS.date(), { initial: today(), also: ['paidAt'] }),
      !textIn(opened, 'driverFloatId') && choice('status', WORDS.status(), ['requested', 'disbursed', 'collected']),
      notes(),
    ],
  }),
};
