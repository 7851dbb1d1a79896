import type { Page } from '@playwright/test';
import { findPages } from '#tooling/build/pages.ts';
import { settled } from './settled.ts';

interface Sidebar {
  searchableSections(): { id: string; hasView: boolean }[];
  selectSection(id: string): boolean;
}

export const MODULE_ADDRESSES = findPages()
  .filter((page) => page.signedIn && !page.address.startsWith('/kit/'))
  .map((page) => page.address);

/** Opens each section of the page in turn, and yields its id once it has settled. */
export async function* visitSections(page: Page): AsyncGenerator<string> {
  const sidebar = await page.evaluateHandle((): Sidebar | undefined => Reflect.get(window, 'VexlaSidebar'));
  const sections = await sidebar.evaluate((rail) => rail?.searchableSections().filter(({ hasView }) => hasView));
  if (!sections?.length) yield 'the page';

  for (const { id } of sections ?? []) {
    await sidebar.evaluate((rail, section) => rail?.selectSection(section), id);
    await settled(page);
    yield id;
  }
}
