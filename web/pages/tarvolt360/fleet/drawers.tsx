/*
 * Supplies what is particular to the drawers of fleet records: names, figures, facts, related
 * lines and actions, keyed by record type. openDrawer picks the entry for a type, asks for the
 * types in its needs and has describe called with the record. The describe functions are
 * synchronous and read related rows from the loaded records, so a type they read must come from
 * needs, from the form's fields or from a WithRecords around the content. The helpers before the
 * table send vehicle and route requests and turn tank transactions into lines.
 */
import { Trash2 } from 'lucide-preact';
import { isCounted, isOpenDefect, isUnfinished, tripDistance, tripExpense } from '#contract/fleet/fleet-rules.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { closeTopOverlay } from '#ui/overlay/overlay-stack.ts';
import type { Drawers } from '../drawer/drawer-spec.ts';
import { label, routeText, statusLook } from '../register/display.ts';
import { incomeLabel, tripEarned } from '../register/earnings.ts';
import { newAction } from '../register/openers.ts';
import { type RecordLine, RecordLines } from '../register/panels.tsx';
import { findRecord, fleetData, mayKeep, rowsOf, scoped, vehiclePlate } from '../register/records.ts';
import { WithRecords } from '../register/register-list.tsx';
import { postTankPurchaseExpense } from './fuel/tank-expense.ts';
import { dtcDescribe } from './tracking/fault-codes.ts';
import { nextServiceText } from './workshop/service-due.ts';

/**
 * Asks for confirmation before deleting, as the message tells the user that nothing can be
 * restored. Only the id is sent; the plate serves the texts.
 */
async function deleteVehicle({ vehicleId, plateNumber: plate }: RecordOf<'vehicle'>): Promise<void> {
  const isDeleted = await runRequest({
    confirm: {
      message: lang(
        `Delete vehicle ${plate} permanently? There is no trash — this cannot be undone.`,
        `Futa gari ${plate} kabisa? Haliendi Tupioni — hatua hii haiwezi kutenduliwa.`,
      ),
      danger: true,
    },
    request: () => fleetData.call('POST /tarvolt360/vehicles/delete', { body: { vehicleId } }),
    success: lang(`Vehicle ${plate} deleted.`, `Gari ${plate} limefutwa.`),
    failure: { opening: lang('Could not delete: ', 'Imeshindwa kufuta: ') },
  });
  // Closes the drawer the action was started from, and only on a truthy result, so otherwise the
  // record stays in view. It closes whichever overlay is on top, so the confirmation has to be
  // gone by then.
  if (isDeleted) closeTopOverlay();
}

async function optimizeRoute({ tripId, stops = [] }: RecordOf<'trip'>): Promise<void> {
  // Missing stops count as an empty list. With none or one the user gets a warning and no request
  // is sent; two are enough to go on.
  if (stops.length < 2)
    return toast(
      lang('Add at least two route stops before optimizing.', 'Weka angalau vituo viwili kabla ya kuboresha njia.'),
      'warning',
    );
  await runRequest({
    request: () => fleetData.call('POST /tarvolt360/trips/optimize-route', { query: scoped(), body: { tripId } }),
    // The message is built from the response. A missing or zero distance becomes an empty text, so
    // the toast never reads 'undefined km'.
    success: ({ routeDistanceKm, sandboxNote }) =>
      dotted(lang('Route optimized', 'Njia imeboreshwa'), routeDistanceKm ? `${routeDistanceKm} km` : '', sandboxNote),
  });
}

function Related({ title, lines }: { title: string; lines: RecordLine[] }) {
  return (
    <>
      <h3>{title}</h3>
      <RecordLines lines={lines} />
    </>
  );
}

/**
 * An undefined amount reads as zero litres.
 */
const inLitres = (litres = 0) => `${formatQuantity(litres)} L`;

/**
 * True for a purchase that counts and has no accounting invoice id yet; an issue never qualifies.
 * The warning badge and the 'Post to Accounting' action both rest on this test, so they appear and
 * vanish together, apart from the permission the action also needs.
 */
const isUnposted = (txn: RecordOf<'fuel_tank_txn'>) =>
  txn.txnType === 'purchase' && !txn.accountingInvoiceId && isCounted(txn);

/**
 * A transaction that does not count shows its own status, and this comes first. Of the rest, an
 * unposted purchase gets the warning, while an issue or a posted purchase gets no badge.
 */
function tankBadge(txn: RecordOf<'fuel_tank_txn'>): RecordLine['badge'] {
  if (!isCounted(txn)) return statusLook(txn.status);
  return isUnposted(txn) ? { label: lang('Not in Accounting', 'Haiko Uhasibu'), tone: 'warning' } : undefined;
}

/**
 * Shared by the tank's list and the transaction's own drawer, which takes the text as its name.
 * Changing the wording here changes both.
 */
