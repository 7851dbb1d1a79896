import type { FarmWorker } from '../labour/labour-records.ts';
import { DAY_RATE, type Kibarua, live } from './farm-records.ts';

const nameKey = (name = '') => name.trim().toLowerCase();

export function mirrorOf({ workerId, fullName, name, phoneNumber, phone, dailyRateTzs }: FarmWorker): Kibarua {
  return {
    id: workerId,
    backendWorkerId: workerId,
    name: fullName || name || '—',
    phone: phoneNumber || (phone ?? ''),
    dailyRate: Number(dailyRateTzs) || DAY_RATE,
    fromBackend: true,
  };
}

/** What it takes for the farm's casual workers and the server's workers to be one list. */
export function matchWorkers(vibarua: readonly Kibarua[], workers: readonly FarmWorker[]) {
  const trashedHere = new Set(vibarua.filter(({ deleted }) => deleted).map((kibarua) => kibarua.backendWorkerId));
  const kept = workers.filter(
    ({ workerId, customFields = {} }) =>
      !customFields._trashedAt && !customFields._deletedAt && !trashedHere.has(workerId),
  );
  const keptIds = new Set<string | undefined>(kept.map(({ workerId }) => workerId));
  const byName = new Map(kept.map(({ fullName, name, workerId }) => [nameKey(fullName || name), workerId]));

  /** The server's id, by the id of the kibarua. */
  const links = new Map<string, string>();
  const toCreate: Kibarua[] = [];
  for (const kibarua of live(vibarua).filter(({ backendWorkerId }) => !keptIds.has(backendWorkerId))) {
    const namesake = byName.get(nameKey(kibarua.name));
    if (namesake) links.set(kibarua.id, namesake);
    else toCreate.push(kibarua);
  }

  const known = new Set([...vibarua.map(({ backendWorkerId }) => backendWorkerId), ...links.values()]);
  const unknown = kept.filter(({ workerId, workerType }) => !known.has(workerId) && workerType !== 'permanent');
  return { links, toCreate, toImport: unknown.map(mirrorOf) };
}
