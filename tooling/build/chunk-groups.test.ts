/*
 * Checks how modules are shared out among chunks and how sections are read from page sources. The
 * chunk tests run `nameChunks` on a small made-up import graph and compare what a view would load,
 * not the chunk names.
 */
import path from 'node:path';
import { normalizePath } from 'vite';
import { expect, test } from 'vitest';
import { nameChunks, type View } from './chunk-groups.ts';
import { filesOfPage, readSections } from './declared-sections.ts';
import { PAGES_ROOT } from './pages.ts';

const own = (file: string) => normalizePath(path.join(PAGES_ROOT, file));

/**
 * `frame` is the root of the shell, so `button` belongs to the shell chunk whichever views import
 * it.
 */
const IMPORTS: Record<string, string[]> = {
  frame: ['button'],
  [own('farm/list')]: ['button', 'map', 'money', own('farm/rules')],
  [own('farm/trash')]: ['calendar', own('farm/rules')],
  [own('hotel/list')]: ['button', 'calendar', 'floor-plan', 'money'],
};

const viewOf = (file: string): View => ({ name: file, roots: [own(file)], isMain: file.endsWith('list') });

/** Every module in the chunks that hold something which the view imports. */
function modulesLoadedBy(view: string, files: string[]): string[] {
  const names = nameChunks({ shell: ['frame'] }, files.map(viewOf), (id) => IMPORTS[id] ?? []);
  // Direct imports are enough, because no module that a view imports here has imports of its own.
  const chunks = new Set([own(view), ...(IMPORTS[own(view)] ?? [])].map((id) => names.get(id)));
  // Sorted, since the order of `names` depends on which views were given.
  return [...names.keys()].filter((id) => chunks.has(names.get(id))).toSorted();
}

test('a main list loads the same modules whatever other pages and sections import', () => {
  const alone = modulesLoadedBy('farm/list', ['farm/list']);
  expect(modulesLoadedBy('farm/list', ['farm/list', 'farm/trash', 'hotel/list'])).toEqual(alone);
});

// `farm/rules` serves the list and the trash, so it goes to `farm/list-base`, apart from the
// list's own chunk.
test('a section that borrows from a main list does not load that list', () => {
  expect(modulesLoadedBy('farm/trash', ['farm/list', 'farm/trash'])).not.toContain(own('farm/list'));
});

test('sections are read from a declaration, with the children that share their view', () => {
  const source = `const COUNTS = ['/counts'];
  start({ sections: [
    { id: 'stock', aliases: ['items'], isMainList: true, firstReads: ['/items'], view: () => import('./stock.tsx'),
      children: [{ id: 'low' }, { id: 'counts', firstReads: COUNTS, view: async () => pick(await import('./counts.tsx')) }] },
    { id: computed(), view: () => import('./other.tsx') },
  ] });`;
  // `low` has no view, so its name joins its parent's. The section with a computed id is left out.
  expect(readSections('main.ts', source)).toEqual([
    { names: ['stock', 'items', 'low'], view: './stock.tsx', reads: ['/items'], isMainList: true },
    { names: ['counts'], view: './counts.tsx', reads: ['/counts'] },
  ]);
});

test('a page inside another page keeps its sections to itself', () => {
  // The inner page's folder lies within the outer one's, so a plain prefix match would give its
  // script to both.
  const pages = [{ file: 'solvane/index.html' }, { file: 'solvane/sms/index.html' }];
  const files = [own('solvane/main.ts'), own('solvane/sms/main.ts')];
  expect(pages.map((page) => filesOfPage(page, pages, files))).toEqual([[files[0]], [files[1]]]);
});
