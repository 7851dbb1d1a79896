/*
 * Lists, creates and changes the shops and warehouses of a tenant, with an audit record for each
 * creation and change. A change is checked against the stored record as it was before, so that
 * rules about branch and status run only when those values really differ. The handlers keep one
 * default per branch by clearing the flag on the others before they set it, and they check the
 * finished record last.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import type { Warehouse } from '#contract/company/location.ts';
import { shortText } from '#contract/field-shapes.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { requireBranch } from '#server/platform/company/branch-scope.ts';
import { warehouses } from '#server/platform/company/locations.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { isReferredTo } from './move-records.ts';
import { keepStaffInShop, keepStaffOfAll } from './staff-scope.ts';

const newWarehouse = v.object({
  name: v.pipe(shortText, v.nonEmpty(inBoth(['A name is required.', 'Jina linahitajika.']))),
  kind: v.optional(v.picklist(['shop', 'warehouse'])),
  code: v.optional(shortText),
  branchId: v.optional(shortText),
});
/**
 * A client can make a location the default but cannot clear the flag, because false does not pass
 * the literal. The flag is lost only when another location of the branch takes it.
 */
const warehouseChanges = v.partial(
  v.object({ ...newWarehouse.entries, status: v.picklist(['active', 'inactive']), isDefault: v.literal(true) }),
);

function audit(context: TenantContext, action: string, { warehouseId, name }: Warehouse): void {
  recordAudit(context, { entityType: 'warehouse', entityId: warehouseId, action, summary: name });
}

/** Its stock and postings are booked in its branch, so only an unused location can change branch. */
function requireMovable(context: MemberContext, warehouse: Warehouse, branchId: string): void {
  requireBranch(context, branchId);
  // Moving a default would leave its old branch without one, so another location must become the
  // default first.
  if (warehouse.isDefault || isReferredTo(context, warehouse.warehouseId)) {
    refuse(409, 'warehouse_in_use', [
      'A default shop, or one with records or staff, cannot move to another branch.',
      'Duka la msingi, au lenye kumbukumbu au wafanyakazi, haliwezi kuhamia tawi lingine.',
    ]);
  }
}

export const warehouseRoutes = [
  serve('GET /tenants/warehouses', (context) => ({ warehouses: warehouses.list(context) })),

  serve('POST /tenants/warehouses', { admin: true, body: newWarehouse }, (context) => {
    const { name, kind = 'shop', code } = context.body;
    keepStaffInShop(context, 'new');
    // An empty code counts as missing, so it too draws the next number, with the prefix chosen by
    // kind. A new location is never the default.
    const warehouse = warehouses.insert(context, {
      name,
      kind,
      code: code || nextNumber(context, kind === 'shop' ? 'SHOP-' : 'WH-', 2),
      branchId: requireBranch(context, context.body.branchId),
      isDefault: false,
      status: 'active',
    });
    audit(context, 'created', warehouse);
    return reply(201, { warehouse });
  }),

  serve('PUT /tenants/warehouses/:warehouseId', { admin: true, body: warehouseChanges }, (context) => {
    const before = warehouses.get(context, context.params.warehouseId);
    const { branchId = before.branchId, isDefault, status } = context.body;
    // A request that repeats the present branch passes without this check, even for a location in
    // use.
    if (branchId !== before.branchId) requireMovable(context, before, branchId);
    if (isDefault) {
      // The list is taken from the branch the location will end up in. If the location is already
      // the default there, it is cleared here and set again by the update below.
      for (const { warehouseId } of warehouses.list(context, { branchId, isDefault })) {
        warehouses.update(context, warehouseId, { isDefault: false });
      }
    }
    if (status === 'active' && before.status === 'inactive') keepStaffInShop(context, 'again');
    if (status === 'inactive' && before.status !== 'inactive') keepStaffOfAll(context, 'accessAllWarehouses');
    const warehouse = warehouses.update(context, before.warehouseId, context.body);
    // The result is checked rather than the request, because a default can be made inactive and an
    // inactive location can be made the default.
    if (warehouse.isDefault && warehouse.status === 'inactive') {
      refuse(409, 'default_must_be_active', [
        "A branch's default shop must be active.",
        'Duka la msingi la tawi lazima liwe hai.',
      ]);
    }
    audit(context, 'updated', warehouse);
    return { warehouse };
  }),
];
