/*
 * Checks which picture addresses are accepted, how colours are derived, and when the tenant's
 * settings are read again. The last test relies on call order: each load either uses the shared
 * cache or adds to the count of fetches.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { readableTextColor, shade } from './colours.ts';
import { safeImageUrl } from './safe-image-url.ts';
import { loadTenantContext, markLetterheadChanged } from './tenant-context.ts';

// The cache lives in the module, so it is emptied before each test.
beforeEach(markLetterheadChanged);

test.each([
  ['/api/media/logo.png', 'https://app.test/api/media/logo.png'],
  ['data:image/png;base64,AA==', 'data:image/png;base64,AA=='],
  ['data:image/svg+xml;base64,AA==', ''],
  ['javascript:alert`1`', ''],
  ['https://app.test/a(1).png', ''],
])('the picture address %s', (address, safe) => expect(safeImageUrl(address, 'https://app.test')).toBe(safe));

test('text stays readable on the brand colour, and shades darken it', () => {
  // 'pink' is not a hex colour, so the text colour is worked out from a built-in default instead.
  expect(['#fff176', '#408dfb', 'pink'].map(readableTextColor)).toEqual(['#111111', '#ffffff', '#ffffff']);
  expect([shade('#408dfb', 0.25), shade('red', 0.25)]).toEqual(['#306abc', 'red']);
});

test('a refused read is not remembered; a good one is, until a template is saved', async () => {
  const fetch = vi
    .fn(async () => Response.json({ settings: { companyName: ' Juma Ltd ' } }))
    .mockResolvedValueOnce(Response.json({ error: 'unauthorized' }, { status: 401 }));
  vi.stubGlobal('fetch', fetch);
  vi.stubGlobal('location', { origin: 'https://app.test' });

  expect((await loadTenantContext('t1')).profile).toMatchObject({ companyName: 'My Company', brandColor: '#408dfb' });
  expect((await loadTenantContext('t1')).profile.companyName).toBe('Juma Ltd');
  await loadTenantContext('t1');
  // Three loads, two requests: the refused one, the good one, then an answer from the cache.
  expect(fetch).toHaveBeenCalledTimes(2);

  // A save time just ahead of now is later than the last read, which empties the cache.
  vi.stubGlobal('localStorage', { getItem: () => String(Date.now() + 1) });
  await loadTenantContext('t1');
  expect(fetch).toHaveBeenCalledTimes(3);
});
