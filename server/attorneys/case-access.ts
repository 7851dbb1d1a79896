import type { Matter } from '#contract/attorneys/matter.ts';
import type { TokenGrant } from '#server/platform/company/tokens.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuseAsMissing, type Stored, type Where } from '#server/platform/store/collection.ts';
import { ethicalWalls, matters } from './firm-records.ts';

interface MaybeOfCase {
  matterId?: string | undefined;
}

/** The cases behind this member's ethical walls, and behind those of whoever looks through their portal. */
export function walledCases(context: TenantContext & { grant?: TokenGrant }): string[] {
  const readers = [context.userId, context.grant?.openedBy].flatMap((userId) => userId ?? []);
  if (readers.length === 0) return [];
  return ethicalWalls.list(context, { userId: { in: readers } }).map(({ matterId }) => matterId);
}

/** Whether a record is on this member's side of every ethical wall: `rows.filter(inSight(context))`. */
export function inSight(context: TenantContext): (record: MaybeOfCase) => boolean {
  const hidden = new Set(walledCases(context));
  return ({ matterId = '' }) => !hidden.has(matterId);
}

export function visibleMatters(context: TenantContext, where?: Where<Matter>): Stored<Matter>[] {
  return matters.list(context, where).filter(inSight(context));
}

/** A case behind a wall is refused just as one that does not exist. */
export function getMatter(context: TenantContext, matterId: string): Stored<Matter> {
  return inSight(context)({ matterId }) ? matters.get(context, matterId) : refuseAsMissing('matter');
}

export function namedMatter(context: TenantContext & { params: { matterId: string } }): Stored<Matter> {
  return getMatter(context, context.params.matterId);
}

/** Hands back a record of a case, unless the case is behind a wall. */
export function requireInSight<Row extends MaybeOfCase>(context: TenantContext, record: Row): Row {
  return inSight(context)(record) ? record : refuseAsMissing('matter');
}

export function withCaseNames<Row extends MaybeOfCase>(context: TenantContext, record: Row) {
  const matter = matters.find(context, record.matterId);
  return { ...record, matterNo: matter?.matterNo, matterTitle: matter?.title };
}
