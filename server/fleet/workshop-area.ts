/*
 * Runs the workshop: repairs, work orders, service schedules, inspections, defects, parts and
 * tyres. Records feed one another: a failed inspection item raises a defect, a work order moves
 * its defect and schedule along, and parts add their cost to the order. What a part costs is
 * booked in one place only, by the store's issue, by the work order or by the part itself. Later
 * corrections of stock costs arrive through followCosts and flow on to the order.
 */
import { inBoth } from '#contract/both-languages.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { hasStatus, isCancelling, isCounted } from '#contract/fleet/fleet-rules.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import type { RecordRef } from '#contract/fleet/register-requests.ts';
import { fromMinorUnits, roundMoney, sumBy } from '#contract/money.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { followCosts } from '#server/stock/cost-run.ts';
import { stockedParts } from '#server/stock/items.ts';
import { issueStock } from '#server/stock/move-stock.ts';
import { undoMovements } from '#server/stock/record-movement.ts';
import { requireStanding } from './fixed-fields.ts';
import { keepExpense } from './fleet-books.ts';
import { linkRecord, recordsOf } from './fleet-store.ts';
import { changeRecord, createRecord, defineRegister } from './register.ts';
import { latestMileage } from './vehicle-mileage.ts';
import { refreshVehicleStatus } from './vehicle-status.ts';

/**
 * Serves both as the default account of bookCost and as the counter account when parts leave the
 * store, so the two ways of booking parts meet in one account.
 */
const REPAIRS_AND_MAINTENANCE = '6120';

/** The accounts of a vehicle's other expenses. */
const EXPENSE_ACCOUNTS: Partial<Record<string, string>> = {
  tolls: '6710',
  parking: '6710',
  trip_expense: '6710',
  insurance: '6400',
  road_licence: '6740',
  fine: '6740',
};

type WorkOrder = RecordOf<'work_order'>;
type PartsUsage = RecordOf<'parts_usage'>;

interface VehicleCost {
  amount: number;
  what: string;
  day?: string | undefined;
  accountCode?: string | undefined;
  paidTo?: string | undefined;
}

/**
 * The defaults replace undefined, which is how a maintenance type missing from EXPENSE_ACCOUNTS
 * ends up in the repairs account: 'tolls' goes to 6710, an unlisted type to 6120.
 */
function bookCost(
  context: TenantContext,
  ref: RecordRef,
  vehicleId: string,
  { what, day, accountCode = REPAIRS_AND_MAINTENANCE, paidTo = 'Workshop', amount }: VehicleCost,
) {
  const plate = recordsOf('vehicle').find(context, vehicleId)?.plateNumber;
  const description = [what, plate].filter(Boolean).join(', ');
  keepExpense(context, ref, { amount, description, accountCode, day, paidTo });
}

function bookRepair(
  context: TenantContext,
  ref: RecordRef,
  { status, vehicleId, vendorName }: WorkOrder | RecordOf<'maintenance'>,
  cost: VehicleCost,
) {
  // Nothing is booked until the work is completed; before that, and after leaving that status, the
  // same reference is passed with 0. A missing vendorName falls back to bookCost's 'Workshop'.
  const amount = status === 'completed' ? cost.amount : 0;
  bookCost(context, ref, vehicleId, { ...cost, amount, paidTo: vendorName });
}

const partsOf = (context: TenantContext, workOrderId: string) =>
  recordsOf('parts_usage').list(context, { workOrderId }).filter(isCounted);

