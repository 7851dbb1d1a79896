import { press } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';

test('a thread opens at its end, holds its place for earlier messages, and keeps a refused draft', async ({ page }) => {
  const message = (text: string) => page.getByRole('log').getByText(text, { exact: true });
  const box = page.getByRole('textbox', { name: 'Write a message' });
  await page.goto('/kit/?tab=records');
  await expect(message('Message 120')).toBeInViewport();
  await expect(message('Message 70')).toHaveCount(0);

  await press(page, 'Show earlier messages');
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
