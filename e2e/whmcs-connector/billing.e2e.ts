import { addDays, today } from '#contract/calendar-day.ts';
import { agree, popupOf, press, rowAction, rowOf, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { addHostingClient, hostedServices } from '#server/outside/hosting/provider.ts';
import { items } from '#server/stock/items.ts';
import { tenantLinks } from '#server/web-hosting/tenant-links.ts';
import { hostAsha, ID, order } from './hosted-client.ts';

test('a product is published once, and a payment is booked with its proof', async ({ page, company }) => {
  await order(company, await hostAsha(company), { markAsPaid: false });
  await page.goto('/whmcs-connector/?tab=catalog');
  await screenAction(page, 'Sync catalog');
  await expect(toastOf(page)).toContainText('WHMCS sync completed. Products: 4, services: 1.');
  await page.goto('/whmcs-connector/?tab=publish');
  for (const _time of [1, 2]) {
    await rowOf(page, 'Business Hosting').getByRole('checkbox').check();
    await screenAction(page, 'Publish selected');
    await expect(page.locator('#publishSummary')).toContainText('Published: 1');
    await expect(rowOf(page, 'Business Hosting').getByRole('checkbox')).not.toBeChecked();
  }
  expect(items.count(company.context)).toBe(1);

  await page.goto('/whmcs-connector/?tab=invoices');
  await rowAction(rowOf(page, 'Asha Mrisho'), 'Mark paid');
  const proof = topDialog(page).locator('input[type=file]');
  await proof.setInputFiles(fileOf('slip.pdf', '%PDF-1.4', 'application/pdf'));
  await proof.setInputFiles(fileOf('notes.txt', 'Paid', 'text/plain'));
  await expect(toastOf(page)).toContainText('File type not allowed: text/plain');
  await press(topDialog(page), 'Send paid trigger to WHMCS');
  await expect(toastOf(page)).toContainText('Proof attached to invoice.');
  const [mirror] = documents.list(company.context);
  expect(mirror).toMatchObject({ totalAmount: 145_000, status: 'paid' });
  expect(await company.api.get(`/api/accounting/attachments?invoiceId=${mirror?.invoiceId}`)).toMatchObject({
    attachments: [{ fileName: 'slip.pdf' }],
  });
});

test('voiding the copies of several invoices offers to cancel them in the billing system', async ({
  page,
  company,
}) => {
  const domain = await hostAsha(company);
  for (const name of [domain, `www-${domain}`]) await order(company, name, { markAsPaid: false });
  await page.goto('/accounting/?tab=invoices');
  await page.getByRole('checkbox', { name: 'Select all rows on this page' }).check();
  await press(page, 'Void');
  await agree(page);
  await expect(page.getByRole('alertdialog')).toContainText('Cancel invoices #1002, #1001 in WHMCS too?');
  await press(page.getByRole('alertdialog'), 'Cancel invoices');
  await expect(toastOf(page)).toContainText('Invoices #1002, #1001 cancelled.');
});

test('a reminder whose reply was lost goes out once', async ({ page, company }) => {
  await order(company, await hostAsha(company), { markAsPaid: false });
  await page.goto('/whmcs-connector/?tab=invoices');
  async function remind(outcome: string) {
    await rowOf(page, 'Asha Mrisho').getByRole('checkbox').check();
    await press(page, 'Remind by email');
    await agree(page);
    await expect(rowOf(page, 'Asha Mrisho')).toContainText(outcome);
  }
  await page.route('**/invoices/remind**', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await remind('Failed');
  await page.unrouteAll({ behavior: 'wait' });
  await remind('Reminded');
  const reminders = company.context.outbox.messages().filter(({ subject }) => subject?.startsWith('Reminder:'));
  expect(reminders).toHaveLength(1);
});

test('a linked company sees its hosting, and its upgrade applies once paid', async ({
  page,
  company,
  server,
  signInAs,
}) => {
  await order(company, await hostAsha(company));
  hostedServices.update(company.context, ID, { nextDueDate: addDays(today(), 146) });
  const customer = server.createCompany();
  const operator = process.env.VEXLA_OPERATOR_TENANT_ID;
  process.env.VEXLA_OPERATOR_TENANT_ID = company.tenantId;
  try {
    const former = addHostingClient(company.context, {
      name: 'Juma Kweka',
      firstName: 'Juma',
      email: 'juma@home.test',
    });
    tenantLinks.insert(company.context, { targetTenantId: customer.tenantId, clientId: former.clientId });
    await page.goto('/whmcs-connector/?tab=tenant-links');
    await rowAction(rowOf(page, 'Asha Mrisho'), 'Link');
    await choose(topDialog(page).getByLabel('Vexla tenant'), customer.tenantId);
    await press(topDialog(page), 'Link');
    await expect(page.getByRole('alertdialog')).toContainText(`Its link to client #${former.clientId} Juma Kweka ends`);
    await agree(page);
    await expect(toastOf(page)).toContainText(`Linked — tenant ${customer.tenantId} can now see`);
  } finally {
    process.env.VEXLA_OPERATOR_TENANT_ID = operator ?? '';
  }

  await signInAs(customer);
  await page.goto('/settings/?tab=integrations');
  await expect(page.getByText('Connected · 1 domain')).toBeVisible();
  await page.goto('/web-hosting/?tab=hosting');
  await rowAction(rowOf(page, 'Starter Hosting'), 'Upgrade');
  await choose(topDialog(page).getByLabel('Package'), 'Business Hosting');
  await press(topDialog(page), 'Upgrade');
  await expect(toastOf(page)).toContainText('Upgrade queued');
  await expect(rowOf(page, 'Starter Hosting')).toBeVisible();

  await page.goto('/web-hosting/?tab=billing');
  const payment = await popupOf(page, () => rowAction(rowOf(page, 'Unpaid'), 'Pay'));
  await press(payment, 'Pay');
  await payment.goto('/web-hosting/?tab=hosting');
  await expect(rowOf(payment, 'Business Hosting')).toBeVisible();
});

test('a gateway that is typed before their list has come stays', async ({ page, company }) => {
  await hostAsha(company);
  const { promise: listed, resolve: list } = Promise.withResolvers<void>();
  await page.route('**/whmcs-connector/gateways**', async (route) => {
    await listed;
    await route.continue();
  });
  await page.goto('/whmcs-connector/?tab=orders');
  await page.locator('main').getByRole('button', { name: 'New Order' }).click();
  const typed = topDialog(page).getByLabel('Gateway’s name in WHMCS');
  await typed.fill('paypal');
  list();
  await topDialog(page).getByRole('combobox', { name: 'Payment gateway' }).click();
  await expect(page.getByRole('option', { name: 'Bank Transfer' })).toBeVisible();
  await expect(typed).toHaveValue('paypal');
});
