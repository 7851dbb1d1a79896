/*
 * Drives the hotel screens as staff would, in a fresh company for each test, and checks both what
 * the page says and what the server has stored. Much of the data is prepared through the API, and
 * some of it is changed there while a form is open, to see how the form copes with what it could
 * not know. Where amounts matter, they follow from the booking of `smallHotel`, whose stay costs
 * 510,000. The steps of a test build on each other: check-in gives the folio, and closing the
 * folio posts it to Accounting.
 */
import type { Page } from '@playwright/test';
import { formatDayFirst } from '#contract/calendar-day.ts';
import { rolesSettingKey } from '#contract/hotel/roles.ts';
import { agree, openTab, press, rowAction, rowOf, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { guests, rooms } from '#server/hotel/records.ts';
import { assignHotelRoles, HOTEL, smallHotel } from '#server/hotel/testing/small-hotel.ts';
import { readSettings } from '#server/tenants/settings.ts';

/**
 * Finds a record by the code in its row, opens it and presses a button in whichever dialog is then
 * on top. The tab that lists the code must already be showing.
 */
async function step(page: Page, code: string, button: string): Promise<void> {
  await press(rowOf(page, code), 'Open');
  await press(topDialog(page), button);
}

/**
 * Loads the page afresh instead of clicking a tab, so a dialog left open is gone and data written
 * through the API is read again.
 */
const showTab = (page: Page, tab: string) => page.goto(`/hotel/?tab=${tab}`);

test('a stay goes from its booking to a paid invoice', async ({ page, company }) => {
  const { api, context } = company;
  const { booking } = await smallHotel(company);
  // Two bookings for the same dates use up the room type, so the third one, made in the form
  // below, is refused until the second is cancelled.
  await api.post(`${HOTEL}/reservations`, booking);
  const second = await api.post<{ reservationId: string }>(`${HOTEL}/reservations`, booking);
  const record = (actionType: string, details: object) =>
    api.post('/api/manufacturing/actions', { actionType, details });
  // Both receipts must land on one stock item although the names differ in case. Together they are
  // 20 kg for 25,000 + 35,000 = 60,000, so a kilogram costs 3,000 on average.
  await record('stock-receive', { name: 'Flour', quantity: 10, unit: 'kg', cost: 25_000 });
  await record('stock-receive', { items: [{ name: 'flour', qty: 10, unit: 'kg' }], 'Total cost': 35_000 });
  await record('menu-item', { name: 'Chapati', 'Bei (TZS)': '12000', items: [{ name: 'Flour', qty: 1.2 }] });

  await page.goto('/hotel/?tab=stays&action=new-reservation');
  const form = topDialog(page);
  await form.getByLabel('New guest').check();
  await form.getByLabel('First name').fill('Juma');
  await choose(form.getByLabel('Room type'), 'Deluxe');
  await form.getByLabel('Check-in').fill(formatDayFirst(booking.checkIn));
  await form.getByLabel('Check-out').fill(formatDayFirst(booking.checkOut));
  await press(form, 'Save');
  await expect(form).toContainText('Room type fully booked for these dates');
  // The cancellation happens behind the open form, which is then saved again as it stands. What
  // was typed must have survived the refusal.
  await api.post(`${HOTEL}/reservations/${second.reservationId}/cancel`);
  await press(form, 'Save');
  await expect(rowOf(page, 'RSV-0003')).toContainText('Juma');
  // The guest is entered in the same form as the booking, so a refused save that kept its guest
  // would leave two called Juma here.
  expect(guests.count(context, { firstName: 'Juma' })).toBe(1);

  await step(page, 'RSV-0001', 'Take deposit');
  await topDialog(page).getByLabel('Amount').fill('200000');
  await press(topDialog(page), 'Save');
  await step(page, 'RSV-0001', 'Assign room');
  await topDialog(page).getByRole('button', { name: '101' }).click();
  await step(page, 'RSV-0001', 'Check in');
  await expect(rowOf(page, 'RSV-0001')).toContainText('Checked in');

  await showTab(page, 'food-menu');
  // One chapati takes 1.2 kg of flour at 3,000, which is 3,600. Of the price of 12,000 that leaves
  // 8,400, a margin of 70%.
  await expect(page.getByRole('article', { name: 'Chapati' })).toContainText('3,600 · 70%');
  await press(page, 'Chapati');
  await press(page, 'Charge to folio');
  // The folio is recognised by its balance: 510,000 for the stay less the deposit of 200,000.
  await choose(topDialog(page).getByLabel('Folio'), '310,000');
  await topDialog(page).getByLabel('Quantity').fill('2');
  await press(topDialog(page), 'Charge');
  await expect(toastOf(page)).toContainText('Chapati charged to folio!');

  await showTab(page, 'folios');
  // Charges, payments and balance, in this order: 510,000 + 2 × 12,000 = 534,000, less 200,000
  // paid, leaves 334,000.
  await expect(rowOf(page, 'RSV-0001')).toContainText(/534,000.*200,000.*334,000/);
  // The first attempt has to fail, because 334,000 is still owed. The same folio closes once that
  // is paid.
  await step(page, 'RSV-0001', 'Close folio');
  await agree(page);
  await expect(toastOf(page)).toContainText('Failed to close folio');
  await press(page, 'Take payment');
  // No amount is typed, so the one that the form proposes must settle the whole balance for the
  // closing to succeed.
  await press(topDialog(page), 'Save');
  await expect(toastOf(page)).toContainText('Payment recorded');
  await press(page, 'Close folio');
  await agree(page);
  await expect(toastOf(page)).toContainText('Folio closed and posted to Accounting');
  // The deposit and the later payment both count towards a single invoice, which is for the full
  // 534,000 and not for the balance.
  expect(documents.list(context, { documentType: 'invoice' })).toMatchObject([
    { status: 'paid', totalAmount: 534_000 },
  ]);

  // The journey has no check-out step of its own, yet once the folio is closed the room must show
  // that it needs cleaning.
  await showTab(page, 'rooms');
  await expect(page.getByRole('button', { name: '101' })).toContainText('Dirty');
});

// The guest pays 700,000 for a stay of 510,000, so 190,000 is left to refund after the closing.
test('what a guest paid too much is refunded on the closed folio, and a mistaken closing is taken back', async ({
  page,
  company,
}) => {
  const { api, context } = company;
  const { roomId, booking } = await smallHotel(company);
  const { reservationId } = await api.post<{ reservationId: string }>(`${HOTEL}/reservations`, booking);
  const stay = `${HOTEL}/reservations/${reservationId}`;
  await api.post(`${stay}/deposits`, { amount: 700_000, method: 'cash' });
  await api.post(`${stay}/room`, { roomId });
  await api.post(`${stay}/check-in`);
  // A function, so that each call reads the books anew. Without any advance it gives undefined,
  // which matches neither of the sums expected below.
  const held = () => documents.list(context, { documentType: 'customer_advance' })[0]?.outstandingAmount;

  await showTab(page, 'folios');
  await step(page, 'RSV-0001', 'Close folio');
  await agree(page);
  await expect(toastOf(page)).toContainText('Folio closed and posted to Accounting');
  await press(topDialog(page), 'Refund');
  await expect(topDialog(page).getByLabel('Amount')).toHaveValue('190,000');
  await press(topDialog(page), 'Refund');
  await expect(toastOf(page)).toContainText('Refund recorded.');
  expect(held()).toBe(0);

  await press(topDialog(page), 'Reopen');
  await agree(page);
  await expect(topDialog(page).getByRole('button', { name: 'Close folio' })).toBeVisible();
  // Reopening releases the 510,000 that the closing had used up. The refunded 190,000 has left the
  // till and does not come back, so the advance is not 700,000 again.
  expect(held()).toBe(510_000);
});

test('money that a colleague has just taken is told before it is taken again', async ({ page, company }) => {
  const { api } = company;
  const { roomId, booking } = await smallHotel(company);
  const { reservationId } = await api.post<{ reservationId: string }>(`${HOTEL}/reservations`, booking);
  await api.post(`${HOTEL}/reservations/${reservationId}/room`, { roomId });
  const { folioId } = await api.post<{ folioId: string }>(`${HOTEL}/reservations/${reservationId}/check-in`);
  await showTab(page, 'folios');
  // The payment form must be open before the colleague's payment is posted. Opened afterwards, it
  // would already know of the money and there would be nothing to tell.
  await step(page, 'RSV-0001', 'Take payment');
  await api.post(`${HOTEL}/folios/${folioId}/payments`, { amount: 510_000, method: 'cash' });
  await press(topDialog(page), 'Save');
  await expect(topDialog(page)).toContainText('TSh 510,000 has been recorded for this guest meanwhile.');
  // The first Save only brings the notice. Pressing it again confirms that the payment is meant as
  // a further one.
  await press(topDialog(page), 'Save');
  await expect(toastOf(page)).toContainText('Payment recorded');
});

test("the food can be sold while the drinks can't be read", async ({ page, company }) => {
  const details = { name: 'Chapati', 'Bei (TZS)': '12000' };
  await company.api.post('/api/manufacturing/actions', { actionType: 'menu-item', details });
  // Only requests for drinks are answered with an error. Those for menu items still reach the
  // server, so a failure of one list can be told from a failure of both.
  await page.route(/manufacturing\/actions\?.*type=drink-item/, (route) => route.fulfill({ status: 503, json: {} }));
  await showTab(page, 'food-menu');
  await expect(page.getByRole('article', { name: 'Chapati' })).toBeVisible();
  await showTab(page, 'drinks');
  await expect(page.getByRole('main')).toContainText('Could not load');
});

test('the first room brings its room type', async ({ page, company }) => {
  await page.goto('/hotel/?tab=rooms&action=new-room');
  await topDialog(page).getByLabel('Room number').fill('7');
  // Nothing was set up beforehand, so there is no room type to choose and the picker has to offer
  // creating one. Its form opens on top of the room's form, which waits underneath.
  await topDialog(page).getByLabel('Room type').click();
  await page.getByRole('option', { name: 'Create new room type' }).click();
  await topDialog(page).getByLabel('Code').fill('STD');
  await topDialog(page).getByLabel('Name').fill('Standard');
  await press(topDialog(page), 'Save');
  // `topDialog` now means the room's form again, and the new type must already be chosen in it.
  await expect(topDialog(page).getByLabel('Room type')).toHaveValue('Standard');
  await press(topDialog(page), 'Save');
  await expect(page.getByRole('button', { name: /^7 ?Standard/ })).toBeVisible();
  expect(rooms.count(company.context)).toBe(1);

  // A booking for another new type gets its first room without being left.
  await page.goto('/hotel/?tab=stays&action=new-reservation');
  await topDialog(page).getByLabel('Room type').click();
  await page.getByRole('option', { name: 'Create new room type' }).click();
  await topDialog(page).getByLabel('Code').fill('DLX');
  await topDialog(page).getByLabel('Name').fill('Deluxe');
  await press(topDialog(page), 'Save');
  // The booking form offers this where the chosen type has no rooms. Saving the room returns to
  // the booking, which must still hold Deluxe.
  await press(topDialog(page), 'New room');
  await topDialog(page).getByLabel('Room number').fill('8');
  await press(topDialog(page), 'Save');
  await expect(page.getByText('There are no rooms of this type yet.')).toBeHidden();
  await expect(topDialog(page).getByLabel('Room type')).toHaveValue('Deluxe');
});

test('a rate plan is edited and deleted from its form', async ({ page, company }) => {
  await smallHotel(company);
  await showTab(page, 'rate-plans');
  await press(rowOf(page, 'Rack'), 'Edit');
  await topDialog(page).getByLabel('Weekend rate').fill('195000');
  await press(topDialog(page), 'Save');
  // The row is found by its new price, which shows that the edit was saved before the plan is
  // deleted.
  await press(rowOf(page, '195,000'), 'Edit');
  await press(topDialog(page), 'Delete');
  await agree(page);
  await expect(page.getByText('No rate plans yet')).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test("a corrected guest keeps the other details, and their complaint reaches the guest's activity", async ({
  page,
  company,
}) => {
  const { guestId } = (await smallHotel(company)).booking;
  // The occupation is set through the API and never touched in the form, so a save that sent only
  // the visible changes as the whole guest would lose it.
  await company.api.put(`${HOTEL}/guests/${guestId}`, { occupation: 'Nurse' });
  await showTab(page, 'guests');
  await press(rowOf(page, 'Amina'), '360 View');
  await topDialog(page).getByLabel('Last name').fill('Said');
  await press(topDialog(page), 'Save');
  await expect(toastOf(page)).toContainText('Guest updated');
  expect(guests.get(company.context, guestId)).toMatchObject({ lastName: 'Said', occupation: 'Nurse' });

  await press(topDialog(page), 'Log complaint');
  await topDialog(page).getByLabel('Details').fill('No hot water');
  // The wait starts before the click, or a quick response could pass unnoticed. The activity is
  // written by this later request, so reopening the guest sooner might show a list without the
  // complaint.
  const logged = page.waitForResponse('**/hand-offs/activity');
  await press(topDialog(page), 'Save');
  await logged;
  await press(rowOf(page, 'Amina'), '360 View');
  await openTab(page, 'Activity');
  await expect(topDialog(page)).toContainText('Severity: low - No hot water');
});

test('a hand-off without an answer is not said to have failed', async ({ page, company }) => {
  await company.api.post(`${HOTEL}/reservations`, (await smallHotel(company)).booking);
  // The deposit itself is saved by the server, and only the request that passes it on to
  // Accounting fails. The message must keep the two apart, or the deposit might be taken twice.
  await page.route('**/hotel/hand-offs/payment', (route) => route.fulfill({ status: 503, json: {} }));
  await showTab(page, 'stays');
  await step(page, 'RSV-0001', 'Take deposit');
  await topDialog(page).getByLabel('Amount').fill('50000');
  await press(topDialog(page), 'Save');
  await expect(toastOf(page)).toContainText(
    'Deposit recorded, but it is not confirmed in Accounting. Look there first.',
  );
});

test('a role is assigned, a new one cannot take the key of another, and only an administrator is offered to delete one', async ({
  page,
  company,
  signInAs,
}) => {
  const clerk = company.addMember({ fullName: 'Neema Lyimo' });
  await showTab(page, 'roles');
  await screenAction(page, 'New role');
  // A role's key is made from its name, as `Night Desk` becomes `night_desk`. This name differs
  // from an existing role's only in ways that the key does not keep, so it is refused.
  await topDialog(page).getByLabel('Name').fill('Front / Desk');
  await topDialog(page).getByLabel('Folios').check();
  await press(topDialog(page), 'Save');
  await expect(topDialog(page)).toContainText('A role with this name already exists');
  await topDialog(page).getByLabel('Name').fill('Night Desk');
  await press(topDialog(page), 'Save');
  await expect(toastOf(page)).toContainText('Role saved');

  await screenAction(page, 'Assign user');
  await choose(topDialog(page).getByLabel('Team member'), 'Neema Lyimo');
  await choose(topDialog(page).getByRole('combobox', { name: 'Role' }), 'Night Desk');
  await press(topDialog(page), 'Assign');
  await expect(rowOf(page, 'Neema Lyimo')).toContainText('Night Desk');
  // The setting is compared as text, so `roleKey` has to be the first property stored for the
  // member.
  expect(readSettings(company.context)[rolesSettingKey(company.context.tenantId)]).toContain(
    `"${clerk.member.userId}":{"roleKey":"night_desk"`,
  );

  await rowAction(rowOf(page, 'Neema Lyimo'), 'Edit');
  // The role changes while the edit form is open with the old one. Updating just the email must
  // not write Night Desk back over Housekeeping.
  await assignHotelRoles(company, [[clerk, 'housekeeping']]);
  await topDialog(page).getByLabel('Email').fill('neema@example.test');
  await press(topDialog(page), 'Update');
  await expect(rowOf(page, 'neema@example.test')).toContainText('Housekeeping');

  const manager = company.addMember({ fullName: 'Grace Mollel', moduleAccess: ['hotel'] });
  await assignHotelRoles(company, [
    [manager, 'manager'],
    [clerk, 'housekeeping'],
  ]);
  await signInAs(manager);
  await showTab(page, 'roles');
  // The Edit button is awaited first, because a count of zero would also hold on a page that has
  // not loaded its roles yet.
  await expect(rowOf(page, 'Housekeeping').getByRole('button', { name: 'Edit' }).first()).toBeVisible();
  await expect(page.getByRole('button', { name: /^(Delete|Remove)$/ })).toHaveCount(0);
});

for (const address of ['/dashboard/', '/hotel/']) {
  test(`in a fresh browser a housekeeper who opens ${address} gets the hotel, with only their tabs`, async ({
    page,
    server,
    signInAs,
  }) => {
    const owner = server.createCompany();
    // Neither the employee role nor access to `crm` opens the hotel, so it must be the
    // housekeeping assignment that does.
    const cleaner = owner.addMember({ roles: ['employee'], moduleAccess: ['crm'] });
    await assignHotelRoles(owner, [[cleaner, 'housekeeping']]);
    const stored = () => readSettings(owner.context)[rolesSettingKey(owner.context.tenantId)];
    const before = stored();

    await signInAs(cleaner);
    await page.goto(address, { waitUntil: 'commit' });
    // Waiting for the navigation instead would fail when the dashboard is left while it still loads.
    await expect(page).toHaveURL('/hotel/');
    await expect(page.getByText('Signed in as Housekeeping.')).toBeVisible();
    await expect(page.getByRole('heading', { name: 'Rooms', level: 1 })).toBeVisible();
    await expect(page.getByText('Folios')).toHaveCount(0);
    // Opening the hotel as a housekeeper must leave the stored role assignments exactly as they
    // were.
    expect(stored()).toBe(before);
  });
}
