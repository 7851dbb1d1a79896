/*
 * Posts documents to a test company and checks what the document lists and their sums answer. Each
 * test records its own documents first and then reads them back with a query, so the expected
 * names, counts and amounts follow from the order of posting and the small prices chosen there. No
 * state passes between tests, since each calls testCompany for itself. The earlier tests are
 * mainly about which documents a query picks and in what order, the later ones about what counts
 * as trade, cost or quantity sold.
 */
import { expect, it } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { refundOfHeld } from '#contract/accounting/held-money.ts';
import { tradeOf } from '#contract/accounting/old-debts.ts';
import { PAID_FOR_CLIENTS } from '#contract/ledger/standard-accounts.ts';
import type { PageFacts } from '#contract/requests.ts';
import { ownAccount } from '#server/ledger/accounts.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';

const INVOICES = '/api/accounting/invoices';

it('pages a list in the order that is asked for, and tells what its period leaves out', async () => {
  const { api } = await testCompany();
  // `more` is spread last, so it can replace the status or add a currency. A tax rate of 0 keeps
  // the total equal to the unit price, which the sums below rely on.
  const sell = (customerName: string, issueDate: string, unitPrice: number, more = {}) =>
    api.post(INVOICES, {
      customerName,
      issueDate,
      status: 'sent',
      lines: [{ description: 'Cement', quantity: 1, unitPrice, taxRate: 0 }],
      ...more,
    });
  await sell('Juma', '2025-03-01', 100);
  await sell('Neema', '2025-04-01', 10, { currencyCode: 'USD', exchangeRate: 2500 });
  await sell('Asha', '2025-05-01', 700, { status: 'paid' });
  await sell('Baraka', '2025-06-01', 900, { status: 'draft' });
  await sell('Zuri', '2026-01-05', 300);
  await sell('Ali', '2026-01-06', 200);

  // Both limit and offset are sent, because the facts about `outside` are left out without them.
  const find = async (query: string) => {
    const address = `${INVOICES}?documentType=invoice&includeLines=0&limit=2&offset=0&${query}`;
    const { invoices, ...facts } = await api.get<PageFacts & { invoices: AccountingDocument[] }>(address);
    return { ...facts, names: invoices.map(({ customerName }) => customerName) };
  };
  const year = 'periodStart=2026-01-01&periodEnd=2026-12-31';
  // Without sortBy the latest issue date comes first. The four invoices of 2025 are outside: the
  // two open ones owe 100 shillings and 10 dollars at 2,500, which makes 25,100. The paid one and
  // the draft are counted but add nothing.
  expect(await find(`status=not_voided&${year}`)).toEqual({
    names: ['Ali', 'Zuri'],
    total: 2,
    offset: 0,
    outside: { count: 4, unpaid: 25_100 },
  });
  expect(await find(`status=paid&${year}`)).toMatchObject({ names: [], outside: { count: 1, unpaid: 0 } });
  // Amounts are ordered as they stand in their own currency: 900 and 700 lead, though the 10
  // dollars are worth 25,000 shillings.
  expect(await find('sortBy=totalAmount&descending=1')).toMatchObject({ names: ['Baraka', 'Asha'], total: 6 });
  // A named order runs upwards unless `descending` is sent.
  expect(await find('sortBy=customerName')).toMatchObject({ names: ['Ali', 'Asha'] });
});

it('finds the documents of one customer, and among them', async () => {
  const { api } = await testCompany();
  // The name is the same throughout, so the id has to tell the two customers apart.
  const sell = (customerId: string, description: string, status = 'sent') =>
    api.post(INVOICES, {
      customerId,
      customerName: 'Juma',
      status,
      lines: [{ description, quantity: 1, unitPrice: 100, taxRate: 0 }],
    });
  await sell('juma-1', 'Cement');
  await sell('juma-1', 'Nails', 'paid');
  await sell('juma-2', 'Cement');
  // Somebody wrote the name alone.
  await sell('', 'Sand');
  const count = async (query: string) =>
    (await api.get<PageFacts>(`${INVOICES}?documentType=invoice&limit=200&offset=0&${query}`)).total;
  // The first query counts the two invoices of juma-1 and the one that has the same name but no
  // id; the invoice of juma-2 stays out although its name agrees. Under open=1 the paid one drops
  // out, which leaves 2. The last query shows that an id is matched whole: its beginning alone
  // finds 0.
  const keys = ['customerId=juma-1', 'customerId=juma-1&search=cement', 'customerId=juma-1&open=1', 'customerId=juma'];
  expect(await Promise.all(keys.map(count))).toEqual([3, 1, 2, 0]);
});

