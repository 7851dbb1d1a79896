/*
 * Checks the figures of the business reports on small sets of sales, where each expected number
 * can be worked out by hand. Every case turns served documents into report documents, runs a
 * builder on them and compares the key figures or the rows. The cases cover foreign currency,
 * credited sales, packages, VAT for each item and returns.
 */
import { expect, test } from 'vitest';
import type { ServedDocument } from '#contract/accounting/served-document.ts';
import { cellValue, type ReportKpi } from '#documents/reports/report.ts';
import { hubFigures, reportBuilders } from './report-builders.ts';
import { reportDocument } from './report-documents.ts';

/**
 * The same documents serve as the sales and as what is owed, so a case has to describe each sale
 * only once. Expenses and bills stay empty.
 */
const withSales = (...replies: ServedDocument[]) => {
  const sales = replies.map((sale) => reportDocument(sale));
  return { sales, owing: sales, expenses: [], bills: [] };
};
/**
 * A report may come without key figures, which then compare as an empty list.
 */
const values = (kpis: ReportKpi[] = []) => kpis.map((kpi) => cellValue(kpi.value));

test('the hub restates foreign sales, and a paid or settled sale is owed nothing', () => {
  const documents = withSales(
    { totalAmount: 100, paidAmount: 40, currencyCode: 'USD', exchangeRate: 2500 },
    { totalAmount: 1000, outstandingAmount: 1000, status: 'paid' },
    { totalAmount: 1000, outstandingAmount: 0, status: 'sent' },
  );
  // The sales are 100 × 2500 + 1000 + 1000 = 252,000. Without expenses or bills, the second figure
  // is 0 and the third equals the first. Owed is (100 − 40) × 2500 = 150,000: the paid sale adds
  // nothing despite its outstanding 1000.
  expect(values(hubFigures(documents))).toEqual([252_000, 0, 252_000, 150_000]);
});

test('the sales report words each status, and a credited sale is owed only the rest', () => {
  const credited = { status: 'partially_paid', totalAmount: 1180, paidAmount: 500, outstandingAmount: 562 } as const;
  const { kpis, rows } = reportBuilders.sales(withSales(credited));
  // Owed is the outstanding 562 and not 1180 − 500 = 680, as the other 118 were credited.
  expect(values(kpis)).toEqual([1180, 0, 500, 562]);
  expect(rows?.[0]?.slice(0, 2)).toEqual(['Part paid', 1]);
});

test('a package counts as its items, and only twelve products are charted', () => {
  const packageComponents = Array.from({ length: 13 }, (_, index) => ({
    itemName: `Item ${index}`,
    quantity: 1,
    lineTotal: 10,
  }));
  const report = reportBuilders.charts(
    withSales({
      issueDate: '2026-03-02',
      lines: [{ packageComponents }, { description: 'Cement\n50 kg', unitPrice: 90 }],
    }),
  );
  // Fourteen products compete for twelve places. Cement with 90 and eleven package items of 10
  // each make 200, and the two items left over are not in the total.
  expect(values(report.kpis)).toEqual([200, 12]);
  // Only the first line of a description names the product.
  expect(report.rows?.[0]?.[0]).toBe('Cement');
  expect(report.charts).toHaveLength(1);
});

test("an item's profit leaves out its own VAT alone", () => {
  const sale = {
    totalAmount: 2180,
    taxAmount: 180,
    lines: [
      { description: 'Paint', quantity: 2, lineSubtotal: 1000, lineTotal: 1180, costPrice: 300 },
      { description: 'Rice', quantity: 1, lineSubtotal: 1000, lineTotal: 1000, costPrice: 950 },
    ],
  };
  const { kpis, rows = [] } = reportBuilders.items(withSales(sale));
  // Sales before VAT are 1000 + 1000, and costs are 2 × 300 + 950 = 1550, which leaves 450. Paint
  // earns 400 of 1000 and Rice 50 of 1000. Spreading the sale's VAT of 180 over both lines would
  // wrongly lower Rice.
  expect(values(kpis)).toEqual([2000, 1550, 450]);
  expect(rows.map((row) => row.at(-1))).toEqual(['40%', '5%']);
});

test('a return takes off the sales, the customer and the item that it belongs to', () => {
  const lines = [{ description: 'Paint', quantity: 2, unitPrice: 500, costPrice: 300 }];
  const sale = { documentType: 'invoice', customerId: 'c1', totalAmount: 1000, paidAmount: 1000, lines } as const;
  const half = [{ ...lines[0], quantity: 1 }];
  // Copies the sale, so the credit note has the same customer and item but half the quantity and
  // amount.
  const credit = { ...sale, documentType: 'credit_note', totalAmount: 500, paidAmount: 200, lines: half } as const;
  const documents = withSales({ ...sale, status: 'paid' }, { ...credit, status: 'issued' });
  // Sales fall to 1000 − 500. The third figure stays at 1000, so the 200 on the credit note
  // doesn't count as money received.
  expect(values(reportBuilders.sales(documents).kpis)).toEqual([500, 0, 1000, 0]);
  expect(reportBuilders.sales(documents).rows?.map(([label, count]) => [label, count])).toEqual([
    ['Paid', 1],
    ['Credit notes', 1],
  ]);
  expect(reportBuilders.customers(documents).rows?.map(([, count]) => count)).toEqual([1]);
  // One of the two tins comes back: sales are 1000 − 500, costs 600 − 300 and the profit 200.
  expect(values(reportBuilders.items(documents).kpis)).toEqual([500, 300, 200]);
  // A lower price is no return.
  const cheaper = { ...credit, lines: [{ description: 'Paint', sku: 'P-1', quantity: 2, unitPrice: 100 }] };
  // The quantity is 2 − 1 = 1. The credit at a unit price of 100 against 500 lowers the price and
  // brings no goods back, so its quantity of 2 is not taken off.
  expect(reportBuilders.items(withSales(sale, credit, cheaper)).rows?.[0]?.[1]).toBe(1);
});
