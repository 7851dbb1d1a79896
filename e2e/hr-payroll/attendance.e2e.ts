/*
 * Checks that the attendance register never loses what it could not load or has not saved yet, and
 * that its dates follow the East African day. The first test breaks the loading, repairs it and
 * then compares the saved day with the server's; the second fixes the browser's clock.
 */
import { today } from '#contract/calendar-day.ts';
import { press, rowAction } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { hire, HR } from '#server/hr-payroll/testing/staff.ts';

test('a day that failed to load cannot be saved over its absences', async ({ page, company }) => {
  const { employeeId } = await hire(company);
  await hire(company, { fullName: 'Said Mfaume' });
  await company.api.post(`${HR}/attendance`, { date: today(), records: [{ employeeId, status: 'absent' }] });
  // Aborting the request hides the stored absence from the page. Saving is therefore disabled,
  // since it could overwrite a record that nobody saw.
  await page.route('**/api/hr-payroll/attendance?*', (route) => route.abort());
  await page.goto('/hr-payroll/?tab=attendance');
  await expect(page.getByText("Could not load this day's attendance.")).toBeVisible();
  await expect(page.getByRole('button', { name: 'Save Attendance' })).toBeDisabled();

  await page.unrouteAll();
  await press(page, 'Retry');
  const said = page.getByRole('row', { name: 'Said Mfaume' });
  await rowAction(said, 'Clock In');
  await expect(said.getByRole('button', { name: 'Clock Out' })).toBeVisible({ timeout: 15_000 });
  await rowAction(said, 'Half Day');
  await said.getByRole('textbox').fill('Clinic');
  // The note is not saved yet, so it has to come back from a draft.
  await page.reload();
  await expect(said.getByRole('textbox')).toHaveValue('Clinic');
  await expect(page.getByText('Unsaved changes')).toBeVisible();
  await press(page, 'Save Attendance');
  await expect(page.getByText('Attendance saved')).toBeVisible();
  await expect(page.getByText('Unsaved changes')).toBeHidden();
  // The other employee's absence survives, and changing to a half day keeps the clock-in time.
  expect(await company.api.get(`${HR}/attendance`)).toMatchObject({
    attendance: [{ status: 'absent' }, { status: 'half', notes: 'Clinic', checkInTs: expect.any(String) }],
  });
});

test('just after midnight in East Africa, the register and the remittances are already in the new month', async ({
  page,
  company: _company,
}) => {
  // 21:30 UTC is 00:30 on 1 April at UTC+3.
  await page.clock.setFixedTime('2026-03-31T21:30:00Z');
  await page.goto('/hr-payroll/?tab=attendance');
  await expect(page.locator('#attDatePicker')).toHaveValue('01/04/2026');
  await page.goto('/hr-payroll/?tab=reports');
  await page.getByRole('tab', { name: 'Statutory Remittance Calendar' }).click();
  await expect(page.getByRole('row', { name: 'PAYE' })).toContainText([
    'March 2026TRA7 Apr 2026no run yet',
    'April 2026TRA7 May 2026no run yet',
  ]);
});
