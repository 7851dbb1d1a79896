/*
 * Pins down which sign of a product outranks which, and where each product leads after sign-in.
 */
import { expect, test } from 'vitest';
import { type LoginProduct, type ProductSigns, resolveLoginProduct, targetAfterSignIn } from './product-rules.ts';

// Some rows hold signs that disagree: the module in the query beats the redirect path, the path
// beats the host name, and the host name beats the user agent. The '/postal/' row shows that a
// path has to match a whole segment and not merely begin with 'pos'.
test.each<[Partial<ProductSigns>, LoginProduct]>([
  [{ search: '?module=business&redirect=/solvane/' }, ''],
  [{ search: '?loginModule=POS&redirect=/solvane/' }, 'pos'],
  [{ search: '?module=portal&next=/solvane', hostname: 'pos.vexla.example' }, 'solvane'],
  [{ search: '?next=/postal/' }, ''],
  [{ hostname: 'POS.vexla.example', userAgent: 'VexlaSolvaneShell/2' }, 'pos'],
  [{ userAgent: 'Mozilla VexlaSolvaneShell/2' }, 'solvane'],
  [{ productId: 'mail' }, ''],
])('%j signs in to "%s"', (signs, product) => {
  expect(resolveLoginProduct({ search: '', hostname: '', userAgent: '', productId: '', ...signs })).toBe(product);
});

test.each<[LoginProduct, string, string]>([
  ['solvane', '/dashboard/', '/solvane/'],
  ['solvane', '/solvane/?tab=guests', '/solvane/?tab=guests'],
  ['pos', '', '/pos/'],
  ['', '/dashboard/', '/dashboard/'],
])('"%s" asked for "%s" goes to %s', (product, requested, target) => {
  expect(targetAfterSignIn(product, requested)).toBe(target);
});
