/*
 * Works the customer list as an office user would: editing, filtering, sharing a portal link,
 * deleting, and sending bulk SMS. The SMS tests compare what the dialog reports with
 * server.outbox(), the messages that really went out. They put the company's tenant id into the
 * text, so their own messages can be picked out. Requests are made to fail on purpose, to show
 * that pressing Send again reaches those still missing and does not repeat a text unasked.
 */
import type { Route } from '@playwright/test';
import { agree, fromMenu, press, toastOf } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';
import { addCustomer } from './books.ts';

const CUSTOMERS = '/accounting/?tab=customers';

test('a customer is edited, filtered, given a portal link and moved to the Trash', async ({ page, company }) => {
  // The name holds markup that has to appear as plain text. If the page rendered it as bold, the
  // row would not be found under this literal name.
  const { customerId } = await addCustomer(company, '<b>Juma</b>', { tin: '123-456-789' });
  await addCustomer(company, 'Asha Traders');
  await page.goto(CUSTOMERS);
  const row = page.getByRole('row', { name: '<b>Juma</b>' });
  await expect(row).toBeVisible();
  const path = `/api/accounting/customers/${customerId}`;
  // Changes the city behind the page's back after the list has loaded, so the form below may be
  // opened on older data.
  await company.api.put(path, { displayName: '<b>Juma</b>', city: 'Moshi' });

  await fromMenu(row, 'Edit');
  const form = page.getByRole('dialog', { name: 'Edit Customer' });
  await form.getByLabel('TIN').clear();
  await choose(form.getByLabel('Status'), 'Inactive');
  await form.getByRole('button', { name: 'Save Changes' }).click();
  await expect(row).toContainText('Inactive');
  // A colleague's change stands.
  expect(await company.api.get(path)).toMatchObject({ tin: '', city: 'Moshi' });
  // Asha Traders was never made inactive, so the filter has to remove that row.
  await page.locator('#custStatusFilter').selectOption('inactive');
  await expect(page.getByRole('row', { name: 'Asha Traders' })).toHaveCount(0);

  await fromMenu(row, 'View');
  const detail = page.getByRole('dialog', { name: 'Customer: <b>Juma</b>' });
  await detail.getByRole('button', { name: 'Portal link' }).click();
  await expect(page.getByLabel('Sign-in link')).toHaveValue(/\/portal\/customer\/\?token=[\w-]{40}/);
  // The link lets its holder in as the customer, so a cashier asking the same address is turned
  // down.
  await expect(company.addMember({ roles: ['cashier'] }).api.post(`${path}/portal-link`, {})).rejects.toThrow(
    /Only an admin/,
  );
  // Closes the link on top and leaves the customer's own dialog open, where Delete is pressed
  // next.
  await page.keyboard.press('Escape');

  await detail.getByRole('button', { name: 'Delete' }).click();
  await agree(page);
  await expect(page.getByText('Customer moved to the Trash.')).toBeVisible();
  await expect(row).toHaveCount(0);
});

test('a bulk SMS that the credits do not cover stays open, and goes next to those whom it missed, as corrected', async ({
  page,
  company,
  server,
}) => {
  for (const number of [1, 2, 3]) await addCustomer(company, `Customer ${number}`, { phone: `0754 000 11${number}` });
  // One credit for three customers: the first send reaches one of them and has to name the others.
  smsAccount.merge(company.context, { balance: 1 });
  const text = `Cement is back at ${company.tenantId}.`;
  // Counts messages with exactly this text, so the corrected wording used later is not included.
  const reached = () => server.outbox().filter((message) => message.text === text).length;
  await page.goto(CUSTOMERS);
  await page.getByRole('button', { name: 'Bulk SMS' }).click();
  const form = page.getByRole('dialog');
  await form.getByLabel('Message').fill(text);
  await press(form, 'Send SMS');
  await expect(form.getByRole('alert')).toContainText('Sent 1 SMS. Not reached:');
  expect(reached()).toBe(1);

  smsAccount.merge(company.context, { balance: 2 });
  // Stops a single request before it gets to the server; later ones pass.
  await page.route('**/bulk-sms/messages*', (route) => route.abort(), { times: 1 });
  await press(form, 'Send SMS');
  await expect(form.getByRole('alert')).toContainText('No reply came');
  await form.getByLabel('Message').fill(`Lime and ${text}`);
  await press(form, 'Send SMS');
  await expect(page.getByText('Sent 1 SMS.')).toBeVisible();
  // Two customers end up with the first wording and the last one with the corrected text. Three
  // messages for three customers means that nobody was written to twice.
  expect(reached()).toBe(2);
  expect(server.outbox().at(-1)?.text).toBe(`Lime and ${text}`);
});

test('a bulk SMS that was corrected after a lost reply is not sent to those who have the first one', async ({
  page,
  company,
  server,
}) => {
  for (const number of [1, 2]) await addCustomer(company, `Customer ${number}`, { phone: `0754 000 11${number}` });
  const text = `Cement is back at ${company.tenantId}.`;
  await page.goto(CUSTOMERS);
  await page.getByRole('button', { name: 'Bulk SMS' }).click();
  const form = page.getByRole('dialog');
  await form.getByLabel('Message').fill(text);
  // The server receives the request and sends the SMS, but the page never learns of it. That
  // customer is therefore reported as not reached, although the message is in the outbox.
  const loseReply = async (route: Route) => {
    await route.fetch();
    await route.abort();
  };
  await page.route('**/bulk-sms/messages*', loseReply, { times: 1 });
  await press(form, 'Send SMS');
  await expect(form.getByRole('alert')).toContainText('Sent 1 SMS. Not reached:');
  await form.getByLabel('Message').fill(`Lime and ${text}`);
  await press(form, 'Send SMS');
  // The first press after the correction sends nothing. It finds that the customer already has the
  // earlier text and says so, leaving the choice to the user.
  await expect(form.getByRole('alert')).toHaveText(/^Not reached: .*\(has the earlier text\)\.$/);
  // Looks for the text anywhere in the message, so both wordings are listed, in the order they
  // went out.
  const sent = () => server.outbox().flatMap((message) => (message.text.includes(text) ? message.text : []));
  expect(sent()).toEqual([text, text]);
  // Pressing again after that notice is taken as consent, and the corrected text goes to that one
  // customer only.
  await press(form, 'Send SMS');
  await expect(toastOf(page)).toContainText('Sent 1 SMS.');
  expect(sent()).toEqual([text, text, `Lime and ${text}`]);
});

test('a bulk SMS reaches only the customers that are listed', async ({ page, company, server }) => {
  await addCustomer(company, 'Juma Builders', { phone: '0754 000 111' });
  await addCustomer(company, 'Mwenge Builders');
  await addCustomer(company, 'Asha Traders', { phone: '0754 000 222' });
  const text = `Cement is back at ${company.tenantId}.`;
  await page.goto(CUSTOMERS);
  // The search ignores case and leaves the two Builders. Mwenge has no phone and Asha is not
  // listed, so one SMS is right.
  await page.getByPlaceholder('Search customers…').fill('BUILDERS');
  await page.getByRole('button', { name: 'Bulk SMS' }).click();
  await page.getByRole('dialog').getByLabel('Message').fill(text);
  await page.getByRole('button', { name: 'Send SMS', exact: true }).click();

  await expect(page.getByText('Sent 1 SMS.')).toBeVisible();
  const sent = server.outbox().filter((message) => message.text === text);
  // The number is compared by its ending, because 0754 000 111 goes out without its spaces and may
  // have a country code for the leading zero.
  expect(sent).toMatchObject([{ to: expect.stringMatching(/754000111$/) }]);
});
