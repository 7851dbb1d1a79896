/*
 * Plays two visitors of the portal from sign-in to result: a customer who gets a code, pays an
 * overdue invoice and signs out, and a law firm's client who reads a case and gets an answer to a
 * remark. Records go straight into the company's books through server functions, and the pages
 * must show what comes of them. The first test signs in through the form, the second opens a
 * session directly.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { clients, matters } from '#server/attorneys/firm-records.ts';
import { openSession } from '#server/customer-portal/visitors.ts';
import { expect, test } from '../harness/test.ts';

test('a customer signs in by code, pays once, and stays signed out', async ({ page, company: { context, api } }) => {
  const credentials = { appName: 'Firm', clientId: 'sandbox-client', clientSecret: 'sandbox-secret' };
  await api.post('/api/payments/gateways/credentials', { provider: 'azampay', mode: 'sandbox', credentials });
  await api.post('/api/payments/gateways/credentials/verify', { provider: 'azampay' });
  const email = `${crypto.randomUUID()}@example.com`;
  const { customerId } = customers.insert(context, { displayName: 'Rehema Said', email });
  // dueInDays counts from today and may be negative: -5 gives the invoice that the page calls 5d
  // overdue. Issuing nine days back keeps the issue date before that due date.
  const invoice = (unitPrice: number, dueInDays: number, status: 'sent' | 'draft' = 'sent') =>
    createDocument(context, {
      customerId,
      status,
      issueDate: addDays(today(), -9),
      dueDate: addDays(today(), dueInDays),
      lines: [{ description: 'Cement', quantity: 1, unitPrice, taxRate: 0 }],
    });
  invoice(1_000_000, -5);
  invoice(400_000, 20);
  // The draft stays out of the sum: 1,000,000 + 400,000 makes TSh 1.4M over 2 invoices.
  invoice(90_000, 1, 'draft');

  await page.goto('/portal/');
  await page.getByLabel('Email or phone number').fill(email);
  await page.getByRole('button', { name: 'Send Verification Code' }).click();
  await expect(page.getByLabel('Verification code')).toBeVisible();
  // findLast takes the newest message to this address. With no message or no six digits in it, the
  // field below gets an empty string and the test fails at the sign-in.
  const sent = context.outbox.messages().findLast(({ to }) => to === email);
  await page.getByLabel('Verification code').fill(/\d{6}/.exec(sent?.text ?? '')?.[0] ?? '');
  await page.getByRole('button', { name: 'Verify & Sign In' }).click();
  const outstanding = page.getByRole('group', { name: 'Outstanding' });
  await expect(outstanding).toContainText('TSh 1.4M2 invoices due');
  await expect(page.getByText('TSh 1.0M · 5d overdue')).toBeVisible();
  const address = page.url();

  await page.getByRole('tab', { name: 'Invoices & Payments' }).click();
  await page.getByRole('button', { name: 'Pay now' }).first().click();
  await page.getByLabel('Mobile number').fill('0712345678');
  await expect(page.getByText('Secured by')).toBeVisible();
  await page.getByRole('dialog').getByRole('button', { name: 'Pay now' }).click();
  await expect(page.getByText('TZS 1,000,000')).toBeVisible();
  await page.getByRole('button', { name: 'Pay', exact: true }).click();
  await expect(page.getByText('Paid', { exact: true })).toBeVisible();
  // Back at the portal one invoice is left: 1,400,000 less the 1,000,000 just paid is 400K.
  await page.goto(address);
  await expect(outstanding).toContainText('TSh 400K');

  await page.getByRole('button', { name: 'Sign Out' }).click();
  await page.waitForURL(/dashboard|login/);
  await page.goto(address);
  await expect(page.getByLabel('Email or phone number')).toBeVisible();
});

test('a client follows a case and writes to the firm', async ({ page, company: { context, api } }) => {
  const { clientId } = clients.insert(context, { displayName: 'Asha Juma', portalEnabled: true });
  // Only 'done' counts as a finished step: 2 of 5 is 40%, and the one in progress adds nothing.
  const milestones = (['done', 'done', 'in_progress', 'pending', 'pending'] as const).map((status) => ({
    status,
    title: 'Step',
  }));
  const { matterId } = matters.insert(context, { clientId, milestones, title: '[L-7] Land dispute', status: 'open' });
  await page.goto(`/portal/customer/?session=${openSession(context, { clientId }, 'magic_link').sessionId}`);
  await expect(page.getByText('2 of 5 steps · 40%')).toBeVisible();
  await page.getByRole('button', { name: 'View full case' }).click();
  await page.getByRole('button', { name: 'Add a remark' }).click();
  await page.getByRole('textbox', { name: 'Message' }).fill('When is the hearing?');
  await page.getByRole('button', { name: 'Send' }).click();
  await expect(page.getByText('Sent to your advocate.')).toBeVisible();

  // The firm answers through the API while the client's page stays open, and the reload then
  // brings in the notification.
  await api.post(`/api/attorneys/threads/matter/${matterId}/comments`, { body: 'On Monday.' });
  await page.reload();
  await page.getByRole('button', { name: 'Notifications' }).click();
  await expect(page.getByText('On Monday.')).toBeVisible();
});
