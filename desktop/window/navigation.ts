import { isOutsideAddress } from '#contract/app/desktop-bridge.ts';
import { isServerPath } from '../app-scheme.ts';

export type NavigationPlan = { action: 'proceed' | 'drop' } | { action: 'load' | 'hand-over'; address: string };

/** Photos and dictation, farm maps, alerts, copy buttons and full-screen viewers. */
const PAGE_PERMISSIONS = new Set([
  'media',
  'geolocation',
  'notifications',
  'clipboard-read',
  'clipboard-sanitized-write',
  'fullscreen',
]);

export function isAppAddress(address: string, appOrigin: string): boolean {
  const url = URL.parse(address);
  // `origin` is "null" for a scheme that the URL standard does not know.
  return url !== null && `${url.protocol}//${url.host}` === appOrigin;
}

export function planNavigation(address: string, appOrigin: string): NavigationPlan {
  const url = URL.parse(address);
  if (!url) return { action: 'proceed' };
  if (!isAppAddress(address, appOrigin)) {
    return isOutsideAddress(address) ? { action: 'hand-over', address } : { action: 'drop' };
  }
  if (!url.pathname.endsWith('/')) return { action: 'proceed' };
  url.pathname += 'index.html';
  return { action: 'load', address: url.href };
}

/** There is only one window for pages, and the server's files open in the system's browser. */
export function planWindow(address: string, appOrigin: string, serverUrl: string): NavigationPlan {
  const url = URL.parse(address);
  if (url && isAppAddress(address, appOrigin) && isServerPath(url.pathname))
    return { action: 'hand-over', address: new URL(url.pathname + url.search, serverUrl).href };
  const plan = planNavigation(address, appOrigin);
  return plan.action === 'proceed' ? { action: 'load', address } : plan;
}

export function allowsPermission(permission: string, address: string, appOrigin: string): boolean {
  return PAGE_PERMISSIONS.has(permission) && isAppAddress(address, appOrigin);
}
