/** Under these, a company registers the third label: `duka.co.tz` is a root domain. */
const TANZANIAN_SUFFIX = /\.(?:co|or|go|ac|ne|sc|mil|me|tv|info|hotel|mobi)\.tz$/u;

/**
 * A whole run of other characters becomes one hyphen, so at most one is left to strip at each end.
 */
export function normalizeStoreSlug(text: string): string {
  return text
    .toLowerCase()
    .replaceAll(/[^a-z\d]+/gu, '-')
    .replaceAll(/^-|-$/gu, '')
    .slice(0, 60);
}

export const getStorefrontPath = (slug: string) => `/api/ecommerce/store/${encodeURIComponent(slug)}/`;

/** Keeps a dot that has just been typed. */
export function displayCustomDomain(text: string): string {
  return text
    .trim()
    .toLowerCase()
    .replace(/^https?:\/\//u, '')
    .replace(/\/.*$/su, '');
}

export const normalizeCustomDomain = (text: string) => displayCustomDomain(text).replace(/\.+$/u, '');

/**
 * Expects a normalised domain, as the suffix is matched in lower case. `shop.duka.or.tz` has a
 * three-label root and gives `shop`; `duka.co.tz` is all root and gives `@`.
 */
export function splitDomainForDns(domain: string): { hostLabel: string; rootDomain: string } {
  if (!domain) return { hostLabel: '', rootDomain: '' };
  const labels = domain.split('.').filter(Boolean);
  const rootLength = TANZANIAN_SUFFIX.test(domain) ? 3 : 2;
  if (labels.length <= rootLength) return { hostLabel: '@', rootDomain: domain };
  return { hostLabel: labels.slice(0, -rootLength).join('.'), rootDomain: labels.slice(-rootLength).join('.') };
}
