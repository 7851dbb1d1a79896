/*
 * Gathers the names that the form pickers offer, from the fleet's register, Accounting customers,
 * suppliers and past records. The lists are computed signals, worked out again when a source that
 * they read changes. Where a list has both, registered entries come before past names, and once
 * keeps the first of equal names, so the registered line wins. Customers go another way: two with
 * the same name must both remain, told apart by their id.
 */
import { computed } from '@preact/signals';
import type { ServedCustomer } from '#contract/accounting/customer-requests.ts';
import { detailText } from '#contract/manufacturing/action.ts';
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { nameKey } from '#contract/name-key.ts';
import { dotted } from '#core/dotted.ts';
import { follow } from '#core/requests/changes.ts';
import { rowsOf } from '#core/requests/list-reply.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { actionsOf } from '#features/manufacturing-records/action-data.ts';
import { supplierName, suppliers } from '#features/suppliers/supplier-book.ts';
import type { Option } from '#ui/form/options/options.ts';
import type { FillingOption } from '../../forms/plain-form.ts';
import { fleetDrivers, fleetTanks, fleetVehicles, plateOf, tankName, type Vehicle } from '../fleet/fleet-register.ts';
import { litresText } from '../frame/figures.ts';
import { fuelTypes, headOf, ownerships } from '../frame/terms.ts';

const named = (name: string, sub?: string): FillingOption => ({ value: name, label: name, sub });

/** Each name once, whatever its case, in its first spelling. */
function once(...lists: Option[][]): Option[] {
  const byName = new Map<string, Option>();
  for (const option of lists.flat()) {
    // Blank values are skipped. The check before set keeps the earlier option, so the order of the
    // lists decides whose second line is shown.
    if (option.value && !byName.has(nameKey(option.value))) byName.set(nameKey(option.value), option);
  }
  return [...byName.values()];
}

export function pastNames(types: readonly string[], key: string, subKey = ''): Option[] {
  const records = types.flatMap((type) => actionsOf(type).data ?? []);
  return once(records.map(({ details }) => named(detailText(details, key), detailText(details, subKey))));
}

/**
 * The id is the value, so once, which compares values, keeps two customers of the same name. A
 * customer without an id falls back to the name as value.
 */
export function customerOption(customer: ServedCustomer): Option {
  const label = customer.displayName || customer.name || customer.companyName || customer.customerName || '';
  const value = customer.customerId || customer.id || label;
  return { value, label, sub: dotted(value, customer.phone || customer.email) };
}

const MOST_CUSTOMERS = 500;

/** Their values are the customers' ids. */
export const crushingCustomers = follow(
  createResource(async () =>
    mapResult(await companyData.call('GET /accounting/customers', { query: { limit: MOST_CUSTOMERS } }), (reply) =>
      once(rowsOf<ServedCustomer>(reply, 'customers', 'items').map(customerOption)),
    ),
  ),
  '/accounting/customers',
);

/**
 * False while the list is not loaded, and at 500 entries, since that is the most that was asked
 * for and more may exist. Below that, a name not in the list can be reported as unknown.
 */
export function knowsAllCustomers(): boolean {
  const { data } = crushingCustomers;
  return data !== undefined && data.length < MOST_CUSTOMERS;
}

function machineLine(machine: Vehicle): string {
  const { equipmentKind, vehicleType, ownershipType, usesFuel, burnRateLitresPerHour: rate, fuelType } = machine;
  // The flag is compared as text, so true and 'true' both count. A machine with no rate, or one
  // that uses no fuel, shows its fuel type when it has one.
  const burns = String(usesFuel) === 'true' && rate;
  const kind = equipmentKind || vehicleType || (ownershipType && ownerships.label(ownershipType));
  return dotted(kind || headOf('Equipment'), burns ? `${rate} L/hr` : fuelType && fuelTypes.label(fuelType));
}

const registered = (subOf: (vehicle: Vehicle) => string | undefined) =>
  (fleetVehicles.data ?? []).map((vehicle) => named(plateOf(vehicle), subOf(vehicle)));

const AT_THE_GATE = [TYPE.pass, TYPE.delivery];

const drivers = computed(() =>
  once(
    (fleetDrivers.data ?? []).map(({ fullName, defaultPlateNumber, phone }) =>
      named(fullName, defaultPlateNumber || phone),
    ),
    pastNames([TYPE.ticket, TYPE.pass], 'Driver', 'Vehicle'),
  ),
);

export const CUSTOMER_ID = 'Customer id';

/** Two customers may share a name, and each is offered. A past name adds those that Accounting does not know. */
const customers = computed(() => {
  const known = crushingCustomers.data ?? [];
  const names = new Set(known.map(({ label }) => nameKey(label)));
  // The option's value turns from the id into the name, which the record keeps, and the id goes
  // along as a detail to fill. Past names that match a known customer are dropped, or the same
  // customer would be offered again without an id.
  return [
    ...known.map(({ value, label, sub }) => ({ ...named(label, sub), details: { [CUSTOMER_ID]: value } })),
    ...pastNames(AT_THE_GATE, 'Customer').filter(({ value }) => !names.has(nameKey(value))),
  ];
});

/** What each picker offers, by the detail that it fills. A list that cannot be read leaves the others. */
export const PICKER_LISTS = {
  Vehicle: computed(() =>
    once(
      registered(({ ownershipType, makeModel }) => (ownershipType ? ownerships.label(ownershipType) : makeModel)),
      pastNames([TYPE.ticket, ...AT_THE_GATE], 'Vehicle'),
    ),
  ),
  Driver: drivers,
  Operator: computed(() => once(drivers.value, pastNames([TYPE.activity, TYPE.card, TYPE.run, TYPE.fuel], 'Operator'))),
  Equipment: computed(() =>
    once(registered(machineLine), pastNames([TYPE.card, TYPE.activity, TYPE.fuel], 'Equipment')),
  ),
  'Fuel tank': computed(() =>
    (fleetTanks.data ?? []).map((tank) =>
      named(tankName(tank), dotted(litresText(tank.balanceLitres ?? 0), fuelTypes.label(tank.fuelType || 'diesel'))),
    ),
  ),
  'Supplier / note': computed(() =>
    once((suppliers.data ?? []).map((vendor) => named(supplierName(vendor), vendor.phone))),
  ),
  Customer: customers,
  Transporter: computed(() => pastNames(AT_THE_GATE, 'Transporter')),
  Blaster: computed(() => pastNames([TYPE.blast], 'Blaster')),
};
