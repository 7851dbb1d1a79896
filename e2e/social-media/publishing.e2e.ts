/*
 * Publishes, schedules and drafts posts on several networks, and checks that each network gets a
 * post once, whatever goes wrong on the way. Sandbox accounts stand for the networks and can be
 * told to refuse, while intercepted requests lose replies before or after the server has acted.
 * The tests read the toasts for what the user is told and the stored posts for what really
 * happened. Around this core they cover the limits of single networks, media that is removed from
 * posts, and channel groups that follow the user between devices.
 */
import type { Page } from '@playwright/test';
import { addDays, today } from '#contract/calendar-day.ts';
import { agree, popupOf, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { connections } from '#server/social-media/connections.ts';
import { posts } from '#server/social-media/posts.ts';
import { grantAccounts } from '#server/social-media/sandbox-networks.ts';
import { sampleVideo } from '#server/social-media/testing/sample-video.ts';

/**
 * Several toasts can be on screen at once, so the right one is picked by its text. A message that
 * appears twice fails as well, because the check wants a single match.
 */
const told = (page: Page, text: string) => expect(toastOf(page).filter({ hasText: text })).toBeVisible();

test('two pages are connected, one refuses, and the retry goes to that one alone', async ({ page, company }) => {
  await page.goto('/social-media/');
  await press(page, 'Connect a profile');
  await topDialog(page).getByRole('button', { name: 'Facebook' }).click();
  await press(page, 'Allow');
  await told(page, 'Facebook connected · 2 channels');
  await expect(page).not.toHaveURL(/socialConnect/);

  await press(page, 'Manage');
  // The refusal is set on the Offers page alone and for one post, so the other page succeeds and a
  // later retry can go through.
  const sandbox = await popupOf(page, () => rowAction(rowOf(page, 'Offers'), 'Open the sandbox page'));
  await press(sandbox, 'Refuse the next post as one too many');
  await expect(sandbox.getByText('Will be refused')).toBeVisible();

  await page.goto('/social-media/?tab=analytics&action=smOpenPublishModal');
  await page.getByLabel('Text', { exact: true }).fill('Saruji imefika');
  await press(topDialog(page), 'Facebook');
  await press(page, 'Publish');
  await told(page, 'Published to 1/2 channels. Failed: Facebook');
  await expect(topDialog(page)).toContainText(
    'The platform is rate-limiting this account. Wait a few minutes, then retry.',
  );
  await press(page, 'Retry Failed');
  await told(page, 'Published to 1 channel!');
  // The set counts different connections, so 2 means that both pages have the post.
  expect(
    new Set(posts.list(company.context, { status: 'published' }).map(({ connectionId }) => connectionId)).size,
  ).toBe(2);
  await expect(page.getByRole('img', { name: 'ENGAGEMENT RATE: 2.5%' })).toBeVisible();
  await expect(page.getByText('Average — room to grow')).toBeVisible();
});

test('one text is scheduled once for two networks, and published when due', async ({ page, company }) => {
  for (const provider of ['facebook', 'x']) grantAccounts(company.context, provider);
  const tomorrow = addDays(today(), 1);
  await page.goto('/social-media/?tab=compose');
  await page.getByLabel('Caption').fill('Ofa ya kesho');
  await press(page, 'Facebook');
  await press(page, 'X');
  await page.getByLabel('Schedule for later').check();
  // The field takes the day first: 2030-01-05 is typed as 05/01/2030.
  const chooseDay = (day: string) =>
    page.getByLabel('Date', { exact: true }).fill(day.split('-').toReversed().join('/'));
  // Yesterday is tried first. It must be refused without using up the draft, which is scheduled
  // for tomorrow right after.
  await chooseDay(addDays(today(), -1));
  await press(page, 'Publish');
  await told(page, 'That time has already passed.');
  await chooseDay(tomorrow);
  // The second click of the pair must not schedule again: two networks make two posts, not four.
  await page.getByRole('button', { name: 'Publish', exact: true }).dblclick();
  await told(page, 'Scheduled 2 posts');
  // The test never fills in a time, so 09:00 is the form's own default, stored with the +03:00
  // offset.
  expect(posts.list(company.context).map(({ scheduledFor }) => scheduledFor)).toEqual([
    `${tomorrow}T09:00:00+03:00`,
    `${tomorrow}T09:00:00+03:00`,
  ]);

  await page.goto('/social-media/?tab=calendar');
  await press(page, 'View');
  // One of the two posts is opened, and saving without touching the copies changes the other one
  // too, since both belong to the same text.
  await press(topDialog(page), 'Edit');
  await topDialog(page).getByLabel('Content').fill('Ofa ya asubuhi');
  await press(topDialog(page), 'Save');
  await told(page, 'Post updated');
  expect(posts.list(company.context).map(({ body }) => body)).toEqual(['Ofa ya asubuhi', 'Ofa ya asubuhi']);
  await page.keyboard.press('Escape');

  const day = page.locator(`[data-day="${tomorrow}"]`);
  // The calendar counts texts, with a dot for each network: two dots and '1 post'. The list of
  // that day counts each network's post, hence the 2 in 'View Scheduled (2)'.
  await expect(day.locator('.provider-dot')).toHaveCount(2);
  await expect(day).toContainText('1 post');
  await day.getByRole('button').click();
  await expect(page.getByText('View Scheduled (2)')).toBeVisible();
  await page.getByText('Schedule Post').click();
  // Starting from a day in the calendar presets scheduling. The unfinished text and this setting
  // must both still be there when the form is opened from another page.
  await expect(topDialog(page).getByRole('radio', { name: 'Schedule' })).toBeChecked();
  await topDialog(page).getByLabel('Text').fill('Ofa ya jioni');
  await page.goto('/social-media/?tab=overview');
  await press(page, 'Create Post');
  await expect(topDialog(page).getByLabel('Text')).toHaveValue('Ofa ya jioni');
  await expect(topDialog(page).getByRole('radio', { name: 'Schedule' })).toBeChecked();
  // The work runs at the very minute the posts are due, so a time equal to the due time already
  // counts as due.
  company.runDueWork(`${tomorrow}T09:00+03:00`);
  expect(posts.count(company.context, { status: 'published' })).toBe(2);
});

test('the composer tries again only where it failed, and a lost reply posts once', async ({ page, company }) => {
  grantAccounts(company.context, 'facebook');
  // Only the X account is told to refuse its next post. Facebook goes through at once and must not
  // be posted to again by the retries.
  for (const { connectionId } of grantAccounts(company.context, 'x'))
    connections.update(company.context, connectionId, { nextRefusal: 'x:network' });
  await page.goto('/social-media/?tab=compose');
  await page.getByLabel('Caption').fill('Karibu');
  await press(page, 'Facebook');
  await press(page, 'X');
  await press(page, 'Publish');
  await told(page, 'Not published — X: Could not reach the platform');

  // The request reaches the server and is carried out, and only the reply is lost. The page sees a
  // network error for a post that exists.
  await page.route('**/queue', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(page, 'Publish');
  await told(page, 'Not published — X: Network error');
  // The next post is begun while this one is still going out.
  await page.route(
    '**/queue',
    (route) =>
      page
        .getByLabel('Caption')
        .fill('Kesho')
        .then(() => route.continue()),
    {
      times: 1,
    },
  );
  await press(page, 'Publish');
  await told(page, 'Processed 1 post');
  // Success clears the form only of what was sent; the caption typed in the meantime has to stay.
  await expect(page.getByLabel('Caption')).toHaveValue('Kesho');
  // Three presses of Publish end in one post for each network. The last one repeated a post that
  // the server already had, and added nothing.
  expect(posts.count(company.context, { status: 'published' })).toBe(2);
});

test('a post that was corrected after a lost reply goes out once on each network', async ({ page, company }) => {
  for (const provider of ['facebook', 'x']) grantAccounts(company.context, provider);
  await page.goto('/social-media/?tab=compose');
  await page.getByLabel('Caption').fill('Karibu');
  await press(page, 'Facebook');
  await press(page, 'X');
  // Facebook has it already, and X gets it only as corrected.
  await page.route('**/queue', (route) => route.abort(), { times: 1 });
  // Of two matching routes the one added later is asked first. So the first request, for Facebook,
  // is carried out and loses its reply, and the second, for X, is stopped before it reaches the
  // server.
  await page.route('**/queue', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await press(page, 'Publish');
  await told(page, 'Not published — Facebook: Network error · X');
  await page.getByLabel('Caption').fill('Karibuni');
  await page.unrouteAll({ behavior: 'wait' });
  await press(page, 'Publish');
  // The repeat for Facebook finds the post already there with the old text, and the user has to be
  // told so. X takes the corrected text as new.
  await told(page, 'went through, without the changes');
  // Both networks are done and no longer ticked, so another press has nothing to send to.
  await press(page, 'Publish');
  await told(page, 'Select at least one connected platform first');
  expect(posts.list(company.context).map(({ body, status }) => [body, status])).toEqual([
    ['Karibu', 'published'],
    ['Karibuni', 'published'],
  ]);
});

test('TikTok holds back a long video; a short one is published, plays, and outlives a refused delete', async ({
  page,
  company,
}) => {
  grantAccounts(company.context, 'tiktok');
  await page.goto('/social-media/?tab=library&action=smOpenPublishModal');
  const sheet = topDialog(page);
  const attach = (name: string, seconds: number) =>
    sheet
      .locator('input[type=file]')
      .first()
      .setInputFiles(fileOf(name, sampleVideo(seconds), 'video/webm'));
  await press(sheet, 'TikTok');
  // One second over the 600 that the account allows, which is the smallest whole excess.
  await attach('ndefu.webm', 601);
  // Length does not hold back a draft. The audience and the disclosure are asked for even here,
  // and one at a time, so each has to be settled before the next message shows.
  await sheet.getByLabel('Keep as a draft').check();
  await press(sheet, 'Save Draft');
  await told(page, 'Choose who can view this TikTok video.');
  await choose(sheet.getByRole('combobox', { name: 'Who can view this video' }), 'Everyone');
  await sheet.getByLabel('Disclose commercial content').check();
  await press(sheet, 'Save Draft');
  await told(page, 'You need to indicate if your content promotes');
  await sheet.getByLabel('Your brand').check();
  // Switching from a draft to publishing brings the length limit into force and disables the
  // button until the video is replaced.
  await sheet.getByLabel('Publish now').check();
  await expect(
    sheet.getByText('This video is longer than TikTok allows for this account (600 seconds).'),
  ).toBeVisible();
  await expect(page.locator('#smPublishBtn')).toBeDisabled();
  await press(sheet, 'Remove ndefu.webm');
  await attach('fupi.webm', 3);
  await press(sheet, 'Publish');
  await told(page, 'Published to 1 channel!');

  await press(page, 'fupi.webm');
  // play() resolves only once playback has begun, so the stored file has to be a playable video
  // and not just a listed name.
  const played = await topDialog(page)
    .locator('video')
    .evaluate(async (video: HTMLVideoElement) => video.play().then(() => video.duration));
  expect(played).toBe(3);
  await page.keyboard.press('Escape');

  // The first delete is answered with a conflict in the browser and never reaches the server; the
  // second one goes through.
  await page.route('**/media/delete', (route) => route.fulfill({ status: 409, json: { message: 'In use' } }), {
    times: 1,
  });
  for (const outcome of ['In use', 'Media deleted']) {
    // On the second round this check shows that the refused delete has left the video on its post.
    expect(posts.list(company.context)[0]?.mediaUrls).toHaveLength(1);
    await press(page, 'Delete fupi.webm');
    await agree(page);
    await told(page, outcome);
  }
  expect(posts.list(company.context)[0]?.mediaUrls).toEqual([]);
});

test('Instagram asks for its picture before a post is planned, not before a draft is kept', async ({
  page,
  company,
}) => {
  for (const provider of ['facebook', 'instagram']) grantAccounts(company.context, provider);
  await page.goto(`/social-media/?tab=compose`);
  await page.getByLabel('Caption').fill('Ofa');
  await press(page, 'Facebook');
  await press(page, 'Instagram');
  await page.getByLabel('Schedule for later').check();
  await page.getByLabel('Date', { exact: true }).fill(addDays(today(), 1).split('-').toReversed().join('/'));
  await press(page, 'Publish');
  await told(page, 'Instagram needs a picture or a video.');
  // Facebook alone would have accepted the post. Nothing is stored for it either, so the check
  // comes before the first network is served.
  expect(posts.count(company.context)).toBe(0);
  await press(page, 'Add by URL');
  await page.locator('.overlay-question').getByRole('textbox').fill('https://picha.example/ofa.png');
  await agree(page);
  await press(page, 'Publish');
  await told(page, 'Scheduled 2 posts');

  await page.goto('/social-media/?tab=calendar');
  await press(page, 'View');
  await press(topDialog(page), 'Edit');
  await press(topDialog(page), 'Remove ofa.png');
  await press(topDialog(page), 'Save');
  await expect(topDialog(page)).toContainText('Instagram needs a picture or a video.');
  // The refused edit has to leave both posts as they were, Facebook's included, and not strip the
  // picture from one of them.
  expect(posts.list(company.context).map(({ mediaUrls }) => mediaUrls?.length)).toEqual([1, 1]);

  await page.goto('/social-media/?tab=compose');
  await page.getByLabel('Caption').fill('Baadaye');
  // A draft may still lack its picture, so one is kept for each network. The rule comes back when
  // such a draft is published.
  await press(page, 'Save Draft');
  await told(page, '2 drafts saved');
  await page.goto('/social-media/?tab=overview');
  await press(page.getByRole('row', { name: 'Baadaye Instagram' }), 'View');
  await press(topDialog(page), 'Publish');
  await told(page, 'Not published — Instagram needs a picture or a video.');
  // The draft that could not be published is still a draft, and so is its Facebook counterpart.
  expect(posts.count(company.context, { status: 'draft' })).toBe(2);
});

test('whether a stored file is a video is for the network to say', async ({ page, company }) => {
  const [account] = grantAccounts(company.context, 'tiktok');
  // The address has no file extension, so the page cannot tell from it whether this is a video.
  posts.insert(company.context, {
    connectionId: account?.connectionId ?? '',
    provider: 'tiktok',
    body: 'Ofa',
    status: 'draft',
    mediaUrls: ['https://video.example/7f3a'],
  });
  // The browser answers in place of the server, so the toast shows that the page sent the post on
  // and did not refuse it by itself.
  await page.route('**/queue', (route) => route.fulfill({ json: { status: 'published' } }));
  await page.goto('/social-media/?tab=overview');
  await press(page.getByRole('row', { name: 'Ofa' }), 'View');
  await press(topDialog(page), 'Publish');
  await told(page, 'Post published');
});

test('a channel group ticks its accounts, and follows to another device', async ({ page, company }) => {
  grantAccounts(company.context, 'facebook');
  await page.goto('/social-media/?action=smOpenPublishModal');
  await press(page, 'Channel groups');
  await press(page, 'New group');
  await page.getByLabel('Group name').fill('Ofa');
  await topDialog(page)
    .getByRole('checkbox', { name: /Offers/ })
    .check();
  await press(topDialog(page), 'Save');
  await expect(page.getByText('1 channel', { exact: true })).toBeVisible();

  // Removing the stored copy makes this browser like a new device, so the group has to come from
  // the server.
  await page.evaluate((key) => localStorage.removeItem(key), `vexla_sm_groups_${company.tenantId}`);
  await page.goto('/social-media/?action=smOpenPublishModal');
  await press(page, 'Channel groups');
  await press(page, 'Select');
  // The group holds one of the two granted pages, and choosing it ticks just that one.
  await expect(page.getByText('Show Profiles (1/2)')).toBeVisible();

  // With the preferences out of reach the page falls back on the copy kept by the device. Such a
  // group can still be selected, but not edited.
  await page.route('**/preferences?*', (route) => route.abort());
  await page.goto('/social-media/?action=smOpenPublishModal');
  await press(page, 'Channel groups');
  await expect(page.getByRole('button', { name: 'Edit', exact: true })).toBeDisabled();
  await press(page, 'Select');
  await expect(page.getByText('Show Profiles (1/2)')).toBeVisible();
});
