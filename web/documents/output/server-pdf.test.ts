/*
 * Runs the server PDF request against a stubbed `fetch`, once with a card that lacks an address
 * and once with one that has it, and checks the request sent and the file returned.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { generateServerPdfDocument } from './server-pdf.ts';

afterEach(() => vi.unstubAllGlobals());

const customers = [{ customerId: 'c1', address: 'Plot 4', city: 'Moshi' }];

test.each([
  [
    'gains the address of the customer book',
    ['0712 345 678', 'TIN: 1'],
    ['0712 345 678', 'Plot 4', 'Moshi', 'TIN: 1'],
    2,
  ],
  ['that has an address needs no book', ['0712 345 678', 'Plot 9'], ['0712 345 678', 'Plot 9'], 1],
])('a card %s', async (_case, lines, printed, requests) => {
  const fetch = vi.fn(async (address: string, _request?: { body?: string }) =>
    Response.json(
      address.includes('/customers')
        ? { customers }
        : { downloadUrl: 'https://files.test/messaging/document-media/a.pdf?k=1', fileName: 'CN-1.pdf' },
    ),
  );
  vi.stubGlobal('fetch', fetch);
  const model = { documentType: 'credit-note', tenantId: 't1', customerId: 'c1', totalText: 'USD 12' } as const;

  const file = await generateServerPdfDocument({ ...model, counterparty: { name: 'Juma Ltd', lines } });
  // The announced host is dropped and `/api` put before the path, while the query stays.
  expect(file).toEqual({ path: '/api/messaging/document-media/a.pdf?k=1', fileName: 'CN-1.pdf' });
  expect(fetch).toHaveBeenCalledTimes(requests);
  // The book is read while the body is being built, so the last call is the one that generates the
  // PDF. USD can only come from the total text.
  expect(JSON.parse(fetch.mock.lastCall?.[1]?.body ?? '')).toMatchObject({
    tenantId: 't1',
    documentType: 'credit_note',
    documentData: { currencyCode: 'USD', counterparty: { lines: printed } },
  });
});
