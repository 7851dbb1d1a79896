/*
 * Checks which requests a member's roles and modules let through, by sending real calls to one
 * test company and comparing the status codes. Each check adds fresh members to that company
 * through the owner, then reads 403 as a refusal by rights and most other codes as proof that the
 * rights check was passed. Some tests walk the route table or the permission tables, so that new
 * routes and roles are covered without being named here. Records, rates and members pile up in the
 * shared company, so a test must not count on finding it empty.
 */
import { expect, it } from 'vitest';
import { definedPermissions } from '#contract/auth/permissions.ts';
import { holdsEveryModule } from '#contract/company/role-modules.ts';
import { routeTable } from './platform/http/route-table.ts';
import { testCompany } from './platform/testing/test-company.ts';

/**
 * Created once, before any test is registered, and shared by them all; members added by one test
 * are still there for the next.
 */
const owner = await testCompany();
const LOOKUPS = '/api/tenants/blob/accounting-lookups';
const VAT = { id: 'vat', rate: 18 };
const rates = { exchangeRates: { USD: 2600 } };
// The rates must be stored before the table of requests below runs, because several of its rows
// depend on whether a body repeats or changes the USD rate of 2600.
await owner.api.put(LOOKUPS, { data: rates });

/**
 * The lookahead leaves out a member's own pages: /api/hr-payroll/me and what lies under it do not
 * match, while a path such as /api/hr-payroll/members would, since the word must end after "me".
 */
const PAYROLL = /^\/api\/hr-payroll\/(?!me\b)/;
/** Teamwork reads the staff directory, which holds no pay. */
const PAYROLL_BUT_DIRECTORY = /^\/api\/hr-payroll\/(?!me\b|employees$)/;
/**
 * Under accounting, the bare list of accounts and the paths starting with exchange-rates stay out
 * of the pattern. The $ matters: /api/accounting/accounts is left open, but anything below it
 * counts as closed.
 */
const BOOKS = /^\/api\/(reporting|procurement|accounting\/(?!accounts$|exchange-rates))/;
/**
 * Not anchored at the start, so these words count wherever they stand in a path, whichever module
 * the route belongs to.
 */
const COMPANY_SECRETS = /api-key|credentials|notification-settings\/(sms|email)$|backup\/(download|list)|backup-detail/;

// Each row pairs a role with the areas closed to it. The employee row uses the narrower payroll
// pattern, and the cashier row leaves out the books, part of which a cashier works with.
it.each([
  ['employee', [PAYROLL_BUT_DIRECTORY, BOOKS, COMPANY_SECRETS]],
  ['sales', [PAYROLL, BOOKS, COMPANY_SECRETS]],
  ['night_watchman', [PAYROLL, BOOKS, COMPANY_SECRETS]],
  ['cashier', [PAYROLL, COMPANY_SECRETS]],
])('keeps a member with the role %s out of what is not theirs, route by route', async (role, closed) => {
  const { api } = owner.addMember({ roles: [role] });
  // Routes without a token kind are skipped, and a route is kept as soon as one closed area
  // matches its path.
  const routes = routeTable().filter(({ path, tokenKind }) => tokenKind && closed.some((area) => area.test(path)));
  // Without this floor the loop could pass by checking nothing, for instance after a change of
  // path prefix that leaves the patterns matching no route.
  expect(routes.length).toBeGreaterThan(50);
  for (const { method, path } of routes) {
    // The path goes out just as the table writes it and without a body, so a route that answered
    // 400 or 404 before looking at rights would fail here. The message names the route, as one
    // test covers them all.
    expect((await api.send(method, path)).status, `${method} ${path}`).toBe(403);
  }
});

