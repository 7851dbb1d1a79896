/*
 * Holds the lists that are read beside the farm records and builds one index from them all. The
 * index is computed from whatever has arrived so far, and farmView rests on farmStore alone, so a
 * slow work log or worker list does not hold up the screens.
 */
import { computed } from '@preact/signals';
import { type FarmIndex, indexFarms } from '#contract/farming/manage/farm-index.ts';
import { joined } from '#core/requests/joined.ts';
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { manageData, wholeList } from './farm-requests.ts';
import { farmBlob, farmStore } from './farm-store.ts';

/**
 * A reply of exactly 5000 rows may have been cut short, so wholeList asks again with 20,000.
 */
export const workLogs = wholeList('/contract-farming/work-log', 5000, (query) =>
  manageData.rows('GET /contract-farming/work-log', 'logs?', { query }),
);
/** Older records hold `name` and `phone`. */
export const serverWorkers = wholeList('/contract-farming/workers', 500, async (query) =>
  mapResult(await manageData.rows('GET /contract-farming/workers', 'workers', { query }), (workers) =>
    workers.map((worker) => ({
      ...worker,
      fullName: worker.fullName || worker.name,
      phoneNumber: worker.phoneNumber ?? worker.phone,
    })),
  ),
);
export const workerGroups = manageData.list('GET /contract-farming/worker-groups', 'groups?');
const staff = companyData.resource('GET /hr/employees');
/**
 * The first of the three keys that is present wins, even with an empty list, since ?? passes over
 * only null and undefined.
 */
export const hrEmployees = joined(
  [staff],
  () => staff.data?.employees ?? staff.data?.items ?? staff.data?.records ?? [],
);

const index = computed(() => {
  const logs = workLogs.data ?? [];
  // The groups are read only when an entry needs one's name.
  const groups = logs.some(({ groupId, groupName }) => groupId && !groupName) ? workerGroups.data : undefined;
  return indexFarms(farmBlob(), { logs, workers: serverWorkers.data, groups });
});

/** The farm records with their lookups. The work log joins the figures when it arrives. */
export function farmIndex(): FarmIndex {
  return index.value;
}

export const farmView = joined([farmStore], farmIndex);
