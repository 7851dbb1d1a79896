/*
 * Follows one expense claim through the screens and compares it with the books: reimbursing it
 * creates an expense document, and rejecting it afterwards voids that document.
 */
import { press } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { hire } from '#server/hr-payroll/testing/staff.ts';

test('a claim is filed, approved, reimbursed into the books and taken back', async ({ page, company }) => {
  await hire(company);
  await page.goto('/hr-payroll/?tab=expenses&action=new-claim');
  const form = page.getByRole('dialog');
  await choose(form.getByLabel('Employee'), 'Asha');
  await form.getByLabel('Amount').fill('85000');
  await form.getByLabel('Description').fill('Fuel');
  await press(form, 'Submit Claim');
  await press(page, 'Approve');
  await press(page, 'Reimburse');
  await page.getByLabel('Payment Reference').fill('MP-1234');
  await press(page, 'Mark Reimbursed');
  // The status and the reference stand in the row's text without a space between them.
  await expect(page.getByRole('row', { name: 'Fuel' })).toContainText('ReimbursedMP-1234');
  expect(documents.list(company.context)).toMatchObject([{ documentType: 'expense', totalAmount: 85_000 }]);

  // A reimbursed claim can still be rejected, and the dialog must warn what that does to the
  // books.
  await press(page, 'Reject');
  const rejection = page.getByRole('dialog', { name: 'Reject Expense Claim' });
  await expect(rejection).toContainText('takes its expense of TSh 85,000 out of the books');
  await press(rejection, 'Reject');
  await expect(page.getByText('Claim rejected')).toBeVisible();
  // The document stays listed as voided instead of disappearing, and no second one is added to
  // reverse it.
  expect(documents.list(company.context)).toMatchObject([{ status: 'voided' }]);
});
