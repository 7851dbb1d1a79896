import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import path from 'node:path';
import { normalizePath, type Rolldown } from 'vite';
import { COMMON_CHUNKS } from './common-chunks.ts';
import { isMainSection, modulesOf, type SectionsOf } from './declared-sections.ts';
import { joinPieces } from './join-pieces.ts';
import { type Page, PAGES_ROOT, PROJECT_ROOT } from './pages.ts';

export type ChunkGroups = (pages: Page[], sectionsOf: SectionsOf) => Rolldown.CodeSplittingGroup[];

type ModuleInfo = Pick<Rolldown.ModuleInfo, 'importedIds' | 'code'>;

type ImportsOf = (id: string) => readonly string[];

/** A page's own script, or one of its sections. */
export interface View {
  name: string;
  roots: string[];
  isMain: boolean;
}

/** Vite adds it to every page, though it is empty here. */
const PRELOAD_POLYFILL = '\0vite/modulepreload-polyfill.js';

/** The modules that load with the given ones: their imports, and those modules' imports. */
function loadedWith(roots: string[], importsOf: ImportsOf): Set<string> {
  const modules = new Set(roots);
  for (const id of modules) for (const imported of importsOf(id)) modules.add(imported);
  return modules;
}

const digestOf = (text: string) => createHash('sha256').update(text).digest('hex').slice(0, 8);

/**
 * The main views that need a module decide its chunk, so each of them loads nothing but what it imports, in few files.
 * The other views count only for a module that no main view needs.
 */
function chunkFor(id: string, users: View[]): string {
  const main = users.filter((view) => view.isMain);
  const names = (main.length > 0 ? main : users).map((view) => view.name);
  const suffix = names.length > 1 ? `-${digestOf(names.join())}` : '';
  // Another page may load a shared piece later, and must not run this page's code by doing so.
  if (!id.startsWith(normalizePath(PAGES_ROOT))) return `pieces-${suffix ? suffix.slice(1) : names[0]}`;
  // Nor does a section that borrows from a main one need all of it.
  return `${names[0]}${suffix}${names.length < users.length ? '-base' : ''}`;
}

/** A module's imports are needed by at least the same views, so the chunks never import in a circle. */
export function nameChunks(common: Record<string, string[]>, views: View[], importsOf: ImportsOf): Map<string, string> {
  const names = new Map<string, string>();
  for (const [name, roots] of Object.entries(common)) {
    for (const id of loadedWith(roots, importsOf)) if (!names.has(id)) names.set(id, name);
  }

  const users = new Map<string, View[]>();
  for (const view of views) {
    for (const id of loadedWith(view.roots, importsOf)) {
      if (!names.has(id)) users.set(id, [...(users.get(id) ?? []), view]);
    }
  }
  for (const [id, itsUsers] of users) names.set(id, chunkFor(id, itsUsers));
  return names;
}

/** `nameChunks`, with the smallest shared pieces in fewer chunks. */
function nameFewChunks(common: Record<string, string[]>, views: View[], infoOf: (id: string) => ModuleInfo) {
  const importsOf = (id: string) => infoOf(id).importedIds;
  const names = nameChunks(common, views, importsOf);
  const chunks = new Map(
    [...new Set(names.values())].map((name) => [
      name,
      { name, size: 0, views: new Set<string>(), others: new Set<string>(), imports: new Set<string>() },
    ]),
  );
  for (const [id, name] of names) {
    const chunk = chunks.get(name);
    if (!chunk) continue;
    chunk.size += infoOf(id).code?.length ?? 0;
    for (const imported of importsOf(id)) {
      const its = names.get(imported);
      if (its && its !== name) chunk.imports.add(its);
    }
  }
  for (const { name, roots, isMain } of views) {
    for (const id of loadedWith(roots, importsOf)) {
      chunks.get(names.get(id) ?? '')?.[isMain ? 'views' : 'others'].add(name);
    }
  }
  const pageOf = new Map([...names].map(([id, name]) => [name, path.relative(PAGES_ROOT, id).split(path.sep)[0]]));
  const pageNames = new Set(views.filter(({ roots }) => roots.length === 1).map(({ name }) => name));
  const joins = joinPieces([...chunks.values()], (name) => {
    if (name.startsWith('pieces-')) return 'pieces';
    // The sections of one page may join too, but never what runs a page, nor what many pages share.
    return pageNames.has(name) || name in common ? undefined : pageOf.get(name);
  });
  for (const [id, name] of names) names.set(id, joins.get(name) ?? name);
  return names;
}

function locate(source: string): string {
  const file = path.join(PROJECT_ROOT, 'web', source);
  if (!existsSync(file)) throw new Error(`tooling/build/common-chunks.ts names ${source}, which is gone.`);
  return normalizePath(file);
}

function commonRoots(): Record<string, string[]> {
  const roots = Object.fromEntries(Object.entries(COMMON_CHUNKS).map(([name, files]) => [name, files.map(locate)]));
  roots.shell?.push(PRELOAD_POLYFILL);
  return roots;
}

function viewsOf(page: Page, sectionsOf: SectionsOf): View[] {
  const name = path.dirname(page.file).replaceAll('/', '-');
  const entry = normalizePath(path.join(PAGES_ROOT, page.file));
  const declared = sectionsOf(page);
  const ids = declared.map((section) => section.names[0]?.replaceAll(/\W/g, '-') || 'first');
  // Each mode may have an overview, and two views of one name would share a chunk.
  const uniqueIds = ids.map((id, place) => (ids.indexOf(id) === place ? id : `${id}-${place}`));
  const sections = declared.map((section, place) => ({
    name: `${name}-${uniqueIds[place]}`,
    roots: [entry, ...modulesOf(section)],
    isMain: isMainSection(section),
  }));
  return [{ name, roots: [entry], isMain: true }, ...sections];
}

/** On a slow network a request costs as much as 30 kB, so modules travel in as few chunks as keeps the pages apart. */
export const moduleChunkGroups: ChunkGroups = (pages, sectionsOf) => {
  let names: Map<string, string> | undefined;
  return [
    {
      name(id, graph) {
        names ??= nameFewChunks(
          commonRoots(),
          pages.flatMap((page) => viewsOf(page, sectionsOf)),
          (importer) => graph.getModuleInfo(importer) ?? { importedIds: [], code: null },
        );
        return names.get(id) ?? null;
      },
      includeDependenciesRecursively: false,
    },
  ];
};

/** A public page is built alone, so all that it starts with is one chunk. */
export const publicChunkGroups: ChunkGroups = () => [{ name: 'page', tags: ['$initial'] }];
