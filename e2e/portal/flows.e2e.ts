/*
 * Follows customers, clients, employees and staff through the portal, with the stress on who is
 * signed in and what survives a reload, a second tab, a lost reply or a change of company. The
 * tests write people and records through server functions or the API, enter by session, link or
 * staff token, and judge mainly by what the page shows. A session is opened either for one
 * customer or client, or for a contact, and then reaches the records that share that email.
 * Browser storage is part of what is tested, so the order of reloads and clearing matters.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { PortalLink } from '#contract/accounting/portal-link.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { clients, matters } from '#server/attorneys/firm-records.ts';
import { openSession } from '#server/customer-portal/visitors.ts';
import { hire } from '#server/hr-payroll/testing/staff.ts';
import { markAttendance } from '#server/hr-payroll/time/attendance.ts';
import { checkoutSessions } from '#server/payments/checkout-sessions.ts';
import { openTab, press, topDialog } from '../harness/controls.ts';
import { downloadedBy } from '../harness/downloads.ts';
import { expect, test } from '../harness/test.ts';

const PIXEL = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
/**
 * A new address per call keeps people apart, since a session opened by contact reaches the records
 * that share its email.
 */
const newEmail = () => `${crypto.randomUUID()}@example.com`;

test('a QR code opens its invoice after sign-in, and a link opens the portal once', async ({ page, company }) => {
  const { context, api } = company;
  const { customerId } = customers.insert(context, { displayName: 'Rehema Said', email: newEmail() });
  const { invoiceId, referenceNumber } = await api.post<AccountingDocument>('/api/accounting/invoices', {
    customerId,
    totalAmount: 90_000,
    status: 'sent',
  });
  // Without a session this address leads to the sign-in form. The link visited next was made for
  // the customer alone, and yet the invoice's dialog opens: the portal remembers what was asked
  // for before sign-in.
  await page.goto(`/portal/customer/?documentType=invoice&documentId=${invoiceId}`);
  await expect(page.getByLabel('Email or phone number')).toBeVisible();
  const { magicLinkUrl } = await api.post<PortalLink>(`/api/accounting/customers/${customerId}/portal-link`);
  await page.goto(magicLinkUrl);
  await expect(page.getByRole('dialog')).toContainText(referenceNumber);
  // Whoever is sent the address of the invoice signs in first.
  expect(new URL(page.url()).search).toBe('');
  // The link signs in once, yet in the browser that used it both a reload and the link itself lead
  // back into the open session.
  for (const comeAgain of [() => page.reload(), () => page.goto(magicLinkUrl)]) {
    await comeAgain();
    await expect(page.getByRole('button', { name: 'Sign Out' })).toBeVisible();
  }
  // A server error must not count as a refused session: the page says that the portal could not be
  // reached and keeps what it stored, so the reload after unrouteAll is signed in again.
  await page.route('**/customer/sessions/*', (route) => route.fulfill({ status: 500, json: { error: 'internal' } }));
  await page.goto(magicLinkUrl);
  await expect(page.getByText('could not be reached')).toBeVisible();
  await page.unrouteAll();
  await page.reload();
  await expect(page.getByRole('button', { name: 'Sign Out' })).toBeVisible();

  // Emptying the storage makes this a browser that never signed in, and the used link is then
  // refused.
  await page.evaluate(() => localStorage.clear());
  await page.goto(magicLinkUrl);
  await expect(page.getByText('no longer valid')).toBeVisible();
});

test('two customers of a company stand in two tabs, and signing out of one leaves the other', async ({
  page,
  context: browser,
  company: { context },
}) => {
  // Both tabs belong to one browser context and so share localStorage. A single session kept there
  // would be overwritten by the second sign-in, which the reload of the first tab would show.
  const tabs = [page, await browser.newPage()];
  const names = ['Rehema Said', 'Juma Mrisho'];
  for (const [place, tab] of tabs.entries()) {
    const { customerId } = customers.insert(context, { displayName: names[place] ?? '', email: newEmail() });
    await tab.goto(`/portal/customer/?session=${openSession(context, { customerId }, 'otp').sessionId}`);
    await expect(tab.getByRole('heading', { name: 'Hello' })).toContainText(names[place]?.split(' ')[0] ?? '');
  }
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Hello' })).toContainText('Rehema');
  await press(page, 'Sign Out');
  await page.waitForURL(/dashboard|login/);
  // Reloaded after the other tab has signed out, so a sign-out that ended both sessions would show
  // here.
  await tabs[1]?.reload();
  await expect(tabs[1]!.getByRole('heading', { name: 'Hello' })).toContainText('Juma');
});

