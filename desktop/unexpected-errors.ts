import type { DesktopHost } from './host/desktop-host.ts';
import { reasonText, textOf } from './loose-values.ts';

/** A page load that another one replaced, as happens whenever the sign-in page forwards at once. */
function isNavigationAbort(reason: unknown): boolean {
  return textOf(reason, 'code') === 'ERR_ABORTED' || reasonText(reason).includes('ERR_ABORTED');
}

export function reportRejection(host: Pick<DesktopHost, 'isPackaged' | 'isReady' | 'showErrorBox'>, reason: unknown) {
  if (isNavigationAbort(reason)) {
    if (!host.isPackaged) console.info('[unhandled-filtered ERR_ABORTED]', reason);
    return;
  }
  console.error('[unhandled rejection]', reason);
  if (host.isPackaged && host.isReady()) host.showErrorBox('Vexla Business — Unexpected Error', reasonText(reason));
}
