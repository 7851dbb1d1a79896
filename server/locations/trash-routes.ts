/*
 * Moves a branch or shop to the trash, shows what is there and restores it. Preview and deletion
 * work from the same plan of what goes and where it may go, so a destination is checked against
 * the state of the moment. A deletion first moves the contents and then keeps the `Move` in the
 * trash entry. A restore opens the location again and undoes that move if the books still allow
 * it. Expired entries are cleared when the trash is listed or a restore is asked for.
 */
import * as v from 'valibot';
import type { DeletePreview, LocationKind, TrashEntry } from '#contract/company/location-trash.ts';
import { activeLocations } from '#contract/company/location.ts';
import { trashDaysLeft } from '#contract/trash-days.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { branches, warehouses } from '#server/platform/company/locations.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection, type Stored } from '#server/platform/store/collection.ts';
import { validate } from '#server/platform/validate.ts';
import { requireUnusedBranchName } from './branch-routes.ts';
import { canReturn, type Move, moveContents, returnContents, summarise } from './move-contents.ts';
import { keepStaffInBranch, keepStaffInShop, keepStaffOfAll } from './staff-scope.ts';

interface TrashRecord {
  trashId: string;
  locationId: string;
  /**
   * Fixed at the time of deletion, so the entry keeps the names that held then.
   */
  shown: Omit<TrashEntry, 'trashId' | 'deletedAt'>;
  move: Move;
}

const trash = defineCollection<TrashRecord, 'trashId'>({
  name: 'location-trash',
  module: 'tenant',
  noun: 'trash entry',
  idField: 'trashId',
  inBackups: false,
});

const kindOfLocation = v.picklist(['branch', 'warehouse']);

const activeShops = (context: TenantContext, branchId: string) =>
  activeLocations(warehouses.list(context, { branchId }));

function planForBranch(context: TenantContext, branchId: string) {
  const { name, isHq } = branches.get(context, branchId);
  if (isHq)
    refuse(409, 'cannot_delete_hq_branch', ['The head office cannot be deleted.', 'Makao makuu hayawezi kufutwa.']);
  const others = activeLocations(branches.list(context)).filter((other) => other.branchId !== branchId);
  // Closed shops of the branch go with it, but only active ones are offered as destinations.
  // Without another active branch the list is empty, and a deletion finds no receiver.
  return {
    shown: { name },
    origin: { branchId, warehouseIds: warehouses.list(context, { branchId }).map(({ warehouseId }) => warehouseId) },
    destinations: others.map((other) => ({ branchId: other.branchId, shops: activeShops(context, other.branchId) })),
  };
}

/** A shop's records stay in its branch, where they are booked. */
function planForShop(context: TenantContext, warehouseId: string) {
  const { name, kind, branchId } = warehouses.get(context, warehouseId);
  // The shop itself is not counted, so a closed shop can be deleted as well, as long as an active
  // one remains.
  const shops = activeShops(context, branchId).filter((other) => other.warehouseId !== warehouseId);
  if (shops.length === 0)
    refuse(409, 'cannot_delete_last_warehouse', [
      'A branch needs one active shop or warehouse.',
      'Tawi linahitaji duka au ghala moja lililo hai.',
    ]);
  return {
    shown: { name, shopKind: kind, branchName: branches.get(context, branchId).name },
    origin: { warehouseIds: [warehouseId] },
    destinations: [{ branchId, shops }],
  };
}

const planFor = (context: TenantContext, kind: LocationKind, id: string) =>
  kind === 'branch' ? planForBranch(context, id) : planForShop(context, id);

/**
 * `dataReturns` is worked out each time and not stored, because selling the moved goods can turn
 * it from true to false.
 */
function describe(context: TenantContext, { trashId, createdAt, shown, move }: Stored<TrashRecord>): TrashEntry {
  return { ...shown, trashId, deletedAt: createdAt, dataReturns: canReturn(context, move) };
}

function purgeExpired(context: TenantContext): void {
  for (const { trashId, createdAt, move } of trash.list(context)) {
    if (trashDaysLeft(createdAt) > 0) continue;
    const { branchId, warehouseIds } = move.origin;
    // What is no longer in the trash is skipped, so a location is not removed twice.
    for (const id of warehouseIds) if (warehouses.findInTrash(context, id)) warehouses.remove(context, id);
    if (branchId && branches.findInTrash(context, branchId)) branches.remove(context, branchId);
    trash.remove(context, trashId);
  }
}

const preview = serve('GET /tenants/branches/delete-preview', { admin: true }, (context): DeletePreview => {
  const { kind, id } = validate(v.object({ kind: kindOfLocation, id: v.string() }), context.query);
  const { origin, destinations } = planFor(context, kind, id);
  // A default shop that is being deleted is not among the choices itself, so there may be nothing
  // to suggest.
  const suggested = destinations[0]?.shops.find(({ isDefault }) => isDefault);
  return { summary: summarise(context, origin), destinations, defaultDestinationWarehouseId: suggested?.warehouseId };
});

/**
 * The destinations are optional here so that a missing one is refused further on with its own code
 * and a text in both languages.
 */
const deletion = v.object({
  kind: kindOfLocation,
  locationId: v.string(),
  destinationWarehouseId: v.optional(v.string()),
  destinationBranchId: v.optional(v.string()),
});

