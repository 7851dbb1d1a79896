/*
 * Tests the team chat as its members see it, often with two of them at once: the test's own page
 * and a second browser context that a helper signs in. Small locators find a conversation in the
 * rail or a message in the main list, and the tests act through them. Several tests intercept the
 * chat's requests to hold, fail or refuse them, and then look at what the page keeps: drafts,
 * unsent messages and local storage.
 */
import type { Browser, Page } from '@playwright/test';
import { fromMenu, openTab, press, rowAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { storeSession } from '#e2e/harness/sign-in.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { hireWithLogin } from '#server/hr-payroll/testing/staff.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

const CHAT = '/teamwork/?tab=chat';

const railRow = (page: Page, name: string) => page.locator('.chat-row', { hasText: name });
/**
 * Looks in the main message list only, so a reply that shows just in the thread panel is not found
 * here. One test relies on that.
 */
const messageOf = (page: Page, text: string) => page.locator('#vxChatMsgs .message', { hasText: text });
const openRow = (page: Page, name: string) => railRow(page, name).locator('.chat-row-opener').click();

/**
 * Fills the box in one go, which suits plain text. Mentions and tags are typed key by key in the
 * tests instead, since their suggestions follow the typing.
 */
async function write(page: Page, text: string, box = '#vxChatComposerInput') {
  await page.locator(box).fill(text);
  await page.locator(box).press('Enter');
}

/**
 * Opens the chat for another member in a context of its own, so that cookies and local storage are
 * not shared with the test's page. The session is stored before the page loads, and the wait for
 * "general" means that the rail is filled when the caller goes on. The caller closes the context.
 */
async function elsewhere(browser: Browser, origin: string, member: SignedIn, viewport?: typeof PHONE): Promise<Page> {
  const context = await browser.newContext(viewport && { viewport });
  await storeSession(context, origin, member);
  const page = await context.newPage();
  await page.goto(origin + CHAT);
  await expect(railRow(page, 'general')).toBeVisible();
  return page;
}

test('a private channel reaches its members live, with threads and ticks', async ({
  page,
  company,
  browser,
  server,
}) => {
  // Juma has the chat open before the channel exists, and his page is not reloaded afterwards. The
  // channel and its unread count can therefore only reach him live.
  const juma = await elsewhere(browser, server.url, company.addMember({ moduleAccess: ['teamwork'] }), PHONE);
  await page.goto(CHAT);
  // A ratio of 1 asks for the whole shell to be within the window, with nothing to scroll to.
  await expect(page.locator('#vxChatShell')).toBeInViewport({ ratio: 1 });
  await press(page, 'New channel');
  // The name is untidy on purpose: " Sales  Team! " becomes "sales-team", without the outer
  // blanks, the capitals and the exclamation mark, and with one hyphen for the double space.
  await page.locator('#vxChanName').fill(' Sales  Team! ');
  await topDialog(page).getByText('Only the members you add.').click();
  await press(page, 'Create channel');
  await expect(toastOf(page)).toHaveText('Channel created (private)');

  await fromMenu(railRow(page, 'sales-team'), 'Manage members', 'Channel options');
  await press(page, '+ Add member');
  await topDialog(page).getByText('Juma Mrisho').click();
  await press(topDialog(page), 'Add');
  await expect(topDialog(page)).toContainText('Members (2)');
  await page.keyboard.press('Escape');

  // Typed as single keys so that the list of members opens. The first Enter takes Juma from that
  // list, and the second one, after the text, sends the message.
  await page.locator('#vxChatComposerInput').pressSequentially('@ju');
  await page.keyboard.press('Enter');
  await page.keyboard.type('prices go up **Monday**');
  await page.keyboard.press('Enter');
  await expect(railRow(juma, 'sales-team').locator('.chat-unread')).toHaveText('1');
  // Juma's page has received the message but he has not opened the channel, hence "Delivered". It
  // turns to "Seen" once he has opened it and replied.
  await expect(messageOf(page, '@Juma Mrisho prices go up Monday')).toContainText('Delivered');

  await openRow(juma, 'sales-team');
  await rowAction(messageOf(juma, 'Monday'), 'Reply in thread');
  await write(juma, 'Sawa', '#vxThreadInput');
  await expect(messageOf(page, 'Monday')).toContainText('Seen');
  await press(page, '1 reply');
  await expect(page.locator('.vx-thread')).toContainText('Sawa');
  // The reply belongs to the thread and must not show up among the channel's own messages as well.
  await expect(messageOf(page, 'Sawa')).toHaveCount(0);

  const outsider = company.addMember({ moduleAccess: ['teamwork'] });
  // Someone who is not a member gets 404, the same as for a channel that does not exist, so the
  // answer does not give away that there is one.
  expect((await outsider.api.send('GET', '/api/chat/conversations/c-sales-team/messages')).status).toBe(404);
  await juma.context().close();
});

test('a task assigned to an employee arrives, and is completed from its card', async ({
  page,
  company,
  browser,
  server,
}) => {
  const colleague = company.addMember({ moduleAccess: ['teamwork'] });
  // The employee record carries the colleague's email, which ties two ids to one person: the
  // member's own userId and the "u-" id used for the assignment below.
  const { employeeId } = await company.api.post<{ employeeId: string }>('/api/hr-payroll/employees', {
    fullName: 'Juma Mrisho',
    email: colleague.member.email,
    basicSalary: 600_000,
  });
  await company.api.post(`/api/hr-payroll/employees/${employeeId}/portal-login`, {});
  const task = { title: 'Count the cement', assignedToUserId: colleague.member.userId };
  const { taskId } = await company.api.post<{ taskId: string }>('/api/teamwork/tasks', task);

  await page.goto(CHAT);
  await expect(railRow(page, 'general')).toBeVisible();
  const assignment = {
    toUserId: `u-${employeeId}`,
    toUserName: 'Juma Mrisho',
    task: { id: taskId, title: task.title },
  };
  // The script goes in as a string and runs in the page, where VxChat is a global. JSON.stringify
  // makes the assignment a valid literal inside it. The rail has to be there first, so that the
  // chat has started.
  await page.evaluate(`VxChat.postTaskAssignment(${JSON.stringify(assignment)})`);

  const juma = await elsewhere(browser, server.url, colleague);
  await openRow(juma, 'Amina Hassan');
  await press(messageOf(juma, 'New task: Count the cement'), 'Mark done');
  await expect(toastOf(juma)).toHaveText('Task marked done');
  await expect(messageOf(juma, 'Count the cement')).toContainText('✔ Completed');
  await juma.goto(`${server.url}/employee-portal/`);
  await openTab(juma, 'Tasks');
  await expect(juma.getByRole('main')).toContainText(/Count the cement.*Completed/s);
  // The message went to the "u-" id while Juma signs in under his member id. The sender must still
  // see one conversation with him, not one for each id.
  await expect(railRow(page, 'Juma Mrisho')).toHaveCount(1);
  await juma.context().close();
});

test('a chat can be begun before the server has told who signs in, and keeps its draft', async ({ page, company }) => {
  await hireWithLogin(company);
  // Holds back the overview until the test resolves the promise, so the chat is begun and its
  // draft typed while the page still waits for that answer.
  const overview = Promise.withResolvers<void>();
  await page.route('**/chat/overview', async (route) => {
    await overview.promise;
    await route.fallback();
  });
  await page.goto(CHAT);
  await press(page, 'New chat');
  await topDialog(page).getByText('Asha Mrisho').click();
  await press(topDialog(page), 'Start chat');
  await page.locator('#vxChatComposerInput').fill('Habari');
  // The wait is set up before the request is let go, or a quick response could be missed.
  // finished() then waits for the body too, so Enter comes after the overview has arrived.
  const told = page.waitForResponse('**/chat/overview');
  overview.resolve();
  await (await told).finished();
  await page.locator('#vxChatComposerInput').press('Enter');
  await expect(messageOf(page, 'Habari').locator('[data-delivery="sent"]')).toBeVisible();
});

test('half a message waits for its author, and is gone once sent', async ({ page, company, signInAs }) => {
  const box = page.locator('#vxChatComposerInput');
  await page.goto(CHAT);
  await box.fill('Prices go up on');
  await page.reload();
  await expect(box).toHaveValue('Prices go up on');

  const colleague = company.addMember({ moduleAccess: ['teamwork'] });
  // The same browser now serves another member. The draft left in it must not appear in their box,
  // though it belongs to the same company.
  await signInAs(colleague);
  await page.goto(CHAT);
  await expect(box).toHaveValue('');
  await signInAs(company);
  await page.goto(CHAT);
  await box.fill('Prices go up on Monday');
  await box.press('Enter');
  // Waiting for "sent" before the reload makes sure that the message then comes back as a sent
  // one, and that the emptied box is not just a page caught halfway.
  await expect(messageOf(page, 'Monday').locator('[data-delivery="sent"]')).toBeVisible();
  await page.reload();
  await expect(messageOf(page, 'Monday')).toBeVisible();
  await expect(box).toHaveValue('');
});

test('a failed message says so, survives a reload and goes on retry; the next member sees none of it', async ({
  page,
  company,
}) => {
  // With times: 1 only the first request fails. The retry after the reload passes through to the
  // server.
  await page.route('**/api/chat/messages', (route) => route.fulfill({ status: 503, json: {} }), { times: 1 });
  await page.goto(CHAT);
  await write(page, 'Habari');
  await expect(messageOf(page, 'Habari')).toContainText('Not sent');
  await page.reload();
  await press(messageOf(page, 'Habari'), 'Retry');
  await expect(messageOf(page, 'Habari').locator('[data-delivery="sent"]')).toBeVisible();

  const keys = await page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('vexla-chat-')));
  // Without this check the next one would also pass on an empty list. Together they say that the
  // chat does store something, and that each of its keys ends with the tenant and the user it
  // belongs to.
  expect(keys.length).toBeGreaterThan(0);
  expect(keys.filter((key) => !key.endsWith(`:${company.tenantId}:${company.member.userId}`))).toEqual([]);
});

test('without a backend the chat says that messages stay here; tags, the switcher and the bot work', async ({
  page,
  company,
}) => {
  await company.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  // Every chat request is answered with 501, so the notice, the tag count and the switcher have to
  // work from what the page itself holds. The bot's answer must not depend on these paths either.
  await page.route('**/api/chat/**', (route) => route.fulfill({ status: 501, json: {} }));
  await page.goto(CHAT);
  await expect(page.getByText('Your messages stay on this device')).toBeVisible();

  await page.locator('#vxChatComposerInput').pressSequentially('#haraka');
  await page.keyboard.press('Tab');
  await page.keyboard.type('@ai what do we owe TRA?');
  await page.keyboard.press('Enter');
  await expect(messageOf(page, 'Sandbox answer')).toContainText('Vexla AI');

  await page.keyboard.press('Control+j');
  await page.locator('#vxQsInput').fill('hara');
  // "hara" is only part of the tag; it must be found all the same and counted once, for the one
  // message that bears it. Enter then opens the tag with that message.
  await expect(page.getByRole('option')).toContainText('Tag · 1 use');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog', { name: 'Tag: #haraka' })).toContainText('what do we owe TRA?');
});
