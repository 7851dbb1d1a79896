/*
 * Drives the customer portal over its HTTP routes, from signing in by link or code to invoices,
 * payments, client cases, notices, bookings and modes. Each test sets up its own company and puts
 * records in place through the staff API or straight into the collections, then opens a visit and
 * checks the portal's replies. Codes, some links and pushes are read back from the company's
 * outbox, so the step that sends a message has to come before the step that looks for it. Online
 * payments need a verified gateway first and are completed by a sandbox decision on the checkout
 * address.
 */
import { expect, it } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { useOfHeld } from '#contract/accounting/held-money.ts';
import type { PortalLink } from '#contract/accounting/portal-link.ts';
import { addDays, daysBetween, today } from '#contract/calendar-day.ts';
import type { ClientCase, SharedFile } from '#contract/customer-portal/case-requests.ts';
import type { PortalInvoice, PortalReceipt } from '#contract/customer-portal/invoice-requests.ts';
import type { FleetSnapshot } from '#contract/customer-portal/mode-requests.ts';
import type { Capabilities, CustomerSession } from '#contract/customer-portal/session-requests.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { documents as books } from '#server/accounting/documents/document-store.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { appointments } from '#server/attorneys/bookings/appointments.ts';
import { clients, documents, matters } from '#server/attorneys/firm-records.ts';
import { recordsOf } from '#server/fleet/fleet-store.ts';
import { hire, hireWithLogin } from '#server/hr-payroll/testing/staff.ts';
import type { ApiClient } from '#server/platform/api-client.ts';
import { members } from '#server/platform/company/members.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { decideInSandbox } from '#server/platform/testing/sandbox-decision.ts';
import { testCompany, testVisitor } from '#server/platform/testing/test-company.ts';
import { claims } from '#server/teamwork/projects/project-records.ts';

const PORTAL = '/api/portals/customer';
/**
 * The portal finds a person's companies by their address, so a fresh address for each call keeps
 * the people of one test from turning up in another.
 */
const newEmail = () => `${crypto.randomUUID()}@example.com`;
/**
 * Created once when the module loads and shared by the tests. It carries no session of its own,
 * which is why `visit` adds the session to each call.
 */
const visitor = await testVisitor();

/** Calls the portal as the holder of one session. */
function visit({ sessionId = '' }: CustomerSession, api: ApiClient = visitor) {
  return {
    // The session goes into the query string here, so `path` must not bring a query of its own.
    get: <Reply>(path: string) => api.get<Reply>(`${PORTAL}/${path}?sessionId=${sessionId}`),
    // The body is spread after the session, so a `sessionId` inside `body` would replace the one
    // of this visit.
    post: <Reply>(path: string, body: object = {}) => api.post<Reply>(`${PORTAL}/${path}`, { sessionId, ...body }),
  };
}

/**
 * Asks for a code as an outsider, reads it from the outbox of the company named by `tenantId`, and
 * trades it for a session. Both calls must name the same identifier and company.
 */
async function signInByCode({ context, tenantId }: SignedIn, identifier: string): Promise<CustomerSession> {
  await visitor.post(`${PORTAL}/login/request-otp`, { identifier, tenantId });
  // The outbox may already hold invoice notices or earlier codes for this address, so the newest
  // message is the one to read.
  const sent = context.outbox.messages().findLast(({ to }) => to === identifier);
  // Takes the first run of six digits. If no message was found, `otp` is undefined and the trouble
  // shows at the verify call, not here.
  const otp = /\d{6}/.exec(sent?.text ?? '')?.[0];
  return visitor.post(`${PORTAL}/login/verify-otp`, { identifier, tenantId, otp });
}

/**
 * The base address matters just for a relative link such as `/?token=abc`, which the staff visit
 * further down passes in. With a full link, `URL` ignores the base.
 */
