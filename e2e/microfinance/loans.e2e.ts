/*
 * Drives the loan screens in a browser, from payout and repayment to settlement, arrears work,
 * payment links and a role limit. Each of the loan tests seeds its company by calling server
 * modules with the company's context, then works through the page and checks the text it shows.
 * Steps inside a test build on each other, so numbers such as LN-00001 and RP-00001, and the
 * running amounts, hold only while the steps keep their order. The loan drawer is the common
 * ground: it is reached from a list, a case or the search, and its menu starts most loan actions.
 */
import type { Page } from '@playwright/test';
import { fromMenu, openTab, press, rowAction, rowOf, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { storeSession } from '#e2e/harness/sign-in.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { collateral } from '#server/microfinance/records.ts';
import { approvedApplication, lateBy, paidOutLoan } from '#server/microfinance/testing/paid-out-loan.ts';

/**
 * Found by its id rather than as the top dialog, so a test can go back to the loan after working
 * in a dialog opened from it.
 */
const drawerOf = (page: Page) => page.locator('#modal-loan-detail');

async function fillAndPress(page: Page, values: Record<string, string>, button: string) {
  // Several dialogs can be open at once, so the form is the last one in the page that holds the
  // first label in `values`. That first key must therefore be a field of the intended dialog. The
  // search is made afresh on each call.
  const form = page
    .getByRole('dialog')
    .filter({ has: page.getByLabel(Object.keys(values)[0] ?? '') })
    .last();
  for (const [label, value] of Object.entries(values)) await form.getByLabel(label).fill(value);
  await press(form, button);
}

test('a loan is paid out, funded, repaid, reversed and settled', async ({ page, company }) => {
  approvedApplication(company.context);
  await page.goto('/microfinance/');
  await rowAction(rowOf(page, 'Asha'), 'Disburse');
  await press(topDialog(page), 'Disburse');
  // The payout has emptied the waiting list, and waiting for this text keeps the next press from
  // running ahead of it.
  await expect(page.getByText('Nothing waiting for disbursement')).toBeVisible();
  await press(page, 'Add working capital');
  // The amount arrives already filled in, so the test checks it and records it without typing.
  await expect(page.getByLabel('Cash on hand (TZS)')).toHaveValue('588,000');
  await press(page, 'Record capital');
  await expect(page.locator('#mf-capital-banner')).toBeHidden();

  await page.goto('/microfinance/?tab=payments');
  await screenAction(page, 'Record payment');
  // The loan is looked up by the borrower's phone number, yet the option offered is named by the
  // loan number.
  await topDialog(page).getByLabel('Loan').fill('0754 111 222');
  await page.getByRole('option', { name: 'LN-00001' }).click();
  // Of the 212,000 paid, 200,000 comes off the balance (600,000 to 400,000). The other 12,000 is
  // interest, a third of the 36,000 that the settlement waives further down.
  await fillAndPress(page, { Amount: '212000' }, 'Record payment');
  await expect(toastOf(page)).toContainText('Loan balance: TSh 400,000');
  await rowAction(rowOf(page, 'RP-00001'), 'Edit');
  await fillAndPress(page, { 'Reference number': 'QX71' }, 'Save changes');
  // Saving an edit takes two rounds, first the changed field and then the reason, both behind a
  // button of the same name. Looking for the dialog that holds Reason picks the right one.
  await fillAndPress(page, { Reason: 'It was left out' }, 'Save changes');
  await expect(toastOf(page)).toContainText('Payment updated.');
  await rowAction(rowOf(page, 'RP-00001'), 'Reverse');
  await fillAndPress(page, { Reason: 'Entered twice' }, 'Reverse payment');
  // The missing space is intended: the status and the reason are separate elements, and their text
  // is joined when matched. A reversed payment stays in the list.
  await expect(rowOf(page, 'RP-00001')).toContainText('ReversedEntered twice');

  await page.goto('/microfinance/?tab=loans');
  await rowAction(rowOf(page, 'Asha'), 'View');
  await fromMenu(drawerOf(page), 'Early settlement');
  // The reversal has put the 200,000 back, so the settlement asks for the whole 600,000 again and
  // not for 400,000.
  await expect(page.getByRole('heading', { name: 'Early settlement — TSh 600,000' })).toBeVisible();
  await press(page, 'Settle loan');
  await expect(toastOf(page)).toContainText('Interest waived: TSh 36,000');
  await fromMenu(drawerOf(page), 'Documents');
  await press(page, 'Generate document');
  await choose(page.getByLabel('Document Type'), 'NOC Certificate');
  await press(topDialog(page), 'Generate');
  // The certificate's wording depends on the loan having been settled just before.
  await expect(page.locator('pre')).toContainText('was repaid in full');
});

test('on a phone, a late loan is penalised, pursued and revalued', async ({ page, company: { context } }) => {
  const { loanId, applicationId } = paidOutLoan(context, lateBy(10));
  // The item is inserted straight into the records, tied to both the loan and its application. Its
  // one photo is a PDF, which the Security tab later offers as a button called "Doc 1.pdf" instead
  // of under its own file name.
  const sofa = { type: 'other', description: 'Sofa', estimatedValue: 900_000, status: 'pending_valuation' };
  collateral.insert(context, { ...sofa, loanId, applicationId, photoUrls: ['/api/mf/media/receipt.pdf'] });
  // Set before the first visit, so the page is laid out for a phone from the start.
  await page.setViewportSize(PHONE);
  await page.goto('/microfinance/?tab=loans');
  // Ten days late leaves one instalment of 212,000 missed. The penalty is not in this figure yet,
  // as it is charged in the arrears step below.
  await expect(page.getByText('Overdue 10 days · TSh 212,000 not recorded')).toBeVisible();

  await page.goto('/microfinance/?tab=arrears');
  await rowAction(rowOf(page, 'Asha'), 'Update PAR');
  await expect(toastOf(page)).toContainText('Penalty charged: TSh 5,000');
  await rowAction(rowOf(page, 'Asha'), 'Open a case');
  // The officer is preset to the member of the seeded context, so the case can be opened without
  // choosing one.
  await expect(page.getByLabel('Assigned officer')).toHaveValue(context.member.fullName);
  await press(page, 'Open case');
  await expect(toastOf(page)).toContainText('Collection case created! CC-0001');

  await page.goto('/microfinance/?tab=collections');
  await rowAction(rowOf(page, 'Asha'), 'Case');
  await press(topDialog(page), 'Log action');
  await fillAndPress(page, { 'Description / Notes': 'Rang her shop' }, 'Save Action');
  await expect(topDialog(page)).toContainText('Rang her shop');
  await fromMenu(topDialog(page), 'View loan');
  await fromMenu(drawerOf(page), 'Remove penalty');
  // Only part of the penalty is removed: 212,000 + 5,000 - 2,000 = 215,000, which the drawer must
  // show next.
  await fillAndPress(page, { Reason: 'In hospital', Amount: '2000' }, 'Remove penalty');
  await expect(drawerOf(page)).toContainText('TSh 215,000 not recorded');

  await openTab(page, 'Security');
  await expect(page.getByRole('button', { name: 'Doc 1.pdf' })).toBeVisible();
  await fromMenu(page.locator('#loan-collateral-section'), '+ Revaluation');
  await fillAndPress(page, { 'New Valuation Amount': '750000', Reason: 'Worn' }, 'Save Revaluation');
  await expect(rowOf(page, 'Worn')).toContainText('TSh 750,000');
});

test('a loan is found, repaid through its link, rescheduled and deleted', async ({ page, company }) => {
  paidOutLoan(company.context, lateBy(10));
  const credentials = { appName: 'a', clientId: 'b', clientSecret: 'c' };
  const gateway = { provider: 'azampay', mode: 'sandbox', credentials };
  // The gateway is stored first and then verified with the same body, both through the API, before
  // the page is opened.
  await company.api.post('/api/payments/gateways/credentials', gateway);
  await company.api.post('/api/payments/gateways/credentials/verify', gateway);
  await page.goto('/microfinance/?tab=arrears');
  await page.getByRole('banner').getByRole('button', { name: 'Search' }).click();
  await topDialog(page).locator('input').fill('LN-00001');
  await page.getByRole('option', { name: 'LN-00001' }).click();

  await fromMenu(drawerOf(page), 'Send reminder');
  await press(topDialog(page), 'Send Reminder');
  await expect(toastOf(page)).toContainText('Link: http');
  // Keeps what follows "Link: " in the toast. Reading the text does not wait for certain words to
  // appear, so the assertion just before has to come first.
  const [, link = ''] = (await toastOf(page).innerText()).split('Link: ');
  await openTab(page, 'Payment links');
  await expect(rowOf(page, 'Waiting')).toContainText('TSh 212,000');
  // The checkout gets its own tab, which leaves the loan drawer open on the first page for the
  // steps after it.
  const checkout = await page.context().newPage();
  await checkout.goto(link);
  await press(checkout, 'Pay');
  // Exact matching keeps longer texts that merely contain "Paid" from passing.
  await expect(checkout.getByText('Paid', { exact: true })).toBeVisible();
  await checkout.close();
  // The open page still lists the link as Waiting although the checkout is done. Checking it posts
  // the payment, which then appears as RP-00001.
  await rowAction(rowOf(page, 'Waiting'), 'Check payment');
  await expect(toastOf(page)).toContainText('Payment received and posted to the loan.');
  await openTab(page, 'Payments');
  await expect(rowOf(page, 'RP-00001')).toContainText('TSh 212,000');

  await openTab(page, 'Schedule');
  await fromMenu(drawerOf(page), 'Reschedule');
  await fillAndPress(page, { Reason: 'Her shop burnt down' }, 'Reschedule');
  await expect(drawerOf(page)).toContainText('Rescheduled');
  await fromMenu(drawerOf(page), 'Delete loan');
  await press(topDialog(page), 'Move to Trash');
  await expect(drawerOf(page)).toBeHidden();
});

test('a cashier is turned away from a section outside the role', async ({ page, company, server }) => {
  // The cashier's session must be in the browser context before the page loads, or the visit would
  // not be made as the cashier.
  await storeSession(page.context(), server.url, company.addMember({ roles: ['cashier'] }));
  await page.goto('/microfinance/?tab=arrears');
  // Being turned away has two parts: a toast that gives the reason, and a landing on the branch
  // overview in place of the arrears section.
  await expect(toastOf(page)).toContainText('This section is not part of your role');
  await expect(page.getByRole('heading', { name: 'Branch overview' })).toBeVisible();
});
