/*
 * Follows the smaller staff tools through the browser: time, help desk cases, benefits, goals and
 * surveys. One employee is hired before each test, and the forms then choose that employee by
 * first name. Several forms are opened straight from the address through its action parameter, and
 * each result is read from the page.
 */
import { press } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { hire } from '#server/hr-payroll/testing/staff.ts';

test.beforeEach(async ({ company }) => {
  await hire(company);
});

test('time is logged, a case moves on, and a benefit is taken up and ended', async ({ page }) => {
  // Looked up anew on each use, so it stands for whichever dialog is open at the time.
  const form = page.getByRole('dialog');
  await page.goto('/hr-payroll/?tab=timesheets&action=log-time');
  await choose(form.getByLabel('Employee'), 'Asha');
  await form.getByLabel('Project').fill('Site visit');
  await form.getByLabel('Hours').fill('6.5');
  await press(form, 'Save');
  await expect(page.getByRole('group', { name: 'Utilization' })).toContainText('100%');

  await page.goto('/hr-payroll/?tab=helpdesk&action=new-case');
  await form.getByLabel('Subject').fill('Missing overtime');
  await choose(form.getByLabel('Employee'), 'Asha');
  await press(form, 'Save');
  await press(page, '→ In progress');
  // Moving the case to in progress replaces the offered step with the next one.
  await expect(page.getByRole('button', { name: '→ resolved' })).toBeVisible();

  await page.goto('/hr-payroll/?tab=benefits');
  await press(page, 'New Plan');
  await form.getByLabel('Name').fill('Family cover');
  await press(form, 'Save');
  await press(page, 'Enrol Employee');
  await choose(form.getByLabel('Employee'), 'Asha');
  await press(form, 'Enrol');
  // Ending asks for confirmation, and the enrolment stays listed as ended instead of disappearing.
  await press(page, 'End');
  await page.getByRole('alertdialog').getByRole('button').last().click();
  await expect(page.getByRole('row', { name: 'Family cover' })).toContainText('Ended');
});

test('a goal starts from its measure and is checked in, and a survey scores its responses', async ({ page }) => {
  const form = page.getByRole('dialog');
  await page.goto('/hr-payroll/?tab=performance&action=new-goal');
  await form.getByLabel('Title').fill('Open trade accounts');
  await choose(form.getByLabel('Employee'), 'Asha');
  // Progress starts from the measure: 30 of 40 is 75%.
  await form.getByLabel('Target').fill('40');
  await form.getByLabel('Current value').fill('30');
  await press(form, 'Create Goal');
  await expect(page.getByText('75%')).toBeVisible();
  await press(page, 'Update');
  // A check-in above the range is shown as 100%.
  await form.getByLabel('Progress (%)').fill('150');
  await press(form, 'Save Progress');
  await expect(page.getByText('100%')).toBeVisible();

  await page.goto('/hr-payroll/?tab=reports');
  await page.getByRole('tab', { name: 'Engagement Surveys' }).click();
  await press(page, '+ New Survey');
  await form.getByLabel('Survey Title').fill('Year end');
  await press(form, 'Create Survey');
  // Scores of 9 and 10 are promoters and those up to 6 detractors. Two against one among three
  // responses gives (2 - 1) / 3, or 33.
  for (const score of ['10', '9', '6']) {
    await press(page, 'Add response');
    await form.getByLabel('Score').fill(score);
    await press(form, 'Submit');
  }
  await expect(page.getByText('eNPS 33 (2P/1D)')).toBeVisible();
});
