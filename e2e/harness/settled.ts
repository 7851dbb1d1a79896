import type { Page } from '@playwright/test';

/** Waits until the page shows something and nothing on it is still loading. */
export async function settled(page: Page): Promise<void> {
  await page.waitForFunction(async () => {
    const isQuiet = () =>
      document.body.innerText.trim() !== '' &&
      ![...document.querySelectorAll('[aria-busy="true"]')].some((element) => element.checkVisibility());
    // A section's code and then its data load in turn, with a frame between them in which nothing is busy.
    for (let frame = 0; frame < 3; frame += 1) {
      if (!isQuiet()) return false;
      await new Promise(requestAnimationFrame);
    }
    return true;
  });
}
