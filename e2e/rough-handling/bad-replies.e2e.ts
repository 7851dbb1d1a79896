/*
 * Puts faulty replies between the browser and the server and checks that the screens explain them,
 * recover and keep what was typed. The first group runs one scenario for each kind of failure,
 * through a list, a row action and a form. The next test holds back a true but outdated reply
 * until a newer one has arrived. The last two answer with nulls and gaps where the screens expect
 * values, and look for the rest of the page to stand.
 */
import type { Page, Route } from '@playwright/test';
import { addCustomer } from '#e2e/accounting/books.ts';
import { agree, fromMenu, press, rowOf, toastOf } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';

const LIST = '/accounting/?tab=customers';
const CUSTOMERS = /\/api\/accounting\/customers/;

/**
 * Where the server sends a message in JSON, that message must be shown. Where there is none to
 * read, the text has to speak of the network or the connection.
 */
const BAD_REPLIES: { name: string; answer: (route: Route) => Promise<void>; said: RegExp }[] = [
  {
    name: 'a 500',
    answer: (route) => route.fulfill({ status: 500, json: { error: 'internal', message: 'The disk is full.' } }),
    said: /The disk is full\./,
  },
  {
    name: 'a 403',
    answer: (route) => route.fulfill({ status: 403, json: { error: 'denied', message: 'You may not do this.' } }),
    said: /You may not do this\./,
  },
  { name: 'a dropped connection', answer: (route) => route.abort('connectionreset'), said: /network|connection/i },
  {
    name: "a hotspot's sign-in page with status 200",
    // No status is given, so it is 200. The page must notice that the body is not the data it
    // asked for.
    answer: (route) => route.fulfill({ contentType: 'text/html', body: '<h1>Buy a bundle</h1>' }),
    said: /network|connection/i,
  },
];

/**
 * Returns the form so that the caller can look at it after a refused save, when it should still be
 * open.
 */
async function editName(page: Page, name: string, newName: string) {
  await fromMenu(rowOf(page, name), 'Edit');
  const form = page.getByRole('dialog', { name: 'Edit Customer' });
  await form.getByLabel('Display Name').fill(newName);
  await press(form, 'Save Changes');
  return form;
}

for (const { name, answer, said } of BAD_REPLIES) {
  test(`${name} is shown by a list, a form and a row action, and each works when tried again`, async ({
    page,
    company,
  }) => {
    await addCustomer(company, 'Juma Builders');
    // The route reads these switches at each request, so the test can mend reading while writing
    // still fails.
    const isFailing = { reads: true, writes: true };
    await page.route(CUSTOMERS, (route) =>
      isFailing[route.request().method() === 'GET' ? 'reads' : 'writes'] ? answer(route) : route.fallback(),
    );

    await page.goto(LIST);
    const failure = page.locator('main .load-failure');
    await expect(failure).toContainText(said);
    // The switch is turned before the button is pressed, or the retry would meet the same failure.
    isFailing.reads = false;
    await failure.getByRole('button').click();

    await fromMenu(rowOf(page, 'Juma Builders'), 'Delete');
    await agree(page);
    // The list of one pattern also demands that there is exactly one toast.
    await expect(toastOf(page)).toHaveText([said]);

    // The refused delete must have left the row in place, as it is edited here.
    const form = await editName(page, 'Juma Builders', 'Juma & Sons');
    await expect(form.getByRole('alert')).toContainText(said);
    await expect(form.getByLabel('Display Name')).toHaveValue('Juma & Sons');
    isFailing.writes = false;
    // Sends the same open form again without retyping, which shows that a failure does not lock
    // it.
    await press(form, 'Save Changes');
    await expect(rowOf(page, 'Juma & Sons')).toBeVisible();
  });
}

