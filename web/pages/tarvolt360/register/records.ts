import { computed, type ReadonlySignal, signal, untracked } from '@preact/signals';
import { fieldsOf } from '#contract/fields.ts';
import { type FleetPermission, fleetRoles, OPEN_TO_ALL_MODES, permissionToKeep } from '#contract/fleet/fleet-roles.ts';
import {
  type Mode,
  MODE_API,
  RECORD_TYPES,
  recordId,
  type RecordOf,
  type RecordType,
  textIn,
} from '#contract/fleet/record-types.ts';
import { pickRows } from '#core/requests/call.ts';
import { announceChanges, follow } from '#core/requests/changes.ts';
import { joined, type Joined } from '#core/requests/joined.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { can, followRoles } from '#core/session/rights.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';

export const fleetData = createModuleData({ changes: { '/tarvolt360/mode-settings': [] } });

/** Empty for all offices. */
export const currentLocationId = signal('');

export function chooseLocation(locationId: string): void {
  currentLocationId.value = locationId;
  announceChanges('/tarvolt360');
}

/** The query of a request that concerns the chosen office. */
export function scoped(): { locationId: string | undefined } {
  return { locationId: currentLocationId.peek() || undefined };
}

let modeInView = (): Mode | undefined => undefined;

/** Lets the open mode read its own records at once. Those of the others wait until the member's role is known. */
export function followMode(read: () => Mode): void {
  modeInView = read;
}

interface Shelf {
  list: Resource<unknown[]>;
  byId: ReadonlySignal<Map<string, unknown>>;
}

const shelves = new Map<RecordType, Shelf>();
const companyShelves = new Map<RecordType, Shelf>();

let readsCompany = false;

/** What an inspector is told is worked out from the records of every branch and office, whichever is chosen. */
export function ofCompany<Data>(build: () => Data): Data {
  const before = readsCompany;
  readsCompany = Boolean(getActiveBranchId() || currentLocationId.value);
  try {
    return build();
  } finally {
    readsCompany = before;
  }
}

function createShelf(type: RecordType, queryOf = scoped, headers?: typeof EVERY_BRANCH): Shelf {
  const { path, list: key } = RECORD_TYPES[type];
  // Another mode's records are nobody's here: what is worked out from several modes goes on without them.
  const none: Result<unknown[]> = { ok: true, status: 200, data: [] };
  async function read(): Promise<Result<unknown[]>> {
    const isOpen = () => untracked(() => readsType(type));
    const isOfThisMode = RECORD_TYPES[type].mode === untracked(modeInView);
    if (!isOfThisMode && !OPEN_TO_ALL_MODES.has(type)) await access.load();
    if (!isOpen()) return none;
    const rows = pickRows(await fleetData.call(`GET ${path}`, { query: queryOf(), headers }), `${key}?`);
    if (rows.ok || rows.status !== 403) return rows;
    await access.load();
    return isOpen() ? rows : none;
  }
  const list = follow(createResource(read), path);
  return { list, byId: computed(() => new Map(list.data?.map((row) => [recordId(fieldsOf(row), type), row]))) };
}

const ofEveryOffice = () => ({ locationId: undefined });

function shelfOf(type: RecordType): Shelf {
  const kept = readsCompany ? companyShelves : shelves;
  const shelf = kept.get(type) ?? (readsCompany ? createShelf(type, ofEveryOffice, EVERY_BRANCH) : createShelf(type));
  kept.set(type, shelf);
  return shelf;
}

/** Those of all offices, as they are now: an edited one may belong to another than the chosen. */
export async function readRecords(type: RecordType): Promise<Result<object[]>> {
  const { path, list: key } = RECORD_TYPES[type];
  const read = pickRows(await fleetData.call(`GET ${path}`, { query: ofEveryOffice() }), `${key}?`);
  return mapResult(read, (rows: unknown[]) => rows.map(Object));
}

/** The records of a type, newest first. They are read when first shown, and again after every write. */
export function listOf<Type extends RecordType>(type: Type): Resource<RecordOf<Type>[]>;
export function listOf(type: RecordType): Resource<unknown[]> {
  return shelfOf(type).list;
}