const exchange = (address: string) =>
  visitor.post<CustomerSession>(`${PORTAL}/sessions/exchange`, {
    token: new URL(address, 'http://portal.test').searchParams.get('token'),
  });

/**
 * Gives a company with one customer and an `invoice` helper that raises sent invoices for that
 * customer. Passing an address in makes a second company know the same person.
 */
async function companyThatSells(email = newEmail()) {
  const company = await testCompany();
  const { customerId } = customers.insert(company.context, { email, displayName: 'Rehema Said' });
  const invoice = (totalAmount: number) =>
    company.api.post<AccountingDocument>('/api/accounting/invoices', { customerId, totalAmount, status: 'sent' });
  return { ...company, email, customerId, invoice };
}

/**
 * The credentials are stored before they are verified, under the same provider and mode. A portal
 * payment is refused with `gateway_not_configured` while the gateway is not ready.
 */
async function openGateway(api: ApiClient) {
  const gateway = { provider: 'clickpesa', mode: 'sandbox' };
  await api.post('/api/payments/gateways/credentials', { ...gateway, credentials: { apiKey: 'key' } });
  await api.post('/api/payments/gateways/credentials/verify', gateway);
}

// Two companies know the same address. The visit by link sees the company that made the link and
// gets no switch token, while the visit by code sees both and may move between them.
it('opens one customer with a link that works once, and switches provider only after a code', async () => {
  const first = await companyThatSells();
  const second = await companyThatSells(first.email);
  // Only the second company has an invoice, so reading a balance of 5000 at the end proves that
  // the session really moved there.
  await second.invoice(5000);

  const link = await first.api.post<PortalLink>(`/api/accounting/customers/${first.customerId}/portal-link`);
  const linked = await exchange(link.magicLinkUrl);
  await expect(exchange(link.magicLinkUrl)).rejects.toMatchObject({ error: 'portal_link_used' });
  const throughLink = await visit(linked).get<Capabilities>('capabilities');
  expect(throughLink.memberships).toMatchObject([{ tenantId: first.tenantId }]);
  expect(throughLink.switchToken).toBeUndefined();

  const own = await signInByCode(first, first.email);
  const { switchToken, memberships } = await visit(own).get<Capabilities>('capabilities');
  expect(memberships).toHaveLength(2);
  const target = { switchToken, tenantId: second.tenantId };
  // The link's visit borrows a token that belongs to the other visit and is still refused. This
  // comes before the rightful switch, so the refusal cannot be put down to a token already spent.
  await expect(visit(linked).post('sessions/switch-provider', target)).rejects.toMatchObject({ status: 403 });
  const { session } = await visit(own).post<{ session: CustomerSession }>('sessions/switch-provider', target);
  expect(await visit(session).get('invoices')).toMatchObject({ invoices: [{ balanceAmount: 5000 }] });
});

