/*
 * Checks that a list sent in portions arrives as one valid JSON object, plain and packed, and that
 * a failure half-way is not hidden.
 */
import { brotliDecompressSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { inBoth } from '#contract/both-languages.ts';
import { inLanguage } from '../language.ts';
import { LongList } from '../long-list.ts';
import { longListResponse } from './long-list-response.ts';

const asked = (encoding: string) => new Request('http://localhost/', { headers: { 'accept-encoding': encoding } });

it.each(['br', ''])('sends portions as one list in the words of the reader, packed as %j', async (encoding) => {
  // The empty portions test the commas: the first must not leave one in front, the middle one must
  // not double it.
  const portions = [[], [{ id: 1 }, { id: 2 }], [], [{ id: 3, text: inBoth(['Sold', 'Imeuzwa']) }]];
  const list = new LongList('rows', portions.values(), { total: 3 });
  const response = inLanguage('sw', () => longListResponse(asked(encoding), list));
  const bytes = Buffer.from(await response.arrayBuffer());
  expect(JSON.parse((encoding ? brotliDecompressSync(bytes) : bytes).toString())).toEqual({
    total: 3,
    rows: [{ id: 1 }, { id: 2 }, { id: 3, text: 'Imeuzwa' }],
  });
});

it.each(['br', ''])('breaks off when a portion cannot be read, packed as %j', async (encoding) => {
  function* portions() {
    yield [{ id: 1 }];
    // Thrown on the second read, after one row was given, so the error must surface while the body
    // is being read.
    throw new Error('The disk has failed.');
  }
  await expect(
    longListResponse(asked(encoding), new LongList('rows', portions(), { total: 2 })).text(),
  ).rejects.toThrow();
});
