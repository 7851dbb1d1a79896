import { nameKey } from '#contract/name-key.ts';
import type { FarmWorker } from '../labour/labour-records.ts';
import { DAY_RATE, type Kibarua, live } from './farm-records.ts';

/** The farm's own copy of a casual worker follows the server's record, and keeps what is not set there. */
export function followed(worker: FarmWorker, known: Pick<Kibarua, 'name' | 'phone' | 'dailyRate'>) {
  return {
    name: worker.fullName || worker.name || known.name,
    phone: worker.phoneNumber ?? worker.phone ?? known.phone ?? '',
    dailyRate: Number(worker.dailyRateTzs) || known.dailyRate || DAY_RATE,
  };
}

export function mirrorOf(worker: FarmWorker): Kibarua {
  const { workerId } = worker;
  return { id: workerId, backendWorkerId: workerId, ...followed(worker, { name: '—' }), fromBackend: true };
}

/** The server's worker whom a casual worker stands for, by the newer or the older name of the field. */
export const serverWorkerId = ({ backendWorkerId, workerId }: Kibarua) => backendWorkerId || workerId;

/** What it takes for the farm's casual workers and the server's workers to be one list. */
export function matchWorkers(vibarua: readonly Kibarua[], workers: readonly FarmWorker[]) {
  const trashedHere = new Set(vibarua.filter(({ deleted }) => deleted).map(serverWorkerId));
  const kept = workers.filter(
    ({ workerId, customFields }) =>
      !customFields?._trashedAt && !customFields?._deletedAt && !trashedHere.has(workerId),
  );
  const keptIds = new Set<string | undefined>(kept.map(({ workerId }) => workerId));
  // Two people may share a name, so a server's worker who stands for one of them is not taken for the other.
  const taken = new Set(vibarua.map(serverWorkerId));
  const free = Map.groupBy(
    kept.filter(({ workerId }) => !taken.has(workerId)),
    ({ fullName, name }) => nameKey(fullName || name),
  );

  /** The server's id, by the id of the kibarua. */
  const links = new Map<string, string>();
  const toCreate: Kibarua[] = [];
  for (const kibarua of live(vibarua)) {
    const own = serverWorkerId(kibarua);
    const found = own && keptIds.has(own) ? own : free.get(nameKey(kibarua.name))?.pop()?.workerId;
    if (!found) toCreate.push(kibarua);
    else if (found !== kibarua.backendWorkerId) links.set(kibarua.id, found);
  }

  const known = new Set([...taken, ...links.values()]);
  const unknown = kept.filter(({ workerId, workerType }) => !known.has(workerId) && workerType !== 'permanent');
  return { links, toCreate, toImport: unknown.map(mirrorOf) };
}
