/*
 * Times a company's writes, reads, pages and search at 1,000, 10,000 and 100,000 invoices, in one
 * test for each size. Every test starts its own server on a temporary directory, and fills the
 * books before the first figure is taken. Writes come first, then the reads over the API, then the
 * pages, long reports and searches in one browser page. The position of the size in SIZES is
 * passed on as `place` and picks the limit from a row of the tables. All figures are medians, and
 * one over its limit does not stop those after it.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, type Page, test } from '@playwright/test';
import { today } from '#contract/calendar-day.ts';
import { storeSession } from '#e2e/harness/sign-in.ts';
import { WEB_DIR } from '#e2e/harness/test.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { type RunningServer, startServer } from '#server/start-server.ts';
import { addSoldItem, fillCompany } from './growth-company.ts';
import { median, report, tellWhenShown, timeLoad } from './measure.ts';

/**
 * Odd, so that the median is a time that was measured: the fifth of nine in order.
 */
const RUNS = 9;
/**
 * The limits in READS, PAGES and EVERY_HIT_LIMITS follow this order. A fourth size without a
 * fourth limit would get undefined, and report would then print the figure without checking it.
 */
const SIZES = [1000, 10_000, 100_000];
/**
 * Runs from the first of January to today, so the period asked for grows through the year and is a
 * single day on its first.
 */
const YEAR = `periodStart=${today().slice(0, 4)}-01-01&periodEnd=${today()}`;
/**
 * Already holds a query, so what the reads add to it must begin with an ampersand.
 */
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

/** What is opened, with the milliseconds until it may take to show its data. */
const PAGES: [what: string, address: string, limits: number[]][] = [
  ['Invoices', '/accounting/?tab=invoices', [1000, 1000, 1000]],
  ['Payments received', '/accounting/?tab=payments-received', [1000, 1000, 1000]],
  ['Stock movements', '/inventory/?tab=movements', [1000, 1000, 1000]],
  ['Dashboard', '/dashboard/', [1000, 1000, 1500]],
  ['Accounting', '/accounting/', [1000, 1000, 1500]],
  ['Trial balance', '/accounting/?tab=rpt:tb', [1000, 1000, 1500]],
  ['Receivables ageing', '/accounting/?tab=rpt:ar-aging', [1000, 1000, 1500]],
];
/** Reports that tell of each document or entry of the year. Their totals and first rows may take as long. */
const LONG_REPORTS = [
  'vat-summary',
  'general-ledger',
  'journal',
  'bank-book',
  'pnl-detail',
  'sales-by-item',
  'profit-by-item',
  'invoice-details',
  'recv-payments',
  'bill-details',
  'payable-payments',
  'expenses',
  'tax-withheld',
];
/**
 * Holds at all three sizes, unlike the limits of PAGES, which are picked by size.
 */
const LONG_REPORT_LIMIT = 2000;
const FIRST_HIT_LIMIT = 300;
const EVERY_HIT_LIMITS = [1000, 1000, 1500];

/**
 * Calls `act` nine times, one after the other, so an act that writes leaves nine changes behind.
 * The slower first call is among the times, but one outlier hardly moves the median.
 */
async function timeOf(act: () => Promise<unknown>): Promise<number> {
  const times: number[] = [];
  for (let run = 0; run < RUNS; run += 1) {
    const start = performance.now();
    await act();
    times.push(performance.now() - start);
  }
  return median(times);
}

/** From the last key until the first customer is shown, and until every kind of record has answered. */
async function timeSearch(page: Page, text: string): Promise<{ first: number; all: number }> {
  await page.keyboard.press('Control+k');
  const dialog = page.getByRole('dialog', { name: 'Search' });
  const start = performance.now();
  // Locators look nothing up until they are used, so this waits for the dialog if it is still
  // opening, and that wait counts in both times.
  await dialog.getByRole('combobox').fill(text);
  await dialog.getByRole('option', { name: text }).first().waitFor();
  const first = performance.now() - start;
  // Passes at once if the spinner has already gone. Both times run from the same start, so `all`
  // is never less than `first`.
  await dialog.locator('.spinner').waitFor({ state: 'detached' });
  const all = performance.now() - start;
  // Leaves the dialog closed for the next run, which begins with Control+k again.
  await page.keyboard.press('Escape');
  return { first, all };
}

async function timePages(browser: Browser, server: RunningServer, owner: SignedIn, place: number): Promise<void> {
  const context = await browser.newContext({ baseURL: server.url, serviceWorkers: 'allow' });
  // The session and the script must be in the context before a page navigates. Without the script,
  // timeLoad would wait for a console message that never comes.
  await storeSession(context, server.url, owner);
  await context.addInitScript(tellWhenShown);
  const page = await context.newPage();
  for (const [what, address, limits] of PAGES) {
    const times: number[] = [];
    // The loads share one context, so later ones may use what earlier ones cached. The median
    // therefore tells of a repeated visit rather than the first.
    for (let run = 0; run < RUNS; run += 1) times.push(await timeLoad(page, address));
    report(what, median(times), 'ms', limits[place]);
  }
  for (const key of LONG_REPORTS) {
    const times: number[] = [];
    for (let run = 0; run < RUNS; run += 1) times.push(await timeLoad(page, `/accounting/?tab=rpt:${key}`));
    report(`The report ${key}`, median(times), 'ms', LONG_REPORT_LIMIT);
  }
  const searches: Awaited<ReturnType<typeof timeSearch>>[] = [];
  // Asks for Customer 70 to Customer 78, another in each run, so that no run repeats the text of
  // an earlier one.
  for (let run = 0; run < RUNS; run += 1) searches.push(await timeSearch(page, `Customer 7${run}`));
  report('The first customer found', median(searches.map(({ first }) => first)), 'ms', FIRST_HIT_LIMIT);
  report('Every kind searched', median(searches.map(({ all }) => all)), 'ms', EVERY_HIT_LIMITS[place]);
  await context.close();
}

for (const [place, size] of SIZES.entries()) {
  test(`a company of ${size.toLocaleString('en')} invoices is served in time`, async ({ browser }) => {
    test.setTimeout(1_200_000);
    const dataDir = mkdtempSync(join(tmpdir(), 'vexla-growth-'));
    // Port 0 lets the system choose a free one, and server.url then tells which it is.
    const server = await startServer({ port: 0, webDir: WEB_DIR, dataDir });
    try {
      const owner = server.createCompany();
      const { itemIds } = await fillCompany(owner, size);
      const lines = [{ description: 'Goods', productId: itemIds[0], quantity: 1, unitPrice: 1000, taxRate: 0.18 }];
      // Run through timeOf, this adds nine invoices to the company, all for the same item.
      const sell = () => owner.api.post('/api/accounting/invoices', { customerName: 'Juma', status: 'sent', lines });
      report('A new sale with stock', await timeOf(sell), 'ms', 20);
      const soldOften = `/api/inventory/items/${await addSoldItem(owner, 10_000)}`;
      let openingRate = 600;
      // Raises the rate on every call, from 601 to 609, so that no run sends the rate that is
      // already stored.
      const correct = () => owner.api.put(soldOften, { openingRate: (openingRate += 1) });
      report('10,000 movements corrected', await timeOf(correct), 'ms', 2000);
      for (const [what, path, limits] of READS) {
        report(what, await timeOf(() => owner.api.get(path)), 'ms', limits[place]);
      }
      await timePages(browser, server, owner, place);
    } finally {
      // The server works in this directory, so it is closed before the directory is removed.
      await server.close();
      rmSync(dataDir, { recursive: true });
    }
  });
}
