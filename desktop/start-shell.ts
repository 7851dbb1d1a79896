import { APP_LINK_CHANNEL, WEB_OTA_READY_CHANNEL } from '#contract/app/desktop-bridge.ts';
import { APP_LINK_SCHEME, createLinkInbox } from './app-links.ts';
import { createAppScheme } from './app-scheme.ts';
import { answerBridgeChannels } from './bridge-channels.ts';
import type { DesktopHost, MainWindow } from './host/desktop-host.ts';
import { startInstallerUpdates } from './installer-updates.ts';
import type { ShellSettings } from './shell-settings.ts';
import { reportRejection } from './unexpected-errors.ts';
import { openBundleStore } from './web-bundle/bundle-store.ts';
import { startWebOtaUpdates } from './web-bundle/bundle-updates.ts';
import { loadMainWindow, setUpMainWindow } from './window/main-window.ts';
import { raiseMainWindow } from './window/raise-window.ts';

const PLATFORM_KEYS: Partial<Record<NodeJS.Platform, string>> = { win32: 'win', darwin: 'mac' };

function registerLinkScheme(host: DesktopHost): void {
  try {
    // Repeated at every start, so that an installation that was moved stays reachable.
    host.registerLinkScheme(APP_LINK_SCHEME);
  } catch {
    // The application works without it.
  }
}

/** The main process, from its first moment. */
export async function startShell(host: DesktopHost, settings: ShellSettings): Promise<void> {
  // A hand-over can arrive before there is a window to raise.
  let window: MainWindow | undefined = undefined;

  function tellPage(channel: string, message: unknown): void {
    if (window && !window.isDestroyed()) window.send(channel, message);
  }

  const links = createLinkInbox((link) => tellPage(APP_LINK_CHANNEL, link));
  const isPrimaryInstance = host.takeSingleInstanceLock((startArguments) => {
    raiseMainWindow(window);
    links.receive(startArguments);
  });
  if (!isPrimaryInstance) return host.quit();

  host.onUnhandledRejection((reason) => reportRejection(host, reason));
  links.receive(host.startArguments);
  await host.whenReady();
  if (host.isPackaged) registerLinkScheme(host);

  const serverUrl = new URL(settings.serverUrl).origin;
  const bundles = openBundleStore(host.paths.userData, host.appVersion);
  host.serveAppScheme(createAppScheme(host, settings, bundles.resolveWebRoot(host.paths.installerWebRoot)));
  answerBridgeChannels(host, bundles, { platform: 'desktop', serverUrl, plugins: {} });

  window = await setUpMainWindow(host, settings, { rendered: bundles.confirmActiveBundle, readyForLinks: links.open });
  loadMainWindow(window, host.appOrigin).catch((error: unknown) => reportRejection(host, error));
  startInstallerUpdates(host);

  const { source, version } = bundles.currentWebVersion();
  console.info(`[web-ota] web source: ${source}, version ${version}`);
  if (!host.isPackaged) return;

  const { releaseFeedUrl, releaseStreamUrl } = settings.deployment;
  startWebOtaUpdates(bundles, {
    feedUrl: releaseFeedUrl || `${serverUrl}/api/releases/capgo/latest`,
    streamUrl: releaseStreamUrl || `${serverUrl}/api/releases/stream`,
    platformKey: PLATFORM_KEYS[host.platform] ?? 'linux',
    agent: settings.releaseAgent,
    signal: host.quitting,
    announceReady: (ready) => tellPage(WEB_OTA_READY_CHANNEL, { version: ready }),
  });
}
