import { tellNotOpened } from './on-demand.ts';

const lostCode = new WeakSet<Error>();

const noteLost = ({ payload }: VitePreloadErrorEvent) => void lostCode.add(payload);

function tellIfLost(event: ErrorEvent | PromiseRejectionEvent): void {
  if (!lostCode.has('reason' in event ? event.reason : event.error)) return;
  event.preventDefault();
  // Until something is pressed, only an action that a link runs is missed. The rest is what the page does by itself.
  if (event.type === 'error' || navigator.userActivation.hasBeenActive) tellNotOpened();
}

/** What was pressed needed code that did not arrive, and nothing else tells of it. Calling this again changes nothing. */
export function tellOfLostCode(): void {
  addEventListener('vite:preloadError', noteLost);
  addEventListener('unhandledrejection', tellIfLost);
  // The page's own actions report what fails in them.
  addEventListener('error', tellIfLost);
}
