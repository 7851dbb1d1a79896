/*
 * Checks that `dashboardFrom` fills in what a served overview leaves out: absent lists become
 * empty, absent figures zero or null, and a row's other field names are read as our own.
 */
import { expect, test } from 'vitest';
import { dashboardFrom } from './served-dashboard.ts';

test('an overview may lack panels, and give its rows under other names', () => {
  const overview = dashboardFrom({
    categories: [{ category: 'Cement', value: 500, share: 40 }],
    customers: [{ customer: 'Asha', revenue: 200 }],
    incomeStatement: [{ lineItem: 'Net Profit', columns: [100], isBold: true }],
  });
  expect(overview).toEqual({
    days: [],
    months: [],
    categories: [{ name: 'Cement', revenue: 500, sharePct: 40, yoyChange: null }],
    customers: [{ name: 'Asha', revenue: 200, invoiceCount: 0, paymentRate: 0 }],
    incomeStatement: [{ label: 'Net Profit', columns: [100], yoyChange: null, isTotal: true }],
    metrics: {},
  });
  // Absent categories must stay undefined, since an empty list would say that there are none.
  expect(dashboardFrom({}).categories, 'the books tell instead').toBeUndefined();
});
