import { globSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import { findPages, PAGES_ROOT } from '#tooling/build/pages.ts';
import { settled } from './settled.ts';

interface Sidebar {
  searchableSections(): { id: string; hasView: boolean }[];
  selectSection(id: string): boolean;
  modes(): string[];
  selectMode(id: string): Promise<void>;
}

/** One test's share of a page's sections and actions. A page's tours together visit each of them once. */
export interface Tour {
  address: string;
  /** For the test's title, as `/accounting/ (2 of 4)`. */
  name: string;
  /** Keeps this tour's share of a list. */
  share<Stop>(stops: Stop[]): Stop[];
}

const STOPS_A_TOUR = 20;

/** Tests are named before a browser runs, so the size is read from the source. A miscount only skews the shares. */
function estimateStops(folder: string): number {
  const sources = globSync(path.join(folder, '**/*.{ts,tsx}')).map((file) => readFileSync(file, 'utf8'));
  return sources.join('\n').match(/\bview: |\blinkable: true/g)?.length ?? 0;
}

function toursOf({ address, file }: { address: string; file: string }): Tour[] {
  const count = Math.ceil(estimateStops(path.join(PAGES_ROOT, path.dirname(file))) / STOPS_A_TOUR) || 1;
  return Array.from({ length: count }, (_, index) => ({
    address,
    name: count === 1 ? address : `${address} (${index + 1} of ${count})`,
    share: (stops) => stops.filter((_stop, position) => position % count === index),
  }));
}

export const MODULE_TOURS = findPages()
  .filter((page) => page.signedIn && !page.address.startsWith('/kit/'))
  .flatMap(toursOf);

const sidebarOf = (page: Page) => page.evaluateHandle((): Sidebar | undefined => Reflect.get(window, 'VexlaSidebar'));

/** Switches the open page to each of its modes in turn. A page without modes yields one empty name. */
async function* visitModes(page: Page): AsyncGenerator<string> {
  const sidebar = await sidebarOf(page);
  const modes = await sidebar.evaluate((rail) => rail?.modes());
  if (!modes?.length) yield '';

  for (const mode of modes ?? []) {
    await sidebar.evaluate((rail, id) => rail?.selectMode(id), mode);
    await settled(page);
    yield mode;
  }
}

/** Opens the page, then each of the tour's sections in every mode, and yields its id once it has settled. */
export async function* visitSections(page: Page, tour: Tour): AsyncGenerator<string> {
  await page.goto(tour.address);
  await settled(page);
  const sidebar = await sidebarOf(page);

  for await (const mode of visitModes(page)) {
    const sections = await sidebar.evaluate((rail) => rail?.searchableSections().filter(({ hasView }) => hasView));
    if (!sections?.length) yield 'the page';

    for (const { id } of tour.share(sections ?? [])) {
      await sidebar.evaluate((rail, section) => rail?.selectSection(section), id);
      await settled(page);
      yield mode ? `${mode}/${id}` : id;
    }
  }
}
