/*
 * Checks the report builders on small documents and journal entries made by hand. Helpers fill in
 * everything a case does not care about, each test passes its data straight to a builder, and
 * values reduces the report to plain cell values for comparison. The amounts are chosen so that a
 * wrong sign, a double count or a missed conversion changes a visible figure.
 */
import { expect, it } from 'vitest';
import type { AccountingDocument, DocumentLine } from '#contract/accounting/document.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import { ALL_TIME } from '#contract/ledger/report-period.ts';
import { cellValue, type Report } from '#documents/reports/report.ts';
import { readProfitAndLoss, readTrialBalance } from '#features/financial-data/statement-replies.ts';
import { agingBucket, agingReport } from './aging-report.ts';
import { balancesReport } from './balances-report.ts';
import { dailyProfitReport, expensesReport } from './expense-reports.ts';
import { profitDetailReport } from './profit-detail.ts';
import { vatReport, withholdingReport } from './tax-reports.ts';

/**
 * By default an issued, unpaid invoice in shillings without tax or lines. The changes are spread
 * last and nothing is worked out again from them, so a test that sets a paid amount must set the
 * outstanding one as well.
 */
function documentOf(totalAmount: number, changes: Partial<AccountingDocument> = {}): AccountingDocument {
  return {
    invoiceId: 'doc-1',
    documentType: 'invoice',
    referenceNumber: 'INV-1',
    status: 'sent',
    customerId: '',
    customerName: '',
    issueDate: '2026-03-05',
    createdAt: '2026-03-05',
    currencyCode: 'TZS',
    exchangeRate: 1,
    lines: [],
    payments: [],
    subtotalAmount: totalAmount,
    taxAmount: 0,
    totalAmount,
    paidAmount: 0,
    creditedAmount: 0,
    outstandingAmount: totalAmount,
    ...changes,
  };
}

/**
 * Compares rows only: totals, sections and charts have to be checked separately. A report without
 * rows reads as an empty list.
 */
const values = ({ rows = [] }: Report) => rows.map((row) => row.map(cellValue));
/**
 * One untaxed item of 500 without an account; tests spread it and override what matters to them.
 */
const LINE = {
  description: '',
  itemName: '',
  quantity: 1,
  unitPrice: 500,
  taxRate: 0,
  lineSubtotal: 500,
  lineTotal: 500,
};
/**
 * At this rate 100 dollars are 250,000 shillings, so an amount left unconverted stands out at
 * once.
 */
const IN_DOLLARS = { currencyCode: 'USD', exchangeRate: 2500 };

// The dates sit on the edges of the buckets: 2 March is 30 days before 1 April and 1 March is 31,
// 1 January is 90 and 31 December is 91. Something due on the day itself is still current.
it.each([
  ['2026-04-01', 'Current'],
  ['2026-03-02', '1-30 days'],
  ['2026-03-01', '31-60 days'],
  ['2026-01-01', '61-90 days'],
  ['2025-12-31', '90+ days'],
  [undefined, 'No due date'],
])('on 1 April, what was due on %s is %s', (dueDate, bucket) => {
  expect(agingBucket(dueDate, '2026-04-01')).toBe(bucket);
});

// Sales are 100 × 2,500 = 250,000. The draft expense gives 10 × 2,500 = 25,000, which with the
// 5,000 of the next day makes 30,000. Either 999, the draft sale or the voided expense, would show
// in these sums if it were counted.
it('adds foreign amounts in shillings, and counts draft expenses but not draft sales', () => {
  const documents = [
    documentOf(100, IN_DOLLARS),
    documentOf(999, { status: 'draft' }),
    documentOf(10, { ...IN_DOLLARS, documentType: 'expense', status: 'draft' }),
    documentOf(5000, { documentType: 'expense', issueDate: '2026-03-06' }),
    documentOf(999, { documentType: 'expense', status: 'voided' }),
  ];
  expect(values(dailyProfitReport(documents, ALL_TIME))).toEqual([
    ['6 Mar 2026', 0, 5000, -5000],
    ['5 Mar 2026', 250_000, 25_000, 225_000],
  ]);
  expect(values(expensesReport(documents, [], ALL_TIME))).toEqual([['—', 30_000, '100%']]);
});

// Of the invoice of 700, the 500 on account 1470 is duty, which leaves a sale of 200. The expense
// and the bill consist of duty alone and must add nothing.
it('counts duty that was paid for a client neither as a sale nor as an expense or purchase', () => {
  const duty = { ...LINE, accountCode: '1470' };
  const documents = [
    documentOf(700, { lines: [duty, { ...LINE, unitPrice: 200, lineSubtotal: 200, lineTotal: 200 }] }),
    documentOf(500, { documentType: 'expense', lines: [duty] }),
    documentOf(500, { documentType: 'bill', lines: [duty] }),
  ];
  expect(values(dailyProfitReport(documents, ALL_TIME))).toEqual([['5 Mar 2026', 200, 0, 200]]);
  expect(values(vatReport({ documents }, ALL_TIME))).toEqual([['March 2026', 200, 0, 0, 0, 0]]);
});

