/*
 * Pins down the text rules of the assistant: what is sent along with a question, what is shown of
 * stored questions and answers, and how tool calls and their results are worded. The tests call
 * plain functions with small literal inputs, so no panel is drawn and no request is made. The
 * expected wording is the English one.
 */
import { expect, test } from 'vitest';
import { actionTitle, findDownloadUrls, resultRows, summarizeActionValue } from './actions/call-summary.ts';
import { unwrapStoredUserContent, visibleAssistantContent } from './texts/clean-text.ts';
import { buildAugmentedMessage } from './texts/page-context.ts';
import { messagesForDisplay } from './texts/stored-messages.ts';

/**
 * One action and one tab are enough, as the tests look for the exact line that each of them adds
 * to the message.
 */
const page = {
  currentModule: 'crm',
  currentPath: '/crm/',
  actions: [{ actionKey: 'crm:add', label: 'Add', module: 'crm' }],
  navs: [{ key: 'crm:leads', label: 'Leads', module: 'crm', tab: 'leads' }],
};

// Requests to create something in either language go without page actions, while requests to open
// or show something get them. "new invoice" and "address" in the last two rows must not count as
// requests to create. The navigation line is sent in each case, and unwrapping must give back
// exactly what was typed.
test.each([
  ['Create an invoice for this customer', false],
  ['Ongeza mteja mpya', false],
  ['Open the new invoice form', true],
  ['Show my invoices and their address', true],
])('%j is offered the page actions: %s', (text, isOffered) => {
  const sent = buildAugmentedMessage(text, page);
  expect(sent.includes('- crm:add | label=Add | module=crm')).toBe(isOffered);
  expect(sent).toContain('- crm:leads | label=Leads | module=crm | tab=leads');
  expect(unwrapStoredUserContent(sent)).toBe(text);
});

// A wrapped question loses its preamble up to the `---` line, and document content is cut out
// whole. A drafting prompt is reduced to its purpose, or to a fixed title if it has none.
test.each([
  ['<USER_CONTEXT>\nThe preamble\n---\nHabari\n</USER_CONTEXT>', 'Habari'],
  ['Read <UNTRUSTED_DOCUMENT_CONTENT>x</UNTRUSTED_DOCUMENT_CONTENT>', 'Read'],
  ['You are drafting an official Tanzanian business document.\nUSER PURPOSE:\n A lease\nMore', 'A lease'],
  ['Write ONLY the body — no date', 'Draft document'],
])('the stored question %j', (stored, shown) => {
  expect(unwrapStoredUserContent(stored)).toBe(shown);
});

// The rows cover damaged input too: an internal block that is never closed takes the rest with it,
// one closed under another name still goes, and JSON that breaks off in the body still yields its
// heading.
test.each([
  ['<think>hm</think>Yes [INTERNAL_FRONTEND_CONTEXT] cut off', 'Yes'],
  ['You are the Solvane wedding helper.\nKaribu [INTERNAL_A]x[/INTERNAL_B]', 'Karibu'],
  ['```json\n{"heading":"Lease","body":"Terms","clauses":["A","B"]}\n```', '**Lease**\n\nTerms\n\n1. A\n\n2. B'],
  ['{"toolName":"invoices.list"}', ''],
  ['{"heading": "The \\"Lease\\"", "body": "cut', 'The "Lease"'],
])('the answer %j', (answer, shown) => {
  expect(visibleAssistantContent(answer)).toBe(shown);
});

test('a reopened conversation keeps writes and waiting calls, and drops reads with the messages that they empty', () => {
  const done = (name: string) => ({ name, status: 'executed' });
  const shown = messagesForDisplay([
    { role: 'system', content: 'Rules' },
    {
      role: 'assistant',
      toolCalls: [done('invoices.list_overdue'), { ...done('a.sync'), requiresConfirmation: false }],
    },
    { role: 'assistant', toolCalls: [done('invoices.create'), { toolCallId: 'c1', toolName: 'items.list' }] },
  ]);
  // `toMatchObject` compares array lengths, so one extra message or call would fail. The call `c1`
  // has no status and therefore counts as waiting, which keeps it although it is a list call.
  expect(shown).toMatchObject([{ toolCalls: [{ name: 'invoices.create' }, { id: 'c1', status: 'pending' }] }]);
});

test("a card's title and values", () => {
  // A verb of several words stands alone, as in "Mark paid", and a name without a dot is returned
  // unchanged.
  const names = ['categories.create', 'invoices.mark_paid', 'address.update', 'status', ''];
  expect(names.map(actionTitle)).toEqual(['Create category', 'Mark paid', 'Update address', 'status', 'Action']);
  expect([[], [1, 2, 3, 4, 5, 6], [{ name: 'A' }, {}, {}, {}]].map(summarizeActionValue)).toEqual([
    '0 items',
    '6 item(s): 1, 2, 3, 4, 5 …',
    '4 item(s): A, Item 2, Item 3 …',
  ]);
  // `id` is dropped for being null, and `name` overtakes `lines` because it is a known key.
  expect(resultRows({ id: null, lines: [1], name: 'A' })).toEqual([
    { label: 'name', value: 'A' },
    { label: 'lines', value: '[1]' },
  ]);
});

test('only web addresses of files become downloads', () => {
  // The second address has no file ending, and the third starts with neither http nor a slash, so
  // only the first remains.
  const reports = [{ pdfUrl: '/r.PDF?x=1', fileName: 'VAT' }, { url: '/page' }, { href: 'javascript:a.pdf' }];
  expect(findDownloadUrls({ reports })).toEqual([{ url: '/r.PDF?x=1', ext: 'pdf', label: 'VAT' }]);
});