// Runs the same steps over two kinds of link: the portal link of an accounting customer and the
// progress link of a law client.
it('ends a link and its visit with the contact that it was made for, and with the portal of a client', async () => {
  const { api, context, customerId } = await companyThatSells();
  const client = { displayName: 'Neema Laizer', clientKind: 'person', phone: '0754310022', portalEnabled: true };
  const { clientId } = await api.post<{ clientId: string }>('/api/attorneys/clients', client);
  matters.insert(context, { clientId, title: 'Land dispute', status: 'open' });
  // Each entry says how to make a link, how to edit the record behind it, which edit must leave
  // the visit alive (`kept`) and which must end it (`ending`).
  const ways = [
    {
      make: async () =>
        (await api.post<PortalLink>(`/api/accounting/customers/${customerId}/portal-link`)).magicLinkUrl,
      // The customer starts with an email and no phone. Adding 0712000111 leaves the link working,
      // while replacing that number with 0712000999 ends it.
      change: (body: object) => api.put(`/api/accounting/customers/${customerId}`, body),
      kept: { phone: '0712000111' },
      ending: { phone: '0712000999' },
    },
    {
      make: async () => {
        await api.post(`/api/attorneys/clients/${clientId}/progress-link`, {});
        // The progress link is not read from the reply but from the newest outbox message, so
        // nothing else may be sent between the request and this line. Without a match the empty
        // address carries no token, and the exchange fails.
        return /http\S+/.exec(context.outbox.messages().at(-1)?.text ?? '')?.[0] ?? '';
      },
      // The `kept` edit writes the same phone number in its international form, so the contact
      // counts as unchanged even though an email is added. Switching the portal off is what ends
      // this one.
      change: (body: object) => api.post('/api/attorneys/clients', { ...client, clientId, ...body }),
      kept: { phone: '+255 754 310 022', email: newEmail() },
      ending: { portalEnabled: false },
    },
  ];
  for (const { make, change, kept, ending } of ways) {
    const linked = await exchange(await make());
    await change(kept);
    await visit(linked).get('invoices');
    // Both links are made before the ending edit. One is opened into a visit and the other stays
    // unopened, because the two are turned away at different places.
    const [opened, unopened] = [await exchange(await make()), await make()];
    await change(ending);
    // An open visit loses its session and gets 401. The unopened link is refused at the exchange
    // as revoked, which differs from the `portal_link_used` of a link that was spent.
    await expect(visit(opened).get('invoices')).rejects.toMatchObject({ status: 401 });
    await expect(exchange(unopened)).rejects.toMatchObject({ error: 'portal_link_revoked' });
  }
});

// The certificate is for 2,000,000 gross and 1,700,000 net, so 300,000 is retention. The first
// payment takes 1,700,000 and leaves 300,000, the second takes the rest, and a third finds nothing
// to pay.
it('charges the unpaid net of a certificate, then its retention, and files the receipt of a paid invoice', async () => {
  const company = await companyThatSells();
  const { api, context, email } = company;
  await openGateway(api);
  // Settling a portal checkout files a receipt only when the company has a ready fiscal device, so
  // this profile has to be in place before the invoice is fully paid.
  await api.post('/api/tra-vfd/profiles', {
    provider: 'totalvfd',
    displayName: 'VFD',
    businessName: 'Amani Traders Ltd',
    tin: '128-456-789',
    credentials: { serial: '10TZ1', apiKey: 'key' },
  });
  const { invoiceId } = await company.invoice(2_000_000);
  // The claim is tied to the invoice by `invoiceId`, which is how the portal finds the net amount.
  // Without it the first payment would charge the whole 2,000,000.
  claims.insert(context, {
    invoiceId,
    projectId: 'project',
    certificateNo: 'IPC-001',
    status: 'certified',
    grossThisPeriod: 2_000_000,
    netPayable: 1_700_000,
  });
  const portal = visit(await signInByCode(company, email));

  // Opens a checkout, approves it and reads the list again. It returns the first invoice of the
  // list, so its result is used only while the company has a single invoice; the old debt below is
  // checked in the books instead.
  async function pay(id = invoiceId): Promise<PortalInvoice | undefined> {
    const payment = { provider: 'clickpesa', customerPhone: '0712345678' };
    const { checkoutUrl } = await portal.post<{ checkoutUrl: string }>(`invoices/${id}/pay`, payment);
    await decideInSandbox(checkoutUrl, 'pay');
    return (await portal.get<{ invoices: PortalInvoice[] }>('invoices')).invoices[0];
  }
  expect(await pay()).toMatchObject({ balanceAmount: 300_000 });
  // A part payment files nothing, because the receipt waits until the invoice is fully paid.
  expect((await portal.get<{ receipts: PortalReceipt[] }>('receipts')).receipts).toEqual([]);
  expect(await pay()).toMatchObject({ balanceAmount: 0, status: 'paid' });
  expect((await portal.get<{ receipts: PortalReceipt[] }>('receipts')).receipts).toMatchObject([{ invoiceId }]);
  await expect(pay()).rejects.toMatchObject({ error: 'nothing_to_pay' });

  // A debt of earlier books had its receipt there.
  const oldDebt = await company.invoice(50_000);
  books.update(context, oldDebt.invoiceId, { isImported: true });
  await pay(oldDebt.invoiceId);
  // The paid status shows that the settlement went through, so the unchanged count of one receipt
  // is not the result of a payment that failed.
  expect(books.get(context, oldDebt.invoiceId)).toMatchObject({ status: 'paid' });
  expect((await portal.get<{ receipts: PortalReceipt[] }>('receipts')).receipts).toHaveLength(1);
});

