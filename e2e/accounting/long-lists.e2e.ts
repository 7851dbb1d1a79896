/*
 * Checks in a browser that the accounting pages and the dashboard still work when a company has
 * hundreds of invoices. The long-list tests seed one invoice, multiply it with addCopies into
 * COPY-1001 and upwards, and then judge the page by its counts, rows and dialogs. pickOldestCopy
 * is shared by two of them, once with the server's own paging and once with a route that takes the
 * paging away. Seeding comes before the page is opened, so that its first read already covers the
 * copies.
 */
import type { Page } from '@playwright/test';
import { today } from '#contract/calendar-day.ts';
import { agree } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addCopies, addDocument, INVOICE_LIST, sheetLine } from './books.ts';

/**
 * Kept as a number so that year - 1 falls outside This Year on whatever day the test runs: in 2026
 * the old invoice is dated 2025-02-01.
 */
const year = Number(today().slice(0, 4));

/** Of the copies, the one that is furthest down. */
async function pickOldestCopy(page: Page): Promise<void> {
  // The item is not typed here. It appears once the form has found COPY-1001 and taken over its
  // lines, so Cement proves that more than the reference was fetched.
  await page.goto('/accounting/?tab=credit-notes&action=openNewCreditNoteModal');
  const editor = page.getByRole('dialog', { name: 'New Credit Note' });
  await choose(editor.getByRole('combobox', { name: 'Credited Invoice' }), 'COPY-1001');
  await expect(sheetLine(editor, 0).item).toHaveValue('Cement');

  // The amount is filled in from the chosen invoice as well, which shows that this second form
  // reaches the same far-down copy.
  await page.goto(`${INVOICE_LIST}&action=openNewReceiptModal`);
  const payment = page.getByRole('dialog', { name: 'Payment Received' });
  await choose(payment.getByRole('combobox', { name: 'Invoice' }), 'COPY-1001');
  await expect(payment.getByLabel('Amount')).toHaveValue('100,000');
}

test('a long list is paged, sorted, searched and filtered by the server, and keeps its ticks', async ({
  page,
  company,
}) => {
  // The original and its 520 copies, COPY-1001 to COPY-1520, make the 521 that are counted below.
  addCopies(company, await addDocument(company));
  const lines = [{ description: 'Roofing nails', quantity: 1, unitPrice: 2500, taxRate: 0 }];
  await addDocument(company, { customerName: 'Old Client', issueDate: `${year - 1}-02-01`, lines });
  await page.goto(INVOICE_LIST);
  await expect(page.getByText('Showing 1–20 of 521')).toBeVisible();
  // The Old Client invoice is dated last year, so it is left out of the 521 and reported apart,
  // with 1 × 2,500 untaxed as its unpaid sum.
  await expect(page.getByText('1 more outside This Year, TSh 2,500 unpaid.')).toBeVisible();

  const tick = (reference: string) =>
    page
      .getByRole('row', { name: `${reference} ` })
      .getByRole('checkbox')
      .check();
  // The three ticks are set under the first sorting, after sorting by amount, and on the second
  // page. The count of 3 holds only if a tick outlives its row leaving the screen.
  await tick('COPY-1520');
  await page.getByRole('button', { name: 'Amount' }).click();
  await tick('COPY-1001');
  await page.getByRole('button', { name: 'Next page' }).click();
  await tick('COPY-1021');
  await expect(page.getByText('3 invoices selected')).toBeVisible();
  // Without exact, the name would also match the Voided button of the status filter.
  await page.getByRole('button', { name: 'Void', exact: true }).click();
  await agree(page);
  await expect(page.getByText('Voided 3.')).toBeVisible();
  // 521 less 3 leaves 518, and the list stays on its second page instead of jumping back to the
  // first.
  await expect(page.getByText('Showing 21–40 of 518')).toBeVisible();
  await page.getByRole('group', { name: 'Status' }).getByRole('button', { name: 'Voided' }).click();
  await expect(page.getByText('Showing 1–3 of 3')).toBeVisible();

  await page.getByRole('group', { name: 'Status' }).getByRole('button', { name: 'All', exact: true }).click();
  // The word stands in a line's description and the invoice is from last year, so the search has
  // to look into the lines and beyond the year that the list opened with.
  await page.getByRole('searchbox', { name: 'Search invoices…' }).fill('roofing');
  await page.getByRole('row', { name: 'Old Client' }).click();
  await expect(page.getByRole('dialog')).toContainText('Roofing nails');
});

