/*
 * Checks the answer formatter both as rendered HTML and as parsed blocks.
 */
import { renderToString } from 'preact-render-to-string';
import { expect, test } from 'vitest';
import { answerBlocks } from './answer-blocks.ts';
import { formatAiResponse } from './formatted-answer.tsx';

// Near misses matter here: a '* ' line, one or four hashes, and a table whose divider is '=' must
// all stay plain text.
test.each([
  ['**<img onerror=x>** and *soon*', '<p><strong>&lt;img onerror=x></strong> and <em>soon</em></p>'],
  ['- one\n\n2. two', '<ul><li>one</li><li value="2">two</li></ul>'],
  ['* not a list', '<p>* not a list</p>'],
  ['# one\n## two\n#### four', '<p># one</p><h3>two</h3><p>#### four</p>'],
  ['```sql\n- a * b * c\n```', '<pre tabindex="0">- a * b * c</pre>'],
  ['|a|\n|=|\n|b|', '<p>|a|</p><p>|=|</p><p>|b|</p>'],
])('%j', (answer, html) => {
  expect(renderToString(formatAiResponse(answer))).toBe(html);
});

// The empty middle cell must survive so that 500 stays under Credit.
test('a blank table cell keeps its column', () => {
  expect(answerBlocks('| Account | Debit | Credit |\n|---|--:|--:|\n| Sales | | 500 |\nDone')).toEqual([
    { kind: 'table', header: ['Account', 'Debit', 'Credit'], rows: [['Sales', '', '500']] },
    { kind: 'text', text: 'Done' },
  ]);
});
