import { setTimeout as pause } from 'node:timers/promises';
import { sidewaysOverflow } from '#e2e/harness/screen-problems.ts';
import { staysQuiet } from '#e2e/harness/settled.ts';
import { storedSession } from '#e2e/harness/sign-in.ts';
import { expect, test as base, WEB_DIR } from '#e2e/harness/test.ts';
import { issueHandOverCode } from '#server/microfinance/portal/borrowers.ts';
import { paidOutLoan } from '#server/microfinance/testing/paid-out-loan.ts';
import { builtSections } from '#tooling/build/built-sections.ts';
import { findMiniBrowser, WEBKIT_SKIPPED } from '#tooling/webkit.ts';
import { openWayTo, type WayToServer } from './way-to-server.ts';
import { openWebKit, type WebKitPage } from './webkit.ts';

interface Visit extends WebKitPage {
  way: WayToServer;
}

const miniBrowser = findMiniBrowser();

const test = base.extend<object, { visit: Visit }>({
  /** The demo company, signed in by its link. */
  visit: [
    async ({ server }, provide) => {
      const way = await openWayTo(server.url);
      const webkit = await openWebKit(miniBrowser!);
      await webkit.goto(way.url + server.startLink());
      await settled(webkit);
      await provide({ ...webkit, way, goto: (address) => webkit.goto(way.url + address) });
      await webkit.close();
      way.close();
    },
    { scope: 'worker', timeout: 120_000 },
  ],
});

// One browser for all, since it starts slowly.
test.describe.configure({ mode: 'default' });
test.skip(!miniBrowser, WEBKIT_SKIPPED);

/** What stands in place of a section or a list that could not be loaded. */
const FAILURES = 'main > [role="alert"], .load-failure';

async function settled(page: WebKitPage): Promise<void> {
  for (let quiet = 0; quiet < 3;) {
    quiet = (await page.evaluate(staysQuiet, { frames: 0, needed: 1 })) ? quiet + 1 : 0;
    await pause(30);
  }
}

async function problemsIn(page: WebKitPage): Promise<string[]> {
  await settled(page);
  const found = await page.evaluate((failed) => {
    const errors: string[] = Reflect.get(window, 'scriptErrors');
    const failures = [...document.querySelectorAll<HTMLElement>(failed)].map(({ innerText }) => innerText);
    const isEmpty = !document.querySelector('main')?.innerText.trim();
    return [...errors.splice(0), ...failures, ...(isEmpty ? ['The section is empty'] : [])];
  }, FAILURES);
  return [...found, ...(await sidewaysOverflow(page))];
}

const pages = Map.groupBy(builtSections(WEB_DIR), ({ address }) => address.split('?')[0]!);

for (const [address, sections] of pages) {
  test(`${address} opens in WebKit, in each of its modes, with its main lists`, async ({ visit }) => {
    await visit.goto(address);
    expect.soft(await problemsIn(visit), address).toEqual([]);
    const modes = await visit.evaluate((): string[] => Reflect.get(window, 'VexlaSidebar')?.modes() ?? []);
    for (const mode of modes) {
      await visit.evaluate((id) => Reflect.get(window, 'VexlaSidebar').selectMode(id), mode);
      expect.soft(await problemsIn(visit), `${address} ${mode}`).toEqual([]);
    }
    for (const list of sections.filter(({ isMainList }) => isMainList)) {
      await visit.goto(list.address);
      expect.soft(await problemsIn(visit), list.address).toEqual([]);
    }
  });
}

test('a section whose code was lost opens once the server is back', async ({ server }) => {
  test.setTimeout(180_000);
  const way = await openWayTo(server.url);
  const page = await openWebKit(miniBrowser!);
  try {
    await page.goto(way.url + server.startLink());
    await settled(page);
    await page.goto(`${way.url}/inventory/`);
    await settled(page);

    way.isCut = true;
    await page.evaluate(() => Reflect.get(window, 'VexlaSidebar').selectSection('movements'));
    await pause(4000);
    way.isCut = false;

    await expect(async () => {
      const isOpen = await page.evaluate((failures) => {
        const failure = document.querySelector(failures);
        failure?.querySelector('button')?.click();
        return !failure && document.querySelector('main table') !== null;
      }, FAILURES);
      expect(isOpen).toBe(true);
    }).toPass({ timeout: 60_000 });
  } finally {
    await page.close();
    way.close();
  }
});

