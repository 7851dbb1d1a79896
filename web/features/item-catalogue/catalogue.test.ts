/*
 * Checks that the catalogue loads completely or not at all, and that a later call tries again
 * after a failure.
 */
import { expect, test, vi } from 'vitest';
import { fetchInventoryItems } from './catalogue.ts';

test('a catalogue that lacks one of its pages has not loaded', async () => {
  // One item against a total of 2 makes the reader ask for a second page by offset.
  const page = (itemId: string) => Response.json({ items: [{ itemId, name: itemId }], total: 2 });
  const fetch = vi.fn(async (address: string) =>
    address.includes('offset') ? Response.json({}, { status: 500 }) : page('flour'),
  );
  vi.stubGlobal('fetch', fetch);
  expect((await fetchInventoryItems()).ok).toBe(false);

  fetch.mockImplementation(async (address) => page(address.includes('offset') ? 'salt' : 'flour'));
  expect(await fetchInventoryItems()).toMatchObject({ data: [{ itemId: 'flour' }, { itemId: 'salt' }] });
});