it('tells purchases from pay, and where the receipts of paid invoices stand', async () => {
  const { api } = await testCompany();
  const add = (customerName: string, more: object, accountCode?: string) =>
    api.post(INVOICES, {
      customerName,
      issueDate: '2026-03-05',
      status: 'sent',
      lines: [{ description: 'Work', quantity: 1, unitPrice: 100, taxRate: 0, accountCode }],
      ...more,
    });
  const expense = { documentType: 'expense', status: 'paid' };
  await add('Mill', { documentType: 'bill', status: 'received' });
  await add('Garage', expense, '6300');
  await add('Asha', expense, '6000');
  await add('Staff payroll May', expense, '6300');
  await add('Juma', { status: 'paid' });
  await add('Neema', { fiscalizationStatus: 'prepared' });
  await add('Zuri', { dueDate: '2026-03-20' });
  await add('Bora', { dueDate: '2026-03-31' });

  const find = async (query: string) => {
    const { invoices } = await api.get<{ invoices: AccountingDocument[] }>(`${INVOICES}?includeLines=0&${query}`);
    return invoices;
  };
  // The issue dates are equal, so the expected order also shows that a document added later comes
  // first within a day.
  const names = async (query: string) => (await find(`limit=9&offset=0&${query}`)).map((found) => found.customerName);
  // The payroll expense stands on 6300 just like the garage's and is still left out, so the
  // account alone does not decide what is pay.
  expect(await names('purchases=1')).toEqual(['Garage', 'Mill']);
  // Neither word was posted with a document; both find the two expenses through the name of
  // account 6300, in English or in Swahili.
  for (const search of ['professional', 'wataalamu'])
    expect(await names(`documentType=expense&search=${search}`)).toEqual(['Staff payroll May', 'Garage']);
  expect(await names('fiscal=any')).toEqual(['Neema', 'Juma']);
  expect(await names('fiscal=not_prepared')).toEqual(['Juma']);
  // The two late invoices share a row although they are due on the 20th and the 31st, because
  // dates are brought to the first of the month. The prepared one has no due date and so stays
  // 'sent'.
  const counts = await find('documentType=invoice&summed=fiscal');
  const facts = counts.map((sum) => [sum.fiscalizationStatus, sum.status, sum.issueDate, sum.dueDate, sum.summedCount]);
  expect(facts).toEqual([
    ['', 'overdue', '2026-03-01', '2026-03-01', 2],
    ['', 'paid', '2026-03-01', '', 1],
    ['prepared', 'sent', '2026-03-01', '', 1],
  ]);

  // Although it falls in the same month as the other bill, this one must come back in a row of its
  // own, marked 'hr'.
  await add('NSSF', { documentType: 'bill' }, '2130');
  const bills = await find('documentType=bill&summed=month');
  expect(bills.map((sum) => [sum.sourceModule, sum.summedCount])).toEqual([
    ['', 1],
    ['hr', 1],
  ]);

  const work = { description: 'Work', quantity: 1, unitPrice: 100, taxRate: 0 };
  // The account stands on the document and not on its line, so the search by account name has to
  // reach the document's code too.
  await add('Farm', { ...expense, accountCode: '5000', lines: [work] });
  await add('Field', { ...expense, lines: [{ ...work, category: 'fertilizer' }] });
  expect(await names('documentType=expense&search=goods+sold')).toEqual(['Farm']);
  expect(await names('documentType=expense&search=mbolea')).toEqual(['Field']);
});

