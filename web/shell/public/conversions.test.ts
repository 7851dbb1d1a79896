/*
 * Checks which links count as conversions, and that reporting one runs the visitor's next step a
 * single time.
 */
import { expect, test, vi } from 'vitest';
import { deployment } from '#core/deployment.ts';
import { conversionOf, fire } from './conversions.ts';

// The last address has no query and does not begin with a slash, so neither half of the sign-up
// pattern matches.
test.each([
  ['https://wa.me/255700000000', 'trackWhatsApp'],
  ['/register/', 'trackRegisterClick'],
  ['https://vexla.example/register?plan=hotel', 'trackRegisterClick'],
  ['https://vexla.example/register', undefined],
])('a click on %s is %s', (href, conversion) => {
  expect(conversionOf(href)).toBe(conversion);
});

test('the visitor goes on at once without a tag, and once only when the tag is slow', () => {
  vi.useFakeTimers();
  const next = vi.fn();
  fire('label', {}, next);
  expect(next).toHaveBeenCalledTimes(1);

  const gtag = vi.fn();
  vi.stubGlobal('gtag', gtag);
  deployment.adsTagId = 'AW-1';
  fire('label', {}, next);
  vi.advanceTimersByTime(1200);
  const [, , payload] = gtag.mock.calls[0] ?? [];
  payload.event_callback();
  // One call came from the first `fire`, one from the timer at 1200 ms. The tag's late answer adds
  // none.
  expect([payload.send_to, next.mock.calls.length]).toEqual(['AW-1/label', 2]);
});
