/*
 * Works out which product a page belongs to and gives that product's name and icon. An explicit id
 * is weighed first, then the query, host name, path, manifest link and user agent, with business
 * as the fallback. `productBrand` joins the result to its brand, and `ensureAppleMeta` writes that
 * into the head where the page has no such tags.
 */
import { type PageSigns, pageSigns, type ProductId } from '#core/surface/product.ts';

/** `name` stands under the home-screen icon, `title` in the install texts. */
const BRANDS = {
  business: { name: 'Vexla', title: 'Vexla', icon: '/assets/pwa-apple-180.png' },
  solvane: { name: 'Solvane', title: 'Vexla Events', icon: '/assets/solvane-icon-192.png' },
  portal: { name: 'Portal', title: 'Vexla Portal', icon: '/assets/portal-icon-192.png' },
  mail: { name: 'Mail', title: 'Vexla Mail', icon: '/mail/icons/mail-180.png' },
  pos: { name: 'POS', title: 'Vexla POS', icon: '/assets/pwa-apple-180.png' },
} satisfies Record<ProductId, object>;

/** Raise it when an icon changes: phones keep them for good. */
const ICON_VERSION = 1;

/**
 * Business has no entry, so it is reached only by an explicit id or when nothing else matches.
 */
const SIGNS = [
  { id: 'solvane', path: '/solvane', manifest: 'solvane' },
  { id: 'portal', path: '/portal/customer', manifest: 'portal/customer' },
  { id: 'pos', path: '/pos', manifest: '/pos/manifest' },
  { id: 'mail', path: '/mail', manifest: '/mail/manifest' },
] as const;

type WebAppSigns = PageSigns & { search: string; manifest: string };

function webAppSigns(): WebAppSigns {
  const manifest = document.querySelector('link[rel="manifest"]')?.getAttribute('href') ?? '';
  return { ...pageSigns(), search: location.search, manifest };
}

export function detectProduct(explicit?: string, page = webAppSigns()): ProductId {
  // Without this line an explicit 'business' would fall through to the page's signs, and '/pos/'
  // would win.
  if (explicit === 'business') return explicit;
  const query = new URLSearchParams(page.search);
  // `||` lets an empty `module=` give way to `loginModule`.
  const asked = (query.get('module') || query.get('loginModule'))?.toLowerCase();
  // One kind of sign is tried for every product before the next kind. The slash added to both
  // paths makes '/pos' match but not '/pos-reports/'.
  const match =
    SIGNS.find(({ id }) => id === explicit) ??
    SIGNS.find(({ id }) => id === asked) ??
    SIGNS.find(({ id }) => page.hostname.startsWith(`${id}.`)) ??
    SIGNS.find(({ path }) => `${page.pathname}/`.startsWith(`${path}/`)) ??
    SIGNS.find(({ manifest }) => page.manifest.toLowerCase().includes(manifest));
  return match?.id ?? (/VexlaPortalShell/i.test(page.userAgent) ? 'portal' : 'business');
}

export function productBrand(explicit?: string) {
  const id = detectProduct(explicit);
  // `icon` must follow the spread, or the address without its version would replace it.
  return { id, ...BRANDS[id], icon: `${BRANDS[id].icon}?v=${ICON_VERSION}` };
}

/** Safari reads these from the page, not from the manifest. */
export function ensureAppleMeta(): void {
  const brand = productBrand();
  const tags = {
    'apple-mobile-web-app-capable': 'yes',
    'mobile-web-app-capable': 'yes',
    // Readable in both themes, and the page never slides under the clock.
    'apple-mobile-web-app-status-bar-style': 'default',
    'apple-mobile-web-app-title': brand.name,
  };
  for (const [name, content] of Object.entries(tags)) {
    // A tag the page already has is kept, so a second call adds nothing.
    if (document.querySelector(`meta[name="${name}"]`)) continue;
    document.head.append(Object.assign(document.createElement('meta'), { name, content }));
  }

  if (document.querySelector('link[rel="apple-touch-icon"]')) return;
  const sizes = brand.id === 'solvane' ? '192x192' : '180x180';
  document.head.append(
    Object.assign(document.createElement('link'), { rel: 'apple-touch-icon', href: brand.icon, sizes }),
  );
}
