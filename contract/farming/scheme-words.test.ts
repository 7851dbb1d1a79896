/*
 * Checks that a crop typed in either language finds its stock item, and that a delivery is matched
 * to its contract's crop across names.
 */
import { expect, test } from 'vitest';
import { isOfCrop, itemOfCrop } from './scheme-words.ts';

const named = (...names: string[]) => names.map((name) => ({ name }));

test.each([
  ['Mpunga', ['Rice', 'Paddy'], 'Paddy'],
  ['rice', ['Paddy', 'Rice'], 'Rice'],
  ['Mpunga', ['Maize', 'Rice'], 'Rice'],
  ['Alizeti', ['Sunflower'], 'Sunflower'],
  ['Pilipili', ['Chillies'], 'Chillies'],
  ['Mchele', ['Rice', 'Paddy'], undefined],
])('a harvest of %s, where the stock has %j, goes to %s', (typed, items, stocked) => {
  expect(itemOfCrop(named(...items), typed)?.name).toBe(stocked);
});

// The two names in each pair share no word, so only their common row in `KNOWN_CROPS` can match
// them.
test.each([
  ['Paddy', 'Mpunga'],
  ['Chilli', 'Pilipili'],
  ['Maharage mabichi', 'green beans'],
])('%s is delivered under a contract for %s', (delivered, crop) => {
  expect(isOfCrop(delivered, crop)).toBe(true);
});
