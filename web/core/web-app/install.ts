import { isApplePhone, isInstalledAppShell, isStandalone } from '#core/surface/surface.ts';
import { heldInstallPrompt } from './install-prompt.ts';

export type InstallKind = 'installed' | 'prompt' | 'ios-share' | 'mac-safari' | 'menu' | 'unsupported';

/** How this browser installs a site by hand. */
export function manualInstallKind(): 'ios-share' | 'mac-safari' | 'menu' {
  const { userAgent } = navigator;
  if (isApplePhone()) return 'ios-share';
  return userAgent.includes('Macintosh') && userAgent.includes('Safari') && !/Chrome|Firefox/.test(userAgent)
    ? 'mac-safari'
    : 'menu';
}

/** A component that calls it is drawn again when the browser makes its offer. */
export function installKind(): InstallKind {
  if (isStandalone() || isInstalledAppShell()) return 'installed';
  if (heldInstallPrompt.value) return 'prompt';
  const kind = manualInstallKind();
  return kind !== 'menu' || /Chrome|Android/.test(navigator.userAgent) ? kind : 'unsupported';
}

/** Shows the browser's install dialog. Null when there is none: the caller then shows the instructions. */
export async function promptInstall(): Promise<'accepted' | 'dismissed' | null> {
  const offer = heldInstallPrompt.peek();
  if (!offer) return null;
  heldInstallPrompt.value = undefined;
  try {
    await offer.prompt();
    return (await offer.userChoice)?.outcome ?? null;
  } catch {
    return null;
  }
}
