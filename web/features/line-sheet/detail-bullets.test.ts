/*
 * Pins down how the bullet button and the Enter key rewrite a line's detail text.
 */
import { expect, test } from 'vitest';
import { continueBullet, toggleBullets } from './detail-bullets.ts';

test('one button makes and unmakes a list, leaving blank lines alone', () => {
  const text = 'Grey\n\n• 50 kg\n  Bagged';
  // The selection starts and ends inside a line, yet whole lines change. Toggling back does not
  // restore the indent before Bagged.
  const list = toggleBullets({ text, start: 1, end: text.length - 1 });
  expect(list.text).toBe('• Grey\n\n• 50 kg\n• Bagged');
  expect(toggleBullets(list).text).toBe('Grey\n\n50 kg\nBagged');
});

test.each([
  ['• Grey', '• Grey\n• '],
  ['• Grey\n• ', '• Grey\n'],
  ['Grey', undefined],
])('Enter after %j gives %j', (text, expected) => {
  expect(continueBullet({ text, start: text.length, end: text.length })?.text).toBe(expected);
});