// Rows are role, method, path, body and expected status. An inventory manager may add custom units
// while the rates are sent back unchanged: USD 2600 passes, USD 1 or a body without rates is
// refused. Tax types work alike: VAT kept at 18 beside a new custom levy passes, VAT at 0 does
// not. The accountant's row moves USD to 2650, so rows that rely on 2600 have to stand before it.
it.each([
  ['employee', 'GET', LOOKUPS, undefined, 200],
  ['employee', 'PUT', LOOKUPS, { data: { ...rates, customUnits: ['debe'] } }, 403],
  ['inventory_manager', 'PUT', LOOKUPS, { data: { ...rates, customUnits: ['debe'] } }, 200],
  ['inventory_manager', 'PUT', LOOKUPS, { data: { exchangeRates: { USD: 1 } } }, 403],
  ['inventory_manager', 'PUT', LOOKUPS, { data: {} }, 403],
  ['inventory_manager', 'PUT', LOOKUPS, { data: { ...rates, taxTypes: [{ id: 'vat', rate: 0 }] } }, 403],
  ['inventory_manager', 'PATCH', '/api/settings', { taxTypes: [{ id: 'vat', rate: 0 }] }, 403],
  ['inventory_manager', 'PATCH', '/api/settings', { taxTypes: [VAT, { id: 'levy', rate: 2, custom: true }] }, 200],
  ['accountant', 'PUT', LOOKUPS, { data: { exchangeRates: { USD: 2650 }, taxTypes: [{ id: 'vat', rate: 16 }] } }, 200],
  ['employee', 'GET', '/api/tenants/blob/stock-takes', undefined, 403],
  ['employee', 'PUT', '/api/tenants/blob/stock-takes', { data: {} }, 403],
  ['inventory_manager', 'PUT', '/api/tenants/blob/stock-takes', { data: {} }, 200],
  ['employee', 'PATCH', '/api/settings', { taxTypes: [] }, 403],
  ['cashier', 'PATCH', '/api/tenants/settings', { paymentDetails: 'Pay me' }, 403],
  ['cashier', 'PATCH', '/api/tenants/settings', { directors: 'Me' }, 403],
  ['gate_officer', 'PATCH', '/api/tenants/settings', { 'pref:vexla-crushing-in-use-t1': '1' }, 200],
  ['cashier', 'PUT', '/api/tenants/blob/anything', { data: {} }, 403],
])('%s: %s %s %j answers %i', async (role, method, path, body, status) => {
  // A new member for each row keeps the rights under test down to the one role named in it.
  const response = await owner.addMember({ roles: [role] }).api.send(method, path, body);
  expect(response.status).toBe(status);
});

it.each([
  '/api/bulk-sms/messages',
  '/api/messaging/bulk-sms/send',
  '/api/messaging/send',
  '/api/email/send-message',
  '/api/social-media/whatsapp/send',
])('lets no member send through %s without a module that deals with outsiders', async (path) => {
  // Three ways of having no such module: no role at all, the employee role, and a cashier whose
  // module access is an empty list.
  for (const member of [{ roles: [] }, { roles: ['employee'] }, { roles: ['cashier'], moduleAccess: [] }]) {
    expect((await owner.addMember(member).api.send('POST', path, {})).status).toBe(403);
  }
  // The 400 is the point: a salesperson gets past the rights check and is stopped by the empty
  // body, so no message has to be sent to prove it.
  expect((await owner.addMember({ roles: ['sales'] }).api.send('POST', path, {})).status).toBe(400);
});

it('lets a member of Teamwork alone tell a colleague of a task, and nobody else, by phone', async () => {
  // Makes 0712000999 a colleague's number. It is recorded with country code and spaces but sent to
  // in local form, so the two must be compared in one common form.
  owner.addMember({ roles: ['sales'], phone: '+255 712 000 999' });
  const { api } = owner.addMember({ roles: ['employee'] });
  // Varies one thing at a time from the accepted call: the number, the channel or the template.
  // The number ending in 998 was given to no member here, so it stands for an outsider.
  const send = async (templateKey: string, recipientPhone: string, channel = 'sms') => {
    const variables = { task_title: 'Count the bags' };
    return (await api.send('POST', '/api/notifications/send', { templateKey, channel, recipientPhone, variables }))
      .status;
  };
  expect(await send('task_assigned', '0712000999')).toBe(200);
  expect(await send('task_assigned', '0712000998')).toBe(403);
  expect(await send('task_assigned', '0712000999', 'email')).toBe(403);
  expect(await send('invoice_reminder', '0712000999')).toBe(403);
});

