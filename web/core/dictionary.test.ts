/*
 * Checks the order in which `tIn` looks for a text.
 */
import { expect, test } from 'vitest';
import { _VexlaI18n, tIn } from './dictionary.ts';

test('a text falls back to English, then to the fallback, then to its key', () => {
  _VexlaI18n.en['test.english'] = 'Only English';
  // An empty text counts as missing.
  _VexlaI18n.sw['test.english'] = '';
  const texts = [
    tIn('sw', 'common.save'),
    tIn('sw', 'test.english', 'Mbadala'),
    tIn('sw', 'none', 'Mbadala'),
    tIn('fr', 'toString'),
  ];
  // `toString` comes back as a mere key, since inherited members are not texts.
  expect(texts).toEqual(['Hifadhi', 'Only English', 'Mbadala', 'toString']);
});
