import { expect, type Page, type Request } from '@playwright/test';
import type { Tour } from './sections.ts';
import { settled } from './settled.ts';

interface PageBridge {
  getFrontendContextSnapshot(): { actions: { fn: string }[] };
  navigateFrontend(link: { action: string }): unknown;
}

/** An action fetches its dialog's code and data before it shows anything, so until then nothing looks busy. */
function watchRequests(page: Page): () => Promise<void> {
  const unanswered = new Set<Request>();
  page.on('request', (request) => unanswered.add(request));
  page.on('requestfinished', (request) => unanswered.delete(request));
  page.on('requestfailed', (request) => unanswered.delete(request));
  // A request of a page that was left is never heard of again.
  page.on('domcontentloaded', () => unanswered.clear());
  page.on('response', (response) => {
    if (response.headers()['content-type']?.startsWith('text/event-stream')) unanswered.delete(response.request());
  });

  return async () => {
    await settled(page);
    while (unanswered.size > 0) {
      await expect.poll(() => [...unanswered].map((request) => request.url()), { intervals: [25] }).toEqual([]);
      await settled(page);
    }
  };
}

async function closeDialogs(page: Page): Promise<void> {
  await expect(async () => {
    await page.keyboard.press('Escape');
    await expect(page.getByRole('dialog')).toHaveCount(0, { timeout: 250 });
  }, 'Escape closes a dialog in which nothing was typed').toPass({ timeout: 15_000 });
}

/**
 * Gives a function to call on each section, since each mode of a page has actions of its own. It follows a link to
 * each of the tour's actions that it has not met yet, and yields the name of one that opens a dialog.
 */
export function linkableActionOpener(page: Page, tour: Tour): () => AsyncGenerator<string> {
  const quiet = watchRequests(page);
  const met = new Set<string>();

  return async function* openNewActions() {
    const bridge = await page.evaluateHandle((): PageBridge | undefined => Reflect.get(window, 'VexlaSearch'));
    const actions = await bridge.evaluate((search) => search?.getFrontendContextSnapshot().actions.map(({ fn }) => fn));

    for (const action of tour.share(actions ?? []).filter((name) => !met.has(name))) {
      met.add(action);
      // The page itself ignores a link to an action that is not linkable.
      await bridge.evaluate((search, name) => search?.navigateFrontend({ action: name }), action);
      await quiet();
      if ((await page.getByRole('dialog').count()) === 0) continue;
      yield action;
      await closeDialogs(page);
    }
  };
}