it('lets a cashier with Accounting sell and take payments, and keeps the books closed', async () => {
  // Module access is given outright as accounting and pos, so the refusals below come in spite of
  // the member holding Accounting.
  const { api } = owner.addMember({ roles: ['cashier', 'factory_counter_clerk'], moduleAccess: ['accounting', 'pos'] });
  // One line of 1 × 1000, which the payment of 1000 below settles in full.
  const sale = {
    documentType: 'invoice',
    customerName: 'Asha',
    lines: [{ description: 'Soap', quantity: 1, unitPrice: 1000 }],
  };
  const { invoiceId } = await api.post<{ invoiceId: string }>('/api/accounting/invoices', { ...sale, status: 'sent' });
  const address = `/api/accounting/invoices/${invoiceId}`;
  expect((await api.send('POST', `${address}/pay`, { paidAmount: 1000, paymentMethod: 'cash' })).status).toBeLessThan(
    300,
  );
  expect((await api.send('GET', '/api/accounting/customers')).status).toBe(200);
  // Naming a ledger account as the payment method would let the seller choose where the sale is
  // booked, so the same sale that may be sent is refused when paid this way.
  const onWages = { ...sale, status: 'paid', paymentMethod: 'account:6000' };
  expect((await api.send('POST', '/api/accounting/invoices', onWages)).status).toBe(403);
  // The id "any" belongs to no advance, so its 403 must come before the record is looked up. Every
  // other path here is likewise expected to stop at the rights check, reading and writing alike.
  for (const [method, path] of [
    ['PUT', address],
    ['DELETE', address],
    ['POST', `${address}/delete-payments`],
    ['POST', '/api/accounting/customer-advances/any/convert'],
    ['GET', '/api/accounting/reports/profit-loss'],
    ['GET', '/api/accounting/trial-balance'],
    ['GET', '/api/accounting/journal-entries'],
    ['POST', '/api/accounting/journal-entries'],
    ['POST', '/api/accounting/accounts'],
    ['GET', '/api/procurement/purchase-orders'],
    ['GET', '/api/reporting/executive-dashboard'],
  ] as const) {
    expect(
      (await api.send(method, path, method === 'GET' ? undefined : { status: 'voided' })).status,
      `${method} ${path}`,
    ).toBe(403);
  }
  // Same address and same member as the accepted invoice: the refusal rests on the document type
  // in the body, not on the route.
  expect((await api.send('POST', '/api/accounting/invoices', { ...sale, documentType: 'expense' })).status).toBe(403);
  // The counterpart of the refusals above: Reporting beside Accounting opens the profit and loss
  // report to a cashier.
  const reporter = owner.addMember({ roles: ['cashier'], moduleAccess: ['accounting', 'reporting'] });
  expect((await reporter.api.send('GET', '/api/accounting/reports/profit-loss')).status).toBe(200);
  // Here the role makes the difference instead. Each is held next to cashier, with Accounting as
  // the module given, so a second role must widen the rights and not be held back by the first.
  for (const role of ['accountant', 'manager', 'finance_manager', 'cfo', 'company_admin']) {
    const keeper = owner.addMember({ roles: ['cashier', role], moduleAccess: ['accounting'] });
    expect((await keeper.api.send('GET', '/api/accounting/reports/profit-loss')).status, role).toBe(200);
  }
});

