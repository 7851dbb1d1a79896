import path from 'node:path';
import { createServer, type Plugin } from 'vite';
import { PORTAL_ADDRESS, PORTAL_ALIAS_PATH } from '#contract/microfinance/portal/borrower-portal.ts';
import { startServer } from '#server/start-server.ts';
import { copyGlobeLibrary } from './build/globe-library.ts';
import { PROJECT_ROOT } from './build/pages.ts';
import { pagesConfig } from './build/web-app.ts';
import { announce, readSettings, stopWithMessage } from './local-run.ts';

/** The borrower portal also answers under a lender's name, as it does on the local server. */
const lenderAliases: Plugin = {
  name: 'lender-aliases',
  configureServer({ middlewares }) {
    middlewares.use((request, _response, next) => {
      if (PORTAL_ALIAS_PATH.test(request.url?.split('?')[0] ?? '')) request.url = PORTAL_ADDRESS;
      next();
    });
  },
};

/** What the local server adds to the pages: the 3D library, which is bundled when a map first asks for it. */
const SERVED_DIR = path.join(PROJECT_ROOT, 'node_modules/.cache/dev-server');

const globeLibrary: Plugin = {
  name: 'globe-library',
  configureServer({ middlewares }) {
    let copied: Promise<void> | undefined;
    middlewares.use('/globe/', (_request, _response, next) => {
      copied ??= copyGlobeLibrary(SERVED_DIR);
      copied.then(() => next(), next);
    });
  },
};

/** The pages with hot reload, in front of the local server. */
async function develop(): Promise<void> {
  const settings = readSettings();
  const server = await startServer({ ...settings, port: 0, webDir: SERVED_DIR });
  const config = pagesConfig();
  const pages = await createServer({
    ...config,
    plugins: [lenderAliases, globeLibrary, config.plugins],
    // The scan for dependencies does not read tsconfig.json.
    optimizeDeps: { rolldownOptions: { transform: { jsx: { importSource: 'preact' } } } },
    server: {
      host: '127.0.0.1',
      port: settings.port,
      strictPort: true,
      proxy: { '/api/': server.url, '/media/': server.url, '/globe/': server.url },
    },
  });
  await pages.listen();
  announce(`http://127.0.0.1:${pages.config.server.port}`, server, settings);
}

await develop().catch(stopWithMessage);
