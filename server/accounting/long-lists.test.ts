/*
 * Runs a company through its API and checks that invoices, payments, journal entries and stock
 * movements are searched, sorted, narrowed and counted on the server. The first test makes three
 * months of trade with figures that differ, so that a list of bare figures shows both which rows
 * came back and in what order. The other two check the search itself: sums as they are rounded,
 * and words that must match on the server just as `holdsWords` matches them on a page.
 */
import { expect, test } from 'vitest';
import type { AccountingDocument, PaymentRow } from '#contract/accounting/document.ts';
import type { StockMovement } from '#contract/inventory/stock.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import type { PageFacts } from '#contract/requests.ts';
import { holdsWords, searchableText, searchWords } from '#contract/search-text.ts';
import { warehouses } from '#server/platform/company/locations.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';

const PAYMENTS = '/api/accounting/payments?direction=in';
const ENTRIES = '/api/accounting/journal-entries?referenceType=invoice';
/**
 * Ends with a bare question mark because `read` joins its own query with `&`, as it does to the
 * two paths that have a parameter already.
 */
const MOVEMENTS = '/api/inventory/stock-movements?';

/**
 * One shape for three lists. An answer fills the key of its own list, and `read` takes the others
 * as empty.
 */
interface Page extends PageFacts {
  payments?: PaymentRow[];
  entries?: JournalEntry[];
  movements?: StockMovement[];
  outside?: { count: number };
}

test('pages of payments, entries and movements are narrowed, sorted and counted by the server', async () => {
  const { api, context, branchId } = await testCompany();
  // The opening quantity is itself recorded as a movement, the 50 that the adjustments below
  // include.
  const { itemId } = await api.post<{ itemId: string }>('/api/inventory/items', { name: 'Soap', quantity: 50 });
  // The dearest sale is in the middle month, so order by sum (9000, 2500, 1500) cannot be mistaken
  // for order by date (1500, 9000, 2500).
  for (const [month, unitPrice] of [
    ['01', 1500],
    ['02', 9000],
    ['03', 2500],
  ] as const) {
    const issueDate = `2026-${month}-10`;
    // Without tax the invoice, its payment and its journal entry all show the unit price. The
    // product id makes each sale take one piece out of stock.
    const lines = [{ description: `Soap ${month}`, quantity: 1, unitPrice, taxRate: 0, productId: itemId }];
    const invoice = { customerName: 'Juma', status: 'sent', issueDate, lines };
    const { invoiceId } = await api.post<AccountingDocument>('/api/accounting/invoices', invoice);
    const payment = { paidAmount: unitPrice, paymentDate: issueDate };
    await api.post(`/api/accounting/invoices/${invoiceId}/pay`, payment);
  }
  // A second place, so that a search by place finds the 3 put here and neither the opening 50 nor
  // the sales.
  const yard = { name: 'Yard', kind: 'warehouse', code: 'YARD', branchId, isDefault: false, status: 'active' } as const;
  const { warehouseId } = warehouses.insert(context, yard);
  const moved = { itemId, branchId, warehouseId, quantity: 3, narration: 'Found' };
  await api.post('/api/inventory/stock-movements', { ...moved, movementType: 'adjustment_in' });

  // Flattens an answer to its figures, followed by the count of rows outside the period where the
  // server gives one.
  const read = async (path: string, query: string) => {
    const { payments = [], entries = [], movements = [], ...facts } = await api.get<Page>(`${path}&${query}`);
    return [
      ...payments.map(({ amount }) => amount),
      ...entries.map(({ totalDebit }) => totalDebit),
      ...movements.map(({ quantity }) => quantity),
      ...(facts.outside ? [`${facts.outside.count} outside`] : []),
    ];
  };
  const FEBRUARY = 'periodStart=2026-02-01&periodEnd=2026-02-28';
  expect(await read(PAYMENTS, 'sortBy=amount&descending=1')).toEqual([9000, 2500, 1500]);
  // January and March fall outside February, hence 2.
  expect(await read(PAYMENTS, `limit=20&offset=0&${FEBRUARY}`)).toEqual([9000, '2 outside']);
  expect(await read(PAYMENTS, 'search=juma&sortBy=referenceNumber')).toEqual([1500, 9000, 2500]);
  expect(await read(PAYMENTS, 'summed=month&periodStart=2026-02-01')).toEqual([9000, 2500]);
  expect(await read(ENTRIES, 'sortBy=postedAt')).toEqual([1500, 9000, 2500]);
  expect(await read(ENTRIES, `limit=20&offset=0&${FEBRUARY}`)).toEqual([9000, '2 outside']);
  expect(await read(ENTRIES, 'search=2,500')).toEqual([2500]);
  // With no order asked for, the latest come first, and the limit of 2 cuts off January's 1500.
  expect(await read(ENTRIES, 'search=madeni%20ya%20wateja&limit=2')).toEqual([2500, 9000]);
  expect(await read(ENTRIES, 'status=draft')).toEqual([]);
  expect(await read(MOVEMENTS, 'type=adjustment')).toEqual([3, 50]);
  expect(await read(MOVEMENTS, `type=out&${FEBRUARY}`)).toEqual([1]);
  expect(await read(MOVEMENTS, `place=${warehouseId}`)).toEqual([3]);
  // The January sale is not found although its invoice is dated 10 January, so this bound goes by
  // when a movement was recorded.
  expect(await read(MOVEMENTS, 'recordedTo=2026-01-31')).toEqual([]);
});

