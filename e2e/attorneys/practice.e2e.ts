/*
 * Tests the parts of the practice that reach people outside it, such as reports, the partner
 * portal, the public shop, the website and the blog, along with roles and the activity log. Much
 * of it turns on timing: replies are held on promises, cut off or overtaken by a second change.
 * What was typed or changed meanwhile has to survive. Handlers that wait on a variable called
 * written read it anew for each request, so a fresh promise must be assigned before the request it
 * is meant to hold. Setup mostly goes through the API, and results are read from the page, the API
 * or the outbox.
 */
import type { FirmClient } from '#contract/attorneys/firm.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import type { ReferralPartner } from '#contract/attorneys/referral.ts';
import { press, rowAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { downloadedText } from '#e2e/harness/downloads.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';

const AT = '/api/attorneys';

// One activity goes from a draft to a saved log, then into a report, then out by e-mail. The
// counts in the report and the single message at the end depend on all the steps before.
test('a half-typed log survives a reload, and counts in the report that is e-mailed', async ({
  page,
  context,
  company,
}) => {
  const client = { displayName: 'Asha Mrisho', clientKind: 'person', email: 'asha@log.test' };
  const { clientId } = await company.api.post<{ clientId: string }>(`${AT}/clients`, client);
  await company.api.post(`${AT}/matters`, { title: 'Mrisho v Bahari', clientId });
  // The browser gives out a position only with this permission, and the one set below makes the
  // captured figures predictable.
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: -6.816064, longitude: 39.280336 });
  const drawer = page.locator('#attFieldDrawer');

  await page.goto('/attorneys/?tab=fieldlog&action=activity');
  await press(drawer, 'Fill details manually');
  await drawer.getByLabel('What was done').fill('Searched the land registry');
  // The reload must wait for this text, or it could come before the draft has been kept.
  await expect(drawer.getByText('Draft saved on this device')).toBeVisible();
  // Going to the same address again loads the page afresh, so whatever comes back was stored and
  // not merely held in memory.
  await page.goto('/attorneys/?tab=fieldlog&action=activity');
  await drawer.getByRole('tab', { name: 'Drafts' }).click();
  await press(drawer, 'Searched the land registry');
  await drawer.locator('input[type=file]').setInputFiles(fileOf('search.txt', 'No caveat'));
  await press(drawer, 'Save');
  // Files need a case to belong to. The save is refused and the form stays open, so the case can
  // still be chosen.
  await expect(drawer.getByText('Choose a case, or remove the files.')).toBeVisible();
  await drawer.getByRole('combobox', { name: 'Case' }).click();
  await page.getByRole('option', { name: /Mrisho v Bahari/ }).click();
  await press(drawer, 'Capture GPS');
  // Shown to five decimals: -6.816064 becomes -6.81606 and 39.280336 becomes 39.28034.
  await expect(drawer.getByText('GPS captured: -6.81606, 39.28034')).toBeVisible();
  await press(drawer, 'Save');
  await expect(toastOf(page)).toContainText('Activity logged');

  await page.goto('/attorneys/?tab=create-report&section=compose');
  await choose(page.getByRole('combobox', { name: 'Client' }), 'Asha Mrisho');
  await press(page, 'Generate report');
  // The one document is the file attached to the activity, and the one log entry is the activity
  // itself.
  await expect(topDialog(page)).toContainText('1 document');
  await expect(topDialog(page)).toContainText('1 log entry');
  await topDialog(page).getByLabel('Next steps').fill('File the defence.');
  await press(topDialog(page), 'Email');
  // The text just typed is not stored yet, and the report may not be mailed without it.
  await expect(toastOf(page)).toContainText('Save the text first');
  await press(topDialog(page), 'Save text');
  await expect(toastOf(page)).toContainText('Report text saved.');
  await press(topDialog(page), 'Email');
  await expect(page.getByRole('dialog')).toHaveCount(2);
  // The request does reach the server, but the browser is told that it failed. The report has gone
  // out and the page can't know it. With times set to 1, the next attempt passes untouched.
  await page.route('**/engagement-reports/*/send', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await topDialog(page).getByRole('button', { name: /^Send/ }).click();
  await press(topDialog(page), 'Close');
  await topDialog(page).getByLabel('Subject').fill('Your report');
  await topDialog(page).getByRole('button', { name: /^Send/ }).click();
  // The second try carries a new subject, but the first had already gone through. The user is told
  // so, and no second message is sent.
  await expect(topDialog(page).getByRole('alert')).toContainText('went through, without the changes');
  const received = company.context.outbox.messages().filter(({ to }) => to === client.email);
  // The list must match as a whole: one message to this client, with one attachment, in spite of
  // two attempts.
  expect(received.map(({ attachments }) => attachments)).toEqual([['legal-service-report-LSR-0001.pdf']]);
});

