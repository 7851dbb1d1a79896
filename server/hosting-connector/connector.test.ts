/*
 * Runs the connector end to end against the sandbox: catalog, inbound events, payments, upgrades,
 * orders, migrations and reminders. Each test makes its own companies through testCompany, so ids
 * and books start afresh. Most of the checks compare two sides, the host's invoices and their
 * copies in the company's own accounts. The central rule is that each payment made there is booked
 * here once, whatever has happened to the copy meanwhile.
 */
import { expect, test, vi } from 'vitest';
import { isInForce } from '#contract/accounting/document-status.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { everydayLetters } from '#server/mail/demo-letters.ts';
import { hostInvoices, payInvoice, raiseInvoice } from '#server/outside/hosting/invoices.ts';
import { addOldAccount } from '#server/outside/hosting/old-hosts.ts';
import { addHostingClient, hostedServices, mintPassword } from '#server/outside/hosting/provider.ts';
import { testBackend, testCompany } from '#server/platform/testing/test-company.ts';
import { items } from '#server/stock/items.ts';
import { jobs } from './migrations/job-steps.ts';
import { BILLING_URL, CONNECTOR_API as API, connectToSandbox, emailJobOf } from './sandbox-set-up.ts';

/**
 * The first number given out in a new company. Clients, services and invoices are each counted
 * separately, so the same value names the first of each.
 */
const ID = '1001';

/**
 * The connection must exist before the order is posted, and the client must be the first one
 * added, because the order refers to it as 1001. The order is paid and accepted at once, so the
 * tests start with an invoice already booked and a service in place.
 */
async function hostWithOrder() {
  const host = await testCompany();
  const secret = mintPassword();
  await connectToSandbox(host, secret);
  addHostingClient(host.context, { name: 'Asha Mrisho', email: `${host.tenantId}@home.test` });
  await host.api.post(`${API}/orders`, {
    whmcsClientId: ID,
    productId: 1,
    billingCycle: 'annually',
    domainName: 'duka.test',
    domainType: 'register',
    years: 1,
    paymentMethod: 'banktransfer',
    markAsPaid: true,
    acceptOrder: true,
  });
  return { ...host, secret };
}

test('a product is published once, and a paid order is booked once', async () => {
  const { api, context, tenantId, secret } = await hostWithOrder();
  await api.post(`${API}/sync`, {});
  // The same id is sent twice in one request; the second finds the stock item that the first one
  // linked.
  await api.post(`${API}/publish`, { itemIds: ['product-1', 'product-1'] });
  expect(items.count(context)).toBe(1);

  // This invoice was already paid when the order was placed, so the event reports a payment that
  // the books hold. Accepting it must not add a second document or payment.
  const event = { tenantId, sourceUrl: BILLING_URL, eventType: 'InvoicePaid', payload: { whmcsInvoiceId: ID } };
  const { handle } = await testBackend();
  const statusWith = async (given: string) =>
    (
      await handle(
        new Request(`http://localhost${API}/inbound`, {
          method: 'POST',
          body: JSON.stringify(event),
          headers: { 'content-type': 'application/json', 'x-vexla-secret': given },
        }),
      )
    ).status;
  // The wrong secret is tried first, so the 401 does not depend on an earlier accepted event.
  expect([await statusWith('wrong'), await statusWith(secret)]).toEqual([401, 200]);
  // An array given to toMatchObject must match in length too, so this also proves that there is
  // one document with one payment.
  expect(documents.list(context)).toMatchObject([
    { totalAmount: 145_000, status: 'paid', payments: [{ amount: 145_000 }] },
  ]);
});

