/*
 * Exercises the desktop bridge from a page of the started app: printing, saving and showing PDFs,
 * and opening files and addresses. The helper call runs a bridge method inside the page, and
 * computer.system records what the app then asked of the computer, so a test can compare the
 * answer with the files, printouts, titles and dialogs it led to. These records grow as a test
 * goes on, so their order and indexes matter.
 */
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import type { DesktopBridge } from '#contract/app/desktop-bridge.ts';
import { expect } from '#e2e/harness/test.ts';
import { type Computer, test } from './host/desktop-test.ts';

const RECEIPT = '<style>@page { size: A5 }</style><h1>Risiti 12</h1>';
const base64 = btoa('content');

/** Calls the bridge as a page would. A failure is answered as its message. */
function call(page: Page, member: keyof DesktopBridge, argument: unknown): Promise<unknown> {
  // The call is sent to the page as source text, in which JSON makes the argument a literal.
  // Playwright waits for the promise, so the caller gets its result.
  return page.evaluate(`VexlaDesktop.${member}(${JSON.stringify(argument)}).catch((error) => error.message)`);
}

async function openPage(computer: Computer): Promise<Page> {
  const { page } = await computer.start();
  await expect(page.getByLabel('Email or phone number')).toBeVisible();
  return page;
}

test('a document is printed, saved as a PDF of its own size, and shown in a window', async ({ computer }) => {
  const { system } = computer;
  const page = await openPage(computer);

  // Slash, colon and question mark each become a hyphen, and the ending is added.
  const savePath = path.join(system.paths.downloads, 'Invoice 12-2026- Shop-.pdf');
  expect(await call(page, 'savePdfFromHtml', { html: RECEIPT, fileName: 'Invoice 12/2026: Shop?' })).toEqual({
    savePath,
  });
  const pdf = readFileSync(savePath);
  // A5 is 420 by 595 points.
  expect(pdf.toString('latin1')).toMatch(/^%PDF.*\/MediaBox \[0 0 (419|420)[.\d]* 59\d/s);
  expect(system.opened).toEqual([savePath]);

  expect(await call(page, 'printHtml', { html: RECEIPT })).toEqual({ printed: true });
  expect(system.printed).toHaveLength(1);
  // The window count must be back to one before pages()[1] below can mean the PDF window.
  await expect.poll(() => page.context().pages().length).toBe(1);

  // The line break becomes a space, and the title stops at 160 characters: 7 for "Risiti " and 153
  // of the 200 that follow.
  await call(page, 'openPdfWindow', { base64: pdf.toString('base64'), fileName: `Risiti\n${'x'.repeat(200)}` });
  expect(system.windowTitles).toEqual([`Risiti ${'x'.repeat(153)}`]);
  await page.context().pages()[1]?.close();
  await expect.poll(() => readdirSync(system.paths.temp)).toEqual([]);
});

test('the system opens documents, pictures and secure addresses, and nothing that it could run', async ({
  computer,
}) => {
  const { system } = computer;
  const page = await openPage(computer);

  // A name without an ending is opened as a PDF, as the second entry in the record shows.
  for (const fileName of ['notes.txt', 'scan']) await call(page, 'openBytes', { base64, fileName });
  await call(page, 'openExternal', 'HTTPS://example.com/');
  // From here on the save dialog is answered with a cancel. The three names below are sent to it
  // instead of being opened, so the record of opened items does not grow.
  system.cancelsSaving = true;
  for (const fileName of ['invoice.pdf.exe', 'a.pdf/../../run.bat', 'page.html']) {
    expect(await call(page, 'openBytes', { base64, fileName })).toEqual({ canceled: true });
  }
  expect(await call(page, 'openExternal', 'file:///etc/passwd')).toContain('unsupported_url');
  expect(await call(page, 'savePdfBytes', {})).toContain('bytes_required');
  expect(await call(page, 'printHtml', null)).toContain('html_required');

  expect(system.opened).toEqual([
    expect.stringMatching(/doc-.*\.txt$/),
    expect.stringMatching(/\.pdf$/),
    'HTTPS://example.com/',
  ]);
  // The slashes become hyphens, which keeps the file in the downloads folder, and the last ending,
  // bat, sets the filter.
  expect(system.saveDialogs[1]).toEqual({
    title: 'Save file',
    defaultPath: path.join(system.paths.downloads, 'a.pdf-..-..-run.bat'),
    filters: [{ name: 'BAT', extensions: ['bat'] }],
  });
});

test('a frame inside the page cannot use the channels', async ({ computer }) => {
  const page = await openPage(computer);
  const attached = page.waitForEvent('framenavigated');
  await page.evaluate(() =>
    document.body.append(Object.assign(document.createElement('iframe'), { src: '/icon.svg' })),
  );

  const attempt = (await attached).evaluate(`hostInvoke('vexla:open-external', 'https://example.com/')`);
  // The frame is loaded from the page's own origin and is refused all the same. The message is
  // checked because a frame without hostInvoke would fail too, but with another error.
  await expect(attempt).rejects.toThrow('untrusted_sender');
  expect(computer.system.opened).toEqual([]);
});