// Holds back the writing of a report twice. The first time something is typed meanwhile, the
// second time the user goes to another tab.
test('a client report that is written late leaves another’s texts, and whoever moved on, in peace', async ({
  page,
  company: { api },
}) => {
  const { clientId } = await api.post<FirmClient>(`${AT}/clients`, {
    displayName: 'Asha Mrisho',
    clientKind: 'person',
  });
  const { matterId } = await api.post<Matter>(`${AT}/matters`, { title: 'Mrisho v Bahari', clientId });
  await page.goto(`/attorneys/?tab=matter&id=${matterId}&section=activity`);
  await rowAction(topDialog(page), 'Client progress report');
  const drawer = topDialog(page);
  await press(drawer, 'Generate report');
  // The first report must be complete before the route is held, as its form is where the typing
  // happens.
  await drawer.getByLabel('Summary').waitFor();

  // Declared with let because the second half puts a new promise here. The route's handler looks
  // at the variable when a request comes in, so it needn't be registered again.
  let written = Promise.withResolvers<void>();
  await page.route('**/engagement-reports', async (route) => {
    await written.promise;
    await route.fallback();
  });
  const asked = page.waitForRequest('**/engagement-reports');
  await press(drawer, 'Generate report');
  // The text is typed only once the request is out, so that it falls in the time of waiting.
  await asked;
  await drawer.getByLabel('Summary').fill('We won.');
  written.resolve();
  // The new number shows that the late report has arrived. Only then does it mean something that
  // the typed summary is still there.
  await expect(drawer.getByText('LSR-0002')).toBeVisible();
  await expect(drawer.getByLabel('Summary')).toHaveValue('We won.');

  // Without a new promise the next request would pass straight through, as the old one is already
  // settled.
  written = Promise.withResolvers<void>();
  await page.goto('/attorneys/?tab=create-report&section=compose');
  await choose(page.getByRole('combobox', { name: 'Client' }), 'Asha Mrisho');
  await press(page, 'Generate report');
  await page.getByRole('tab', { name: 'Overview' }).click();
  written.resolve();
  await expect(toastOf(page)).toContainText('Draft report ready.');
  // Checked after the message that the report is ready. It may announce itself but must not open
  // over the tab the user went to.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByRole('tab', { name: 'Overview' })).toHaveAttribute('aria-selected', 'true');
});

