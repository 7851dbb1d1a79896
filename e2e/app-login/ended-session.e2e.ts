/*
 * Ends a session on the server while an invoice is still open in the browser, and checks that the
 * form outlives signing in again and can then be saved. One test signs in within the window
 * itself, running as the installed app; the other leaves that to a second page in the same browser
 * context. In both, the session is ended through the API, so the page learns of it only at its
 * next request.
 */
import type { Page } from '@playwright/test';
import { addCustomer, openNewInvoice, typeTaxedLine } from '#e2e/accounting/books.ts';
import { agree, press } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import type { RunningServer } from '#server/start-server.ts';
import { runAsInstalledApp, signInWithCode } from './installed-app.ts';

/**
 * Signs in through the window that lies over the page, without leaving the form. The code is read
 * from the server's outbox, and only after the code field has appeared, since the message is not
 * sent before. findLast takes the newest one, as an address may have had several, and its first
 * six characters are the code.
 */
async function signInAgain(page: Page, server: RunningServer, email: string): Promise<void> {
  const window = page.getByRole('dialog', { name: 'Sign in again' });
  await window.getByLabel('Email or phone number').fill(email);
  await window.getByRole('button', { name: 'Send sign-in code' }).click();
  await window.getByLabel('Sign-in code').waitFor();
  const text = server.outbox().findLast(({ to }) => to === email)?.text ?? '';
  await window.getByLabel('Sign-in code').fill(text.slice(0, 6));
  await window.getByRole('button', { name: 'Sign in' }).click();
}

test('a session that ends after an invoice lost its reply is taken up again from the form, which is stored once', async ({
  page,
  server,
  company,
}) => {
  await runAsInstalledApp(page);
  await addCustomer(company, 'Juma Builders');
  const editor = await openNewInvoice(page);
  await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await typeTaxedLine(editor, 'Doors', 3, 50_000);
  const save = editor.getByRole('button', { name: /^Save/ }).last();
  // It is stored, and the page never hears of it.
  await page.route('**/api/accounting/invoices*', async (route) => {
    // Only the saving POST loses its reply; reads of the same address go on as usual.
    if (route.request().method() !== 'POST') return route.fallback();
    await route.fetch();
    return route.abort();
  });
  await save.click();
  await expect(editor.getByRole('alert')).toContainText('Network error');
  await page.unrouteAll({ behavior: 'wait' });
  await company.api.post('/api/auth/logout');
  await save.click();

  // A colleague from the same company is still another account, and must not take over a form
  // begun by someone else.
  const { member } = company.addMember({ roles: ['accountant'] });
  await signInAgain(page, server, member.email);
  await expect(page.getByText('That is another account.')).toBeVisible();
  await page.keyboard.press('Escape');
  await press(page, 'Discard');
  await page.locator('.app-notice').getByRole('button', { name: 'Sign in' }).click();
  await signInAgain(page, server, company.member.email);
  await expect(page.locator('.toast')).toContainText('You are signed in again');
  await expect(page.locator('.app-notice')).toHaveCount(0);
  await save.click();
  await expect(editor).toBeHidden();
  // The API client was signed out above, so the check borrows the session that the page has just
  // stored.
  const session = await page.evaluate(() => localStorage.getItem('vexla-auth-token'));
  const reply = await page.request.get('/api/accounting/invoices?documentType=invoice', {
    headers: { Authorization: `Bearer ${session}` },
  });
  // 3 doors at 50,000 make 150,000, and 18% tax brings that to 177,000. One entry in the list
  // means that two saves stored one invoice.
  expect((await reply.json()).invoices).toMatchObject([{ totalAmount: 177_000 }]);
});

test('a browser tab, which may not sign in, names the installed app, and takes up its session', async ({
  page,
  context,
  server,
  company,
}) => {
  await addCustomer(company, 'Juma Builders');
  const editor = await openNewInvoice(page);
  await choose(editor.getByRole('combobox', { name: 'Customer' }), 'Juma Builders');
  await typeTaxedLine(editor, 'Doors', 3, 50_000);
  await company.api.post('/api/auth/logout');
  const save = editor.getByRole('button', { name: /^Save/ }).last();
  await save.click();
  await expect(page.getByRole('alertdialog')).toContainText('Open the installed Vexla app');
  await agree(page);

  // A page of the same context shares its storage with the tab, which is how the tab can find the
  // new session.
  const app = await context.newPage();
  await runAsInstalledApp(app);
  await app.goto('/dashboard/', { waitUntil: 'commit' });
  await signInWithCode(app, server, company.member.email);
  await expect(app).toHaveURL(/dashboard/);
  // Nothing is clicked in the tab: its notice has to go by itself once the app has signed in.
  await expect(page.locator('.app-notice')).toHaveCount(0);
  await save.click();
  await expect(editor).toBeHidden();
});
