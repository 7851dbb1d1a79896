/*
 * Opens printed documents and checks them on screen and on paper. `openedBy` hands over the window
 * that a click opened; the paging tests turn that window into a PDF, which `readPdf` splits into
 * sheets. The words of a sheet come without spaces, which is why the patterns read like
 * `BalanceDue`. The content tests cover amounts, template settings and markup that must stay text.
 */
import { addDocument } from '#e2e/accounting/books.ts';
import { press, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { openedBy, PIXEL, readPdf, SHOWCASE } from './showcase.ts';

test('an invoice prints in the window that the click opened, with markup as text', async ({ page, company }) => {
  await company.api.patch('/api/tenants/settings', { companyName: '<i>Duka</i> Kuu', tin: 'TIN No. 123' });
  await page.goto(SHOWCASE);
  const invoice = await openedBy(page, () => press(page, 'Invoice'));

  // The rows must agree with each other: 185,000 + 32,400 = 217,400, and less the 100,000 paid
  // that leaves 117,400.
  await expect(invoice.locator('.doc-summary-row')).toHaveText([
    'Subtotal TSh 185,000',
    'Tax TSh 32,400',
    'Total TSh 217,400',
    'Paid TSh 100,000',
    'Balance Due TSh 117,400',
  ]);
  for (const text of [
    '<i>Duka</i> Kuu',
    'TIN: 123',
    'Sons <Contractors>',
    'Bolts <10mm, nuts >5mm',
    'the <b>back</b> gate',
  ]) {
    await expect(invoice.getByText(text)).toBeVisible();
  }
  // An image that failed to load has a natural width of 0, so this shows that the code was really
  // drawn.
  await expect(invoice.getByAltText('Invoice QR code')).toHaveJSProperty('naturalWidth', 176);
  expect(page.context().pages()).toHaveLength(2);
});

test("a document follows its template's design, switches and artwork", async ({ page, company }) => {
  const displayOptions = {
    showQr: false,
    showItemDescription: false,
    showPaymentDetails: false,
    showSignature: true,
    showSeal: true,
  };
  const invoice = {
    template: 'invoice-monochrome',
    footerText: 'Karibu tena',
    signatureName: '<b>Neema',
    signatureImageUrl: 'javascript:alert`1`',
    displayOptions,
  };
  await company.api.patch('/api/tenants/settings', { sealImageUrl: PIXEL, templateSettings: { perDoc: { invoice } } });
  await page.goto(SHOWCASE);
  const printed = await openedBy(page, () => press(page, 'Invoice'));

  await expect(printed.getByRole('columnheader')).toHaveText(['#', 'Item', 'Qty', 'Unit Price', 'Tax', 'Amount']);
  await expect(printed.locator('body')).toContainText(/<b>Neema.*Karibu tena/);
  await expect(printed.locator('article')).not.toContainText(/CRDB|SKU|Document QR/);
  // The locator must match a single image, so this also proves that the QR code is off and that
  // the `javascript:` address produced no signature image.
  await expect(printed.getByRole('img')).toHaveAttribute('alt', 'Company seal');
});

test('on paper a long invoice repeats its head, cuts no row and keeps its totals together', async ({
  page,
  company: _company,
}) => {
  await page.goto(SHOWCASE);
  const invoice = await openedBy(page, () => press(page, 'Invoice of 500 lines'));
  const sheets = (await readPdf(await invoice.pdf({ preferCSSPageSize: true }))).map(({ words }) => words);

  expect(sheets.length).toBeGreaterThan(10);
  for (const words of sheets.filter((sheet) => sheet.includes('Cement'))) {
    expect(words).toContain('#ItemQtyUnitPriceAmount');
    // Each row holds both texts, so a row cut between two sheets would leave one sheet with more
    // of the one than of the other.
    expect(words.split('Cement').length).toBe(words.split('50kgbag').length);
  }
  // Exactly one sheet may hold the totals from first to last; a block split over two sheets would
  // give none.
  expect(sheets.filter((words) => /Subtotal.*BalanceDue/.test(words))).toHaveLength(1);
  expect(sheets.join('')).not.toContain('SavePDF');
});

test('totals that no longer fit a sheet take the last lines with them', async ({ page, company }) => {
  const line = { description: 'Cement', quantity: 1, unitPrice: 18_000, taxRate: 0 };
  for (const [length, lastSheet] of [
    [12, /11Cement.*12Cement.*BalanceDue/],
    // The table itself runs on over the sheets.
    [40, /39Cement.*40Cement.*BalanceDue.*DocumentQR/],
  ] as const) {
    const { invoiceId } = await addDocument(company, { lines: Array.from({ length }, () => line) });
    await page.goto(`/accounting/?invoice=${invoiceId}`);
    const invoice = await openedBy(page, () => press(topDialog(page), 'Print'));

    const sheets = await readPdf(await invoice.pdf({ preferCSSPageSize: true }));
    expect(sheets.at(-1)?.words).toMatch(lastSheet);
    expect(sheets.at(-2)?.words).toContain(`${length - 2}Cement`);
  }
});

test('a payslip prints its net pay in figures and in words that agree', async ({ page, company: _company }) => {
  await page.goto(SHOWCASE);
  const payslip = await openedBy(page, () => press(page, 'Payslip'));

  await expect(payslip.getByText('TSh 1,234,568')).toBeVisible();
  await expect(
    payslip.getByText('One Million Two Hundred Thirty-Four Thousand Five Hundred Sixty-Eight Tanzanian Shillings Only'),
  ).toBeVisible();
  await expect(payslip.getByText('Overtime')).toHaveCount(0);
});
