import type { Page } from '@playwright/test';
import { encode } from 'uqr';
import { runInPhoneShell } from '#e2e/desktop/phone-double.ts';
import { agree, press, rowOf, screenAction, toastOf, topDialog } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { admission, planCardHolders } from '#server/solvane/testing/card-holders.ts';

const verdictOf = (page: Page) => page.locator('.gate-verdict');

async function enter(page: Page, text: string): Promise<void> {
  await page.getByLabel('Card number, name or phone').fill(text);
  await press(page, 'Check');
}

/** Holds a QR code or a printed number before the camera. */
async function scan(page: Page, shown: { link?: string; number?: string }): Promise<void> {
  await page.evaluate(
    ({ squares, number }) => {
      navigator.mediaDevices.getUserMedia = async () => {
        const canvas = Object.assign(document.createElement('canvas'), { width: 960, height: 720 });
        const pen = canvas.getContext('2d');
        setInterval(() => {
          if (!pen) return;
          pen.fillStyle = 'white';
          pen.fillRect(0, 0, 960, 720);
          Object.assign(pen, { fillStyle: 'black', font: 'bold 70px Helvetica, Arial, sans-serif' });
          pen.fillText(number, 220, 385);
          squares.forEach((row, y) =>
            row.forEach((isDark, x) => isDark && pen.fillRect(280 + x * 10, 160 + y * 10, 10, 10)),
          );
        }, 100);
        return canvas.captureStream();
      };
    },
    { squares: shown.link ? encode(shown.link).data : [], number: shown.number ?? '' },
  );
  await press(page, 'Scan a card');
}

test('cards follow payments, are numbered, and admit their people', async ({ page, company }) => {
  await planCardHolders(company);
  await page.goto('/solvane/?tab=invites');
  await expect(rowOf(page, 'Asha')).toContainText('DOUBLE');
  await expect(rowOf(page, 'Chausiku')).toContainText('Not yet');
  await screenAction(page, 'Numbering');
  await page.getByLabel('First number').fill('45');
  await press(page, 'Give numbers');
  await agree(page);
  await expect(toastOf(page)).toContainText('Numbered 2 (45–46)');
  await press(page, '+ Bride');
  await page.getByLabel('People allowed').fill('40');
  await press(topDialog(page), 'Save');
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain('Bride');

  await press(page, 'Open the gate');
  const entry = page.getByLabel('Card number, name or phone');
  await entry.pressSequentially('55404497824');
  for (const key of [...Array<string>(6).fill('ArrowLeft'), 'Backspace', '3']) await entry.press(key);
  await expect(entry).toHaveValue('5540-4397-824');
  await enter(page, '45');
  await press(page, 'Admit 1');
  await expect(verdictOf(page)).toContainText('recorded');
  await enter(page, 'bride');
  await page.getByLabel('People going in').fill('10');
  await press(page, 'Admit');
  await expect(verdictOf(page)).toContainText('recorded');
  await page.keyboard.press('Escape');
  await screenAction(page, 'Attendance');
  await expect(topDialog(page)).toContainText('Waliohudhuria: watu 11 kati ya 43 walioalikwa kwa kadi');
});

test('the camera reads a QR code and a printed number, and refuses a forgery', async ({ page, company, baseURL }) => {
  // Reading print is heavy work, which a busy machine is slow at.
  test.setTimeout(200_000);
  const { double, single } = await planCardHolders(company);
  const outside: string[] = [];
  page
    .context()
    .on(
      'request',
      (request) =>
        !request.url().includes(baseURL ?? '') && !request.url().startsWith('data:') && outside.push(request.url()),
    );
  await page.goto('/solvane/?tab=invites');
  await press(page, 'Open the gate');
  await scan(page, { link: double.link });
  await expect(verdictOf(page)).toContainText('Asha');
  await scan(page, { number: single.cardNumberDisplay });
  await expect(verdictOf(page)).toContainText('Baraka', { timeout: 60_000 });
  // One that the engine misreads in a picture of twice the size.
  await scan(page, { number: '7332-4215-654' });
  await expect(verdictOf(page)).toContainText('Card not found', { timeout: 60_000 });
  await scan(page, { link: `/kadi/${double.cardNumber}-AAAAAAAA` });
  await expect(verdictOf(page)).toContainText('Forged card');
  expect(outside).toEqual([]);

  await page.goto(new URL(double.link).pathname);
  await expect(page.getByText(double.cardNumberDisplay)).toBeVisible();
  await page.goto(new URL(double.invitationLink ?? '').pathname);
  await expect(page.getByText('✓ Ametoa')).toBeVisible();
});

