/*
 * Drives the farm management pages in a browser, then reads the server's own records to see what
 * arrived there. Most tests seed a company's farm copy with storeFarmCopy, work through rows,
 * menus and stacked dialogs, and check two separate destinations: the farm copy, which the page
 * sends by PUT to the address in BLOB, and the accounting documents, which go through the invoices
 * address. Either can fail without the other, so tests intercept one or both to lose a reply,
 * delay it or block it. Where a push may land after the screen has changed, the farm copy is
 * polled instead of read once.
 */
import type { Page, Route } from '@playwright/test';
import type { FarmBlob } from '#contract/farming/manage/farm-records.ts';
import { defaultSecurity } from '#contract/farming/roles.ts';
import {
  agree,
  fromMenu,
  openTab,
  rowAction,
  rowOf,
  screenAction,
  toastOf,
  topDialog,
  press,
} from '#e2e/harness/controls.ts';
import { choose, fileOf } from '#e2e/harness/fields.ts';
import { storeSession } from '#e2e/harness/sign-in.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { farmWorkers } from '#server/farming/labour/labour-collections.ts';
import { farmBlobOf, farmCopy, storeFarmCopy } from '#server/farming/manage/farm-copy.ts';
import { tasks } from '#server/teamwork/tasks.ts';

/**
 * The leading ** lets the pattern match whatever origin the app runs on. Pulls and pushes share
 * this address, so a test that wants to block pushes alone has to look at the request method as
 * well.
 */
const BLOB = '**/api/contract-farming/fm-blob';
/**
 * Decoded from base64 into the bytes of a.png in the kibarua test, which later expects the photo
 * to be visible, so it must stay an image that the browser can draw.
 */
const PIXEL = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

/**
 * With satisfies the shape is checked against FarmBlob while the literal keeps its own type.
 * LAND.plots is therefore known to exist and can be spread; an annotation of Partial<FarmBlob>
 * would make it possibly undefined.
 */
const LAND = {
  farms: [{ id: 'farm-1', name: 'Shamba Kuu' }],
  plots: [{ id: 'plot-1', farmId: 'farm-1', name: 'A1', sizeAcres: 2, plantId: 'maize' }],
} satisfies Partial<FarmBlob>;

/**
 * Done but without a paid flag, which is the state from which Mark Paid is pressed. Tests spread
 * it into a new object to vary a field, so this shared one stays as it is.
 */
const WEEDING = {
  id: 'act-1',
  plotId: 'plot-1',
  action: 'Weeding',
  totalCost: 24_000,
  qty: 3,
  unitQty: 'kg',
  status: 'done',
};

/**
 * Looks up the top dialog again for each value, so it writes into whichever form was opened last.
 * A label given as a string also matches part of a longer label, ignoring case, so first() settles
 * on the earliest match in the page. Values go in by the order of the object's keys.
 */
async function fill(page: Page, values: Record<string, string>) {
  for (const [label, value] of Object.entries(values)) await topDialog(page).getByLabel(label).first().fill(value);
}

/**
 * Leaves a second form open on top of the one that holds the picker. The caller has to save that
 * inner form before it can go on with the outer one.
 */
async function createIn(page: Page, picker: string, name: string) {
  await topDialog(page).getByRole('combobox', { name: picker }).fill(name);
  await page.getByRole('option', { name: 'Create new' }).click();
}

/**
 * Finds the form by its title, because several dialogs can be stacked. Waiting for it to disappear
 * is the proof that the form was accepted: a refused form would stay open and fail here, not at
 * some later step.
 */
async function save(page: Page, title: string) {
  const form = page.getByRole('dialog', { name: title });
  await press(form, 'Save');
  await expect(form).toBeHidden();
}

