/*
 * Fills a company with active Meta and Google campaigns, then times the ads manager in a browser
 * on a slowed processor. One page is carried through in order: opening the dashboard, changing the
 * platform filter on the campaign list, and typing the main text of a new ad. The seeding comes
 * before the first visit, and the processor is slowed only once the accounts tab is showing.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { press, screenAction, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { recordDay } from '#server/ads-manager/insights.ts';
import { sampleAccount, sampleCampaign } from '#server/ads-manager/sample-campaign.ts';
import { report, slowProcessor, timeSteps, timeTyping } from './measure.ts';

const [CAMPAIGNS, DAYS] = [500, 100];

test('500 campaigns and 50,000 insight rows, on a slow processor', async ({ page, company: { context } }) => {
  test.setTimeout(240_000);
  const accounts = [sampleAccount(context, 'meta'), sampleAccount(context, 'google')];
  for (const account of accounts) {
    for (let index = 0; index < CAMPAIGNS / accounts.length; index++) {
      const { campaign, ads } = sampleCampaign(context, account, {
        name: `Ofa ${account.platform} ${index}`,
        status: 'active',
        budgetTzs: 20_000,
      });
      // Counts back from today, so a campaign has one row for each of the last 100 days, today
      // included: 500 × 100 = 50,000 rows.
      for (let ago = 0; ago < DAYS; ago++) {
        recordDay(context, campaign, account, { date: addDays(today(), -ago), spend: 20_000, ads, isSynced: true });
      }
    }
  }

  await page.goto('/ads-manager/?tab=accounts');
  await expect(page.getByText('Sandbox Meta TZS')).toBeVisible();
  await slowProcessor(page);
  const startedAt = performance.now();
  await page.getByRole('link', { name: 'Dashboard', exact: true }).last().click();
  // 100 days at 20,000 come to 2,000,000 for one campaign, so waiting for this text takes in the
  // figures, not just the frame of the screen.
  await page.getByText('TSh 2,000,000').first().waitFor();
  report('Dashboard', performance.now() - startedAt, 'ms', 1000);

  await page.getByRole('link', { name: 'Campaigns', exact: true }).click();
  await page.locator('#axListHost tbody tr').first().waitFor();
  const platform = page.getByLabel('Platform', { exact: true });
  await timeSteps(page, 'Campaign filter', ['Meta', 'Google', 'All platforms'], (label) =>
    platform.selectOption({ label }),
  );

  await screenAction(page, 'New ad');
  const sheet = topDialog(page);
  await sheet.getByRole('radio', { name: /Leads/ }).check();
  await sheet.getByRole('textbox', { name: 'Budget' }).fill('20000');
  await press(sheet, 'Next');
  await press(sheet, 'Next');
  await sheet.getByLabel('Main text').focus();
  await timeTyping(page, 'Keystroke in the ad step', 'Mabati');
});
