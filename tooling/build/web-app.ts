import { cpSync, rmSync } from 'node:fs';
import path from 'node:path';
import { build, type InlineConfig, loadEnv } from 'vite';
import { BROWSER_FLOOR } from './browser-floor.ts';
import { type ChunkGroups, moduleChunkGroups, publicChunkGroups } from './chunk-groups.ts';
import { writeFixedAddressScripts } from './classic-scripts.ts';
import { colourFallbacks } from './colour-fallbacks.ts';
import { type BuildConstants, buildConstants } from './constants.ts';
import { declaredSections } from './declared-sections.ts';
import { firstView, type FirstViewSize, isOverBudget, describeSize } from './first-view.ts';
import { copyGlobeLibrary } from './globe-library.ts';
import { iconImports } from './icon-imports.ts';
import { joinRuntime } from './join-runtime.ts';
import { pageHead } from './page-head.ts';
import { findPages, type Page, PAGES_ROOT, PROJECT_ROOT } from './pages.ts';

const WEB_DIR = path.join(PROJECT_ROOT, 'dist/web');
const PUBLIC_DIR = path.join(PROJECT_ROOT, 'web/public');

const isKit = ({ address }: Pick<Page, 'address'>) => address.startsWith('/kit/');

/** The settings that a page is built with, and no others. */
export function constantsFor(pages: Page[]): BuildConstants {
  return buildConstants(pages, loadEnv('production', PROJECT_ROOT, 'VEXLA_'));
}

/** What the build and the hot-reloading server have in common. */
export function pagesConfig(constants = constantsFor(findPages())): InlineConfig {
  return {
    configFile: false,
    appType: 'mpa',
    root: PAGES_ROOT,
    publicDir: PUBLIC_DIR,
    cacheDir: path.join(PROJECT_ROOT, 'node_modules/.vite'),
    logLevel: 'warn',
    define: constants,
    css: { postcss: { plugins: [colourFallbacks] } },
    plugins: [pageHead(constants), iconImports()],
  };
}

/** The menus are asked for while the page is being drawn, and a link beside their import costs a slow device 15 ms. */
const preloadsFor = (file: string, files: string[]) => (file.startsWith('assets/menus-') ? [] : files);

async function bundle(pages: Page[], chunkGroups: ChunkGroups, shared: InlineConfig) {
  const sizes: FirstViewSize[] = [];
  const sections = declaredSections(pages);
  const groups = chunkGroups(pages, sections.of);
  await build({
    ...shared,
    plugins: [
      shared.plugins,
      sections.plugin,
      joinRuntime(),
      firstView(pages, sections.of, (size) => sizes.push(size)),
    ],
    build: {
      target: BROWSER_FLOOR,
      outDir: WEB_DIR,
      emptyOutDir: false,
      copyPublicDir: false,
      modulePreload: { polyfill: false, resolveDependencies: preloadsFor },
      reportCompressedSize: false,
      chunkSizeWarningLimit: 2000,
      assetsInlineLimit: 0,
      rolldownOptions: {
        input: pages.map((page) => path.join(PAGES_ROOT, page.file)),
        checks: { pluginTimings: false },
        output: { codeSplitting: { groups } },
      },
    },
  });
  return sizes;
}

/**
 * Builds the pages into `dist/web`. Module pages are bundled together, so that they share their chunks. Each public
 * page is bundled alone, so that it carries nothing but what it uses. The kit's showcase is built only on request.
 */
export async function buildWebApp({ withKit = false } = {}): Promise<FirstViewSize[]> {
  const pages = findPages().filter((page) => withKit || !isKit(page));
  const constants = constantsFor(pages);
  const shared = pagesConfig(constants);
  const modulePages = pages.filter((page) => page.signedIn && !isKit(page));
  const otherPages = pages.filter((page) => !modulePages.includes(page));

  rmSync(WEB_DIR, { recursive: true, force: true });
  cpSync(PUBLIC_DIR, WEB_DIR, { recursive: true });
  const globeCopied = copyGlobeLibrary(WEB_DIR);
  const bundles = await Promise.all([
    bundle(modulePages, moduleChunkGroups, shared),
    ...otherPages.map((page) => bundle([page], publicChunkGroups, shared)),
  ]);
  await globeCopied;
  await writeFixedAddressScripts(WEB_DIR, constants);

  const sizes = bundles.flat().filter((size) => !isKit(size));
  const overruns = sizes.filter(isOverBudget).map(describeSize);
  if (overruns.length > 0) throw new Error(`Over the first-view budget:\n${overruns.join('\n')}`);
  return sizes;
}
