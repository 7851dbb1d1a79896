import { sumBy } from '#contract/money.ts';
import { pause } from '../time/pause.ts';

const PATIENCE_MS = 10_000;

/** One kind of change that is made on this device first, and reaches the server later. */
interface WaitingChanges {
  send: () => Promise<unknown>;
  count: () => number | Promise<number>;
}

export const waitingChanges = new Set<WaitingChanges>();

export async function countWaitingChanges(): Promise<number> {
  return sumBy(await Promise.all(Array.from(waitingChanges, (kind) => kind.count())), (count) => count);
}

/** Sends what the device still holds of this person's work, and answers how many changes are left on it. */
export async function sendWaitingChanges(): Promise<number> {
  const sending = Promise.allSettled(Array.from(waitingChanges, (kind) => kind.send()));
  await Promise.race([sending, pause(PATIENCE_MS)]);
  return countWaitingChanges();
}
