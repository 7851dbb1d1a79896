/*
 * Exercises the kit page's records and files-and-periods tabs through the browser, asserting on
 * what a user would see. Each test loads its tab afresh and relies on rows and messages the page
 * already holds, so the names and numbers here must match that content.
 */
import { agree, press, rowOf } from '#e2e/harness/controls.ts';
import { downloadedText } from '#e2e/harness/downloads.ts';
import { expect, test } from '#e2e/harness/test.ts';

test('a thread opens at its end, holds its place for earlier messages, and keeps a refused draft', async ({ page }) => {
  const message = (text: string) => page.getByRole('log').getByText(text, { exact: true });
  const box = page.getByRole('textbox', { name: 'Write a message' });
  await page.goto('/kit/?tab=records');
  await expect(message('Message 120')).toBeInViewport();
  await expect(message('Message 70')).toHaveCount(0);

  await press(page, 'Show earlier messages');
  // The thread opens on 71 to 120, and one press adds the fifty before them, 21 to 70. Message 71
  // must stay in view although those now stand above it.
  await expect(message('Message 21')).toHaveCount(1);
  await expect(message('Message 71')).toBeInViewport();

  await box.fill('This will fail');
  await box.press('Enter');
  await expect(box).toHaveValue('This will fail');
  await box.fill('Karibu');
  await box.press('Enter');
  await expect(message('Karibu')).toBeInViewport();
  await expect(box).toHaveValue('');
});

test('the trash asks before it deletes ticked entries for good', async ({ page }) => {
  await page.goto('/kit/?tab=files-and-periods');
  await rowOf(page, 'Bahari Ltd').getByRole('checkbox').check();
  await press(page.getByRole('group', { name: 'Selected rows' }), 'Delete forever');
  await expect(rowOf(page, 'Bahari Ltd')).toHaveCount(1);
  await agree(page);
  await expect(rowOf(page, 'Bahari Ltd')).toHaveCount(0);
  await expect(rowOf(page, 'Mwanza Builders')).toHaveCount(1);
});

test('a long document is captured on as many pages as it needs', async ({ page }) => {
  await page.goto('/kit/?tab=files-and-periods');
  await press(page, 'Make a long PDF');
  const file = page.getByRole('link', { name: 'ledger.pdf' });
  // Drawing the pages takes a busy machine long.
  await expect(file).toBeVisible({ timeout: 60_000 });
  const pdf = await downloadedText(page, () => file.click());
  // The word boundary leaves out the page tree node, whose type is /Pages, so the count is of
  // single pages.
  expect(pdf.match(/\/Type \/Page\b/g)).toHaveLength(4);
});
