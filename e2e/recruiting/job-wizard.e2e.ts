/*
 * Drives the job wizard from an empty title to the public careers page, then covers lost replies,
 * edits to a published job and the form library. The wizard's steps come in a fixed order, and
 * continueTo waits for the next heading so that later lines can't act on the step being left.
 * expectRefusal makes one request fail just before a step is repeated, which tests both the
 * message and the recovery. Counts read from the API at the end show that the repeats left no
 * duplicates.
 */
import type { Locator, Page } from '@playwright/test';
import { fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { publishJob } from '#server/recruiting/sample-postings.ts';

const PIXEL = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
);

/**
 * The heading is that of the step being entered, not of the one being left. Its appearance also
 * means that the save made by Continue has gone through.
 */
async function continueTo(wizard: Locator, heading: string) {
  await wizard.getByRole('button', { name: 'Continue' }).click();
  await expect(wizard.getByRole('heading', { name: heading, exact: true })).toBeVisible();
}

/** The next request to this address is refused, and the wizard must say so and stay. */
async function expectRefusal(page: Page, address: string, button: string, message: string) {
  // The route disappears after one use, so repeating the action reaches the server. It catches
  // whichever matching request comes first, so the address must fit nothing else that the click
  // sends earlier.
  await page.route(address, (route) => route.fulfill({ status: 403, json: {} }), { times: 1 });
  await page.getByRole('button', { name: button, exact: true }).click();
  await expect(page.getByRole('dialog').getByRole('alert')).toContainText(message);
}

