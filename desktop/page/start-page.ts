import {
  APP_LINK_CHANNEL,
  DESKTOP_CHANNELS,
  type DesktopBridge,
  type HostRuntime,
  WEB_OTA_READY_CHANNEL,
} from '#contract/app/desktop-bridge.ts';
import type { PageLink } from '../host/desktop-host.ts';
import { installAuthVault, syncAuthVault } from './auth-vault.ts';

/** Holds links that arrive before the page has started to listen. */
function hearAppLinks(link: PageLink): DesktopBridge['onAppLink'] {
  const listeners: ((address: string) => void)[] = [];
  const unheard: string[] = [];
  link.on<string>(APP_LINK_CHANNEL, (address) => {
    if (listeners.length === 0) unheard.push(address);
    for (const listener of listeners) listener(address);
  });
  return (listener) => {
    listeners.push(listener);
    for (const address of unheard.splice(0)) listener(address);
  };
}

function createBridge(link: PageLink): DesktopBridge {
  return {
    printHtml: (document) => link.invoke(DESKTOP_CHANNELS.printHtml, document),
    savePdfFromHtml: (document) => link.invoke(DESKTOP_CHANNELS.savePdfFromHtml, document),
    savePdfBytes: (document) => link.invoke(DESKTOP_CHANNELS.saveBytes, document),
    openPdfWindow: (document) => link.invoke(DESKTOP_CHANNELS.openPdfWindow, document),
    openBytes: (document) => link.invoke(DESKTOP_CHANNELS.openBytes, document),
    openExternal: (address) => link.invoke(DESKTOP_CHANNELS.openExternal, address),
    onWebOtaReady(listener) {
      link.on(WEB_OTA_READY_CHANNEL, listener);
      link
        .invoke<string>(DESKTOP_CHANNELS.restartOffer)
        .then((version) => version && listener({ version }))
        .catch(() => {});
    },
    restartToUpdate: () => link.invoke(DESKTOP_CHANNELS.restart),
    onAppLink: hearAppLinks(link),
    syncAuthVault: () => syncAuthVault(link),
  };
}

/** The page-start script: runs in every page of the main window, before the page's own scripts. */
export function startPage(link: PageLink): void {
  const runtime = link.sendSync<HostRuntime | null>(DESKTOP_CHANNELS.runtime);
  // The shell answers only its own pages.
  if (!runtime) return;

  link.expose('VexlaHostRuntime', runtime);
  try {
    installAuthVault(link);
  } catch {
    // The vault must never keep a window from opening.
  }
  link.expose('VexlaDesktop', createBridge(link));
}
