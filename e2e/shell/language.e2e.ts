/*
 * Switches the interface from English to Kiswahili and checks that wording from the server changes
 * with it, first in a checkbox label and then in the refusal of a customer name that is taken.
 */
import { expect, test } from '#e2e/harness/test.ts';

test('what the server says follows a change of language, and so does a refusal', async ({ page, company }) => {
  await company.api.post('/api/crm/leads/import', { leads: [{ fullName: 'Asha', emailAddress: 'asha@kilimo.test' }] });
  await page.goto('/messaging/?tab=email');
  await expect(page.getByRole('checkbox', { name: 'Leads: new' })).toBeVisible();
  await page.getByRole('button', { name: 'Appearance' }).click();
  await page.getByRole('button', { name: 'Kiswahili', exact: true }).click();
  await expect(page.getByRole('checkbox', { name: 'Watarajiwa: wapya' })).toBeVisible();

  // Two customers are needed: renaming the second to Asha, the name of the first, is what draws
  // the refusal.
  for (const displayName of ['Asha', 'Duka la Asha']) {
    await company.api.post('/api/accounting/customers', { displayName });
  }
  await page.goto('/accounting/?tab=customers');
  await page.getByRole('row', { name: 'Duka la Asha' }).getByRole('button').last().click();
  await page.getByRole('menuitem', { name: 'Hariri' }).click();
  const form = page.getByRole('dialog');
  await form.getByRole('textbox').first().fill('Asha');
  await form.locator('button[type=submit]').click();
  await expect(form).toContainText('Jina Asha tayari linatumika.');
});
