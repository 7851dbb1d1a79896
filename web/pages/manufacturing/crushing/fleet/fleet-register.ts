import type { FieldsOf, RecordOf } from '#contract/fleet/record-types.ts';
import { sumBy } from '#contract/money.ts';
import { isSameName, nameKey } from '#contract/name-key.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { type Records, reservoirLitres } from '../frame/figures.ts';

/** An older record has its plate under another name. */
export type Vehicle = RecordOf<'vehicle'> & { vehicleNumber?: string; makeModel?: string };

type Tank = RecordOf<'fuel_tank'>;

export const SOURCE_MODULE = 'manufacturing';

export const fleetDrivers = companyData.list('GET /tarvolt360/drivers', 'drivers?');

export const fleetVehicles = companyData.list('GET /tarvolt360/vehicles', 'vehicles?');

/** Only those in use. */
export const fleetTanks = follow(
  createResource(async () =>
    mapResult(await companyData.call('GET /tarvolt360/fuel-tanks'), (reply: { fuelTanks?: Tank[]; tanks?: Tank[] }) =>
      (reply.fuelTanks ?? reply.tanks ?? []).filter(({ status = 'active' }) => status === 'active'),
    ),
  ),
  '/tarvolt360',
);

/** What the tanks hold, where there are any; else what the plant's own records leave. */
export function fuelHeld(fuel: Records): number | undefined {
  // Until the tanks have answered, the records alone could tell of a shortage that there is not.
  if (fleetTanks.state.value.status === 'loading') return undefined;
  return fleetTanks.data?.length ? sumBy(fleetTanks.data, ({ balanceLitres }) => balanceLitres) : reservoirLitres(fuel);
}

/** Nothing is written to a fleet that has not answered for both its drivers and its vehicles. */
export async function isFleetLive(): Promise<boolean> {
  return (await Promise.all([fleetDrivers.load(), fleetVehicles.load()])).every(({ ok }) => ok);
}

export const plateOf = ({ plateNumber, vehicleNumber = '' }: Vehicle) => plateNumber || vehicleNumber;

const usualTankName = ({ name, tankNumber, tankId }: Tank) => name || tankNumber || tankId;

/** A record keeps only the name, so of tanks with one name each also has its number. */
export function tankName(tank: Tank): string {
  const name = usualTankName(tank);
  const isShared = fleetTanks.data?.some((other) => other.tankId !== tank.tankId && usualTankName(other) === name);
  return isShared ? `${name} (${tank.tankNumber || tank.tankId})` : name;
}

const plateKey = (plate: string) => nameKey(plate).replaceAll(/[\s-]/g, '');

export const vehicleByPlate = (plate: string): Vehicle | undefined =>
  fleetVehicles.data?.find((vehicle) => plateKey(plateOf(vehicle)) === plateKey(plate));

export function defaultTank(wanted = 'diesel'): Tank | undefined {
  const tanks = fleetTanks.data ?? [];
  return tanks.find(({ fuelType }) => isSameName(fuelType || 'diesel', wanted)) ?? tanks[0];
}

async function addVehicle(body: FieldsOf<'vehicle'>): Promise<Vehicle | undefined> {
  const added = await companyData.call('POST /tarvolt360/vehicles', { body });
  if (added.ok && added.data.vehicleId) return added.data;
  // Another page may have registered the plate meanwhile.
  await fleetVehicles.reload();
  return vehicleByPlate(body.plateNumber);
}

/** The register's vehicle with this plate, which is added as a haulier's when it is new. */
export async function ensureVehicle(plate: string): Promise<Vehicle | undefined> {
  const plateNumber = plate.trim();
  if (!plateNumber || !(await isFleetLive())) return undefined;
  return vehicleByPlate(plateNumber) ?? addVehicle({ plateNumber, ownershipType: 'third_party' });
}

type Machine = Pick<
  Vehicle,
  'ownershipType' | 'equipmentKind' | 'usesFuel' | 'fuelType' | 'burnRateLitresPerHour' | 'linkedFuelTankId'
>;

function differs(known: Vehicle, given: Machine): boolean {
  const compared = ['linkedFuelTankId', 'burnRateLitresPerHour', 'fuelType', 'equipmentKind'] as const;
  return (
    (given.usesFuel === true && String(known.usesFuel) !== 'true') ||
    compared.some((field) => given[field] && String(given[field]) !== String(known[field]))
  );
}

/** The plant with this plate, added or brought up to date. It is the company's own unless it is known as another's. */
export async function ensureEquipment(plate: string, machine: Machine): Promise<Vehicle | undefined> {
  const plateNumber = plate.trim();
  if (!plateNumber || !(await isFleetLive())) return undefined;
  const known = vehicleByPlate(plateNumber);
  const patch = {
    ownershipType: known?.ownershipType || 'own',
    ...machine,
    plateNumber,
    sourceModule: SOURCE_MODULE,
    vehicleType: machine.equipmentKind,
  };
  if (!known) return addVehicle(patch);
  if (!differs(known, machine)) return known;
  const body = { ...patch, vehicleId: known.vehicleId };
  const updated = await companyData.call('POST /tarvolt360/vehicles/update', { body, updates: true });
  return updated.ok ? updated.data : known;
}

export const fleetTrips = () => companyData.rows('GET /tarvolt360/trips', 'trips?');