// Neither the farm nor the plant exists at the start. Both are created from inside the open plot
// form, which is why Add Plot is saved last.
test('a plot is planned from its plant, worked and paid into the books', async ({ page, company: { context } }) => {
  await page.goto('/contract-farming/?action=fm-add-plot');
  await fill(page, { 'Plot name': 'A1', 'Size (acres)': '2.5' });
  await createIn(page, 'Farm', 'Shamba Kuu');
  await save(page, 'Add Farm');
  await createIn(page, 'Plant', 'Mtama');
  await fill(page, { 'Yield per acre': '1500', 'Price per unit': '600' });
  await save(page, 'Add Plant');
  await save(page, 'Add Plot');

  const plot = page.getByRole('table', { name: 'Plots' }).getByRole('row', { name: 'A1' });
  // 2.5 acres at 1,500 per acre and 600 per unit give 2.5 × 1,500 × 600 = 2,250,000.
  await expect(plot).toContainText('2,250,000');
  await plot.getByText('A1').click();
  await press(page, 'Add Step');
  await fill(page, {
    Action: 'Top-dress',
    'Qty per acre': '50',
    'Cost per unit': '1200',
    'Labour days': '3',
    Unit: 'kg',
  });
  await save(page, 'Add Practice Step');
  await screenAction(page, 'Auto-plan');

  const work = rowOf(page, 'Top-dress');
  // The step is stated per acre and the planned work for the whole plot: 50 kg × 2.5 acres = 125
  // kg. At 1,200 per kg that is 150,000, and the remaining 60,000 of the 210,000 is what the
  // labour days add.
  await expect(work).toContainText(/125 kg.*210,000/);
  await rowAction(work, 'Start');
  await rowAction(work, 'Mark done');
  await rowAction(work, 'Mark Paid');
  await agree(page);
  await expect(toastOf(page).last()).toContainText('Marked PAID — TSh 210,000 posted to Accounting.');
  // An expected array must match in length too, so this also proves that the payment made one
  // document and no second one. The notes carry a reference to the activity and the farm and plot
  // it belongs to.
  expect(documents.list(context)).toMatchObject([
    { documentType: 'expense', totalAmount: 210_000, notes: expect.stringMatching(/^\[FM-ACT-.+\] Shamba Kuu \/ A1/) },
  ]);
  expect(tasks.list(context)).toMatchObject([{ title: 'Top-dress — A1' }]);
  // The link to the accounting document reaches the server with a later push of the farm copy, so
  // it is polled, unlike the documents above.
  await expect
    .poll(() => farmBlobOf(context).activities)
    .toMatchObject([{ paid: true, accountingInvoiceId: expect.any(String) }]);

  await page.getByRole('listitem').filter({ hasText: 'Top-dress' }).getByRole('button').click();
  await page.getByRole('menuitem', { name: 'Record activity' }).click();
  // Recording straight from the practice step takes over its per-acre quantity of 50, not the 125
  // that Auto-plan worked out for the plot.
  await expect(topDialog(page).getByLabel('Quantity')).toHaveValue('50');
  await expect(topDialog(page).getByLabel('Unit')).toHaveValue('kg');
});

// 100,000 for 3 bags has no whole price per bag, so an invoice rebuilt from a rounded unit price
// would miss the total.
test('a sale is an exact invoice, also when its first reply is lost, and reaches a second browser', async ({
  page,
  browser,
  company,
}) => {
  storeFarmCopy(company.context, LAND);
  await page.goto('/contract-farming/?action=fm-record-revenue');
  await choose(topDialog(page).getByLabel('Place'), 'Shamba Kuu / A1');
  await fill(page, { Unit: 'bag', Buyer: 'Mama Neema', 'Quantity sold': '3', 'Total amount': '100000' });
  // Fetching first lets the server handle the request; aborting afterwards hides the answer from
  // the page. To the page this looks like a network failure, although the invoice has been booked.
  const loseReply = async (route: Route) => {
    await route.fetch();
    await route.abort();
  };
  // With times set to 1 the next attempt passes untouched. The single invoice expected below shows
  // that the repeat did not book the sale twice.
  await page.route('**/api/accounting/invoices', loseReply, { times: 1 });
  await save(page, 'Record Sale');
  await expect(toastOf(page)).toContainText('recorded and posted to Accounting');
  expect(documents.list(company.context)).toMatchObject([{ documentType: 'invoice', totalAmount: 100_000 }]);
  await expect.poll(() => farmBlobOf(company.context).revenues).toHaveLength(1);

  const { origin } = new URL(page.url());
  // A new browser context shares no cookies or local storage with the first, so the sale can only
  // be seen there if it came from the server.
  const second = await browser.newContext();
  await storeSession(second, origin, company);
  const other = await second.newPage();
  await other.goto(`${origin}/contract-farming/?tab=sales`);
  await expect(rowOf(other, 'Mama Neema')).toContainText(/3 bag.*100,000/);
  await second.close();
});

