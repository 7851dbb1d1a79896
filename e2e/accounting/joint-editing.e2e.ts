import { fromMenu } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { addCustomer, addDocument, INVOICE_LIST, INVOICES, sheetLine, storedInvoices } from './books.ts';

test('two people change one invoice, and nobody saves a total or a price that he has not seen', async ({
  page,
  company,
}) => {
  await addCustomer(company);
  await addDocument(company, { notes: '' });
  const colleague = await page.context().newPage();
  const editors = await Promise.all(
    [page, colleague].map(async (side) => {
      await side.goto(INVOICE_LIST);
      await fromMenu(side.getByRole('row', { name: /Juma Builders/ }), 'Edit');
      const editor = side.getByRole('dialog', { name: 'Edit Invoice' });
      await expect(editor).toBeVisible();
      return editor;
    }),
  );
  const [mine, theirs] = editors;
  if (!mine || !theirs) return;
  const save = (editor: typeof mine) =>
    editor
      .getByRole('button', { name: /Save|Update/ })
      .last()
      .click();

  await sheetLine(theirs, 0).quantity.fill('5');
  await save(theirs);
  await expect(theirs).toBeHidden();

  await mine.getByLabel('Notes').fill('Deliver on Monday');
  await save(mine);
  await expect(mine).toContainText('the total with it');
  await expect(sheetLine(mine, 0).quantity).toHaveValue('5');
  await save(mine);
  await expect(mine).toBeHidden();
  expect(await storedInvoices(company)).toMatchObject([{ notes: 'Deliver on Monday', lines: [{ quantity: 5 }] }]);
});

test('a price that two people change is shown before it is written', async ({ page, company }) => {
  await addCustomer(company);
  const { invoiceId } = await addDocument(company);
  const line = { description: 'Cement', quantity: 1, taxRate: 0 };
  await page.goto(INVOICE_LIST);
  await fromMenu(page.getByRole('row', { name: /Juma Builders/ }), 'Edit');
  const editor = page.getByRole('dialog', { name: 'Edit Invoice' });
  await sheetLine(editor, 0).rate.fill('80000');
  await company.api.put(`${INVOICES}/${invoiceId}`, { lines: [{ ...line, unitPrice: 90_000 }] });

  const save = editor.getByRole('button', { name: /Save|Update/ }).last();
  await save.click();
  await expect(editor).toContainText('Cement: 1 × 90,000');
  await editor.getByRole('button', { name: 'Take theirs' }).click();
  await expect(sheetLine(editor, 0).rate).toHaveValue('90,000');
  await editor.getByRole('button', { name: 'Back to mine' }).click();
  await save.click();
  await expect(editor).toBeHidden();
  expect(await storedInvoices(company)).toMatchObject([{ totalAmount: 80_000 }]);
});