// Each contract sells a 900 fridge in three instalments of 300. The one agreed today has its first
// instalment ahead, and the one agreed 40 days ago has one instalment in arrears.
it('tells the buyer of a contract sale what is due next or late, and charges no more', async () => {
  const company = await companyThatSells();
  const sale = { customerId: company.customerId, customerName: 'Asha', installmentCount: 3 };
  for (const agreementDate of [today(), addDays(today(), -40)]) {
    const items = [{ description: 'Fridge', unitCashPrice: 900 }];
    await company.api.post('/api/accounting/contract-sales/contracts', { ...sale, items, agreementDate });
  }
  const portal = visit(await signInByCode(company, company.email));
  const due = async () => {
    const { invoices } = await portal.get<{ invoices: PortalInvoice[] }>('invoices');
    // `Math.sign` keeps just the direction, 1 for a date ahead and -1 for one gone by, so the
    // expected values do not depend on how many days a month has.
    return invoices.map(({ invoiceId, dueDate = '', dueAmount, balanceAmount }) => ({
      invoiceId,
      shown: [Math.sign(daysBetween(today(), dueDate)), dueAmount, balanceAmount],
    }));
  };
  // Kept from before the payment, because its id is needed to pay the late contract's invoice.
  const [, late] = await due();
  expect((await due()).map(({ shown }) => shown)).toEqual([
    [1, 300, 900],
    [-1, 300, 900],
  ]);
  await openGateway(company.api);
  const payment = { provider: 'clickpesa', customerPhone: '0712345678' };
  const { checkoutUrl } = await portal.post<{ checkoutUrl: string }>(`invoices/${late?.invoiceId}/pay`, payment);
  await decideInSandbox(checkoutUrl, 'pay');
  // The checkout charged the 300 in arrears and not the whole 900. The balance falls to 600, and
  // the due date jumps ahead to the next instalment.
  expect((await due())[1]?.shown).toEqual([1, 300, 600]);
});

// The 5900 includes VAT at 18 percent, so the print must split it as 5900 / 1.18 = 5000 plus 900
// of tax.
it('prints an invoice for its customer with the notes, VAT, TIN and address that the company prints', async () => {
  const company = await companyThatSells();
  const printed = { tin: '128-456-789', address: 'Plot 14', city: 'Mbeya' };
  // Customer and invoice both have a field called `notes`. The customer's note is for the staff,
  // so it must stay out of the print, while the invoice's note belongs on it.
  customers.update(company.context, company.customerId, { ...printed, notes: 'Pays late' });
  const { invoiceId, lines } = await company.invoice(5900);
  const ofOldDebt = { includedTaxRate: 0.18, accountCode: ACCOUNT.openingBalances };
  const notes = 'Collect on Saturday';
  // The rate and account are set on the stored lines directly. The split into 5000 and 900 must
  // hold even for lines booked to opening balances.
  books.update(company.context, invoiceId, { notes, lines: lines.map((line) => ({ ...line, ...ofOldDebt })) });
  const reply = await visit(await signInByCode(company, company.email)).get(`invoices/${invoiceId}/print`);
  expect(reply).toMatchObject({ customer: printed, document: { notes, subtotalAmount: 5000, taxAmount: 900 } });
  // Searching the whole reply as text catches the private note in whatever field it might turn up.
  expect(JSON.stringify(reply)).not.toContain('Pays late');
});