// The phone keeps a copy from before the office emptied the trash. Its later push must add its own
// plot without bringing back the plot that was deleted for good in the meantime.
test('what a device recorded offline joins what the office did meanwhile', async ({ page, browser, company }) => {
  const trashed = { id: 'plot-2', farmId: 'farm-1', name: 'Old', deleted: true, deletedAt: new Date().toISOString() };
  storeFarmCopy(company.context, { ...LAND, plots: [...LAND.plots, trashed] });
  // Reads the names from the server's copy with no filter on deleted plots, so Old would be listed
  // for as long as it is merely in the trash.
  const names = () => farmBlobOf(company.context).plots.map(({ name }) => name);
  await page.goto('/contract-farming/');
  const { origin } = new URL(page.url());
  async function addPlot(device: Page, name: string) {
    await device.goto(`${origin}/contract-farming/?action=fm-add-plot`);
    await fill(device, { 'Plot name': name, 'Size (acres)': '1' });
    await choose(topDialog(device).getByLabel('Farm'), 'Shamba Kuu');
    await save(device, 'Add Plot');
  }
  // The first pull must have arrived before the address is blocked; otherwise the phone would have
  // no farm to pick for its new plot.
  await expect(rowOf(page, 'A1')).toBeVisible();
  // Blocks pulls as well as pushes, which leaves this page working from what it already holds,
  // even across the navigation in addPlot.
  await page.route(BLOB, (route) => route.abort());
  await addPlot(page, 'Phone');

  const second = await browser.newContext();
  await storeSession(second, origin, company);
  const office = await second.newPage();
  await office.goto(`${origin}/contract-farming/?tab=trash`);
  await press(office, 'Empty Trash');
  await agree(office);
  await expect(office.getByText('Final check')).toBeVisible();
  await agree(office);
  for (const name of ['One', 'Two', 'Three']) await addPlot(office, name);
  // Two things are shown at once: Old is gone from the server, and Phone has not arrived yet.
  await expect.poll(names).toEqual(['A1', 'One', 'Two', 'Three']);

  await page.unroute(BLOB);
  await page.reload();
  // Phone joins at the end and Old stays away, though the phone's copy was taken while Old was
  // still in the trash.
  await expect.poll(names).toEqual(['A1', 'One', 'Two', 'Three', 'Phone']);
  await office.reload();
  for (const device of [page, office]) {
    // Five plots and the header row make 6. The office was reloaded first so that it pulls the
    // plot from the phone.
    await expect(device.getByRole('table', { name: 'Plots' }).getByRole('row')).toHaveCount(6);
  }
  await second.close();
});

// The page shows 24,000 and pays that amount. The colleague's 30,000 reaches the server just ahead
// of the page's push, and the paid activity must end with the same figure as the expense.
test('paid work costs the farm what Accounting has, though a colleague changed it meanwhile', async ({
  page,
  company: { context },
}) => {
  storeFarmCopy(context, { ...LAND, activities: [WEEDING] });
  await page.goto('/contract-farming/?mode=farm_manage&tab=activities');
  await expect(rowOf(page, 'Weeding')).toContainText('24,000');
  let isCorrected = false;
  // The server's copy is changed inside the handler, before the push is let through, which fixes
  // an order that would otherwise depend on timing. The flag limits this to the first PUT;
  // repeating it on a later push would overwrite the result under test.
  await page.route(BLOB, (route) => {
    if (!isCorrected && route.request().method() === 'PUT') {
      isCorrected = true;
      storeFarmCopy(context, { ...LAND, activities: [{ ...WEEDING, totalCost: 30_000 }] });
    }
    return route.continue();
  });
  await rowAction(rowOf(page, 'Weeding'), 'Mark Paid');
  await agree(page);
  await expect.poll(() => farmBlobOf(context).activities).toMatchObject([{ paid: true, totalCost: 24_000 }]);
  await expect.poll(() => documents.list(context)).toMatchObject([{ totalAmount: 24_000 }]);
});

