import { type PageSigns, pageSigns } from './product.ts';
import { detectCapacitorSurface } from './surface.ts';

const PRODUCTS = ['solvane', 'pos'];

/** Carries the product along: the general sign-in would give a product's app a session of the wrong one. */
export function nativeSignInAddress(search: string, { hostname, userAgent }: PageSigns): string {
  const query = new URLSearchParams(search);
  const redirect = query.get('redirect') || query.get('next');
  const module =
    (query.get('module') || query.get('loginModule'))?.toLowerCase() ||
    PRODUCTS.find((product) => `${redirect}/`.startsWith(`/${product}/`)) ||
    PRODUCTS.find((product) => hostname.split('.')[0] === product) ||
    PRODUCTS.find((product) => userAgent.toLowerCase().includes(`vexla${product}shell`));
  const carried = Object.entries({ redirect, module, reason: query.get('reason') })
    .flatMap(([name, value]) => (value ? [`${name}=${encodeURIComponent(value)}`] : []))
    .join('&');
  return `/app-login/index.html${carried && `?${carried}`}`;
}

/** For the old sign-in and sign-up addresses. Answers whether this is an installed app, now on its way to sign-in. */
export function redirectLegacyNativeAuthPages(): boolean {
  if (!detectCapacitorSurface()) return false;
  location.replace(nativeSignInAddress(location.search, pageSigns()));
  return true;
}