test('staff look through a client’s portal, and leave no trace in the browser', async ({ page, company }) => {
  const { context, api } = company;
  const { clientId } = clients.insert(context, { displayName: 'Asha Juma', portalEnabled: true });
  matters.insert(context, { clientId, title: 'Land dispute', status: 'open' });
  const { token } = await api.post<{ token: string }>(`/api/attorneys/clients/${clientId}/portal-session`);
  await page.goto(`/portal/customer/?token=${token}`);
  await expect(page.getByText('you are signed in as Asha Juma without their OTP')).toBeVisible();
  // Nothing is kept under this localStorage key, yet the reload below must still find the staff
  // view.
  expect(await page.evaluate(() => localStorage.getItem('vexla-portal-session'))).toBeNull();
  await page.reload();
  await expect(page.getByText('Staff view:')).toBeVisible();
  await press(page, 'View full case');
  await expect(topDialog(page)).toContainText('Your remarks on progress');
  // Staff may read the remarks but not add one. The dialog's text is awaited first, because
  // toBeHidden also passes while nothing has been drawn.
  await expect(topDialog(page).getByRole('button', { name: 'Add a remark' })).toBeHidden();
});

test('a client switches company, sends a file and takes it back', async ({ page, company: { context } }) => {
  // Both clients share one email, and the session is opened for that contact instead of a
  // clientId, which gives the visitor two companies to switch between.
  const email = newEmail();
  for (const displayName of ['Mwanza Tiles Ltd', 'Meru View Lodge']) {
    const { clientId } = clients.insert(context, { displayName, email, portalEnabled: true });
    matters.insert(context, { clientId, title: `${displayName} v Bahari Ltd`, status: 'open' });
  }
  await page.goto(`/portal/customer/?session=${openSession(context, { contact: email }, 'otp').sessionId}`);
  await expect(page.getByText('Mwanza Tiles Ltd v Bahari Ltd')).toBeVisible();
  await page.getByRole('combobox', { name: 'Switch company' }).click();
  await page.getByRole('option', { name: 'Meru View Lodge' }).click();
  await expect(page.getByText('Meru View Lodge v Bahari Ltd')).toBeVisible();

  await press(page, 'View full case');
  await press(page, 'Add a remark');
  const deed = { name: 'deed.txt', mimeType: 'text/plain', buffer: Buffer.from('Plot 14') };
  await topDialog(page).locator('input[type=file]').setInputFiles(deed);
  await press(topDialog(page), 'Send');
  const file = page.getByRole('button', { name: '📎 deed.txt' });
  expect((await downloadedBy(page, () => file.click())).bytes.toString()).toBe('Plot 14');
});