test('a kibarua is added from an activity, and a payment to them is one activity and one expense', async ({
  page,
  company: { context },
}) => {
  storeFarmCopy(context, LAND);
  await page.goto('/contract-farming/?tab=activities&action=fm-add-activity');
  await choose(topDialog(page).getByLabel('Place'), 'Shamba Kuu / A1');
  await fill(page, { Activity: 'Ridging' });
  await topDialog(page)
    .locator('input[type=file]')
    .setInputFiles(fileOf('a.png', Buffer.from(PIXEL, 'base64')));
  await createIn(page, 'Worker', 'Hamisi');
  await save(page, 'Add Kibarua');
  await save(page, 'Add Activity');
  await rowOf(page, 'Hamisi').getByText('Ridging').click();
  await openTab(page, 'Photos');
  await expect(page.getByRole('img', { name: 'Photo 1' })).toBeVisible();
  // Waits until the activity is on the server before the page navigates to the payment form.
  await expect.poll(() => farmBlobOf(context).activities).toHaveLength(1);

  await page.goto('/contract-farming/?action=fm-vibarua-pay');
  await fill(page, { 'Days worked': '3', Amount: '24000' });
  // Without exact, the name would also match longer button names that contain "Pay".
  await topDialog(page).getByRole('button', { name: 'Pay', exact: true }).last().click();
  await expect(toastOf(page)).toContainText('TSh 24,000 posted to Accounting.');
  // The payment form was given days and an amount but no name, and the expense still has to be
  // made out to Hamisi.
  expect(documents.list(context)).toMatchObject([{ customerName: 'Hamisi', totalAmount: 24_000 }]);
  expect(farmWorkers.list(context)).toHaveLength(1);
  // The empty object matches anything and merely holds the place of the Ridging activity, so the
  // payment must be the second and last entry.
  await expect.poll(() => farmBlobOf(context).activities).toMatchObject([{}, { kind: 'Labour', paid: true }]);
});

// The posting and the push fail together but recover differently: the paid mark goes out by itself
// after a reload, while the expense waits for Post to Accounting.
test('a failed posting is told and repeated by hand, and a failed push is sent at the next start', async ({
  page,
  company: { context },
}) => {
  storeFarmCopy(context, { ...LAND, activities: [WEEDING] });
  await page.goto('/contract-farming/?tab=activities');
  await expect(rowOf(page, 'Weeding')).toBeVisible();
  await page.route('**/api/accounting/invoices', (route) => route.fulfill({ status: 500, json: {} }));
  await page.route(BLOB, (route) => (route.request().method() === 'PUT' ? route.abort() : route.continue()));
  // Listening starts before the click, since the push could fail before a later call began to
  // wait. Awaiting it further down makes sure the push really was lost before the routes are
  // removed.
  const lostPush = page.waitForEvent('requestfailed', (request) => request.method() === 'PUT');
  await rowAction(rowOf(page, 'Weeding'), 'Mark Paid');
  await agree(page);
  await expect(toastOf(page)).toContainText('Marked PAID, but TSh 24,000 is not confirmed in Accounting.');
  await lostPush;

  await page.unrouteAll();
  await page.reload();
  await expect.poll(() => farmBlobOf(context).activities).toMatchObject([{ paid: true }]);
  await rowAction(rowOf(page, 'Weeding'), 'Post to Accounting');
  await expect(toastOf(page)).toContainText('Posted to Accounting.');
  expect(documents.list(context)).toMatchObject([{ documentType: 'expense', totalAmount: 24_000 }]);
});

