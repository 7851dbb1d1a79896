import { pause } from '../time/pause.ts';

const LONGEST_WAIT_MS = 2000;

const pending = new Set<Promise<unknown>>();
let firstReadsDone: Promise<unknown> | undefined;

export function notePending(request: Promise<unknown>): void {
  pending.add(request);
  void request.finally(() => pending.delete(request));
}

async function pendingDone(): Promise<void> {
  // The session, the section's code and its data each follow a moment after the one before.
  do {
    await Promise.all(pending);
    await pause(50);
  } while (pending.size > 0);
}

/**
 * Settles once the page's first reads have been answered, and at once from then on. A browser keeps only six requests
 * going at a time, so whatever merely decorates the frame waits for this.
 */
export function afterFirstReads(): Promise<unknown> {
  firstReadsDone ??= Promise.race([pendingDone(), pause(LONGEST_WAIT_MS)]);
  return firstReadsDone;
}
