import type { Page } from '@playwright/test';
import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { popupOf } from '#e2e/harness/controls.ts';

export const SHOWCASE = '/kit/?tab=documents';

/** A PNG of one red pixel. */
export const PIXEL =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8DwHwAFBQIAX8jx0gAAAABJRU5ErkJggg==';

/** The window that `act` opens, once the finished document has taken the loading page's place. */
export async function openedBy(page: Page, act: () => Promise<unknown>): Promise<Page> {
  const opened = await popupOf(page, act);
  // By class: finding a role among thousands of cells would cost more than the page itself.
  await opened.locator('.vexla-print-button').waitFor();
  return opened;
}

/** Each page's size in points, and its words without their spacing. */
export async function readPdf(bytes: Uint8Array) {
  const pdf = await getDocument({ data: new Uint8Array(bytes), stopAtErrors: true }).promise;
  const pages = await Promise.all(Array.from({ length: pdf.numPages }, (_, index) => pdf.getPage(index + 1)));
  return Promise.all(
    pages.map(async (page) => {
      const { items } = await page.getTextContent();
      const words = items.map((item) => ('str' in item ? item.str : '')).join('');
      return { size: page.view.slice(2), words: words.replaceAll(/\s/g, '') };
    }),
  );
}
