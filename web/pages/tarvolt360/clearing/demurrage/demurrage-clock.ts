/*
 * Works out how long each package has stood in the yard, how that compares with its free days, and
 * what the overdue days cost. demurrageRows drops the packages whose clock has stopped and turns
 * the rest into rows. Such a row then goes to unbilledDays, which subtracts days already charged,
 * and the remaining days go to demurrageCharge, which builds the charge body.
 */
import { DAY_MS } from '#contract/durations.ts';
import { stands } from '#contract/fleet/clearing/charge-rules.ts';
import type { ClearingCharge, ClearingJob, ClearingPackage } from '#contract/fleet/clearing/clearing-records.ts';
import { momentOf } from '#contract/fleet/rental/rental-pricing.ts';
import { sumBy, toAmount } from '#contract/money.ts';

export interface DemurrageSettings {
  demurrageFreeDaysDry: number;
  demurrageFreeDaysReefer: number;
  demurrageFreeDaysTransit: number;
  demurrageDailyRate: number;
  demurrageAlertLeadDays: number;
}

/**
 * The reefer test comes first, so a refrigerated container in transit gets the reefer days. A
 * setting that comes to zero gives way to the fixed number after it.
 */
function freeDaysForPackage(cargo: ClearingPackage, job: ClearingJob | undefined, settings: DemurrageSettings): number {
  const { description = '', packageType = '' } = cargo;
  if (/reefer|refrigerat/i.test(description) || /reefer/i.test(packageType))
    return toAmount(settings.demurrageFreeDaysReefer) || 7;
  if (/transit/i.test(`${job?.status} ${description}`)) return toAmount(settings.demurrageFreeDaysTransit) || 30;
  return toAmount(settings.demurrageFreeDaysDry) || 14;
}

function isOnTheClock({ packageType, status, gateStatus }: ClearingPackage): boolean {
  return packageType !== 'parcel' && status !== 'released' && status !== 'delivered' && gateStatus !== 'gate_out';
}

/**
 * The last free day is not overdue yet: with toFree at 0 and a lead of 3 days the result is
 * at_risk.
 */
function riskOf(toFree: number, leadDays: number) {
  if (toFree < 0) return 'overdue';
  return toFree <= leadDays ? 'at_risk' : 'ok';
}

export type DemurrageRow = ReturnType<typeof demurrageRows>[number];

/** The most overdue first. */
export function demurrageRows(
  packages: readonly ClearingPackage[],
  jobs: readonly ClearingJob[],
  settings: DemurrageSettings,
  now = Date.now(),
) {
  const jobsById = new Map(jobs.map((job) => [job.clearingJobId, job]));
  const rate = toAmount(settings.demurrageDailyRate);
  const rows = packages.filter(isOnTheClock).map((cargo) => {
    const { packageId, clearingJobId = '' } = cargo;
    const job = jobsById.get(clearingJobId);
    const start = momentOf(cargo.receivedAt || cargo.gateInAt || cargo.createdAt);
    // A start of NaN makes the difference NaN, which becomes 0 here so that it cannot spread into
    // the amount and the sort. hasStart keeps the distinction.
    const daysIn = Math.floor((now - start) / DAY_MS) || 0;
    const freeDays = freeDaysForPackage(cargo, job, settings);
    // With 14 free days and 17 days in, toFree is -3 and overdue is 3; at a rate of 50,000 the
    // amount is 150,000.
    const toFree = freeDays - daysIn;
    const overdue = Math.max(-toFree, 0);
    return {
      packageId,
      clearingJobId,
      ref: cargo.packageNumber || cargo.containerNumber || '-',
      containerNumber: cargo.containerNumber,
      jobNumber: job?.jobNumber || clearingJobId,
      clientName: job?.clientName || '-',
      daysIn,
      freeDays,
      overdue,
      toFree,
      status: riskOf(toFree, toAmount(settings.demurrageAlertLeadDays)),
      rate,
      amount: overdue * rate,
      hasStart: !Number.isNaN(start),
    } as const;
  });
  return rows.toSorted((one, other) => one.toFree - other.toFree);
}

/** The overdue days that no charge of the job has billed yet. PKG-1 is not named by a charge for PKG-10. */
export function unbilledDays(row: DemurrageRow, charges: readonly ClearingCharge[]): number {
  // Turns brackets, commas, colons and runs of spaces into single spaces and pads both ends, so
  // that includes matches whole words only.
  const spaced = (text = '') => ` ${text.replaceAll(/[\s(),:]+/g, ' ').trim()} `;
  const names = [row.ref, row.containerNumber].filter(Boolean).map(spaced);
  const billed = charges.filter(
    (charge) =>
      charge.clearingJobId === row.clearingJobId &&
      charge.category === 'demurrage' &&
      stands(charge) &&
      names.some((name) => spaced(charge.chargeName).includes(name)),
  );
  // With 5 days overdue and 3 billed, 2 remain. Billing more than is overdue gives 0, not a
  // negative count.
  return Math.max(row.overdue - sumBy(billed, (charge) => charge.quantity), 0);
}

/**
 * unbilledDays later recognises this charge by its job, its category and the ref within its name,
 * and subtracts its quantity. Changing any of these here would let the same days be billed twice.
 */
export function demurrageCharge({ clearingJobId, ref, rate }: DemurrageRow, days: number) {
  return {
    clearingJobId,
    chargeCode: 'DEMURRAGE',
    chargeName: `Demurrage — ${ref} (${days} ${days === 1 ? 'day' : 'days'})`,
    category: 'demurrage',
    chargeType: 'disbursement',
    taxTreatment: 'out_of_scope',
    quantity: days,
    unitAmount: rate,
    totalAmount: days * rate,
    billableToClient: true,
    payableToSupplier: true,
    supplierName: 'Port / shipping line',
    status: 'approved',
  };
}
