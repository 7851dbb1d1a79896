/*
 * The tests talk to the assistant through its panel and compare what the cards say with what the
 * server holds. A question goes in through `ask`, a proposal comes back as a card, and nothing is
 * written until the card is approved; `customerNames` reads the server directly to confirm it. A
 * provider key must be saved before a question can be answered. Routes on the confirm, reject,
 * session and message requests delay or drop answers, to show what the panel does when it cannot
 * know the outcome.
 */
import type { Page, Route } from '@playwright/test';
import { press, rowOf, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, PHONE, test } from '#e2e/harness/test.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

const CUSTOMERS = '/accounting/?tab=customers';

const panelOf = (page: Page) => page.getByRole('dialog', { name: 'Vexla AI' });
const cardsOf = (page: Page) => page.locator('.ai-mode-action');
const boxOf = (page: Page) => page.getByPlaceholder('Ask Vexla AI…');

/**
 * Must run before a question is asked; without a key the panel answers that it is not configured.
 */
const saveKey = ({ api }: SignedIn) =>
  api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });

/**
 * Sorted, so the comparisons do not depend on the order in which customers were made or listed.
 */
async function customerNames({ api }: SignedIn) {
  const { customers } = await api.get<{ customers: { displayName: string }[] }>('/api/accounting/customers');
  return customers.map(({ displayName }) => displayName).toSorted();
}

async function openOn(page: Page, address: string) {
  await page.goto(address);
  await press(page, 'AI mode');
}

async function ask(page: Page, question: string) {
  await boxOf(page).fill(question);
  await boxOf(page).press('Enter');
}

test("a proposed customer is made once, on approval, and only with the member's rights", async ({
  page,
  company,
  signInAs,
}) => {
  await openOn(page, CUSTOMERS);
  await ask(page, 'Create the customer Kilimo Ltd');
  await expect(panelOf(page).getByRole('alert')).toContainText('not configured');
  // A question that failed stays in the box, so the next Enter sends it again without retyping.
  await expect(boxOf(page)).toHaveValue('Create the customer Kilimo Ltd');

  await saveKey(company);
  await boxOf(page).press('Enter');
  await expect(cardsOf(page)).toContainText(/Create customer.*Kilimo Ltd/);
  // One question of 50 is used up; the one refused for lack of a key was not counted.
  await expect(page.locator('#aiDailyCounter')).toHaveText('49/50');
  // The card is only a proposal: the server has no customer yet.
  expect(await customerNames(company)).toEqual([]);
  // Two quick clicks must still make one customer, which the row count then confirms.
  await cardsOf(page).getByRole('button', { name: 'Approve' }).dblclick();
  await expect(rowOf(page, 'Kilimo Ltd')).toHaveCount(1);

  // This member has no access to accounting. The assistant may still propose the customer, but
  // approval fails and the server's list stays as it was.
  await signInAs(company.addMember({ moduleAccess: ['inventory'] }));
  await openOn(page, '/inventory/');
  await ask(page, 'Create the customer Mavuno Ltd');
  await press(cardsOf(page), 'Approve');
  await expect(panelOf(page)).toContainText('Failed!');
  expect(await customerNames(company)).toEqual(['Kilimo Ltd']);
});

test('waiting cards come back from the history; a failed reject leaves them waiting', async ({ page, company }) => {
  await saveKey(company);
  await openOn(page, '/inventory/');
  await ask(page, 'Create two customers: Kilimo Ltd and Mavuno Ltd');
  await expect(cardsOf(page)).toHaveCount(2);

  // A full page load, so the cards that come back are read from the stored conversation and not
  // from memory.
  await openOn(page, CUSTOMERS);
  await press(panelOf(page), 'History');
  await press(panelOf(page), 'Create two customers: Kilimo Ltd and Mavuno Ltd');
  await expect(cardsOf(page)).toHaveCount(2);
  await expect(panelOf(page)).not.toContainText('Current module');

  // The failed answer must leave both cards open, since `Approve all` below is expected to carry
  // out two actions.
  await page.route('**/reject/**', (route) => route.fulfill({ status: 503, json: {} }));
  await press(cardsOf(page).first(), 'Reject');
  await expect(toastOf(page)).toContainText('Could not reject');
  await press(panelOf(page), 'Approve all');
  await expect(panelOf(page)).toContainText('All 2 actions executed successfully!');
  await expect(rowOf(page, 'Mavuno Ltd')).toBeVisible();
  expect(await customerNames(company)).toEqual(['Kilimo Ltd', 'Mavuno Ltd']);
});

test('an approved action without an answer is shown as it stands, and not as failed', async ({ page, company }) => {
  await saveKey(company);
  await openOn(page, CUSTOMERS);
  // Asks for a customer and approves the newest card, with `confirming` deciding what becomes of
  // that one request. A second press reaches the server as usual, because the route is used up.
  const approve = async (name: string, confirming: (route: Route) => Promise<unknown>) => {
    await ask(page, `Create the customer ${name}`);
    await page.route('**/confirm/**', confirming, { times: 1 });
    await press(cardsOf(page).last(), 'Approve');
    return cardsOf(page).last();
  };
  // The server carries out the action, but the page sees only a failed request.
  const storeUnheard = async (route: Route) => {
    await route.fetch();
    await route.abort();
  };
  // The answer was lost, yet the card says Done: the panel has looked up how the action stands.
  await expect(await approve('Kilimo Ltd', storeUnheard)).toContainText('Done');
  await expect(rowOf(page, 'Kilimo Ltd')).toHaveCount(1);

  // Here the request is dropped before it reaches the server, so the action still waits and can be
  // approved again.
  const stopped = await approve('Mavuno Ltd', (route) => route.abort());
  await expect(stopped).toContainText('This still waits for you.');
  await press(stopped, 'Approve');
  await expect(stopped).toContainText('Done');

  // Blocks the lookup of the conversation too. The panel can no longer learn the outcome and says
  // so, although the customer was stored, as the last line shows.
  await page.route('**/ai-agent/sessions/*', (route) => route.abort());
  await expect(await approve('Twiga Ltd', storeUnheard)).toContainText('Not confirmed');
  expect(await customerNames(company)).toEqual(['Kilimo Ltd', 'Mavuno Ltd', 'Twiga Ltd']);
});