// Two partners with a referral each share one browser tab, so anything kept from the first visit
// would show up in the second.
test('a partner sees its own referral alone, even in a tab that showed another’s, until its token is rotated', async ({
  page,
  company: { api },
}) => {
  for (const firmName of ['Amani Advocates', 'Baraka Legal']) {
    const { partnerId } = await api.post<ReferralPartner>(`${AT}/referral-partners`, { firmName, notes: 'Pays late' });
    await api.post(`${AT}/referrals`, {
      partnerId,
      direction: 'out',
      status: 'sent',
      subject: `Appeal for ${firmName}`,
    });
  }
  // Relies on the list coming back with Amani first and Baraka second, which the texts checked
  // below confirm.
  const [partner, other] = (await api.get<{ partners: ReferralPartner[] }>(`${AT}/referral-partners`)).partners;
  await page.goto(`/attorneys/partner-portal/?token=${other?.portalToken}`);
  await expect(page.getByText('Appeal for Baraka Legal')).toBeVisible();
  await page.goto(`/attorneys/partner-portal/?token=${partner?.portalToken}`);
  await expect(page.getByText('Appeal for Amani Advocates')).toBeVisible();
  // Looks for the other partner's name and for the firm's private note, neither of which this
  // partner may see.
  await expect(page.locator('body')).not.toContainText(/Baraka|Pays late/);
  await page.route('**/partner-portal/session*', (route) => route.abort());
  // Opened without a token: the tab has to remember the last one. The failed request must not make
  // it forget, since Retry brings the referral back.
  await page.goto('/attorneys/partner-portal/');
  await expect(page.getByText('Network error')).toBeVisible();
  await page.unroute('**/partner-portal/session*');
  await press(page, 'Retry');
  await expect(page.getByText('Appeal for Amani Advocates')).toBeVisible();
  await page.goto(`/attorneys/partner-portal/?token=${partner?.portalToken}`);
  // The token is changed while the page that uses it is open, so the reload sends one that no
  // longer counts.
  await api.post(`${AT}/referral-partners/${partner?.partnerId}/rotate-token`, {});
  await page.reload();
  await expect(page.getByText('This link is no longer valid.')).toBeVisible();
  await page.goto(`/attorneys/partner-portal/?token=${other?.portalToken}`);
  await press(page, 'Sign Out');
  // After signing out, the page asks for the link again instead of using the one it had.
  await expect(page.getByText('Open the link that the firm sent you.')).toBeVisible();
});

// A template is put on sale first, then bought by a visitor. A second order is left unpaid to see
// that both are kept apart.
test('a visitor answers, pays and downloads a document', async ({ page, company: { api, context } }) => {
  const credentials = { appName: 'Firm', clientId: 'sandbox-client', clientSecret: 'sandbox-secret' };
  await api.post('/api/payments/gateways/credentials', { provider: 'azampay', mode: 'sandbox', credentials });
  await api.post('/api/payments/gateways/credentials/verify', { provider: 'azampay' });
  await page.goto('/attorneys/?tab=diy&section=templates');
  await page.getByRole('button', { name: 'Add template' }).first().click();
  await topDialog(page).getByLabel('Title').fill('Lease');
  await topDialog(page).getByLabel('Price').fill('50000');
  await press(topDialog(page), 'Save');
  await expect(toastOf(page)).toContainText('Template saved');

  await page.goto(`/attorneys/public/?tenantId=${context.tenantId}`);
  // Each key is the label of a field and each value what is typed there, so order can fill the
  // form in one loop.
  const typed = {
    'Party name': 'Zuhura',
    Details: 'Plot 9',
    'Your name': 'Juma',
    Email: 'juma@example.com',
    'Mobile number': '0712345678',
  };
  const payNow = page.getByRole('button', { name: /^Pay now/ });
  // Goes from the list of documents to one that is ready to be paid for. It is called twice and
  // must start where Buy can be seen, which is why All documents is pressed before the second
  // call.
  async function order() {
    await press(page, 'Buy');
    for (const [label, text] of Object.entries(typed)) await page.getByLabel(label).fill(text);
    await page.getByRole('checkbox').check();
    await press(page, 'Prepare my document');
    await expect(payNow).toBeVisible();
  }
  await order();
  await payNow.click();
  await press(page, 'Pay');
  // The name typed in the form has to be in the text of the downloaded file, which shows that the
  // template was filled in.
  expect(await downloadedText(page, () => page.getByRole('link', { name: 'Download PDF' }).click())).toContain(
    'Zuhura',
  );

  await press(page, 'All documents');
  // The visitor has no account in this flow, so the paid document must be found again after a
  // reload.
  await page.reload();
  await press(page, 'Open my document');
  await expect(page.getByRole('link', { name: 'Download PDF' })).toBeVisible();
  await press(page, 'All documents');
  await expect(page.getByText('Your paid document is ready to download.')).toBeVisible();
  // Going back must return to the document itself, so moving between list and document has to
  // leave steps in the browser's history.
  await page.goBack();
  await expect(page.getByRole('link', { name: 'Download PDF' })).toBeVisible();

  await press(page, 'All documents');
  await order();
  await press(page, 'All documents');
  await page.reload();
  await expect(page.getByText('Your document is prepared and awaits payment.')).toBeVisible();
  // The unpaid order is newer but must not push out the paid one: both notices stand side by side.
  await expect(page.getByText('Your paid document is ready to download.')).toBeVisible();
});

