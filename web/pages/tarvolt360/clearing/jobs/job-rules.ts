/*
 * Holds the rules by which job lists, the board and the warehouse read clearing records. They are
 * plain functions over the records passed in, and change none of them. Shipment stages build on
 * the board's columns, so a change to that mapping also moves jobs in the tracking list.
 */
import { calendarDay, daysBetween, today } from '#contract/calendar-day.ts';
import type { ClearingJob, ClearingPackage } from '#contract/fleet/clearing/clearing-records.ts';
import { isCounted } from '#contract/fleet/fleet-rules.ts';

export const isActiveJob = ({ status }: ClearingJob) => status !== 'completed' && status !== 'cancelled';

/**
 * Only statuses that differ from their column's name are listed. Others pass through as they are,
 * and an empty one becomes draft.
 */
const BOARD_COLUMNS: Partial<Record<string, string>> = {
  new_job: 'draft',
  awaiting_documents: 'documents',
  documents_submitted: 'documents',
  awaiting_assessment: 'customs',
  customs_processing: 'customs',
  duty_payment_pending: 'customs',
  release_pending: 'customs',
  delivery_arranged: 'delivered',
};

/** A cancelled job is on no column. */
export const boardColumn = ({ status }: ClearingJob) => BOARD_COLUMNS[status ?? ''] ?? (status || 'draft');

/**
 * Whatever is neither arrived nor in customs or documents counts as in transit, and that includes
 * a draft.
 */
function shipmentStage(job: ClearingJob) {
  const column = boardColumn(job);
  if (['released', 'delivered', 'completed'].includes(column)) return 'arrived';
  return column === 'customs' || column === 'documents' ? column : 'in_transit';
}

/** The open jobs, the most overdue first and those without an ETA last. */
export function shipmentTrackingRows(jobs: readonly ClearingJob[], day = today()) {
  return jobs
    .filter(isActiveJob)
    .map((job) => {
      const eta = calendarDay(job.eta);
      const etaDays = eta ? daysBetween(day, eta) : undefined;
      const stage = shipmentStage(job);
      // An ETA three days past gives -3 and is an exception, unless the shipment has arrived. A
      // missing ETA is never one.
      return { job, etaDays, stage, exception: stage !== 'arrived' && etaDays !== undefined && etaDays < 0 };
    })
    .toSorted((one, other) => (one.etaDays ?? Number.MAX_SAFE_INTEGER) - (other.etaDays ?? Number.MAX_SAFE_INTEGER));
}

export function checklistRows(jobs: readonly ClearingJob[]) {
  // The place in the checklist is part of the key, so two items with the same label stay apart.
  return jobs.flatMap((job) =>
    (job.documentChecklist ?? []).map((item, place) => ({ job, item, key: `${job.clearingJobId}:${place}` })),
  );
}

export interface WarehouseItem extends Omit<ClearingPackage, 'packageId'> {
  /** Absent while a job stands in for its cargo. */
  packageId?: string;
  ref: string;
  job: ClearingJob | undefined;
  status: string;
}

/** Until the first package is received, each job stands in for its cargo. */
export function warehouseItems(packages: readonly ClearingPackage[], jobs: readonly ClearingJob[]): WarehouseItem[] {
  // A single package is enough to end this: from then on, jobs without packages are not listed.
  if (packages.length === 0) {
    return jobs.filter(isCounted).map((job) => ({
      job,
      ref: job.containerNumber || job.awbNumber || job.blNumber || job.jobNumber || '-',
      gateStatus: 'not_received',
      status: job.status || 'draft',
    }));
  }
  const jobsById = new Map(jobs.map((job) => [job.clearingJobId, job]));
  // A package whose job is not among those given is still listed, with job undefined.
  return packages.map((cargo) => ({
    ...cargo,
    job: jobsById.get(cargo.clearingJobId ?? ''),
    ref: cargo.packageNumber || cargo.containerNumber || '-',
    status: cargo.status || 'expected',
  }));
}
