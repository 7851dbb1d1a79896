/*
 * Works through the back-office screens: savings and the end-of-day run, complaints, documents,
 * credit reports, settings, staff and the trash. Loans and borrowers are seeded on the server
 * side, while the records under test are mostly made through forms, several of which open at once
 * from the `action` part of the address. The form helpers act on whichever dialog is on top, so a
 * step must leave the right one there for the next. Amounts and numbers carry over from step to
 * step within a test.
 */
import type { Page } from '@playwright/test';
import {
  agree,
  fromMenu,
  openTab,
  press,
  rowAction,
  rowOf,
  screenAction,
  toastOf,
  topDialog,
} from '#e2e/harness/controls.ts';
import { downloadedBy } from '#e2e/harness/downloads.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { activeBorrower } from '#server/microfinance/testing/borrowers.ts';
import { lateBy, paidOutLoan } from '#server/microfinance/testing/paid-out-loan.ts';

/**
 * Labels must match in full, unit included, as in "Amount (TZS)". The dialog is looked up when the
 * field is used, so the same call follows along when a save brings up another dialog.
 */
const box = (page: Page, label: string) => topDialog(page).getByLabel(label, { exact: true });

async function fillAndPress(page: Page, values: Record<string, string>, button: string) {
  for (const [label, value] of Object.entries(values)) await box(page, label).fill(value);
  await press(topDialog(page), button);
}

test('savings keep their minimum, and the end of day credits them and charges penalties once', async ({
  page,
  company,
}) => {
  // A loan twenty days late gives the end-of-day run penalties to charge beside the savings
  // interest.
  paidOutLoan(company.context, lateBy(20));
  await page.goto('/microfinance/?tab=savings&action=openSavingsAccount');
  await choose(box(page, 'Client'), 'Asha');
  // The rate gives whole shillings by the day: 60,000 x 7.3% / 365 = 12, and 100,000 x 7.3% / 365
  // = 20. Both figures are checked below.
  await fillAndPress(page, { 'Interest (% a year)': '7.3', 'Minimum balance': '10000' }, 'Open account');
  await press(rowOf(page, 'SA-00001'), 'Deposit');
  await fillAndPress(page, { 'Amount (TZS)': '100000' }, 'Save Deposit');
  // This is what can be withdrawn, not the balance: 100,000 less the minimum of 10,000.
  await expect(rowOf(page, 'SA-00001')).toContainText('TSh 90,000');
  await rowAction(rowOf(page, 'SA-00001'), 'Withdraw');
  // 95,000 is within the balance but would break the minimum, so it is refused. The dialog stays
  // open, and the next call overwrites the amount in it.
  await fillAndPress(page, { 'Amount (TZS)': '95000' }, 'Save Withdrawal');
  await expect(topDialog(page)).toContainText('Only TSh 90,000 can be withdrawn');
  await fillAndPress(page, { 'Amount (TZS)': '40000' }, 'Save Withdrawal');
  await expect(rowOf(page, 'SA-00001')).toContainText('TSh 60,000');

  await page.goto('/microfinance/?tab=eod');
  await expect(page.getByText('No end-of-day runs yet.')).toBeVisible();
  // More than one button may carry this name while no run is listed, and a click on several
  // matches would fail, hence the first.
  await page.getByRole('button', { name: 'Run EOD' }).first().click();
  await agree(page);
  await expect(rowOf(page, 'Completed')).toContainText('2 · TSh 10,000');
  // A second run on the same day is refused, so nothing is credited or charged twice. The dialog
  // that then opens still gives the interest of 12.
  await screenAction(page, 'Run EOD');
  await agree(page);
  await expect(toastOf(page)).toContainText('EOD has already been completed');
  await expect(topDialog(page)).toContainText('TSh 12');
  expect((await downloadedBy(page, () => press(topDialog(page), 'Print'))).name).toMatch(/^EOD-[\d-]{10}\.pdf$/);

  await page.goto('/microfinance/?tab=savings');
  // The row is found by the new balance, 60,000 plus the 12 credited.
  await rowAction(rowOf(page, 'TSh 60,012'), 'Details');
  // ST-00002 is the withdrawal of 40,000. The refused attempt took no number, so it directly
  // follows the deposit.
  await rowAction(rowOf(page, 'ST-00002'), 'Reverse');
  await fillAndPress(page, { 'Reason (e.g. entered twice)': 'Wrong account' }, 'Reverse');
  // Adding back 40,000 alone would give 100,012. The expected 100,020 shows that the interest is
  // worked out again on the corrected balance, 20 in place of 12.
  await expect(topDialog(page)).toContainText('TSh 100,020');
});