test('a failed Publish leaves the site a draft, and a post and a role are saved', async ({
  page,
  company: { api },
}) => {
  await page.goto('/attorneys/?tab=website');
  // Fails the change alone. Reads of the same address go on to the server, so the page still
  // loads.
  await page.route('**/api/attorneys/public-sites', (route) =>
    route.request().method() === 'PATCH'
      ? route.fulfill({ status: 400, json: { message: 'Not now' } })
      : route.fallback(),
  );
  await press(page, 'Publish');
  await expect(page.getByText('Not now')).toBeVisible();
  await page.unroute('**/api/attorneys/public-sites');
  await press(page, 'Save & Apply');
  await expect(page.frameLocator('.site-preview').getByRole('link', { name: 'Legal shop' })).toBeVisible();
  // The save after the failed Publish succeeds, and it must not carry along the published state
  // that was refused.
  expect(await api.get(`${AT}/public-sites`)).toMatchObject({ site: { status: 'draft' } });

  await page.goto('/attorneys/?tab=blog');
  await page.getByRole('button', { name: 'New post' }).first().click();
  await topDialog(page)
    .getByRole('textbox', { name: /^Title/ })
    .first()
    .fill('Haki za Mpangaji 2024!');
  await topDialog(page).getByRole('textbox', { name: 'Article' }).fill('Karibu');
  await press(topDialog(page), 'Publish');
  // The address is made from the title: small letters, hyphens for spaces, and the exclamation
  // mark dropped.
  await expect(topDialog(page).getByLabel('Web address')).toHaveValue('haki-za-mpangaji-2024');

  await page.goto('/attorneys/?action=roles');
  await press(topDialog(page), 'Create role');
  await choose(page.getByRole('combobox', { name: 'Start from' }), 'Paralegal');
  await press(topDialog(page), 'Save');
  await topDialog(page)
    .getByRole('button', { name: /^Delete Paralegal/ })
    .click();
  await expect(page.getByRole('alertdialog')).toContainText('Whoever holds it loses its screens.');
  // Cancelling must leave the role in place, since the next step opens it.
  await press(page, 'Cancel');
  await topDialog(page)
    .getByRole('button', { name: /Paralegal.*Custom role/ })
    .click();
  await expect(page.getByText('testing, you keep admin rights')).toBeVisible();
});

// Two changes meet in one role: the form adds a description while the API takes a permission away.
// The result must hold both.
test('a right that was taken from a role while its form was open stays away', async ({ page, company: { api } }) => {
  const clerk = { key: 'att_role_clerk', label: 'Clerk', permissions: ['matters.write', 'billing.write'] };
  await api.patch(`${AT}/settings`, { customRoles: [clerk] });
  await page.goto('/attorneys/?action=roles');
  await press(page.getByRole('listitem').filter({ hasText: 'Clerk' }), 'Edit');
  await topDialog(page).getByLabel('Description').fill('Front desk');
  // The form was opened with both permissions and still has them. If it sent back everything it
  // held, billing.write would return.
  await api.patch(`${AT}/settings`, { customRoles: [{ ...clerk, permissions: ['matters.write'] }] });
  await press(topDialog(page), 'Save');
  await expect(toastOf(page)).toContainText('What somebody else changed meanwhile was kept.');
  // The description comes from the form and the permissions from the server, as the form had
  // changed only the former.
  expect(await api.get(`${AT}/settings`)).toMatchObject({
    customRoles: [{ description: 'Front desk', permissions: ['matters.write'] }],
  });
});