it('lets cashiers, and members of Payments alone, settle an invoice only with money', async () => {
  const { api } = owner;
  // The invoice of 5000 has room for all the payments that go through: 1000 by each of the two
  // modules, 1000 from the advance and 1000 by the accountant make 4000. A smaller total could
  // make a later payment fail for being too much.
  const lines = [{ description: 'Soap', quantity: 1, unitPrice: 5000 }];
  const { invoiceId } = await api.post<{ invoiceId: string }>('/api/accounting/invoices', {
    customerName: 'Asha',
    status: 'sent',
    lines,
  });
  // An advance of 1000 from the same customer; its reference number is what later lets the cashier
  // settle from an account.
  const advance = { customerName: 'Asha', documentType: 'customer_advance', totalAmount: 1000, paymentMethod: 'cash' };
  const { referenceNumber } = await api.post<{ referenceNumber: string }>('/api/accounting/invoices', advance);

  const byInvoice = `/api/accounting/invoices/${invoiceId}/pay`;
  // The two modules pay through different routes and name the amount differently, paidAmount or
  // amount. The payment method is added to either body, so the same rule is tried on both.
  const pay = async (module: string, paymentMethod: string, paymentReference?: string) => {
    const member = owner.addMember({ roles: [module === 'accounting' ? 'cashier' : 'member'], moduleAccess: [module] });
    const [path, body] =
      module === 'accounting'
        ? [byInvoice, { paidAmount: 1000, paymentReference }]
        : ['/api/payments/records', { invoiceId, amount: 1000 }];
    return (await member.api.send('POST', path, { ...body, paymentMethod })).status;
  };
  for (const module of ['accounting', 'payments']) {
    expect(await pay(module, 'account:6000')).toBe(403);
    // A leading space and a capital letter must not carry an account past the check. Either a
    // refusal or a validation error will do, hence the wide range.
    expect(await pay(module, ' Account:1200')).toBeGreaterThanOrEqual(400);
    expect(await pay(module, 'account:1120')).toBeLessThan(300);
  }
  // An account that is not among the cash accounts is accepted here because the payment refers to
  // the customer's advance.
  expect(await pay('accounting', 'account:2300', referenceNumber)).toBe(200);
  const accountant = owner.addMember({ roles: ['accountant'] });
  const toWages = { paidAmount: 1000, paymentMethod: 'account:6000' };
  // The very payment refused to the cashier is allowed to an accountant, which shows that the
  // limit is one of role and not of the invoice.
  expect((await accountant.api.send('POST', byInvoice, toWages)).status).toBe(200);
});

it('tells the balances of the cash accounts to nobody who may not add capital', async () => {
  const readAs = async (role: string) => {
    // Both roles get the same module, so the missing balances can only come from the role. The
    // loan officer's call still succeeds; the accounts are left out of the answer.
    const { api } = owner.addMember({ roles: [role], moduleAccess: ['microfinance'] });
    return api.get('/api/mf/accounting/capital-status');
  };
  expect(await readAs('accountant')).toHaveProperty('accounts');
  expect(await readAs('loan_officer')).not.toHaveProperty('accounts');
});

