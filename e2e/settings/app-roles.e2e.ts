/*
 * Checks that roles given inside single apps agree with the list of apps a member may open, and
 * that screens offer a member only what the role allows. Most checks pair a change made on screen
 * with the member's moduleAccess as the server reports it, polled because the change reaches the
 * server some time after the click. Where the rights themselves are in question, signInAs turns
 * the page over to the member, so the order matters: what an administrator prepares comes before
 * it.
 */
import type { Page } from '@playwright/test';
import type { TeamMember } from '#contract/team/team-member.ts';
import { agree, openTab, press, rowAction, rowOf, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';

/**
 * It returns once Save is pressed, without waiting for the result, so each caller has to wait for
 * a change or a toast itself.
 */
async function assignRole(page: Page, name: string, role: string) {
  await page.goto('/tarvolt360/?mode=fleet&tab=settings:team');
  await press(page, 'Assign role');
  await choose(topDialog(page).getByLabel('User'), name);
  await choose(topDialog(page).getByRole('combobox', { name: 'Role' }), role);
  await press(topDialog(page), 'Save');
}

test('whoever is given a role or access inside an app can open that app', async ({ page, company, signInAs }) => {
  const neema = company.addMember({ fullName: 'Neema Lyimo' });
  // The whole reply is searched as text, so the expected apps must stand next to each other in
  // this order. The second check therefore also shows that granting hosting kept the app given
  // before.
  const ticks = () => company.api.get('/api/auth/team/members').then((reply) => JSON.stringify(reply));
  await assignRole(page, 'Neema Lyimo', 'Tarvolt administrator');
  await expect.poll(ticks).toContain('"teamwork","tarvolt360"');

  await page.goto('/web-hosting/?tab=access');
  await screenAction(page, 'Grant access');
  await choose(topDialog(page).getByLabel('Team member'), 'Neema Lyimo');
  await press(topDialog(page), 'Grant access');
  await expect.poll(ticks).toContain('"teamwork","tarvolt360","web_hosting"');

  await signInAs(neema);
  await page.goto('/tarvolt360/?mode=fleet');
  await expect(page.getByText('Fleet snapshot')).toBeVisible();
  await page.goto('/web-hosting/');
  // The message about hosting not yet bought belongs to the opened app, so seeing it is proof that
  // she got in.
  await expect(page.getByText("You haven't purchased hosting yet.")).toBeVisible();

  // Only an administrator may tick, so she is told who can.
  company.addMember({ fullName: 'Juma Kweka' });
  // The page still belongs to Neema, who may give this role but not open the app to others. The
  // role is saved, and the toast says what is left for an administrator to do.
  await assignRole(page, 'Juma Kweka', 'Fleet manager');
  await expect(toastOf(page)).toContainText('once an administrator has ticked it for them');
});

test("a lender's accountant comes into the loans, and not into the company's books", async ({
  page,
  company,
  signInAs,
}) => {
  const neema = company.addMember({ fullName: 'Neema Lyimo' });
  await page.goto('/microfinance/?tab=settings');
  await openTab(page, 'Users');
  await rowAction(rowOf(page, 'Neema Lyimo'), 'Edit');
  await choose(topDialog(page).getByRole('combobox', { name: 'Role' }), 'Accountant');
  await press(topDialog(page), 'Save changes');
  await expect(toastOf(page)).toContainText('User updated!');

  await signInAs(neema);
  // Asking with her own session tests the server's answer and not merely what the screens hide:
  // 200 for the loans, 403 for the books.
  expect((await neema.api.send('GET', '/api/mf/loans')).status).toBe(200);
  expect((await neema.api.send('GET', '/api/accounting/trial-balance')).status).toBe(403);
  await page.goto('/microfinance/?tab=loans');
  await expect(page.getByRole('heading', { name: 'Loans' })).toBeVisible();
});

test('an owner who takes a hotel role can give it back', async ({ page, company }) => {
  await page.goto('/hotel/?tab=roles');
  await screenAction(page, 'Assign user');
  // The owner is the one assigned, so the removal below is done by someone who now holds the
  // narrower role.
  await choose(topDialog(page).getByLabel('Team member'), company.member.fullName);
  await choose(topDialog(page).getByRole('combobox', { name: 'Role' }), 'Housekeeping');
  await press(topDialog(page), 'Assign');
  await expect(toastOf(page)).toContainText('Assignment saved');
  await page.goto('/hotel/?tab=roles');
  // Nobody can tell then whether the whole app would be open to them.
  await page.route('**/api/auth/team/members*', (route) => route.abort());
  await rowAction(rowOf(page, company.member.fullName), 'Remove');
  await agree(page);
  await expect(toastOf(page)).toContainText('Network error');
  await expect(rowOf(page, company.member.fullName)).toBeVisible();
  // The same steps succeed once the list can be read again, so the failed attempt has left nothing
  // half done.
  await page.unroute('**/api/auth/team/members*');
  await rowAction(rowOf(page, company.member.fullName), 'Remove');
  await agree(page);
  await expect(page.getByText('No assignments yet.')).toBeVisible();
});

test('a role that is taken back leaves its holder no more than before', async ({ page, company }) => {
  const { member } = company.addMember({ fullName: 'Neema Lyimo', roles: ['accountant'] });
  // Gives only this member's apps, or undefined if she is not in the list. The comparisons sort
  // both sides, as the order does not matter here.
  const ticks = async () => {
    const { members } = await company.api.get<{ members: TeamMember[] }>('/api/auth/team/members');
    return members.find(({ userId }) => userId === member.userId)?.moduleAccess;
  };
  // These are the apps she has before anything is changed. Both ways of taking a role back must
  // end at exactly this list, neither keeping manufacturing nor losing one of her own.
  const own = ['accounting', 'payments', 'tra_vfd', 'filing_pro', 'teamwork'];
  await page.goto('/manufacturing/?tab=coffee-setup');
  await openTab(page, 'People');
  const role = rowOf(page, 'Neema Lyimo').getByRole('checkbox', { name: 'Warehouse Manager' });
  await role.click();
  await expect.poll(async () => (await ticks())?.toSorted()).toEqual([...own, 'manufacturing'].toSorted());
  // The second click unticks her only role there, which raises the question whether the app should
  // be closed to her too. "Close the app" is the answer that also takes manufacturing off her
  // list.
  await role.click();
  await press(page, 'Close the app');
  await expect.poll(async () => (await ticks())?.toSorted()).toEqual(own.toSorted());

  // Each named box is clicked, which turns it over, so the same call gives a role the first time
  // and takes it away the next. It ends at Save, where a question may still be waiting for an
  // answer.
  const change = async (...boxes: string[]) => {
    await page.goto('/settings/?tab=team');
    await rowAction(rowOf(page, 'Neema Lyimo'), 'Edit');
    for (const name of boxes) await topDialog(page).getByRole('checkbox', { name, exact: true }).click();
    await press(topDialog(page), 'Save');
  };
  // Both the app and a role in it are ticked, so that the next call, which unticks the role alone,
  // leaves the app without one.
  await change('Manufacturing', 'Storekeeper');
  await expect(rowOf(page, 'Neema Lyimo')).toContainText('Storekeeper');
  const question = page.getByRole('alertdialog');
  await change('Storekeeper');
  await expect(question).toContainText('Neema Lyimo will have no role left in Manufacturing');
  // Whoever leaves without an answer has taken nothing away.
  await page.keyboard.press('Escape');
  // Escape closes the question but not the form, whose box is still unticked, so saving has to ask
  // again.
  await press(topDialog(page), 'Save');
  await expect(question).toBeVisible();
  // The handler must be in place before the reload, since the browser may ask whether to leave the
  // unsaved form and the reload would wait for the answer.
  page.once('dialog', (dialog) => dialog.accept());
  await page.reload();
  await expect(rowOf(page, 'Neema Lyimo')).toContainText('Storekeeper');
  await change('Storekeeper');
  await press(page, 'Close the app');
  await expect.poll(async () => (await ticks())?.toSorted()).toEqual(own.toSorted());
});

test('a member is offered nothing that only an administrator may do', async ({ page, company, signInAs }) => {
  await company.api.put('/api/accounting/transaction-lock', { date: '2025-12-31', reason: '' });
  await company.api.post('/api/manufacturing/actions', {
    actionType: 'expense-record',
    details: { 'Expense type': 'Diesel', Amount: '50000' },
  });
  // These records give the screens below something to show. Without a row for Diesel or Chips, a
  // missing Edit button would prove nothing.
  await company.api.post('/api/manufacturing/actions', { actionType: 'menu-item', details: { name: 'Chips' } });
  const moduleAccess = ['accounting', 'crm', 'manufacturing', 'payments'];
  await signInAs(company.addMember({ roles: ['accountant', 'factory_supervisor'], moduleAccess }));

  await page.goto('/accounting/?tab=transaction-locking');
  await expect(page.locator('#currentLockDate')).toContainText('Locked before 31/12/2025');
  // A count of zero is also met by a page that has not loaded yet. That is why each such check
  // follows one for something visible on the same screen.
  await expect(page.getByRole('button', { name: /Lock$|Lock Date/ })).toHaveCount(0);

  await page.goto('/payments/?tab=gateways');
  await expect(page.getByText('An administrator sets this up.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Configure' })).toHaveCount(0);

  await page.goto('/crm/?action=openCrmWhatsAppCompose');
  await expect(topDialog(page)).toContainText('An administrator sets this up.');
  await expect(page.getByLabel('Access token')).toHaveCount(0);

  await page.goto('/manufacturing/?mode=factory&tab=expenses');
  await expect(rowOf(page, 'Diesel')).toBeVisible();
  await expect(rowOf(page, 'Diesel').getByRole('button', { name: 'Edit' })).toHaveCount(0);
  await page.goto('/manufacturing/?mode=factory&tab=products');
  await rowOf(page, 'Chips').getByText('Chips').click();
  await expect(topDialog(page)).toContainText('No recipe yet.');
  await expect(topDialog(page).getByRole('button', { name: /Edit|More actions/ })).toHaveCount(0);
});
