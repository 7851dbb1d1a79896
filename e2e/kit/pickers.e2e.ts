import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';

const PICKERS = '/kit/?tab=pickers';

test('a picker is driven by keyboard, and typing voids its pick', async ({ page }) => {
  await page.goto(PICKERS);
  const box = page.getByLabel('Item');
  await box.fill('paint 1999');
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('Enter');
  await expect(page.locator('#item')).toHaveValue('item-19998');
  await expect(page.locator('#item-name')).toHaveValue('Paint 19998');

  await page.keyboard.press('Backspace');
  await page.keyboard.press('Tab');
  await expect(page.locator('#item')).toHaveValue('');
  await box.fill('nails 19997');
  await box.blur();
  await expect(page.locator('#item')).toHaveValue('item-19997');
});

test('a missing record is created without leaving the form, and a failed list says so', async ({ page, company }) => {
  await page.route('**/api/crm/contact-groups*', (route) => route.abort(), { times: 1 });
  await page.goto(PICKERS);
  const box = page.getByLabel('Contact group');
  await box.click();
  await expect(page.locator('.option-menu')).toHaveText('Network error.');

  await box.fill('Fundis');
  await box.press('Tab');
  await expect(box).toHaveValue('Fundis');
  await expect(page.getByText('Choose from the list, or press Create.')).toBeVisible();
  await page.getByRole('button', { name: 'Create “Fundis”' }).click();
  await page.getByRole('dialog', { name: 'New group' }).getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('or press Create.')).toBeHidden();
  await expect(box).toHaveValue('Fundis');
  const groupId = await page.locator('#group').inputValue();
  expect(await company.api.get('/api/crm/contact-groups')).toMatchObject({
    groups: [{ groupId, groupName: 'Fundis' }],
  });
});

test('a multiple picker offers only what is not chosen', async ({ page }) => {
  await page.goto(PICKERS);
  const box = page.getByLabel('Practice areas');
  await box.click();
  await expect(page.getByRole('option')).toHaveText(['Labour', 'Tax']);
  await box.fill('"Mining"');
  await page.keyboard.press('Enter');
  await expect(page.locator('#areas')).toHaveValue(JSON.stringify(['Land', '"Mining"']));
  await page.getByRole('button', { name: 'Remove Land' }).click();
  await expect(page.locator('#areas-name')).toHaveValue(JSON.stringify(['"Mining"']));
});

test('leaving a searched select takes the first match, keeps the choice, or clears it', async ({ page }) => {
  await page.goto(PICKERS);
  const box = page.getByLabel('Paid from');
  for (const [typed = '', value = ''] of [
    ['mobile', 'mpesa'],
    ['no such account', 'mpesa'],
    ['', ''],
  ]) {
    await box.fill(typed);
    await box.blur();
    await expect(page.locator('#account')).toHaveValue(value);
  }
});

test('a select and its native control follow each other', async ({ page }) => {
  await page.goto(PICKERS);
  const trigger = page.getByLabel('Currency');
  const native = page.locator('#currency');
  await native.evaluate((select) => select.addEventListener('change', () => select.toggleAttribute('data-changed')));

  await choose(trigger, 'Euro');
  await expect(native).toHaveValue('EUR');
  await expect(native).toHaveAttribute('data-changed');
  await native.selectOption('TZS');
  await expect(trigger).toHaveText('TZS — Tanzanian shilling');

  await trigger.press('u');
  await expect(page.getByLabel('Search name or symbol')).toBeFocused();
  await page.keyboard.type('s d');
  await page.keyboard.press('Enter');
  await expect(native).toHaveValue('USD');
  await expect(trigger).toBeFocused();
});

test('a select is driven by its keys, one of which pins its default', async ({ page }) => {
  await page.goto(PICKERS);
  const trigger = page.getByLabel('Mailbox');
  const highlighted = page.locator('.option.vx-active');
  for (const [key, row] of [
    ['ArrowDown', 'sales@'],
    ['End', 'accounts@'],
    ['ArrowDown', 'sales@'],
    ['a', 'accounts@'],
  ] as const) {
    await trigger.press(key);
    await expect(highlighted).toContainText(row);
  }
  await trigger.press('Shift+Enter');
  await expect(highlighted.locator('.is-pinned')).toBeVisible();
  await trigger.press('Enter');
  await expect(trigger).toHaveText('accounts@example.test');
  await expect(highlighted).toHaveCount(0);
});