test('a job goes through the wizard onto the public board', async ({ page, company, browser, server }) => {
  await page.goto('/hr-payroll/');
  await page.getByRole('group', { name: 'HR mode' }).getByRole('button', { name: 'Jobs' }).click();
  await page.getByRole('main').getByRole('button', { name: 'New Job' }).click();
  const wizard = page.getByRole('dialog', { name: 'Create Job' });

  // An empty title has to keep the wizard on its first step.
  await wizard.getByRole('button', { name: 'Continue' }).click();
  await expect(wizard.getByText('A job title is required')).toBeVisible();
  await wizard.getByLabel('Title').fill('Accountant');
  // Typed key by key, unlike fill, so whatever the field does to its text while typing takes part
  // in the test.
  await wizard.getByLabel('Minimum').pressSequentially('800000');
  await wizard.getByLabel('Maximum').pressSequentially('1200000');
  await continueTo(wizard, 'Description');

  await wizard.getByRole('textbox', { name: 'About the role' }).fill('Keep our books.');
  await wizard.getByLabel('Requirements 1').fill('CPA (T)');
  // Enter opens the next requirement and moves the focus there, since the following text goes to
  // whatever has the focus.
  await page.keyboard.press('Enter');
  await page.keyboard.type('Three years of practice');
  await wizard.locator('[type=file]').setInputFiles(fileOf('office.png', PIXEL, 'image/png'));
  await expectRefusal(page, '**/requisitions/*', 'Continue', 'Could not save requirements');
  await continueTo(wizard, 'Hiring Stage');

  // Starting from Applying Period, Screening, Interview, Offering, Onboarding, this swaps the
  // second and third. Dragging the fourth onto the second then puts Offering ahead of Interview
  // and Screening, the order expected of the stored pipeline below.
  await wizard.getByRole('button', { name: 'Move down' }).nth(1).click();
  await wizard.getByTitle('Drag to reorder').nth(3).dragTo(wizard.getByTitle('Drag to reorder').nth(1));
  // Generating fails here, and the wizard must still let the user go on with the stages at hand.
  await wizard.getByRole('button', { name: 'Generate with AI' }).click();
  await expect(page.getByText('AI generation unavailable right now')).toBeVisible();
  await continueTo(wizard, 'Scorecard');

  // Holds the generated scorecard back until the user has typed a name, so the reply arrives late
  // on purpose.
  const late = Promise.withResolvers<void>();
  const json = { name: 'Generated', criteria: [{ label: 'Honesty', weight: 100 }] };
  await page.route('**/generate-scorecard', (route) => late.promise.then(() => route.fulfill({ json })));
  await wizard.getByRole('button', { name: 'Generate with AI' }).click();
  await wizard.getByLabel('Scorecard name').fill('Our own');
  late.resolve();
  // The criterion shows that the late reply has been applied. Without that wait, the check of the
  // name could pass before anything had a chance to overwrite it.
  await expect(wizard.getByLabel('Criterion').first()).toHaveValue('Honesty');
  await expect(wizard.getByLabel('Scorecard name')).toHaveValue('Our own');
  // The scorecard itself is stored before attaching it is refused, so the repeat has to reuse it.
  await expectRefusal(page, '**/scorecard', 'Continue', 'Scorecard saved but not attached');
  await continueTo(wizard, 'Application Form');

  await wizard.getByRole('button', { name: 'Add field' }).click();
  await page.getByRole('menuitem', { name: 'Yes / No' }).click();
  await wizard.getByLabel('Label').fill('Can you start in January?');
  await expect(wizard.locator('#wz-form-preview')).toContainText('Can you start in January?');
  // Refused once so that publishing runs twice over the same application form.
  await expectRefusal(page, '**/requisitions/*', 'Publish', 'Publish failed');
  await wizard.getByRole('button', { name: 'Publish' }).click();
  await expect(wizard.getByText('Job published!')).toBeVisible();

  // One form in version 1 and a single scorecard: the repeated steps added neither a copy nor a
  // new version.
  expect(await company.api.get('/api/hr-payroll/application-forms')).toMatchObject({ forms: [{ version: 1 }] });
  expect(await company.api.get('/api/hr-payroll/scorecards')).toMatchObject({ scorecards: [{}] });
  const stages = ['Applying Period', 'Offering', 'Interview', 'Screening', 'Onboarding'].map((name) => ({ name }));
  expect(await company.api.get('/api/hr-payroll/pipelines')).toMatchObject({ pipelines: [{ stages }] });

  // A page opened from the browser gets a context of its own, so the visitor carries no sign-in.
  const visitor = await browser.newPage();
  await visitor.goto(`${server.url}/careers/`);
  await visitor.locator('#jobList a', { hasText: 'TZS 800,000 – 1,200,000/mo' }).click();
  // Following the job from the public list must lead to the very address that the wizard hands
  // out.
  await expect(visitor).toHaveURL(await wizard.getByLabel('Public link').inputValue());
  await expect(visitor.getByRole('article')).toContainText(/Keep our books.*CPA \(T\).*Three years of practice/);
  await expect(visitor.locator('.job-cover')).toBeVisible();
  await expect(visitor.getByRole('group', { name: 'Can you start in January?' })).toBeVisible();
  await visitor.close();

  // The address names no mode, so the recruiting view must have been remembered from the switch at
  // the start.
  await page.goto('/hr-payroll/');
  await expect(page.getByRole('heading', { name: 'Recruiting' })).toBeVisible();
});

