/*
 * Drives the company, branch and shop switchers in the banner and checks what a choice does to
 * later requests, reloads, other tabs and open forms. Fixtures are written straight through the
 * server's stores, while the choices are made in the browser. Most steps go through one helper
 * that presses a banner button, picks a row and waits for the page load which a choice causes. The
 * banner button's name shows the current choice, so it serves both as the way in and as the proof
 * of the result.
 */
import type { Page } from '@playwright/test';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import { addBranch, branches, warehouses } from '#server/platform/company/locations.ts';

/**
 * A string name matches any part of the button's name, ignoring case: 'All branches' also finds
 * 'Amani Traders Ltd · All branches'.
 */
const trigger = (page: Page, name: string) => page.getByRole('banner').getByRole('button', { name });

async function choose(page: Page, from: string, row: string) {
  await trigger(page, from).click();
  // The wait begins before the row is pressed; begun afterwards, it could miss a quick load and
  // hang until the timeout.
  const reloaded = page.waitForEvent('load');
  await page.getByRole('dialog').getByRole('button', { name: row }).click();
  await reloaded;
}

test('a chosen branch rides on requests, survives a reload and stays with its company', async ({
  page,
  company,
  server,
}) => {
  const { branchId } = addBranch(company.context, { name: 'Arusha' });
  // The owner has the same email as the signed-in member, which puts both companies in that
  // person's switcher.
  server.createCompany({ company: { displayName: 'Baraka Farms' }, owner: { email: company.member.email } });
  await page.goto('/kit/frame/');

  await trigger(page, 'Amani Traders Ltd · All branches').click();
  await expect(page.getByText('New entries go to Head Office.')).toBeVisible();
  await page.keyboard.press('Escape');

  // Listening starts before the choice, so that a request sent early in the reload is not missed.
  const carried = page.waitForRequest((request) => request.headers()['x-active-branch'] === branchId);
  await choose(page, 'Amani Traders Ltd · All branches', 'Arusha');
  await carried;
  await choose(page, 'Amani Traders Ltd · Arusha', 'Baraka Farms');
  // Baraka Farms has just opened on all its branches. Coming back must restore Arusha, which shows
  // that the choice is kept per company.
  await choose(page, 'Baraka Farms · All branches', 'Amani Traders Ltd');
  await expect(trigger(page, 'Amani Traders Ltd · Arusha')).toBeVisible();

  // The remembered choice now names a branch that is gone, and the reload has to fall back to all
  // branches.
  branches.remove(company.context, branchId);
  await page.reload();
  await expect(trigger(page, 'Amani Traders Ltd · All branches')).toBeVisible();
});

test('a tab asks before it follows another one into a different company', async ({ page, company, server }) => {
  server.createCompany({ company: { displayName: 'Baraka Farms' }, owner: { email: company.member.email } });
  // A page of the same browser context shares its cookies and local storage, as a second tab does.
  const other = await page.context().newPage();
  for (const tab of [page, other]) await tab.goto('/kit/frame/');
  await expect(trigger(page, 'Amani Traders Ltd')).toBeVisible();
  await choose(other, 'Amani Traders Ltd', 'Baraka Farms');

  await page.reload();
  await expect(trigger(page, 'Baraka Farms')).toBeVisible();
  await page.getByRole('button', { name: 'Back to Amani Traders Ltd' }).click();
  await expect(trigger(page, 'Amani Traders Ltd')).toBeVisible();
  // The first tab has switched back by now, so this one, which had chosen Baraka Farms, is the one
  // that is asked. Once it has agreed to stay, a further reload must not ask again.
  await other.reload();
  await other.getByRole('button', { name: 'Stay in Amani Traders Ltd' }).click();
  await other.reload();
  await expect(trigger(other, 'Amani Traders Ltd')).toBeVisible();
  await expect(other.getByRole('button', { name: /^Back to/ })).toHaveCount(0);
});

