import path from 'node:path';
import { gzipSync } from 'node:zlib';
import { type HtmlTagDescriptor, normalizePath, type Plugin, type Rolldown } from 'vite';
import { type Page, PAGES_ROOT } from './pages.ts';

/** Gzipped bytes of script and style that a page may need before it shows its first view. */
const MODULE_PAGE_BUDGET = 150_000;
const PUBLIC_PAGE_BUDGET = 50_000;
const MOST_REQUESTS = 12;

export interface FirstViewSize {
  page: Page;
  bytes: number;
  requests: number;
}

const budgetOf = (page: Page) => (page.signedIn ? MODULE_PAGE_BUDGET : PUBLIC_PAGE_BUDGET);

export function isOverBudget({ page, bytes, requests }: FirstViewSize): boolean {
  return bytes > budgetOf(page) || requests > MOST_REQUESTS;
}

export function describeSize({ page, bytes, requests }: FirstViewSize): string {
  const weight = `${(bytes / 1000).toFixed(1)} of ${budgetOf(page) / 1000} kB`;
  return `${page.address.padEnd(32)} ${weight.padStart(16)}, ${requests} of ${MOST_REQUESTS} requests`;
}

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

/** Starts each page's first section downloading with the page itself, and reports what the first view weighs. */
export function firstView(pages: Page[], onMeasured: (size: FirstViewSize) => void): Plugin {
  return {
    name: 'vexla:first-view',
    transformIndexHtml: {
      order: 'post',
      handler(_html, { filename, bundle, chunk }) {
        const page = pages.find(({ file }) => path.join(PAGES_ROOT, file) === path.normalize(filename));
        if (!page || !bundle) return [];
        const entryFiles = filesNeededBy(chunk?.facadeModuleId ?? filename, bundle);
        const viewFiles = filesNeededBy(page.firstView && normalizePath(page.firstView), bundle).difference(entryFiles);
        const files = [...entryFiles, ...viewFiles];
        const bytes = files.reduce((sum, name) => sum + gzippedSize(bundle[name]), 0);
        onMeasured({ page, bytes, requests: files.length });
        return [...viewFiles].map(preloadTag);
      },
    },
  };
}
