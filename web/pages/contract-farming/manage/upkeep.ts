import { effect } from '@preact/signals';
import { hasExpired, purged, trashOf } from '#contract/farming/manage/farm-trash.ts';
import { applyJointApprovals } from '../oversight/approve.ts';
import { mayKeepRecords } from '../oversight/rights.ts';
import { changeFarm, farmBlob, whenInStep } from '../store/farm-store.ts';
import { syncWorkers } from './workers/worker-sync.ts';

function purgeOldTrash(): void {
  if (trashOf(farmBlob()).some(({ record }) => hasExpired(record))) changeFarm((blob) => purged(blob, hasExpired));
}

/** Upkeep works on what the company really has, so it waits for a good pull. */
export function startUpkeep(): void {
  void whenInStep().then(async () => {
    if (!mayKeepRecords()) return;
    purgeOldTrash();
    await syncWorkers();
    effect(applyJointApprovals);
  });
}
