/*
 * Checks that money is counted once and that one organiser's save does not undo another's. The
 * browser plays the organiser, while the `company.api` calls and the `wedding` helper play
 * colleagues and guests who write to the same event. Where two people collide, the order of steps
 * is the point: the page or form is opened first, the record is changed behind it, and only then
 * does the browser save. Results are read from the screen, or from the server where the screen
 * could hide a lost value.
 */
import type { Page } from '@playwright/test';
import { writeCsv } from '#contract/files/csv.ts';
import { importSample } from '#contract/solvane/import-sample.ts';
import { agree, press, rowAction, rowOf, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { planWedding } from '#server/solvane/testing/wedding.ts';

/**
 * Waits until no dialog is left at all, so a question or an error that stays open fails the test
 * here. Callers read the server or leave the page straight afterwards, and so count on the dialog
 * closing only once the save is done.
 */
async function saveDialog(page: Page, button = 'Save') {
  await press(topDialog(page), button);
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

test('an organiser signs up, records a part payment, and is warned of its repeat', async ({ page }) => {
  await page.goto('/solvane/join/?name=Zuhura%20Ally');
  // A random address and a phone ending in the last seven digits of the clock keep repeated runs
  // from signing up the same account twice.
  await page.getByLabel('Barua pepe').fill(`zuhura-${crypto.randomUUID()}@example.com`);
  await page.getByLabel('Namba ya simu').fill(`078${String(Date.now()).slice(-7)}`);
  await press(page, 'Unda akaunti ya Solvane');
  await expect(page.getByText('Bado hakuna tukio')).toBeVisible();
  await page.getByRole('dialog').getByRole('button', { name: 'Matukio' }).click();
  // The screens up to here are in Swahili, and the labels used from now on are the English ones.
  await press(page, 'Switch language: EN');

  await press(page, 'New event');
  await page.getByLabel('Event name').fill('Harusi ya Zuhura');
  await saveDialog(page);
  await page.getByRole('button', { name: 'Add guest' }).click();
  await page.getByLabel('Full name').fill('Asha Mrisho');
  await page.locator('#gPledge').fill('120000');
  await saveDialog(page);

  const asha = rowOf(page, 'Asha Mrisho');
  await rowAction(asha, 'Record payment');
  await topDialog(page).getByLabel('Amount').fill('30000');
  await saveDialog(page);
  await expect(asha).toContainText('Part paid');

  await rowAction(asha, 'Record payment');
  // The suggestions are quarters of what is still owed, rounded to thousands: 120,000 pledged less
  // 30,000 paid leaves 90,000, so 22,500 shows as 23,000 and 67,500 as 68,000.
  await expect(page.locator('#pChips button')).toHaveText([/23,000/, /45,000/, /68,000/, /90,000/]);
  await topDialog(page).getByLabel('Amount').fill('30000');
  await press(topDialog(page), 'Save');
  await expect(page.getByRole('button', { name: 'Record it anyway' })).toBeVisible();
  await press(topDialog(page), 'Cancel');
  // Closing a form that has entries asks first. After that the row must still say 30,000; a
  // recorded repeat would have made it 60,000.
  await agree(page);
  await expect(asha).toContainText('TSh 30,000');
});

test("the family pot counts once, and saving keeps another organiser's settings", async ({ page, company }) => {
  const wedding = await planWedding(company);
  // Only this payment names a collector, which is what sets it apart in the dashboard figures
  // below.
  await wedding.pay(await wedding.invite({ fullName: 'Asha' }), 30_000, { collectorUserId: company.context.userId });
  await wedding.pay(await wedding.invite({ fullName: 'Baba', guestGroup: 'familia' }), 1_200_000);
  await wedding.pay(await wedding.invite({ fullName: 'Frank', guestGroup: 'wanakamati' }), 60_000);

  await page.goto('/solvane/?tab=settings&section=family');
  await page.getByLabel('Family pledge').fill('5000000');
  // Written after the settings page has loaded, so the form knows nothing of this minimum. If Save
  // sent back the whole settings as the page first read them, it would be lost, and "Min TSh
  // 50,000" would be missing from the dashboard.
  await company.api.put(wedding.path, { settings: { committeeMinPledgeTzs: 50_000 } });
  await press(page, 'Save');
  await expect(toastOf(page)).toContainText('Saved');

  await page.goto('/solvane/?tab=familia&action=new-family-payment');
  await page.getByLabel('Partial', { exact: true }).check();
  await page.getByLabel('Amount paying now').fill('800000');
  await saveDialog(page);
  // The pot holds Baba's 1,200,000 as a guest of the family group and the 800,000 just entered:
  // 2,000,000 of 5,000,000 is 40%.
  await expect(page.getByText('40%')).toBeVisible();

  await page.goto('/solvane/?tab=dashboard');
  const collected = page.getByRole('group', { name: 'Collected' });
  // The guests' 30,000, 1,200,000 and 60,000 come to 1,290,000, and the family payment of 800,000
  // makes 2,090,000. Counting Baba's money again as part of the pot would give more. The
  // adjustment is the same sum without the 30,000 that has a collector.
  await expect(collected).toContainText('TSh 2,090,000');
  await expect(collected).toContainText('AdjustmentTSh 2,060,000');
  await expect(page.getByText('Min TSh 50,000')).toBeVisible();

  await page.goto('/solvane/?tab=reports');
  // This report shows the 800,000 paid into the pot by itself, while the outstanding report shows
  // the full 2,000,000. What is left is 3,000,000 in both, because Baba's payment lowers it either
  // way.
  await expect(rowOf(page, 'The family together')).toContainText(/5,000,000.*800,000.*3,000,000/);
  await page.locator('#rptType').selectOption('outstanding');
  await expect(rowOf(page, 'The family together')).toContainText(/5,000,000.*2,000,000.*3,000,000/);
});

test('a family payment that is tried again adds to one that another organiser recorded meanwhile', async ({
  page,
  company,
}) => {
  const wedding = await planWedding(company);
  const settings = { familyPledgeAmountTzs: 5_000_000 };
  await company.api.put(wedding.path, { settings });

  await page.goto('/solvane/?tab=familia&action=new-family-payment');
  await page.getByLabel('Partial', { exact: true }).check();
  await page.getByLabel('Amount paying now').fill('800000');
  // Reads still pass and only writes are cut off, so the form can look up the current total but
  // its save never reaches the server.
  await page.route(`**${wedding.path}?*`, (route) =>
    route.request().method() === 'GET' ? route.fallback() : route.abort(),
  );
  await press(topDialog(page), 'Save');
  await expect(topDialog(page).getByRole('alert')).toHaveText('Network error.');
  await page.unrouteAll({ behavior: 'wait' });
  const theirs = { committeeMinPledgeTzs: 50_000, familyPaidAmountTzs: 1_000_000 };
  // A colleague's total of 1,000,000 arrives between the failed save and the next try. The form
  // must not overwrite it with 800,000: it first tells the organiser, and the save after that adds
  // up to 1,800,000.
  await company.api.put(wedding.path, { settings: { ...settings, ...theirs } });
  await press(topDialog(page), 'Save');
  await expect(topDialog(page).getByRole('alert')).toContainText("The family's total is TSh 1,000,000 by now.");
  await saveDialog(page);
  const { event, summary } = await wedding.read();
  expect(summary.familyPledge?.collectedTzs).toBe(1_800_000);
  expect(event.settings?.committeeMinPledgeTzs).toBe(50_000);

  // The reply is lost, and the payment entered again in a new form.
  await page.route(`**${wedding.path}?*`, async (route) => {
    if (route.request().method() === 'GET') return route.fallback();
    // The write is really carried out on the server before the reply is dropped. The browser sees
    // a network error although the total has already gone from 1,800,000 to 1,900,000.
    await route.fetch();
    return route.abort();
  });
  // The first round is recorded but looks failed. The second enters the same 100,000 in a fresh
  // form and must be stopped by the new total. Replies to writes are still being dropped, so that
  // message cannot come from one.
  for (const text of ['Network error.', "The family's total is TSh 1,900,000 by now."]) {
    await press(page, 'Family payment');
    await page.getByLabel('Partial', { exact: true }).check();
    await page.getByLabel('Amount paying now').fill('100000');
    await press(topDialog(page), 'Save');
    await expect(topDialog(page).getByRole('alert')).toContainText(text);
    await page.keyboard.press('Escape');
    await agree(page);
  }
  await page.unrouteAll({ behavior: 'wait' });

  await page.goto('/solvane/?tab=familia&action=new-family-payment');
  // The form offers what is left of the pledge: 5,000,000 less 1,900,000.
  await expect(topDialog(page).getByLabel('Amount')).toHaveValue('3,100,000');
  // The pledge is raised while the form is open. Saving must keep the 6,000,000 and bring the
  // collected sum to 5,000,000, the pledge that the form set out to complete, rather than treating
  // the new pledge as paid.
  await company.api.put(wedding.path, { settings: { ...event.settings, familyPledgeAmountTzs: 6_000_000 } });
  await saveDialog(page);
  expect((await wedding.read()).summary.familyPledge).toMatchObject({ pledgeTzs: 6_000_000, collectedTzs: 5_000_000 });
});

test('settings saved again keep what another organiser recorded, and ask before another event opens', async ({
  page,
  company,
}) => {
  await planWedding(company, 'Send-off');
  const wedding = await planWedding(company);
  await page.goto('/solvane/?tab=settings&section=family');
  // Two events exist, so the one under test is picked by its id before anything is typed.
  await page.locator('#eventSelect').selectOption(wedding.event.id);
  const pledge = page.getByLabel('Family pledge');
  await pledge.fill('5000000');
  await company.api.put(wedding.path, { settings: { familyPaidAmountTzs: 1_000_000 } });
  await press(page, 'Save');
  // The field takes over the colleague's amount once the save is through. Without that, the next
  // save from this same page could write the old amount back.
  await expect(page.getByLabel('Paid so far')).toHaveValue('1,000,000');

  await pledge.fill('4000000');
  await press(page, 'Save');
  await expect
    .poll(async () => (await wedding.read()).summary.familyPledge)
    .toMatchObject({ pledgeTzs: 4_000_000, collectedTzs: 1_000_000 });
  // The notice going away shows that the page itself has finished saving, which the server's
  // answer alone does not, so the next edits start from a settled form.
  await expect(page.getByText('Unsaved changes')).toHaveCount(0);

  const isPaidInFull = page.getByLabel('The family has paid in full');
  // Ticking and unticking before a save must bring back the 1,000,000 rather than leave the full
  // pledge or an empty field.
  await isPaidInFull.check();
  await isPaidInFull.uncheck();
  await expect(page.getByLabel('Paid so far')).toHaveValue('1,000,000');
  await isPaidInFull.check();
  await press(page, 'Save');
  await expect(page.getByText('Unsaved changes')).toHaveCount(0);
  // Being paid in full holds only for the pledge it was ticked against. The save above recorded
  // 4,000,000, so with a pledge of 6,000,000 the box clears itself and the collected sum stays at
  // 4,000,000.
  await pledge.fill('6000000');
  await expect(isPaidInFull).not.toBeChecked();
  await press(page, 'Save');
  await expect
    .poll(async () => (await wedding.read()).summary.familyPledge)
    .toMatchObject({ pledgeTzs: 6_000_000, collectedTzs: 4_000_000 });

  await page.goto('/solvane/?tab=settings');
  await page.getByLabel('Venue').fill('Mlimani City');
  await company.api.put(wedding.path, { eventDate: '2099-06-20' });
  await press(page, 'Save');
  await expect
    .poll(async () => (await wedding.read()).event)
    .toMatchObject({ venue: 'Mlimani City', eventDate: '2099-06-20' });

  await page.goto('/solvane/?tab=settings&section=family');
  await pledge.fill('3000000');
  // Switching events with an unsaved pledge has to ask. Keeping on must leave both the selected
  // event and the typed 3,000,000 as they were.
  await page.locator('#eventSelect').selectOption({ label: 'Send-off' });
  await press(page, 'Keep editing');
  await expect(page.locator('#eventSelect')).toHaveValue(wedding.event.id);
  await expect(pledge).toHaveValue('3,000,000');
});

test('a list is imported twice and paid once, and a public pledge joins it', async ({ page, company }) => {
  const { event } = await planWedding(company);
  // The sample list gets one more row with a phone but no name. With the heading as row 1 and
  // three guests after it, that is row 5, the one reported as failed.
  const file = {
    name: 'guests.csv',
    mimeType: 'text/csv',
    buffer: Buffer.from(writeCsv([...importSample('en'), ['', '0711000111']])),
  };
  await page.goto('/solvane/?tab=guests');
  // The second round sends the very same file, so the three guests must be recognised and updated
  // instead of created again.
  for (const counts of ['Created: 3 · Updated: 0 · Failed: 1', 'Created: 0 · Updated: 3 · Failed: 1']) {
    await screenAction(page, 'Import');
    await page.locator('input[type=file]').setInputFiles(file);
    await press(topDialog(page), 'Preview');
    await expect(topDialog(page)).toContainText('Row 5 — Name is empty');
    await press(topDialog(page), 'Import 3 guests');
    await expect(topDialog(page)).toContainText(counts);
    await page.keyboard.press('Escape');
  }
  // The committee corrects a number in its list, and sends the list again.
  const corrected = writeCsv(importSample('en')).replace(/07\d{8}/, '0767999888');
  await screenAction(page, 'Import');
  await page.locator('input[type=file]').setInputFiles({ ...file, buffer: Buffer.from(corrected) });
  await press(topDialog(page), 'Preview');
  await press(topDialog(page), 'Import 3 guests');
  // The changed number has to be ticked before the import goes on, and the guest is then updated,
  // not added as a fourth.
  await topDialog(page).getByLabel('0767999888').check();
  await press(topDialog(page), 'Import');
  await expect(topDialog(page)).toContainText('Created: 0 · Updated: 3 · Failed: 0');

  await page.goto('/solvane/?tab=payments');
  // The list has been imported three times by now, and its payments must still add up to what one
  // import brings.
  await expect(page.locator('tfoot')).toContainText('TSh 240,000');

  // The list's total may count what is found on an older statement.
  await page.goto('/solvane/?tab=guests');
  await rowAction(rowOf(page, 'Peter Massawe'), 'Record payment');
  await topDialog(page).getByLabel('Amount').fill('150000');
  await topDialog(page).getByLabel('Date').first().fill('04/05/2026');
  await press(topDialog(page), 'Save');
  await expect(topDialog(page)).toContainText('as from an imported list');
  await press(topDialog(page), 'Cancel');
  await agree(page);

  await page.goto(`/ahidihapa/?e=${event.publicToken}`);
  await page.getByLabel('Jina kamili').fill('Neema Laizer');
  await page.getByLabel('Namba ya simu').fill('0713440912');
  // An uneven amount makes this pledge easy to tell from the others when it turns up again below.
  await page.getByLabel('Kiasi cha ahadi').fill('50001');
  await press(page, 'Tuma ahadi');
  await expect(page.locator('#msg')).toContainText('Asante');

  await page.goto('/solvane/?tab=claims');
  await rowAction(rowOf(page, 'Neema Laizer'), 'Approve');
  await expect(toastOf(page)).toContainText('Saved · SMS sent');

  // The same phone under another name. Approving it must name the guest who has the number, and
  // agreeing adds a second guest: the search finds two rows, and Neema Laizer's 50,001 is
  // untouched by the 20,000.
  const claim = { claimantName: 'Baba Neema', phone: '0713440912', kind: 'pledge', claimedAmountTzs: 20_000 };
  await company.api.post(`/api/solvane/public/${event.publicToken}/claims`, claim);
  await page.reload();
  await rowAction(rowOf(page, 'Baba Neema'), 'Approve');
  await expect(page.getByText('belongs to Neema Laizer, who has pledged TSh 50,001')).toBeVisible();
  await agree(page);
  await expect(toastOf(page)).toContainText('Saved · SMS sent');
  await page.goto('/solvane/?tab=dashboard');
  await page.getByPlaceholder('Find a guest…').fill('0713 440');
  await expect(page.locator('tbody tr')).toHaveCount(2);
  await expect(rowOf(page, 'Neema Laizer')).toContainText('TSh 50,001');
});

test('what a colleague has recorded meanwhile is asked about before it counts again', async ({ page, company }) => {
  const wedding = await planWedding(company);
  const asha = await wedding.invite({ fullName: 'Asha Mrisho', phone: '0754000001', pledgeAmountTzs: 100_000 });
  const claim = { claimantName: 'Asha Mrisho', phone: '0754000001', kind: 'payment', claimedAmountTzs: 50_000 };
  await company.api.post(`/api/solvane/public/${wedding.event.publicToken}/claims`, { ...claim, reference: 'QK7X2' });
  await page.goto('/solvane/?tab=claims');
  await expect(rowOf(page, 'Asha Mrisho')).toBeVisible();
  // Paid after the claims list was opened, so the page cannot know of it. The approval has to find
  // the payment at the moment it is pressed.
  await wedding.pay(asha, 50_000, { paidAt: '2026-05-04' });
  await rowAction(rowOf(page, 'Asha Mrisho'), 'Approve');
  await expect(page.locator('.overlay-question')).toContainText(/recorded already: Asha Mrisho · TSh 50,000/);
  await press(page.locator('.overlay-question'), 'Cancel');

  // Each claim matches Asha in one respect only: the first has her phone under another name, the
  // second her name with another phone. Both must ask about adding a guest and still point to the
  // 50,000 already recorded.
  for (const [claimantName, phone, question] of [
    ['Peter Mrisho', '0754000001', 'Add Peter Mrisho as another guest'],
    ['Asha Mrisho', '0654000001', 'Add another guest of this name'],
  ] as const) {
    const proof = { ...claim, claimantName, phone, reference: `REF${phone}` };
    await company.api.post(`/api/solvane/public/${wedding.event.publicToken}/claims`, proof);
    await page.reload();
    // The row is found by its reference, because the name Asha Mrisho also stands on the earlier
    // claim.
    await rowAction(rowOf(page, proof.reference), 'Approve');
    await expect(page.locator('.overlay-question')).toContainText(question);
    await expect(page.locator('.overlay-question')).toContainText(/recorded already: Asha Mrisho · TSh 50,000/);
    await press(page.locator('.overlay-question'), 'Cancel');
  }

  await page.goto('/solvane/?tab=guests');
  await rowAction(rowOf(page, 'Asha Mrisho'), 'Record payment');
  await wedding.pay(asha, 20_000);
  await topDialog(page).getByLabel('Amount').fill('20000');
  await press(topDialog(page), 'Save');
  await expect(page.getByRole('button', { name: 'Record it anyway' })).toBeVisible();
  const { payments } = await company.api.get<{ payments: object[] }>(`${wedding.path}/payments`);
  // Two payments, the 50,000 and the colleague's 20,000, show that the first press of Save only
  // raised the warning and wrote nothing.
  expect(payments).toHaveLength(2);
  await press(topDialog(page), 'Record it anyway');
  await expect(page.getByRole('dialog')).toHaveCount(0);

  // The other way round: a claim is approved, and then its money is found on an older statement.
  const rehema = await wedding.invite({ fullName: 'Rehema', phone: '0754000002', pledgeAmountTzs: 100_000 });
  const proof = { ...claim, claimantName: 'Rehema', phone: '0754000002' };
  await company.api.post(`/api/solvane/public/${wedding.event.publicToken}/claims`, proof);
  const { claims } = await company.api.get<{ claims: { id: string }[] }>(`${wedding.path}/claims`);
  // Takes the first claim in the list to be the one just posted. The checks on Rehema below depend
  // on that, since the earlier claims were cancelled and never approved.
  await company.api.post(`${wedding.path}/claims/${claims[0]?.id}/review`, { decision: 'approved' });
  await page.reload();
  await rowAction(rowOf(page, rehema.fullName), 'Record payment');
  await topDialog(page).getByLabel('Amount').fill('50000');
  await topDialog(page).getByLabel('Date').first().fill('04/05/2026');
  await press(topDialog(page), 'Save');
  await expect(topDialog(page)).toContainText('It came in as a claim by the guest');
  await press(topDialog(page), 'Cancel');
  await agree(page);
});

test('an event that fails to load shows nothing of the one before', async ({ page, company }) => {
  await (await planWedding(company)).invite({ fullName: 'Asha' });
  const other = await planWedding(company, 'Send-off');
  // Only the second event fails to load, so the first can fill the guest list before the switch.
  await page.route(`**${other.path}?*`, (route) => route.fulfill({ status: 500, json: {} }));
  await page.goto('/solvane/?tab=guests');
  // Asha has to be seen first, or her absence at the end would prove nothing.
  await expect(rowOf(page, 'Asha')).toBeVisible();
  await page.locator('#eventSelect').selectOption({ label: 'Send-off' });
  await expect(page.getByText('Could not load this event.')).toBeVisible();
  await expect(rowOf(page, 'Asha')).toHaveCount(0);
});

test("correcting a guest, a payment or an expense keeps a colleague's newer amount", async ({ page, company }) => {
  const wedding = await planWedding(company);
  const asha = await wedding.invite({ fullName: 'Asha', pledgeAmountTzs: 50_000 });
  const payment = await wedding.pay(asha, 20_000);

  await page.goto('/solvane/?tab=guests');
  // The form opens once, however impatient the press.
  await rowOf(page, 'Asha').dblclick();
  await page.locator('#gPhone').fill('0754000001');
  // The open form still holds the old pledge of 50,000. Its save must bring in the phone without
  // sending that amount back over the 90,000.
  await company.api.put(`${wedding.path}/guests/${asha.id}`, { fullName: 'Asha', pledgeAmountTzs: 90_000 });
  await saveDialog(page);
  expect(await wedding.guests()).toMatchObject([{ phone: '255754000001', pledgeAmountTzs: 90_000 }]);

  await page.goto('/solvane/?tab=payments');
  await rowOf(page, 'Asha').click();
  await topDialog(page).getByLabel('Notes').fill('Kupitia Baba');
  await topDialog(page).getByLabel('Reason').fill('Maelezo');
  // The same collision on a payment: the form was opened at 20,000 and changes only the notes, so
  // the corrected 25,000 must survive next to them.
  await company.api.patch(`${wedding.path}/payments/${payment.id}`, {
    guestId: asha.id,
    amountTzs: 25_000,
    reason: 'Kiasi',
  });
  await saveDialog(page);
  expect(await company.api.get(`${wedding.path}/payments`)).toMatchObject({
    payments: [{ amountTzs: 25_000, notes: 'Kupitia Baba' }],
  });

  const hall = { title: 'Ukumbi', category: 'ukumbi', amountTzs: 300_000 };
  const { expense } = await company.api.post<{ expense: { id: string } }>(`${wedding.path}/expenses`, hall);
  await page.goto('/solvane/?tab=matumizi');
  await rowOf(page, 'Ukumbi').click();
  await topDialog(page).getByLabel('Notes').fill('Malipo ya awali');
  // For the expense, the colleague's 350,000 replaces the 300,000 that the open form was filled
  // with, and the notes must be saved without undoing it.
  await company.api.patch(`${wedding.path}/expenses/${expense.id}`, { ...hall, amountTzs: 350_000 });
  await saveDialog(page);
  expect(await company.api.get(`${wedding.path}/expenses`)).toMatchObject({
    expenses: [{ amountTzs: 350_000, notes: 'Malipo ya awali' }],
  });
});
