/*
 * Renders descriptors to HTML strings and checks that a written reply suppresses the query
 * details, and that without one the default intent, operation and method appear in that order.
 */
import { renderToString } from 'preact-render-to-string';
import { expect, test } from 'vitest';
import { renderAiQueryDescriptor } from './query-descriptor.tsx';

test('a descriptor shows its written reply alone, else what it would query', () => {
  const safeApiCalls = [{ endpoint: '/accounting/invoices' }];
  expect(renderToString(renderAiQueryDescriptor({ aiReply: 'Yes', safeApiCalls }))).toBe('<p>Yes</p>');
  expect(renderToString(renderAiQueryDescriptor({ safeApiCalls }))).toMatch(
    /generate_report.*query-to-report.*GET.*accounting\/invoices/,
  );
});
