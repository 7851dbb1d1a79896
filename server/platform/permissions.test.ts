/*
 * Declares a small module with roles, a collection and status moves, then sends it requests to
 * check who may do what. The custom and assigned roles come from fixed values here, so each
 * expected set of rights can be worked out from the declarations. One company serves all the
 * tests, which add their own members and orders to it as they need them.
 */
import * as v from 'valibot';
import { describe, expect, it } from 'vitest';
import { definePermissions, type CustomRole } from '#contract/auth/permissions.ts';
import type { Member } from '#contract/company/member.ts';
import type { RecordRequests } from '#contract/requests.ts';
import type { StatusMoves } from '#contract/status-actions.ts';
import type { ModuleEntry, RoleCatalogReply } from '#contract/team/team-member.ts';
import { defineArea } from './area.ts';
import { auditRecords } from './audit.ts';
import { defineStoredRoles } from './company/module-roles.ts';
import { permissionsOf } from './company/rights.ts';
import { refuse } from './refuse.ts';
import { serveCollection } from './serve-collection.ts';
import { serve } from './serve.ts';
import { statusAction } from './status-actions.ts';
import { defineCollection } from './store/collection.ts';
import { testCompany } from './testing/test-company.ts';

/**
 * `always` is added to what a role grants: the clerk lists only `write` and holds `read` and
 * `write`. `withoutRole` is for a member who has access to the module but no role of it. A role
 * with an empty list, such as the accountant here, does not open the module.
 */
const depot = definePermissions({
  module: 'web_hosting',
  mode: { id: 'depot', labelEn: 'Depot' },
  slot: 'specialty',
  permissions: ['read', 'write', 'approve'],
  always: ['read'],
  withoutRole: ['read', 'write'],
  customKeyPrefix: 'depot_custom_',
  roles: {
    depot_clerk: { label: 'Clerk', permissions: ['write'], aliases: ['storeman'] },
    depot_chief: { label: 'Chief', permissions: 'all' },
    accountant: { label: 'Accountant', permissions: [] },
  },
});

/**
 * `unheard_of` is no permission of the depot and drops out, so the checker holds `read` and
 * `approve`. The paused role grants nothing.
 */
const customRoles: CustomRole[] = [
  { key: 'depot_custom_checker', label: 'Checker', permissions: ['approve', 'unheard_of'] },
  { key: 'depot_custom_paused', permissions: ['approve'], active: false },
];
// Only the member named `Assigned` gets roles this way. The `owner` among them has no effect: that
// member ends with the clerk's two rights and without `approve`.
defineStoredRoles(depot, {
  customRoles: () => customRoles,
  assignedRoles: ({ member }) => (member.fullName === 'Assigned' ? ['depot_clerk', 'owner'] : []),
});

interface Order {
  orderId: string;
  branchId: string;
  /**
   * The stamps of a move are named after the status it reaches: `signed_off` gives `signedOffAt`
   * and `signedOffByUserId`.
   */
  status: 'draft' | 'signed_off' | 'rejected';
  total: number;
  reason?: string;
}

type Orders = RecordRequests<{
  path: '/depot/orders';
  id: 'orderId';
  row: Order;
  list: 'orders';
  body: { total: number };
}>;

/**
 * Merges these addresses into the contract for type checking only. At run time the routes exist
 * through `defineArea`.
 */
declare module '#contract/requests.ts' {
  interface Requests extends Orders {
    'GET /depot/me': { reply: { held: string[] } };
    'POST /depot/orders/:orderId/approve': { body: {}; reply: Order };
    'POST /depot/orders/:orderId/reject': { body: { reason: string }; reply: Order };
  }
}

/**
 * `reject` names no permission, so it asks for the right to write. It also starts from
 * `signed_off`, so an approved order can still be rejected but not approved again.
 */
const moves = {
  approve: { from: ['draft'], to: 'signed_off', permission: depot.right('approve'), when: ({ total }) => total > 0 },
  reject: { from: ['draft', 'signed_off'], to: 'rejected' },
} satisfies StatusMoves<Order>;

/**
 * With `byBranch`, an order of a branch that the member may not enter is answered as missing, with
 * 404 and not 403.
 */
const orders = defineCollection<Order, 'orderId'>({
  name: 'tenant-orders',
  module: 'web_hosting',
  noun: 'order',
  idField: 'orderId',
  byBranch: true,
});

defineArea({
  modules: ['web_hosting'],
  routes: [
    serve('GET /depot/me', (context) => ({ held: permissionsOf(context, depot) })),
    serveCollection(orders, {
      path: '/depot/orders',
      listKey: 'orders',
      body: v.object({ total: v.number() }),
      // `status` follows the spread and the body's schema knows only `total`, so a caller cannot
      // choose the state in which an order starts.
      prepare: (_context, input) => ({ ...input, status: 'draft' as const }),
      permissions: { read: depot.right('read'), write: depot.right('write') },
      actions: {
        approve: statusAction(moves.approve, {
          // A total of 100 passes and 101 is refused. The refusal must take the whole move back,
          // so the order is still a draft afterwards.
          after: (_context, order) => order.total > 100 && refuse(422, 'over_budget', ['Too much.', 'Ni nyingi mno.']),
        }),
        reject: statusAction(moves.reject, { body: v.object({ reason: v.string() }) }),
      },
    }),
  ],
});

