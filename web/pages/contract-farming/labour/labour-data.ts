/*
 * Holds the lists that the labour screens share. Jobs, advances, settlements, expense groups and
 * projects are read from the server, while workers and names are derived from lists loaded
 * elsewhere. The names map brings workers and groups together by id, and subjectName reads it to
 * give a record its display name.
 */
import type { Subject } from '#contract/farming/labour/labour-records.ts';
import { serverWorkerId } from '#contract/farming/manage/worker-links.ts';
import { nameKey } from '#contract/name-key.ts';
import { dotted } from '#core/dotted.ts';
import { joined } from '#core/requests/joined.ts';
import { manageData, wholeList } from '../store/farm-requests.ts';
import { farmBlob } from '../store/farm-store.ts';
import { serverWorkers, workerGroups } from '../store/farm-view.ts';

export const pieceRateJobs = manageData.list('GET /contract-farming/piece-rate-jobs', 'jobs?');

/**
 * The path stands twice, once for wholeList and once in the request it wraps, and the two must
 * name the same list.
 */
export const advances = wholeList('/contract-farming/advances', 300, (query) =>
  manageData.rows('GET /contract-farming/advances', 'advances?', { query }),
);
export const weeklySettlements = wholeList('/contract-farming/weekly-settlements', 200, (query) =>
  manageData.rows('GET /contract-farming/weekly-settlements', 'settlements?', { query }),
);
export const expenseGroups = wholeList('/contract-farming/expense-groups', 200, (query) =>
  manageData.rows('GET /contract-farming/expense-groups', 'groups?', { query }),
);
export const projects = wholeList('/contract-farming/projects', 200, (query) =>
  manageData.rows('GET /contract-farming/projects', 'projects?', { query }),
);

/** Without those in either trash: the server's, or that of the farm's records. */
export const workers = joined([serverWorkers], () => {
  // The farm's own records are converted to server worker ids first, because the filter below
  // compares by workerId.
  const trashed = new Set(
    farmBlob()
      .vibarua.filter(({ deleted }) => deleted)
      .map(serverWorkerId),
  );
  return (serverWorkers.data ?? []).filter(
    ({ workerId, customFields }) => !customFields?._trashedAt && !customFields?._deletedAt && !trashed.has(workerId),
  );
});

/** A namesake's number stands beside the name. */
const names = joined([serverWorkers, workerGroups], () => {
  // Reads serverWorkers and not the filtered workers, so a record of a trashed worker can still
  // find its name.
  const alike = Map.groupBy(serverWorkers.data ?? [], ({ fullName }) => nameKey(fullName));
  const ofWorkers = [...alike.values()].flatMap((namesakes) =>
    namesakes.map(({ workerId, fullName, workerNumber }) => {
      // Two workers with the same name key each get their number beside the name; a worker whose
      // key is unique is shown by name alone.
      const shown = namesakes.length > 1 ? dotted(fullName, workerNumber) : fullName;
      return [workerId, shown] as const;
    }),
  );
  const ofGroups = (workerGroups.data ?? []).map(({ groupId, groupName }) => [groupId, groupName] as const);
  return new Map([...ofWorkers, ...ofGroups]);
});

/**
 * Tries the loaded name, then the names carried by the record, then the id, and ends with a dash.
 * Using || lets an empty string fall through as well. When both ids are set, the worker's is the
 * one looked up.
 */
export function subjectName(
  record: Subject & { workerName?: string; groupName?: string; subjectName?: string },
): string {
  const id = record.workerId || record.groupId || '';
  return names.data?.get(id) || record.workerName || record.groupName || record.subjectName || id || '—';
}
