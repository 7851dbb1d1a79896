/*
 * Builds the address that opens the fleet's entry for a saved cost or fuel record. `fleetCopyOf`
 * searches the tank's moves for fuel and the maintenance records for the rest, and adds the id of
 * the match to the tab's address. A list that could not be read gives the bare tab, just as no
 * match does.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import { dayOfRecord, detailNumber, detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { isFuelPurchase, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { companyData } from '#core/session/company-data.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { fleetVehicles, vehicleByPlate } from './fleet-register.ts';

interface Copy {
  status?: string | undefined;
}

/**
 * An entry without a status counts as standing.
 */
const isLeft = ({ status }: Copy) => status !== 'cancelled';

async function tankCopy(record: ManufacturingAction): Promise<string | undefined> {
  const { details } = record;
  const moves = await companyData.rows('GET /tarvolt360/fuel-tank-transactions', 'tankTransactions?');
  // Keeps a purchase of 200 litres apart from an issue of 200 litres on the same day.
  const type = isFuelPurchase(details) ? 'purchase' : 'issue';
  return moves.ok
    ? moves.data.find(
        (move) =>
          isLeft(move) &&
          move.txnType === type &&
          Number(move.litres) === detailNumber(details, 'Litres') &&
          calendarDay(move.txnDate) === dayOfRecord(record),
      )?.tankTxnId
    : undefined;
}

async function costCopy(record: ManufacturingAction): Promise<string | undefined> {
  const { details } = record;
  // The vehicles load alongside because `vehicleByPlate` below reads the list already held and
  // fetches nothing itself.
  const [costs] = await Promise.all([
    companyData.rows('GET /tarvolt360/maintenance-records', 'maintenanceRecords?'),
    fleetVehicles.load(),
  ]);
  const vehicleId = vehicleByPlate(detailText(details, 'Vehicle'))?.vehicleId;
  return costs.ok
    ? costs.data.find(
        (cost) =>
          isLeft(cost) &&
          cost.vehicleId === vehicleId &&
          Number(cost.costAmount) === detailNumber(details, 'Amount (TZS)') &&
          calendarDay(cost.maintenanceDate) === dayOfRecord(record),
      )?.maintenanceId
    : undefined;
}

export const fleetTabOf = ({ actionType }: ManufacturingAction) =>
  pageAddress(`/tarvolt360/?tab=${actionType === TYPE.fuel ? 'fuel' : 'maintenance'}`);

/** Neither record names the other, so the copy is told by its day and its figures. Without one it is the fleet's list. */
export async function fleetCopyOf(record: ManufacturingAction): Promise<string> {
  const isFuel = record.actionType === TYPE.fuel;
  const id = await (isFuel ? tankCopy(record) : costCopy(record));
  // The tab's address already has its `?tab=`, so the id is joined with `&`.
  return fleetTabOf(record) + (id ? `&${isFuel ? 'fuel_tank_txn' : 'maintenance'}=${encodeURIComponent(id)}` : '');
}