test('a long list of a server that gives no pages is read whole', async ({ page, company }) => {
  addCopies(company, await addDocument(company));
  // Plays a server that ignores paging, sorting and filters: those keys are cut from the query,
  // and only the invoices are passed on from the reply. The page must then count, sort and search
  // by itself.
  await page.route('**/api/accounting/invoices?*', async (route) => {
    const asked = new URL(route.request().url());
    for (const key of ['offset', 'status', 'periodStart', 'periodEnd', 'sortBy', 'search', 'open', 'customerId'])
      asked.searchParams.delete(key);
    const reply = await route.fetch({ url: asked.href });
    const { invoices } = await reply.json();
    return route.fulfill({ response: reply, json: { invoices } });
  });
  await page.goto(INVOICE_LIST);
  await expect(page.getByText('Showing 1–20 of 521')).toBeVisible();
  await page.getByRole('button', { name: 'Amount' }).click();
  await expect(page.locator('.table-row').first()).toContainText('COPY-1001');
  // The two words come from different places, the reference and the sold item, and the case
  // differs from COPY-1519, yet exactly one row has to match.
  await page.getByRole('searchbox', { name: 'Search invoices…' }).fill('copy-1519 cement');
  await expect(page.getByText('Showing 1–1 of 1')).toBeVisible();
  await pickOldestCopy(page);
  // What is held for the customer may still be on its way.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

test('a form finds an old invoice, and a bulk update reaches several pages', async ({ page, company }) => {
  addCopies(company, await addDocument(company));
  // Collects the queries that ask for invoices without limit, open or summed, which would fetch
  // the full list. The listener is set before the first navigation, so that early requests are
  // caught too, and the collection must still be empty at the end.
  const wholeReads: string[] = [];
  page.on('request', (request) => {
    const { pathname, searchParams, search } = new URL(request.url());
    const isNarrow = ['limit', 'open', 'summed'].some((key) => searchParams.has(key));
    if (pathname.endsWith('/accounting/invoices') && searchParams.get('documentType') === 'invoice' && !isNarrow)
      wholeReads.push(search);
  });
  await pickOldestCopy(page);

  await page.goto('/accounting/?tab=bulk-update');
  await choose(page.getByLabel('Document Type'), 'Invoices');
  await page.getByRole('row', { name: 'COPY-1520 ' }).getByRole('checkbox').check();
  await page.getByRole('button', { name: 'Next page' }).click();
  // COPY-1500 is on the next page, so the update reaches 2 transactions only if the tick on
  // COPY-1520 is kept while paging.
  await page.getByRole('row', { name: 'COPY-1500 ' }).getByRole('checkbox').check();
  await page.getByRole('button', { name: 'Apply to Selected' }).click();
  await agree(page);
  await expect(page.getByRole('alertdialog')).toContainText('Updated 2 transaction(s).');
  expect(wholeReads).toEqual([]);
});

test('a short list is searched by what was sold, too', async ({ page, company }) => {
  await addDocument(company);
  await addDocument(company, {
    customerName: 'Neema',
    lines: [{ description: 'Roofing nails', quantity: 1, unitPrice: 2500, taxRate: 0 }],
  });
  await page.goto(INVOICE_LIST);
  await page.getByRole('searchbox', { name: 'Search invoices…' }).fill('roofing');
  await expect(page.locator('.table-row')).toHaveText([/Neema/]);
});

test('the dashboard ranks customers by more than the newest invoices', async ({ page, company }) => {
  const lines = [{ description: 'Cement', quantity: 1, unitPrice: 2_000_000, taxRate: 0 }];
  // By date this invoice comes after the original and its 520 copies. A ranking made from only the
  // newest invoices would miss its 2,000,000, shown as 2.0M.
  await addDocument(company, { customerName: 'Old Client', issueDate: `${year - 1}-02-01`, lines });
  addCopies(company, await addDocument(company));
  await page.goto('/dashboard/');
  await expect(page.getByRole('region', { name: 'Top Customers' })).toContainText('Old ClientTSh 2.0M');
});
