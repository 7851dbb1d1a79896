/*
 * Looks for text and layout that break when records hold hostile names and huge amounts, at a
 * desktop width and on a phone. Each test fills a company first, then opens pages and gathers
 * problems as lines of text, and an empty list means that all fits. The module tours measure each
 * section and, where there is one, the dialog of the longest name. The invoice editor and the
 * careers site have tests of their own, since they need steps that a tour does not take.
 */
import type { Page } from '@playwright/test';
import { openNewInvoice, sheetLine } from '#e2e/accounting/books.ts';
import { sidewaysOverflow } from '#e2e/harness/screen-problems.ts';
import { MODULE_TOURS, visitSections } from '#e2e/harness/sections.ts';
import { settled } from '#e2e/harness/settled.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { connectToSandbox } from '#server/hosting-connector/sandbox-set-up.ts';
import { addAwkwardRecords, AWKWARD_NAMES } from './awkward-records.ts';
import { addAwkwardWorks } from './awkward-works.ts';
import { spilledText } from './spilled-text.ts';

const WIDTHS = { wide: { width: 1360, height: 860 }, 'on a phone': PHONE };

/**
 * Failed loads count as problems too, as an error message in place of a list would otherwise fit
 * the screen and pass.
 */
async function problemsOn(page: Page): Promise<string[]> {
  return [
    ...(await page.locator('.load-failure').allInnerTexts()),
    ...(await sidewaysOverflow(page)),
    ...(await spilledText(page)),
  ];
}

/** Opens the record with the longest name, where its row opens a dialog. */
async function problemsInDetail(page: Page): Promise<string[]> {
  // Only rows that can take the focus are looked at, as these are the ones that answer to Enter.
  const row = page.locator('.table-row[tabindex]', { hasText: AWKWARD_NAMES.unbroken }).first();
  // This looks once and does not wait, so the section must have settled before the call. A section
  // without such a row has nothing to report.
  if (!(await row.isVisible())) return [];
  await row.press('Enter');
  await settled(page);
  const found = await problemsOn(page);
  // Closes the dialog so that the tour can go on to its next section.
  await page.keyboard.press('Escape');
  return found.map((problem) => `opened: ${problem}`);
}

// The tests are made while the module loads, one for each pair of tour and width, so a failure
// names both.
for (const tour of MODULE_TOURS) {
  for (const [width, viewport] of Object.entries(WIDTHS)) {
    test(`awkward names and huge amounts fit every section of ${tour.name} ${width}`, async ({ page, company }) => {
      test.setTimeout(240_000);
      await addAwkwardRecords(company);
      // These two tours need more than the common records, and the others are spared the time.
      if (tour.name.includes('whmcs-connector')) await connectToSandbox(company);
      if (tour.name.includes('/manufacturing/')) await addAwkwardWorks(company);
      await page.setViewportSize(viewport);

      // Problems are gathered over the whole tour and compared once at the end, so that one run
      // lists them all.
      const problems: string[] = [];
      for await (const section of visitSections(page, tour)) {
        // The page is measured before the dialog opens over it.
        const found = [...(await problemsOn(page)), ...(await problemsInDetail(page))];
        problems.push(...found.map((problem) => `${section}: ${problem}`));
      }
      expect(problems).toEqual([]);
    });
  }
}

for (const [width, viewport] of Object.entries(WIDTHS)) {
  test(`awkward names fit the invoice editor and its pickers, and a huge price is refused ${width}`, async ({
    page,
    company,
  }) => {
    await addAwkwardRecords(company);
    await page.setViewportSize(viewport);
    const editor = await openNewInvoice(page);
    const line = sheetLine(editor, 0);
    for (const picker of [editor.getByRole('combobox', { name: 'Customer' }), line.item]) {
      await picker.click();
      const option = page.getByRole('option', { name: AWKWARD_NAMES.unbroken });
      await expect(option).toBeVisible();
      // A soft check lets the test go on to the choice and the other picker even when the open
      // list spills.
      expect.soft(await problemsOn(page), 'the choices').toEqual([]);
      await option.click();
    }
    expect.soft(await problemsOn(page), 'the editor').toEqual([]);

    // Thirty nines fill the field without complaint, and the refusal is expected only on saving.
    // The message itself must fit as well.
    await line.rate.fill('9'.repeat(30));
    await editor.getByRole('button', { name: /^Save/ }).last().click();
    await expect(editor.getByText('This number is too large.')).toBeVisible();
    expect(await problemsOn(page), 'the refused price').toEqual([]);
  });

  test(`awkward jobs fit the careers site ${width}`, async ({ page, company }) => {
    await addAwkwardRecords(company);
    await page.setViewportSize(viewport);
    await page.goto(`/careers/?tenant=${company.tenantId}`);
    await expect(page.getByRole('link', { name: AWKWARD_NAMES.markup }).first()).toBeVisible();
    expect.soft(await problemsOn(page), 'the board').toEqual([]);

    // The board is measured with this choice still on the screen, and the job after it has been
    // answered.
    await page.getByRole('button', { name: 'Decline' }).click();
    await page.getByRole('link', { name: AWKWARD_NAMES.unbroken }).first().click();
    await expect(page.getByRole('heading', { level: 1 })).toHaveText(AWKWARD_NAMES.unbroken);
    expect(await problemsOn(page), 'the job').toEqual([]);
  });
}