test('the conversation goes on, in an open panel, on the page to which the assistant has moved', async ({
  page,
  company,
}) => {
  await saveKey(company);
  await openOn(page, '/accounting/');
  await ask(page, 'Open teamwork');
  await press(cardsOf(page), 'Approve');
  await page.waitForURL(/\/teamwork\//);
  await expect(panelOf(page)).toContainText('Open teamwork');
  // The action has been carried out, so its card must not offer approval again on the new page.
  await expect(panelOf(page).getByRole('button', { name: 'Approve' })).toHaveCount(0);

  await page.goto(CUSTOMERS);
  // Opening a page by hand keeps the panel closed; the conversation is there again once it is
  // opened.
  await expect(panelOf(page)).toBeHidden();
  await press(page, 'AI mode');
  await expect(panelOf(page)).toContainText('Open teamwork');
});

test('a question asked while the last conversation is still being read goes on with it', async ({ page, company }) => {
  await saveKey(company);
  await openOn(page, '/inventory/');
  await ask(page, 'List my items');
  await expect(panelOf(page)).toContainText('No results');

  // A gate in the test's hands: the request for the old conversation stays pending until
  // `reading.resolve()`.
  const reading = Promise.withResolvers<void>();
  await page.route('**/ai-agent/sessions/*', async (route) => (await reading.promise, route.continue()), { times: 1 });
  await openOn(page, CUSTOMERS);
  await ask(page, 'Create the customer Kilimo Ltd');
  // A second Enter during the wait must not ask twice. The check for one card below would fail if
  // two had appeared.
  await boxOf(page).press('Enter');
  await expect(panelOf(page)).toContainText(/Create the customer Kilimo Ltd.*Loading/);
  reading.resolve();
  await expect(cardsOf(page)).toContainText('Kilimo Ltd');
  // The old question stands before the new one, so both belong to one conversation.
  await expect(panelOf(page)).toContainText(/List my items.*Create the customer Kilimo Ltd/);
});

test('a new chat does not wait for the answer of the last one', async ({ page, company }) => {
  await saveKey(company);
  await openOn(page, '/inventory/');
  const first = Promise.withResolvers<void>();
  // Holds the first question's request and fails it later; the next question passes, as the route
  // applies once.
  await page.route('**/messages?**', async (route) => (await first.promise, route.abort()), { times: 1 });
  await boxOf(page).fill('List my items');
  await press(panelOf(page), 'Send');
  await press(panelOf(page), 'New chat');
  await ask(page, 'Create the customer Kilimo Ltd');
  await expect(cardsOf(page)).toContainText('Kilimo Ltd');

  // A half-typed text. The late failure of the abandoned chat must not overwrite it with the old
  // question.
  await boxOf(page).fill('And');
  // Starts listening before the gate opens, or the failure could pass unnoticed.
  const failed = page.waitForEvent('requestfailed', (request) => request.url().includes('/messages'));
  first.resolve();
  await failed;
  await expect(boxOf(page)).toHaveValue('And');
});

test('on a phone it reads a product from a file, exports it, and opens a form of the page', async ({
  page,
  company,
}) => {
  await saveKey(company);
  await page.setViewportSize(PHONE);
  await openOn(page, '/accounting/');
  // The price is quoted because it contains a comma, and has to be read as one value, 21,000. The
  // file comes without a type, so only its name tells what it is.
  const buffer = Buffer.from('Name,Price,SKU\nTwiga cement,"21,000",CEM-50');
  await panelOf(page).locator('input[type=file]').setInputFiles({ name: 'bei.csv', mimeType: '', buffer });
  await press(panelOf(page), 'Send');
  await expect(cardsOf(page)).toContainText(/Twiga cement.*TZS 21,000/);
  await press(cardsOf(page), 'Add to inventory');
  await expect(topDialog(page).getByLabel(/Selling Price/)).toHaveValue(/21,000/);
  // The button merely opens a filled-in form. The card may say Added only after that form has been
  // saved.
  await expect(cardsOf(page)).not.toContainText('Added!');
  await topDialog(page).locator('button[type=submit]').last().click();
  await expect(cardsOf(page)).toContainText('✓ Added!');

  await ask(page, 'Export my items');
  // The wait for the download begins together with the press, so a fast download is not missed.
  const [download] = await Promise.all([page.waitForEvent('download'), press(panelOf(page), 'items.csv')]);
  expect(download.suggestedFilename()).toBe('items.csv');

  await ask(page, 'Open the new customer form');
  await press(cardsOf(page), 'Approve');
  await expect(page.getByRole('dialog', { name: /customer/i })).toBeVisible();
});
