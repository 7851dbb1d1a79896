import { buffer } from 'node:stream/consumers';
import type { Locator, Page } from '@playwright/test';

/** The file that `act` saves. */
export async function downloadedBy(page: Page, act: () => Promise<unknown>): Promise<{ name: string; bytes: Buffer }> {
  const [download] = await Promise.all([page.waitForEvent('download'), act()]);
  return { name: download.suggestedFilename(), bytes: await buffer(await download.createReadStream()) };
}

/** Clicks a button, and gives the name and the text of the file that it saves. */
export async function downloadFrom(button: Locator): Promise<{ name: string; text: string }> {
  const { name, bytes } = await downloadedBy(button.page(), () => button.click());
  return { name, text: new TextDecoder().decode(bytes) };
}

export async function downloadedText(page: Page, act: () => Promise<unknown>): Promise<string> {
  return (await downloadedBy(page, act)).bytes.toString();
}
