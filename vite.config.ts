/*
 * Configures Vite to build a site of many pages into `dist/web`. The list of pages steers the
 * rest: it goes into the constants, the first view and the entry points of the build, so a page
 * filtered out at the top is missing from all three.
 */
import path from 'node:path';
import { defineConfig, loadEnv } from 'vite';
import { fixedAddressScripts } from './tooling/build/classic-scripts.ts';
import { buildConstants } from './tooling/build/constants.ts';
import { firstView } from './tooling/build/first-view.ts';
import { pageHead } from './tooling/build/page-head.ts';
import { findPages, PAGES_ROOT, PROJECT_ROOT } from './tooling/build/pages.ts';

export default defineConfig(({ mode }) => {
  // The kit's showcase is for developers: only `--mode release` leaves it out.
  const pages = findPages().filter((page) => mode !== 'release' || !page.address.startsWith('/kit/'));
  // `loadEnv` passes on only the variables that begin with `VEXLA_`, so other settings of the
  // machine do not get into the constants this way.
  const constants = buildConstants(pages, loadEnv(mode, PROJECT_ROOT, 'VEXLA_'));

  return {
    appType: 'mpa',
    root: PAGES_ROOT,
    publicDir: path.join(PROJECT_ROOT, 'web/public'),
    cacheDir: path.join(PROJECT_ROOT, 'node_modules/.vite'),
    logLevel: 'warn',
    define: constants,
    plugins: [pageHead(constants), firstView(pages), fixedAddressScripts(constants)],
    build: {
      outDir: path.join(PROJECT_ROOT, 'dist/web'),
      emptyOutDir: true,
      modulePreload: { polyfill: false },
      reportCompressedSize: false,
      chunkSizeWarningLimit: 2000,
      assetsInlineLimit: 0,
      rolldownOptions: {
        input: pages.map((page) => path.join(PAGES_ROOT, page.file)),
        checks: { pluginTimings: false },
      },
    },
  };
});
