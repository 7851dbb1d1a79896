/*
 * Rolls the flat list of coffee records up into batches, grower rows, driver accounts and release
 * orders. Each roll-up groups records by a reference or a name and then sums or overrides figures
 * within the group. Nothing is stored, so a figure is corrected by its records alone. Batches and
 * the latest driver registration depend on records that come oldest first.
 */
import {
  detailNumber,
  type Details,
  detailText,
  groupedByName,
  type ManufacturingAction,
  plainNumber,
} from '#contract/manufacturing/action.ts';
import { batchOf, DELIVERY_TYPES, PIPELINE } from '#contract/manufacturing/coffee/chain.ts';
import { ADVANCE, contractFigures, farmerOf, isGrant } from '#contract/manufacturing/coffee/growers.ts';
import { shortageKg, twoPlaces } from '#contract/manufacturing/coffee/weight-chain.ts';
import { sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { restated } from '#features/manufacturing-records/record-money.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { momentOf } from '../../history/detail-columns.ts';
import { kgText, ofType, type Records, totalOf } from './figures.ts';

/**
 * Ranks start at 1, so that a stage of 0 can mean that no pipeline phase was recorded.
 */
const STAGE_RANK = new Map<string, number>(PIPELINE.map((phase, index) => [phase, index + 1]));

/** Records without a key are left out. */
export function groupedBy(records: Records, keyOf: (details: Details) => string): [string, ManufacturingAction[]][] {
  // Groups come in the order in which their keys first appear, and records keep their order within
  // a group. The filter drops the group whose key is the empty string.
  return [...Map.groupBy(records, ({ details }) => keyOf(details))].filter(([key]) => key);
}

/**
 * The starting point of a batch before any record is applied. Its numbers must start at zero
 * because the handlers below add to them.
 */
function untoldBatch(batch: string, actions: ManufacturingAction[]) {
  const sums = { cherryKg: 0, parchmentKg: 0, greenKg: 0, estimatedKg: 0, movedKg: 0, movedLossKg: 0 };
  return { batch, ...sums, grade: '', cropType: '', varianceReason: '', stage: 0, regrade: false, actions };
}

export type Batch = ReturnType<typeof untoldBatch>;

function addDelivery(batch: Batch, details: Details): void {
  // The latest delivery that names a crop wins; one without it leaves the earlier name standing.
  batch.cropType = detailText(details, 'Crop type') || batch.cropType;
}

/** What a record tells of its batch, by its type. The others only stand in its history. */
const TOLD: Partial<Record<string, (batch: Batch, details: Details) => void>> = {
  'coffee-cherry-intake'(batch, details) {
    // Adds up, since a batch can take several deliveries: 300 kg and then 200 kg give 500.
    batch.cherryKg += detailNumber(details, 'Cherry kg');
    addDelivery(batch, details);
  },
  'coffee-parchment-intake'(batch, details) {
    batch.parchmentKg += detailNumber(details, 'Parchment kg');
    addDelivery(batch, details);
  },
  'coffee-retention'(batch, details) {
    // The latest result decides, so a pass after a fail clears the flag.
    batch.regrade = nameKey(detailText(details, 'Result')) === 'fail';
  },
  'coffee-wet-mill'(batch, details) {
    // Replaces the earlier estimate instead of adding to it. A written zero replaces it as well,
    // since only a missing number falls through.
    batch.estimatedKg = plainNumber(details['Estimated output kg']) ?? batch.estimatedKg;
  },
  'coffee-milling'(batch, details) {
    batch.greenKg += detailNumber(details, 'Green bean kg out');
    batch.varianceReason = detailText(details, 'Variance reason') || batch.varianceReason;
  },
  'coffee-grading'(batch, details) {
    batch.grade = detailText(details, 'Grade') || batch.grade;
  },
  'coffee-movement-dispatch'(batch, details) {
    batch.movedKg += detailNumber(details, 'Net kg');
  },
  'coffee-movement-receipt'(batch, details) {
    // Only a negative variance is a loss: -12 adds 12 and +5 adds nothing, so a gain on one trip
    // does not hide the loss of another.
    batch.movedLossKg += Math.max(0, -detailNumber(details, 'Variance kg'));
  },
};

/** From records in their order of time. */
export function batchesOf(records: Records): Batch[] {
  return groupedBy(records, batchOf).map(([reference, actions]) => {
    const batch = untoldBatch(reference, actions);
    for (const { actionType, details } of actions) {
      // A type without a handler is skipped here but still counts for the stage below and stays in
      // the batch's actions.
      TOLD[actionType]?.(batch, details);
      // Takes the highest rank, so a late record of an earlier phase does not move the batch back.
      batch.stage = Math.max(batch.stage, STAGE_RANK.get(actionType) ?? 0);
    }
    return batch;
  });
}

/**
 * Undoes the offset of the ranks. A stage of 0 reads index -1 and gives undefined.
 */
export const furthestPhase = ({ stage }: Batch) => PIPELINE[stage - 1];

const ON_TARGET_PCT = 5;

/** The green output against the wet mill's estimate. */
export function yieldVariance({ estimatedKg, greenKg }: Pick<Batch, 'estimatedKg' | 'greenKg'>): BadgeLook | undefined {
  // Without both an estimate and an output there is nothing to compare, so no badge is given.
  if (estimatedKg <= 0 || greenKg <= 0) return undefined;
  const delta = twoPlaces(greenKg - estimatedKg);
  // Multiplies instead of dividing, and the limit itself is still on target. Against an estimate
  // of 200 kg, 190 gives 1,000 <= 1,000 and is on target, while 189 gives 1,100 and shows a
  // shortage of 11 kg.
  if (Math.abs(delta) * 100 <= ON_TARGET_PCT * estimatedKg)
    return { label: lang('On target', 'Sawa na lengo'), tone: 'success' };
  if (delta < 0) return { label: lang('Shortage ', 'Pungufu ') + kgText(-delta), tone: 'danger' };
  return { label: lang('Excess +', 'Ziada +') + kgText(delta), tone: 'warning' };
}

/**
 * Each amount is restated in shillings before the sum, whatever currency its record was kept in.
 */
export const advancedOf = (advances: Records) =>
  sumBy(advances, ({ details }) => restated(detailNumber(details, 'Amount (TZS)'), details));

/**
 * Grants are left out because they are not to be paid back.
 */
export const recoverableOf = (records: Records) =>
  advancedOf(ofType(records, ADVANCE).filter(({ details }) => !isGrant(details)));

/** One row for each grower, the largest contracts first. */
export function growerLedger(records: Records) {
  const rows = groupedByName(records, farmerOf).map(([farmer, own]) => {
    const contracts = ofType(own, 'coffee-farm-contract');
    const visits = ofType(own, 'coffee-field-visit').map(momentOf);
    return {
      farmer,
      // A contract that was saved without these figures has them worked out from its area and price.
      contracted: sumBy(contracts, ({ details }) => contractFigures(details).kg),
      contractValue: sumBy(
        contracts,
        ({ details }) => detailNumber(details, 'Contract value (TZS)') || contractFigures(details).value,
      ),
      advanced: advancedOf(ofType(own, ADVANCE)),
      recoverable: recoverableOf(own),
      deliveredKg: totalOf(ofType(own, ...DELIVERY_TYPES), 'Cherry kg', 'Parchment kg'),
      visits: visits.length,
      lastVisit: visits.toSorted().at(-1) ?? '',
      contracts: contracts.map(({ details }) => detailText(details, 'Contract ref') || '—'),
    };
  });
  // Growers without a contract have zero here and so come last.
  return rows.toSorted((one, other) => other.contracted - one.contracted);
}

/** What a driver brought, fell short by and has settled. */
export function driverAccount(driver: string, own: Records) {
  // Expects records of this driver alone; driverAccounts does that grouping.
  const tickets = ofType(own, 'coffee-weighbridge');
  const shortage = twoPlaces(sumBy(tickets, ({ details }) => shortageKg(details)));
  const settled = totalOf(ofType(own, 'coffee-driver-liability'), 'Settled kg');
  // The registration is the last one in the given order, and undefined where there is none.
  // Outstanding stops at zero: 50 kg short with 60 kg settled leaves 0, not -10.
  return {
    driver,
    registration: ofType(own, 'coffee-driver').at(-1),
    trips: tickets.length,
    declared: totalOf(tickets, 'Declared kg'),
    actual: totalOf(tickets, 'Actual kg'),
    shortage,
    settled,
    outstanding: Math.max(0, twoPlaces(shortage - settled)),
  };
}

export const driverAccounts = (records: Records) =>
  groupedByName(records, (details) => detailText(details, 'Driver', 'Driver name')).map(([driver, own]) =>
    driverAccount(driver, own),
  );

/**
 * Absorbs the tiny errors of adding decimal weights. With 100 kg ordered, 99.9995 shipped counts
 * as fulfilled and 99.99 as partial.
 */
const WEIGHING_SLACK_KG = 0.001;

/** Each order with all that was ever shipped against it. */
export function releaseProgress(orders: Records, shipments: Records) {
  const referenceOf = (details: Details) => detailText(details, 'Release ref');
  // Shipments are grouped once up front, so each order only needs a lookup. Those without a
  // reference are dropped and count towards no order.
  const byReference = new Map(groupedBy(shipments, referenceOf));
  return orders.map((order) => {
    const reference = referenceOf(order.details);
    const ordered = detailNumber(order.details, 'Ordered kg');
    const shipped = sumBy(byReference.get(reference) ?? [], ({ details }) => detailNumber(details, 'Released kg'));
    // Only matters once something was shipped; the state below stays open while the sum is zero.
    const begun = shipped + WEIGHING_SLACK_KG < ordered ? 'partial' : 'fulfilled';
    return {
      order,
      reference,
      ordered,
      shipped,
      outstanding: Math.max(0, twoPlaces(ordered - shipped)),
      state: shipped > 0 ? begun : 'open',
    };
  });
}

/**
 * Orders keep the order of the records, which the release log then reverses to show the newest
 * first.
 */
export const releasesIn = (records: Records) =>
  releaseProgress(ofType(records, 'coffee-release-order'), ofType(records, 'coffee-release-fulfil'));
