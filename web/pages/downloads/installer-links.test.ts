/*
 * Pins down how mirror files and release manifests become links, and how a browser's user agent
 * becomes a platform.
 */
import { expect, it } from 'vitest';
import { linkFromMirror, linkFromRelease, visitorPlatform } from './installer-links.ts';

// The address falls back from checksum to version to sync day, but the sync day never shows among
// the facts. 5,452,595 bytes divided by 1024 twice is 5.2 MB.
it.each([
  [{ sha256: 'ab12', version: '2.1', size: 5_452_595 }, '1.0', '?v=ab12', ['v2.1', '5.2 MB']],
  [{}, '1.0', '?v=1.0', ['v1.0']],
  [{}, undefined, '?v=2026-12-01', []],
])('links the mirror file %j', (file, version, query, facts) => {
  const mirror = { files: { 'Vexla_POS.apk': file }, version, syncedAt: '2026-12-01' };
  expect(linkFromMirror(mirror, 'pos-android')).toEqual({ address: `/downloads/files/Vexla_POS.apk${query}`, facts });
  expect(linkFromMirror(mirror, 'pos-win')).toBeUndefined();
});

// The order of the wanted kinds decides, not the order of the urls: dmg has no address, so pkg
// wins although zip is listed first.
it('takes the first wanted kind that a release has an address for', () => {
  const urls = [{ surface: 'zip', url: '/a.zip' }, { surface: 'dmg' }, { surface: 'pkg', url: '/a.pkg' }];
  const manifest = { version: '2.0', releasedAt: '2026-12-01T08:00:00Z', urls };
  expect(linkFromRelease(manifest, ['dmg', 'pkg', 'zip'])).toEqual({
    address: '/a.pkg',
    facts: ['v2.0', '2026-12-01'],
  });
  expect(linkFromRelease(manifest, ['exe'])).toBeUndefined();
});

// The iPad's text also names Mac OS X and the Android one also names Linux, so these cases guard
// the order of the signs.
it.each([
  ['Mozilla/5.0 (iPad; CPU OS 17_0 like Mac OS X)', 'ios'],
  ['Mozilla/5.0 (Linux; Android 13; TECNO)', 'android'],
  ['curl', undefined],
])('recommends for %s', (userAgent, platform) => {
  expect(visitorPlatform(userAgent)).toBe(platform);
});