const GATEWAY = {
  provider: 'azampay',
  mode: 'sandbox',
  credentials: { appName: 'a', clientId: 'b', clientSecret: 'c' },
};

test('a borrower pays an instalment, though the window of the payment page is blocked at first', async ({ server }) => {
  const { api, context } = server.createCompany();
  await api.post('/api/payments/gateways/credentials', GATEWAY);
  await api.post('/api/payments/gateways/credentials/verify', GATEWAY);
  const { clientId } = paidOutLoan(context);
  const page = await openWebKit(miniBrowser!);
  const press = (name: string) => expect(() => page.press(name)).toPass({ timeout: 30_000 });
  try {
    await page.goto(`${server.url}/microfinance/portal/?sso=${issueHandOverCode(context, clientId)}`);
    await press('Pay now');
    await press('Open');
    await expect(() => page.goToNewWindow()).toPass();
    await press('Pay');
    await expect.poll(() => api.get('/api/mf/payments')).toMatchObject({ payments: [{ totalAmount: 212_000 }] });
  } finally {
    await page.close();
  }
});

/** How many points of a paper's pages have the colour of the seal; nothing until all pages are drawn. */
function sealedPoints(): number | undefined {
  const canvases = [...(document.querySelector('#mfRptBody')?.shadowRoot?.querySelectorAll('canvas') ?? [])];
  if (canvases.length < 2) return undefined;
  let points = 0;
  for (const canvas of canvases) {
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
    for (let red = 0; red < data.length; red += 4)
      if (data[red]! > 200 && data[red + 1]! < 90 && data[red + 2]! > 200) points += 1;
  }
  return points;
}

test('the first PDF after the start has the seal of the company', async ({ server }) => {
  test.setTimeout(180_000);
  const company = server.createCompany();
  const { clientId } = paidOutLoan(company.context);
  const page = await openWebKit(miniBrowser!);
  try {
    await page.goto(`${server.url}/downloads/`);
    const sealImageUrl = await page.evaluate(() => {
      const canvas = Object.assign(document.createElement('canvas'), { width: 600, height: 600 });
      const pen = canvas.getContext('2d')!;
      // Grainy, as a scanned seal is, for a plain picture is decoded at once.
      for (let place = 0; place < 360_000; place += 1) {
        pen.fillStyle = `rgb(255 ${(place * 7919) % 60} 255)`;
        pen.fillRect(place % 600, Math.floor(place / 600), 1, 1);
      }
      return canvas.toDataURL();
    });
    await company.api.patch('/api/tenants/settings', { sealImageUrl });
    await page.evaluate((stored) => Object.assign(localStorage, stored), await storedSession(company));
    await page.goto(`${server.url}/microfinance/?tab=clients`);
    await expect
      .poll(() => page.evaluate(() => Reflect.get(window, 'runClientFilledForm') !== undefined), { timeout: 60_000 })
      .toBe(true);
    await page.evaluate((id) => void Reflect.get(window, 'runClientFilledForm')('loan_agreement', id), clientId);
    // The form asks which loan is meant.
    const chooseLoan = () =>
      page.evaluate(() => {
        const loan = document.querySelector<HTMLElement>('#mfRptPickerOverlay li button');
        loan?.click();
        return loan !== null;
      });
    await expect.poll(chooseLoan, { timeout: 30_000 }).toBe(true);
    await expect(() => page.press('Preview')).toPass({ timeout: 30_000 });
    await expect.poll(() => page.evaluate(sealedPoints), { timeout: 90_000 }).toBeGreaterThan(1000);
  } finally {
    await page.close();
  }
});
