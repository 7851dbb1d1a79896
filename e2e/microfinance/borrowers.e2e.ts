/*
 * Takes microfinance clients, applications, groups, products and settings through their forms in
 * the browser, and reads the stored records where the page alone cannot tell. The small helpers
 * look for fields in the topmost dialog, so when a guarantor, a new client or a reason is asked
 * for on top of another form, input goes there until that dialog closes. Borrowers, products and
 * applications that are just a starting point come from the server's testing helpers. Two
 * behaviours return in several tests: a form's draft outlives a page load, and an edit of a saved
 * record asks for a reason.
 */
import type { Page } from '@playwright/test';
import { today } from '#contract/calendar-day.ts';
import { agree, openTab, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/microfinance/files/stored-files.ts';
import { clients, groups } from '#server/microfinance/records.ts';
import {
  activeBorrower,
  appraisedApplication,
  newBorrower,
  offeredProduct,
} from '#server/microfinance/testing/borrowers.ts';
import { readSettings } from '#server/tenants/settings.ts';

/**
 * Just a PDF header with no document behind it, which is enough because the tests look at file
 * names and not at the content.
 */
const pdf = (name: string) => fileOf(name, '%PDF-1.4', 'application/pdf');
const DOT = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
/**
 * Unlike the PDF, this must be a picture the browser can decode, since a test waits for its
 * `naturalWidth`.
 */
const picture = (name: string) => fileOf(name, Buffer.from(DOT, 'base64'), 'image/png');
/**
 * Labels are otherwise matched in part and in any case, so `Type` would also find `ID type`. The
 * locator is looked up at each use and follows whichever dialog is on top by then.
 */
const box = (page: Page, label: string) => topDialog(page).getByLabel(label, { exact: true });

/**
 * Fields are filled one by one in the order the keys are written. This suits plain inputs; pickers
 * go through `choose`.
 */
async function fill(page: Page, values: Record<string, string>) {
  for (const [label, value] of Object.entries(values)) await box(page, label).fill(value);
}

/**
 * Call it after a save was pressed: the question for the reason is then the top dialog, and its
 * own button completes the save.
 */
async function giveReason(page: Page) {
  await box(page, 'Reason').fill('Typed wrong');
  await press(topDialog(page), 'Save changes');
}

test('a client is registered with their address and contract, approved, and kept up in the profile', async ({
  page,
  company,
}) => {
  await page.goto('/microfinance/?tab=clients&action=newClient');
  // The phone number has one digit too many: without the leading 0 ten digits are left, where nine
  // may follow 255.
  await fill(page, { 'First name': 'Asha', 'Last name': 'Mrisho', Phone: '0754 111 2223' });
  await box(page, 'NIDA Number').fill('19850314-11101-00001-23');
  // The number begins with the birth date, so `19850314` fills in 14/03/1985.
  await expect(box(page, 'Date of birth')).toHaveValue('14/03/1985');
  await choose(box(page, 'Region'), 'Dar es Salaam');
  await choose(box(page, 'District'), 'Kinondoni');
  await choose(box(page, 'Ward'), 'Kawe');
  await expect(box(page, 'Postcode')).toHaveValue('14121');
  // Backspace and `m` take off the last letter of `Dar es Salaam` and put it back. The region ends
  // up the same, so the district and ward under it must survive.
  for (const key of ['End', 'Backspace', 'm', 'Tab']) await box(page, 'Region').press(key);
  await expect(box(page, 'Ward')).toHaveValue('Kawe');
  // A real change of district does clear what hung on the old one: the ward and its postcode go,
  // and the street is locked.
  await choose(box(page, 'District'), 'Ilala');
  await expect(box(page, 'Postcode')).toHaveValue('');
  await expect(box(page, 'Street or village')).toBeDisabled();
  await choose(box(page, 'Employment status'), 'Private-sector');
  await box(page, 'Employment Contract').setInputFiles(pdf('contract.pdf'));
  // The contract was attached under the earlier status. It must still be there after this change,
  // which the Documents tab shows further down.
  await box(page, 'Employment status').click();
  await page.getByRole('option', { name: 'Employed', exact: true }).last().click();

  await press(page, 'Save Client');
  await expect(page.getByText('Phone number must be 255 followed by 9 digits.')).toBeVisible();
  await box(page, 'Phone').fill('0754 111 222');
  await press(page, 'Save Client');
  await rowAction(rowOf(page, 'Asha Mrisho'), 'Approve KYC');
  await expect(toastOf(page)).toContainText('KYC approved!');

  await rowAction(rowOf(page, 'Asha Mrisho'), 'Full profile');
  await openTab(page, 'Documents');
  await expect(page.getByRole('region', { name: 'Employment Contract' })).toContainText('contract.pdf');
  await openTab(page, 'Photos');
  const front = page.getByRole('group', { name: 'ID, front' });
  await front.locator('input').setInputFiles(picture('card.png'));
  // An image that has not loaded has a `naturalWidth` of 0, so 1 means that the uploaded picture
  // is really shown.
  await expect(front.locator('img')).toHaveJSProperty('naturalWidth', 1);
  await openTab(page, 'Collateral');
  await press(page, 'Add collateral');
  await choose(box(page, 'Type'), 'Vehicle');
  await fill(page, { Description: 'Motorcycle', 'Estimated value': '2000000' });
  await box(page, 'Photos and documents').setInputFiles(picture('motorcycle.png'));
  await press(topDialog(page), 'Save');
  await expect(page.getByRole('button', { name: 'motorcycle.png' }).locator('img')).toBeVisible();
  await openTab(page, 'Finances');
  await press(page.getByRole('region', { name: 'Assets' }), 'Add');
  await fill(page, { Description: 'Sewing machine', 'Estimated value': '350000' });
  await press(topDialog(page), 'Save');
  await expect(page.getByRole('group', { name: 'Net worth' })).toContainText('TSh 350,000');
  await openTab(page, 'Compliance');
  await box(page, 'Source of funds').fill('Salary');
  // Compliance has an unsaved change, so leaving the tab raises a question, and `Keep editing`
  // goes back to save it.
  await openTab(page, 'Finances');
  await press(page, 'Keep editing');
  await press(topDialog(page), 'Save');
  await giveReason(page);
  await expect(toastOf(page)).toContainText('Compliance saved.');
  // The ward is null because none was picked after the district changed, and the phone number is
  // stored with 255 in place of the leading 0.
  expect(clients.list(company.context)).toMatchObject([
    {
      phoneNumber: '255754111222',
      district: 'Ilala',
      ward: null,
      employmentStatus: 'employed',
      sourceOfFunds: 'Salary',
    },
  ]);
});

test('every try to save without the required photo says so where it can be read', async ({ page, company }) => {
  await company.api.patch('/api/tenants/settings', { mfFormFields: { clientKyc: { photos: 'required' } } });
  await page.goto('/microfinance/?tab=clients&action=newClient');
  await fill(page, { 'First name': 'Asha', 'Last name': 'Mrisho' });
  await press(page, 'Save Client');
  // The empty phone field stops the first save and is scrolled into view; the photo is complained
  // about once the phone is filled in.
  await expect(box(page, 'Phone')).toBeInViewport();
  await box(page, 'Phone').fill('0754111222');
  const message = page.getByRole('alert').filter({ hasText: 'Passport photo is required.' });
  // After the first try the message is already on the page, so a second refusal changes no text.
  // Scrolling it out of sight before each press shows that every press brings it back.
  for (const _try of [1, 2]) {
    await box(page, 'First name').scrollIntoViewIfNeeded();
    await expect(message).not.toBeInViewport();
    await press(page, 'Save Client');
    await expect(message).toBeInViewport();
  }
});

test('a client restored from a draft takes the birth date of a corrected NIDA number', async ({
  page,
  company: _company,
}) => {
  const address = '/microfinance/?tab=clients&action=newClient';
  await page.goto(address);
  await box(page, 'NIDA Number').fill('19850314111010000123');
  await expect(box(page, 'Date of birth')).toHaveValue('14/03/1985');

  // Loading the page anew empties the form's memory, so this date comes from the draft.
  await page.goto(address);
  await expect(box(page, 'Date of birth')).toHaveValue('14/03/1985');
  // The restored date must still follow the number. If it were taken for one the user had typed,
  // it would stay at 1985.
  await box(page, 'NIDA Number').fill('19860314111010000123');
  await expect(box(page, 'Date of birth')).toHaveValue('14/03/1986');
});

test('an ID number is kept as it is typed, also after a correction and under another ID type', async ({
  page,
  company: _company,
}) => {
  await page.goto('/microfinance/?tab=clients&action=newClient');
  const nida = box(page, 'NIDA Number');
  await nida.fill('19850314111010000123');
  // The caret goes to the front, `1` makes the full number 21 digits long for a moment, and Delete
  // removes the old first `1`. A field that cut at 20 digits while typing would lose the final 3.
  await nida.press('Home');
  await page.keyboard.type('1');
  await page.keyboard.press('Delete');
  await expect(nida).toHaveValue('19850314111010000123');

  await choose(box(page, 'ID type'), 'Passport');
  await box(page, 'Passport Number').fill('');
  // Typing key by key shows whether the field rewrites its value on the way, for instance by
  // dropping the space.
  await box(page, 'Passport Number').pressSequentially('TZA 1234567');
  // Passing through NIDA must not strip the letters and the space from the passport number.
  await choose(box(page, 'ID type'), 'NIDA');
  await choose(box(page, 'ID type'), 'Passport');
  await expect(box(page, 'Passport Number')).toHaveValue('TZA 1234567');
});

test('an approval beside a half-edited compliance tab is not undone by its save', async ({ page, company }) => {
  await newBorrower(company);
  await page.goto('/microfinance/?tab=clients');
  await rowAction(rowOf(page, 'Asha Mrisho'), 'Full profile');
  await openTab(page, 'Compliance');
  await box(page, 'Source of funds').fill('Salary');
  await press(topDialog(page), 'Approve KYC');
  // Waits until the approval has reached the open form, so that the save comes after it for
  // certain.
  await expect(box(page, 'KYC reviewed on')).not.toHaveValue('');
  await press(topDialog(page), 'Save');
  await giveReason(page);
  await expect(toastOf(page)).toContainText('Compliance saved.');
  // Both changes must be stored. A save that sent every field as it was when the tab opened would
  // put the review date back to empty.
  expect(clients.list(company.context)).toMatchObject([{ sourceOfFunds: 'Salary', kycReviewedAt: today() }]);
});

test("one client's guarantors and signed form do not pass to the next unasked", async ({ page, company }) => {
  await activeBorrower(company);
  await activeBorrower(company, { firstName: 'Baraka', lastName: 'Moyo', phoneNumber: '0713222333' });
  await page.goto('/microfinance/?tab=applications&action=newApplication');
  await choose(box(page, 'Client'), 'Asha');
  await press(page, 'Add guarantor');
  await fill(page, {
    'First name': 'Joseph',
    'Last name': 'Mrema',
    'ID number': 'AB1',
    Phone: '0756481203',
    Occupation: 'Mechanic',
  });
  await press(topDialog(page), 'Save');
  const guarantor = page.getByRole('listitem').filter({ hasText: 'Joseph Mrema' });
  await expect(guarantor).toBeVisible();
  await box(page, 'Signed application form').setInputFiles(pdf('asha.pdf'));
  // The guarantor and the signed form belong to Asha, so a change of client asks first. `Take out`
  // removes both and lets Baraka take her place.
  await choose(box(page, 'Client'), 'Baraka');
  await expect(page.getByRole('alertdialog')).toContainText('were entered for Asha Mrisho');
  await press(page, 'Take out');
  await expect(guarantor).toBeHidden();
  await expect(page.getByText('asha.pdf')).toBeHidden();
  await expect(box(page, 'Client')).toHaveValue('Baraka Moyo');
});

test('an application is estimated, secured, appraised, approved and paid out', async ({ page, company }) => {
  await newBorrower(company);
  await offeredProduct(company, { requiresGuarantor: true });
  await page.goto('/microfinance/?tab=applications&action=newApplication');
  await choose(box(page, 'Client'), 'Asha');
  await press(topDialog(page), 'Approve KYC');
  await expect(page.getByText("Approve this client's KYC first.")).toBeHidden();
  await choose(box(page, 'Loan product'), 'Mkopo wa Biashara · 2%/mo');
  await fill(page, { Amount: '600000', Duration: '3' });
  // Interest is 2% of 600,000 for 3 months, or 36,000, and 636,000 / 3 = 212,000. The payout is
  // 12,000 below the amount.
  await expect(topDialog(page)).toContainText('Repays ≈ 3 × TSh 212,000 · receives TSh 588,000');
  await press(page, 'Add guarantor');
  await fill(page, {
    'First name': 'Joseph',
    'Last name': 'Mrema',
    'ID number': 'AB1',
    Phone: '0756481203',
    Occupation: 'Mechanic',
  });
  await press(topDialog(page), 'Save');
  await expect(topDialog(page).getByRole('listitem').filter({ hasText: 'Joseph Mrema' })).toBeVisible();

  // The application is not submitted yet, so client and guarantor have to come back from the
  // draft. The files are attached after this load.
  await page.goto('/microfinance/?tab=applications&action=newApplication');
  await expect(box(page, 'Client')).toHaveValue('Asha Mrisho');
  await press(page.getByRole('listitem').filter({ hasText: 'Joseph Mrema' }), 'Edit');
  await box(page, 'Photos and documents').setInputFiles(pdf('letter.pdf'));
  await press(topDialog(page), 'Save');
  await box(page, 'Signed application form').setInputFiles(pdf('signed.pdf'));
  await press(page, 'Submit Application');

  await rowAction(rowOf(page, 'Asha Mrisho'), 'View');
  const drawer = page.getByRole('dialog', { name: 'Asha Mrisho' });
  await rowAction(drawer.getByRole('region', { name: 'Guarantors' }), 'Record consent');
  await press(page, 'Code by SMS');
  const codeBox = page.getByLabel('Code sent to 255756481203');
  await expect(codeBox).toBeVisible();
  // The code is taken from the newest text to the guarantor's number. Waiting for the code box
  // first makes sure it was asked for. If no code is found, an empty value is filled in and the
  // consent check below fails.
  const sent = company.context.outbox.messages().findLast(({ to }) => to === '255756481203');
  await codeBox.fill(/msimbo (\d{6})/.exec(sent?.text ?? '')?.[1] ?? '');
  await press(page, 'Verify');
  await expect(drawer).toContainText('Consent: Code by SMS');

  await press(drawer, 'Appraise');
  await box(page, 'Monthly income').fill('500000');
  // The capacity is 40% of the income entered: 500,000 gives 200,000.
  await expect(topDialog(page)).toContainText('Repayment capacity (computed)TSh 200,000');
  await press(page, 'Save appraisal');
  await press(drawer, 'Approve');
  // Drawer and dialog both have a button called Approve, so the dialog is named to press the one
  // that confirms.
  await press(page.getByRole('dialog', { name: 'Approve Application' }), 'Approve');
  await press(drawer, 'Disburse');
  await press(page.getByRole('dialog', { name: 'Disburse Loan' }), 'Disburse');
  await expect(toastOf(page)).toContainText('Loan disbursed! Number: LN-00001');
  // Each file is stored once, although the guarantor was edited again after the draft was
  // restored.
  expect(documents.list(company.context).map(({ fileName }) => fileName)).toEqual(['letter.pdf', 'signed.pdf']);
});

test('a reason that was given for a refused edit is asked for anew by the next one', async ({ page, company }) => {
  const { applicationId } = await appraisedApplication(company);
  for (const description of ['Motorcycle', 'Sewing machine'])
    await company.api.post('/api/mf/collateral', {
      applicationId,
      type: 'other',
      description,
      estimatedValue: 100_000,
    });
  await page.goto('/microfinance/?tab=applications');
  await rowAction(rowOf(page, 'Asha Mrisho'), 'View');
  // Includes the reason step, so a save that went ahead without asking for one would leave this
  // helper waiting in vain for the Reason field.
  async function changeValue(description: string) {
    await rowAction(page.getByRole('listitem').filter({ hasText: description }), 'Edit');
    await box(page, 'Estimated value').fill('90000');
    await press(topDialog(page), 'Save');
    await giveReason(page);
  }
  const refusal = { status: 409, json: { error: 'busy', message: 'Not now.' } };
  // The server is never reached the first time, so the refusal comes after a reason was already
  // given.
  await page.route('**/mf/collateral/*', (route) => route.fulfill(refusal), { times: 1 });
  await changeValue('Motorcycle');
  await expect(topDialog(page)).toContainText('Not now.');
  // The refused edit is still unsaved, which is why closing its dialog has to be agreed to.
  await press(topDialog(page), 'Cancel');
  await agree(page);
  await changeValue('Sewing machine');
  await expect(toastOf(page)).toContainText('Collateral saved!');
});

test('changing the terms of an appraised application asks first, and sends it back', async ({ page, company }) => {
  await appraisedApplication(company);
  await page.goto('/microfinance/?tab=applications');
  await rowAction(rowOf(page, 'Asha Mrisho'), 'Edit');
  // Saving without a change ends here, with no question and no reason, and the appraisal stands.
  await press(page, 'Save Changes');
  await expect(toastOf(page)).toContainText('Nothing was changed.');
  // The appraisal was made for the old amount, so a new one puts the application back to
  // Submitted.
  await box(page, 'Amount').fill('800000');
  await press(page, 'Save Changes');
  await agree(page);
  await giveReason(page);
  await expect(toastOf(page)).toContainText('sent back for appraisal');
  await expect(rowOf(page, 'TSh 800,000')).toContainText('Submitted');
});

test('a group is formed with a client who is registered on the way', async ({ page, company }) => {
  await activeBorrower(company);
  await page.goto('/microfinance/?tab=groups&action=newGroup');
  await box(page, 'Group name').fill('Umoja');
  await choose(box(page, 'Chairperson'), 'Asha');
  // No client has this name, so the picker offers to register one. The first word becomes the
  // first name and the rest the last name.
  await box(page, 'Secretary').fill('Neema Paulo Kaaya');
  await page.getByRole('option', { name: '+ New client' }).click();
  await expect(box(page, 'Last name')).toHaveValue('Paulo Kaaya');
  await box(page, 'Phone').fill('0713000111');
  await press(page, 'Save Client');
  // Saving the new client returns to the group form with her already chosen as secretary.
  await expect(box(page, 'Secretary')).toHaveValue('Neema Paulo Kaaya');
  await press(page, 'Save Group');

  await rowAction(rowOf(page, 'Umoja'), 'Delete');
  await agree(page);
  await expect(toastOf(page)).toContainText('Cannot delete a group that has members.');
  await rowAction(rowOf(page, 'Umoja'), 'Members');
  await rowAction(topDialog(page).getByRole('listitem').filter({ hasText: 'Neema' }), 'Remove from group');
  await agree(page);
  await expect(toastOf(page)).toContainText('Member removed.');
  // Leaving the group also ends her office; otherwise the group would still name a secretary who
  // is not a member.
  expect(groups.list(company.context)).toMatchObject([{ secretaryClientId: null }]);
});

test('the policy fills in a new product, and reminder days are held within their limits', async ({ page, company }) => {
  await page.goto('/microfinance/?tab=settings');
  await openTab(page, 'Lending Policy');
  await page.getByLabel('Interest a year').fill('36');
  await press(page, 'Save');
  await expect(toastOf(page)).toContainText('Policies saved!');
  await openTab(page, 'Notifications');
  // 20 days is above the limit, so the save brings it down to 14 and the field shows the value
  // that was kept.
  await page.getByLabel('Days before a due date').fill('20');
  await press(page, 'Save');
  await expect(page.getByLabel('Days before a due date')).toHaveValue('14');
  // Neither of these was typed here, so saving the two tabs must not have lost them.
  expect(readSettings(company.context)).toMatchObject({ mfProvisionEsm: 5, mfNotificationChannels: { sms: true } });

  await page.goto('/microfinance/?tab=products&action=newProduct');
  await fill(page, {
    Name: 'Dharura',
    'Smallest loan': '50000',
    'Largest loan': '500000',
    'Shortest term': '1',
    'Longest term': '3',
  });
  // The yearly 36 from the policy arrives as 3% a month, and with no fee chosen yet a one-month
  // loan costs just that.
  await expect(topDialog(page)).toContainText('1 month, on time: 3% (3% interest)');
  await choose(box(page, 'Processing fee'), 'Percent of the loan');
  await box(page, 'Fee value').fill('2');
  // A 2 meant as percent would turn into a fee of two shillings, so changing the kind of fee
  // empties the value.
  await choose(box(page, 'Processing fee'), 'Fixed amount');
  await expect(box(page, 'Fee value')).toHaveValue('');
  await box(page, 'Fee value').fill('5000');
  await press(page, 'Save Product');
  await expect(rowOf(page, 'Dharura')).toContainText('3%/mo');
});