// An empty invoice list would read as a settled account, so a trashed customer's visit is refused
// with 401 instead.
it('ends a visit while its customer is in the trash, and tells nobody that nothing is owed', async () => {
  // The `api` is taken out of the company here, so it has to be put back beside the rest when
  // `signInByCode` is called.
  const { api, email, customerId, invoice, ...company } = await companyThatSells();
  await invoice(5000);
  const portal = visit(await signInByCode({ api, ...company }, email));
  await api.delete(`/api/accounting/customers/${customerId}`);
  await expect(portal.get('invoices')).rejects.toMatchObject({ status: 401 });
  const { customers: trash } = await api.get<{ customers: { trashId: string }[] }>('/api/accounting/customer-trash');
  await api.post(`/api/accounting/customer-trash/${trash[0]?.trashId}/restore`, {});
  // This is the same visit as before the deletion, with no new sign-in. The session outlasts the
  // customer's time in the trash and works again after the restore.
  expect(await portal.get('invoices')).toMatchObject({ invoices: [{ balanceAmount: 5000 }] });
});

// One advance of 5000 pays the first invoice, is freed when that invoice is voided, and then pays
// the second. The customer handed over money once, so one payment of 5000 may be listed, on the
// second invoice.
it('lists what an advance paid once, though its invoice was voided and raised again', async () => {
  const { api, email, customerId, invoice, ...company } = await companyThatSells();
  const paidAhead = { documentType: 'customer_advance', customerId, totalAmount: 5000 };
  const advance = await api.post<AccountingDocument>('/api/accounting/invoices', paidAhead);
  const [first, second] = [await invoice(5000), await invoice(5000)];
  await api.post(`/api/accounting/invoices/${first.invoiceId}/pay`, useOfHeld(advance, { amount: 5000 }));
  // The first invoice used up the whole advance, so the voiding must come before the second
  // payment; otherwise nothing would be left to draw on.
  await api.put(`/api/accounting/invoices/${first.invoiceId}`, { status: 'voided' });
  await api.post(`/api/accounting/invoices/${second.invoiceId}/pay`, useOfHeld(advance, { amount: 5000 }));
  const { payments } = await visit(await signInByCode({ api, ...company }, email)).get<{ payments: object[] }>(
    'payments',
  );
  expect(payments).toMatchObject([{ invoiceId: second.invoiceId, amount: 5000 }]);
});

// Covers two checkouts that outlive their invoices: one opened by the customer in the portal and
// one opened by the staff. Both payments must end up as money held for the customer.
it('holds for the customer what they pay on an invoice that was deleted meanwhile', async () => {
  const { api, email, invoice, ...company } = await companyThatSells();
  await openGateway(api);
  const portal = visit(await signInByCode({ api, ...company }, email));
  const [first, second] = [await invoice(5000), await invoice(7000)];
  const payment = { provider: 'clickpesa', customerPhone: '0712345678' };
  const own = await portal.post<{ checkoutUrl: string }>(`invoices/${first.invoiceId}/pay`, payment);
  const sent = await api.post<{ redirectUrl: string }>('/api/payments/gateways/checkout-sessions', {
    invoiceId: second.invoiceId,
    provider: 'clickpesa',
    amount: 7000,
  });
  // The invoices are deleted while both checkouts are still waiting, and the approvals come after,
  // so each payment arrives for an invoice that is gone.
  for (const { invoiceId } of [first, second]) await api.delete(`/api/accounting/invoices/${invoiceId}`);
  for (const address of [own.checkoutUrl, sent.redirectUrl]) await decideInSandbox(address, 'pay');
  // The two payments add up as 5000 + 7000 = 12,000 in one sum for the currency. `toEqual` also
  // fails if a deleted invoice is still listed.
  expect(await portal.get('invoices')).toEqual({ invoices: [], held: [{ currencyCode: 'TZS', amount: 12_000 }] });
});

