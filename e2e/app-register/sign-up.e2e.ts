/*
 * A single test walks through the sign-up panels, giving each a wrong value before a right one. It
 * then loses the answer to the final request, so the company exists while the page believes that
 * nothing happened. From there it goes back, edits the entries and submits again, which must lead
 * into the company already created.
 */
import { expect, test } from '#e2e/harness/test.ts';

test('sign-up checks each panel, and lands the new company on its dashboard', async ({ page, server }) => {
  const next = page.getByRole('button', { name: 'Continue' });
  await page.goto('/register/');
  await next.click();
  await expect(page.getByRole('alert')).toHaveText('Please fill in: Your full name.');

  await page.getByLabel('Your full name').fill('Zawadi Kimaro');
  await expect(page.getByRole('alert')).toBeHidden();
  // An address that is already in use, to bring up the message about an existing account.
  await page.getByLabel('Email address').fill(server.createCompany().member.email);
  // Seven characters, one short of the minimum; the eighth is added below.
  await page.locator('#password').fill('Mlimaaa');
  await expect(page.locator('#emailMsg')).toHaveText('This email already has a Vexla account.');
  // Random, so the address cannot clash with one from another run.
  const email = `zawadi-${crypto.randomUUID()}@example.test`;
  await page.getByLabel('Email address').fill(email);
  await next.click();
  await expect(page.getByRole('alert')).toHaveText('Use a password of at least 8 characters.');

  await page.locator('#password').fill('Mlimaaaa');
  await expect(page.locator('#strengthLabel')).toHaveText('Fair');
  await next.click();

  await page.getByLabel('Registered business name').fill('Mlima');
  // Ten digits where nine are required. The mistake is reported below, once the business name has
  // been corrected.
  await page.getByLabel('TRA TIN').fill('0712345678');
  await next.click();
  await expect(page.locator('#businessNameMsg')).toHaveText(
    'Enter your full registered business name (at least two words).',
  );
  await page.getByLabel('Registered business name').fill('Mlima Traders');
  await next.click();
  await page.getByRole('button', { name: 'Kiswahili' }).click();
  await expect(page.locator('#tinMsg')).toContainText('lazima iwe tarakimu 9');
  await page.getByRole('button', { name: 'English' }).click();

  // Nine digits with hyphens between them, which the check accepts.
  await page.getByLabel('TRA TIN').fill('123-456-789');
  // Only the password is typed again after the reload. Two presses then reach the last panel, so
  // the other entries must have been kept.
  await page.reload();
  await page.locator('#password').fill('Mlimaaaa');
  await next.click();
  await next.click();
  const create = page.getByRole('button', { name: 'Create account' });
  await page.route('**/api/auth/register', async (route) => {
    // Lets the server create the company, then withholds the answer from the page.
    await route.fetch();
    await route.abort();
  });
  await create.click();
  await expect(page.getByRole('alert')).toHaveText('Network error.');
  // Waits for a handler that is still running, so the next attempt gets a real answer.
  await page.unrouteAll({ behavior: 'wait' });
  const back = page.getByRole('button', { name: 'Back' });
  await back.click();
  await back.click();
  // The address that is typed back is taken, by this very sign-up.
  for (const address of [`other-${email}`, email]) {
    // Typing a different address first makes the page check the original one afresh, now that it
    // belongs to an account.
    await page.getByLabel('Email address').fill(address);
    await next.click();
    await back.click();
  }
  await next.click();
  // Changes the name after the company was created, which is why the dialog says it opens without
  // later changes.
  await page.getByLabel('Registered business name').fill('Mlima Traders Limited');
  await next.click();
  await create.click();
  await expect(page.getByRole('alertdialog')).toContainText('without the changes you made after it');
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(page).toHaveURL('/dashboard/');
  await expect(page.getByText('Mlima Traders').first()).toBeVisible();
});