// Asks the AI for one sentence of a post and then for a site design, and types elsewhere before
// each answer is released.
test('the AI answers late where it was asked, and nothing typed meanwhile is lost', async ({
  page,
  company: _company,
}) => {
  let written = Promise.withResolvers<void>();
  await page.route('**/api/attorneys/blog-posts/generate', async (route) => {
    await written.promise;
    await route.fulfill({ json: { draft: { bodyHtml: 'Tenants pay.' } } });
  });
  await page.goto('/attorneys/?tab=blog');
  await page.getByRole('button', { name: 'New post' }).first().click();
  const composer = topDialog(page);
  const article = composer.getByRole('textbox', { name: 'Article' });
  await article.fill('tenants pay. they stay.');
  await article.press('Control+Home');
  // One key press for each of the 12 characters selects the first sentence, so that the AI is
  // asked about that part alone.
  for (const _letter of 'tenants pay.') await article.press('Shift+ArrowRight');
  await press(composer, 'AI writer');
  const asked = page.waitForRequest('**/api/attorneys/blog-posts/generate');
  await press(composer, 'Improve');
  await asked;
  // Moves to the end and drops the selection, so the answer must find its place without it.
  await article.press('Control+End');
  await article.pressSequentially(' rents rise.');
  await composer.getByLabel('Author').fill('Asha');
  written.resolve();
  // The first sentence alone gets its capital letter. The second is untouched, and the one added
  // during the wait is still at the end.
  await expect(article).toHaveText('Tenants pay. they stay. rents rise.');
  await expect(composer.getByLabel('Author')).toHaveValue('Asha');
  // The answer changes the article, but the cursor must stay in the field where the user is
  // typing.
  await expect(composer.getByLabel('Author')).toBeFocused();

  // A new gate for the second request, as the first is already open.
  written = Promise.withResolvers<void>();
  await page.route('**/api/attorneys/firm-site-templates/design', async (route) => {
    await written.promise;
    await route.fulfill({ json: { website: { tagline: 'We win', phone: '0754000111' } } });
  });
  await page.goto('/attorneys/?tab=website');
  for (const group of ['AI customize', 'Identity']) await page.locator('summary').filter({ hasText: group }).click();
  await press(page, 'Customize with AI');
  await page.getByLabel('Tagline', { exact: true }).fill('We listen');
  written.resolve();
  // The phone was not typed, so it shows that the design has arrived. The tagline is compared
  // after that, and the typed one wins over the AI's.
  await expect(page.getByLabel('Phone')).toHaveValue('0754000111');
  await expect(page.getByLabel('Tagline', { exact: true })).toHaveValue('We listen');
});

// The upload of a picture is held while a name is typed into the same entry. The reply may fill in
// the picture and nothing else.
test('a picture that arrives late leaves what was typed meanwhile', async ({ page, company: _company }) => {
  const stored = Promise.withResolvers<void>();
  await page.route('**/api/attorneys/firm-site-assets', async (route) => {
    await stored.promise;
    await route.fulfill({ json: { url: '/late.png' } });
  });
  await page.goto('/attorneys/?tab=website');
  await page.getByText('Content libraries').click();
  await press(page.getByRole('listitem').filter({ hasText: 'Testimonials' }), 'Edit');
  const entries = topDialog(page);
  await press(entries, 'Add');
  await entries.getByText('1. New entry').click();
  // Set up before the file is chosen, because choosing it starts the upload.
  const sent = page.waitForRequest('**/api/attorneys/firm-site-assets');
  await entries.locator('input[type=file]').setInputFiles(fileOf('asha.png', 'A face', 'image/png'));
  await sent;
  await entries.getByLabel('Name').fill('Asha Mrisho');
  stored.resolve();
  // Waits for the late address to be filled in, so the check on the name comes after the change
  // that could have overwritten it.
  await expect(entries.getByLabel('Picture')).toHaveValue('/late.png');
  await expect(entries.getByLabel('Name')).toHaveValue('Asha Mrisho');
});