test('a long panel is searched by keyboard, and a shop is chosen beside it', async ({ page, company }) => {
  // The second name holds markup that must appear as plain text: the button is looked up below
  // with its tags spelled out.
  for (const name of ['Main Store', '<i>Mbeya</i>']) addBranch(company.context, { name });
  await page.goto('/kit/frame/');
  await choose(page, 'All shops', 'Main Shop');
  await expect(trigger(page, 'Shop or warehouse: Main Shop')).toBeVisible();

  await trigger(page, 'Head Office').click();
  await expect(page.getByRole('button', { name: '<i>Mbeya</i>' })).toBeVisible();
  const field = page.getByRole('searchbox', { name: 'Search companies and branches' });
  await field.fill('nowhere');
  await expect(page.getByText('No matches')).toBeVisible();
  // Escape empties the field but leaves the panel open, since the same field is filled again right
  // after.
  await field.press('Escape');
  await expect(field).toHaveValue('');
  // Case and surplus spaces are ignored, so this finds 'Main Store', and Enter chooses it without
  // the mouse.
  await field.fill('  MAIN   store ');
  await field.press('Enter');
  await expect(trigger(page, 'Amani Traders Ltd · Main Store')).toBeVisible();
});

test('a shop of another branch brings that branch along, and gives the earlier choice back', async ({
  page,
  company,
  signInAs,
}) => {
  const { branchId } = addBranch(company.context, { name: 'Arusha' });
  const member = company.addMember({ accessAllBranches: false, branchIds: [company.branchId, branchId] });
  // The same steps run for someone with access to all branches and for a member limited to two.
  // Each pass ends on 'All shops', so nothing chosen is left over for the next one.
  for (const person of [company, member]) {
    await signInAs(person);
    await page.goto('/kit/frame/');
    // The first request that carries a shop is the one examined, and it must already carry the
    // shop's own branch as well.
    const carried = page.waitForRequest((request) => Boolean(request.headers()['x-active-warehouse']));
    await choose(page, 'All shops', 'Arusha Shop');
    expect((await carried).headers()['x-active-branch']).toBe(branchId);
    await expect(trigger(page, 'Amani Traders Ltd · Arusha')).toBeVisible();
    await choose(page, 'Shop or warehouse: Arusha Shop', 'All shops');
    await expect(trigger(page, 'Amani Traders Ltd · All branches')).toBeVisible();
  }

  // This part runs as the limited member, who signed in last.
  await choose(page, 'All shops', 'Arusha Shop');
  await page.setViewportSize(PHONE);
  await expect(page.getByRole('banner').getByText('Arusha Shop')).toBeInViewport();
  const { warehouseId } = warehouses.findBy(company.context, { branchId }) ?? {};
  // The chosen shop is closed on the server. After the reload the branch that came along with it
  // must go too, not stay behind alone.
  warehouses.update(company.context, warehouseId ?? '', { status: 'inactive' });
  await page.reload();
  await expect(trigger(page, 'Amani Traders Ltd · All branches')).toBeVisible();
});

test('a member tied to a branch sees it and cannot leave it', async ({ page, company, signInAs }) => {
  const { branchId } = addBranch(company.context, { name: 'Arusha' });
  await signInAs(company.addMember({ accessAllBranches: false, branchIds: [branchId] }));
  await page.goto('/kit/frame/');
  await trigger(page, 'Amani Traders Ltd · Arusha').click();
  const rows = page.getByRole('list', { name: 'Branches' });
  // A string must match the whole text of the list, so a second branch in it would fail here.
  await expect(rows).toHaveText('Arusha');
  await expect(rows.getByRole('button')).toHaveCount(0);
  await expect(page.getByText('SMS balance')).toBeHidden();
});

test('another branch asks before a half-filled form is filled afresh', async ({ page, company }) => {
  addBranch(company.context, { name: 'Arusha' });
  await page.goto('/microfinance/?tab=settings');
  const field = page.getByRole('main').getByRole('textbox').first();
  await field.fill('Umoja Microfinance');
  await trigger(page, 'All branches').click();
  // The shared helper does not fit here, because it waits for a load and the question has to come
  // before one.
  await page.getByRole('dialog').getByRole('button', { name: 'Arusha' }).click();
  await page.getByRole('button', { name: 'Keep editing' }).click();
  await expect(field).toHaveValue('Umoja Microfinance');
  await expect(trigger(page, 'All branches')).toBeVisible();
});
