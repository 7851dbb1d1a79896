import { computed, signal } from '@preact/signals';
import { requestSession } from './session-check.ts';
import { token } from './session-store.ts';

const refusedToken = signal('');

/** The server has ended the session of a page that is in use. Signing in again, here or in another tab, brings it back. */
export const signInIsDue = computed(() => refusedToken.value !== '' && refusedToken.value === token.value);

/** Counts the saves that were refused for it. */
export const refusedSaves = signal(0);

export function noteEndedSession(): void {
  refusedToken.value = token.peek();
}

let asking: Promise<Response | null> | undefined;

/** A 401 may be about something else, so the server is asked about the session itself. */
export async function followRefusal(isSave: boolean): Promise<void> {
  if (!signInIsDue.peek()) {
    asking ??= requestSession(token.peek()).finally(() => (asking = undefined));
    if ((await asking)?.status !== 401) return;
    noteEndedSession();
  }
  if (isSave) refusedSaves.value += 1;
}
