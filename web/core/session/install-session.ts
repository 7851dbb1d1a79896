import { restoreSessionCopy } from '#core/surface/session-copies.ts';
import { answerFromEarlyReads } from './fetch/early-reads.ts';
import { sendLongTextsInPieces } from './fetch/long-texts.ts';
import { coalesceReads } from './fetch/read-coalescer.ts';
import { wrapRequests } from './fetch/request-wrapper.ts';
import { reloadStoredSession } from './session-store.ts';
import { keepSessionAlive } from './silent-refresh.ts';
import { VexlaAuth } from './vexla-auth.ts';

/** What every page does first, public or not. Requests are wrapped at once; the promise is for a phone's kept session. */
export async function installSession(): Promise<void> {
  // The wrapper stands outside, so that the coalescer sees whose request it is.
  const send = sendLongTextsInPieces(fetch.bind(globalThis));
  globalThis.fetch = wrapRequests(coalesceReads(answerFromEarlyReads(send)));
  Object.assign(globalThis, { VexlaAuth });
  keepSessionAlive();
  if (await restoreSessionCopy()) reloadStoredSession();
}
