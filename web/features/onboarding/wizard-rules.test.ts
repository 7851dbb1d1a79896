/*
 * Checks the onboarding helpers that need no browser page: payment text that survives storing and
 * reopening, the test for blank markup, and the ranking of logo colours.
 */
import { expect, it } from 'vitest';
import { dominantColours } from './logo-colours.ts';
import { hasPaymentDetails } from './payment-details.ts';
import { paymentHtmlFromPlain, paymentPlainFromHtml } from './payment-text.ts';

// Outer blank lines go, longer gaps shrink to one blank line, and typed markup or references come
// back literally.
it.each([
  ['Bank: CRDB\n\nM-Pesa: 123', 'Bank: CRDB\n\nM-Pesa: 123'],
  ['\nA\r\n\n\n\nB\n', 'A\n\nB'],
  ["Mama's <Shop> &amp; Sons", "Mama's <Shop> &amp; Sons"],
])('reads back the payment text %j', (typed, reopened) => {
  expect(paymentPlainFromHtml(paymentHtmlFromPlain(typed))).toBe(reopened);
});

it.each([
  [{ paymentDetails: paymentHtmlFromPlain('\n ') }, false],
  [{ paymentDetails: '<div><br></div>', invoicePaymentDetails: '<p>&nbsp;</p>' }, false],
  [{ paymentDetails: '<div><br></div>', invoicePaymentDetails: '<div>CRDB 0150</div>' }, true],
])('knows whether %j tells where to pay: %s', (settings, expected) => {
  expect(hasPaymentDetails(settings)).toBe(expected);
});

it('ranks the colours of a logo, without its paper and ink', () => {
  // Writes each pixel four times, since dominantColours reads only every fourth.
  const picture = (...pixels: number[][]) =>
    Uint8ClampedArray.from(pixels.flatMap((pixel) => [pixel, pixel, pixel, pixel].flat()));
  const ignored = [
    [255, 255, 255, 255],
    [9, 9, 9, 255],
    [200, 0, 0, 20],
  ];
  // Both reds round to #ff0020, and their count of two puts them ahead of the single green, though
  // it comes first.
  expect(dominantColours(picture(...ignored, [0, 100, 0, 255], [250, 10, 40, 255], [245, 0, 30, 255]))).toEqual([
    '#ff0020',
    '#006000',
  ]);
  // With each pixel ignored, the four fallback colours are returned.
  expect(dominantColours(picture(...ignored))).toHaveLength(4);
});
