import * as v from 'valibot';
import { addDays, calendarDay, endOfDay, startOfDay } from '#contract/calendar-day.ts';
import { unitAmount } from '#contract/field-shapes.ts';
import { expiryState, type ExpiryAlerts } from '#contract/inventory/expiry.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { ServedStockAlert } from '#contract/inventory/served-records.ts';
import { MOVEMENT_ORDERS } from '#contract/inventory/stock-requests.ts';
import { isCount, roundQuantity, type StockMovement } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { fromMinorUnits, roundMoney, sumBy } from '#contract/money.ts';
import { reportScope } from '#server/ledger/report-scope.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { inView, pageInView, portionsInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { LONG_LIST, LongList } from '#server/platform/long-list.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply, type RequestParts } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { type Condition, pagingOf } from '#server/platform/store/query.ts';
import { items } from '#server/stock/items.ts';
import { issueStock, receiveStock, transferStock } from '#server/stock/move-stock.ts';
import { placesFor } from '#server/stock/places.ts';
import { holdingId } from '#server/stock/record-movement.ts';
import { holdingsInView, stockBalances } from '#server/stock/stock-balances.ts';
import { holdings, movements, type MovementRecord } from '#server/stock/stock-records.ts';
import { bookingOf } from './count-booking.ts';
import { disposalInput, disposeStock } from './dispose-stock.ts';
import { CATALOG_MODULES } from './inventory-modules.ts';
import { stockViewFor } from './item-list.ts';
import { tellArrival } from './new-items.ts';
import { settleCounts } from './settle-counts.ts';

const optionalText = v.optional(v.string());
const stockFields = {
  itemId: v.string(),
  branchId: optionalText,
  warehouseId: optionalText,
  quantity: unitAmount,
  narration: optionalText,
  occurredAt: optionalText,
  projectId: optionalText,
};

const movementInput = v.object({
  ...stockFields,
  movementType: v.picklist(['adjustment_in', 'adjustment_out', 'project_issue']),
  unitCost: v.optional(unitAmount),
});

/** Without what only the books need. */
function presentMovement(movement: MovementRecord): StockMovement {
  const { carried, corrected: _corrected, ownValue: _own, ...facts } = movement;
  const {
    counterAccount: _account,
    counterBranchId: _branch,
    costFrom: _from,
    assumedCost: _assumed,
    receiptId: _receipt,
    foundNone: _none,
    isFirstCount: _first,
    countKey: _key,
    notFromStart: _notFromStart,
    countId: _older,
    ...shown
  } = facts;
  return { ...shown, bookValue: fromMinorUnits(carried) };
}

function recorded(context: MemberContext, made: MovementRecord[]) {
  for (const { itemId, movementType, quantity, itemName } of made) {
    recordAudit(context, {
      entityType: 'item',
      entityId: itemId,
      action: movementType,
      summary: `${itemName} (${quantity})`,
    });
  }
  return reply(201, { movements: made.map(presentMovement) });
}

/** Two members may count one shelf: whoever comes second has not seen what the first one corrected. */
function requireLatestCount(context: MemberContext, seen: string, request: v.InferOutput<typeof movementInput>): void {
  const held = holdings.find(context, holdingId(request.itemId, placesFor(context, request)[0]));
  if (seen === (held?.lastCountId ?? 'none')) return;
  const { name } = items.get(context, request.itemId);
  const counted = (held?.quantity ?? 0).toLocaleString('en-US');
  refuse(409, 'outdated', [
    `Somebody else has just counted ${name} here, and the stock now stands at ${counted}. Check your count, then record it again.`,
    `Mtu mwingine amehesabu ${name} hapa sasa hivi, na stoki sasa ni ${counted}. Kagua idadi yako, kisha uirekodi tena.`,
  ]);
}

/** Goods that no place has ever held are as low as can be, and are low nowhere in particular. */
function lowStockAlerts(context: MemberContext, branchId?: string): ServedStockAlert[] {
  const low = stockBalances(context, branchId).filter((balance) => balance.isBelowReorderLevel);
  const stocked = new Set(holdings.list(context).map(({ itemId }) => itemId));
  const awaited = items
    .list(context)
    .filter((item) => item.reorderLevel > 0 && holdsStock(item) && !stocked.has(item.itemId))
    .map(({ itemId, name, reorderLevel }) => ({ itemId, itemName: name, quantityOnHand: 0, reorderLevel }));
  return [...low, ...awaited];
}

function expiryAlerts(context: MemberContext): ExpiryAlerts {
  const held = Map.groupBy(holdingsInView(context, 'all'), ({ itemId }) => itemId);
  const alerts = items.list(context, { tracksExpiry: true }).flatMap((item) => {
    const state = expiryState(item);
    const quantityOnHand = roundQuantity(sumBy(held.get(item.itemId) ?? [], ({ quantity }) => quantity));
    if (!state || state === 'ok' || quantityOnHand <= 0) return [];
    return [{ itemId: item.itemId, itemName: item.name, expiryDate: item.expiryDate, quantityOnHand, state }];
  });
  const expired = alerts.filter(({ state }) => state === 'expired');
  const expiredStock = expired.flatMap(({ itemId }) => held.get(itemId) ?? []);
  return {
    alerts,
    expiredCount: expired.length,
    expiringSoonCount: alerts.length - expired.length,
    expiredValue: roundMoney(sumBy(expiredStock, ({ quantity, bookCost }) => quantity * bookCost)),
  };
}