/** Parts that left the store were booked as they left, so the order's expense is the rest of its cost. */
function afterWorkOrder(context: TenantContext, order: WorkOrder, before: WorkOrder | undefined): void {
  const { workOrderId, vehicleId, totalCostAmount = 0, status } = order;
  // For an order of 500 with 200 of parts from the store, 300 remains to be booked. Without the
  // subtraction those parts would be expensed twice.
  const fromStore = sumBy(partsOf(context, workOrderId), (part) => (part.inventoryIssued ? part.totalCostAmount : 0));
  bookRepair(context, { recordType: 'work_order', recordId: workOrderId }, order, {
    amount: roundMoney(totalCostAmount - fromStore),
    what: order.title,
  });

  // Cancelling an order cancels its parts as well. This goes through changeRecord because
  // takeParts has to put back the stock that they took.
  if (isCancelling(order, before))
    for (const { partsUsageId } of partsOf(context, workOrderId))
      changeRecord(context, 'parts_usage', partsUsageId, { status: 'cancelled' });
  // Its parts went into the vehicle that it names.
  if (before && before.vehicleId !== vehicleId)
    for (const part of partsOf(context, workOrderId))
      recordsOf('parts_usage').update(context, part.partsUsageId, { vehicleId });

  // Only a change of status touches the defect and the schedule. Other saves, such as the cost
  // changes made by addToOrder, leave them alone.
  if (status !== before?.status) {
    const defect = recordsOf('vehicle_defect').find(context, order.defectId);
    // A status without an entry, such as 'open' or 'waiting_parts', gives 'work_order_created'.
    const defectStatus =
      { completed: 'resolved', cancelled: 'open', in_progress: 'in_repair' }[status ?? ''] ?? 'work_order_created';
    // A defect that is already resolved stays so, even when the order is cancelled afterwards.
    if (defect && defect.status !== 'resolved')
      changeRecord(context, 'vehicle_defect', defect.defectId, { status: defectStatus });
    const schedule = status === 'completed' && recordsOf('maintenance_schedule').find(context, order.scheduleId);
    // The service counts as done today at the highest mileage noted for the vehicle; when none is
    // noted, latestMileage gives 0 and the schedule keeps its former figure.
    if (schedule)
      changeRecord(context, 'maintenance_schedule', schedule.scheduleId, {
        lastServiceDate: today(),
        lastServiceMileage: latestMileage(context, order.vehicleId) || schedule.lastServiceMileage,
      });
  }
  // Comes last because the status depends on the defect that was changed above.
  refreshVehicleStatus(context, order, before);
}

const PARTS_SOURCE = 'tarvolt_parts_usage';

/**
 * Ties stock movements to the usage that caused them: takeParts issues under this reference and
 * undoes by it, and followCosts recognises its type.
 */
const movedFor = ({ partsUsageId }: PartsUsage) => ({ type: PARTS_SOURCE, id: partsUsageId });

function takeParts(context: TenantContext, usage: PartsUsage, before: PartsUsage | undefined) {
  // Has to precede the checks below, which would otherwise refuse to cancel parts that left the
  // store or belong to an order.
  if (isCancelling(usage, before)) return undoMovements(context, movedFor(usage));
  requireStanding(before);
  if (before?.inventoryIssued || before?.workOrderId)
    refuse(409, 'parts_recorded', [
      'Parts that left the store or belong to a work order cannot be edited.',
      'Vipuri vilivyotoka kwenye stoki au vya agizo la kazi haviwezi kuhaririwa.',
    ]);
  const { inventoryItemId, quantity, unitCostAmount = 0, usageDate = today() } = usage;
  const order = recordsOf('work_order').find(context, usage.workOrderId);
  if (order?.status === 'cancelled')
    refuse(409, 'work_order_cancelled', ['The work order is cancelled.', 'Agizo la kazi limeghairiwa.']);
  const source = movedFor(usage);
  // One item may come apart into several stocked parts, hence one issue for each. When there are
  // none, issues stays empty and the usage is merely 'recorded'.
  const issues = stockedParts(context, inventoryItemId, quantity).flatMap((part) =>
    issueStock(context, {
      itemId: part.item.itemId,
      quantity: part.quantity,
      occurredAt: usageDate,
      movementType: 'adjustment_out',
      counterAccount: REPAIRS_AND_MAINTENANCE,
      narration: inBoth([`Vehicle parts: ${usage.itemName}`, `Vipuri vya gari: ${usage.itemName}`]),
      source,
    }),
  );
  // Issues carry negative book values, so -30 and -20 make a cost of 50. Without issues the typed
  // total counts, or else quantity times unit cost: 4 at 25 make 100.
  const totalCostAmount = roundMoney(
    issues.length > 0
      ? -sumBy(issues, (issue) => issue.bookValue)
      : (usage.totalCostAmount ?? quantity * unitCostAmount),
  );
  // The unit cost is derived from the total and replaces what was typed: 60 for 4 pieces gives 15.
  // Of several issues, the reference names the first.
  return {
    usageDate,
    totalCostAmount,
    unitCostAmount: roundMoney(totalCostAmount / quantity),
    inventoryIssued: issues.length > 0,
    inventoryIssueRef: issues[0]?.id,
    status: issues.length > 0 ? 'issued' : 'recorded',
  };
}

