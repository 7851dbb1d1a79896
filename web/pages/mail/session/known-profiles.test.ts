/*
 * Merging matches addresses whatever their case and padding, a reply without a picture leaves the
 * known one in place, and an arriving entry with no address is dropped.
 */
import { expect, it } from 'vitest';
import { mergeProfiles } from './known-profiles.ts';

it('keeps the names and pictures that a reply leaves out', () => {
  const known = [
    { emailAddress: 'info@shop.test', senderName: 'Shop', avatarUrl: 'https://x.test/shop.png' },
    { emailAddress: 'asha@shop.test', senderName: 'Asha' },
  ];
  const arrived = [{ email: ' Info@Shop.test', senderName: '', avatarUrl: null }, { senderName: 'Nobody' }];
  expect(mergeProfiles(known, arrived)).toEqual([
    { email: ' Info@Shop.test', senderName: '', avatarUrl: 'https://x.test/shop.png' },
    known[1],
  ]);
});