const deleteLocation = serve('POST /tenants/branches/trash', { admin: true, body: deletion }, (context) => {
  const { kind, locationId, destinationWarehouseId, destinationBranchId } = context.body;
  const { shown, origin, destinations } = planFor(context, kind, locationId);
  if (!destinationWarehouseId || (kind === 'branch' && !destinationBranchId)) {
    refuse(400, 'destination_required', ['Choose where the records should go.', 'Chagua mahali pa kuhamishia rekodi.']);
  }
  // A shop that was closed or deleted after the preview is not in the fresh plan and is refused
  // here. When a shop is deleted the branch is not compared, as the plan holds only its own.
  const receiver =
    destinations
      .filter(({ branchId }) => kind !== 'branch' || branchId === destinationBranchId)
      .flatMap(({ shops }) => shops)
      .find(({ warehouseId }) => warehouseId === destinationWarehouseId) ??
    refuse(409, 'location_changed', [
      'The chosen destination is no longer available.',
      'Mahali ulipochagua hapapatikani tena.',
    ]);

  const { status } = kind === 'branch' ? branches.get(context, locationId) : warehouses.get(context, locationId);
  // Has to happen before the location goes, while unset access still means staff who had it. For
  // one already closed it would also include those who came since.
  if (status !== 'inactive') keepStaffOfAll(context, kind === 'branch' ? 'accessAllBranches' : 'accessAllWarehouses');
  // Counted before the move, which empties the origin.
  const summary = summarise(context, origin);
  const move = moveContents(context, origin, { branchId: receiver.branchId, warehouseId: receiver.warehouseId });
  if (kind === 'branch') branches.trash(context, locationId);
  else if (warehouses.get(context, locationId).isDefault) {
    // Passes the default on to the receiver, so the branch is not left with a default shop in the
    // trash.
    warehouses.update(context, locationId, { isDefault: false });
    warehouses.update(context, receiver.warehouseId, { isDefault: true });
  }
  for (const warehouseId of origin.warehouseIds) warehouses.trash(context, warehouseId);

  const names = {
    deletedByName: context.member.fullName,
    destinationBranchName: branches.get(context, receiver.branchId).name,
    destinationWarehouseName: receiver.name,
  };
  // The entry's `createdAt` is more than the date shown: the restore takes it as the moment after
  // which work at the destination counts as done meanwhile.
  const record = trash.insert(context, { locationId, move, shown: { ...shown, ...names, kind, summary } });
  recordAudit(context, { entityType: kind, entityId: locationId, action: 'deleted', summary: shown.name });
  return { entry: describe(context, record) };
});

/** Deletions are undone in the reverse order: a location's records may have moved on with a later one. */
function requireRestorable(context: TenantContext, { locationId, shown, move }: TrashRecord): void {
  // The plain lookups pass over what is in the trash, so a hit means that the location is in use.
  if (branches.find(context, locationId) ?? warehouses.find(context, locationId)) {
    refuse(409, 'location_already_exists', ['This location is already there.', 'Eneo hili tayari lipo hapo.']);
  }
  // The name was free for others while the branch was in the trash.
  if (shown.kind === 'branch') requireUnusedBranchName(context, shown.name);

  // The branch is looked for first, because restoring it also brings back the shops that went with
  // it. The shop is asked for only if its branch is still there.
  const goneBranch = branches.findInTrash(context, move.destination.branchId);
  const name = (goneBranch ?? warehouses.findInTrash(context, move.destination.warehouseId))?.name;
  const code = goneBranch && shown.kind === 'warehouse' ? 'restore_branch_in_trash' : 'restore_destination_in_trash';
  if (name) refuse(409, code, [`Restore "${name}" first.`, `Rejesha "${name}" kwanza.`], { name });
}

const restoreLocation = serve('POST /tenants/branches/trash/:trashId/restore', { admin: true }, (context) => {
  // Comes first, so that an entry whose days are over cannot be restored with an id from an older
  // list.
  purgeExpired(context);
  const record =
    trash.find(context, context.params.trashId) ??
    refuse(404, 'not_in_trash', ['It is no longer in the trash.', 'Haipo tena kwenye Tupio.']);
  requireRestorable(context, record);

  const { locationId, shown, move } = record;
  // The staff must be pinned while the location is still away. Once a second one is active, these
  // calls change nothing.
  if (shown.kind === 'branch') {
    keepStaffInBranch(context, 'again');
    branches.restore(context, locationId);
  } else keepStaffInShop(context, 'again');
  for (const warehouseId of move.origin.warehouseIds) warehouses.restore(context, warehouseId);
  // If this is false the location opens without its former contents, which stay at the
  // destination.
  const dataReturns = canReturn(context, move);
  if (dataReturns) returnContents(context, move, record.createdAt);
  // The entry goes in either case, so contents left behind now cannot be brought back by a second
  // restore.
  trash.remove(context, record.trashId);
  recordAudit(context, { entityType: shown.kind, entityId: locationId, action: 'restored', summary: shown.name });
  return { name: shown.name, dataReturns };
});

/**
 * Reading the list may remove locations for good, since expired entries are cleared before it is
 * shown.
 */
const listTrash = serve('GET /tenants/branches/trash', { admin: true }, (context) => {
  purgeExpired(context);
  return {
    entries: trash
      .list(context)
      .map((record) => describe(context, record))
      .toReversed(),
  };
});

export const trashRoutes = [preview, listTrash, deleteLocation, restoreLocation];