it('gives a member of Teamwork alone, or of a plant role without prices, the items without their costs', async () => {
  const ITEMS = '/api/inventory/items';
  // The cost is an odd number so that it can be searched for as plain text without chance matches.
  // A quantity of 4 under a reorder level of 9 puts the item among the low stock alerts as well.
  const cement = { name: 'Cement', standardCost: 17_431, sellingPrice: 21_000, quantity: 4, reorderLevel: 9 };
  const { itemId } = await owner.api.post<{ itemId: string }>(ITEMS, cement);
  // A package made of the cement sits in the same list, so a cost repeated among its components
  // would be found by the search too.
  await owner.api.post(ITEMS, { name: 'Slab', itemType: 'package', packageComponents: [{ itemId, quantity: 2 }] });

  const stock = ['stock-balances', 'stock-movements', 'low-stock-alerts'].map((list) => `/api/inventory/${list}`);
  for (const path of stock) {
    const readAs = async (role: string) => (await owner.addMember({ roles: [role] }).api.send('GET', path)).text();
    // The accountant's answer proves that the cost is in this list to begin with; without that,
    // its absence for others would show nothing.
    expect(await readAs('accountant'), path).toContain('17431');
    expect(await readAs('gate_officer'), path).toContain('Cement');
    // 69724 is 4 × 17431, the value of the stock, from which the cost could be worked out by
    // dividing by the quantity.
    expect(await readAs('gate_officer'), path).not.toMatch(/17431|69724/);
  }

  // The list, the single item and the CSV export are each read, since hiding the cost in one form
  // does not hide it in another.
  for (const path of [ITEMS, `${ITEMS}/${itemId}`, `${ITEMS}?format=csv`]) {
    const readAs = async (role: string) => (await owner.addMember({ roles: [role] }).api.send('GET', path)).text();
    expect(await readAs('accountant')).toContain('17431');
    expect(await readAs('crushing_production_manager')).toContain('17431');
    // These roles must still see the selling price of 21000, so an empty or refused answer would
    // not pass for a hidden cost.
    for (const role of ['employee', 'gate_officer', 'warehouse_manager']) {
      expect(await readAs(role), role).toContain('21000');
      expect(await readAs(role), role).not.toContain('17431');
    }
  }
});

it('lets a module that sells or makes an item change its description, and neither its price nor its stock', async () => {
  const { itemId } = await owner.api.post<{ itemId: string }>('/api/inventory/items', { name: 'Lime', quantity: 4 });
  const answers = async (role: string) => {
    const { api } = owner.addMember({ roles: [role] });
    const change = (body: object) => api.send('PUT', `/api/inventory/items/${itemId}`, body);
    const adjustment = { itemId, branchId: owner.branchId, quantity: 1, movementType: 'adjustment_in' };
    // The order of the answers is description, price, stock, and the expectations below read in
    // that order. The calls run one after another against the same item.
    const sent = [
      await change({ description: 'Hydrated' }),
      await change({ sellingPrice: 1 }),
      await api.send('POST', '/api/inventory/stock-movements', adjustment),
    ];
    return sent.map(({ status }) => status);
  };
  // The accountant may reword but not reprice or restock, the gate officer may do none of it, and
  // the inventory manager all three. The 201 is for the stock movement, which creates a record.
  expect(await answers('accountant')).toEqual([200, 403, 403]);
  expect(await answers('gate_officer')).toEqual([403, 403, 403]);
  expect(await answers('inventory_manager')).toEqual([200, 200, 201]);
});

it('gives a member who holds only Inventory the bills that its supplier report counts, and no other document', async () => {
  const { api } = owner.addMember({ roles: ['cashier'], moduleAccess: ['inventory'] });
  const read = async (query: string) => (await api.send('GET', `/api/accounting/invoices${query}`)).status;
  // Asking without a document type is refused like asking for invoices: leaving out the filter
  // must not be a way to all documents.
  expect(await Promise.all(['?documentType=bill', '?documentType=invoice', ''].map(read))).toEqual([200, 403, 403]);
});

it.each(['/api/mf/notifications/send-sms', '/api/mf/client-portal/impersonate'])(
  "keeps a lender's accountant, who opens no clients, out of %s",
  async (path) => {
    const answers = async (role: string) => {
      const { api } = owner.addMember({ roles: [role], moduleAccess: ['microfinance'] });
      return (await api.send('POST', path, { clientId: 'any', phoneNumber: '0712345678', message: 'Habari' })).status;
    };
    // No client has the id "any", so the loan officer's 404 means that the rights check was
    // passed, while the accountant is stopped before the client is looked for.
    expect(await Promise.all(['accountant', 'loan_officer'].map(answers))).toEqual([403, 404]);
  },
);

it('lets the social inbox make a lead of whoever writes in, and read no other', async () => {
  const { api } = owner.addMember({ roles: ['sales'], moduleAccess: ['social_media'] });
  // Creating and reading are separate rights: the member whose access is limited to social media
  // may add a lead but not list the leads.
  expect((await api.send('POST', '/api/crm/leads', { fullName: 'Rehema' })).status).toBe(201);
  expect((await api.send('GET', '/api/crm/leads')).status).toBe(403);
});

