/*
 * Pins down which alias a portal address yields, and at which scores the tone changes.
 */
import { expect, it } from 'vitest';
import { scoreTone } from '../reports/credit-report.ts';
import { aliasInPath } from './borrower-portal.ts';

// In the first row `%20` decodes to a space, which is then dropped. A lone `%` must not throw, as
// `decodeURIComponent` would. A dot or a second segment means that there is no alias.
it.each([
  ['/microfinance/portal/Alpha_Credit%202', 'alpha_credit2'],
  ['/microfinance/portal/tumaini-credit/', 'tumaini-credit'],
  ['/microfinance/portal/100%', '100'],
  ['/microfinance/portal/', ''],
  ['/microfinance/portal/index.html', ''],
  ['/microfinance/portal/one/two', ''],
])('reads the alias of %s', (path, alias) => {
  expect(aliasInPath(path)).toBe(alias);
});

it('colours a score by its band', () => {
  // The pairs sit on both sides of each limit; 699.5 shows that a score is not rounded up into the
  // better band.
  expect([700, 699.5, 400, 399, null].map(scoreTone)).toEqual(['success', 'warning', 'warning', 'danger', 'danger']);
});