// Two refunds are settled through an account and take tax back on 2 April, while the original
// payment keeps its row on 5 March. The third, paid in cash, must leave no row.
it('takes withheld tax that went back with a credited sale or purchase off the day when it did', () => {
  const payment = {
    paymentId: 'p',
    amount: 950,
    paymentDate: '2026-03-05',
    paymentMethod: 'cash',
    paymentReference: '',
    accountCode: '1000',
    exchangeRate: 1,
  };
  // The payment of 950 and the withheld 30 and 20 make up the full 1,000 of the sale.
  const tax = { ...payment, withholdingTaxAmount: 30, vatWithheldAmount: 20 };
  // Each refund is 50, the sum of both withheld taxes, and is an expense linked to the document it
  // gives back. The first one points to the credit note, which in turn points to the sale, and it
  // is expected to split into the same 30 and 20.
  const refund = (holder: string, accountCode: string, paymentMethod: string) =>
    documentOf(50, {
      invoiceId: `refund-${holder}`,
      documentType: 'expense',
      status: 'paid',
      linkedDocumentId: holder,
      issueDate: '2026-04-02',
      accountCode,
      paymentMethod,
    });
  const report = withholdingReport(
    [
      documentOf(1000, { invoiceId: 'sale', payments: [tax] }),
      documentOf(1000, { invoiceId: 'credit', documentType: 'credit_note', linkedDocumentId: 'sale' }),
      refund('credit', ACCOUNT.receivables, 'account:1420'),
      refund('supplier-credit', '2120', `account:${ACCOUNT.payables}`),
      refund('paid-in-cash', ACCOUNT.receivables, 'cash'),
    ],
    ALL_TIME,
  );
  // Keeps the day and the taxes, and drops the two columns between them.
  const shown = report.sections?.map((section) => values(section).map(([day, , , ...taxes]) => [day, ...taxes]));
  expect(shown).toEqual([
    [
      ['2 Apr 2026', -30, -20],
      ['5 Mar 2026', 30, 20],
    ],
    [['2 Apr 2026', -50, 0]],
  ]);
});

/** An entry of amounts by account code, debit positive. */
const entryOf = (amounts: Record<string, number>): JournalEntry => ({
  journalEntryId: 'je-1',
  journalEntryNumber: 'JE-1',
  postedAt: '2026-03-05',
  narration: '',
  status: 'posted',
  branchId: '',
  projectId: null,
  referenceType: null,
  referenceId: null,
  totalDebit: 0,
  totalCredit: 0,
  lines: Object.entries(amounts).map(([accountCode, amount]) => ({
    accountId: accountCode,
    accountCode,
    accountName: accountCode,
    description: '',
    debitAmount: Math.max(amount, 0),
    creditAmount: Math.max(-amount, 0),
  })),
});

// Charged tax is 900 − 100 = 800 and tax on purchases 300 − 50 = 250, so 550 is due. The
// estimate's 7 must not appear, nor the 600 of the bill booked to account 2130.
it('takes credits off the VAT, adds what the tills charged, and leaves out what was paid over', () => {
  // These documents carry tax and no total, which is why the first two amounts of the expected
  // month are 0.
  const taxed = (documentType: AccountingDocument['documentType'], taxAmount: number) =>
    documentOf(0, { documentType, taxAmount });
  const documents = [
    taxed('invoice', 900),
    taxed('credit_note', 100),
    taxed('bill', 300),
    taxed('vendor_credit', 50),
    taxed('estimate', 7),
    documentOf(600, { documentType: 'bill', lines: [{ ...LINE, accountCode: '2130' }] }),
  ];
  // The first entry repeats the tax of the documents and must not be counted again. The second is
  // a till sale of 118 with 18 of tax and no document, so it gets a row of its own. The third
  // clears 800 against 250 by paying 550, and must change nothing.
  const entries = [
    entryOf({ 1200: 0, 1410: 250, 2100: -800 }),
    entryOf({ 1000: 118, 4000: -100, 2100: -18 }),
    entryOf({ 2100: 800, 1410: -250, 1100: -550 }),
  ];
  const report = vatReport({ documents, entries }, ALL_TIME);
  expect(values(report)).toEqual([
    ['March 2026', 0, 0, 800, 250, 550],
    ['Without a document (tills, journals)', '—', '—', 18, 0, 18],
  ]);
  // The totals are compared from the fourth cell on: 800 + 18, 250 + 0 and 550 + 18.
  expect(report.totals?.map(cellValue).slice(3)).toEqual([818, 250, 568]);
});