// These calls are made with no session and no staff login, which is how a payer's browser would
// reach the gateway routes.
it('tells a stranger no more of a gateway or a checkout than a payer needs', async () => {
  const { tenantId, api, invoice } = await companyThatSells();
  const { invoiceId } = await invoice(5000);
  const { providers } = await visitor.get<{ providers: object[] }>(
    `/api/payments/gateways/providers?tenantId=${tenantId}`,
  );
  // The keys of all providers are gathered and compared as an exact set, so a field added to this
  // public reply makes the test fail.
  expect(new Set(providers.flatMap(Object.keys))).toEqual(new Set(['provider', 'displayName', 'configured']));
  await openGateway(api);
  const checkouts = '/api/payments/gateways/checkout-sessions';
  const { sessionId } = await api.post<{ sessionId: string }>(checkouts, {
    invoiceId,
    provider: 'clickpesa',
    amount: 5000,
  });
  const claim = { status: 'completed' };
  // The caller's claim that the payment is completed is ignored, and the checkout stays pending.
  expect(await visitor.post(`${checkouts}/${sessionId}/sync-status`, claim)).toEqual({ status: 'pending' });
  await expect(visitor.post(`${checkouts}/${invoiceId}/sync-status`)).rejects.toMatchObject({ status: 404 });
});

// Two clients of one firm share an address, so a single sign-in can reach both. Each session still
// stands for one client at a time and sees that client's matters and files alone.
it('keeps one company of a client apart from the other, and takes their files to the firm', async () => {
  const company = await testCompany();
  const { context, api } = company;
  const email = newEmail();
  const [tiles, lodge] = ['Mwanza Tiles Ltd', 'Meru View Lodge'].map((displayName) => {
    const { clientId } = clients.insert(context, { displayName, email, portalEnabled: true });
    return { clientId, ...matters.insert(context, { clientId, title: displayName, status: 'open' }) };
  });
  // Destructuring an array gives values that the type checker may treat as undefined. The guard
  // narrows them for the lines below.
  if (!tiles || !lodge) throw new Error('Two clients are needed.');
  const first = await signInByCode(company, email);
  // Switching returns a new session and leaves the first one with its own client, so both can be
  // compared side by side.
  const second = await visit(first).post<CustomerSession>('companies/switch', { clientId: lodge.clientId });
  await expect(visit(second).get(`matters/${tiles.matterId}`)).rejects.toMatchObject({ status: 404 });

  // File contents travel as base64, and reading the document back must return the same name, type
  // and data.
  const file = { fileName: 'deed.txt', contentType: 'text/plain', fileData: btoa('Plot 14') };
  const message = { kind: 'matter', recordId: lodge.matterId, body: 'The deed', files: [file] };
  await visit(second).post('messages', message);
  const { matter } = await visit(second).get<{ matter: ClientCase }>(`matters/${lodge.matterId}`);
  const documentId = matter.comments?.[0]?.attachments?.[0]?.documentId;
  const content = `matters/documents/${documentId}/content`;
  expect(await visit(second).get<SharedFile>(content)).toMatchObject(file);
  // The other client gets 404, the same answer as for a matter that is not theirs.
  await expect(visit(first).get(content)).rejects.toMatchObject({ status: 404 });
  expect(JSON.stringify(await api.get(`/api/attorneys/threads/matter/${lodge.matterId}/comments`))).toContain('deed');

  const internal = documents.insert(context, {
    matterId: lodge.matterId,
    clientId: lodge.clientId,
    title: 'Strategy',
    category: 'other',
    clientVisible: false,
  });
  // The document sits on this client's own matter, but it is not marked as visible to them, so its
  // content is refused as missing.
  await expect(visit(second).get(`matters/documents/${internal.documentId}/content`)).rejects.toMatchObject({
    status: 404,
  });
  // One file per message was accepted above, while four in one message are refused with 400.
  const tooMany = { ...message, files: [file, file, file, file] };
  await expect(visit(second).post('messages', tooMany)).rejects.toMatchObject({ status: 400 });
});