test('a complaint, a document and a credit report are kept, and every edit leaves its reason', async ({
  page,
  company,
}) => {
  await activeBorrower(company);
  await page.goto('/microfinance/?tab=complaints&action=createComplaint');
  await choose(box(page, 'Client'), 'Asha');
  await fillAndPress(page, { Subject: 'Long queue', 'What the client says': 'Two hours' }, 'Save');
  await press(rowOf(page, 'Long queue'), 'View');
  await press(topDialog(page), 'Edit');
  await choose(box(page, 'Status'), 'Resolved');
  await fillAndPress(page, { Resolution: 'A second counter' }, 'Save changes');
  // The edit is not saved until a reason is given in this second round, and the history below must
  // quote it.
  await fillAndPress(page, { Reason: 'Agreed by phone' }, 'Save changes');
  await expect(toastOf(page)).toContainText('Complaint updated.');
  await fromMenu(topDialog(page), 'Edit history');
  await expect(topDialog(page)).toContainText('Reason: Agreed by phone');
  await expect(rowOf(page, 'A second counter')).toContainText('Resolution');

  await page.goto('/microfinance/?tab=documents&action=uploadDocument');
  await choose(box(page, 'Client'), 'Asha');
  // The file goes straight into the input, with no file chooser involved. Its name is what finds
  // the row afterwards.
  await topDialog(page)
    .locator('input[type=file]')
    .setInputFiles(fileOf('licence.pdf', '%PDF-1.4', 'application/pdf'));
  await press(topDialog(page), 'Save');
  await press(rowOf(page, 'licence.pdf'), 'Verify');
  await agree(page);
  await expect(rowOf(page, 'licence.pdf')).toContainText('Verified');

  await page.goto('/microfinance/?tab=credit-reports&action=generateCreditReport');
  await choose(box(page, 'Client'), 'Asha');
  await press(topDialog(page), 'Generate');
  await expect(toastOf(page)).toContainText('Score: 500, Grade: D');
  const { bytes } = await downloadedBy(page, () => rowAction(rowOf(page, 'CR-00001'), 'PDF'));
  // Latin-1 turns each byte into one character, so a binary PDF can be searched as text. This
  // works only while the name is stored uncompressed in the file.
  expect(bytes.toString('latin1')).toContain('Asha Mrisho');
});

test('settings shape the client form and the staff, and the trash gives a loan back', async ({ page, company }) => {
  // The loan is deleted through the API, and the reason sent along is what identifies its row in
  // the trash.
  await company.api.send('DELETE', `/api/mf/loans/${paidOutLoan(company.context).loanId}`, { reason: 'Entered twice' });
  await page.goto('/microfinance/?tab=trash');
  await press(rowOf(page, 'Entered twice'), 'Restore');
  await agree(page);
  await expect(page.getByText('Trash is empty.')).toBeVisible();

  await page.goto('/microfinance/?tab=settings');
  await page.getByLabel('Institution name').fill('Imara Mikopo');
  // The institution name is not saved yet, so changing tab brings up a question. Keeping on
  // editing must preserve the typed name, and after the save the same change of tab goes through.
  await openTab(page, 'Users');
  await press(page, 'Keep editing');
  await press(page, 'Save');
  await expect(toastOf(page)).toContainText('Settings saved successfully!');
  await openTab(page, 'Users');
  await press(page, 'Add user');
  await choose(box(page, 'Branch'), 'Head Office');
  // The tenant's id in the email keeps addresses apart between companies.
  const officer = {
    'Full name': 'Neema Lyimo',
    Email: `neema@${company.context.tenantId}.test`,
    Password: 'long enough',
    'Approval limit': '500000',
  };
  await fillAndPress(page, officer, 'Create Team Member');
  // The row is found by the limit just entered. After the edit that text is gone, so the next
  // check goes by name.
  await press(rowOf(page, 'TSh 500,000'), 'Edit');
  await fillAndPress(page, { 'Approval limit': '750000' }, 'Save changes');
  await expect(rowOf(page, 'Neema Lyimo')).toContainText('TSh 750,000');

  await openTab(page, 'Branches');
  await press(rowOf(page, 'Head Office'), 'Profile');
  await expect(topDialog(page)).toContainText('TSh 600,000');
  // Closes the branch profile, which would otherwise lie over the tabs.
  await page.keyboard.press('Escape');

  await openTab(page, 'Form fields');
  await choose(page.getByLabel('Middle name'), 'Hidden');
  // A setting can cover client fields with other names: Ward brings the "Region is required."
  // message, and Photos the one for the passport photo.
  for (const name of ['Ward', 'Occupation', 'Photos']) await choose(page.getByLabel(name), 'Required');
  await press(page, 'Save');
  await expect(toastOf(page)).toContainText('Form field settings saved!');
  await page.goto('/microfinance/?tab=clients&action=newClient');
  // The fields made required are left empty, so the save is refused and the form stays open for
  // the checks that follow.
  await fillAndPress(page, { 'First name': 'Juma', 'Last name': 'Kweka', Phone: '0754222333' }, 'Save Client');
  for (const name of ['Region', 'Occupation', 'Passport photo'])
    await expect(topDialog(page)).toContainText(`${name} is required.`);
  await expect(box(page, 'Middle name')).toBeHidden();
});
