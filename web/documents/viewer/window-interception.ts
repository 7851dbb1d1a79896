import { safeLinkUrl } from '#core/outside-text/safe-url.ts';
import { isInstalledAppShell } from '#core/surface/surface.ts';
import { absoluteUrl, PDF_VIEWER_PATH } from '../output/addresses.ts';
import { isBlank, wantsOverlay } from './document-targets.ts';
import { makeProxyWindow, type ProxyWindow } from './proxy-window.ts';
import { openView } from './view.tsx';

let origOpen: Window['open'] | undefined;

function openRealWindow(...request: Parameters<Window['open']>): Window | null {
  return (origOpen ?? window.open).apply(window, request);
}

/** A window for a document: a real one where the browser grants it, else the overlay. Never none. */
export function openDocumentTarget(address = '', name = '_blank', features = ''): Window | ProxyWindow {
  if (!isInstalledAppShell() && !address.includes(PDF_VIEWER_PATH)) {
    const popup = openRealWindow(address, name, features);
    if (popup) return popup;
  }
  const view = openView();
  if (!isBlank(address)) void view.navigate(address);
  return makeProxyWindow(view);
}

function patchedOpen(url?: string | URL, name?: string, features = ''): Window | ProxyWindow | null {
  const address = String(url ?? '').trim();
  // With these features a granted window also answers null, which must not be taken for a refusal.
  const answersNull =
    !isInstalledAppShell() && /noopener|noreferrer/i.test(features) && !address.includes(PDF_VIEWER_PATH);
  if (wantsOverlay(address) && !answersNull) return openDocumentTarget(address, name, features);

  try {
    return openRealWindow(url, name, features);
  } catch {
    const destination = safeLinkUrl(absoluteUrl(address));
    if (destination) location.assign(destination);
    return null;
  }
}

export function interceptWindowOpening(): void {
  origOpen ??= window.open;
  Object.assign(window, { open: patchedOpen });
}
