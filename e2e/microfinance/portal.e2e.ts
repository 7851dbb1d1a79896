/*
 * Plays the borrower's side of the portal: signing up, applying, paying an instalment and
 * recovering a password. The lender's part is done through the API, the staff screens or direct
 * calls on the company's context, all working on the same records as the page. Changes made behind
 * an open page show up only after it is reloaded or its tab is opened again, which sets much of
 * the order here. The two sign-up helpers belong together: the first ends with a lost reply, and
 * the second starts from the step where that leaves the form.
 */
import type { Page } from '@playwright/test';
import { today } from '#contract/calendar-day.ts';
import { openTab, popupOf, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { payOutLoan } from '#server/microfinance/loans/payout.ts';
import { issueHandOverCode } from '#server/microfinance/portal/borrowers.ts';
import { applications, clients } from '#server/microfinance/records.ts';
import { activeBorrower, offeredProduct } from '#server/microfinance/testing/borrowers.ts';

/**
 * The same body is posted twice, once to store the gateway and once to verify it.
 */
const GATEWAY = {
  provider: 'azampay',
  mode: 'sandbox',
  credentials: { appName: 'a', clientId: 'b', clientSecret: 'c' },
};

/**
 * Searches the whole page, since the portal's forms are not confined to a dialog. Exact matching
 * matters at sign-up, where "Password" would otherwise also match "Repeat the password".
 */
const box = (page: Page, label: string) => page.getByLabel(label, { exact: true });

async function fillAndPress(page: Page, values: Record<string, string>, button: string) {
  for (const [label, value] of Object.entries(values)) await box(page, label).fill(value);
  await press(page, button);
}

/**
 * Walks through every sign-up step, tripping the email and phone checks on the way. It ends on the
 * last step with an error showing, although the server has received the registration.
 */
async function signUp(page: Page) {
  await fillAndPress(
    page,
    { 'First name': 'Rehema', 'Last name': 'Mushi', 'NIDA Number': '19850615111010000123' },
    'Next',
  );
  // One digit too many: eleven, where the local form has ten. The corrected 0754 900 111 passes,
  // as it becomes 255 followed by nine digits.
  await box(page, 'Phone').fill('0754 900 1112');
  for (const [level, name] of Object.entries({ Region: 'Arusha', District: 'Karatu' }))
    await choose(box(page, level), name);
  // Answers the email check in the browser without asking the server. It must be in place before
  // Tab leaves the field, because the check's message is expected right after that.
  await page.route('**/auth/validate-email?*', (route) => route.fulfill({ json: { ok: false } }));
  await box(page, 'Email').fill('nobody@nowhere.test');
  await box(page, 'Email').press('Tab');
  await expect(page.getByText('This email address does not exist')).toBeVisible();
  // An empty email is accepted, so only the phone number still holds this step back.
  await box(page, 'Email').fill('');
  await press(page, 'Next');
  await expect(page.getByText('Phone number must be 255 followed by 9 digits.')).toBeVisible();
  await fillAndPress(page, { Phone: '0754 900 111' }, 'Next');
  await choose(box(page, 'Employment status'), 'Farmer');
  await fillAndPress(page, { 'Business name': 'Mushi Onions' }, 'Next');
  await fillAndPress(page, { 'Full name': 'Baraka Mushi' }, 'Next');
  await page.getByLabel('I agree that the lender').check();
  // The request is really sent and answered, then the reply is dropped, so the server has the
  // registration while the page sees a network failure. With `times: 1` the next attempt goes
  // through untouched.
  await page.route('**/client-portal/register', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await fillAndPress(page, { Password: 'siri', 'Repeat the password': 'siri' }, 'Create Account');
  await expect(page.getByRole('alert')).toContainText('Network error');
}

/** The first try has gone through, without its reply. */
async function correctPhone(page: Page) {
  // Three steps back from the last one lies the step with the phone number.
  for (let step = 0; step < 3; step += 1) await press(page, 'Back');
  await fillAndPress(page, { Phone: '0754 900 112' }, 'Next');
  // Nothing is typed again here: the work details, contact, consent and passwords must have
  // survived going back.
  for (const button of ['Next', 'Next', 'Create Account']) await press(page, button);
}

test('a borrower signs up by the link on a phone, applies, and pays an instalment', async ({ page, company }) => {
  const { api, context } = company;
  await offeredProduct(company);
  await api.post('/api/payments/gateways/credentials', GATEWAY);
  await api.post('/api/payments/gateways/credentials/verify', GATEWAY);
  const link = new URL((await api.get<{ url: string }>('/api/mf/client-portal/signup-link')).url);
  await page.setViewportSize(PHONE);
  // Only the path and query of the link are used, so the visit stays on the test's own base
  // address whatever host the link names.
  await page.goto(link.pathname + link.search);
  await signUp(page);
  await correctPhone(page);
  await expect(page.getByText('Your lender is checking your details.')).toBeVisible();
  // The array must match in length too, so this proves there is one client. The second try
  // corrected the number on the first registration and did not add another borrower.
  expect(clients.list(context)).toMatchObject([{ phoneNumber: '255754900112' }]);

  await openTab(page, 'Apply');
  await choose(box(page, 'Product'), 'Mkopo wa Biashara');
  await fillAndPress(
    page,
    { Amount: '600000', 'Duration (months)': '3', 'What is the loan for?': 'Seed' },
    'Submit application',
  );
  // Three instalments of 212,000 make 636,000, which is 36,000 of interest on 600,000. The offer
  // is shown even though the application is held back until the client is approved.
  await expect(page.getByText('3 × TSh 212,000')).toBeVisible();
  await expect(page.getByRole('alert')).toContainText('once your MFI has approved your KYC');
  await api.put(`/api/mf/clients/${clients.list(context)[0]?.clientId}`, { status: 'active' });
  // Leaving the tab and coming back must keep the form's contents, as the second submit fills
  // nothing in.
  await openTab(page, 'Calculator');
  await openTab(page, 'Apply');
  await press(page, 'Submit application');
  await expect(page.getByText('APP-00001')).toBeVisible();

  // Approval is written straight to the record, and has to come before the payout on the next
  // line.
  const { applicationId } = applications.update(context, applications.list(context)[0]?.applicationId ?? '', {
    status: 'approved',
  });
  payOutLoan(context, applicationId, { method: 'cash', day: today() });
  // The payout happened behind the open page, so it has to load again to show the first
  // instalment.
  await page.reload();
  await expect(page.locator('#kpi-next-amount')).toContainText('TSh 212,000');
  const checkout = await popupOf(page, () => press(page, 'Pay now'));
  await checkout.getByRole('button', { name: /^Pay/ }).click();
  // The payment is posted some time after the click, so the list is asked for repeatedly until it
  // holds exactly this one payment.
  await expect.poll(() => api.get('/api/mf/payments')).toMatchObject({ payments: [{ totalAmount: 212_000 }] });

  await page.reload();
  await openTab(page, 'Payments');
  await expect(rowOf(page, 'LN-00001')).toContainText('TSh 212,000');
  await openTab(page, 'My loans');
  // The wait starts before the press and is awaited later, so a quick request cannot slip by.
  const request = page.waitForRequest(/\/statement$/);
  await press(page, 'Statement');
  // The captured request is sent a second time to read the statement as text, using the cookies of
  // the page.
  expect(await (await page.request.fetch(await request)).text()).toContain('RP-00001');
  await expect(topDialog(page)).toContainText('loan-statement-LN-00001');
});

test('staff set a password, which the borrower forgets and resets', async ({ page, company }) => {
  const { context } = company;
  const { clientId } = await activeBorrower(company, { phoneNumber: '0754900222' });
  await page.goto('/microfinance/?tab=clients');
  await rowAction(rowOf(page, 'Asha'), 'Set password');
  await fillAndPress(page, { 'New password': 'siri' }, 'Save');
  await expect(toastOf(page)).toContainText('Portal password set!');
  // The staff member's view of the borrower opens in a window of its own, leaving the client list
  // where it was.
  const staffView = await popupOf(page, () => rowAction(rowOf(page, 'Asha'), 'Client dashboard'));
  await expect(staffView.locator('#topbar-name')).toHaveText('Asha Mrisho');

  // The one-off address signs the borrower in without a password. The next check expects the code
  // to be gone from the address afterwards.
  await page.goto(`/microfinance/portal/?sso=${issueHandOverCode(context, clientId)}`);
  await expect(page).toHaveURL(/portal\/$/);
  await press(page, 'Sign Out');
  await fillAndPress(page, { Phone: '0754900222', Password: 'guess' }, 'Sign In');
  await expect(page.locator('#login-error')).toHaveText('Login failed');
  await press(page, 'Forgot password?');
  // No phone number is typed here: the one from the failed sign-in is carried over, as the message
  // looked up below shows.
  await press(page, 'Send code');
  await expect(box(page, 'Code from the SMS')).toBeVisible();
  // The outbox is read once, without retrying, so the code field must be visible first. Messages
  // are kept under the 255 form of the number, and the last one to it holds the current code.
  const sms = context.outbox.messages().findLast(({ to }) => to === '255754900222');
  // The pattern takes six digits directly followed by a full stop, so "123456." yields 123456. If
  // no message matches, an empty code is entered and the reset cannot succeed.
  await fillAndPress(
    page,
    { 'Code from the SMS': /\d{6}(?=\.)/.exec(sms?.text ?? '')?.[0] ?? '', 'New password': 'mpya' },
    'Set password',
  );
  await openTab(page, 'Profile');
  // "siri" was the password staff set, and the reset replaced it with "mpya". Its refusal proves
  // that the old one no longer counts.
  await fillAndPress(page, { 'Current password': 'siri', 'New password': 'tatu' }, 'Change password');
  await expect(page.getByRole('alert')).toContainText('The current password is wrong.');
});