// An invoice of 145,000, paid there in 45,000 and 100,000. Its copy here was changed meanwhile, at any moment.
test.each([
  ['kept', [145_000], 0],
  ['voided', [145_000], 0],
  ['deleted', [145_000], 0],
  ['charged with VAT', [171_100], 0],
  ['lowered to 100,000', [100_000], 45_000],
])('each payment is booked once, with its own sum, on a copy that was %s', async (change, [total = 0], held) => {
  // With 0 the change comes before both payments, with 1 it comes between them. A voided or
  // deleted copy has the change first in both rounds.
  for (const paidBefore of [0, 1]) {
    const company = await testCompany();
    const { api, context } = company;
    await connectToSandbox(company, mintPassword());
    const { clientId } = addHostingClient(context, { name: 'Asha Mrisho', email: `${company.tenantId}@home.test` });
    // Raising the invoice at the host also puts a copy in the company's books, which is why the
    // list below already has a first entry.
    const { invoiceId: whmcsInvoiceId } = raiseInvoice(context, {
      clientId,
      lines: [{ description: 'Site', amount: 145_000 }],
    });
    const pay = (amount: number) => api.post(`${API}/invoices/mark-paid`, { whmcsInvoiceId, amount });
    const copy = `/api/accounting/invoices/${documents.list(context)[0]?.invoiceId}`;
    // With VAT the copy comes to 145,000 × 1.18 = 171,100.
    const priced = (unitPrice: number, taxRate: number) =>
      api.put(copy, { lines: [{ description: 'Site', quantity: 1, unitPrice, taxRate }] });
    // These are functions so that only the chosen change runs. 'kept' has no entry, and the
    // optional call below then does nothing.
    const changes: Record<string, () => unknown> = {
      voided: () => api.put(copy, { status: 'voided' }),
      deleted: () => api.delete(copy),
      'charged with VAT': () => priced(145_000, 0.18),
      'lowered to 100,000': () => priced(100_000, 0),
    };
    const mayFollowPayment = !['voided', 'deleted'].includes(change);
    if (paidBefore && mayFollowPayment) await pay(45_000);
    await changes[change]?.();
    if (!(paidBefore && mayFollowPayment)) await pay(45_000);
    await pay(100_000);

    // Voided copies are filtered out, and others must be empty: payments may bring in a new copy
    // but never leave two in force.
    const [invoice, ...others] = documents.list(context, { documentType: 'invoice' }).filter(isInForce);
    // On the copy lowered to 100,000, the payments of 145,000 fill it and leave 45,000 over, so
    // paidAmount is 145,000 - 45,000 = 100,000.
    expect([invoice?.totalAmount, invoice?.paidAmount, others]).toEqual([total, 145_000 - held, []]);
    const advances = documents.list(context, { documentType: 'customer_advance' });
    // What the copy could not take must be kept as a customer advance, so that no money paid there
    // is lost here.
    expect(sumBy(advances, ({ totalAmount }) => totalAmount)).toBe(held);
  }
});

// 145,000 are owed over there, and paid in two parts.
test.each([
  ['all', 145_000, 145_000, 0, 0],
  ['a part', 45_000, 145_000, 0, 0],
  ['the VAT alone', 26_100, 145_000, 0.18, 0],
  ['all of an invoice that was lowered here', 100_000, 100_000, 0, 45_000],
])(
  'what was recorded here first is no advance when it is paid there: %s',
  async (_name, here, unitPrice, taxRate, held) => {
    const company = await testCompany();
    const { api, context } = company;
    await connectToSandbox(company, mintPassword());
    const { clientId } = addHostingClient(context, { name: 'Asha Mrisho', email: `${company.tenantId}@home.test` });
    const lines = [{ description: 'Site', amount: 145_000 }];
    const { invoiceId: whmcsInvoiceId } = raiseInvoice(context, { clientId, lines });
    const copy = `/api/accounting/invoices/${documents.list(context)[0]?.invoiceId}`;
    // The copy is priced before the payment is recorded. With VAT it totals 171,100, of which
    // 26,100 is recorded here and 145,000 comes from there, so both sums are needed to settle it.
    await api.put(copy, { lines: [{ description: 'Site', quantity: 1, unitPrice, taxRate }] });
    await api.post(`${copy}/pay`, { paidAmount: here, paymentMethod: 'cash' });
    // The payments are sent one after the other, because how much of each is already covered here
    // depends on the one before. In the first row 145,000 was recorded here, so both are
    // recognised as the same money and no advance arises.
    for (const amount of [45_000, 100_000]) await api.post(`${API}/invoices/mark-paid`, { whmcsInvoiceId, amount });
    const advances = documents.list(context, { documentType: 'customer_advance' });
    expect(sumBy(advances, ({ totalAmount }) => totalAmount)).toBe(held);
    // Whatever was recorded first, the copy must end up settled; in the lowered case 100,000
    // closes it and the other 45,000 becomes an advance.
    expect(await api.get(copy)).toMatchObject({ outstandingAmount: 0 });
  },
);

