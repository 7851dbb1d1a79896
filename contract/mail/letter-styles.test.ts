import { expect, it } from 'vitest';
import { safeDeclarations } from './letter-styles.ts';

it.each([
  ['position:/**/fixed;color:red', 'color:red'],
  ['/* x */position:absolute', ''],
  ['background:u/**/rl(https://t.test/1)', 'background:u rl(https://t.test/1)'],
  ['background: #0b5394 url(https://t.test/1) no-repeat;color:#fff', 'background: #0b5394   no-repeat;color:#fff'],
  ['background:ur url(1)l(https://t.test/1)', 'background:ur  l(https://t.test/1)'],
  ['background-image:url(https://t.test/1);background:url(a) image-set("b")', ''],
  ['position:relative;color:red /* unclosed', 'position:relative;color:red  '],
])('leaves %j no way out of its box', (style, kept) => {
  // An empty string here means that no declaration was kept.
  expect(safeDeclarations(style).join(';')).toBe(kept);
});