it('adds up what was sold without old debts and what was paid for clients, which an invoice may hold beside it', async () => {
  const { api, context } = await testCompany();
  const old = { description: 'Invoice', quantity: 1, unitPrice: 700, accountCode: '3050' };
  const sold = { description: 'Rice', quantity: 1, unitPrice: 100, taxRate: 0.18 };
  const add = (...lines: object[]) => api.post(INVOICES, { customerName: 'Asha', status: 'sent', lines });
  const accountCode = ownAccount(context, PAID_FOR_CLIENTS, 1470);
  const duty = { description: 'Stamp duty', quantity: 1, unitPrice: 3000, accountCode };
  // Of the three invoices just the last holds a sale. A net of 100 is therefore expected from each
  // way of summing, and 700 or 3,000 in a result would mean that old debt or duty was taken for
  // trade.
  await add(old);
  await add(old, duty);
  await add(old, sold, duty);
  for (const summed of ['customer', 'day', 'salesperson', 'month', 'settled', 'item', 'sold']) {
    const { invoices } = await api.get<{ invoices: AccountingDocument[] }>(`${INVOICES}?summed=${summed}`);
    // Sums by item or by what was sold carry their figures on lines, the others on the documents
    // themselves.
    const isOfLines = summed === 'item' || summed === 'sold';
    const trade = isOfLines ? invoices.flatMap(({ lines }) => lines) : tradeOf(invoices);
    const net = trade.map((part) => ('lineSubtotal' in part ? part.lineSubtotal : part.subtotalAmount));
    expect(net, summed).toEqual([100]);
    if (summed === 'sold') expect(invoices).toMatchObject([{ summedCount: 1 }]);
  }
  expect(await api.get(`${INVOICES}?side=sales&traded=1&limit=20&offset=0`)).toMatchObject({ total: 1 });
  expect(await api.get('/api/reporting/executive-dashboard')).toMatchObject({
    customers: [{ name: 'Asha', revenue: 100, invoiceCount: 1 }],
  });

  // Another server tells it by the lines alone.
  const { invoices } = await api.get<{ invoices: AccountingDocument[] }>(INVOICES);
  const served = invoices.map((invoice) => ({ ...invoice, owedBefore: undefined }));
  expect(tradeOf(served)).toMatchObject([{ subtotalAmount: 100, lines: [{ description: 'Rice' }] }]);
  // Without lines the net of 100 must come from the document's own figures. What is outstanding
  // stays whole: 700 + 118 + 3,000 = 3,818, where 118 is the sale with its 18% tax.
  const bare = await api.get<{ invoices: AccountingDocument[] }>(`${INVOICES}?includeLines=0`);
  expect(tradeOf(bare.invoices)).toMatchObject([{ subtotalAmount: 100, outstandingAmount: 3818 }]);
});

it('tells a cost from held money that was given back, to a customer or by a supplier', async () => {
  const { api } = await testCompany();
  const record = (input: object) => api.post<AccountingDocument>(INVOICES, input);
  const lines = [{ description: 'Cement', quantity: 1, unitPrice: 300, taxRate: 0 }];
  const holders = [
    await record({ documentType: 'customer_advance', totalAmount: 300 }),
    await record({ documentType: 'vendor_credit', lines }),
  ];
  for (const holder of holders) await record(refundOfHeld(holder, 'account:1100', { amount: 300 }));
  const { referenceNumber } = await record({ documentType: 'expense', lines });
  // The 0 arrives as text, which is truthy, and so turns on the condition that drops refunds.
  const found = await api.get<{ invoices: AccountingDocument[] }>(`${INVOICES}?documentType=expense&refunds=0`);
  expect(found.invoices).toMatchObject([{ referenceNumber }]);
});

it('adds up what packages held for each item, at the share of the price that was charged', async () => {
  const { api } = await testCompany();
  const packageComponents = [
    { itemName: 'Chain', quantity: 1, unitPrice: 300 },
    { itemName: 'Sprocket', quantity: 2, unitPrice: 50 },
  ];
  // At their own prices the components come to 300 + 2 × 50 = 400. The set is charged at 360, so
  // each component counts at 0.9 of its price.
  const sold = { description: 'Set', quantity: 10, unitPrice: 360, packageComponents };
  const single = { description: 'Chain', itemName: 'Chain', quantity: 1, unitPrice: 290 };
  await api.post(INVOICES, { customerName: 'Juma', issueDate: '2026-03-01', status: 'sent', lines: [sold, single] });
  const sums = async (documentType: string) => {
    const { invoices } = await api.get<{ invoices: AccountingDocument[] }>(`${INVOICES}?summed=item`);
    const lines = invoices.flatMap((sum) => (sum.documentType === documentType ? sum.lines : []));
    return Object.fromEntries(lines.map((line) => [line.itemName, [line.quantity, line.lineSubtotal]]));
  };
  // Chains: 10 in sets and 1 alone make 11, for 10 × 300 × 0.9 + 290 = 2,990. Sprockets: 10 × 2 =
  // 20, for 20 × 50 × 0.9 = 900.
  expect(await sums('invoice')).toEqual({ Chain: [11, 2990], Sprocket: [20, 900] });

  // A price that was lowered takes no chain back, and a return does.
  const credit = { customerName: 'Juma', documentType: 'credit_note', issueDate: '2026-03-02' };
  await api.post(INVOICES, { ...credit, lines: [{ ...single, sku: 'CH-1', unitPrice: 50 }] });
  await api.post(INVOICES, { ...credit, lines: [single] });
  // Both notes lower the amount, 50 + 290 = 340, but the quantity comes from the second alone.
  expect(await sums('credit_note')).toEqual({ Chain: [1, 340] });
});