// The activity uses 3 kg while the item has a quantity of 1. The message about the stock has to
// share one toast with the payment, even though the posting is held back for a second.
test('an input that stays in stock is told beside the payment, however slow Accounting is', async ({
  page,
  company: { api, context },
}) => {
  await api.post('/api/inventory/items', { name: 'DAP', unitOfMeasure: 'kg', standardCost: 1200, quantity: 1 });
  const planting = { ...WEEDING, action: 'Planting', kind: 'Fertilizer', input: 'DAP' };
  storeFarmCopy(context, { ...LAND, activities: [planting] });
  await page.route('**/api/accounting/invoices', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1000));
    await route.continue();
  });
  await page.goto('/contract-farming/?tab=activities');
  await rowAction(rowOf(page, 'Planting'), 'Mark Paid');
  await agree(page);
  await expect(toastOf(page)).toContainText(/posted to Accounting\. DAP stays in stock/);
});

test("a kibarua's requested pay is booked once, though the first reply was lost, and a correction is not taken for booked", async ({
  page,
  company: { context },
}) => {
  const pay = { ...WEEDING, action: 'Kibarua pay — Hamisi', kind: 'Labour', workerName: 'Hamisi' };
  // Starts from the default security settings and turns this one approval off, so that a single
  // person can mark the pay as paid.
  const security = { ...defaultSecurity(), requirePaidActivityDualApproval: false };
  storeFarmCopy(context, { ...LAND, activities: [pay], security });
  // Unlike in the sale test there is no limit on the number of times, so automatic repeats lose
  // their reply as well and the page is left without a confirmation, although the expense is
  // booked.
  await page.route('**/api/accounting/invoices', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await page.goto('/contract-farming/?tab=activities');
  await rowAction(rowOf(page, 'Hamisi'), 'Mark Paid');
  await agree(page);
  await expect(toastOf(page)).toContainText('is not confirmed in Accounting.');

  await page.unroute('**/api/accounting/invoices');
  await rowAction(rowOf(page, 'Hamisi'), 'Edit');
  await fill(page, { 'Total cost': '2400' });
  await save(page, 'Edit Activity');
  await rowAction(rowOf(page, 'Hamisi'), 'Post to Accounting');
  // The activity now says 2,400 while the booked expense says 24,000. Posting again finds that
  // expense, leaves it as it is and names the difference instead of booking a second one.
  await expect(toastOf(page).last()).toContainText(/Posted to Accounting\. EXP-\S+ in Accounting still has TSh 24,000/);
  expect(documents.list(context)).toMatchObject([{ customerName: 'Hamisi', totalAmount: 24_000 }]);
});

test('a sale and an expense that Accounting has missed are posted by hand', async ({ page, company: { context } }) => {
  const sale = { id: 'rev-1', plotId: 'plot-1', buyer: 'Mama Neema', totalAmount: 100_000 };
  const expense = { id: 'exp-1', plotId: 'plot-1', description: 'Diesel', amount: 45_000, paid: true };
  storeFarmCopy(context, { ...LAND, revenues: [sale], expenses: [expense] });
  for (const [tab, name] of [
    ['sales', 'Mama Neema'],
    ['expenses', 'Diesel'],
  ]) {
    // A full page load per round also clears the first toast, which has the same words and could
    // otherwise satisfy the second check.
    await page.goto(`/contract-farming/?tab=${tab}`);
    await rowAction(rowOf(page, name!), 'Post to Accounting');
    await expect(toastOf(page)).toContainText('Posted to Accounting.');
  }
  expect(documents.list(context)).toMatchObject([
    { documentType: 'invoice', totalAmount: 100_000 },
    { documentType: 'expense', totalAmount: 45_000 },
  ]);
});

// A page that failed to load must not take its empty state for the truth. Adding a farm is
// refused, and the stored copy is compared as a whole to show that nothing was pushed over it.
test("a failed first pull shows no farms and leaves the server's copy alone", async ({
  page,
  company: { context },
}) => {
  storeFarmCopy(context, LAND);
  farmWorkers.insert(context, { fullName: 'Zainabu' });
  const before = farmCopy.read(context);
  await page.route(BLOB, (route) => route.fulfill({ status: 500, json: {} }));
  await page.goto('/contract-farming/');
  await expect(page.getByText('Could not load the farms.')).toBeVisible();
  await screenAction(page, 'Farm');
  await expect(toastOf(page)).toContainText('Could not load the farms');
  expect(farmCopy.read(context)).toEqual(before);

  await page.unroute(BLOB);
  await page.getByRole('button', { name: /Retry|Try again/ }).click();
  // The worker was inserted as a farm worker with a fullName, and the farm copy returns the same
  // person under vibarua with a name.
  await expect.poll(() => farmBlobOf(context)).toMatchObject({ ...LAND, vibarua: [{ name: 'Zainabu' }] });
});

// Deleting the farm puts its activity in the trash too. Restoring the farm brings back its plot
// but leaves Weeding there, so the two can be treated differently at the end.
test('the drawer walks a farm, renames a unit, and closes when the farm goes to the trash', async ({
  page,
  company: { context },
}) => {
  storeFarmCopy(context, { ...LAND, activities: [WEEDING] });
  await page.goto('/contract-farming/');
  await page.getByRole('table', { name: 'Farms' }).getByText('Shamba Kuu').click();
  const drawer = page.locator('#fmEntityDrawer');
  await drawer.getByRole('button', { name: 'kg' }).click();
  await press(page, 'Rename unit');
  await page.getByRole('textbox', { name: 'Rename unit' }).fill('kilo');
  await page.keyboard.press('Enter');
  // The dialog is named after the quantity and unit of the activity, so 3 kg becomes 3 kilo once
  // the unit has been renamed.
  await press(page.getByRole('dialog', { name: '3 kilo' }), 'Close dialog');

  await openTab(page, 'Activity Flow');
  await drawer.getByText('Weeding').click();
  await expect(drawer).toContainText('Shamba Kuu›A1›Activity');
  await press(drawer, 'Back');
  await fromMenu(drawer, 'Delete');
  await agree(page);
  await expect(drawer).toBeHidden();

  await page.goto('/contract-farming/?tab=trash');
  await rowAction(rowOf(page, 'Shamba Kuu'), 'Restore');
  await rowAction(rowOf(page, 'Weeding'), 'Delete forever');
  await agree(page);
  await expect(page.getByText('Permanent delete is not reversible.')).toBeVisible();
  await agree(page);
  await expect(page.getByText('Trash is empty')).toBeVisible();
  // An empty expected array matches nothing but an empty array, so Weeding must be gone and not
  // just marked as deleted.
  await expect.poll(() => farmBlobOf(context)).toMatchObject({ ...LAND, activities: [] });
});

// Pushes are blocked while pulls pass, so the paid mark waits in the browser. The first sign-out
// has to stop and say so; the second, with the routes removed, sends it.
test('signing out on another page sends what a farm still waits for, and says what cannot be sent', async ({
  page,
  company: { context },
}) => {
  storeFarmCopy(context, { ...LAND, activities: [WEEDING] });
  await page.goto('/contract-farming/?tab=activities');
  await page.route(BLOB, (route) => (route.request().method() === 'PUT' ? route.abort() : route.continue()));
  const lostPush = page.waitForEvent('requestfailed', (request) => request.method() === 'PUT');
  await rowAction(rowOf(page, 'Weeding'), 'Mark Paid');
  await agree(page);
  await lostPush;
  await page.goto('/dashboard/');

  const signOut = async () => {
    await page.getByRole('button', { name: 'Account' }).click();
    await press(page, 'Sign Out');
    await press(page, 'Sign out anyway');
  };
  await signOut();
  await expect(page.getByRole('alertdialog')).toContainText('could not be sent');
  await press(page, 'Stay');
  await page.unrouteAll();
  await signOut();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  // Read once without polling: the push must be complete by the time the sign-in page appears,
  // since nobody is signed in to send it afterwards.
  expect(farmBlobOf(context).activities).toMatchObject([{ paid: true }]);
});