// The line is taxed at 0.1, a rate passed in as not being VAT, so its 50 belongs in the extra last
// column and the VAT columns stay at 0.
it('tells a tax of the company’s own from VAT, wherever it was booked', () => {
  const lines = [{ ...LINE, taxRate: 0.1, lineTotal: 550 }];
  const documents = [documentOf(550, { taxAmount: 50, subtotalAmount: 500, lines })];
  // The same tax is booked once to each account, and the report must not differ. The reference
  // ties the entry to the document, so that no row without a document appears.
  for (const account of ['2100', '2150']) {
    const entries = [{ ...entryOf({ 1200: 550, 4000: -500, [account]: -50 }), referenceId: 'doc-1' }];
    expect(values(vatReport({ documents, entries, otherRates: [0.1] }, ALL_TIME))).toEqual([
      ['March 2026', 500, 0, 0, 0, 0, 50],
    ]);
  }
});

// The first invoice was paid in full and then credited in full, so the customer has 118 to his
// credit. Against the next invoice of 59 that leaves 177 − 118 − 118 = −59, which both reports and
// the ledger must show.
it('agrees in balances and ageing, for a renamed customer with money held too', () => {
  const customer = { customerId: 'asha', customerName: 'Asha Ltd' };
  const documents = [
    documentOf(118, { ...customer, invoiceId: 'sold', paidAmount: 118, creditedAmount: 118, outstandingAmount: 0 }),
    documentOf(118, { ...customer, invoiceId: 'note', documentType: 'credit_note', linkedDocumentId: 'sold' }),
    documentOf(59, { ...customer, invoiceId: 'next' }),
  ];
  const ledger = readTrialBalance({ rows: [{ accountCode: '1200', accountName: 'Receivables', signedBalance: -59 }] });
  expect(values(balancesReport(documents, 'sales', ledger))).toEqual([['Asha Ltd', 177, 118, 118, -59]]);
  expect(values(agingReport(documents, 'sales', ledger))[0]?.at(-1)).toBe(-59);
});

// Asha paid 1,000 and was credited 300 on the same invoice, which leaves −300; counting the linked
// credit note again would give −600. Juma owes 700 − 50 = 650. Together that is 350, so the
// account's balance of 400 leaves 50 without an invoice.
it('ages what each document leaves open, credits included, up to the balance of the account', () => {
  const paid = { paidAmount: 1000, outstandingAmount: 0, customerName: 'Asha' };
  const documents = [
    documentOf(1000, { ...paid, invoiceId: 'paid', creditedAmount: 300 }),
    documentOf(300, { documentType: 'credit_note', linkedDocumentId: 'paid', customerName: 'Asha' }),
    documentOf(50, { documentType: 'credit_note', customerName: 'Juma' }),
    documentOf(700, { invoiceId: 'open', customerName: 'Juma' }),
    documentOf(999, { status: 'draft' }),
  ];
  const ledger = readTrialBalance({ rows: [{ accountCode: '1200', accountName: 'Receivables', signedBalance: 400 }] });
  expect(values(agingReport(documents, 'sales', ledger)).map((row) => [row[0], row.at(-1)])).toEqual([
    ['Juma', 650],
    ['Without an invoice (tills, journals)', 50],
    ['Asha', -300],
  ]);
});

// Two kits hold four sheets for 800, or 200 each, and two unnamed parts for 200, or 100 each. The
// discount of 100 on 1,000 scales these to 720 and 180.
it("opens packages, and scales their revenue by the invoice's discount", () => {
  // The second part has no name, so it must be listed under the name of the kit.
  const kit: DocumentLine = {
    description: 'Roof kit',
    itemName: 'Roof kit',
    quantity: 2,
    unitPrice: 500,
    taxRate: 0,
    lineSubtotal: 1000,
    lineTotal: 1000,
    packageComponents: [
      { itemName: 'Sheet', quantity: 2, unitPrice: 400, lineSubtotal: 800, standardCost: 250 },
      { quantity: 1, listPrice: 200, lineTotal: 200 },
    ],
  };
  // The idle account at zero must get no row, and must not bring in the "By sale" heading either,
  // as only one account is left.
  const statement = readProfitAndLoss({
    revenue: {
      lines: [
        { accountName: 'Sales', amount: 900 },
        { accountName: 'Idle', amount: 0 },
      ],
    },
    costOfSales: { lines: [{ accountCode: '5000', accountName: 'Goods', amount: 500 }] },
  });
  // The cost of the sheets is 4 × 250 = 1,000, untouched by the discount, whatever figure the
  // statement gives.
  const report = profitDetailReport(statement, [documentOf(900, { subtotalAmount: 1000, lines: [kit] })], 2);
  expect(values(report).slice(1, 9)).toEqual([
    ['Sales', '', '', 900],
    ['INV-1 · 5 Mar 2026 · Walk-in Customer (discount TSh 100)', '', '', 900],
    ['• Sheet', 4, 200, 720],
    ['• Roof kit', 2, 100, 180],
    ['Cost of Sales', '', '', 500],
    ['5000 · Goods', '', '', 500],
    ['INV-1 · 5 Mar 2026', '', '', 1000],
    ['• Sheet', 4, 250, 1000],
  ]);
});

