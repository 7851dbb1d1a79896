/*
 * Exercises the page frame: moving between sections by sidebar, address and history, guarding
 * forms that are half filled, and recovering when scripts do not arrive. The sample sections write
 * their name into the level 1 heading, which tells the tests where they are. Some steps go through
 * the globals VexlaSidebar and VexlaSearch, and failures are staged with routes that abort or hold
 * scripts.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '#e2e/harness/test.ts';

const FRAME = '/kit/frame/';
const sidebar = (page: Page) => page.getByRole('navigation', { name: 'Main menu' });
const heading = (page: Page) => page.getByRole('heading', { level: 1 });

test.beforeEach(({ company: _company }) => {});

test('the rail moves between sections without being rebuilt, and the address follows', async ({ page }) => {
  await page.goto(FRAME);
  // Unlike a locator, an element handle stays bound to one node. If the rail were built anew, this
  // row would be detached and the isConnected check below would fail.
  const invoices = await sidebar(page).getByRole('link', { name: 'Invoices' }).elementHandle();
  await invoices?.click();
  await expect(heading(page)).toHaveText('Section invoices');
  expect(await invoices?.getAttribute('aria-current')).toBe('page');

  // Purchases is a group, not a section: it unfolds its links and leaves the heading as it was.
  await sidebar(page).getByRole('button', { name: 'Purchases' }).click();
  await expect(sidebar(page).getByRole('link', { name: 'Bills' })).toBeVisible();
  await expect(heading(page)).toHaveText('Section invoices');

  await sidebar(page).getByRole('link', { name: 'Reports' }).click();
  await expect(sidebar(page).getByRole('link', { name: 'Bills' })).toBeHidden();
  await sidebar(page).getByRole('button', { name: 'Statements' }).click();
  await sidebar(page).getByRole('link', { name: 'Balance sheet' }).click();
  await expect(page).toHaveTitle('Balance sheet · Page frame · Vexla Business');
  expect(await invoices?.evaluate((row) => row.isConnected)).toBe(true);

  await page.reload();
  await expect(sidebar(page).getByRole('link', { name: 'Balance sheet' })).toHaveAttribute('aria-current', 'page');
  // Reports was a history step before Balance sheet, and the reload adds none, so one step back
  // lands there.
  await page.goBack();
  await expect(heading(page)).toHaveText('Section reports');
});

test("the sidebar's field jumps to a section, and hiding the rail is remembered", async ({ page }) => {
  await page.goto(FRAME);
  await page.getByPlaceholder('Jump to…').fill('profit');
  await expect(sidebar(page).getByText('Books › Reports › Statements')).toBeVisible();
  await page.keyboard.press('Enter');
  await expect(heading(page)).toHaveText('Section rpt:profit');

  await page.getByRole('button', { name: 'Hide sidebar' }).click();
  // The rail must still be hidden after the reload, so the sidebar is reached through the menu
  // button and goes away again once a section is chosen.
  await page.reload();
  await page.getByRole('button', { name: 'Open menu' }).click();
  await sidebar(page).getByRole('link', { name: 'Payments' }).click();
  await expect(sidebar(page)).toBeHidden();
});

test('leaving a half-filled form asks first', async ({ page }) => {
  // The section is named in the hash here instead of the tab parameter; the Lender field shows
  // that loans opened.
  await page.goto(`${FRAME}#/loans?x=1`);
  await page.getByLabel('Lender').fill('Umoja Bank');
  await sidebar(page).getByRole('link', { name: 'Invoices' }).click();
  await page.getByRole('button', { name: 'Keep editing' }).click();
  await page.getByRole('banner').getByRole('link', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Keep editing' }).click();
  await expect(page.getByLabel('Lender')).toHaveValue('Umoja Bank');
  await sidebar(page).getByRole('link', { name: 'Invoices' }).click();
  await page.getByRole('button', { name: 'Discard' }).click();
  await expect(heading(page)).toHaveText('Section invoices');
});

test('what was typed outlasts the back button, a link to another page, a closed tab and the end of the session', async ({
  page,
  company,
}) => {
  const lender = page.getByLabel('Lender');
  const keepEditing = page.getByRole('button', { name: 'Keep editing' });
  // A start without a network leaves the check of the session for later.
  await page.addInitScript(() => Object.defineProperty(navigator, 'onLine', { value: false }));
  await page.goto(`${FRAME}?tab=invoices`);
  // The global exists only once its script has run, so a call straight after goto could fail.
  await page.waitForFunction(() => 'VexlaSidebar' in globalThis);
  // Moving from invoices to loans within the page adds a history step, which gives goBack
  // something to undo.
  await page.evaluate("VexlaSidebar.selectSection('loans')");
  await lender.fill('Umoja Bank');

  await page.goBack();
  await keepEditing.click();
  await expect(page).toHaveURL(/tab=loans/);
  // A plain link placed in the content, outside the frame's own menus, has to raise the question
  // as well.
  await page.evaluate(() => {
    const link = Object.assign(document.createElement('a'), { href: '/crm/', textContent: 'To the CRM' });
    document.querySelector('main')?.append(link);
  });
  await page.getByRole('link', { name: 'To the CRM' }).click();
  await keepEditing.click();

  const question = page.waitForEvent('dialog');
  const closing = page.evaluate(() => location.reload());
  const dialog = await question;
  expect(dialog.type()).toBe('beforeunload');
  // Dismissing the question cancels the reload, so the same page lives on with its text.
  await dialog.dismiss();
  await closing;

  // The session ends on the server first; the online event then sets off the check that was put
  // off, and the refusal must not clear the form.
  await company.api.post('/api/auth/logout');
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect(page.getByRole('alert')).toContainText('Your session has ended.');
  await expect(lender).toHaveValue('Umoja Bank');

  await page.goBack();
  await page.getByRole('button', { name: 'Discard' }).click();
  await expect(heading(page)).toHaveText('Section invoices');
});

test('the back button closes a dialog before it leaves the section', async ({ page }) => {
  await page.goto(FRAME);
  await sidebar(page).getByRole('link', { name: 'Invoices' }).click();
  await page.evaluate(`VexlaSearch.executeFrontendAction('kit/frame:openNewInvoiceModal')`);
  const editor = page.getByText('Invoice editor');
  await expect(editor).toBeVisible();
  // The open editor uses up the first step back. Only the second one leaves invoices for home.
  await page.goBack();
  await expect(editor).toBeHidden();
  await expect(heading(page)).toHaveText('Section invoices');
  await page.goBack();
  await expect(heading(page)).toHaveText('Section home');
});

test('a double click opens one form', async ({ page }) => {
  for (const [address, action, code] of [
    ['/accounting/?tab=customers', 'New Customer', 'customer-dialog'],
    ['/microfinance/?tab=payments', 'Record payment', 'payment-actions'],
  ] as const) {
    // The dialog's code is held so that both clicks land before it has come. Resolving a promise
    // again does nothing, so the second round runs with the route already open.
    const late = Promise.withResolvers<void>();
    await page.route(`**/assets/${code}*`, (route) => late.promise.then(() => route.fallback()));
    await page.goto(address);
    const start = page.getByRole('main').getByRole('button', { name: action, exact: true }).first();
    for (let time = 1; time <= 2; time += 1) {
      await start.dblclick();
      late.resolve();
      await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
      // A second form would still be open after one Cancel, and the count would not reach 0.
      await expect(page.getByRole('dialog')).toHaveCount(0);
    }
  }
});

test('an action whose code does not arrive says so, and opens once the network is back', async ({ page }) => {
  await page.route(/assets\/(customer-dialog|watch-ledger)/, (route) => route.abort());
  // The page asks for watch-ledger by itself, without a click. That failure has to pass without a
  // message, so the count of 0 is checked before the button is pressed.
  const ownCode = page.waitForEvent('requestfailed', (request) => request.url().includes('watch-ledger'));
  await page.goto('/accounting/?tab=customers');
  await ownCode;
  const start = page.getByRole('main').getByRole('button', { name: 'New Customer', exact: true }).first();
  await start.waitFor();
  await expect(page.getByText('Could not open this.')).toHaveCount(0);
  await start.click();
  await expect(page.getByText('Could not open this. Check your connection.')).toBeVisible();
  // The same button is pressed again without a reload, so a failed load must not be remembered as
  // final.
  await page.unrouteAll();
  await start.click();
  await expect(page.getByRole('dialog')).toBeVisible();
});

test('a section whose code does not arrive says so, and can be tried again', async ({ page }) => {
  await page.route('**/sample-form-*.js', (route) => route.abort());
  await page.goto(`${FRAME}?tab=loans`);
  await expect(page.getByRole('alert')).toContainText('Could not load this section.');
  await page.unrouteAll();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByLabel('Lender')).toBeVisible();
});

test('a page whose menus do not arrive shows its section, and offers to load them again', async ({ page }) => {
  await page.route('**/menus-*.js', (route) => route.abort());
  await page.goto(`${FRAME}?tab=loans`);
  // The menus and the section come in separate scripts, so losing the menus must not take the form
  // with them.
  await expect(page.getByLabel('Lender')).toBeVisible();
  await expect(sidebar(page)).toBeHidden();
  const again = page.getByRole('button', { name: 'Load it now' });
  await expect(again).toBeVisible();
  await page.unrouteAll();
  await again.click();
  await expect(sidebar(page)).toBeVisible();
});

test('a link runs a linkable action or opens a record once, and nothing else', async ({ page }) => {
  await page.goto(`${FRAME}?tab=invoices&action=openNewInvoiceModal`);
  await expect(page.getByText('Invoice editor')).toBeVisible();
  // The action leaves the address once it has run, so a reload would not run it again.
  await expect(page).toHaveURL(`${FRAME}?tab=invoices`);

  // The value has to appear letter for letter; read as markup, its tags would vanish from the
  // text.
  await page.goto(`${FRAME}?customer=<b>7</b>`);
  await expect(page.getByText('Customer <b>7</b>')).toBeVisible();

  // None of these may run from a link. Plain objects inherit constructor, so a bare lookup by name
  // would find something even though no such action was listed.
  for (const action of ['emptyTrash', 'vxAlert', 'constructor']) {
    await page.goto(`${FRAME}?action=${action}`);
    await expect(page).toHaveURL(FRAME);
    await expect(heading(page)).toHaveText('Section home');
    await expect(page.locator('[aria-modal]')).toHaveCount(0);
  }
});

test('the assistant reads and drives the page by action key', async ({ page }) => {
  await page.goto(FRAME);
  await expect(sidebar(page)).toBeVisible();
  expect(await page.evaluate(`VexlaSearch.navigateFrontend({ tab: 'bills' }).mode`)).toBe('in-page');
  await expect(heading(page)).toHaveText('Section bills');
  // The spaces around the key are trimmed before the lookup, so the error names a:b.
  await expect(page.evaluate(`VexlaSearch.executeFrontendAction(' a:b ')`)).rejects.toThrow(
    'frontend_action_not_found:a:b',
  );
  // A key taken from the page's own snapshot has to be accepted as it is; the first one listed
  // opens the invoice editor.
  await page.evaluate(
    `VexlaSearch.executeFrontendAction(VexlaSearch.getFrontendContextSnapshot().actions[0].actionKey)`,
  );
  await expect(page.getByText('Invoice editor')).toBeVisible();

  // The module name loses its slashes and capitals, so /Dashboard/ leads to /dashboard/, and the
  // space in the tab is written as a plus sign.
  await page.evaluate(`VexlaSearch.navigateFrontend({ module: '/Dashboard/', tab: 'a b' })`);
  await expect(page).toHaveURL('/dashboard/?tab=a+b');
});