// A case brings its task and its appointment to the new client, but the messages of the former
// client stay behind.
it('shows a case that passes to another client to that client alone, without what the former one wrote', async () => {
  const company = await testCompany();
  const { context, api } = company;
  // The address doubles as the display name, so it can be read back from the record later as the
  // identifier for signing in.
  const [former, next] = [newEmail(), newEmail()].map((email) =>
    clients.insert(context, { displayName: email, email, portalEnabled: true }),
  );
  if (!former || !next) throw new Error('Two clients are needed.');
  const { matterId } = matters.insert(context, { clientId: former.clientId, title: 'Plot 14', status: 'open' });
  const { taskId } = await api.post<{ taskId: string }>('/api/teamwork/tasks', { title: 'Search the title' });
  await api.put(`/api/attorneys/task-links/${taskId}`, { clientId: '', matterId });
  const meeting = { title: 'Signing', startsAt: '2099-02-10T07:00:00.000Z', status: 'scheduled' } as const;
  // The appointment still names the former client when the matter passes on. The new client must
  // see it through the matter, and the former one must not see it any more.
  appointments.insert(context, { ...meeting, matterId, clientId: former.clientId, clientAttends: true });
  const before = visit(await signInByCode(company, former.displayName ?? ''));
  await before.post('messages', { kind: 'matter', recordId: matterId, body: 'My secret', files: [] });

  await api.patch(`/api/attorneys/matters/${matterId}`, { clientId: next.clientId });
  // The former client's visit stays open, yet its lists are empty, so ownership is looked up at
  // the time of the request.
  expect(await before.get('matters')).toMatchObject({ matters: [], tasks: [], appointments: [] });
  const after = visit(await signInByCode(company, next.displayName ?? ''));
  expect(await after.get('matters')).toMatchObject({ tasks: [{ taskId }], appointments: [{ title: 'Signing' }] });
  expect(await after.get(`matters/${matterId}`)).toMatchObject({ matter: { title: 'Plot 14', comments: [] } });
});

it('lets staff look through a client’s portal without writing, reading notices or registering a device', async () => {
  const company = await testCompany();
  const { context, api } = company;
  const { clientId } = clients.insert(context, { displayName: 'Asha Juma', email: newEmail(), portalEnabled: true });
  const { matterId } = matters.insert(context, { clientId, title: 'Land dispute', status: 'open' });
  const { token } = await api.post<{ token: string }>(`/api/attorneys/clients/${clientId}/portal-session`);
  // A staff member gets a bare token instead of a full link, so it is wrapped in a relative
  // address and goes through the same exchange as a customer's link.
  const session = await exchange(`/?token=${token}`);
  expect(session).toMatchObject({ authMode: 'staff_impersonation', counterpartyName: 'Asha Juma' });
  const message = { kind: 'matter', recordId: matterId, body: 'Hello', files: [] };
  // The message is well formed and is about the client's own matter, so the refusal comes from the
  // staff visit being read-only.
  await expect(visit(session).post('messages', message)).rejects.toMatchObject({ error: 'read_only' });
  const device = { deviceId: 'pd-1', pushToken: 'token', platform: 'android' };
  await expect(visit(session).post('devices', device)).rejects.toMatchObject({ error: 'read_only' });
});