test('a sum is found as the screen rounds it', async () => {
  const { api } = await testCompany();
  const lines = [{ description: 'Soap', quantity: 1, unitPrice: 4220.86, taxRate: 0 }];
  const { invoiceId } = await api.post<AccountingDocument>('/api/accounting/invoices', { status: 'sent', lines });
  await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 4220.86 });
  // 4220.86 is shown as 4,221. The rounded sum, the same with its currency, and the exact sum must
  // each find the one row.
  for (const search of ['4,221', 'TSh 4,221', '4,220.86']) {
    expect(await api.get(`/api/accounting/invoices?limit=20&offset=0&search=${search}`)).toMatchObject({ total: 1 });
    expect(await api.get(`${PAYMENTS}&limit=20&offset=0&search=${search}`)).toMatchObject({ total: 1 });
  }
});

test('pages and the server find the same words, in any order', async () => {
  const { api } = await testCompany();
  const phone = '+255 712 345 678';
  const { customerId } = await api.post<{ customerId: string }>('/api/accounting/customers', {
    displayName: 'Meru Timber',
    phone,
  });
  const lines = [{ description: 'Pipe, 1,200 mm', quantity: 1, unitPrice: 1_500_000, taxRate: 0 }];
  const invoice = { customerId, customerName: 'Meru Timber', status: 'sent', lines };
  const { invoiceId, referenceNumber } = await api.post<AccountingDocument>('/api/accounting/invoices', invoice);
  // Joins what a page shows of this invoice, so that one search can be put to the page's text and
  // to the server.
  const shown = searchableText([referenceNumber, 'Meru Timber', 'Pipe, 1,200 mm', 1_500_000, phone].join(' '));

  for (const [search, isFound] of [
    ['timber MERU', true],
    ['meru 1,500,000', true],
    ['TSh 1 500 000', true],
    ['pipe 1,200', true],
    ['0712 345 678 meru', true],
    ['+255 712', true],
    ['"meru timber"', true],
    ['"timber meru"', false],
    ['meru 0712345679', false],
    ['meru cement', false],
  ] as const) {
    // Unencoded, the plus sign of `+255` would arrive as a space.
    const address = `/api/accounting/invoices?limit=20&offset=0&search=${encodeURIComponent(search)}`;
    const { total } = await api.get<Page>(address);
    const onPage = holdsWords(shown, searchWords(search));
    // The search stands on both sides so that a failure names the row it came from.
    expect({ search, onPage, onServer: total === 1 }).toEqual({ search, onPage: isFound, onServer: isFound });
  }
  const entries = (search: string) =>
    api.get<Page>(`/api/accounting/journal-entries?limit=20&offset=0&search=${search}`);
  expect(await entries(`1,500,000 ${referenceNumber}`)).toMatchObject({ total: 1 });
  // The reference number alone would match, but a sum that is one shilling off must rule the entry
  // out.
  expect(await entries(`1,500,001 ${referenceNumber}`)).toMatchObject({ total: 0 });
  const payments = (search: string) => api.get<Page>(`${PAYMENTS}&limit=20&offset=0&search=${search}`);
  // Paid only after the entries are counted. The payment itself names no customer, yet it must be
  // found by the name on its invoice.
  await api.post(`/api/accounting/invoices/${invoiceId}/pay`, { paidAmount: 1_500_000 });
  expect(await payments('1,500,000 timber')).toMatchObject({ total: 1 });
  expect(await payments('1,500,000 cement')).toMatchObject({ total: 0 });
});
