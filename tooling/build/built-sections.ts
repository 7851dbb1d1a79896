import { readFileSync } from 'node:fs';
import path from 'node:path';
import { SECTION_STARTS_ID, type SectionStarts } from '#contract/app/section-starts.ts';
import { isMainSection } from './declared-sections.ts';
import { sectionAddress } from './first-view.ts';
import { findPages, type Page } from './pages.ts';

export interface BuiltSection {
  address: string;
  isMain: boolean;
  /** A page's main list, which has tighter limits than a dashboard. */
  isMainList: boolean;
  reads: string[];
}

const STARTS = new RegExp(`id="${SECTION_STARTS_ID}">(.+?)</script>`);

function sectionsOf(page: Page, webDir: string): BuiltSection[] {
  const table = STARTS.exec(readFileSync(path.join(webDir, page.file), 'utf8'))?.[1];
  const { sections }: Pick<SectionStarts, 'sections'> = table ? JSON.parse(table) : { sections: [] };
  // Two modes may each have a section of one name. An address leads to the first.
  const reachable = sections.filter(
    (section) => sections.find(({ names }) => names[0] === section.names[0]) === section,
  );
  const declared = reachable.map((section) => ({
    address: sectionAddress(page, section),
    isMain: isMainSection(section),
    isMainList: section.isMainList === true,
    reads: section.reads,
  }));
  return page.firstView
    ? declared
    : [{ address: page.address, isMain: true, isMainList: false, reads: [] }, ...declared];
}

/** The sections of the module pages, as the build found them. */
export function builtSections(webDir: string): BuiltSection[] {
  return findPages()
    .filter((page) => page.signedIn && !page.address.startsWith('/kit/'))
    .flatMap((page) => sectionsOf(page, webDir));
}
