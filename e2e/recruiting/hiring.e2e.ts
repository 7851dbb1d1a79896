/*
 * Walks applicants from application to employment and checks the notices that tell the user what
 * is left to do. Jobs, candidates and offers are mostly seeded through the API, then moved on in
 * the page by arrow keys on the stage board or by buttons in the offer list. An offer has to be
 * marked as sent before it is accepted. Hiring links a candidate to an employee record that
 * outlives later moves on the board, so within a test the order of the steps decides which notice
 * appears.
 */
import { today } from '#contract/calendar-day.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import type { PayrollRun } from '#contract/hr-payroll/payroll-run.ts';
import type { Candidate } from '#contract/recruiting/candidate.ts';
import type { VideoConnection } from '#contract/recruiting/interview.ts';
import type { Offer } from '#contract/recruiting/offer.ts';
import { fromMenu, press, rowAction, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { applyTo, publishJob, sampleApplication } from '#server/recruiting/sample-postings.ts';

test('an applicant is interviewed, offered the job and hired once', async ({ page, company, server }) => {
  const job = await publishJob(company.api, { title: 'Cashier' });
  await applyTo(company.api, job, sampleApplication('Asha Juma'));
  await page.goto('/hr-payroll/?tab=rec-jobs');
  await page.getByRole('button', { name: /Cashier.*1 applicant/ }).click();

  // The arrow key moves the card one stage to the right. The message is awaited before the card is
  // looked for in its new region.
  await page.getByRole('region', { name: 'Applied' }).getByRole('listitem').press('ArrowRight');
  await expect(page.getByText('Moved to Screening')).toBeVisible();
  await page.getByRole('region', { name: 'Screening' }).getByText('Asha Juma').click();
  const drawer = page.getByRole('dialog', { name: 'Asha Juma' });
  await drawer.getByRole('button', { name: '4 of 5 stars' }).click();
  await expect(page.getByText('Rating saved')).toBeVisible();
  await drawer.getByRole('tab', { name: 'Application' }).click();
  // Not awaited yet: the wait must be in place before the click that starts the download.
  const download = page.waitForEvent('download');
  await drawer.getByRole('button', { name: 'Asha Juma CV.doc' }).click();
  expect((await download).suggestedFilename()).toBe('Asha Juma CV.doc');

  await fromMenu(drawer, 'Schedule interview');
  const interview = page.getByRole('dialog', { name: 'Schedule Interview' });
  // With no video service set up, the interview is planned on site, which needs a location
  // instead.
  await expect(interview).toContainText('Zoom is not set up by the administrator yet.');
  await interview.getByLabel('On site').check();
  await interview.getByLabel('Location').fill('Boardroom');
  // Day comes first, so this is 5 March. The message checked below spells the month out and would
  // expose a swap.
  await interview.getByPlaceholder('DD/MM/YYYY').fill('05/03/2031');
  await interview.getByRole('button', { name: 'Schedule' }).click();
  await expect(drawer).toBeVisible();
  await expect(page.getByText('Interview scheduled', { exact: true })).toBeVisible();
  // No time was entered, so 09:00 is what the form proposes. The outbox is read once the page has
  // confirmed the interview.
  expect(server.outbox().at(-1)?.text).toContain('5 Mar 2031, 09:00 EAT');

  await fromMenu(drawer, 'Create offer');
  await page.getByLabel('Base Salary').fill('900000');
  await page.getByRole('button', { name: 'Create Offer', exact: true }).click();
  // Creating the offer moves the applicant on the board without a further step.
  await expect(page.getByText('Moved to Offer')).toBeVisible();

  await page.goto('/hr-payroll/?tab=rec-offers');
  await expect(page.getByRole('row', { name: /Asha Juma/ })).toContainText('TZS 900,000');
  await page.getByRole('button', { name: 'Mark as sent' }).click();
  await page.getByRole('button', { name: 'Accept' }).click();
  await expect(page.getByText('Offer accepted → hired → employee created')).toBeVisible();
  // One entry in the list means exactly one employee, so accepting has not created a second.
  expect(await company.api.get('/api/hr-payroll/employees')).toMatchObject({ employees: [{ fullName: 'Asha Juma' }] });

  await page.goto('/hr-payroll/?tab=rec-jobs');
  // A single hire fills the job, as it has one opening.
  await expect(page.getByRole('button', { name: /Cashier/ })).toContainText(/Filled.*Openings 1\/1/);
});

test('whoever hires reads for which colleague the applicant was taken', async ({ page, company: { api } }) => {
  const HR = '/api/hr-payroll';
  const email = 'familia@juma.test';
  // The employee and both applicants share this e-mail address but not their names, so it is the
  // address that makes them count as the same person.
  await api.post(`${HR}/employees`, { fullName: 'Asha Juma', email, baseSalary: 500_000 });
  // The second opening leaves room for another hire after the first offer is accepted.
  const { requisitionId } = await publishJob(api, { title: 'Cashier', openings: 2 });
  const apply = (fullName: string) => api.post<Candidate>(`${HR}/candidates`, { requisitionId, fullName, email });
  const { candidateId } = await apply('Asha Mushi');
  const { offerId } = await api.post<Offer>(`${HR}/offers`, { candidateId, baseSalary: 900_000 });
  await api.post(`${HR}/offers/${offerId}/status`, { status: 'sent' });
  const told = page.getByRole('alertdialog');

  await page.goto('/hr-payroll/?tab=rec-offers');
  await page.getByRole('button', { name: 'Accept' }).click();
  await expect(told).toContainText(/Asha Mushi was taken for your employee “Asha Juma .*“Add Employee”/);
  // The notice has to be dismissed before the page can be used again.
  await told.getByRole('button').click();

  await apply('Asha Mbwana');
  await page.goto('/hr-payroll/?tab=rec-jobs');
  await page.getByRole('button', { name: /Cashier.*2 applicant/ }).click();
  // Found by its text and not by its region, so the locator keeps pointing at the card as it
  // changes stage.
  const card = page.getByRole('listitem').filter({ hasText: 'Asha Mbwana' });
  // Each stage is awaited before the next key press; pressing again in the middle of a move could
  // skip or lose a step. This applicant is hired on the board without an offer, and the same
  // notice must appear.
  for (const stage of ['Screening', 'Interview', 'Offer', 'Hired']) {
    await card.press('ArrowRight');
    await expect(page.getByRole('region', { name: stage }).getByText('Asha Mbwana')).toBeVisible();
  }
  await expect(told).toContainText('Asha Mbwana was taken for');
});

test('whoever recruits is told what they still have to do about the pay', async ({ page, company: { api } }) => {
  const HR = '/api/hr-payroll';
  await api.post(`${HR}/employees`, { fullName: 'Juma Ally', baseSalary: 500_000, hiredAt: '2026-01-01' });
  const march = await api.post<PayrollRun>(`${HR}/payroll-runs`, { month: '2026-03' });
  // Processing March is what makes a start date within that month a problem later.
  await api.post(`${HR}/payroll-runs/${march.payrollRunId}/process`);
  const { requisitionId } = await publishJob(api, { title: 'Cashier', openings: 2 });
  const { candidateId } = await api.post<Candidate>(`${HR}/candidates`, { requisitionId, fullName: 'Asha Juma' });

  // The order matters, since all three offers go to one candidate. The first creates the employee
  // from 16 March, inside the processed month. The second offers 1,100,000 to someone now employed
  // at 900,000, so the new pay has to be entered by hand. The third equals the first again, and
  // the $ demands that no further advice follows.
  for (const [terms, told] of [
    [
      { baseSalary: 900_000, startDate: '2026-03-16' },
      /employee created\. Payroll is already processed for March 2026/,
    ],
    [{ baseSalary: 1_100_000 }, /candidate hired\. Enter the new pay/],
    [{ baseSalary: 900_000, startDate: '2026-03-16' }, /candidate hired$/],
  ] as const) {
    const { offerId } = await api.post<Offer>(`${HR}/offers`, { candidateId, ...terms });
    await api.post(`${HR}/offers/${offerId}/status`, { status: 'sent' });
    // Loading the page anew clears the message of the previous round, so the text found belongs to
    // this offer.
    await page.goto('/hr-payroll/?tab=rec-offers');
    await page.getByRole('button', { name: 'Accept' }).click();
    await expect(page.getByText(told)).toBeVisible();
  }

  await page.goto('/hr-payroll/?tab=rec-jobs');
  await page.getByRole('button', { name: /Cashier.*1 applicant/ }).click();
  // Moving the card back does not end the employment, which is why the message warns that payroll
  // goes on.
  await page.getByRole('region', { name: 'Hired' }).getByRole('listitem').press('ArrowLeft');
  await expect(page.getByText(/Moved to Offer\. Payroll still pays them/)).toBeVisible();
  const { employees } = await api.get<{ employees: Employee[] }>(`${HR}/employees`);
  const asha = employees.find(({ fullName }) => fullName === 'Asha Juma');
  // Ends the employment through the API. The open page doesn't learn of it, hence the reload
  // before the card is moved again.
  await api.put(`${HR}/employees/${asha?.employeeId}`, { status: 'terminated', contractEndDate: today() });
  await page.reload();
  await page.getByRole('region', { name: 'Offer' }).getByRole('listitem').press('ArrowRight');
  // Returning to Hired does not restart the pay of somebody whose employment has ended, so the
  // user is told.
  await expect(page.getByText(/Moved to Hired\. To pay them again/)).toBeVisible();

  await page.goto('/hr-payroll/?tab=employees');
  await page
    .getByRole('row', { name: /Juma Ally/ })
    .getByRole('button', { name: 'View' })
    .click();
  await press(topDialog(page), 'Edit');
  const hireDate = page.getByRole('dialog').getByLabel('Hire Date');
  const missed = page.getByText(/already processed for March 2026/);
  // A start before March needs no warning, while 16 March falls inside the processed month and
  // does.
  await hireDate.fill('01/12/2025');
  // Leaving the field makes it take over the typed date.
  await hireDate.blur();
  // A check for something hidden passes at once, so the value is confirmed first.
  await expect(hireDate).toHaveValue('01/12/2025');
  await expect(missed).toBeHidden();
  await hireDate.fill('16/03/2026');
  await hireDate.blur();
  await expect(missed).toBeVisible();
});

test('emptied fields of a candidate and a visa are cleared', async ({ page, company }) => {
  const { requisitionId } = await publishJob(company.api, { title: 'Welder' });
  await company.api.post('/api/hr-payroll/candidates', { requisitionId, fullName: 'Ravi Shah', experienceYears: 6 });

  await page.goto('/hr-payroll/?tab=rec-candidates');
  await page.getByRole('button', { name: 'View profile' }).click();
  await page.getByRole('button', { name: 'Edit' }).click();
  await page.getByLabel('Experience (yrs)').clear();
  await page.getByRole('button', { name: 'Save Changes' }).click();
  await expect(page.getByText('Candidate updated')).toBeVisible();
  // The cleared number must be stored as null; a zero would claim no experience, and the old 6
  // would mean that the change was lost.
  expect(await company.api.get('/api/hr-payroll/candidates')).toMatchObject({
    candidates: [{ experienceYears: null }],
  });

  await page.goto('/hr-payroll/?tab=rec-visa');
  await page.getByRole('button', { name: 'Add Visa' }).click();
  await choose(page.getByLabel('Person'), 'Ravi Shah');
  // The country is typed as a code, and the row later shows its name.
  await page.getByLabel('Destination country').fill('tz');
  await page.getByLabel('Permit #').fill('WP-17');
  await page.getByLabel('Issue Date').fill('01/03/2026');
  // One day before the issue date of 01/03/2026, so the smallest possible error is refused. The
  // message names the issue date itself as the earliest allowed.
  await page.getByLabel('Expiry Date').fill('28/02/2026');
  // The page behind has a button of the same name, so the search is limited to the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Add Visa' }).click();
  await expect(page.getByText('Choose 01/03/2026 or later.')).toBeVisible();
  await page.getByLabel('Expiry Date').fill('28/02/2028');
  await page.getByRole('dialog').getByRole('button', { name: 'Add Visa' }).click();
  const row = page.getByRole('row', { name: /Ravi Shah/ });
  await expect(row).toContainText(/Tanzania.*WP-17/);

  await rowAction(row, 'Edit');
  await page.getByLabel('Permit #').clear();
  await page.getByRole('button', { name: 'Save Changes' }).click();
  await expect(row).not.toContainText('WP-17');
});

test('an offer starts from what the candidate who was picked last expects', async ({ page, company }) => {
  const { requisitionId } = await publishJob(company.api, { title: 'Welder' });
  // The two expectations differ so that the stored salary reveals whose was used.
  for (const [fullName, expectedSalary] of [
    ['Ravi Shah', 900_000],
    ['Neema Kessy', 600_000],
  ] as const) {
    await company.api.post('/api/hr-payroll/candidates', { requisitionId, fullName, expectedSalary });
  }
  await page.goto('/hr-payroll/?tab=rec-offers');
  await page.getByRole('button', { name: 'Create Offer' }).first().click();
  const offer = page.getByRole('dialog', { name: 'Create Offer' });
  await choose(offer.getByLabel('Candidate'), 'Ravi Shah');
  // The second choice must replace the 900,000 filled in by the first. The salary is never typed,
  // so 600,000 can only come from this candidate.
  await choose(offer.getByLabel('Candidate'), 'Neema Kessy');
  await offer.getByRole('button', { name: 'Create Offer' }).click();
  await expect(page.getByText('Offer created')).toBeVisible();
  expect(await company.api.get('/api/hr-payroll/offers')).toMatchObject({ offers: [{ baseSalary: 600_000 }] });
});

// The company fixture is named just to have it set up; its value is not used.
test('a video account shows as connected once its sign-in has ended', async ({ page, company: _signedIn, context }) => {
  const zoom: VideoConnection = {
    provider: 'zoom',
    configured: true,
    connected: false,
    accountEmail: 'hr@azania.test',
  };
  // The reply is built from the zoom object on each request, so changing that object later changes
  // what the page reads next.
  await page.route('**/video/connections*', (route) => route.fulfill({ json: { connections: [zoom] } }));
  await page.route('**/zoom/start*', (route) =>
    route.fulfill({ json: { authorizationUrl: 'https://video.test/allow' } }),
  );
  // Registered on the context because the sign-in address may open in another page, which
  // page.route would not cover. Visiting it flips the shared object to connected.
  await context.route('https://video.test/allow', (route) => {
    zoom.connected = true;
    return route.fulfill({ body: 'Allowed' });
  });

  await page.goto('/hr-payroll/?tab=rec-connections');
  // This provider is missing from the faked connections and its start is not intercepted, so the
  // refusal comes from the server.
  await page.getByRole('button', { name: 'Connect Google Meet' }).click();
  await expect(page.getByText(/Could not start sign-in \(Google Meet is not configured/)).toBeVisible();
  await page.getByRole('button', { name: 'Connect Zoom' }).click();
  // The page has to read the connections again after the sign-in, since its first reading said not
  // connected.
  await expect(page.getByText('✓ Connected as hr@azania.test.')).toBeVisible();
});
