/*
 * Drives the ads manager in a browser through Playwright, then mostly checks the result in the
 * server's own records as well as on the page. Where a test needs accounts, pictures or campaigns,
 * it seeds them through server functions with the company's context before it opens the page, so
 * the first load already has them. The forms are worked through a locator for the topmost dialog,
 * which is resolved anew at every use and so still fits after a dialog is closed and reopened. The
 * tests share two small helpers and no state.
 */
import type { Page } from '@playwright/test';
import { press, rowOf, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { budgetPools } from '#server/ads-manager/creation/budget-pools.ts';
import { launchCampaign } from '#server/ads-manager/delivery.ts';
import { paintIntoLibrary } from '#server/ads-manager/media/media-library.ts';
import { sandboxPicture } from '#server/ads-manager/media/sandbox-picture.ts';
import { accounts, ads, adSets, agency, campaigns } from '#server/ads-manager/records.ts';
import { sampleAccount, sampleCampaign } from '#server/ads-manager/sample-campaign.ts';

/**
 * Matches part of a toast's text. Several toasts can be up at once, and without first()
 * Playwright's strict mode would fail on two matches. The returned promise has to be awaited, or
 * the check is skipped over.
 */
const told = (page: Page, text: string) => expect(toastOf(page).filter({ hasText: text }).first()).toBeVisible();

/**
 * Makes an upload in memory, so no image files are kept on disk. The width and height matter,
 * because they decide which ad formats a picture can fill.
 */
const picture = (name: string, width: number, height: number) => ({
  name,
  mimeType: 'image/png',
  buffer: Buffer.from(sandboxPicture(name, width, height)),
});

test('a budget split by hand survives closing the sheet, and becomes one pool', async ({
  page,
  company: { context },
}) => {
  for (const platform of ['meta', 'google']) sampleAccount(context, platform);
  for (const shape of ['square', 'landscape'] as const) paintIntoLibrary(context, 'ofa', shape);
  await page.goto('/ads-manager/?tab=campaigns&action=AdsNewAd');
  const sheet = topDialog(page);
  await sheet.getByRole('radio', { name: /Website visits/ }).check();
  // The manager account is listed but cannot be chosen; the TZS account below it can.
  await expect(sheet.getByRole('button', { name: /Sandbox Google Manager/ })).toBeDisabled();
  await sheet.getByRole('button', { name: /Sandbox Google TZS/ }).click();
  // Display is a second Google campaign beside the first one, so with Meta there are three. The
  // budget is still shared by platform, which is why only two equal shares are expected.
  await sheet.getByRole('checkbox', { name: 'Display', exact: true }).check();
  await expect(sheet.getByText('3 campaigns')).toBeVisible();
  await sheet.getByLabel('Total budget').fill('90000');
  await expect(sheet.getByText('An equal share')).toHaveCount(2);
  await sheet.getByRole('checkbox', { name: 'Let AI split' }).uncheck();
  // 50,000 for Meta does not settle a total of 90,000, so Next has to be refused until Google
  // holds the other 40,000.
  await sheet.getByRole('textbox', { name: 'Meta' }).fill('50000');
  await press(sheet, 'Next');
  await told(page, 'The amounts add up to');
  await sheet.getByRole('textbox', { name: 'Google' }).fill('40000');
  await press(sheet, 'Close dialog');

  await screenAction(page, 'New ad');
  // Nothing is typed again after reopening. The first Next can only pass if the hand-made split of
  // 50,000 and 40,000 was kept when the sheet closed.
  await press(sheet, 'Next');
  await press(sheet, 'Next');
  await sheet.getByRole('button', { name: /ofa-square/ }).click();
  await sheet.getByLabel('Headline', { exact: true }).fill('Mabati geji 28');
  await sheet.getByLabel('Main text').fill('Bei nafuu. Usafiri bure.');
  await sheet.getByLabel('Link', { exact: true }).fill('duka.co.tz');
  await sheet.getByRole('tablist', { name: 'Words for each platform' }).getByRole('tab', { name: 'Google' }).click();
  for (const line of [1, 2, 3]) await sheet.getByLabel(`Headline ${line}`).fill(`Mabati ${line}`);
  for (const line of [1, 2]) await sheet.getByLabel(`Description ${line}`).fill(`Agiza leo ${line}`);
  // Only the square picture is chosen so far, so Review must stop here. Adding the landscape one
  // lets the same button through.
  await press(sheet, 'Review');
  await told(page, 'Google needs a 1.91:1 picture too');
  await sheet.getByRole('button', { name: /ofa-landscape/ }).click();
  await press(sheet, 'Review');
  await press(sheet, 'Publish');
  await expect(sheet.getByRole('heading', { name: 'Published' })).toBeVisible();

  // Meta keeps its 50,000 whole, and Google's 40,000 is halved over its two campaigns: 50,000 +
  // 20,000 + 20,000 = 90,000. The order counts too, since toEqual compares the list item by item.
  const made = campaigns.list(context);
  expect(made.map(({ budgetTzs, status }) => `${budgetTzs} ${status}`)).toEqual([
    '50000 active',
    '20000 active',
    '20000 active',
  ]);
  // An array given to toMatchObject must match in length, so this also proves there is exactly one
  // pool, and that it holds all three campaigns.
  expect(budgetPools.list(context)).toMatchObject([
    { total: 90_000, campaignIds: made.map(({ campaignId }) => campaignId) },
  ]);
  // Once published, the kept entries must be gone: a new sheet starts with no goal chosen.
  await press(sheet, 'Done');
  await screenAction(page, 'New ad');
  await expect(sheet.getByRole('radio', { name: /Website visits/ })).not.toBeChecked();
});

test('AI sets an ad up on a phone, and a lost reply makes no second campaign', async ({
  page,
  company: { api, context },
}) => {
  sampleAccount(context, 'meta');
  await api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  await page.setViewportSize({ width: 360, height: 760 });
  await page.goto('/ads-manager/?tab=campaigns&action=AdsNewAd');
  const sheet = topDialog(page);
  await sheet.getByRole('radio', { name: /Sales/ }).check();
  await sheet.getByRole('textbox', { name: 'Budget' }).fill('30000');
  await sheet.getByLabel('What are you advertising?').fill('Solar lamps for students');
  await sheet.getByLabel('Your website or other links').fill('taa.co.tz');
  await page.keyboard.press('Enter');
  await press(sheet, 'Set it up with AI');
  await told(page, 'AI has written your ad');
  await press(sheet, 'Next');
  await press(sheet, 'Small business');
  await page.getByRole('option', { name: 'Small business' }).click();
  await press(sheet, 'Next');
  await press(sheet, 'Make a picture with AI');
  await press(sheet, 'Make with AI');
  await expect(sheet.getByText('AI made this size')).toHaveCount(2);

  // route.fetch() lets the request reach the server, which stores the campaign; the abort then
  // hides the reply from the page. With times: 1 the second save goes through untouched.
  await page.route('**/api/ads-manager/campaigns', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(sheet, 'Save as draft');
  await told(page, 'Something went wrong');
  await press(sheet, 'Save as draft');
  await expect(sheet.getByText(/(Audience|Funnel|Automation) · created/)).toHaveCount(4);
  // The server has handled two saves by now. A single campaign in the list shows that the repeat
  // was recognised as the same one.
  expect(campaigns.list(context)).toMatchObject([{ status: 'draft', budgetTzs: 30_000 }]);
  expect(adSets.list(context)).toMatchObject([{ targeting: { interestNames: [{ name: 'Small business' }] } }]);
  expect(ads.list(context)).toMatchObject([{ creative: { pageId: '1100001', destinationUrl: 'https://taa.co.tz' } }]);
});

test('an ad set joins a paused campaign, and its form asks before it drops what was entered', async ({
  page,
  company: { context },
}) => {
  const { campaign } = sampleCampaign(context, sampleAccount(context, 'meta'), { name: 'Mabati', budgetTzs: 50_000 });
  // The campaign must be launched before the page opens, and as paused, because the ad set
  // published below has to leave it paused.
  launchCampaign(context, campaign, 'paused');
  paintIntoLibrary(context, 'ofa', 'square');
  await page.goto('/ads-manager/?tab=campaigns');
  await rowOf(page, 'Mabati').getByText('Mabati').click();
  const sheet = topDialog(page);
  await press(sheet, 'Add ad set');
  await sheet.getByLabel('Ad set', { exact: true }).fill('Mwanza');
  // Escape on a form with something entered raises a question instead of closing it. The answer is
  // looked for on the whole page, as the question is not part of the form.
  await page.keyboard.press('Escape');
  await press(page, 'Keep editing');
  await press(sheet, 'Next');
  await sheet.getByRole('button', { name: /ofa-square/ }).click();
  await sheet.getByLabel('Main text').fill('Bei nafuu.');
  await sheet.getByLabel('Link', { exact: true }).fill('duka.co.tz');
  await press(sheet, 'Review');
  await press(sheet, 'Publish');
  await expect(sheet.getByRole('heading', { name: 'Published, but paused' })).toBeVisible();
  // Undefined properties are ignored in this comparison, so a bare name means that the ad set has
  // no budget of its own. The 50,000 stays with the campaign, as the next line checks.
  expect(adSets.list(context).map(({ name, budgetTzs }) => ({ name, budgetTzs }))).toContainEqual({ name: 'Mwanza' });
  expect(campaigns.list(context)).toMatchObject([{ status: 'paused', budgetTzs: 50_000 }]);
});

test('a brief, two pictures and a pin become a campaign on two platforms', async ({ page, company: { context } }) => {
  for (const platform of ['meta', 'google']) sampleAccount(context, platform);
  await page.goto('/ads-manager/?tab=omni');
  await screenAction(page, 'New campaign');
  const dialog = topDialog(page);
  await dialog.getByLabel('Company / campaign name').fill('Matanki');
  await dialog.getByLabel('Locations').fill('Masaki');
  // The place typed above finds nothing, and Escape puts the suggestions away. The location
  // therefore has to come from a map pin.
  await expect(page.getByText('No matches.')).toBeVisible();
  await page.keyboard.press('Escape');
  // Without this the country would stay in the targeting, and the empty geoLocations expected at
  // the end would fail.
  await press(dialog, 'Remove TZ');
  await press(dialog, 'Drop a map pin');
  // Playwright clicks the middle of the map. Where that lies is not checked, only that one pin is
  // selected and that it is stored with a radius of 20 km.
  await dialog.locator('.leaflet-container').click();
  await expect(dialog.getByText('Selected (1)')).toBeVisible();
  await press(dialog, 'Done');
  await press(dialog, 'Next');
  await dialog.getByRole('textbox', { name: 'Brief' }).fill('Matanki ya maji');
  // The two sizes give a square and a wide picture: 720 / 720 = 1 and 955 / 500 = 1.91.
  await dialog
    .locator('input[type=file]')
    .setInputFiles([picture('tanki.png', 720, 720), picture('pana.png', 955, 500)]);
  await told(page, 'Uploaded 2 file(s)');
  await press(dialog, 'Next');
  await press(dialog, 'Build drafts');
  await told(page, 'Drafts created — review every channel and format below');

  await dialog.getByRole('button', { name: /Meta/ }).click();
  await dialog.getByRole('button', { name: /Stories & Reels/ }).click();
  await dialog.getByLabel('Headline').fill('Tanki lita 5,000');
  // Back with an unsaved headline must ask first. Keeping on and saving is what brings the new
  // headline into the ads checked below.
  await press(dialog, 'Back');
  await press(page, 'Keep editing');
  await press(dialog, 'Save');
  await told(page, 'Saved');
  await press(dialog, 'Matanki');
  await press(dialog, 'Approve all');
  await told(page, 'Approved 2 channel(s)');
  await page.goto('/ads-manager/?tab=campaigns');
  // One row for each platform, as approving turned both channels into campaigns.
  await expect(rowOf(page, 'Matanki')).toHaveCount(2);
  expect(ads.list(context).map(({ creative }) => creative?.headline)).toContain('Tanki lita 5,000');
  expect(adSets.list(context)[0]?.targeting).toMatchObject({
    geoLocations: [],
    geoSpec: { customLocations: [{ radiusKm: 20 }] },
  });
});

test('what is made while all clients are shown is for one of them', async ({ page, company: { context } }) => {
  // Each client gets one account, on a platform the other does not have. That lets the test tell
  // from the platform alone which client is being worked for.
  for (const [platform, name] of [
    ['meta', 'Kilimo Ltd'],
    ['google', 'Bahari Ltd'],
  ] as const) {
    const account = sampleAccount(context, platform);
    const { clientId } = agency.saveClient(context, { name });
    accounts.update(context, account.adAccountId, { clientId });
    // The client in the query files the picture under that client. It is named after the platform,
    // hence the google-square button further down.
    paintIntoLibrary({ ...context, query: { clientId } }, platform, 'square');
    sampleCampaign(context, account, { name: 'Website visits' });
  }
  await page.goto('/ads-manager/?tab=campaigns');
  await expect(rowOf(page, 'Kilimo Ltd')).toContainText('Website visits');
  await screenAction(page, 'New ad');
  const sheet = topDialog(page);
  const chip = (name: string) => sheet.getByRole('group', { name: 'Ad accounts' }).getByRole('button', { name });
  await expect(chip('Kilimo Ltd')).toHaveAttribute('aria-pressed', 'true');
  await chip('Bahari Ltd').click();
  await expect(chip('Bahari Ltd')).toHaveAttribute('aria-pressed', 'true');
  await expect(chip('Kilimo Ltd')).toHaveAttribute('aria-pressed', 'false');

  await page.goto('/ads-manager/?tab=omni');
  await screenAction(page, 'New campaign');
  await sheet.getByLabel('Company / campaign name').fill('Masika');
  await press(sheet, 'Next');
  await sheet.getByRole('textbox', { name: 'Brief' }).fill('Mbegu za mahindi');
  const picture = sheet.getByRole('button', { name: /google-square/ });
  // This picture belongs to the client with the Google account, so choosing it settles the client:
  // Meta is off and the ad account follows.
  await picture.click();
  await press(sheet, 'Next');
  const platform = (name: string) => sheet.getByRole('group', { name: 'Platforms' }).getByRole('button', { name });
  await expect(platform('Meta')).toHaveAttribute('aria-pressed', 'false');
  await expect(sheet.getByRole('combobox', { name: 'Ad account' })).toContainText('Bahari Ltd');
  // Meta belongs to the other client, so pressing it switches over. Google is released, and the
  // picture chosen before is dropped, since it is not this client's.
  await platform('Meta').click();
  await expect(platform('Google')).toHaveAttribute('aria-pressed', 'false');
  await press(sheet, 'Back');
  await expect(picture).toHaveAttribute('aria-pressed', 'false');
  await press(sheet, 'Next');
  // Meta is still on from before, so this press turns it off. No platform is left, and building
  // has to be refused.
  await platform('Meta').click();
  await press(sheet, 'Build drafts');
  await told(page, 'Select at least one platform above.');
});

test('deleting a picture tells that an ad still needs it', async ({ page, company: { context } }) => {
  const picture = paintIntoLibrary(context, 'ofa', 'square');
  // The campaign is seeded but not launched, so its ad counts as unpublished. The picture is made
  // first because the ad refers to it by id.
  sampleCampaign(context, sampleAccount(context, 'meta'), { name: 'Mabati' }, { mediaIds: [picture.mediaId] });
  await page.goto('/ads-manager/?tab=creative');
  await press(page, 'Delete');
  await expect(page.getByRole('alertdialog')).toContainText('1 ad that is not published yet loses it.');
});

test('a new customer list asks for its members, and counts each once', async ({ page, company: { context } }) => {
  sampleAccount(context, 'meta');
  await page.goto('/ads-manager/?tab=audiences&action=audNew');
  await topDialog(page).getByLabel('Name').fill('Wateja');
  await press(topDialog(page), 'Save');
  // Four lines give two members: 0754 100 200 and +255754100200 are one number written in two
  // ways, the e-mail address is the second, and a bare name identifies nobody.
  await topDialog(page)
    .getByRole('textbox', { name: 'Members' })
    .fill('Asha, 0754 100 200\n+255754100200\njuma@example.com\nJuma');
  await press(topDialog(page), 'Upload');
  await told(page, '2 member(s) added');
});

test('the video frame offers to play only an https address', async ({ page }) => {
  await page.route('https://videos.test/**', (route) => route.fulfill({ body: '' }));
  const reply = await page.goto('/ads-manager/video-frame#u=http%3A%2F%2Fvideos.test%2Fa.mp4');
  expect(reply?.headers()['content-type']).toContain('application/xhtml+xml');
  await expect(page.locator('#p')).toBeHidden();
  // A change after the # alone would not load the page again, hence the ?again. The x=1 in front
  // shows that u is found when it is not the first value.
  await page.goto('/ads-manager/video-frame?again#x=1&u=https%3A%2F%2Fvideos.test%2Fa.mp4');
  await expect(page.locator('#v')).toHaveAttribute('src', 'https://videos.test/a.mp4#t=0.1');
  await expect(page.getByRole('button', { name: 'Play video' })).toBeVisible();
});