// Three invoices are raised and one push is expected. The first comes before the phone is
// registered and the third after it is removed, so just the second may reach it.
it('pushes a new notice to the phone once, and none after the phone is removed', async () => {
  const company = await companyThatSells();
  const portal = visit(await signInByCode(company, company.email));
  const deviceId = `pd-${crypto.randomUUID()}`;
  // Pushes are addressed to the device id in the outbox. The list is read anew at each call, so
  // the count follows later work.
  const pushes = () => company.context.outbox.messages().filter(({ to }) => to === deviceId).length;
  await company.invoice(1000);
  await portal.post('devices', { deviceId, pushToken: 'token', platform: 'android' });
  await company.invoice(2000);
  // The due work runs twice on purpose: the second round must not send the same notice again.
  for (const _round of [1, 2]) company.runDueWork();
  expect(pushes()).toBe(1);
  await portal.post('devices/remove', { deviceId });
  await company.invoice(3000);
  company.runDueWork();
  expect(pushes()).toBe(1);
});

it('books a vehicle that the fleet then sees', async () => {
  const company = await companyThatSells();
  const { vehicleId } = recordsOf('vehicle').insert(company.context, { plateNumber: 'T 210 DXC', status: 'active' });
  await company.api.post('/api/tarvolt360/rental-rate-plans', { name: 'RAV4', vehicleId, dailyRate: 120_000 });
  const portal = visit(await signInByCode(company, company.email));
  // Inside this test `hire` is the rental period and hides the imported helper of that name. The
  // dates are counted from today, so the booking stays ahead whenever the test runs.
  const hire = { pickupAt: `${addDays(today(), 3)}T09:00`, returnAt: `${addDays(today(), 5)}T09:00` };
  const person = { customerName: 'Rehema Said', phone: '0712345678', email: company.email };
  const booked = { ...hire, ...person, vehicleId, rentalType: 'self_drive' };
  await portal.post('tarvolt/rental/booking-requests', booked);
  const { bookings } = await portal.get<FleetSnapshot>('tarvolt/snapshot');
  expect(bookings).toHaveLength(1);
  // Reads the fleet's own collection, which shows that the booking is shared with the staff and is
  // not just echoed by the portal.
  expect(recordsOf('rental_booking').list(company.context)).toMatchObject([{ vehicleId, phone: person.phone }]);
});

it('shows an employee who came by code their own tasks alone, though their login opens Teamwork', async () => {
  const company = await testCompany();
  const { login } = await hireWithLogin(company);
  const { userId, email } = login.member;
  // The manager role and the Teamwork module let this employee's own login see every task here.
  // Any narrowing seen below must therefore come from the portal's token.
  members.update(company.context, userId, { roles: ['manager'], moduleAccess: ['teamwork'] });
  await company.api.post('/api/teamwork/tasks', { title: 'Somebody else’s' });
  await company.api.post('/api/teamwork/tasks', { title: 'Own', assignedToUserId: userId });
  const tasksSeenBy = async (api: ApiClient) =>
    (await api.get<{ tasks: { title: string }[] }>('/api/teamwork/tasks')).tasks.map(({ title }) => title).sort();

  const session = await signInByCode(company, email);
  const { token } = await visit(session).post<{ token: string }>('modes/enter', { mode: 'employee' });
  // The token from `modes/enter` is sent to the ordinary staff route. The same person gets one
  // task with it and both tasks with their own login.
  expect(await tasksSeenBy(visitor.withHeaders({ authorization: `Bearer ${token}` }))).toEqual(['Own']);
  expect(await tasksSeenBy(login.api)).toEqual(['Own', 'Somebody else’s']);
});

it('opens no employee’s records to a contact that two employees share', async () => {
  const company = await companyThatSells();
  await company.invoice(1000);
  // Signs in anew at each call, so the modes reflect the staff records of that moment.
  const modesFor = async () => {
    const session = await signInByCode(company, company.email);
    return (await visit(session).get<Capabilities>('capabilities')).modes?.map(({ key }) => key);
  };
  await hire(company, { email: company.email });
  expect(await modesFor()).toEqual(['accounting', 'employee']);
  // With two employees on one address the portal cannot tell which of them signed in, so the
  // employee mode disappears. The customer's accounting mode is not affected.
  await hire(company, { email: company.email });
  expect(await modesFor()).toEqual(['accounting']);
});