test('a slow reply that a newer one has overtaken is dropped', async ({ page, company }) => {
  for (const name of ['First Name', 'Asha Traders', 'Asha Stores']) await addCustomer(company, name);
  await page.goto(LIST);
  await expect(rowOf(page, 'First Name')).toBeVisible();

  // Passes a function out of the route handler, so that the test decides when the held reply is
  // delivered.
  const held = Promise.withResolvers<() => Promise<void>>();
  // Set up only after the first list is shown, so the one reply it holds is the reload after the
  // first delete. The exact path leaves requests for a single customer alone.
  await page.route(
    ({ pathname }) => pathname === '/api/accounting/customers',
    async (route) => {
      // The server answers now, while Asha Traders still exists, so the held reply grows stale
      // with the next delete.
      const response = await route.fetch();
      held.resolve(() => route.fulfill({ response }));
    },
    { times: 1 },
  );
  await fromMenu(rowOf(page, 'First Name'), 'Delete');
  await agree(page);
  // Without this wait the second delete could come first, and the held list would not be outdated.
  const deliver = await held.promise;
  await fromMenu(rowOf(page, 'Asha Traders'), 'Delete');
  await agree(page);
  await expect(rowOf(page, 'Asha Traders')).toBeHidden();

  // The wait is listed before the delivery so that the late reply cannot slip past it.
  const [late] = await Promise.all([page.waitForResponse(CUSTOMERS), deliver()]);
  await late.finished();
  // Had the late list been taken, Asha Traders would be back as a second match.
  await page.getByPlaceholder('Search customers…').fill('Asha');
  await expect(page.locator('tbody tr')).toHaveText([/Asha Stores/]);
});

test('a list stands though a field of one record is null, or a cell of it cannot be drawn', async ({
  page,
  company: _company,
  faults,
}) => {
  // An uncaught error is tolerated in this test, since what counts is that the other cells and
  // rows survive it.
  faults.allow(/Uncaught/);
  const suppliers = [
    { vendorId: 'v1', displayName: 'Kilimo Stores', status: null },
    { vendorId: 'v2', displayName: 'Meru Seeds', status: 'active' },
  ];
  const payment = { loanId: 'l1', totalAmount: 5000 };
  // The first payment has no date at all and the second is whole, and both rows must appear.
  const payments = [
    { ...payment, paymentId: 'p1', paymentNumber: 'PAY-1' },
    { ...payment, paymentId: 'p2', paymentNumber: 'PAY-2', paymentDate: '2026-01-05' },
  ];
  await page.route('**/api/accounting/vendors?*', (route) => route.fulfill({ json: { vendors: suppliers } }));
  await page.route('**/api/mf/payments?*', (route) => route.fulfill({ json: { payments } }));

  await page.goto('/accounting/?tab=vendors');
  for (const { displayName } of suppliers) await expect(rowOf(page, displayName)).toBeVisible();
  await page.goto('/microfinance/?tab=payments');
  for (const { paymentNumber } of payments) await expect(rowOf(page, paymentNumber)).toBeVisible();
});

// Asking for the company sets it up even though the test does not use its value.
test('a new company’s screens stand though their empty lists come as null', async ({ page, company: _company }) => {
  const sales = { sales: null, debtPayments: null, debtActivity: null, expenses: null, amendments: null, members: {} };
  // With no custom roles to add, the one catalogue role makes the count of 1 that the page shows.
  const roles = { roleCatalog: [{ key: 'dispatcher', label: 'Dispatcher' }], customRoles: null, canManageRoles: true };
  const chat = { signIns: {}, conversations: null, presence: null };
  for (const [address, path, json, shown] of [
    ['/pos/', 'pos/report', sales, 'No sales in this period'],
    ['/tarvolt360/?mode=fleet&tab=settings:team', 'tarvolt360/roles', roles, 'Role catalogue (1 role)'],
    ['/teamwork/?tab=chat', 'chat/overview', chat, 'Channels'],
  ] as const) {
    // The false reply is in place before the page opens, so the first load already gets it.
    await page.route(`**/api/${path}*`, (route) => route.fulfill({ json }));
    await page.goto(address);
    await expect(page.getByRole('main')).toContainText(shown);
  }
});
