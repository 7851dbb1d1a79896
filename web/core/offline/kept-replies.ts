import { signal } from '@preact/signals';
import { KEPT_REPLY_HEADER } from '#contract/app/service-worker.ts';
import { announceChanges } from '../requests/changes.ts';
import { hasWorkInProgress } from '../web-app/page-reload.ts';

/** Something on show, or in an open form, was kept on this device: others may have changed it since. */
export const showsKeptReplies = signal(false);

const keptPaths = new Set<string>();

export const isKept = (reply: Response) => reply.headers.has(KEPT_REPLY_HEADER);

export function noteIfKept(path: string, reply: Response): void {
  if (!isKept(reply)) return;
  keptPaths.add(path);
  showsKeptReplies.value = true;
}

/** An open form keeps its old values, so with one on screen the notice stays until the page is loaded again. */
function readAgain(): void {
  if (!showsKeptReplies.peek() || hasWorkInProgress()) return;
  const paths = [...keptPaths];
  keptPaths.clear();
  showsKeptReplies.value = false;
  announceChanges(...paths);
}

globalThis.addEventListener?.('online', readAgain);
