import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from '@playwright/test';
import { today } from '#contract/calendar-day.ts';
import { openBackend } from '#server/platform/backend.ts';
import { foundCompany } from '#server/platform/signed-in.ts';
import { fillCompany } from './growth-company.ts';
import { median, report } from './measure.ts';

const RUNS = 9;
const SIZES = [1000, 10_000, 100_000];
const YEAR = `periodStart=${today().slice(0, 4)}-01-01&periodEnd=${today()}`;
const INVOICES = '/api/accounting/invoices?documentType=invoice&includeLines=0';

/** What is asked, with the milliseconds that it may take in a company of each size. */
const READS: [what: string, path: string, limits: number[]][] = [
  ['The newest 500 invoices', `${INVOICES}&limit=500`, [50, 50, 50]],
  ['The newest 500 payments', '/api/accounting/payments?direction=in&limit=500', [50, 50, 50]],
  ['The newest 500 entries', '/api/accounting/journal-entries?limit=500', [50, 50, 50]],
  ['The newest 500 stock movements', '/api/inventory/stock-movements?limit=500', [50, 50, 50]],
  ['A later page of invoices', `${INVOICES}&limit=100&offset=900`, [50, 100, 500]],
  ['A search among them', `${INVOICES}&limit=100&offset=0&search=Customer%2077`, [50, 100, 500]],
  ['Trial balance', `/api/accounting/trial-balance?${YEAR}`, [20, 20, 50]],
  ['Profit and loss', `/api/accounting/reports/profit-loss?${YEAR}`, [20, 20, 50]],
  ['Balance sheet', `/api/accounting/reports/balance-sheet?${YEAR}`, [20, 20, 50]],
  ['Cash flow of a year', `/api/accounting/reports/cash-flow?${YEAR}`, [50, 100, 500]],
  ['Executive dashboard', `/api/reporting/executive-dashboard?${YEAR}`, [50, 100, 400]],
];

async function timeOf(act: () => Promise<unknown>): Promise<number> {
  const times: number[] = [];
  for (let run = 0; run < RUNS; run += 1) {
    const start = performance.now();
    await act();
    times.push(performance.now() - start);
  }
  return median(times);
}

for (const [place, size] of SIZES.entries()) {
  test(`the server answers a company of ${size.toLocaleString('en')} invoices in time`, async () => {
    test.setTimeout(1_200_000);
    const dataDir = mkdtempSync(join(tmpdir(), 'vexla-growth-'));
    const backend = await openBackend({ dataDir });
    try {
      const owner = foundCompany(backend);
      const { itemIds } = await fillCompany(owner, size);
      const lines = [{ description: 'Goods', productId: itemIds[0], quantity: 1, unitPrice: 1000, taxRate: 0.18 }];
      const sell = () => owner.api.post('/api/accounting/invoices', { customerName: 'Juma', status: 'sent', lines });
      report('A new sale with stock', await timeOf(sell), 'ms', 20);
      for (const [what, path, limits] of READS) {
        report(what, await timeOf(() => owner.api.get(path)), 'ms', limits[place]);
      }
    } finally {
      backend.services.db.close();
      rmSync(dataDir, { recursive: true });
    }
  });
}
