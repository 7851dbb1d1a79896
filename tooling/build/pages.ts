import { globSync, readFileSync } from 'node:fs';
import path from 'node:path';

export const PROJECT_ROOT = path.resolve(import.meta.dirname, '../..');
export const PAGES_ROOT = path.join(PROJECT_ROOT, 'web/pages');

export interface Page {
  /** As `/download/pos/`. */
  address: string;
  /** The HTML file, relative to the pages' root. */
  file: string;
  signedIn: boolean;
  /** Its people sign in apart from staff, on the page itself; `firstView` is what they see then. */
  isPortal: boolean;
  /** The module of the section that the page opens on, named by `data-first-view` on its root element. */
  firstView?: string;
}

function readPage(file: string): Page {
  const html = readFileSync(path.join(PAGES_ROOT, file), 'utf8');
  const firstView = /<html[^>]*\sdata-first-view="([^"]+)"/.exec(html)?.[1];
  return {
    address: `/${file.replace(/index\.html$/, '')}`,
    file,
    signedIn: /<html[^>]*\sdata-access="signed-in"/.test(html),
    isPortal: /<html[^>]*\sdata-access="portal"/.test(html),
    firstView: firstView && path.resolve(PAGES_ROOT, path.dirname(file), firstView),
  };
}

export function findPages(): Page[] {
  return globSync('**/*.html', { cwd: PAGES_ROOT })
    .map((file) => readPage(file.replaceAll(path.sep, '/')))
    .toSorted((first, second) => first.address.localeCompare(second.address));
}