/**
 * A negative amount takes cost off again. Neither sum drops below 0: 40 less 50 leaves 0. Parts
 * without an order change nothing.
 */
function addToOrder(context: TenantContext, workOrderId: string | undefined, added: number): void {
  const order = recordsOf('work_order').find(context, workOrderId);
  if (!order) return;
  changeRecord(context, 'work_order', order.workOrderId, {
    partsCostAmount: Math.max(roundMoney((order.partsCostAmount ?? 0) + added), 0),
    totalCostAmount: Math.max(roundMoney((order.totalCostAmount ?? 0) + added), 0),
  });
}

function afterParts(context: TenantContext, usage: PartsUsage, before: PartsUsage | undefined): void {
  const { partsUsageId, vehicleId, workOrderId, inventoryIssueRef, totalCostAmount: cost = 0, ...part } = usage;
  // Turns the whole step round: a cancelled usage books 0, gets no link and takes its cost off the
  // order.
  const isDropped = isCancelling(usage, before);
  // The store's issue or the work order books the others.
  bookCost(context, { recordType: 'parts_usage', recordId: partsUsageId }, vehicleId, {
    amount: inventoryIssueRef || workOrderId || isDropped ? 0 : cost,
    what: part.itemName,
    day: part.usageDate,
  });
  if (inventoryIssueRef && !isDropped)
    linkRecord(context, {
      recordType: 'parts_usage',
      recordId: partsUsageId,
      targetModule: 'inventory',
      targetType: 'issue',
      targetId: inventoryIssueRef,
      status: 'linked',
    });
  // Adds the full cost, which is right because takeParts refuses to edit parts that already belong
  // to an order; an edit let through would add it a second time.
  addToOrder(context, workOrderId, isDropped ? -cost : cost);
}

/** Parts from the store cost what the stock says, also when that turns out later. */
followCosts((context, changed) => {
  // New movements are left out, as takeParts has already read their cost from the issue.
  const ofParts = changed.filter(({ referenceType, isNew }) => referenceType === PARTS_SOURCE && !isNew);
  // Grouped by usage, so that several changed movements of the same parts lead to a single update.
  for (const [id, moved] of Map.groupBy(ofParts, ({ referenceId = '' }) => referenceId)) {
    const usage = recordsOf('parts_usage').find(context, id);
    if (!usage || !isCounted(usage)) continue;
    // The sign turns because issues are negative: a difference of -10 means that the parts cost 10
    // more.
    const added = -fromMinorUnits(sumBy(moved, ({ difference }) => difference));
    const totalCostAmount = roundMoney((usage.totalCostAmount ?? 0) + added);
    const unitCostAmount = roundMoney(totalCostAmount / usage.quantity);
    // Written straight to the store, since takeParts refuses edits of issued parts. The order then
    // receives just the difference, as it already holds the earlier cost.
    recordsOf('parts_usage').update(context, id, { totalCostAmount, unitCostAmount });
    addToOrder(context, usage.workOrderId, added);
  }
});

