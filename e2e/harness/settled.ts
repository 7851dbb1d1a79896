import type { Page } from '@playwright/test';

/** A section's code and then its data load in turn, with a frame between them in which nothing is busy. */
const QUIET_FRAMES = 3;

/** Waits until the page shows something and nothing on it is still loading. What opened a dialog is busy until it closes. */
export async function settled(page: Page): Promise<void> {
  // The check must not be async: a promise would count as true at once.
  await page.waitForFunction(
    (quiet) => {
      const busy = [...document.querySelectorAll('[aria-busy="true"]:not([inert] *)')];
      const isBusy = busy.some((element) => element.checkVisibility());
      quiet.frames = isBusy || document.body.innerText.trim() === '' ? 0 : quiet.frames + 1;
      return quiet.frames >= quiet.needed;
    },
    { frames: 0, needed: QUIET_FRAMES },
  );
}