test('a title that is corrected after a lost reply is stored before the wizard goes on', async ({ page, company }) => {
  await page.goto('/hr-payroll/?tab=rec-jobs');
  await page.getByRole('main').getByRole('button', { name: 'New Job' }).first().click();
  const wizard = page.getByRole('dialog', { name: 'Create Job' });
  await wizard.getByLabel('Title').fill('Accountant');
  // The request is carried out on the server, but its reply is thrown away. The job therefore
  // exists while the wizard reports a network error. Other methods pass through untouched.
  await page.route('**/requisitions*', async (route) => {
    if (route.request().method() !== 'POST') return route.fallback();
    await route.fetch();
    return route.abort();
  });
  await wizard.getByRole('button', { name: 'Continue' }).click();
  await expect(wizard.getByRole('alert')).toContainText('Network error');
  // Waits for handlers still running before removing them, so that the next attempt gets its
  // reply.
  await page.unrouteAll({ behavior: 'wait' });
  await wizard.getByLabel('Title').fill('Cashier');
  await wizard.getByRole('button', { name: 'Continue' }).click();
  // This attempt discovers the job from the lost reply and says so instead of moving on. It takes
  // another Continue to reach the next step.
  await expect(page.locator('.toast')).toContainText('Your earlier save went through');
  await continueTo(wizard, 'Description');
  const { requisitions } = await company.api.get<{ requisitions: object[] }>('/api/hr-payroll/requisitions');
  // A single job with the corrected title: the retry neither created a second one nor kept the old
  // name.
  expect(requisitions).toMatchObject([{ title: 'Cashier' }]);
});

test('a removed salary leaves the public page, an unsaved description stays, and a refused status is no success', async ({
  page,
  company,
}) => {
  const job = await publishJob(company.api, { title: 'Storekeeper', salaryMin: 500_000 });
  await page.goto(`/hr-payroll/?tab=rec-jobs&job=${job.requisitionId}`);

  await page.getByRole('button', { name: 'Edit posting' }).click();
  await page.getByLabel('Minimum').clear();
  await continueTo(page.getByRole('dialog'), 'Description');
  // The step has changed, so the save is done. The public copy must hold null, as any number would
  // still be shown as a salary.
  expect(await company.api.get(`/api/public/jobs/${job.publicSlug}`)).toMatchObject({ job: { salaryMin: null } });
  const description = page.getByRole('textbox', { name: 'About the role' });
  await description.fill('Count the goods.');
  // Going back does not store the text, so the wizard itself has to keep it until the step is
  // entered again.
  await page.getByRole('dialog').getByRole('button', { name: 'Back', exact: true }).click();
  await continueTo(page.getByRole('dialog'), 'Description');
  await expect(description).toHaveText('Count the goods.');
  await continueTo(page.getByRole('dialog'), 'Hiring Stage');
  // Leaving the step forwards is what stores the description, so only now can the public page
  // contain it.
  expect(await company.api.get(`/api/public/jobs/${job.publicSlug}`)).toMatchObject({
    job: { descriptionHtml: expect.stringContaining('Count the goods.') },
  });
  await page.getByRole('button', { name: 'Close dialog' }).click();

  await page.getByRole('tab', { name: 'Information' }).click();
  await page.getByRole('button', { name: 'Edit Job' }).click();
  await page.getByRole('combobox', { name: 'Status' }).click();
  await page.getByRole('option', { name: 'On hold' }).click();
  // The status travels in a request of its own. Here the other changes are saved and the status
  // alone is refused, and the message must tell the two apart.
  await expectRefusal(page, '**/status', 'Save Changes', 'but not the status');
  // The alert was awaited just before, so a success message would have had its chance to appear.
  await expect(page.getByText('Job updated')).toBeHidden();
});

test('the library edits a stored form and copies it', async ({ page, company }) => {
  await publishJob(company.api, { title: 'Cook' });
  await page.goto('/hr-payroll/?tab=rec-forms');

  await page.getByRole('button', { name: 'Edit' }).click();
  // Removes the fifth field, since nth counts from zero. Five remain, so the stored form had six.
  await page.getByRole('button', { name: 'Delete field' }).nth(4).click();
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  // Saving a form that is in use makes version 2 and keeps it published for the job.
  await expect(page.getByRole('article')).toContainText(/Published.*5 fields · v2 · Cook/);

  await page.getByRole('button', { name: 'Duplicate' }).click();
  // The copy takes over the five fields but starts again as a draft in version 1.
  await expect(page.getByRole('article', { name: 'Apply — Cook (copy)' })).toContainText(/Draft.*5 fields · v1/);
});
