import type { Page } from '@playwright/test';
import {
  agree,
  openTab,
  popupOf,
  press,
  rowAction,
  rowOf,
  screenAction,
  toastOf,
  topDialog,
} from '#e2e/harness/controls.ts';
import { downloadedText } from '#e2e/harness/downloads.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { launchCampaign } from '#server/ads-manager/delivery.ts';
import { playDay } from '#server/ads-manager/insights.ts';
import { sendLeadForm } from '#server/ads-manager/leads.ts';
import { adsMedia } from '#server/ads-manager/media/media-library.ts';
import { agency, brandBriefs, campaigns, connections } from '#server/ads-manager/records.ts';
import { sampleAccount, sampleCampaign } from '#server/ads-manager/sample-campaign.ts';
import { leads } from '#server/crm/lead-routes.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';

const told = (page: Page, text: string) => expect(toastOf(page).filter({ hasText: text }).first()).toBeVisible();

function running(context: TenantContext, platform: string, name: string, budgetTzs: number) {
  return launchCampaign(
    context,
    sampleCampaign(context, sampleAccount(context, platform), { name, budgetTzs }).campaign,
  );
}

test('platforms are connected in the browser, X with its second sign-in', async ({ page, company: _company }) => {
  await page.goto('/ads-manager/#accounts');
  await press(page, 'Connect Google');
  await press(page, 'Allow');
  await told(page, '2 ad accounts synced · 1 cannot run ads');
  await expect(rowOf(page, 'Sandbox Google Manager')).toContainText('Manager account: cannot run ads');
  expect(page.url()).not.toContain('confirm');

  await press(page, 'Connect X');
  await press(page, 'Allow');
  await expect(page.getByRole('heading', { name: 'Connect X Ads' })).toBeVisible();
  await press(page, 'Allow');
  await told(page, '1 ad account synced');
});

test('the return page shows a cleaned code once', async ({ page }) => {
  await page.goto('/ads-manager/connected?confirm=k&platform=google&code=ab c-12/3');
  await expect(page.getByRole('heading')).toHaveText('Google sign-in is done');
  await expect(page.locator('code')).toHaveText('abc-123');
  await page.reload();
  await expect(page.getByRole('heading')).toHaveText('Nothing to finish here');
});

test('a played day reaches the dashboard, the report and a rule', async ({ page, company: { context } }) => {
  const { campaignId } = running(context, 'meta', 'Mabati', 50_000);
  running(context, 'google', 'Search', 20_000);
  running(context, 'google', 'Display', 20_000);
  await page.goto('/ads-manager/#accounts');
  const sandbox = await popupOf(page, () => page.getByRole('button', { name: 'Sandbox', exact: true }).first().click());
  await press(sandbox, 'Play one day');
  await expect(sandbox.getByRole('definition').last()).toHaveText('3');
  await sandbox.close();

  await page.goto('/ads-manager/?tab=dashboard');
  await screenAction(page, 'Refresh');
  await expect(page.getByRole('group', { name: 'Ad spend' })).toContainText('TSh 90,000');
  await expect(page.getByRole('group', { name: 'CTR' })).toContainText('2.00%');

  await page.goto('/ads-manager/?tab=reports');
  await expect(page.locator('#stats-meta')).toContainText(/Cost per clickTSh 250.*impressionsTSh 5,000/);
  expect(await downloadedText(page, () => screenAction(page, 'Export CSV'))).toContain(
    '\nImpressions,18000\nClicks,360\nCTR %,2.00\n',
  );

  await page.goto('/ads-manager/?tab=automations&action=ruleNew');
  await topDialog(page).getByLabel('Name').fill('Stop big spenders');
  await topDialog(page).getByLabel('Value').fill('40000');
  await press(topDialog(page), 'Save');
  await rowAction(rowOf(page, 'Stop big spenders'), 'Run now');
  await told(page, 'Sent for approval: Mabati');
  expect(campaigns.get(context, campaignId).status).toBe('active');
  await page.goto('/ads-manager/?tab=approvals');
  await press(page, 'Approve');
  await told(page, 'Approved ✓');
  expect(campaigns.get(context, campaignId).status).toBe('paused');
});

test('the dashboard hands a brief to the campaign built by AI', async ({ page, company: { context } }) => {
  sampleAccount(context, 'meta');
  await page.goto('/ads-manager/');
  await page.getByRole('textbox', { name: 'What are you advertising?' }).fill('Mabati before the rains');
  await press(page, 'Build with AI');
  const form = topDialog(page);
  await form.getByLabel('Company / campaign name').fill('Mabati');
  await press(form, 'Next');
  await expect(form.getByRole('textbox', { name: 'Brief' })).toHaveValue('Mabati before the rains');
});

