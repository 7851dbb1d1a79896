import { expect, it } from 'vitest';
import { safeDeclarations } from './letter-styles.ts';

it.each([
  ['position:/**/fixed;color:red', 'color:red'],
  ['/* x */position:absolute', ''],
  ['background:u/**/rl(https://t.test/1)', 'background:u rl(https://t.test/1)'],
  ['position:relative;color:red /* unclosed', 'position:relative;color:red  '],
])('leaves %j no way out of its box', (style, kept) => {
  expect(safeDeclarations(style).join(';')).toBe(kept);
});
