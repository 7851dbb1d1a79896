/*
 * Drives the public careers pages in a browser and checks the outcome on screen and through the
 * company's API. Jobs are published straight into the server before a page opens, so a test starts
 * from a known board. The application test is one long sequence: the form's state carries from
 * step to step, and the candidates listed at its end depend on the refused and interrupted
 * submissions before it. The later tests cover how a description is rendered, the filters, and the
 * two ways another site can show jobs: an embedded list and a script API.
 */
import { fileOf } from '#e2e/harness/fields.ts';
import { seriousAccessibilityFindings, sidewaysOverflow } from '#e2e/harness/screen-problems.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { publishJob } from '#server/recruiting/sample-postings.ts';

test('an application is checked, survives a refusal and a change of language, and becomes a candidate', async ({
  page,
  server,
}) => {
  const { api } = server.createCompany();
  const job = await publishJob(api, { title: 'Baker' });
  const posted: string[] = [];
  // Listening starts before the page loads, so no early POST is missed. The list is compared once,
  // without retrying, which is why that check comes after the error messages have appeared.
  page.on('request', (request) => request.method() === 'POST' && posted.push(request.url()));
  await page.goto(`/careers/jobs/${job.publicSlug}`);
  await page.getByRole('button', { name: 'Decline' }).click();
  const submit = page.getByRole('button', { name: 'Submit application' });

  await submit.click();
  await expect(page.getByText('This field is required')).toHaveCount(4);
  await expect(page.getByLabel('Full name')).toBeFocused();
  expect(posted).toEqual([]);

  await page.getByLabel('Full name').fill('Asha Juma');
  await page.getByLabel('Email').fill('asha@example.test');
  await page.reload();
  // Typed text comes back after a reload but a file choice cannot, so the applicant is told to
  // choose again. The notice shows here even though no file had been chosen yet.
  await expect(page.getByText('Please choose your files again.')).toBeVisible();
  await expect(page.getByLabel('Email')).toHaveValue('asha@example.test');
  await page.getByLabel('I consent').check();
  await page.getByLabel('Resume / CV').setInputFiles(fileOf('cv.exe', 'MZ'));
  await submit.click();
  await expect(page.getByText('This kind of file is not accepted')).toBeVisible();
  await page.getByLabel('Resume / CV').setInputFiles(fileOf('cv.pdf', '%PDF-1.4'));
  // A refused choice after an accepted one must not replace it. The form shows the error, yet the
  // application that finally arrives carries cv.pdf alone.
  await page.getByLabel('Resume / CV').setInputFiles(fileOf('cv.exe', 'MZ'));
  // An exact match is needed because a button name otherwise matches any part of a label, in
  // either case. The error already on screen has to change language too, and the typed name has to
  // stay.
  await page.getByRole('button', { name: 'SW', exact: true }).click();
  await expect(page.getByText('Aina hii ya faili haikubaliki')).toBeVisible();
  await expect(page.getByLabel('Jina kamili')).toHaveValue('Asha Juma');
  // The submit locator looks its button up by the English name at every click, so the page must be
  // back in English before it is used again.
  await page.getByRole('button', { name: 'EN', exact: true }).click();

  const setDeadline = (applicationDeadline: string) =>
    api.patch(`/api/hr-payroll/requisitions/${job.requisitionId}`, { applicationDeadline });
  // The deadline moves into the past while the form is already open, so the page learns of it from
  // the answer to its submission.
  await setDeadline('2020-01-01');
  await submit.click();
  await expect(page.getByRole('alert')).toHaveText('Applications for this job have closed.');

  await setDeadline('');
  // The request really reaches the server and is handled there, then the page is told that the
  // connection failed. The applicant sees an error although the application has been stored.
  await page.route('**/apply', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await submit.click();
  await expect(page.getByRole('alert')).toHaveText('We could not send your application. Please try again.');
  // Waiting for running handlers to finish ensures that the next submission goes to the server
  // untouched.
  await page.unrouteAll({ behavior: 'wait' });
  // A different name makes the retry distinguishable from the interrupted submission in the
  // candidate list.
  await page.getByLabel('Full name').fill('Asha Juma Said');
  await submit.click();
  await expect(page.getByRole('heading', { name: 'Application sent' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Apply now' })).toHaveCount(0);
  const files = [{ originalName: 'cv.pdf' }];
  // Array lengths must match here, so there are exactly two candidates, newest first: the retry as
  // Asha Juma Said, then the interrupted one as Asha Juma. The retry adds a candidate and does not
  // overwrite the earlier one.
  expect(await api.get('/api/hr-payroll/candidates')).toMatchObject({
    candidates: [{ fullName: 'Asha Juma Said', stage: 'applied', application: { files } }, { fullName: 'Asha Juma' }],
  });

  await page.getByRole('link', { name: 'View all jobs' }).click();
  await expect(page).toHaveURL('/careers/index.html');
});

test('a description keeps its words and safe links, and nothing that runs', async ({ page, server, faults }) => {
  // The browser reports a handler as it parses it, even in a document where nothing runs.
  faults.allow(/inline event handler/);
  // Browsers ignore leading spaces, letter case and a tab inside a scheme, so the first link would
  // count as a script address despite its spelling. The tel link is the one whose address should
  // survive, without its click handler.
  const descriptionHtml = `<font><img src=x onerror="alert(1)">Join us</font><style>p{}</style>
    <a href=" JaVa\tscript:alert(1)">one</a><a href="vbscript:x">two</a><a href="tel:+255700" onclick="x()">call</a>`;
  const job = await publishJob(server.createCompany().api, { title: 'Tailor', descriptionHtml });
  await page.goto(`/careers/job.html?slug=${job.publicSlug}`);

  const description = page.locator('.job-prose');
  // The text inside the font element stays while the style rule's text goes. The line break and
  // indent before the first link collapse to the single space in the expected text.
  await expect(description).toHaveText('Join us onetwocall');
  // No element other than a link may remain, which rules out the image, font and style elements
  // together.
  await expect(description.locator(':not(a), [onclick]')).toHaveCount(0);
  await expect(description.locator('[href]')).toHaveText(['call']);
  await expect(description.getByRole('link')).toHaveAttribute('rel', 'noopener nofollow');

  await page.goto('/careers/job.html?slug=gone');
  await expect(page).toHaveTitle('Job not found · Vexla Careers');
});

test('the board keeps its filters in the address, on a phone too', async ({ page, server }) => {
  const { api, tenantId } = server.createCompany({ company: { displayName: 'Moyo, Juma & Co' } });
  await publishJob(api, { title: 'Auditor', department: 'Audit', location: 'Mwanza' });
  await publishJob(api, { title: 'Tax Clerk', department: 'Tax', location: 'Mwanza', workplaceType: 'remote' });
  const titles = page.locator('#jobList h3');

  await page.goto(`/careers/?tenant=${tenantId}`);
  await page.getByRole('button', { name: 'Accept' }).click();
  // The newest job comes first: Tax Clerk was published after Auditor.
  await expect(titles).toHaveText(['Tax Clerk', 'Auditor']);
  await page.getByRole('checkbox', { name: 'Remote' }).check();
  await page.reload();
  await expect(titles).toHaveText(['Tax Clerk']);
  // Ticking the box added a history entry, so going back removes the filter and both jobs return.
  await page.goBack();
  await expect(titles).toHaveCount(2);
  expect(await seriousAccessibilityFindings(page)).toEqual([]);

  await page.setViewportSize(PHONE);
  await page.getByRole('button', { name: 'Filters' }).click();
  await page.getByRole('checkbox', { name: 'Audit' }).check();
  await page.getByRole('button', { name: 'Show results (1)' }).click();
  expect(await sidewaysOverflow(page)).toEqual([]);

  await page.getByRole('link', { name: 'Companies' }).click();
  // The button's name sums up the company's two jobs. Both are in Mwanza, so the place appears
  // once. The ampersand in the company name must read as plain text.
  await page.getByRole('button', { name: /Moyo, Juma & Co 2 roles · Mwanza/ }).click();
  await page.locator('#heroSearch').fill('audit');
  await titles.filter({ hasText: 'Auditor' }).click();
  await expect(page.getByRole('heading', { name: 'Similar roles' })).toBeVisible();
  expect([...(await sidewaysOverflow(page)), ...(await seriousAccessibilityFindings(page))]).toEqual([]);
});

test("a company's own site lists only its open jobs", async ({ page, server }) => {
  const { api, tenantId } = server.createCompany();
  // This job belongs to a second company and must stay out of the list below.
  await publishJob(server.createCompany().api, { title: 'Elsewhere' });
  await publishJob(api, { title: '<b>Mason</b>' });
  const { requisitionId } = await publishJob(api, { title: 'Painter' });

  // The same server under its other name is another origin, and its API paths carry no content policy.
  await page.goto(`${server.url.replace('127.0.0.1', 'localhost')}/api/public/jobs`);
  // Replacing the content keeps the origin of the address just visited, so the script loads from a
  // different origin, as on a company's own site. Calling this again builds a new document and
  // runs the script afresh.
  const showSite = () =>
    page.setContent(`<div id="vexla-jobs" class="vexla-jobs" data-tenant="${tenantId}" data-lang="SW"></div>
      <script src="${server.url}/careers/vexla-careers-embed.js"></script>`);

  await showSite();
  // A title containing tags must appear letter for letter, not as bold text.
  await expect(page.locator('.vx-name')).toHaveText(['Painter', '<b>Mason</b>']);
  await expect(page.getByRole('heading')).toHaveText('Nafasi za kazi');

  const { candidateId } = await api.post<{ candidateId: string }>('/api/hr-payroll/candidates', {
    requisitionId,
    fullName: 'Juma Ali',
  });
  // Hiring someone for the Painter job is the one change between the two renderings, and it takes
  // that job off the list.
  await api.post(`/api/hr-payroll/candidates/${candidateId}/stage`, { stage: 'hired' });
  await showSite();
  await expect(page.locator('.vx-name')).toHaveText(['<b>Mason</b>']);
});

test("a script of the site's host lists the jobs with their pay, and hears of a failure", async ({ page, server }) => {
  const { api, tenantId } = server.createCompany();
  await publishJob(api, { title: 'Auditor', salaryMax: 800_000 });
  await page.goto('/careers/');
  // The script may define its global after the page has loaded, so calling it at once could fail.
  await page.waitForFunction(() => 'VexlaCareers' in globalThis);
  // The string is evaluated inside the page, and the promise it yields is awaited there before the
  // result comes back. With a maximum but no minimum salary, the pay reads as one figure.
  expect(
    await page.evaluate(
      `VexlaCareers.listJobs({ tenant: '${tenantId}' }).then((jobs) => jobs.map(VexlaCareers.fmtSalary))`,
    ),
  ).toEqual(['TZS 800,000/mo']);
  await expect(page.evaluate("VexlaCareers.getJob('gone')")).rejects.toThrow('not found');
});
