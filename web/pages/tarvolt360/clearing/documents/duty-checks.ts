/*
 * Derives two reports from customs records: entered duty against computed duty for each
 * declaration, and the landed cost for each job. Both group the detail rows first and then build
 * one row per parent. Both prefer the figures on the declaration and fall back on its HS lines,
 * and both drop rows with nothing to show.
 */
import { isBillable, stands } from '#contract/fleet/clearing/charge-rules.ts';
import type {
  ClearingCharge,
  ClearingJob,
  ClearingPackage,
  CustomsDeclaration,
  CustomsHsLine,
  Taxed,
} from '#contract/fleet/clearing/clearing-records.ts';
import { computeDuty } from '#contract/fleet/clearing/customs-duty.ts';
import { sumBy } from '#contract/money.ts';

const TOLERATED_SHARE = 0.02;
const TOLERATED_SHILLINGS = 1000;

const customsValue = (rows: readonly Taxed[]) => sumBy(rows, (row) => row.customsValueAmount);
const taxesOf = ({ dutyAmount = 0, vatAmount = 0, exciseAmount = 0 }: Taxed) => dutyAmount + vatAmount + exciseAmount;

export function dutyReconRows(declarations: readonly CustomsDeclaration[], hsLines: readonly CustomsHsLine[]) {
  const linesOf = Map.groupBy(hsLines, (line) => line.declarationId);
  return declarations
    .map((declaration) => {
      const lines = linesOf.get(declaration.declarationId) ?? [];
      const computedDuty = sumBy(
        lines,
        (line) => computeDuty(line.hsCode ?? '', line.customsValueAmount, {}).dutyAmount,
      );
      // The duty on the declaration wins; the sum of its lines counts when that is missing or
      // zero. Adding the two would count the same duty twice.
      const enteredDuty = declaration.dutyAmount || sumBy(lines, (line) => line.dutyAmount);
      const variance = enteredDuty - computedDuty;
      // The larger limit applies: a computed duty of 30,000 tolerates 1,000, since 2% is just 600,
      // while 200,000 tolerates 4,000. With no computed duty there is nothing to compare with, so
      // no flag is set.
      const flag =
        computedDuty > 0 && Math.abs(variance) > Math.max(computedDuty * TOLERATED_SHARE, TOLERATED_SHILLINGS);
      const cif = declaration.customsValueAmount || customsValue(lines);
      return { declaration, cif, computedDuty, enteredDuty, variance, flag, lines: lines.length };
    })
    .filter(({ lines, cif }) => lines > 0 || cif > 0);
}

interface Shipments {
  jobs: readonly ClearingJob[];
  declarations: readonly CustomsDeclaration[];
  hsLines: readonly CustomsHsLine[];
  charges: readonly ClearingCharge[];
  packages: readonly ClearingPackage[];
}

/**
 * Groups the rows once and returns a lookup by job, which gives an empty list for a job without
 * rows.
 */
function byJob<Row extends { clearingJobId?: string }>(rows: readonly Row[], jobOf = (row: Row) => row.clearingJobId) {
  const groups = Map.groupBy(rows, jobOf);
  return (job: ClearingJob) => groups.get(job.clearingJobId) ?? [];
}

/** Duty and VAT that the agent paid are billed on, and must not count beside the declared ones. */
const isTax = ({ category = '' }: ClearingCharge) => ['customs_duty', 'vat'].includes(category);

export function landedCostRows({ jobs, declarations, hsLines, charges, packages }: Shipments) {
  const declaredFor = new Map(
    declarations.map((declaration) => [declaration.declarationId, declaration.clearingJobId]),
  );
  const declarationsOf = byJob(declarations);
  // A line without a job of its own belongs to the job of its declaration.
  const linesOf = byJob(hsLines, (line) => line.clearingJobId || declaredFor.get(line.declarationId ?? ''));
  const chargesOf = byJob(charges.filter((charge) => stands(charge) && isBillable(charge)));
  const packagesOf = byJob(packages);
  return jobs
    .map((job) => {
      const cif = customsValue(declarationsOf(job)) || customsValue(linesOf(job));
      const taxes =
        sumBy(declarationsOf(job), (declared) => declared.totalTaxesAmount || taxesOf(declared)) ||
        sumBy(linesOf(job), taxesOf);
      // With a CIF of 1,000,000, taxes of 430,000, a 200,000 fee and a 250,000 customs_duty
      // charge, charged is 200,000 and landed 1,630,000. Without declared taxes the duty charge
      // would count.
      const charged = sumBy(chargesOf(job), (charge) => (taxes > 0 && isTax(charge) ? 0 : charge.totalAmount));
      const units = sumBy(packagesOf(job), (cargo) => cargo.quantity);
      const landed = cif + taxes + charged;
      // 1,630,000 over 100 units gives 16,300. Zero units leave perUnit undefined instead of
      // dividing by zero.
      return { job, cif, taxes, charges: charged, landed, perUnit: units ? Math.round(landed / units) : undefined };
    })
    .filter(({ landed }) => landed > 0)
    .toSorted((one, other) => other.landed - one.landed);
}
