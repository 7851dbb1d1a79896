/*
 * Checks which sign of a product wins, each row changing a few signs of a page that otherwise
 * names none.
 */
import { expect, it } from 'vitest';
import { detectProduct } from './product-brand.ts';

const PLAIN_PAGE = { hostname: 'localhost', pathname: '/', search: '', manifest: '', userAgent: '' };

// A query beats the host name in the third row; in the fourth, `business` matches no sign, so the
// path decides.
it.each([
  [undefined, { pathname: '/solvane/join/' }, 'solvane'],
  [undefined, { pathname: '/pos-reports/' }, 'business'],
  [undefined, { search: '?loginModule=Solvane', hostname: 'pos.example.com' }, 'solvane'],
  [undefined, { search: '?module=business', pathname: '/mail' }, 'mail'],
  [undefined, { manifest: '/POS/manifest.webmanifest' }, 'pos'],
  [undefined, { userAgent: 'VexlaPortalShell/2' }, 'portal'],
  ['business', { pathname: '/pos/' }, 'business'],
])('given %s on %j, the product is %s', (explicit, signs, product) => {
  expect(detectProduct(explicit, { ...PLAIN_PAGE, ...signs })).toBe(product);
});
