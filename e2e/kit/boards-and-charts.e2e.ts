import { expect, test } from '#e2e/harness/test.ts';

test('a card moves by dragging, by keyboard and from its menu', async ({ page }) => {
  await page.goto('/kit/?tab=boards');
  const stage = (name: string) => page.getByRole('region', { name });
  const card = page.getByRole('listitem').filter({ hasText: 'Arusha' });

  await card.dragTo(stage('Won'));
  await expect(stage('Won')).toContainText('Arusha');
  await card.press('ArrowLeft');
  await expect(stage('Quoted')).toContainText('Arusha');
  await expect(card).toBeFocused();
  await card.getByRole('button', { name: 'Move to' }).click();
  await page.getByRole('menuitem', { name: 'New' }).click();
  await expect(stage('New')).toContainText('Arusha');
});

test("a chart's values can be read by keyboard", async ({ page }) => {
  await page.goto('/kit/?tab=charts');
  const chart = page.getByRole('group', { name: 'Trend by month' });
  await chart.press('ArrowLeft');
  await expect(chart).toContainText('TSh 14,800,000');
});