test.each(['deleted', 'voided'])('a copy that was %s returns only in place of the later one', async (how) => {
  const company = await testCompany();
  const { api, context } = company;
  await connectToSandbox(company, mintPassword());
  const { clientId } = addHostingClient(context, { name: 'Asha Mrisho', email: `${company.tenantId}@home.test` });
  const lines = [{ description: 'Site', amount: 145_000 }];
  const { invoiceId: whmcsInvoiceId } = raiseInvoice(context, { clientId, lines });
  const pay = (amount: number) => api.post(`${API}/invoices/mark-paid`, { whmcsInvoiceId, amount });
  const inBooks = () => documents.list(context, { documentType: 'invoice' }).filter(isInForce);
  const pathOf = (id?: string) => `/api/accounting/invoices/${id}`;
  // A deleted document comes back through its restore route, a voided one by having its status set
  // to issued again.
  const bringBack = (path: string) =>
    how === 'deleted' ? api.post(`${path}/restore`) : api.put(path, { status: 'issued' });

  // The path is kept now, because inBooks no longer lists the first copy once it is deleted or
  // voided.
  const first = pathOf(inBooks()[0]?.invoiceId);
  await (how === 'deleted' ? api.delete(first) : api.put(first, { status: 'voided' }));
  // With no copy in force, this payment makes a new one, which then stands in the way of the
  // first.
  await pay(45_000);
  const [copy] = inBooks();
  // Two copies of one host invoice would count the sale twice. The message must name the later
  // copy by its reference number, so that the user knows which document to remove.
  await expect(bringBack(first)).rejects.toMatchObject({
    error: 'hosting_invoice_copied_anew',
    message: expect.stringContaining(copy!.referenceNumber),
  });

  // Once the later copy is gone the first may return, and from then on it is the later copy that
  // is refused.
  await api.delete(pathOf(copy?.invoiceId));
  await bringBack(first);
  await expect(api.post(`${pathOf(copy?.invoiceId)}/restore`)).rejects.toMatchObject({ status: 409 });
  await pay(100_000);
  // The 45,000 was paid while the other copy stood, yet the returned one must show it together
  // with the 100,000.
  expect(inBooks()).toMatchObject([{ totalAmount: 145_000, paidAmount: 145_000 }]);
  expect(pathOf(inBooks()[0]?.invoiceId)).toBe(first);
});

test('a payment on a locked day is refused there too, and two clients of one name are two debtors', async () => {
  const company = await testCompany();
  const { api, context } = company;
  await connectToSandbox(company, mintPassword());
  // The two clients share a name and differ only in their address, so a match by name would merge
  // them into one debtor. The tenant id keeps the addresses distinct from those of other test
  // companies.
  for (const email of [`a-${company.tenantId}@home.test`, `b-${company.tenantId}@home.test`]) {
    const { clientId } = addHostingClient(context, { name: 'Asha Mrisho', email });
    raiseInvoice(context, { clientId, lines: [{ description: 'Site', amount: 1000 }] });
  }
  expect(new Set(documents.list(context).map(({ customerId }) => customerId)).size).toBe(2);
  // The lock covers today, so a payment dated yesterday falls inside the closed period.
  await api.put('/api/accounting/transaction-lock', { date: today() });
  const payment = {
    whmcsInvoiceId: hostInvoices.list(context)[0]?.invoiceId,
    date: `${addDays(today(), -1)} 12:00:00`,
  };
  await expect(api.post(`${API}/invoices/mark-paid`, payment)).rejects.toMatchObject({ error: 'period_locked' });
  // Both invoices must still be unpaid at the host: the refusal has to undo or prevent the payment
  // there, or the two sides would disagree.
  expect(hostInvoices.list(context, { status: 'Unpaid' })).toHaveLength(2);
});

