/*
 * Decides which listed people count as farmers, which records belong to each, and how near their
 * contracts are to falling due. `recordsByFarmer` groups the records once and hands back a lookup,
 * which `nearestHarvestFarmer` uses to score each farmer by the times from `timesToDue`. Nothing
 * is stored here, and the current time is always an argument.
 */
import { DAY_MS } from '#contract/durations.ts';
import type { FarmWorker } from '#contract/farming/labour/labour-records.ts';
import {
  type Contract,
  contractDueDate,
  type Details,
  type Farmer,
  farmerIdOf,
  farmerNameOf,
  type SchemeRecord,
} from '#contract/farming/scheme.ts';
import { nameKey } from '#contract/name-key.ts';

export const idOfFarmer = (farmer: Farmer) => farmer.id || farmer.farmerId || '';

export const phoneOf = (farmer: Farmer) => farmer.phoneNumber || farmer.phone || '';

/** As the form that edits a farmer names them. */
export const farmerDetails = (farmer: Farmer): Details => ({
  'Farmer ID': farmer.farmerId || farmer.id || '',
  'Farmer name': farmer.name ?? '',
  Phone: phoneOf(farmer),
  Region: farmer.region ?? '',
  'Primary crop': farmer.crop ?? '',
  'Payment method': farmer.paymentMethod ?? '',
  'KYC status': farmer.kycStatus ?? '',
  Note: farmer.note ?? '',
});

/** A record that holds a farmer's id is theirs alone, even where another farmer has the same name. */
export function recordsByFarmer<Row extends SchemeRecord>(records: readonly Row[]): (farmer: Farmer) => Row[] {
  // The `name:` prefix keeps names apart from ids in the one map. No group has an empty key, so a
  // farmer without an id finds nothing by it.
  const groups = Map.groupBy(records, (record) => farmerIdOf(record) || `name:${farmerNameOf(record)}`);
  // A record that holds only a name goes to every farmer of exactly that name.
  return (farmer) => [
    ...(groups.get(idOfFarmer(farmer)) ?? []),
    ...((farmer.name && groups.get(`name:${farmer.name}`)) || []),
  ];
}

function isPlaceholder({ name, farmerName, region, crop }: Farmer): boolean {
  return (
    ['', 'unnamed farmer'].includes(nameKey(name || farmerName)) ||
    (nameKey(region) === 'unspecified region' && nameKey(crop) === 'unspecified crop')
  );
}

/** The server also lists placeholders and copies of workers. They count as farmers only once a record names them. */
export function realFarmers(
  listed: readonly Farmer[],
  records: readonly SchemeRecord[],
  workers: readonly FarmWorker[],
): Farmer[] {
  const identity = (name?: string, phone?: string) => `${nameKey(name)}|${nameKey(phone)}`;
  const workerIdentities = new Set(
    workers.map((worker) => identity(worker.fullName || worker.name, worker.phoneNumber || worker.phone)),
  );
  // Empty ids and names are dropped, or a placeholder without an id would match any record that
  // lacks one.
  const ids = new Set(records.map(farmerIdOf).filter(Boolean));
  const names = new Set(records.map(farmerNameOf).filter(Boolean));
  return listed.filter((farmer) => {
    // Without a phone, a name alone would make a farmer a copy of a worker.
    const isWorker = phoneOf(farmer) !== '' && workerIdentities.has(identity(farmer.name, phoneOf(farmer)));
    return !(isPlaceholder(farmer) || isWorker) || ids.has(idOfFarmer(farmer)) || names.has(farmer.name ?? '');
  });
}

function timesToDue(contracts: readonly Contract[], now: number): number[] {
  // A missing or unreadable date parses to NaN and is dropped here.
  return contracts.map((contract) => Date.parse(contractDueDate(contract)) - now).filter(Number.isFinite);
}

/** To the nearest due date, past or coming; below zero when it is overdue. */
export function daysToDue(contracts: readonly Contract[], now: number): number | undefined {
  const [nearest] = timesToDue(contracts, now).toSorted((one, other) => Math.abs(one) - Math.abs(other));
  // `+ 0` turns -0 into 0: 12 hours overdue is -0.5 days, which rounds to -0.
  return nearest === undefined ? undefined : Math.round(nearest / DAY_MS) + 0;
}

/**
 * Scores are milliseconds. This one is about 317 years, so a real coming date ranks before it, and
 * `NO_CONTRACT` must stay higher still.
 */
const NO_COMING_HARVEST = 1e13;
const NO_CONTRACT = 1e14;

export function nearestHarvestFarmer(
  farmers: readonly Farmer[],
  contracts: readonly Contract[],
  now: number,
): Farmer | undefined {
  const contractsOf = recordsByFarmer(contracts);
  const scored = farmers.map((farmer) => {
    const own = contractsOf(farmer);
    const coming = timesToDue(own, now).filter((time) => time >= 0);
    // The fallback also keeps `Math.min` from giving Infinity when nothing is coming. Equal scores
    // keep the listed order.
    return { farmer, score: Math.min(...coming, own.length > 0 ? NO_COMING_HARVEST : NO_CONTRACT) };
  });
  return scored.toSorted((one, other) => one.score - other.score)[0]?.farmer;
}
