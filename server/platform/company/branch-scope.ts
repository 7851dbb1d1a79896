import type { Warehouse } from '#contract/company/location.ts';
import type { Member } from '#contract/company/member.ts';
import type { MemberContext } from '../context.ts';
import { portionsOf } from '../long-list.ts';
import { refuse } from '../refuse.ts';
import { refuseAsMissing, type Collection, type ListOptionsOf, type Stored, type Where } from '../store/collection.ts';
import type { Page } from '../store/query.ts';
import { branches } from './locations.ts';

export function mayUseBranch(member: Member, branchId: string): boolean {
  return member.accessAllBranches !== false || (member.branchIds ?? []).includes(branchId);
}

export function mayUseWarehouse(member: Member, place: Pick<Warehouse, 'branchId' | 'warehouseId'>): boolean {
  if (!mayUseBranch(member, place.branchId)) return false;
  return member.accessAllWarehouses !== false || (member.warehouseIds ?? []).includes(place.warehouseId);
}

/** The branch that a write names, checked against the member's scope; the home branch when it names none. */
export function requireBranch(context: MemberContext, requested?: string | null): string {
  const { branchId } = branches.get(context, requested || context.homeBranchId);
  if (!mayUseBranch(context.member, branchId))
    refuse(403, 'branch_forbidden', ['You do not have access to this branch.', 'Huna ruhusa ya tawi hili.']);
  return branchId;
}

/**
 * The branches that a list or a report covers: the one asked for, else the active one, else all of
 * the member's (`all` skips the active one). `undefined` stands for the whole company.
 */
export function branchesInView(context: MemberContext, requested?: string): string[] | undefined {
  const chosen = requested || context.activeBranchId;
  if (chosen && chosen !== 'all') return [requireBranch(context, chosen)];
  return context.member.accessAllBranches === false ? (context.member.branchIds ?? []) : undefined;
}

export function branchOf(record: object): string | undefined {
  return 'branchId' in record && typeof record.branchId === 'string' ? record.branchId : undefined;
}

/** Keeps the records of the branches in view, and those that belong to no branch. */
export function inView<Row extends object>(context: MemberContext, records: Row[], requestedBranchId?: string): Row[] {
  const branchIds = branchesInView(context, requestedBranchId);
  if (!branchIds) return records;
  return records.filter((record) => {
    const branchId = branchOf(record);
    return !branchId || branchIds.includes(branchId);
  });
}

/** Records as this member may see them, in place of those that a module keeps from them. */
export function veiled<Row extends object, Id extends string>(
  context: MemberContext,
  collection: Collection<Row, Id>,
  records: Stored<Row>[],
): Stored<Row>[] {
  return collection.veil ? records.map(collection.veil(context)) : records;
}

interface ViewOptions<Row> extends Omit<ListOptionsOf<Row>, 'branchIds'> {
  /** The branch that the request asks for, in place of the active one. */
  branchId?: string | undefined;
}

/** A collection's records as this member sees them in the active branch. */
export function listInView<Row extends object, Id extends string>(
  context: MemberContext,
  collection: Collection<Row, Id>,
  where: Where<Row> = {},
  { branchId, ...options }: ViewOptions<Row> = {},
): Stored<Row>[] {
  const branchIds = collection.byBranch ? branchesInView(context, branchId) : undefined;
  return veiled(context, collection, collection.list(context, where, { ...options, branchIds }));
}

/** One page of `listInView`, with the total: `pageInView(context, trips, { status }, pagingOf(context.query))`. */
export function pageInView<Row extends object, Id extends string>(
  context: MemberContext,
  collection: Collection<Row, Id>,
  where: Where<Row>,
  { branchId, ...options }: ViewOptions<Row>,
): Page<Stored<Row>> {
  const branchIds = collection.byBranch ? branchesInView(context, branchId) : undefined;
  const page = collection.page(context, where, { ...options, branchIds });
  return { ...page, rows: veiled(context, collection, page.rows) };
}

/** All of `listInView` for a `LongList`, with the number of its records. */
export function portionsInView<Row extends object, Id extends string>(
  context: MemberContext,
  collection: Collection<Row, Id>,
  where: Where<Row>,
  { branchId, ...options }: ViewOptions<Row>,
): { total: number; portions: () => Generator<readonly Stored<Row>[]> } {
  const branchIds = collection.byBranch ? branchesInView(context, branchId) : undefined;
  const places = collection.places(context, where, { ...options, branchIds });
  const read = (some: number[]) => veiled(context, collection, collection.at(context, some));
  return { total: places.length, portions: () => portionsOf(places, read) };
}

export function isInScope(member: Member, record: object): boolean {
  const branchId = branchOf(record);
  return !branchId || mayUseBranch(member, branchId);
}

/** Hands back a record, unless its branch or its module closes it to the member. */
export function requireOpen<Row extends object, Id extends string>(
  context: MemberContext,
  collection: Collection<Row, Id>,
  record: Stored<Row> | undefined,
): Stored<Row> {
  const isOpen =
    record &&
    (!collection.byBranch || isInScope(context.member, record)) &&
    (!collection.veil || collection.veil(context)(record) === record);
  return isOpen ? record : refuseAsMissing(collection.noun);
}

/** Like the collection's `get`, but a record that is closed to the member does not exist. */
export function getInScope<Row extends object, Id extends string>(
  context: MemberContext,
  collection: Collection<Row, Id>,
  id: string,
): Stored<Row> {
  return requireOpen(context, collection, collection.get(context, id));
}