test('a card used offline and at another gate is reported when the network returns', async ({ page, company }) => {
  const { path, single } = await planCardHolders(company);
  await page.goto('/solvane/?tab=invites');
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain(single.cardNumber);
  await press(page, 'Open the gate');
  await page.context().setOffline(true);
  await enter(page, single.cardNumber);
  await press(page, 'Admit 1');
  await expect(page.locator('#hgNet')).toHaveText('Offline · 1 to sync');
  await enter(page, '0754000002');
  await expect(verdictOf(page)).toContainText('Already used');
  await company.api.post(`${path}/cards/admit`, admission(single, 'other-gate'));
  await page.context().setOffline(false);
  await expect(page.getByText('1 card was used twice while offline — recorded.')).toBeVisible();
});

test("the hall's own sign-in page in place of the server does not stop the gate", async ({ page, company }) => {
  const { path, single } = await planCardHolders(company);
  await page.goto('/solvane/?tab=invites');
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain(single.cardNumber);
  await press(page, 'Open the gate');
  await page.route('**/cards/*', (route) => route.fulfill({ contentType: 'text/html', body: 'Sign in to the Wi-Fi' }));
  await enter(page, single.cardNumber);
  await press(page, 'Admit 1');
  await expect(page.locator('#hgNet')).toHaveText('Online · 1 to sync');
  await enter(page, single.cardNumber);
  await expect(verdictOf(page)).toContainText('Already used');
  // The way to admit one guest must not stay open beside the next one's number.
  await page.getByLabel('Card number, name or phone').fill('1234');
  await expect(verdictOf(page)).toBeHidden();

  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Account' }).click();
  await press(page, 'Sign Out');
  await press(page, 'Sign out anyway');
  await expect(page.getByRole('alertdialog')).toContainText('1 change could not be sent');
  await press(page, 'Stay');

  await press(page, 'Open the gate');
  await page.unroute('**/cards/*');
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect(page.locator('#hgNet')).toHaveText('Online');
  expect(await company.api.get(`${path}/cards/attendance`)).toMatchObject({ totals: { attendedPersons: 1 } });
});

test('a gate opens after a reload without a network, and sends who went in when it returns', async ({
  page,
  company,
}) => {
  await runInPhoneShell(page);
  const { path, single } = await planCardHolders(company);
  await page.goto('/solvane/?tab=invites');
  await expect.poll(() => page.evaluate(() => JSON.stringify(localStorage))).toContain(single.cardNumber);
  // The app brings its pages itself. Its notice of a lost network must not cover a gate that works without one.
  const outside = /\/api\/|favicon/;
  await page.route(outside, (route) => route.abort());
  await page.reload();
  await page.waitForFunction(() => 'VexlaCapacitor' in globalThis);
  await page.evaluate(() => phone.emit('networkStatusChange', { connected: false }));
  await press(page, 'Open the gate');
  await enter(page, single.cardNumber);
  await press(page, 'Admit 1');
  await expect(page.locator('#hgNet')).toContainText('1 to sync');
  await page.unroute(outside);
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await expect(page.locator('#hgNet')).toHaveText('Online');
  expect(await company.api.get(`${path}/cards/attendance`)).toMatchObject({ totals: { attendedPersons: 1 } });
});
