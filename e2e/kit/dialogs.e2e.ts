import { expect, test } from '#e2e/harness/test.ts';

test.beforeEach(({ page }) => page.goto('/kit/?tab=dialogs'));

test('dialogs stack, step aside with their state, and guard what was typed', async ({ page }) => {
  const opener = page.getByRole('button', { name: 'Dialog', exact: true });
  const dialog = page.getByRole('dialog', { name: 'Find a customer' });
  const name = dialog.getByRole('searchbox');
  await opener.click();
  await expect(name).toBeFocused();
  await name.fill('Neema');

  await dialog.getByRole('button', { name: 'More actions' }).click();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('menu')).toBeHidden();
  await expect(dialog.getByRole('button', { name: 'More actions' })).toBeFocused();

  await dialog.getByRole('button', { name: 'Step aside' }).click();
  await expect(dialog).toBeHidden();
  await page.keyboard.press('Escape');
  await expect(name).toHaveValue('Neema');

  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Keep editing' }).click();
  await name.press('Enter');
  await expect(page.getByText('Answers: Neema')).toBeVisible();
  await expect(opener).toBeFocused();
});

test('a repeated question is asked once, and different ones in turn', async ({ page }) => {
  await page.getByRole('button', { name: 'Ask thrice' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('Delete INV-0042?');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alertdialog')).toContainText('Tell the customer?');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Answers: false, true, false')).toBeVisible();
});

test('a prompt of several lines takes Enter as a new line', async ({ page }) => {
  await page.getByRole('button', { name: 'Prompt' }).click();
  await expect(page.getByRole('textbox')).toBeFocused();
  await page.keyboard.type('Wrong\nprice');
  await page.keyboard.press('Control+Enter');
  await expect(page.getByText('Answers: Wrong price')).toBeVisible();
});

test('a busy button ignores a second click', async ({ page }) => {
  await page.goto('/kit/?tab=basics');
  await page.getByRole('button', { name: 'Save' }).evaluate((button: HTMLElement) => {
    button.click();
    button.click();
  });
  await expect(page.getByText('Saves: 1')).toBeVisible();
});
