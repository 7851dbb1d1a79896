/*
 * Tests who may change or pay farm costs by signing in different colleagues on one page and
 * comparing the screens with the stored farm copy. A test writes the copy on the server first,
 * then opens a section, acts, and reads the copy again. Saves happen after the click, so stored
 * values are mostly polled. Some tests rewrite the copy between two people's steps, to check that
 * an approval respects what has changed meanwhile. Payments are followed further, into the
 * accounting documents.
 */
import type { Page } from '@playwright/test';
import type { FarmBlob } from '#contract/farming/manage/farm-records.ts';
import { defaultSecurity, memberKey } from '#contract/farming/roles.ts';
import { agree, openTab, press, rowAction, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { farmWorkers } from '#server/farming/labour/labour-collections.ts';
import { farmBlobOf, farmCopy, storeFarmCopy } from '#server/farming/manage/farm-copy.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

/**
 * The worker reference joins a kind and an id, and its second half must match the vibarua record
 * below for the work to count as that person's.
 */
const WORK = { plotId: 'plot-1', status: 'done', kind: 'Labour', workerId: 'vibarua:vib-1' };

/**
 * Holds one paid activity and two unpaid costs, so a test can pick either case: Top dressing is
 * paid, Weeding and Diesel are not. The tags in the worker's name must show up as plain text.
 */
const FARM: Partial<FarmBlob> = {
  farms: [{ id: 'farm-1', name: 'Shamba Kuu' }],
  plots: [{ id: 'plot-1', farmId: 'farm-1', name: 'Plot A', sizeAcres: 2.5 }],
  vibarua: [{ id: 'vib-1', name: '<b>Juma</b> Ally' }],
  activities: [
    { ...WORK, id: 'act-1', action: 'Top dressing', totalCost: 210_000, paid: true },
    { ...WORK, id: 'act-2', action: 'Weeding', totalCost: 40_000 },
  ],
  expenses: [{ id: 'exp-1', farmId: 'farm-1', description: 'Diesel', amount: 30_000 }],
};

/**
 * The role given here is the company role. The role inside farming can be assigned separately, as
 * later tests do.
 */
const colleague = (company: SignedIn, fullName: string, role: string) =>
  company.addMember({ fullName, roles: [role], moduleAccess: ['contract_farming'] });

/**
 * Every call loads the page anew, so a colleague who has just signed in sees the currently stored
 * copy.
 */
async function openSection(page: Page, tab: string) {
  await page.goto(`/contract-farming/?mode=farm_manage&tab=${tab}`);
}

test('a paid cost changes only once an accountant and the owner have approved, and nothing else does', async ({
  page,
  company,
  signInAs,
}) => {
  storeFarmCopy(company.context, FARM);
  // This is a function so that each poll reads the copy again instead of looking at an old
  // snapshot.
  const stored = () => farmBlobOf(company.context);
  await signInAs(colleague(company, 'Mussa Kileo', 'manager'));
  await openSection(page, 'activities');
  await rowAction(rowOf(page, 'Top dressing'), 'Edit');
  await topDialog(page).getByLabel(/cost/i).last().fill('200000');
  await topDialog(page).locator('[type=submit]').click();
  // Saving a paid cost files a request instead of changing the activity. Going on before it is
  // stored could open an approvals list without it.
  await expect.poll(() => stored().approvalRequests).toHaveLength(1);
  await openSection(page, 'approvals');
  await expect(rowOf(page, 'TSh 210,000 → TSh 200,000')).toContainText('Needs accountant AND owner/admin approval.');

  await signInAs(colleague(company, 'Grace Mollel', 'accountant'));
  await openSection(page, 'approvals');
  await rowAction(rowOf(page, 'Paid activity edit'), 'Approve');
  await expect(rowOf(page, 'Paid activity edit')).toContainText('Needs owner/admin approval.');
  await expect.poll(() => stored().approvalRequests[0]?.approvals.accountant?.name).toBe('Grace Mollel');
  // One approval of the two leaves the cost at 210,000.
  expect(stored().activities[0]).toMatchObject({ totalCost: 210_000 });

  // The activity changes between the request and the final approval. Applying the request must
  // alter the cost and keep this newer worker name, so it cannot simply put back the activity as
  // it was when requested.
  const renamed = stored().activities.map((activity) => ({ ...activity, workerName: 'Changed since' }));
  storeFarmCopy(company.context, { ...stored(), activities: renamed });
  await signInAs(company);
  await openSection(page, 'approvals');
  await rowAction(rowOf(page, 'Paid activity edit'), 'Approve');
  await expect(toastOf(page)).toContainText('Paid activity change applied.');
  await expect.poll(() => stored().activities[0]).toMatchObject({ totalCost: 200_000, workerName: 'Changed since' });
});

test('without two approvals, a corrected cost says what Accounting still holds', async ({ page, company }) => {
  const paid = { id: 'act-1', action: 'Weeding', totalCost: 600_000, paid: true, accountingInvoiceId: 'doc-1' };
  // With dual approval switched off, the edit to a paid activity is saved at once. The activity
  // already has an accounting reference, so the message names it with the earlier amount: the cost
  // drops from 600,000 to 60,000, while EXP-0001 stays at 600,000.
  storeFarmCopy(company.context, {
    activities: [{ ...paid, accountingReferenceNumber: 'EXP-0001' }],
    security: { ...defaultSecurity(), requirePaidActivityDualApproval: false },
  });
  await openSection(page, 'activities');
  await rowAction(rowOf(page, 'Weeding'), 'Edit');
  await topDialog(page).getByLabel(/cost/i).last().fill('60000');
  await topDialog(page).locator('[type=submit]').click();
  await expect(toastOf(page)).toContainText('EXP-0001 in Accounting still has TSh 600,000.');
});

test('a requested payment is approved into the books, and an assigned role lets a member pay', async ({
  page,
  company,
  signInAs,
}) => {
  storeFarmCopy(company.context, FARM);
  const stored = () => farmBlobOf(company.context);
  // Kept in a variable because the same person signs in again at the end, with a farming role by
  // then.
  const officer = colleague(company, 'Neema Shayo', 'staff');
  await signInAs(officer);
  await openSection(page, 'pending-payments');
  await rowAction(rowOf(page, 'Weeding'), 'Request');
  await expect(rowOf(page, 'Weeding')).toContainText('Awaiting accountant');
  await expect.poll(() => stored().approvalRequests).toHaveLength(1);

  await signInAs(company);
  await openSection(page, 'approvals');
  await expect(rowOf(page, 'Weeding')).toContainText('40,000');
  // Corrected after this page was read.
  const activities = stored().activities.map((own) => (own.id === 'act-2' ? { ...own, totalCost: 38_000 } : own));
  // The owner's open page still shows 40,000 while the stored cost is now 38,000.
  storeFarmCopy(company.context, { ...stored(), activities });
  // The first click approves an amount that is out of date, so it brings a notice with the new
  // figure. The second click, made with that figure known, posts the payment.
  await rowAction(rowOf(page, 'Weeding'), 'Approve');
  await expect(toastOf(page)).toContainText('a colleague has changed the amount to TSh 38,000');
  await rowAction(rowOf(page, 'Weeding'), 'Approve');
  await expect(toastOf(page)).toContainText('Activity payment posted to Accounting.');
  // Both conditions must hold for the same link, which singles out the farming settings from any
  // other link called Settings.
  await page.getByRole('link', { name: 'Settings', exact: true }).and(page.locator('[href*="tab=settings"]')).click();
  await page.getByLabel('Role of Neema Shayo').selectOption('Accountant');
  await press(rowOf(page, 'Neema Shayo'), 'Save role');
  await openTab(page, 'Audit trail');
  // Row 0 is the heading row, so row 1 is the latest entry.
  await expect(page.getByRole('row').nth(1)).toContainText('Farming role assigned');
  // Roles are stored under a key made from the member, so only the values are compared.
  await expect.poll(() => Object.values(stored().security.memberRoles)).toEqual(['accountant']);

  await signInAs(officer);
  await openSection(page, 'pending-payments');
  await rowAction(rowOf(page, 'Diesel'), 'Pay');
  await agree(page);
  // The books hold exactly two documents: Weeding at the corrected 38,000 and Diesel at 30,000.
  // The refused first approval therefore posted nothing.
  await expect
    .poll(() => documents.list(company.context).map(({ totalAmount }) => totalAmount))
    .toEqual([38_000, 30_000]);
});

test('an executive finds nothing to change, and a worker only work', async ({ page, company, signInAs }) => {
  const asked = colleague(company, 'Neema Shayo', 'staff');
  // The executive role is stored under the member's key before sign-in and applies although the
  // company role is staff.
  const security = { ...defaultSecurity(), memberRoles: { [memberKey(asked.member.userId)]: 'executive' } };
  storeFarmCopy(company.context, { ...FARM, security });
  const before = farmCopy.read(company.context);
  // The pattern is anchored at the start and needs a word to end after the verb, so "Pay" and "Pay
  // now" match but "Payments" does not.
  const named = { name: /^(New|More actions|Restore|Empty Trash|(Add|Edit|Delete|Start|Request|Pay)\b.*)$/ };
  const offers = page.locator('.screen-actions').getByRole('button').or(page.getByRole('button', named));
  await signInAs(asked);
  for (const tab of ['farms', 'activities', 'expenses', 'pending-payments', 'trash']) {
    await openSection(page, tab);
    // Content must be visible first, since a count of zero would also pass on a page that has not
    // loaded yet.
    await expect(page.getByText(/Shamba Kuu|Weeding|Diesel|empty/).first()).toBeVisible();
    await expect(offers).toHaveCount(0);
  }
  // An address can ask for the add form directly, without any button, so the role has to be
  // checked there as well.
  await page.goto('/contract-farming/?action=fm-add-farm');
  await expect(toastOf(page)).toContainText('Your farming role does not allow this.');
  expect(farmCopy.read(company.context)).toEqual(before);

  await signInAs(colleague(company, 'Hamisi Juma', 'worker'));
  await openSection(page, 'activities');
  await rowAction(rowOf(page, 'Weeding'), 'Reopen');
  // Index 1 is Weeding, which starts as done. Reopening it is a change a worker may make.
  await expect.poll(() => farmBlobOf(company.context).activities[1]?.status).toBe('pending');
  await expect(page.getByRole('button', { name: 'Add Activity' }).or(page.getByText('New')).first()).toBeVisible();
  await openSection(page, 'vibarua');
  await expect(rowOf(page, '<b>Juma</b> Ally').getByRole('button', { name: 'Request payment' })).toBeVisible();

  // Access to the module is not enough: this company role brings no farming role with it, and none
  // was assigned.
  await signInAs(colleague(company, 'Asha Omari', 'inventory_manager'));
  await openSection(page, 'farms');
  await expect(page.getByText('You have no farming role yet')).toBeVisible();
});

test("a kibarua's dashboard sums their work, saves an edit, links on and prints", async ({ page, company }) => {
  storeFarmCopy(company.context, FARM);
  await openSection(page, 'vibarua');
  // Opening the section links the vibarua to a worker record on the server. The rate saved below
  // goes to that record, so the link must exist first.
  await expect.poll(() => farmBlobOf(company.context).vibarua[0]?.backendWorkerId).toBeTruthy();
  await rowAction(rowOf(page, '<b>Juma</b> Ally'), 'Open');
  const dashboard = page.getByRole('dialog', { name: '<b>Juma</b> Ally' });
  // Weeding alone counts as unpaid. Top dressing's 210,000 is already paid and stays out of the
  // sum.
  await expect(dashboard.getByRole('group', { name: 'Not paid' })).toContainText('TSh 40,000');
  await dashboard.getByRole('textbox', { name: 'Daily rate' }).fill('9500');
  // Moving the focus out of the field is what saves the rate; there is no save button to press.
  await page.keyboard.press('Shift+Tab');
  await expect(dashboard.getByRole('group', { name: 'Daily rate' })).toContainText('TSh 9,500');
  await expect.poll(() => farmWorkers.list(company.context)).toMatchObject([{ dailyRateTzs: 9500 }]);

  // The wait begins before the button is pressed and is awaited afterwards, so a quick download is
  // not missed.
  const download = page.waitForEvent('download');
  await press(dashboard, 'Print');
  expect((await download).suggestedFilename()).toMatch(/^kibarua-.*\.pdf$/);
  await press(dashboard, 'Weeding');
  await expect(page.getByRole('dialog', { name: 'Weeding' })).toBeVisible();
});