const LINES = [{ description: 'Sand', quantity: 1, unitPrice: 500 }];

/**
 * Role names parted by spaces, joined and split again by the test. A role may stand in only one of
 * the lists used in a row, because a duplicate would make the expected list longer than the one
 * found.
 */
const ACCOUNTS = 'cpa accountant payments_manager cashier attorneys_partner attorneys_accountant';
const STORES = 'procurement_manager inventory_manager pos_manager sales_ops';
const FLEET = 'tarvolt_admin fleet_manager fleet_dispatcher';
const VEHICLE_TRADE = 'clearing_officer rental_agent vehicle_sales_officer';
const COFFEE =
  'raw_material_receiver production warehouse_manager export_manager operations_in_charge assistant_in_charge factory_manager';
const QUARRY =
  'quarry_supervisor crusher_operator weighbridge_officer gate_officer equipment_clerk crushing_production_manager';
/**
 * Added to the roles to try, whether or not a row expects them to get through.
 */
const OTHERS = 'hr_manager sales employee';

// Forms of one module add records to another, so each of these is open to more roles than its own module's.
it.each<[write: string, body: object, roles: string[]]>([
  [
    'POST /inventory/items',
    { name: 'Gravel' },
    [ACCOUNTS, STORES, 'sales', FLEET, VEHICLE_TRADE, 'crushing_production_manager'],
  ],
  ['POST /inventory/stock-movements', { quantity: 1, movementType: 'adjustment_in' }, [STORES, 'cashier']],
  [
    'POST /hr-payroll/employees',
    { fullName: 'Asha', baseSalary: 9 },
    ['hr_manager cpa sales_ops', FLEET, VEHICLE_TRADE, COFFEE, QUARRY],
  ],
  ['POST /tarvolt360/vehicles', { plateNumber: 'T 1 AAA' }, ['cpa sales_ops', FLEET, COFFEE, QUARRY]],
  ['POST /tarvolt360/maintenance-records', { issue: 'Tyres' }, ['cpa sales_ops', FLEET, 'crushing_production_manager']],
  ['POST /tarvolt360/trips/update', { tripId: 'any' }, [FLEET]],
  ['POST /accounting/customers', { displayName: 'Juma' }, [ACCOUNTS]],
  ['POST /accounting/vendors', { displayName: 'Neema' }, [ACCOUNTS, STORES, FLEET, VEHICLE_TRADE]],
  ['POST /accounting/invoices', { customerName: 'Juma', status: 'sent', lines: LINES }, [ACCOUNTS]],
  ['POST /mf/complaints', { subject: 'Fees', description: 'Too high' }, ['cpa branch_manager loan_officer']],
])('%s with %j is open to these roles alone: %j', async (write, body, roles) => {
  // Taking the roles from the permission tables means that a newly declared role is tried against
  // every row and fails the test where it gets in unexpectedly.
  const declared = definedPermissions().flatMap((table) => Object.keys(table.roles));
  const builtIn = new Set([ACCOUNTS, STORES, OTHERS].join(' ').split(' ').concat(declared));
  const [method = '', path] = write.split(' ');
  const may: string[] = [];
  for (const role of builtIn) {
    // Roles that hold every module are skipped, so they do not have to be listed in the rows.
    if (holdsEveryModule([role])) continue;
    const { status } = await owner.addMember({ roles: [role] }).api.send(method, `/api${path}`, body);
    // Anything but 403 counts as open, a 400 or 404 included. The trip id "any" and the stock
    // movement without an item are enough to test rights, though they need not lead to a record.
    if (status !== 403) may.push(role);
  }
  // Sorting both sides compares them as sets, so one role too many fails just like one too few.
  expect(may.toSorted()).toEqual(roles.join(' ').split(' ').toSorted());
});
