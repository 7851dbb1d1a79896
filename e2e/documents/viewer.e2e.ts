import type { Page } from '@playwright/test';
import { press } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { SHOWCASE } from './showcase.ts';

const PDF_PATH = '/api/messaging/document-media/invoice.pdf';

declare const VexlaDocViewer: {
  openHtml(html: string): unknown;
  openPdfBlob(pdf: Blob, fileName: string): unknown;
};
declare const bridgeCalls: { member: string; fileName?: string; html?: string; url?: string }[];

/** Plays the production server's PDF generator, with a file of two pages. */
async function playGenerator(page: Page) {
  const sheet = await page.context().newPage();
  await sheet.setContent('<p>One</p><p style="break-before: page">Two</p>');
  const body = await sheet.pdf();
  await sheet.close();
  await page.context().route(`**${PDF_PATH}`, (route) => route.fulfill({ body, contentType: 'application/pdf' }));
  // This address has no /api in its path, so the route above does not answer it as written. The
  // viewer has to ask for the file under PDF_PATH to draw it.
  const json = { downloadUrl: 'https://files.test/messaging/document-media/invoice.pdf', fileName: 'INV-42.pdf' };
  await page.route('**/document-media/generate', (route) => route.fulfill({ json }));
}

/**
 * Init scripts run before the page's own, so the shell is already there when the app looks for it.
 * They run again on each navigation, which starts bridgeCalls afresh. The function is sent to the
 * browser as text, so the platform must be passed in as an argument.
 */
function playShell(page: Page, shell: 'desktop' | 'android') {
  return page.addInitScript((platform) => {
    const calls: object[] = [];
    // The argument's fields are spread beside the member's name: open({ url }) is kept as {
    // member: 'browser', url }.
    const member = (name: string) => async (argument: object) => {
      calls.push({ member: name, ...argument });
      return { savePath: 'Downloads' };
    };
    const desktop = {
      printHtml: member('print'),
      savePdfFromHtml: member('saveHtml'),
      savePdfBytes: member('saveBytes'),
    };
    Object.assign(
      globalThis,
      { bridgeCalls: calls },
      platform === 'desktop'
        ? { VexlaHostRuntime: { platform, plugins: {} }, VexlaDesktop: desktop }
        : { VexlaShellRuntime: { getPlatform: () => platform, plugins: { Browser: { open: member('browser') } } } },
    );
  }, shell);
}

/**
 * Bridge calls may arrive some time after the click, so the list is read again until it matches.
 * The match covers the array's length and order too, so an extra call fails it.
 */
const callsOf = (page: Page) => expect.poll(() => page.evaluate(() => bridgeCalls));

test('a refused pop-up gives way to the overlay, which takes the title and closes on Escape', async ({
  page,
  company: _company,
}) => {
  // A browser that blocks a pop-up also returns null from window.open.
  await page.addInitScript(() => void (window.open = () => null));
  await page.goto(SHOWCASE);
  await press(page, 'Invoice');

  await expect(page.frameLocator('.vxdv-frame').getByText('TSh 117,400')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Open in browser' })).toHaveCount(0);
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await page.waitForFunction(() => 'VexlaDocViewer' in window);
  await page.evaluate(() => void VexlaDocViewer.openHtml('<title>Statement</title><p>Salio</p>'));
  await expect(page.getByRole('dialog', { name: 'Statement' })).toBeVisible();
});

test('the desktop prints and saves through its bridge, download links included', async ({
  page,
  company: _company,
}) => {
  await playShell(page, 'desktop');
  await page.goto(SHOWCASE);
  await press(page, 'Invoice');
  await expect(page.frameLocator('.vxdv-frame').getByText('TSh 117,400')).toBeVisible();
  await press(page, 'Print');
  await press(page, 'Save PDF');
  await expect(page.getByText('Saved to Downloads')).toBeVisible();

  await page.waitForFunction(() => 'VexlaDocViewer' in window);
  // The link is never attached to the document, so its click does not bubble up to a listener
  // there. It still has to end in saveBytes.
  await page.evaluate(() => Object.assign(document.createElement('a'), { href: 'data:,a', download: '' }).click());
  await callsOf(page).toMatchObject([
    { member: 'print', html: expect.stringMatching(/<base href=.*TSh 117,400/s) },
    { member: 'saveHtml', fileName: 'Invoice INV-2026-0042.pdf' },
    { member: 'saveBytes', fileName: 'download' },
  ]);
});

test('a phone hands a published copy to the system browser', async ({ page, company: _company }) => {
  await playShell(page, 'android');
  await page.goto(SHOWCASE);
  await press(page, 'Payslip');
  await expect(page.frameLocator('.vxdv-frame').getByText('Net Pay')).toBeVisible();
  await press(page, 'Print');
  await expect(page.getByText('Opened in your browser — use its Print menu.')).toBeVisible();

  // The URL is read before the navigation, which replaces the recorded list. Opening it shows that
  // the published copy loads as a page of its own.
  await page.goto(await page.evaluate(() => bridgeCalls[0]?.url ?? ''));
  await expect(page.getByText('TSh 1,234,568')).toBeVisible();
});

test("the server's PDF is drawn inside the desktop, and saved under its own name", async ({
  page,
  company: _company,
}) => {
  await playShell(page, 'desktop');
  await playGenerator(page);
  await page.goto(SHOWCASE);
  await press(page, 'Invoice');

  await expect(page.frameLocator('.vxdv-frame').locator('canvas')).toHaveCount(2);
  await press(page, 'Save PDF');
  // The name comes from the generator's reply, not from the last part of the file's path, which is
  // invoice.pdf.
  await callsOf(page).toMatchObject([{ member: 'saveBytes', fileName: 'INV-42.pdf' }]);
  await press(page, 'Close');

  await page.waitForFunction(() => 'VexlaDocViewer' in window);
  await page.evaluate(
    async (path) => void VexlaDocViewer.openPdfBlob(await (await fetch(path)).blob(), 'a.pdf'),
    PDF_PATH,
  );
  await expect(page.frameLocator('.vxdv-frame').locator('canvas')).toHaveCount(2);
});

test('the PDF viewer page shows only PDFs of its own site', async ({ page }) => {
  await playGenerator(page);
  await page.goto(`/pdf-viewer.html?src=${PDF_PATH}&name=Invoice 12`);
  await expect(page).toHaveTitle('Invoice 12 · 2p');

  // The second source begins with a slash but names another host. The third is on this site and
  // gets as far as rendering, where it fails because it is no PDF.
  for (const [source, message] of [
    ['blob:x', 'Missing document URL.'],
    ['//evil.test/a.pdf', 'Document must be on this site.'],
    ['/icon.svg', 'Could not render this PDF. Use Save PDF or Open in browser.'],
  ] as const) {
    await page.goto(`/pdf-viewer.html?src=${source}`);
    await expect(page.getByRole('status')).toHaveText(message);
  }
});
