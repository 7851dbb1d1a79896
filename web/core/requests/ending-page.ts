import { pause } from '../time/pause.ts';

/** The next page has taken over by then, or the person has stayed. */
const ENDING_MS = 5000;

let endsSince = -Infinity;
const noteEnd = () => (endsSince = Date.now());

globalThis.addEventListener?.('beforeunload', () => {
  noteEnd();
  // Again after the browser's own question, which may stand for long.
  setTimeout(noteEnd);
});
globalThis.addEventListener?.('pagehide', noteEnd);
globalThis.addEventListener?.('pageshow', () => (endsSince = -Infinity));

/** A page that goes cuts off its requests, which says nothing of the server. That is told only if the page stays after all. */
export async function outliveEndingPage(): Promise<void> {
  if (Date.now() - endsSince < ENDING_MS) await pause(ENDING_MS);
}
