/*
 * Fakes a paste with a clipboard event made in the page, so the system clipboard is not involved.
 */
import type { Locator } from '@playwright/test';

export function paste(box: Locator, text: string): Promise<void> {
  return box.evaluate((input, pasted) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/plain', pasted);
    input.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
  }, text);
}
