import { text } from 'node:stream/consumers';
import type { Locator } from '@playwright/test';

/** Clicks a button, and gives the name and the text of the file that it saves. */
export async function downloadFrom(button: Locator): Promise<{ name: string; text: string }> {
  const [download] = await Promise.all([button.page().waitForEvent('download'), button.click()]);
  return { name: download.suggestedFilename(), text: await text(await download.createReadStream()) };
}