test('a contractor’s client sees the site’s photos and pays what is left of a certificate', async ({
  page,
  company,
}) => {
  const { context, api } = company;
  const { customerId } = customers.insert(context, { displayName: 'Uhuru School', email: newEmail() });
  const { project } = await api.post<{ project: Project }>('/api/teamwork/projects', {
    customerId,
    name: 'New roof',
    retentionPercent: 15,
  });
  const path = `/api/teamwork/projects/${project.projectId}`;
  await api.post(`${path}/site-diary`, { entryDate: today(), photos: [`data:image/png;base64,${PIXEL}`] });
  const { item } = await api.post<{ item: { boqItemId: string } }>(`${path}/boq`, {
    description: 'Sheets',
    quantity: 100,
    rate: 20_000,
  });
  // The claim covers all 100 sheets at 20,000, which makes 2,000,000. Retention of 15 percent
  // holds back 300,000 and leaves the TSh 1,700,000 that the pay dialog shows.
  const { claim } = await api.post<{ claim: { claimId: string } }>(`${path}/claims`, {
    periodStart: addDays(today(), -9),
    periodEnd: today(),
    lines: [{ boqItemId: item.boqItemId, quantityThisPeriod: 100 }],
  });
  await api.post(`/api/teamwork/claims/${claim.claimId}/certify`, { raiseInvoice: true });

  await page.goto(
    `/portal/customer/?mode=projects&session=${openSession(context, { customerId }, 'magic_link').sessionId}`,
  );
  const photo = page.getByRole('button', { name: 'Photos' }).locator('img');
  // naturalWidth is 0 until the image has loaded, so the poll waits for a real picture; a broken
  // one would never reach 1.
  await expect.poll(() => photo.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(1);
  await press(page, 'Certificates');
  await page.getByRole('button', { name: /^.*Pay IPC/ }).click();
  await expect(topDialog(page)).toContainText('TSh 1,700,000');
});

test('an employee ends a night shift, logs an arrival that HR sees, and keeps a typed request', async ({
  page,
  company,
}) => {
  const email = newEmail();
  const { employeeId } = await hire(company, { email });
  await company.api.post(`/api/hr-payroll/employees/${employeeId}/portal-login`);
  const yesterday = addDays(today(), -1);
  // 20:59:30 UTC is 23:59:30 in East Africa, three hours ahead, so the shift shows as begun
  // yesterday at 23:59. With no check-out it is still open today.
  markAttendance(company.context, {
    employeeId,
    date: yesterday,
    status: 'present',
    checkInTs: `${yesterday}T20:59:30.000Z`,
  });
  // A customer record with the employee's own email lets the same session show invoices beside the
  // staff pages, which gives the last steps somewhere to leave the form for.
  const { customerId } = customers.insert(company.context, { displayName: 'Asha Mrisho', email });
  await company.api.post('/api/accounting/invoices', { customerId, totalAmount: 90_000, status: 'sent' });
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ latitude: -6.8, longitude: 39.28, accuracy: 12 });
  const { sessionId } = openSession(company.context, { contact: email }, 'otp');
  await page.goto(`/portal/customer/?mode=employee&session=${sessionId}`);
  await expect(page.getByText('In yesterday 23:59')).toBeVisible();
  await press(page, 'Clock out');
  await expect(page.getByText('In yesterday')).toBeHidden();
  await press(page, 'Log arrival');
  await expect(page.getByRole('button', { name: 'Clock out' })).toBeVisible();
  const { attendance } = await company.api.get<{ attendance: object[] }>(`/api/hr-payroll/attendance?date=${today()}`);
  // toMatchObject wants arrays of equal length, so today holds just the new arrival and the night
  // shift stays with yesterday.
  expect(attendance).toMatchObject([{ employeeId }]);
  await openTab(page, 'Attendance');
  await expect(page.getByRole('row').last()).toContainText('Present');

  await openTab(page, 'Requests');
  await page.getByLabel('Proposed value').fill('0712 345 678');
  await press(page, 'Invoices');
  await press(page, 'Keep editing');
  await expect(page.getByLabel('Proposed value')).toHaveValue('0712 345 678');
});

test('a payment that got no reply is taken up again on the same phone, also after a reload and with another gateway', async ({
  page,
  company: { context, api },
}) => {
  for (const provider of ['azampay', 'clickpesa']) {
    const credentials = { appName: 'Firm', clientId: 'sandbox', clientSecret: 'secret', apiKey: 'key' };
    await api.post('/api/payments/gateways/credentials', { provider, mode: 'sandbox', credentials });
    await api.post('/api/payments/gateways/credentials/verify', { provider });
  }
  const { customerId } = customers.insert(context, { displayName: 'Rehema Said', phone: '0712345678' });
  await api.post('/api/accounting/invoices', { customerId, totalAmount: 90_000, status: 'sent' });
  async function pay(gateway: string) {
    await openTab(page, 'Invoices & Payments');
    await press(page, 'Pay now');
    await topDialog(page).getByRole('radio', { name: gateway }).check();
    await press(topDialog(page), 'Pay now');
  }
  // route.fetch() lets the server handle the payment, then abort() withholds the answer, so a
  // checkout session can exist that the browser knows nothing of. After two requests the route
  // steps aside.
  await page.route(
    '**/invoices/*/pay',
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times: 2 },
  );
  await page.goto(`/portal/customer/?session=${openSession(context, { customerId }, 'otp').sessionId}`);
  await openTab(page, 'Invoices & Payments');
  await press(page, 'Pay now');
  for (const phone of ['0712345687', '0712345678']) {
    // The wait starts before the press, or a quick failure could slip by unseen.
    const lost = page.waitForEvent('requestfailed', (request) => request.url().endsWith('/pay'));
    await topDialog(page).getByLabel('Mobile number').fill(phone);
    await press(topDialog(page), 'Pay now');
    await lost;
  }
  await expect(topDialog(page)).toContainText('Payment service unavailable');
  page.on('dialog', (dialog) => void dialog.accept());
  await page.reload();
  await pay('ClickPesa');
  await press(page, 'Pay');
  await expect(page.getByText('Paid', { exact: true })).toBeVisible();
  // Three tries leave two sessions: the first number got its own, while the last try took up the
  // lost one on 0712345678, even with another gateway. The length of the list proves that no third
  // was made.
  expect(checkoutSessions.list(context)).toMatchObject([
    { payerPhone: '0712345687', status: 'pending' },
    { payerPhone: '0712345678', status: 'completed' },
  ]);
});