// Both lines have a cost price of 60, but only the rice may appear, because the other item is
// passed as a service.
it('lists no cost that the books do not hold', () => {
  const line = { description: 'Rice', itemName: 'Rice', quantity: 1, unitPrice: 100, taxRate: 0, costPrice: 60 };
  const sold = { ...line, productId: 'rice', lineSubtotal: 100, lineTotal: 100 };
  const service = { ...sold, productId: 'advice', description: 'Advice', itemName: 'Advice' };
  const documents = [documentOf(200, { lines: [sold, service] })];
  // Returns the labels between the two headings, so an empty list means that the section holds no
  // account and no document.
  const costs = (amount: number) => {
    const costOfSales = { lines: amount ? [{ accountName: 'Cost', amount }] : [], total: amount };
    const rows = values(profitDetailReport(readProfitAndLoss({ costOfSales }), documents, 1, new Set(['advice'])));
    const labels = rows.map(([label]) => label);
    return labels.slice(labels.indexOf('Cost of Sales') + 1, labels.indexOf('Gross Profit'));
  };
  // Without cost in the books even the rice is left out. With 60 in the books, its 1 × 60 explains
  // the whole figure and no remainder row follows.
  expect(costs(0)).toEqual([]);
  expect(costs(60)).toEqual(['Cost', 'INV-1 · 5 Mar 2026', '• Rice']);
});

// Sales of 1,000 less a credit of 200 explain 800 of the revenue of 1,000, so the tills account
// for the last 200. The documents stand once, under "By sale", and not under both accounts.
it('explains the revenue of several accounts once, with its credits and the sales of the tills', () => {
  const line = { description: 'Cement', itemName: 'Cement', taxRate: 0, unitPrice: 100 };
  // Quantity drives both sums: revenue at 100 and cost at 60 a piece. Ten sold and two credited
  // cost 600 − 120 = 480, exactly the statement's figure.
  const sold = (quantity: number) => [
    { ...line, quantity, lineSubtotal: quantity * 100, lineTotal: quantity * 100, costPrice: 60 },
  ];
  // The bill of 800 is split over two accounts, and the one in the statement may show only its own
  // 300.
  const fuel = { ...line, quantity: 1, lineSubtotal: 300, lineTotal: 300, accountCode: '6710' };
  const statement = readProfitAndLoss({
    revenue: {
      lines: [
        { accountName: 'Goods', amount: 850 },
        { accountName: 'Services', amount: 150 },
      ],
      total: 1000,
    },
    costOfSales: { lines: [{ accountName: 'Cost', amount: 480 }], total: 480 },
    operatingExpenses: { lines: [{ accountCode: '6710', accountName: 'Fuel', amount: 300 }], total: 300 },
  });
  const documents = [
    documentOf(1000, { lines: sold(10) }),
    documentOf(200, { documentType: 'credit_note', referenceNumber: 'CN-1', lines: sold(2) }),
    documentOf(800, {
      documentType: 'bill',
      referenceNumber: 'B-1',
      accountCode: '6100',
      lines: [fuel, { ...fuel, accountCode: '6100', lineSubtotal: 500 }],
    }),
  ];
  const amounts = values(profitDetailReport(statement, documents, 1)).map((row) => [row[0], row.at(-1)]);
  expect(amounts.slice(3, 9)).toEqual([
    ['By sale', 1000],
    ['INV-1 · 5 Mar 2026 · Walk-in Customer', 1000],
    ['• Cement', 1000],
    ['CN-1 · 5 Mar 2026 · Walk-in Customer', -200],
    ['• Cement', -200],
    ['Without a document (tills, journals)', 200],
  ]);
  // From the cost documents on, all figures are fully explained, so the remainder row must not
  // occur again.
  expect(amounts.slice(11)).not.toContainEqual(['Without a document (tills, journals)', expect.anything()]);
  expect(amounts).toContainEqual(['B-1 · 5 Mar 2026', 300]);
});
