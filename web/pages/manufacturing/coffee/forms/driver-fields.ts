/*
 * Offers drivers and vehicle registrations for a form, drawn from the fleet and from the plant's
 * own records. Both sources become entries of one shape, from which `drivers` and `vehicles` are
 * computed, so the suggestions follow either source when it changes. Picking or registering a
 * driver goes through `withVehicle`, which brings the registration along. A form that uses
 * `driverFields` should wait for `driverLists`.
 */
import { computed } from '@preact/signals';
import { detailText } from '#contract/manufacturing/action.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { textOptions } from '../../forms/common-fields.ts';
import { fillIn } from '../../forms/form-details.ts';
import type { FormField, Typed } from '../../forms/plain-form.ts';
import { openDriverDialog } from '../../shared-mode/driver-dialog.tsx';
import { fleetSlot } from '../../shared-mode/fleet-slot.ts';
import { mayRecord } from '../frame/works.ts';

const ownDrivers = readFrom(['coffee-driver', 'coffee-weighbridge'], (records) =>
  records.map(({ actionType, details }) => {
    const plate = detailText(details, 'Vehicle reg');
    // Only a driver's own record ties a plate to the driver. A weighbridge record leaves `vehicle`
    // empty, so picking that name brings no registration, but its `plate` still feeds the vehicle
    // list.
    const vehicle = actionType === 'coffee-driver' ? plate : '';
    return {
      value: detailText(details, 'Driver name', 'Driver'),
      sub: vehicle || detailText(details, 'Phone'),
      vehicle,
      plate,
    };
  }),
);

/** A fleet that does not answer leaves the plant's own records. */
const fleet = createResource(async () => succeed(await fleetSlot.peek()?.load()));

export const driverLists = joined([ownDrivers, fleet], () => true);

/**
 * The order matters: `drivers` keeps the first entry of each name, so a fleet entry hides the
 * plant's record of the same driver.
 */
const entries = computed(() => [
  ...(fleetSlot.value?.drivers() ?? []).map(
    ({ fullName = '', defaultPlateNumber: plate = '', phone, transporterName }) => ({
      value: fullName,
      sub: plate || phone || transporterName,
      vehicle: plate,
      plate,
    }),
  ),
  ...(ownDrivers.data ?? []),
]);

/** The fleet's first. Names that differ only in case are one driver. */
export const drivers = computed(() =>
  [...Map.groupBy(entries.value, ({ value }) => nameKey(value)).values()].flatMap(([first]) =>
    first?.value ? { ...first, label: first.value } : [],
  ),
);

/**
 * Built from `entries` and not from `drivers`, so the plates of entries dropped as repeated names
 * are still offered.
 */
const vehicles = computed(() =>
  textOptions([
    ...(fleetSlot.value?.vehicles() ?? []).map(({ plateNumber }) => plateNumber),
    ...entries.value.map(({ plate }) => plate),
  ]),
);

/** A registration that was typed is never overwritten; the one that another driver brought is. */
export function withVehicle(typed: Typed, driver: string, plate?: string): Typed {
  // A plate handed in wins over the list, which need not hold a driver registered a moment ago.
  // The lookup wants the exact name, as a picked option gives it.
  const vehicle = plate || drivers.value.find(({ value }) => value === driver)?.vehicle;
  return { Driver: driver, ...fillIn(typed, 'Driver', { 'Vehicle reg': vehicle ?? '' }) };
}

export function driverFields(typed: Typed, required: boolean): FormField[] {
  async function register(name: string): Promise<Typed | undefined> {
    const driver = await openDriverDialog(name);
    // A dialog that gives no driver yields `undefined`, so nothing is filled in.
    return driver && withVehicle(typed, driver.name, driver.vehicle);
  }
  return [
    {
      key: 'Driver',
      sw: 'Dereva',
      kind: 'suggest',
      required,
      options: drivers.value,
      ofPeople: true,
      placeholder: lang('Search a registered driver, or type/add new…', 'Tafuta dereva, au andika/ongeza mpya…'),
      onPick: (name) => withVehicle(typed, name),
      create: mayRecord('coffee-driver') || fleet.data ? register : undefined,
    },
    { key: 'Vehicle reg', sw: 'Namba ya gari', kind: 'suggest', options: vehicles.value, placeholder: 'T123 ABC' },
  ];
}