const owner = await testCompany();
/**
 * Opens the module to the member directly, whatever the roles say.
 */
const TICKED = { moduleAccess: ['web_hosting'] };

describe('declared roles', () => {
  // An empty list means that the route answers but the member holds nothing, while `closed` means
  // that the module itself refuses. `Storeman` finds its alias despite the capital. A paused or
  // deleted custom role does not open the module, and where access is ticked it also keeps the
  // member from falling back to `withoutRole`. A `moduleAccess` that lists only another module
  // shuts out even the chief.
  it.each<[Partial<Member>, string[] | 'closed']>([
    [{ roles: ['owner'] }, ['read', 'write', 'approve']],
    [{ roles: ['depot_clerk'] }, ['read', 'write']],
    [{ roles: ['Storeman'] }, ['read', 'write']],
    [{ roles: ['depot_custom_checker'] }, ['read', 'approve']],
    [{ roles: ['depot_clerk', 'depot_custom_checker'] }, ['read', 'write', 'approve']],
    [{ roles: ['cashier'], fullName: 'Assigned' }, ['read', 'write']],
    [{ roles: ['cashier'], ...TICKED }, ['read', 'write']],
    [{ roles: ['depot_custom_paused'], ...TICKED }, []],
    [{ roles: ['depot_custom_deleted'], ...TICKED }, []],
    [{ roles: ['depot_custom_paused'] }, 'closed'],
    [{ roles: ['depot_chief'], moduleAccess: ['crm'] }, 'closed'],
    [{ roles: ['accountant'] }, 'closed'],
    [{ roles: [] }, 'closed'],
  ])('%j holds %j', async (member, expected) => {
    const response = await owner.addMember(member).api.send('GET', '/api/depot/me');
    const answer = expected === 'closed' ? { error: 'module_access_denied' } : { held: expected };
    expect(await response.json()).toMatchObject(answer);
  });

  it('open no module but their own', async () => {
    // `all` covers the depot's own permissions, so even the chief gets nothing elsewhere.
    const { api } = owner.addMember({ roles: ['depot_chief'] });
    await expect(api.get('/api/hr-payroll/employees')).rejects.toMatchObject({ status: 403 });
  });

  it('are offered in team settings, with the active custom ones', async () => {
    const { modules } = await owner.api.get<{ modules: ModuleEntry[] }>('/api/tenants/modules');
    // The catalogue's address is taken from the module's entry, so the test also covers the link
    // between the two replies.
    const source = modules.find(({ moduleKey }) => moduleKey === 'web_hosting')?.teamRoles;
    const { modes } = await owner.api.get<RoleCatalogReply>(`/api${source?.path}`);
    const labels = modes?.find(({ id }) => id === 'depot')?.roles.map(({ label }) => label);
    expect(labels).toEqual(['Clerk', 'Chief', 'Accountant', 'Checker']);
  });
});

describe('status actions', () => {
  // The owner creates each order, so it exists whatever the member under test may do.
  const newOrder = async (total: number) => (await owner.api.post<Order>('/api/depot/orders', { total })).orderId;
  const address = (id: string, action: string) => `/api/depot/orders/${id}/${action}`;

  it('move a record once, with stamps and an audit record', async () => {
    const id = await newOrder(5);
    // Approving declares no body, so the 999 must not reach the record and the total stays 5.
    expect(await owner.api.post(address(id, 'approve'), { total: 999 })).toMatchObject({
      status: 'signed_off',
      total: 5,
      signedOffAt: expect.any(String),
      signedOffByUserId: owner.context.userId,
    });
    // The order is `signed_off` by now, which is not among the states that `approve` starts from.
    await expect(owner.api.post(address(id, 'approve'))).rejects.toMatchObject({ status: 409 });
    expect(await owner.api.post(address(id, 'reject'), { reason: 'Late' })).toMatchObject({ reason: 'Late' });
    // The trail names the status reached, not the action called, and the refused second approval
    // leaves no entry.
    const trail = auditRecords.list(owner.context, { entityId: id }).map(({ action }) => action);
    expect(trail).toEqual(['created', 'signed_off', 'rejected']);
  });

  // The chief holds every right of the depot, so in those rows only the named circumstance can
  // cause the refusal. A total of 0 fails `when`, while 101 passes it and is stopped by `after`.
  it.each<[string, Partial<Member>, number, string, number]>([
    ['without its permission', { roles: ['depot_clerk'] }, 5, 'approve', 403],
    ['without the right to write', { roles: ['depot_custom_checker'] }, 5, 'reject', 403],
    ['in another branch', { roles: ['depot_chief'], accessAllBranches: false, branchIds: [] }, 5, 'approve', 404],
    ['without its body', { roles: ['depot_chief'] }, 5, 'reject', 400],
    ['whose condition fails', { roles: ['depot_chief'] }, 0, 'approve', 409],
    ['whose sequel refuses', { roles: ['depot_chief'] }, 101, 'approve', 422],
  ])('refuse a move %s, and change nothing', async (_case, member, total, action, status) => {
    const id = await newOrder(total);
    // The empty body is enough for `approve` but lacks the `reason` of `reject`. The checker still
    // gets 403 and not 400, so rights are checked before the body.
    expect((await owner.addMember(member).api.send('POST', address(id, action), {})).status).toBe(status);
    // Read as the owner, since the member may be unable to see the order.
    expect(orders.get(owner.context, id).status).toBe('draft');
  });
});
