import { computed, signal } from '@preact/signals';
import { farmBlobFrom } from '#contract/farming/manage/farm-blob.ts';
import type { FarmBlob, FarmList, FarmLists, FarmRecords } from '#contract/farming/manage/farm-records.ts';
import { permittedRecords, withPaidCosts } from '#contract/farming/manage/permitted-copy.ts';
import { isSame } from '#contract/same-value.ts';
import { lang } from '#core/language.ts';
import { withOtherReplies } from '#core/requests/early-replies.ts';
import type { Joined } from '#core/requests/joined.ts';
import { type Failure, mapResult, type Result, succeed } from '#core/requests/request.ts';
import type { ResourceState } from '#core/requests/resource.ts';
import { actor, beforeSessionEnds, tenantId } from '#core/session/session-store.ts';
import { type BlobSync, VexlaBlobSync } from '#core/storage/blob-sync.ts';
import { writeStored } from '#core/storage/storage.ts';
import { companyCopy } from '#core/storage/tenant-storage.ts';
import { pause } from '#core/time/pause.ts';
import { randomUuid } from '#core/uuid.ts';
import { whenIdle } from '#shell/on-demand.ts';
import { reportRefusedChanges } from '#ui/feedback/refused-changes.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { reportClashes } from './clash-notice.ts';
import { manageData } from './farm-requests.ts';

const STORAGE_KEY = 'vexla-fm-store';
/** This company's records never leave the device. */
const LOCAL_TENANT = 'tenant-demo';

const PAUSE_MS = 1000;
const LONGEST_WAIT_MS = 3000;

const deviceCopy = companyCopy<Partial<FarmBlob>>(`${STORAGE_KEY}:`);

/** Empty until the device or the server has supplied a copy, so that a blank one is never pushed over the real one. */
const current = signal<FarmBlob>();
const failure = signal<Failure>();
const blank = farmBlobFrom();

const firstAnswer = Promise.withResolvers<void>();
const firstGoodPull = Promise.withResolvers<void>();
let sync: BlobSync<FarmBlob> | undefined;
let isStarted = false;
let isStoreDue = false;
let answeredAt = Infinity;

function hold(blob: FarmBlob): void {
  current.value = blob;
  // An older copy left behind in full storage would be sent as the newest at the next start.
  if (!deviceCopy.write(blob)) deviceCopy.write(null);
}

function readDeviceCopy(): void {
  const stored = deviceCopy.read();
  if (!stored) return;
  const blob = farmBlobFrom(stored);
  current.value = sync?.joined(blob) ?? blob;
}

function settle(result: Result): void {
  if (result.ok) {
    current.value ??= blank;
    firstGoodPull.resolve();
  } else failure.value = result;
  answeredAt = Date.now();
  firstAnswer.resolve();
}

function start(): void {
  if (isStarted) return;
  isStarted = true;
  // A copy that names no company may be anyone's.
  writeStored(STORAGE_KEY, null);
  readDeviceCopy();
  window.addEventListener('storage', ({ key }) => key === `${STORAGE_KEY}:${tenantId()}` && readDeviceCopy());
  // Before the sync's own listeners, which then send what this has stored.
  for (const event of ['pagehide', 'beforeunload']) window.addEventListener(event, store);
  document.addEventListener('visibilitychange', store);
  beforeSessionEnds.add(store);
  if (tenantId() === LOCAL_TENANT) return settle(succeed(null));

  sync = VexlaBlobSync<FarmBlob>(
    'fm-blob',
    {
      loadLocal: () => current.peek(),
      applyRemote: hold,
      permitted: (stored, changed) =>
        withPaidCosts(stored, permittedRecords(stored.security, actor.peek() ?? {}, stored, changed), current.peek()),
      onPulled: settle,
      onClash: (clashes) => void reportClashes(clashes),
      onRefused: reportRefusedChanges,
    },
    {
      read: async (options) =>
        mapResult(
          await withOtherReplies(manageData.call('GET /contract-farming/fm-blob', options)),
          ({ data, updatedAt = null }) => ({
            data: data ? { ...farmBlobFrom(data), pushes: data.pushes } : null,
            updatedAt,
          }),
        ),
      write: (data, options) =>
        manageData.call('PUT /contract-farming/fm-blob', { body: { data }, unasked: true, ...options }),
    },
  );
}

