import type { FarmWorker } from '#contract/farming/labour/labour-records.ts';
import type { Kibarua } from '#contract/farming/manage/farm-records.ts';
import { followed, matchWorkers, mirrorOf, serverWorkerId } from '#contract/farming/manage/worker-links.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { manageData } from '../../store/farm-requests.ts';
import { addRecords, changeFarm, changeRecord, farmBlob, findRecord } from '../../store/farm-store.ts';
import { serverWorkers } from '../../store/farm-view.ts';

/** Answers the server's id for the worker, or nothing: the next sync then tries again. */
export async function createServerWorker({ name, phone, dailyRate }: Omit<Kibarua, 'id'>): Promise<string | undefined> {
  const result = await manageData.call('POST /contract-farming/workers', {
    body: {
      fullName: name || 'Kibarua',
      phoneNumber: phone || undefined,
      workerType: 'vibarua',
      status: 'active',
      paymentBasis: 'piece_rate',
      dailyRateTzs: Number(dailyRate) || undefined,
    },
  });
  return result.ok ? result.data.worker?.workerId : undefined;
}

/** The server's worker follows what was edited on the farm, and keeps what was not. One that it no longer has holds nothing up. */
async function updateServerWorker(
  workerId: string,
  { name, phone, dailyRate }: Partial<Kibarua>,
): Promise<Result<unknown>> {
  const result = await manageData.call('PATCH /contract-farming/workers/:workerId', {
    params: { workerId },
    body: { fullName: name, phoneNumber: phone, dailyRateTzs: dailyRate },
  });
  return !result.ok && result.status === 404 ? succeed(null) : result;
}

/** Changes both copies of a casual worker, or neither. */
export async function changeKibarua(id: string, changes: Partial<Kibarua>): Promise<Result<unknown>> {
  const stored = findRecord('vibarua', id);
  const workerId = stored && serverWorkerId(stored);
  const isShared = 'name' in changes || 'phone' in changes || 'dailyRate' in changes;
  const updated = isShared && workerId ? await updateServerWorker(workerId, changes) : succeed(null);
  if (updated.ok) changeRecord('vibarua', id, changes);
  return updated;
}

export function mirrorWorker(worker: FarmWorker): void {
  const known = farmBlob().vibarua.find((kibarua) => serverWorkerId(kibarua) === worker.workerId);
  if (known) changeRecord('vibarua', known.id, followed(worker, known));
  else addRecords('vibarua', mirrorOf(worker));
}

export async function syncWorkers(): Promise<void> {
  const workers = await serverWorkers.load();
  // Without the server's list, every worker would look new and be created again.
  if (!workers.ok) return;

  const { links, toCreate, toImport } = matchWorkers(farmBlob().vibarua, workers.data);
  await Promise.all(
    toCreate.map(async (kibarua) => {
      const workerId = await createServerWorker(kibarua);
      if (workerId) links.set(kibarua.id, workerId);
    }),
  );
  if (links.size + toImport.length === 0) return;

  changeFarm(({ vibarua }) => ({
    vibarua: [
      ...vibarua.map((kibarua) => ({ ...kibarua, backendWorkerId: links.get(kibarua.id) ?? kibarua.backendWorkerId })),
      ...toImport.filter((mirror) => !vibarua.some(({ id }) => id === mirror.id)),
    ],
  }));
}
