import { normalKey } from '#contract/auth/role-access.ts';
import { type FleetRole, fleetRoles, permissionToKeep } from '#contract/fleet/fleet-roles.ts';
import { type FleetRecord, type RecordOf, type RecordType } from '#contract/fleet/record-types.ts';
import type { RecordRef } from '#contract/fleet/register-requests.ts';
import { keepsInFleet } from '#server/manufacturing/crushing/open-books.ts';
import { requireRole } from '#server/manufacturing/shared-mode/mode-rights.ts';
import { getInScope, isInScope } from '#server/platform/company/branch-scope.ts';
import { type Caller, customRolesOf, defineStoredRoles } from '#server/platform/company/module-roles.ts';
import { holdsModule, isAdmin, requirePermission } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { refuseAsMissing, type Stored } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { recordsOf } from './fleet-store.ts';
import { readsType } from './mode-reach.ts';

/** `usedKeys` holds those of deleted roles too, which stay on the members who held them. */
export const ownRoles = defineCompanyValue<{ customRoles: FleetRole[]; usedKeys?: string[] }>(
  'tarvolt-roles',
  { customRoles: [] },
  { module: 'tarvolt360' },
);

export function saveOwnRoles(context: TenantContext, customRoles: FleetRole[]): void {
  const { usedKeys = [], customRoles: before } = ownRoles.read(context);
  const keys = new Set([...usedKeys, ...[...before, ...customRoles].map(({ key }) => key)]);
  ownRoles.merge(context, { customRoles, usedKeys: [...keys] });
}

function assignmentsOf(context: Caller) {
  return recordsOf('role_assignment').list(context, { userId: context.member.userId });
}

/** Whoever was ever given a role holds this key, which grants nothing: losing a role must never widen one's rights. */
const ONCE_ASSIGNED = 'tarvolt_assigned';

function heldOwnRole(context: Caller): boolean {
  const { usedKeys = [] } = ownRoles.read(context);
  return context.member.roles.some((key) => usedKeys.includes(normalKey(key)));
}

defineStoredRoles(fleetRoles, {
  customRoles: (context) => ownRoles.read(context).customRoles,
  assignedRoles: (context) => [
    ...(heldOwnRole(context) ? [ONCE_ASSIGNED] : []),
    ...assignmentsOf(context).flatMap(({ status, roleKey }) => [
      ONCE_ASSIGNED,
      ...(status === 'revoked' ? [] : [roleKey]),
    ]),
  ],
});

/**
 * Whether a record lies in an office or a branch that the member's assignments cover. One that names none is open to all.
 * Of several roles, only those that give the right count: who sells everywhere sends no more lorries than before.
 */
export function reachOf(context: MemberContext) {
  const active = assignmentsOf(context).filter(({ status }) => status !== 'revoked');
  const customRoles = customRolesOf(context, fleetRoles);
  const givesRight = (roleKey: string, type: RecordType, use: 'read' | 'write') => {
    const role = { roles: [], assignedRoles: [ONCE_ASSIGNED, roleKey], customRoles };
    const needed = use === 'write' ? permissionToKeep(type) : 'records.view';
    return fleetRoles.permissionsOf(role).includes(needed) && (use === 'write' || readsType(context, role)(type));
  };
  return (type: RecordType, use: 'read' | 'write' = 'read'): ((record: FleetRecord) => boolean) => {
    if (isAdmin(context.member) || active.length === 0) return () => true;
    const giving = active.length > 1 ? active.filter(({ roleKey }) => givesRight(roleKey, type, use)) : [];
    return ({ locationId, branchId }) =>
      (giving.length > 0 ? giving : active).some(({ scope, scopeLocationId, scopeBranchId }) => {
        if (scope === 'location') return !locationId || locationId === scopeLocationId;
        return scope !== 'branch' || !branchId || branchId === scopeBranchId;
      });
  };
}

/** A record out of the member's reach does not exist. */
export function getRecord<Type extends RecordType>(
  context: MemberContext,
  type: Type,
  id: string,
  use: 'read' | 'write' = 'read',
): Stored<RecordOf<Type>> {
  if (!readsType(context)(type)) refuseAsMissing(recordsOf(type).noun);
  const record = getInScope(context, recordsOf(type), id);
  return reachOf(context)(type, use)(record) ? record : refuseAsMissing(recordsOf(type).noun);
}

/** Whether the record behind a link is in the member's reach: `links.filter(leadsToOpenRecord(context))`. */
export function leadsToOpenRecord(context: MemberContext): (link: RecordRef) => boolean {
  if (isAdmin(context.member)) return () => true;
  const [isInReach, reads] = [reachOf(context), readsType(context)];
  return ({ recordType, recordId }) => {
    if (!reads(recordType)) return false;
    const records = recordsOf(recordType);
    const record = records.find(context, recordId);
    return (
      record !== undefined && (!records.byBranch || isInScope(context.member, record)) && isInReach(recordType)(record)
    );
  };
}

/** A plant keeps its lorries, drivers and tanks in this register. */
export const SHARED_WITH_PLANTS = new Set<RecordType>([
  'vehicle',
  'driver',
  'trip',
  'fuel_tank',
  'fuel_tank_txn',
  'maintenance',
]);

export function requireReadable(context: MemberContext, type: RecordType): void {
  if (!readsType(context)(type))
    refuse(403, 'permission_denied', [
      'Your role does not let you open these records.',
      'Jukumu lako halikuruhusu kufungua rekodi hizi.',
    ]);
}

export function requireRight(context: MemberContext, type: RecordType, use: 'read' | 'write'): void {
  if (SHARED_WITH_PLANTS.has(type) && !holdsModule(context, ['tarvolt360'])) {
    if (use === 'write') requireRole(keepsInFleet(context, type));
    return;
  }
  requirePermission(context, fleetRoles.right(use === 'read' ? 'records.view' : permissionToKeep(type)));
  if (use === 'read') requireReadable(context, type);
}
