import { isOutsideAddress } from '#contract/app/desktop-bridge.ts';

type NavigationPlan = { action: 'proceed' | 'drop' } | { action: 'load' | 'hand-over'; address: string };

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

export function allowsPermission(permission: string, address: string, appOrigin: string): boolean {
  return PAGE_PERMISSIONS.has(permission) && isAppAddress(address, appOrigin);
}