function tankLine(txn: RecordOf<'fuel_tank_txn'>): RecordLine {
  return {
    type: 'fuel_tank_txn',
    id: txn.tankTxnId,
    text: dotted(label(txn.txnType), inLitres(txn.litres)),
    detail: dotted(formatCalendarDate(txn.txnDate), txn.vendorName, vehiclePlate(txn.vehicleId)),
    badge: tankBadge(txn),
  };
}

/**
 * The keys must be record types, because openDrawer looks an entry up by type. A type without an
 * entry still opens, with a drawer made from its form or its plain fields.
 */
export const drawers: Drawers = {
  vehicle: {
    needs: ['trip'],
    // Takes the first ten trips of this vehicle in the order rowsOf gives them. Nothing is sorted
    // here, so the heading 'Latest trips' depends on that order.
    describe: (vehicle) => {
      // The driver's fields are renamed to the names under which the new trip is given its
      // starting values.
      const { vehicleId, currentDriverEmployeeId: driverEmployeeId, currentDriverName: driverName } = vehicle;
      const trips = rowsOf('trip')
        .filter((trip) => trip.vehicleId === vehicleId)
        .slice(0, 10);
      return {
        extra: (
          <Related
            title={lang('Latest trips', 'Safari za karibuni')}
            lines={trips.map((trip) => ({
              type: 'trip',
              id: trip.tripId,
              text: dotted(trip.tripNumber, trip.customerName),
              detail: routeText(trip.origin, trip.destination),
              badge: statusLook(trip.status),
            }))}
          />
        ),
        actions: [
          newAction('trip', lang('New trip', 'Safari mpya'), { vehicleId, driverEmployeeId, driverName }),
          newAction('vehicleExpense', lang('Vehicle expense', 'Gharama ya gari'), { vehicleId }),
          mayKeep('vehicle') && {
            label: lang('Delete vehicle', 'Futa gari'),
            icon: Trash2,
            danger: true,
            // The danger flag beside this also makes the record drawer place the action after the
            // ordinary ones.
            run: () => deleteVehicle(vehicle),
          },
        ],
      };
    },
  },
  trip: {
    // The margin is tripEarned minus tripExpense, not the displayed income minus the expense, so
    // it need not equal the difference of the two figures. Earnings of 500 against expenses of 620
    // give -120 in the danger tone, while exactly zero counts as success. As an internal figure it
    // is shown on screen but left out of the print. A distance of zero or an empty stop list
    // yields false, which the drawer filters out.
    describe: (trip) => {
      const { tripId, incomeAmount = 0, stops = [] } = trip;
      const margin = tripEarned(trip) - tripExpense(trip);
      return {
        figures: [
          { label: incomeLabel(trip), value: formatMoney(incomeAmount) },
          { label: lang('Total trip expense', 'Jumla ya gharama za safari'), value: formatMoney(tripExpense(trip)) },
        ],
        internalFigures: [
          {
            label: lang('Margin before fuel', 'Faida kabla ya mafuta'),
            value: formatMoney(margin),
            tone: margin < 0 ? 'danger' : 'success',
          },
        ],
        facts: [
          tripDistance(trip) > 0 && {
            label: lang('Distance', 'Umbali'),
            value: `${formatQuantity(tripDistance(trip))} km`,
          },
          stops.length > 0 && {
            label: lang('Route stops', 'Vituo vya njiani'),
            value: routeText(...stops.map(({ name }) => name)),
            wide: true,
          },
        ],
        actions: [
          newAction('pod', label('proof_of_delivery'), { tripId }),
          mayKeep('trip') && { label: lang('Optimize route', 'Boresha njia'), run: () => optimizeRoute(trip) },
        ],
      };
    },
  },
  fuel_log: { describe: (log) => ({ name: dotted(vehiclePlate(log.vehicleId), inLitres(log.litres)) }) },
  fuel_tank: {
    // The transactions are requested inside the extra content and not through needs, so the
    // balance and average cost, which come from the tank itself, do not depend on them. The loose
    // null test covers null and undefined; an average of 0 is a real value and is formatted. The
    // list holds the first ten matching transactions in the order rowsOf gives.
    describe: ({ tankId, balanceLitres, avgCostPerLitre }) => ({
      figures: [
        { label: WORDS.balance(), value: inLitres(balanceLitres) },
        {
          label: lang('Avg cost', 'Wastani wa bei'),
          value: avgCostPerLitre == null ? undefined : formatMoney(avgCostPerLitre),
        },
      ],
      extra: (
        <WithRecords types={['fuel_tank_txn', 'vehicle']}>
          {() => (
            <Related
              title={lang('Latest purchases and issues', 'Manunuzi na utoaji wa karibuni')}
              lines={rowsOf('fuel_tank_txn')
                .filter((txn) => txn.tankId === tankId)
                .slice(0, 10)
                .map(tankLine)}
            />
          )}
        </WithRecords>
      ),
      actions: [
        newAction('fuelTankIssue', label('issue'), { tankId }),
        newAction('fuelTankPurchase', label('purchase'), { tankId }),
      ],
    }),
  },
  fuel_tank_txn: {
    needs: ['fuel_tank', 'vehicle'],
    // openDrawer loads no form for this type, so these facts stand in for the form's fields. Those
    // with an undefined or empty value are dropped by the drawer: an issue without a supplier
    // simply lacks that line, as does a transaction whose tank is not found. An amount of 0 is
    // still shown.
    describe: (txn) => ({
      name: tankLine(txn).text,
      facts: [
        { label: label('fuel_tank'), value: findRecord('fuel_tank', txn.tankId)?.name },
        { label: WORDS.date(), value: formatCalendarDate(txn.txnDate) },
        { label: WORDS.amount(), value: txn.amountTzs == null ? undefined : formatMoney(txn.amountTzs) },
        { label: WORDS.supplier(), value: txn.vendorName },
        { label: label('vehicle'), value: vehiclePlate(txn.vehicleId) },
        { label: WORDS.notes(), value: txn.note, wide: true },
      ],
      actions: [
        isUnposted(txn) &&
          mayKeep('fuel_tank_txn') && {
            label: lang('Post to Accounting', 'Ingiza Uhasibu'),
            // Offered only while the purchase has no invoice id, so a posted one cannot be posted
            // again from this drawer.
            run: () => postTankPurchaseExpense(txn),
          },
      ],
    }),
  },
  vehicle_defect: {
    // A work order is offered only while the defect is open. The defectId goes along with the
    // vehicle and title, which ties the new order to this defect.
    describe: (defect) => ({
      actions: [
        isOpenDefect(defect) &&
          newAction('workOrder', label('work_order'), {
            vehicleId: defect.vehicleId,
            defectId: defect.defectId,
            title: defect.title,
          }),
      ],
    }),
  },
  maintenance_schedule: {
    // The new work order receives the scheduleId and takes the schedule's name as its title.
    // Unlike with a defect, no condition on the record limits the action.
    describe: (schedule) => ({
      figures: [{ label: lang('Next due', 'Inayofuata'), value: nextServiceText(schedule) }],
      actions: [
        newAction('workOrder', label('work_order'), {
          vehicleId: schedule.vehicleId,
          scheduleId: schedule.scheduleId,
          title: schedule.scheduleName,
        }),
      ],
    }),
  },
  work_order: {
    needs: ['parts_usage'],
    // Lists every part that belongs to this order and passes isCounted, without a limit on the
    // number. Parts can be added only while isUnfinished holds for the order.
    describe: (order) => {
      const { vehicleId, workOrderId } = order;
      const parts = rowsOf('parts_usage').filter((part) => part.workOrderId === workOrderId && isCounted(part));
      return {
        extra: (
          <Related
            title={lang('Parts used', 'Vipuri vilivyotumika')}
            lines={parts.map((part) => ({
              type: 'parts_usage',
              id: part.partsUsageId,
              text: `${part.quantity} × ${part.itemName}`,
              detail: formatMoney(part.totalCostAmount),
            }))}
          />
        ),
        actions: [
          isUnfinished(order) &&
            newAction('partsUsage', lang('Add parts', 'Ongeza vipuri'), { vehicleId, workOrderId }),
        ],
      };
    },
  },
  parts_usage: { describe: ({ itemName }) => ({ name: itemName }) },
  inspection_check: {
    // A check without a truthy result is shown as failed, including one where the result is
    // missing. A record without a checklist gives an empty list.
    describe: ({ checklist = [] }) => ({
      extra: (
        <ItemList>
          {checklist.map((item) => (
            <Item
              title={label(item.label)}
              trailing={
                <Badge tone={item.passed ? 'success' : 'danger'}>{label(item.passed ? 'passed' : 'failed')}</Badge>
              }
            />
          ))}
        </ItemList>
      ),
    }),
  },
  compliance_document: {
    // The fallback is needed here because the drawer replaces only an undefined name, not an empty
    // one. A name equal to the type's label then makes the drawer use its first fact, if that is a
    // text, as the name.
    describe: (document) => ({
      name: dotted(label(document.documentType), document.referenceNumber) || label('compliance_document'),
    }),
  },
  vehicle_diagnostic: {
    // The name joins the raw code with its description, so the code stays readable beside the
    // explanation.
    describe: ({ faultCode }) => ({ name: dotted(faultCode, dtcDescribe(faultCode).description) }),
  },
  vehicle_position: {
    needs: ['vehicle'],
    // A speed of 0 is shown, since only null and undefined count as unknown. The device id stands
    // in for the source on the same terms, so an empty source is not replaced by it.
    describe: ({ vehicleId, recordedAt, lat, lng, speedKmh, source, deviceId }) => ({
      name: vehiclePlate(vehicleId),
      facts: [
        { label: lang('Last seen', 'Lilionekana'), value: formatDateTime(recordedAt) },
        { label: 'Lat, Lng', value: `${lat}, ${lng}` },
        { label: lang('Speed', 'Mwendo'), value: speedKmh == null ? undefined : `${speedKmh} km/h` },
        { label: lang('Source', 'Chanzo'), value: source ?? deviceId },
      ],
    }),
  },
};