test('the sheet changes a budget, goes down to an ad, and deletes on the second tap', async ({
  page,
  company: { context },
}) => {
  running(context, 'meta', 'Mabati', 50_000);
  await page.goto('/ads-manager/?tab=ads');
  await page.getByRole('switch', { name: 'Run Mabati' }).click();
  await expect(rowOf(page, 'Mabati')).toContainText('Paused');
  await rowOf(page, 'Mabati').getByText('Mabati').click();
  const sheet = topDialog(page);
  await press(sheet, 'Change');
  await sheet.getByLabel('Budget').fill('9000000');
  await press(sheet, 'Save');
  await told(page, 'cannot be more than TSh 5,000,000');
  await sheet.getByLabel('Budget').fill('60000');
  await press(sheet, 'Save');
  await expect(sheet).toContainText('TSh 60,000 a day');

  await press(sheet, 'Dar es Salaam & Arusha');
  await expect(sheet.getByTitle('On, but the campaign or ad set above it is off').first()).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(sheet).toContainText('TSh 60,000 a day');
  await press(sheet, 'Delete');
  await press(sheet, 'Tap again: deleted on Meta too');
  await told(page, 'Deleted here and on the platform');
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('two lead forms, pulled twice, are two leads', async ({ page, company: { context } }) => {
  const connection = connections.get(context, sampleAccount(context, 'meta').connectionId);
  sendLeadForm(context, connection, 'Asha Juma', '0754000001');
  sendLeadForm(context, connection, 'Baraka Mushi', '0754000002');
  await page.goto('/ads-manager/?tab=meta');
  await press(page, 'Pull leads');
  await expect(rowOf(page, 'Asha Juma')).toContainText('Synced');
  await press(page, 'Pull leads');
  await told(page, '0 new leads');
  expect(leads.count(context)).toBe(2);
});

test('a new client’s campaign is approved, published and billed once', async ({ page, company }) => {
  const { context } = company;
  sampleCampaign(context, sampleAccount(context, 'meta'), { name: 'Mbegu', budgetTzs: 50_000 });
  const kilimo = { name: 'Kilimo Ltd', billingModel: 'percent_of_spend' };
  const { clientId } = agency.saveClient(context, { ...kilimo, feePercent: 10 });
  await page.goto('/ads-manager/?tab=accounts');
  await page.getByLabel('Client of Sandbox Meta TZS').selectOption({ label: 'Kilimo Ltd' });
  await told(page, 'Saved');

  async function publish() {
    await page.goto('/ads-manager/?tab=campaigns');
    await rowOf(page, 'Mbegu').getByText('Mbegu').click();
    await press(topDialog(page), 'Publish');
  }
  await publish();
  await told(page, 'Waiting for the client to approve this campaign.');
  await page.goto('/ads-manager/?tab=agency');
  await openTab(page, 'Approvals');
  await press(rowOf(page, 'Mbegu'), 'Approve');
  await told(page, 'Approved — ready to launch');
  await publish();
  await told(page, 'Campaign published');
  playDay(context);
  await company.api.post('/api/ads-manager/insights/sync', {});

  await page.goto('/ads-manager/?tab=agency');
  await openTab(page, 'Clients');
  await rowOf(page, 'Kilimo Ltd').getByText('Kilimo Ltd').click();
  agency.saveClient(context, { ...kilimo, feePercent: 12 }, clientId);
  await press(topDialog(page), 'Bill fee');
  await expect(page.getByText('Raise an invoice for Kilimo Ltd: 12% of the ad spend')).toBeVisible();
  await agree(page);
  await told(page, 'Invoice raised');
  await press(topDialog(page), 'Bill fee');
  await agree(page);
  await told(page, 'No fee to bill (set a fee / spend first)');
  await page.keyboard.press('Escape');
  await rowAction(rowOf(page, 'Kilimo Ltd'), 'Edit');
  await page.getByLabel('Share of spend').fill('');
  await press(topDialog(page), 'Save');
  await expect(rowOf(page, 'Kilimo Ltd')).toContainText(' 0% of spend');

  await screenAction(page, 'Add client');
  await page.getByLabel('Client name').fill('Bahari Ltd');
  await press(topDialog(page), 'Save');
  await rowAction(rowOf(page, 'Bahari Ltd'), 'Open client');
  await expect(page.locator('#adsmScopeBar')).toContainText('Working for Bahari Ltd');
  await expect(page.getByText('No campaigns yet.')).toBeVisible();
  await press(page, 'View all clients');
  await expect(rowOf(page, 'Mbegu')).toContainText('TSh 50,000');
});

test('settings keep a member’s modules, and one brand brief', async ({ page, company }) => {
  const { context } = company;
  const { userId } = company.addMember({ fullName: 'Neema Lyimo', roles: ['sales_ops'] }).context;
  await page.goto('/ads-manager/?tab=settings');
  await page.getByRole('switch', { name: 'Ads Manager access: Neema Lyimo' }).click();
  await told(page, 'Ads Manager access granted');
  expect(members.get(context, userId ?? '').moduleAccess).toEqual(expect.arrayContaining(['crm', 'ads_manager']));

  const { promise: roleIsChosen, resolve: letThrough } = Promise.withResolvers<void>();
  await page.route('**/api/auth/team/members/*', (route) => roleIsChosen.then(() => route.continue()), { times: 1 });
  await page.getByRole('switch', { name: 'Ads Manager access: Neema Lyimo' }).click();
  await page.getByLabel('Role: Neema Lyimo').selectOption('marketing');
  letThrough();
  await expect.poll(() => members.get(context, userId ?? '').roles).toEqual(['marketing']);
  expect(members.get(context, userId ?? '').moduleAccess).not.toContain('ads_manager');

  await openTab(page, 'Brand voice');
  for (const voice of ['Warm', 'Plain']) {
    await page.getByLabel('Voice / tone').fill(voice);
    await page.getByRole('button', { name: /^Save/ }).click();
    await expect.poll(() => brandBriefs.list(context).map((brief) => brief.voice)).toEqual([voice]);
  }
});

test('a funnel, a video story and a follow journey are made', async ({ page, company: { context } }) => {
  sampleAccount(context, 'meta');
  for (const name of ['mwanzo.mp4', 'mwisho.mp4']) adsMedia.insert(context, { kind: 'video', storageKey: name });
  await page.goto('/ads-manager/?tab=pipelines&action=pipeNew');
  const form = topDialog(page);
  await expect(form.getByLabel('Stage name')).toHaveCount(3);
  await press(form, 'Save');
  await expect(form).toContainText('Give the funnel a name.');
  await form.getByRole('textbox', { name: /^Name/ }).fill('Builders');
  await press(form, 'Save');
  await expect(page.getByText('3. Stage 3')).toBeVisible();

  await screenAction(page, 'Video story');
  await form.getByLabel('Daily budget').fill('20000');
  const firstVideo = form.getByRole('combobox', { name: 'Video' }).first();
  const itsHeadline = form.getByLabel('Headline').first();
  await choose(firstVideo, 'mwanzo.mp4');
  await itsHeadline.fill('Karibu');
  await choose(firstVideo, 'mwisho.mp4');
  await expect(itsHeadline).toHaveValue('');
  await choose(firstVideo, 'mwanzo.mp4');
  await expect(itsHeadline).toHaveValue('Karibu');
  await choose(form.getByRole('combobox', { name: 'Video' }).last(), 'mwisho.mp4');
  await press(form, 'Create story');
  await press(page, 'Publish & chain');
  await expect(page.getByText('All 2 steps chained')).toBeVisible();

  await screenAction(page, 'Follow visitors');
  await form.getByRole('textbox', { name: 'Website' }).fill('https://duka.example');
  await press(form, 'Create journey');
  await expect(form).toContainText('the tag on your site belongs to another ad account');
  await page.keyboard.press('Escape');
  await expect(page.getByText('3 audiences')).toBeVisible();
});

test('the desktop application finishes a sign-in with the code of its link', async ({ page, company: _company }) => {
  await page.goto('/ads-manager/?tab=accounts');
  await page.getByRole('button', { name: 'Connect Google' }).waitFor();
  await page.exposeFunction('agree', async (address: string) => {
    const reply = await page.request.post(address, { multipart: { decision: 'allow' }, maxRedirects: 0 });
    return new URL(reply.headers().location ?? '', address).searchParams.get('code');
  });
  await page.evaluate(`{
    let hear;
    window.VexlaDesktop = {
      onAppLink: (listener) => (hear = listener),
      openExternal: async (address) => hear('vexla-business://ads-connected?code=' + (await agree(address))),
    };
  }`);
  await press(page, 'Connect Google');
  await told(page, '2 ad accounts synced');
});
