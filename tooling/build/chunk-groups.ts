import path from 'node:path';
import { normalizePath, type Rolldown } from 'vite';
import { type Page, PAGES_ROOT } from './pages.ts';

type ModuleGraph = Pick<Rolldown.ChunkingContext, 'getModuleInfo'>;

/** The modules that load with the given ones: their imports, and those modules' imports. */
function loadedWith(roots: string[], graph: ModuleGraph): Set<string> {
  const modules = new Set(roots.map(normalizePath));
  for (const id of modules) for (const imported of graph.getModuleInfo(id)?.importedIds ?? []) modules.add(imported);
  return modules;
}

function nameChunks(pages: Page[], graph: ModuleGraph): Map<string, string> {
  const firstViews = pages.map((page) => ({
    name: path.dirname(page.file).replaceAll('/', '-'),
    modules: loadedWith([path.join(PAGES_ROOT, page.file), ...(page.firstView ? [page.firstView] : [])], graph),
  }));
  const names = new Map<string, string>();

  for (const id of new Set(firstViews.flatMap(({ modules }) => [...modules]))) {
    const users = firstViews.filter(({ modules }) => modules.has(id));
    const isPagesOwn = id.startsWith(normalizePath(PAGES_ROOT));
    if (users.length === pages.length) names.set(id, 'shell');
    else if (users.length > 1) names.set(id, 'kit');
    // Other pages may load a shared piece later, and must not start this page by doing so.
    else names.set(id, `${users[0]?.name}${isPagesOwn ? '' : '-pieces'}`);
  }
  return names;
}

/**
 * Packs what the module pages need for their first views into four chunks a page, since on a slow network each
 * request costs more than a few spare kilobytes: what all need, what several need, and the page's own in two parts.
 * A module's imports are needed by at least the same pages, so the chunks never import in a circle.
 */
export function moduleChunkGroups(pages: Page[]): Rolldown.CodeSplittingGroup[] {
  let names: Map<string, string> | undefined;
  return [
    {
      name: (id, graph) => (names ??= nameChunks(pages, graph)).get(id) ?? null,
      includeDependenciesRecursively: false,
    },
    { name: 'icons', test: /lucide-preact/, minShareCount: 2, includeDependenciesRecursively: false },
  ];
}

/** A public page is built alone, so all that it starts with is one chunk. */
export const PUBLIC_CHUNK_GROUPS: Rolldown.CodeSplittingGroup[] = [{ name: 'page', tags: ['$initial'] }];
