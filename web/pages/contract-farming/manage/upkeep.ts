import { hasExpired, purged, trashOf } from '#contract/farming/manage/farm-trash.ts';
import { changeFarm, farmBlob, whenInStep } from '../store/farm-store.ts';
import { syncWorkers } from './workers/worker-sync.ts';

function purgeOldTrash(): void {
  if (trashOf(farmBlob()).some(({ record }) => hasExpired(record))) changeFarm((blob) => purged(blob, hasExpired));
}

/** Upkeep saves the whole copy, so it waits for a good pull, and saves only what really changed. */
export function startUpkeep(): void {
  void whenInStep().then(purgeOldTrash).then(syncWorkers);
}