const state = computed(
  (): ResourceState<FarmBlob> => {
    if (current.value) return { status: 'loaded', data: current.value };
    return failure.value ? { status: 'failed', failure: failure.value } : { status: 'loading' };
  },
  { watched: () => queueMicrotask(start) },
);

async function load(): Promise<Result<FarmBlob>> {
  start();
  await firstAnswer.promise;
  const blob = current.peek();
  return blob ? succeed(blob) : (failure.peek() ?? succeed(blank));
}

/** The company's farm records. The device's copy shows at once; `load` waits until the server has been asked. */
export const farmStore: Joined<FarmBlob> = {
  state,
  get data() {
    return state.value.status === 'loaded' ? state.value.data : undefined;
  },
  load,
  async reload() {
    await sync?.pull();
    return load();
  },
  renew(maxAgeMs) {
    if (Date.now() - answeredAt >= maxAgeMs) void sync?.pull();
  },
};

/** Resolves once the device is known to be in step with the server, however many tries that takes. */
export function whenInStep(): Promise<void> {
  start();
  return firstGoodPull.promise;
}

/** For code that runs once `farmStore` has loaded. Reading it while drawing follows every change. */
export function farmBlob(): FarmBlob {
  return current.value ?? blank;
}

/** Resolves when the member has stopped clicking and typing for a moment, or has gone on for long. */
async function whenPaused(): Promise<void> {
  const latest = performance.now() + LONGEST_WAIT_MS;
  let pausedAt = 0;
  const goOn = () => (pausedAt = Math.min(performance.now() + PAUSE_MS, latest));
  const listening = new AbortController();
  for (const event of ['pointerdown', 'keydown', 'wheel']) {
    window.addEventListener(event, goOn, { capture: true, passive: true, signal: listening.signal });
  }
  goOn();
  while (performance.now() < pausedAt) await pause(pausedAt - performance.now());
  listening.abort();
  await whenIdle();
}

/**
 * Replaces some members, on the screen at once, and on the device and the server once the member pauses. Records are
 * never changed in place. Answers false, and changes nothing, where the member's role does not allow it.
 */
export function changeFarm(change: (blob: FarmBlob) => Partial<FarmBlob>): boolean {
  const blob = current.peek();
  if (!blob) throw new Error('The farm records have not loaded.');
  const changed = { ...blob, ...change(blob) };
  if (!isSame(permittedRecords(blob.security, actor.peek() ?? {}, blob, changed), changed)) {
    toast(lang('Your farming role does not allow this.', 'Jukumu lako la kilimo halikuruhusu kufanya hivi.'), 'error');
    return false;
  }
  current.value = changed;
  if (isStoreDue) return true;
  // The whole is written and sent each time, which would hold up the next click.
  isStoreDue = true;
  sync?.prepare();
  void whenPaused().then(store);
  return true;
}

function store(): void {
  if (!isStoreDue) return;
  isStoreDue = false;
  // Where room is short, what was changed needs it more than the copy.
  deviceCopy.write(null);
  sync?.push();
  hold(farmBlob());
}

export function newRecordId(prefix: 'farm' | 'plot' | 'sub' | 'act' | 'plant' | 'vib' | 'rev' | 'exp'): string {
  return `${prefix}-${randomUuid().replaceAll('-', '').slice(0, 12)}`;
}

function listOf<List extends FarmList>(lists: FarmLists, list: List): FarmRecords[List][] {
  return lists[list];
}

/** Finds a record in the trash too. */
export function findRecord<List extends FarmList>(list: List, id: string | undefined): FarmRecords[List] | undefined {
  return listOf(farmBlob(), list).find((record) => record.id === id);
}

export function addRecords<List extends FarmList>(list: List, ...records: FarmRecords[List][]): void {
  changeFarm((blob) => ({ [list]: [...listOf(blob, list), ...records] }));
}

/** Answers the record as it now is, or nothing when it has gone or is not the member's to change. */
export function changeRecord<List extends FarmList>(
  list: List,
  id: string,
  changes: Partial<FarmRecords[List]>,
): FarmRecords[List] | undefined {
  const before = findRecord(list, id);
  if (!before) return undefined;
  const after = { ...before, ...changes };
  const isChanged = changeFarm((blob) => ({
    [list]: listOf(blob, list).map((record) => (record === before ? after : record)),
  }));
  return isChanged ? after : undefined;
}
