import { requestedPage } from '#core/session/landing/requested-page.ts';

const PRODUCTS = ['solvane', 'pos'] as const;

/** Empty for the business suite. */
export type LoginProduct = (typeof PRODUCTS)[number] | '';

export interface ProductSigns {
  search: string;
  hostname: string;
  userAgent: string;
  /** What the installed shell says it is. */
  productId: string;
}

const isUnder = (path: string, product: string) => `${path}/`.startsWith(`/${product}/`);

export function productOfAppId(appId: string): LoginProduct {
  return PRODUCTS.find((product) => appId.toLowerCase().includes(product)) ?? '';
}

/** One page signs in to three products. The first sign that names one decides. */
export function resolveLoginProduct({ search, hostname, userAgent, productId }: ProductSigns): LoginProduct {
  const query = new URLSearchParams(search);
  const named = (query.get('module') || query.get('loginModule'))?.toLowerCase();
  if (named === 'business') return '';

  const tests = [
    (product: string) => named === product,
    (product: string) => isUnder(requestedPage(search), product),
    (product: string) => hostname.toLowerCase().startsWith(`${product}.`),
    (product: string) => userAgent.toLowerCase().includes(`vexla${product}shell`),
    (product: string) => productId === product,
  ];
  return tests.map((test) => PRODUCTS.find(test)).find(Boolean) ?? '';
}

/** A product's app stays within its product. Empty leaves the choice to the member's landing page. */
export function targetAfterSignIn(product: LoginProduct, requested: string): string {
  return !product || isUnder(requested, product) ? requested : `/${product}/`;
}
