import path from 'node:path';
import { gzipSync } from 'node:zlib';
import type { HtmlTagDescriptor, Plugin, Rolldown } from 'vite';
import { type Page, PAGES_ROOT } from './pages.ts';

/** Gzipped bytes of script and style that a page may need before it shows its first view. */
const MODULE_PAGE_BUDGET = 150_000;
const PUBLIC_PAGE_BUDGET = 50_000;
const MOST_REQUESTS = 12;

/** Every script and style sheet that must arrive before the given source module can run. */
function filesNeededBy(source: string | undefined, bundle: Rolldown.OutputBundle): Set<string> {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
  const owners = chunks.filter((chunk) => source && [chunk.facadeModuleId, ...chunk.moduleIds].includes(source));
  const files = new Set(owners.map((chunk) => chunk.fileName));
  for (const name of files) {
    const file = bundle[name];
    if (file?.type !== 'chunk') continue;
    for (const needed of [...file.imports, ...(file.viteMetadata?.importedCss ?? [])]) files.add(needed);
  }
  return files;
}

function gzippedSize(file: Rolldown.OutputBundle[string] | undefined): number {
  return file ? gzipSync(file.type === 'chunk' ? file.code : file.source).length : 0;
}

function preloadTag(file: string): HtmlTagDescriptor {
  const kind = file.endsWith('.css') ? { rel: 'preload', as: 'style' } : { rel: 'modulepreload' };
  return { tag: 'link', attrs: { ...kind, crossorigin: true, href: `/${file}` }, injectTo: 'head' };
}

/** Starts each page's first section downloading with the page itself, and holds the page to its size budget. */
export function firstView(pages: Page[]): Plugin {
  const sizes: string[] = [];
  const overruns: string[] = [];

  function measure(page: Page, files: Set<string>, bundle: Rolldown.OutputBundle) {
    const bytes = [...files].reduce((sum, name) => sum + gzippedSize(bundle[name]), 0);
    const budget = page.signedIn ? MODULE_PAGE_BUDGET : PUBLIC_PAGE_BUDGET;
    const line = `${page.address.padEnd(36)} ${(bytes / 1000).toFixed(1)} of ${budget / 1000} kB, ${files.size} files`;
    sizes.push(line);
    if (page.address !== '/kit/' && (bytes > budget || files.size > MOST_REQUESTS)) overruns.push(line);
  }

  return {
    name: 'vexla:first-view',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(_html, { filename, bundle }) {
        const page = pages.find(({ file }) => path.join(PAGES_ROOT, file) === path.normalize(filename));
        if (!page || !bundle) return [];
        const entryFiles = filesNeededBy(filename, bundle);
        const viewFiles = filesNeededBy(page.firstView, bundle).difference(entryFiles);
        measure(page, entryFiles.union(viewFiles), bundle);
        return [...viewFiles].map(preloadTag);
      },
    },
    writeBundle() {
      if (process.env.VEXLA_SHOW_SIZES) console.log(sizes.toSorted().join('\n'));
      if (overruns.length > 0) this.warn(`Over the first-view budget:\n${overruns.join('\n')}`);
    },
  };
}