const NONE: never[] = [];

/** Empty until loaded, so draw it under `fromRecords` or `WithRecords`, which show a failure. */
export function rowsOf<Type extends RecordType>(type: Type): RecordOf<Type>[] {
  return listOf(type).data ?? NONE;
}

export function findRecord<Type extends RecordType>(type: Type, id: string | undefined): RecordOf<Type> | undefined;
export function findRecord(type: RecordType, id: string | undefined): unknown {
  return id ? shelfOf(type).byId.value.get(id) : undefined;
}

/** What is worked out from these types' `rowsOf`, once all have loaded. It can do without the `extras`. */
export function fromRecords<Data>(
  types: readonly RecordType[],
  build: () => Data,
  extras: readonly RecordType[] = [],
): Joined<Data> {
  const listsOf = (some: readonly RecordType[]) => some.map((type) => shelfOf(type).list);
  return joined(listsOf(types), build, listsOf(extras));
}

/** Reads again whatever is on screen and older than this, so that colleagues' work shows. */
export function renewRecords(maxAgeMs: number): void {
  for (const { list } of [...shelves.values(), ...companyShelves.values()]) list.renew(maxAgeMs);
}

/** The vehicles of all offices, read only when a record of the chosen office names one of another. */
const everyVehicle = createShelf('vehicle', ofEveryOffice);

export function findVehicle(id: string | undefined): RecordOf<'vehicle'> | undefined;
export function findVehicle(id: string | undefined): unknown {
  const here = findRecord('vehicle', id);
  return here ?? (id && currentLocationId.value ? everyVehicle.byId.value.get(id) : undefined);
}

export const vehiclePlate = (id: string | undefined) => findVehicle(id)?.plateNumber ?? '';
export const tripNumber = (id: string | undefined) => textIn(findRecord('trip', id), 'tripNumber');
export const bookingNumber = (id: string | undefined) => textIn(findRecord('rental_booking', id), 'bookingNumber');

export const moduleLinks = fleetData.list('GET /tarvolt360/integration-refs', 'integrationRefs?');

/** Whether a record has an invoice that was not voided since. Load `moduleLinks` first. */
export const isInvoiced = (id: string): boolean =>
  moduleLinks.data?.some(
    ({ recordId: linkedId, targetModule, targetType, status }) =>
      linkedId === id && targetModule === 'accounting' && targetType === 'invoice' && status !== 'void',
  ) ?? false;

export const access = fleetData.resource('GET /tarvolt360/roles');

followRoles(fleetRoles, () => ({ permissions: access.data?.permissions }));

/** Whether the member's role opens the records of a mode. True while that is unknown. */
export const readsMode = (mode: Mode) => access.data?.modes?.includes(mode) ?? true;
const readsType = (type: RecordType) => OPEN_TO_ALL_MODES.has(type) || readsMode(RECORD_TYPES[type].mode);

export const may = (permission: FleetPermission) => can(fleetRoles.right(permission));
export const mayKeep = (type: RecordType) => may(permissionToKeep(type));

/** False once the member is known to hold no right here, as when their only role was suspended. */
export const mayEnter = () => access.data?.permissions?.length !== 0;

const settingsFor = (mode: Mode) =>
  fleetData.resource('GET /tarvolt360/mode-settings', { query: { mode: MODE_API[mode] } });

export const modeSettings = {
  fleet: settingsFor('fleet'),
  clearing: settingsFor('clearing'),
  rental: settingsFor('rental'),
  sales: settingsFor('sales'),
};

/** The stored setting, else the fallback, as also while the settings load. */
export function settingValue(mode: Mode, key: string, fallback: number): number;
export function settingValue(mode: Mode, key: string, fallback: boolean): boolean;
export function settingValue(mode: Mode, key: string, fallback: string): string;
export function settingValue(mode: Mode, key: string, fallback: unknown): unknown {
  const stored = modeSettings[mode].data?.settings?.[key];
  return typeof stored === typeof fallback ? stored : fallback;
}