/** By item id: what was sold since the day, less what came back, and on how many invoices. */
function soldQuantities(context: MemberContext, query: RequestParts['query']) {
  const { from = '', branchId, warehouseId } = query;
  const places = ['occurredAt', 'branchId', 'warehouseId'] as const;
  const fields = ['itemId', 'quantity', 'direction', 'referenceType', 'referenceId', ...places] as const;
  const sales = movements.listFields(context, fields, {
    movementType: { in: ['sale_issue', 'sale_return'] },
    // With an end too, the days are looked up, not sifted.
    occurredAt: { from: addDays(from, -1), to: '9999' },
  });
  const sold: Record<string, number> = {};
  const invoices = new Map<string, Set<string>>();
  for (const { itemId, quantity, direction, occurredAt, referenceType, referenceId = '', ...place } of inView(
    context,
    sales,
    branchId,
  )) {
    if (calendarDay(occurredAt) < from || (warehouseId && place.warehouseId !== warehouseId)) continue;
    sold[itemId] = roundQuantity((sold[itemId] ?? 0) + (direction === 'out' ? quantity : -quantity));
    if (referenceType === 'invoice_goods' && direction === 'out')
      invoices.set(itemId, (invoices.get(itemId) ?? new Set()).add(referenceId));
  }
  return { sold, invoices: Object.fromEntries([...invoices].map(([itemId, ids]) => [itemId, ids.size])) };
}

/** Where and when: in the member's shops, on the days asked for. */
function movedAt(context: MemberContext & RequestParts) {
  const { accessAllWarehouses, warehouseIds = [] } = context.member;
  const { recordedFrom, recordedTo } = context.query;
  function within(period: { periodStart?: string | undefined; periodEnd?: string | undefined }) {
    const { from, to } = reportScope(context, { ...period, branchId: 'all' });
    return { from: from && startOfDay(from), to: to && endOfDay(to) };
  }
  return {
    ...(accessAllWarehouses === false && { warehouseId: { in: warehouseIds } }),
    occurredAt: within(context.query),
    createdAt: within({ periodStart: recordedFrom, periodEnd: recordedTo }),
  };
}

function narrowedTo({ type, place }: RequestParts['query']): Condition[] {
  const isOfType = `(data ->> '$.direction' = ? OR substr(data ->> '$.movementType', 1, ?) = ?)`;
  return [
    ...(type ? [[isOfType, type, type.length, type] satisfies Condition] : []),
    ...(place ? [[`? IN (data ->> '$.warehouseId', data ->> '$.branchId')`, place] satisfies Condition] : []),
  ];
}

export const stockArea = defineArea({
  modules: ['inventory'],
  readModules: [...CATALOG_MODULES, 'dashboard', 'reporting', 'ai_cpa'],
  routes: [
    serve('GET /inventory/stock-balances', (context) => ({
      balances: stockBalances(context, context.query.branchId).map(stockViewFor(context)),
    })),

    serve('GET /inventory/low-stock-alerts', (context) => ({
      alerts: lowStockAlerts(context, context.query.branchId).map(stockViewFor(context)),
    })),

    serve('GET /inventory/expiry-alerts', (context) => stockViewFor(context)(expiryAlerts(context))),

    serve('GET /inventory/sold-quantities', (context) => soldQuantities(context, context.query)),

    serve('GET /inventory/stock-movements', (context) => {
      const { limit, offset, search, sortBy, descending } = context.query;
      const orderBy = MOVEMENT_ORDERS.find((order) => order === sortBy);
      const selection = {
        branchId: 'all',
        search: { words: search, fields: ['itemName', 'narration', 'occurredAt', 'referenceId'] as const },
        conditions: narrowedTo(context.query),
        orderBy,
        descending: !orderBy || Boolean(descending),
      };
      const present = (rows: readonly MovementRecord[]) => rows.map(presentMovement).map(stockViewFor(context));
      if (!(Number(limit) > 0)) {
        const { total, portions } = portionsInView(context, movements, movedAt(context), selection);
        const listed = portions().map(present);
        return total > LONG_LIST
          ? new LongList('movements', listed, { total })
          : { movements: [...listed].flat(), total };
      }
      const page = { ...selection, ...pagingOf(context.query, { most: Infinity }) };
      const { rows, total } = pageInView(context, movements, movedAt(context), page);
      return { movements: present(rows), total, offset: offset ? Number(offset) : undefined };
    }),

    serve('POST /inventory/stock-movements', { body: movementInput }, (context) => {
      const { movementType, unitCost, ...body } = context.body;
      const seen = context.request.headers.get('x-record-version');
      if (seen) requireLatestCount(context, seen, context.body);
      const isCounted = isCount(body.narration);
      const request = {
        ...body,
        // Whoever takes the last of it off the shelf sees that nothing is left.
        endsStock: isCounted || movementType === 'adjustment_out',
        ...(isCounted && !body.projectId ? bookingOf(context, context.body) : { unitCost }),
        // What comes back from a project leaves the cost of its materials, where issuing it went.
        ...(body.projectId && { counterAccount: ACCOUNT.projectMaterials }),
      };
      const made =
        movementType === 'adjustment_in'
          ? [receiveStock(context, { ...request, movementType })]
          : issueStock(context, { ...request, movementType });
      for (const one of made) {
        if (movementType === 'adjustment_in') tellArrival(context, one);
        if (isCounted) holdings.update(context, holdingId(one.itemId, one), { lastCountId: one.id });
      }
      settleCounts(context, context.body.itemId);
      return recorded(context, made);
    }),

    serve(
      'POST /inventory/stock-transfers',
      { body: v.object({ ...stockFields, toWarehouseId: v.pipe(v.string(), v.nonEmpty()) }) },
      (context) => {
        const made = transferStock(context, context.body, context.body.toWarehouseId);
        settleCounts(context, context.body.itemId);
        return recorded(context, made);
      },
    ),

    serve('POST /inventory/stock-disposals', { body: disposalInput }, (context) =>
      recorded(context, disposeStock(context, context.body)),
    ),
  ],
});
