/*
 * Turns a press of the phone's back button into one step back. The attach function connects the
 * app plugin's event to handleBack, which asks the registered handlers, then a cancelable page
 * event, then the shell's own overlays, drawer and history, and stops at the first that takes the
 * press. It returns a word naming what took it.
 */
import { pageAddress } from '#core/session/landing/page-address.ts';
import { phonePlugins } from '#core/surface/surface.ts';
import { closeTopOverlay } from '#ui/overlay/overlay-stack.ts';
import { homeAddress } from '../apps/member-apps.ts';
import { closeDrawer, drawerOpen } from '../frame/sidebar-state.ts';
import { askAndLeave, askAndGoTo } from '../links/leaving.ts';

interface BackPress {
  canGoBack?: boolean;
}

/** Answers true when it has dealt with the press. */
type BackHandler = (press: BackPress) => unknown;

const BUSY_MS = 250;
const ATTACH_RETRY_MS = 250;
const ATTACH_RETRIES = 20;

/**
 * Asked from the end, so the handler registered last gets the first say.
 */
const handlers: BackHandler[] = [];
let busyUntil = 0;

/**
 * Only a strict true claims the press. A handler that throws counts as declining, so it cannot
 * block the ones after it.
 */
function claims(handler: BackHandler, press: BackPress): boolean {
  try {
    return handler(press) === true;
  } catch {
    return false;
  }
}

function leavePage(press: BackPress): void {
  const app = phonePlugins().App;
  const path = location.pathname.replace(/index\.html$/, '');
  // An absent canGoBack counts as being able to go back.
  if (path === homeAddress.peek()) void (app?.minimizeApp ?? app?.exitApp)?.call(app);
  else if (press.canGoBack !== false && history.length > 1) void askAndLeave(() => history.back());
  else void askAndGoTo(pageAddress(homeAddress.peek()));
}

/** Closes what is on top, then steps back through the page's sections, and only then leaves. */
function handleBack(press: BackPress = {}) {
  if (performance.now() < busyUntil) return 'busy';
  // A press ignored as busy does not extend this window.
  busyUntil = performance.now() + BUSY_MS;

  if (handlers.toReversed().some((handler) => claims(handler, press))) return 'module';
  // dispatchEvent gives false when a listener called preventDefault, which is how a page claims
  // the press.
  if (!dispatchEvent(new CustomEvent('vexla:back', { cancelable: true, detail: press }))) return 'module';
  if (closeTopOverlay()) return 'overlay';
  if (drawerOpen.peek()) {
    closeDrawer();
    return 'sidebar';
  }
  if (history.state?.vxBack) {
    void askAndLeave(() => history.back());
    return 'history';
  }
  leavePage(press);
  return 'leave';
}

/** The shell's plugins may come up a moment after the page does. */
function attach(retriesLeft: number): void {
  const app = phonePlugins().App;
  if (app?.addListener) app.addListener('backButton', (press) => void handleBack(press ?? {}));
  else if (retriesLeft > 0) setTimeout(() => attach(retriesLeft - 1), ATTACH_RETRY_MS);
}

export function startBackButton(): void {
  // A second start would attach a second listener and drop the registered register function.
  if ('VexlaBack' in globalThis) return;
  const register = (handler: BackHandler) => void handlers.push(handler);
  Object.assign(globalThis, { VexlaBack: { register, handle: handleBack } });
  attach(ATTACH_RETRIES);
}
