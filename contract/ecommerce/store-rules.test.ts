/*
 * Pins down the store's rules for addresses and colours with worked examples: slugs, the split of
 * a domain for DNS, and the palette, mixing and contrast that themes build on.
 */
import { expect, test } from 'vitest';
import { harmonise, mixHex, normalizeHex, readableTextColour } from './colour-harmony.ts';
import { normalizeCustomDomain, normalizeStoreSlug, splitDomainForDns } from './store-address.ts';

test.each([
  [' My Shop & Café!! ', 'my-shop-caf'],
  ['--a--b--', 'a-b'],
  ['?!', ''],
  [`${'a'.repeat(59)} b`, `${'a'.repeat(59)}-`],
])('the slug of "%s" is "%s"', (typed, slug) => expect(normalizeStoreSlug(typed)).toBe(slug));

test.each([
  [' HTTPS://Duka.com./shop ', '@', 'duka.com'],
  ['duka.co.tz', '@', 'duka.co.tz'],
  ['shop.duka.or.tz', 'shop', 'duka.or.tz'],
  ['shop.duka.tz', 'shop', 'duka.tz'],
  ['a.b.c.d', 'a.b', 'c.d'],
  ['', '', ''],
])('"%s" has the host "%s" under "%s"', (typed, hostLabel, rootDomain) => {
  expect(splitDomainForDns(normalizeCustomDomain(typed))).toEqual({ hostLabel, rootDomain });
});

// Each palette lists primary, accent, secondary. Green `#0A0` has hue 120; as the accent it puts
// the primary at 120 - 120 = 0, a red, and the secondary at 150.
test.each([
  ['primaryColor', '#1a8a5c', ['#1a8a5c', '#8120c5', '#9d2593']],
  ['primaryColor', 'no colour', ['#408dfb', '#f6287e', '#df2716']],
  ['accentColor', '#0A0', ['#c90d0d', '#00aa00', '#11b061']],
] as const)('the harmony from the %s %s', (source, colour, palette) => {
  expect(Object.values(harmonise(source, colour))).toEqual(palette);
});

test('colours are read, mixed and kept readable', () => {
  expect(['#ABC', '#abcd', 'abc'].map(normalizeHex)).toEqual(['#aabbcc', undefined, undefined]);
  expect([0.5, 2, Number.NaN].map((weight) => mixHex('#000', '#fff', weight))).toEqual([
    '#808080',
    '#ffffff',
    '#808080',
  ]);
  // White on white fails the contrast test, so the preferred colour gives way to the dark text.
  expect([readableTextColour('#fff', '#fff'), readableTextColour('#000')]).toEqual(['#111827', '#ffffff']);
});
