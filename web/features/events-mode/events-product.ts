import { isSolvaneProductTenant } from '#core/session/landing/access.ts';

declare global {
  interface Window {
    /** Set by the events product's own desktop shell. */
    vexlaSolvaneShell?: { isShell?: boolean };
  }
}

/** Events as a product of its own: in its shell, on its host, or for an events-only company. */
export function isEventsProduct(): boolean {
  const isOwnShell = Boolean(window.vexlaSolvaneShell) || navigator.userAgent.includes('VexlaSolvaneShell/');
  return isOwnShell || location.hostname.startsWith('solvane.') || isSolvaneProductTenant();
}
