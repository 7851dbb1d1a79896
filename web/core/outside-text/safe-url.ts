import { publicOrigin } from '../surface/public-origin.ts';
import { desktopBridge, isInstalledAppShell, phonePlugins } from '../surface/surface.ts';
import { goToUnasked } from '../unsaved-work.ts';

const WEB_SCHEMES = ['https:', 'http:'];
const LINK_SCHEMES = [...WEB_SCHEMES, 'mailto:', 'tel:'];

function resolveWithScheme(address: string | null | undefined, schemes: string[]): string | null {
  if (!address?.trim()) return null;
  try {
    const page = typeof location === 'undefined' ? undefined : location;
    const url = new URL(address, page?.href);
    // A shell serves our own pages under a scheme of its own.
    const isOwnPage = url.protocol === page?.protocol && url.host === page.host;
    return isOwnPage || schemes.includes(url.protocol) ? url.href : null;
  } catch {
    return null;
  }
}

/** An address from data, made absolute, when it is a web page; null for `javascript:` and the like. */
export function safeWebUrl(address: string | null | undefined): string | null {
  return resolveWithScheme(address, WEB_SCHEMES);
}

/** For an `href`: as `safeWebUrl`, and also `mailto:` and `tel:`. */
export function safeLinkUrl(address: string | null | undefined): string | undefined {
  return resolveWithScheme(address, LINK_SCHEMES) ?? undefined;
}

/**
 * The address that somebody means who was asked for one behind "https://": a whole address is often pasted after it.
 * Empty when nothing was added.
 */
export function typedLink(answer: string | null): string {
  const address = (answer ?? '').trim();
  return address.replace(/^https:\/\/\s*(?=$|(https?|mailto|tel):)/i, '');
}

/** False when the browser lets no window open. */
export type OpenWindow = (url: string) => boolean;

/**
 * Opens a web, mail or telephone address outside this page: in a new tab, or from a shell in the
 * system's own application. Answers false for an address that is refused. Call it inside the click.
 */
export function openExternal(address: string | null | undefined): boolean {
  const openApart = (url: string) => {
    window.open(url, '_blank', 'noopener,noreferrer');
    return true;
  };
  return handOut(address, openApart) !== 'refused';
}

/** As `openExternal`, with a word for a window that `openWindow` could not open. */
export function handOut(address: string | null | undefined, openWindow: OpenWindow): 'refused' | 'blocked' | 'open' {
  const checked = safeLinkUrl(address);
  // Outside a shell, its own pages are found on the server.
  const url = isInstalledAppShell() ? checked?.replace(`${location.origin}/`, `${publicOrigin()}/`) : checked;
  if (!url) return 'refused';

  const handOver = desktopBridge().openExternal?.(url) ?? phonePlugins().Browser?.open({ url });
  if (handOver) {
    handOver.catch((error: unknown) => console.warn('[vexla] could not open an address', error));
  } else if (isInstalledAppShell() || !url.startsWith('http')) {
    // A shell hands a navigation away from its own pages to the system.
    void goToUnasked(url);
  } else if (!openWindow(url)) {
    return 'blocked';
  }
  return 'open';
}