test('only the linked company reaches a service, and its upgrade applies once paid', async () => {
  const [host, customer, stranger] = [await hostWithOrder(), await testCompany(), await testCompany()];
  // Makes the host the operator for the calls that follow; without it the request for /api/tenants
  // would not set the host apart from the stranger.
  vi.stubEnv('VEXLA_OPERATOR_TENANT_ID', host.tenantId);
  await host.api.post('/api/web-hosting/admin/link', { targetTenantId: customer.tenantId, whmcsClientId: ID });
  // The service exists, but a company that is not linked to its client is told that it is missing.
  // send is used here to read the status of the response.
  expect((await stranger.api.send('GET', `/api/web-hosting/credentials/${ID}`)).status).toBe(404);
  expect((await stranger.api.send('GET', '/api/tenants')).status).toBe(403);
  expect(await host.api.get('/api/tenants')).toHaveProperty('tenants.0.displayName');
  vi.unstubAllEnvs();

  // The date is set relative to today, so that the upgrade costs the same on whichever day the
  // test runs; 146 days are two fifths of a 365-day year.
  hostedServices.update(host.context, ID, { nextDueDate: addDays(today(), 146) });
  await customer.api.post('/api/web-hosting/services/upgrade', {
    whmcsServiceId: ID,
    newProductId: 2,
    newBillingCycle: 'annually',
  });
  // The order's invoice was 1001, so the upgrade's is 1002.
  expect(hostInvoices.get(host.context, '1002').total).toBe(48_000);
  // The package must still be the old one while the invoice is open; payInvoice is what switches
  // it.
  expect(hostedServices.get(host.context, ID).name).toContain('Starter Hosting');
  payInvoice(host.context, '1002');
  expect(hostedServices.get(host.context, ID).name).toContain('Business Hosting');
});

test('a new company buys hosting, and has it once it has paid online', async () => {
  const [host, customer, { handle }] = [await hostWithOrder(), await testCompany(), await testBackend()];
  vi.stubEnv('VEXLA_OPERATOR_TENANT_ID', host.tenantId);
  const order = { productId: 2, billingCycle: 'annually', domainName: 'mama-ntilie.test', domainType: 'register' };
  const { whmcsInvoiceId } = await customer.api.post<{ whmcsInvoiceId: string }>('/api/web-hosting/orders', order);
  // The operator setting is needed for placing the order; the later steps run without it.
  vi.unstubAllEnvs();
  const statuses = async () => {
    const { services } = await customer.api.get<{ services: { status: string }[] }>('/api/web-hosting/services');
    return services.map(({ status }) => status);
  };
  expect(await statuses()).toEqual(['Pending']);

  const wanted = { destination: 'invoice', whmcsInvoiceId };
  // The customer is sent to a page for this invoice, and posting an empty form to its address
  // stands in for paying there.
  const { redirectUrl } = await customer.api.post<{ redirectUrl: string }>('/api/web-hosting/sso', wanted);
  await handle(new Request(redirectUrl, { method: 'POST', body: new FormData() }));
  // The payment alone must move the service from Pending to Active, with no step by the host in
  // between.
  expect(await statuses()).toEqual(['Active']);
});

test('a migration copies in steps, and never twice', async () => {
  const host = await hostWithOrder();
  const account = { domain: 'duka.test', username: 'duka', password: mintPassword() };
  // Two mailboxes of 30 and 20 letters make the 50 that both runs are measured against.
  addOldAccount(host.context, account, { info: everydayLetters(30, 0), sales: everydayLetters(20, 0) });
  await host.api.post(`${API}/migrations/jobs/email`, emailJobOf(account, ['info', 'sales']));
  const path = `${API}/migrations/jobs/${jobs.list(host.context)[0]?.jobId}`;
  // Due work is run by hand here, so the test does not wait for a timer; one call is enough to
  // finish this job.
  host.runDueWork();
  expect(await host.api.get(path)).toMatchObject({
    job: { status: 'completed', totals: { messagesCopied: 50, messagesSkipped: 0 } },
  });
  // The second run meets the same 50 letters and must skip each of them, so a job can be started
  // again without doubling the mail.
  await host.api.post(`${path}/start`, {});
  host.runDueWork();
  expect(await host.api.get(path)).toMatchObject({ job: { totals: { messagesCopied: 0, messagesSkipped: 50 } } });
});

test('a customer with a wrong phone number is reminded by e-mail', async () => {
  const { api, context } = await hostWithOrder();
  // The number has nine digits where a local one has ten, so no text message can be sent to it.
  const { clientId } = addHostingClient(context, { name: 'Juma', email: 'juma@home.test', phoneNumber: '075400011' });
  const lines = [{ description: 'Site', amount: 1000 }];
  const { invoiceId: whmcsInvoiceId } = raiseInvoice(context, { clientId, lines });
  // The outbox may hold other messages as well, so the reminders are picked out by their subject.
  const reminded = () => context.outbox.messages().filter(({ subject }) => subject?.startsWith('Reminder: invoice'));
  // SMS is asked for, yet the single message expected is the e-mail: a bad number must not stop
  // the reminder.
  await api.post(`${API}/invoices/remind`, { whmcsInvoiceId, includeSms: true });
  expect(reminded()).toMatchObject([{ channel: 'email', to: 'juma@home.test' }]);
});
