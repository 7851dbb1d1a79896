import { signal } from '@preact/signals';
import type { PermissionTable, Right, RoleHolder } from '#contract/auth/permissions.ts';
import { rolesOf } from '#contract/auth/role-access.ts';
import { isOpenTo, type StatusMove } from '#contract/status-actions.ts';
import { actor } from './session-store.ts';

interface PageRoles extends Partial<RoleHolder> {
  /** For a module whose server lists the member's permissions itself: they then decide alone. */
  permissions?: readonly string[] | undefined;
}

const sources = signal(new Map<PermissionTable, () => PageRoles>());

/**
 * Tells `can` what the page has loaded: the company's custom roles, its assignments, or in `roles` the role that the
 * page is viewed as. `read` may read signals.
 */
export function followRoles(table: PermissionTable, read: () => PageRoles): void {
  sources.value = new Map(sources.peek()).set(table, read);
}

/** Whether to offer a section, a button or a figure. The server enforces the same table. */
export function can({ table, key }: Right): boolean {
  const { permissions, roles = rolesOf(actor.value), ...loaded } = sources.value.get(table)?.() ?? {};
  return (permissions ?? table.permissionsOf({ ...loaded, roles })).includes(key);
}

/** Whether to offer a status action on this record to this member. */
export function canMove<Row extends { status: string }>(record: Row, move: StatusMove<NoInfer<Row>>): boolean {
  return isOpenTo(move, record) && (!move.permission || can(move.permission));
}
