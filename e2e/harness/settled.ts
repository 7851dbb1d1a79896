import type { Page } from '@playwright/test';

/** A section's code and then its data load in turn, with a frame between them in which nothing is busy. */
const QUIET_FRAMES = 3;

interface Quiet {
  frames: number;
  needed: number;
}

/** Runs in the page. It must not be async: a promise would count as true at once. */
export function staysQuiet(quiet: Quiet): boolean {
  const busy = [...document.querySelectorAll('[aria-busy="true"]:not([inert] *)')];
  const isBusy = busy.some((element) => element.checkVisibility());
  quiet.frames = isBusy || !document.querySelector('body')?.innerText.trim() ? 0 : quiet.frames + 1;
  return quiet.frames >= quiet.needed;
}

/** Waits until the page shows something and nothing on it is still loading. What opened a dialog is busy until it closes. */
export async function settled(page: Page): Promise<void> {
  await page.waitForFunction(staysQuiet, { frames: 0, needed: QUIET_FRAMES });
}
