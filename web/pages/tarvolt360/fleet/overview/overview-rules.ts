/*
 * Works out the contents of three overview cards from records already held: spending per kind, the
 * list of drivers, and the fleet's alerts. Each function reads its rows through rowsOf and returns
 * plain rows or lines, leaving the drawing and the loading to the caller. The caller therefore has
 * to ask for the record types a function reads before calling it.
 */
import { isCounted } from '#contract/fleet/fleet-rules.ts';
import { numberIn, textIn } from '#contract/fleet/record-types.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { groupByName, nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { linesOf } from '../../register/attention.tsx';
import { label } from '../../register/display.ts';
import type { Bar, RecordLine } from '../../register/panels.tsx';
import { readsMode, rowsOf, vehiclePlate } from '../../register/records.ts';
import { dtcDescribe } from '../tracking/fault-codes.ts';
import { geofenceBreaches, latestPositions } from '../tracking/tracking-rules.ts';
import { breaksPromise } from '../trips/dispatch-rules.ts';

/** Fuel that was recorded without a price has litres alone. */
function fuelRow(): Bar {
  const logs = rowsOf('fuel_log').filter(isCounted);
  const cost = sumBy(logs, (log) => log.totalCost);
  // The sum goes into the text as it is, so it is rounded first; adding decimals can leave a long
  // tail of digits.
  const litres = roundMoney(sumBy(logs, (log) => log.litres));
  const name = lang('Fuel', 'Mafuta');
  // Two logs of 40 and 25 litres without a cost give the amount 65 and the text "65 L issued". As
  // soon as one log has a cost, the row shows money and the litres are dropped.
  return cost === 0 && litres > 0
    ? { label: name, amount: litres, display: lang(`${litres} L issued`, `Lita ${litres} zimetolewa`) }
    : { label: name, amount: cost };
}

export function expenseRows(): Bar[] {
  // Only charges of these two types are costs here. The row is left out altogether for a user who
  // doesn't read the clearing mode.
  const clearingCosts = rowsOf('clearing_charge').filter(
    (charge) => isCounted(charge) && ['expense', 'disbursement'].includes(textIn(charge, 'chargeType')),
  );
  return [
    fuelRow(),
    {
      label: label('maintenance'),
      amount: sumBy(rowsOf('maintenance').filter(isCounted), (record) => record.costAmount),
    },
    {
      label: lang('Work orders', 'Maagizo ya kazi'),
      amount: sumBy(rowsOf('work_order').filter(isCounted), (order) => order.totalCostAmount),
    },
    ...(readsMode('clearing')
      ? [
          {
            label: lang('Clearing costs', 'Gharama za ugomboaji'),
            amount: sumBy(clearingCosts, (charge) => numberIn(charge, 'totalAmount')),
          },
        ]
      : []),
  ];
}

export interface RosterRow {
  name: string;
  vehicle: string;
  trips: number;
}

/**
 * Drivers with counted trips come first, then those known only as the current driver of a vehicle,
 * with 0 trips. Names are compared by nameKey, so a driver with 3 trips who is also set on a
 * vehicle keeps the one row with 3.
 */
export function driverRoster(): RosterRow[] {
  const roster = new Map<string, RosterRow>();
  for (const [name, trips] of groupByName(rowsOf('trip').filter(isCounted), (trip) => trip.driverName)) {
    // Trips without a driver name are skipped. The plate is that of the first trip in the group,
    // which need not be the vehicle the driver is set on now.
    if (name) roster.set(nameKey(name), { name, vehicle: vehiclePlate(trips[0]?.vehicleId), trips: trips.length });
  }
  for (const { currentDriverName: name, plateNumber } of rowsOf('vehicle')) {
    if (name && !roster.has(nameKey(name))) roster.set(nameKey(name), { name, vehicle: plateNumber, trips: 0 });
  }
  return [...roster.values()];
}

/**
 * Handed to the attention card together with fleetAlerts. A new record type read there has to be
 * added here as well.
 */
export const FLEET_ALERT_NEEDS = ['vehicle', 'geofence', 'vehicle_position', 'vehicle_diagnostic', 'trip'] as const;
const MOST_OF_A_KIND = 6;

export function fleetAlerts(): RecordLine[] {
  const breaches = geofenceBreaches(rowsOf('geofence'), latestPositions(rowsOf('vehicle_position')), vehiclePlate);
  // Critical by either source is enough: the severity on the record or the one known for the fault
  // code.
  const faults = linesOf(
    'vehicle_diagnostic',
    ({ status, severity, faultCode }) =>
      status === 'active' && [severity, dtcDescribe(faultCode).severity].includes('critical'),
    ({ faultCode, vehicleId, description }) =>
      `${lang('Critical fault', 'Hitilafu hatari')} ${faultCode} — ${vehiclePlate(vehicleId)} (${description || dtcDescribe(faultCode).description})`,
  );
  const promises = linesOf('trip', breaksPromise, ({ tripNumber = 'trip', customerName, vehicleId, promisedAt }) => {
    const trip = `${tripNumber} (${customerName || vehiclePlate(vehicleId)})`;
    return lang(
      `SLA breach — ${trip} promised ${formatDateTime(promisedAt)}`,
      `Ahadi imevunjwa — ${trip} iliahidiwa ${formatDateTime(promisedAt)}`,
    );
  });
  // The limit applies per kind, so many breaches can't push out the faults: 10 breaches, 2 faults
  // and 7 broken promises give 6 + 2 + 6 = 14 lines.
  return [breaches, faults, promises].flatMap((lines) => lines.slice(0, MOST_OF_A_KIND));
}
