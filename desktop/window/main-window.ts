import { isOutsideAddress } from '#contract/app/desktop-bridge.ts';
import type { DesktopHost, MainWindow } from '../host/desktop-host.ts';
import type { ShellSettings } from '../shell-settings.ts';
import { allowsPermission, type NavigationPlan, planNavigation, planWindow } from './navigation.ts';
import { setupReloadWatcher } from './reload-watcher.ts';
import { createZoom } from './zoom.ts';

const ZOOM_STEP = 0.1;
const PAGE_SETTLE_MS = 400;

interface PageHooks {
  rendered(): void;
  readyForLinks(): void;
}

/** Builds the main window, still empty, with its zoom, its tray icon and its rules for navigation. */
export async function setUpMainWindow(host: DesktopHost, settings: ShellSettings, hooks: PageHooks) {
  const splash = settings.usesSplash ? host.createSplashWindow(`${host.appOrigin}/icon.svg`) : undefined;
  const zoom = createZoom(host, (factor) => window.setZoomFactor(factor));
  let hasRendered = false;

  function handOver(address: string): void {
    if (isOutsideAddress(address)) host.openExternal(address).catch(() => {});
  }

  function follow(plan: NavigationPlan): boolean {
    if (plan.action === 'hand-over') handOver(plan.address);
    if (plan.action === 'load') void window.load(plan.address);
    return plan.action === 'proceed';
  }

  function pageRendered(): void {
    hooks.rendered();
    zoom.reapplyZoom();
    splash?.close();
    // Only the first page shows the window: a later reload must not pull it out of the tray.
    if (!hasRendered && !settings.staysHiddenAtLaunch) window.show();
    hasRendered = true;
    setTimeout(() => {
      if (window.isDestroyed()) return;
      if (!host.isPackaged) window.openDeveloperTools();
      hooks.readyForLinks();
    }, PAGE_SETTLE_MS);
  }

  const window: MainWindow = await host.createMainWindow({
    beforeNavigation: (address) => follow(planNavigation(address, host.appOrigin)),
    windowRequested: (address) => follow(planWindow(address, host.appOrigin, settings.serverUrl)),
    pageRendered,
    allowsPermission: (permission, address) => allowsPermission(permission, address, host.appOrigin),
  });

  host.setZoomCommands({
    zoomIn: () => zoom.nudgeZoom(ZOOM_STEP),
    zoomOut: () => zoom.nudgeZoom(-ZOOM_STEP),
    reset: () => zoom.applyZoom(1),
  });
  host.createTray(() => {
    if (window.isVisible()) return window.hide();
    window.show();
    window.focus();
  });
  if (!host.isPackaged) setupReloadWatcher(host.paths.installerWebRoot, window.reload);
  return window;
}

/** Straight to the sign-in page, which sends a device that holds a session on into the application. */
export function loadMainWindow(window: MainWindow, appOrigin: string): Promise<void> {
  return window.load(`${appOrigin}/app-login/index.html`);
}
