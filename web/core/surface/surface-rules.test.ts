/*
 * Checks three sets of rules with plain values: which product a shell is, what a diagnostic may
 * contain, and where an installed app goes from the old sign-in. Each table row overrides only the
 * page signs it needs.
 */
import { expect, it } from 'vitest';
import { diagnosticValue, withoutQueryValues } from './diagnostic-value.ts';
import { nativeSignInAddress } from './legacy-sign-in.ts';
import { resolveProductId } from './product.ts';

const PLAIN_PAGE = { hostname: 'localhost', pathname: '/', userAgent: '' };

// The rows fix the order of precedence: application id, then host name, path and user agent.
// Within an id `portal` is tried before `pos`, and without an id a `pos` host or path still gives
// `business`.
it.each([
  ['tz.vexla.portal.pos', {}, 'portal'],
  ['tz.vexla.POS', { pathname: '/solvane/' }, 'pos'],
  ['tz.vexla.app', { pathname: '/portal/customer/' }, 'portal'],
  ['', { hostname: 'mail.example.com', pathname: '/solvane/' }, 'mail'],
  ['', { userAgent: 'Mozilla vexlasolvaneshell' }, 'solvane'],
  ['', { hostname: 'pos.example.com', pathname: '/pos/' }, 'business'],
])('takes the app "%s" on %j for %s', (appId, signs, product) => {
  expect(resolveProductId(appId, { ...PLAIN_PAGE, ...signs })).toBe(product);
});

it('keeps secrets and bulk out of a diagnostic', () => {
  const detail = {
    accessToken: { value: 'secret' },
    a: { Password: 'x', b: { c: { d: 1 } } },
    list: Array.from({ length: 30 }, () => 0),
    error: new TypeError('refused'),
    // A getter that throws must cost only its own entry, not the whole diagnostic.
    get broken() {
      throw new Error('no');
    },
  };
  expect(diagnosticValue(detail)).toEqual({
    accessToken: '[redacted]',
    a: { Password: '[redacted]', b: { c: { d: '[truncated]' } } },
    list: Array.from({ length: 12 }, () => 0),
    error: { name: 'TypeError', message: 'refused' },
    broken: '[unreadable]',
  });
  // Parameter names stay while their values and the fragment go, even where a value contains `=`
  // itself.
  expect(withoutQueryValues('https://a.tz/pay/?token=a=b&tab=due#code=1')).toBe('https://a.tz/pay/?token&tab');
});

// A path under `/pos` implies the module, `/positions/` does not, and a named module wins over the
// path.
it.each([
  ['?next=/pos/&reason=expired', {}, '?redirect=%2Fpos%2F&module=pos&reason=expired'],
  ['?module=Solvane&redirect=/pos', {}, '?redirect=%2Fpos&module=solvane'],
  ['?redirect=/positions/', {}, '?redirect=%2Fpositions%2F'],
  ['?expired=1', { userAgent: 'VexlaPOSShell' }, '?module=pos'],
])('forwards an installed app from the old sign-in with %s', (search, signs, query) => {
  expect(nativeSignInAddress(search, { ...PLAIN_PAGE, ...signs })).toBe(`/app-login/index.html${query}`);
});