/** Each item that fails an inspection becomes a defect, unless it already is one or had failed before the correction. */
function raiseDefects(
  context: TenantContext,
  { vehicleId, checklist = [], branchId, locationId }: RecordOf<'inspection_check'>,
  before: RecordOf<'inspection_check'> | undefined,
): void {
  // For a first save there is no earlier checklist, so nothing had failed and each failed item
  // goes on to the next check.
  const hadFailed = (title: string) => before?.checklist?.some(({ label, passed }) => label === title && !passed);
  for (const { label: title } of checklist.filter(({ label, passed }) => !passed && !hadFailed(label))) {
    // A resolved defect of the same title doesn't count, so a fault that returns is raised again.
    // Two failed items with the same label give one defect, because the second finds the one just
    // created.
    const isKnown = recordsOf('vehicle_defect')
      .list(context, { vehicleId, title })
      .some((defect) => !hasStatus(defect, 'resolved'));
    if (!isKnown)
      createRecord(context, 'vehicle_defect', { vehicleId, title, severity: 'medium', branchId, locationId });
  }
}

export const workshopArea = defineArea({
  modules: ['tarvolt360'],
  routes: [
    defineRegister('maintenance', {
      status: 'requested',
      prepare: (_context, { maintenanceDate = today() }) => ({ maintenanceDate }),
      saved(context, record, before) {
        // Unlike a work order, a maintenance record can go to another account, chosen by its type.
        bookRepair(context, { recordType: 'maintenance', recordId: record.maintenanceId }, record, {
          amount: record.costAmount ?? 0,
          what: record.issue,
          day: record.maintenanceDate,
          accountCode: EXPENSE_ACCOUNTS[record.maintenanceType ?? ''],
        });
        refreshVehicleStatus(context, record, before);
      },
    }),
    defineRegister('work_order', {
      status: 'open',
      number: ['workOrderNumber', 'WO-'],
      prepare(context, order) {
        const { openedAt = today(), laborCostAmount = 0, totalCostAmount = 0 } = order;
        // Typed figures can raise the costs but not push them below what the records show. With 80
        // typed for parts, 120 in recorded parts, 50 for labour and a total of 100, parts become
        // 120 and the total 170.
        const partsCostAmount = Math.max(
          order.partsCostAmount ?? 0,
          sumBy(partsOf(context, order.workOrderId), (part) => part.totalCostAmount),
        );
        return {
          openedAt,
          partsCostAmount,
          totalCostAmount: Math.max(totalCostAmount, roundMoney(laborCostAmount + partsCostAmount)),
        };
      },
      saved: afterWorkOrder,
    }),
    defineRegister('maintenance_schedule', {
      status: 'active',
      // Only a schedule with a distance interval looks up the vehicle's mileage when none is
      // given, and only one with a day interval gets a due date.
      prepare: (context, { vehicleId, intervalDays, intervalKm, lastServiceDate = today(), lastServiceMileage }) => ({
        lastServiceDate,
        nextDueDate: intervalDays ? addDays(lastServiceDate, intervalDays) : undefined,
        lastServiceMileage: lastServiceMileage ?? (intervalKm && latestMileage(context, vehicleId)),
      }),
    }),
    defineRegister('inspection_check', {
      // An empty checklist passes, since every is true for an empty list; one failed item makes
      // the whole inspection 'failed'.
      prepare: (_context, { inspectedAt = today(), checklist = [] }) => ({
        inspectedAt,
        status: checklist.every(({ passed }) => passed) ? 'passed' : 'failed',
      }),
      saved: raiseDefects,
    }),
    defineRegister('vehicle_defect', { status: 'open', saved: refreshVehicleStatus }),
    defineRegister('parts_usage', {
      prepare: takeParts,
      saved: afterParts,
    }),
    defineRegister('tyre_record', {
      status: 'in_service',
      prepare: (_context, _tyre, before) => requireStanding(before),
      // A tyre is booked at each save rather than on completion, and a cancelled one passes 0
      // under the same reference. Without a brand the description is just 'Tyre' and the plate.
      saved: (context, { tyreId, vehicleId, costAmount = 0, brand, installedAt, status }) =>
        bookCost(context, { recordType: 'tyre_record', recordId: tyreId }, vehicleId, {
          amount: status === 'cancelled' ? 0 : costAmount,
          what: ['Tyre', brand].filter(Boolean).join(' '),
          day: installedAt,
        }),
    }),
  ],
});
