import { signal } from '@preact/signals';

interface QueueState {
  status: 'idle' | 'offline' | 'queued' | 'syncing' | 'error';
  /** The signed-in member's writes that wait on this device. */
  queued: number;
  lastSyncAt?: number;
  /** With the status `error`. */
  message?: string;
}

/** Follows the window's events rather than `navigator.onLine`: on a phone the shell knows better, and raises them. */
export const online = signal(navigator.onLine);
addEventListener('online', () => (online.value = true));
addEventListener('offline', () => (online.value = false));

export const queueState = signal<QueueState>({ status: 'idle', queued: 0 });

export function changeQueueState(changes: Partial<QueueState>): void {
  queueState.value = { ...queueState.peek(), message: undefined, ...changes };
}
