/*
 * Pins how bundle versions are stamped and ordered.
 */
import { expect, it } from 'vitest';
import { formatOtaVersion, isOlderVersion } from './versions.ts';

// In the last row `--` has no letter or digit, so the stamp becomes 0, and the revision is cut to
// 12 characters.
it.each([
  ['v0.2.47', 'rel-build-77', '20261221T1805', '0.2.48-ota.20261221T1805.relbuild77+0.2.47'],
  ['1.2', undefined, undefined, '1.2.1-ota.0.nogit+1.2.0'],
  ['v3.4.5-beta+7', '0123456789abcdef', '--', '3.4.6-ota.0.0123456789ab+3.4.5'],
])('stamps a bundle built on %s', (installer, revision, stamp, expected) => {
  expect(formatOtaVersion(installer, revision, stamp)).toBe(expected);
});

// Here `../..` holds no digits and reads as 0.0.0.
it.each([
  ['0.2.48-ota.1.a+0.2.47', '0.2.47', false],
  ['0.2.48-ota.1.a+0.2.47', '0.2.48', true],
  ['0.9.0', '0.10.0', true],
  ['1.2.0+build-7', '1.2', false],
  ['../..', '1.0.0', true],
])('is %s older than %s: %s', (version, other, expected) => {
  expect(isOlderVersion(version, other)).toBe(expected);
});
