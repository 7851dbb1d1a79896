import { createServer } from 'vite';
import { startServer } from '#server/start-server.ts';
import { pagesConfig } from './build/web-app.ts';
import { announce, readSettings, stopWithMessage } from './local-run.ts';

/** The pages with hot reload, in front of the local server. */
async function develop(): Promise<void> {
  const settings = readSettings();
  const server = await startServer({ ...settings, port: 0 });
  const pages = await createServer({
    ...pagesConfig(),
    // The scan for dependencies does not read tsconfig.json.
    optimizeDeps: { rolldownOptions: { transform: { jsx: { importSource: 'preact' } } } },
    server: { host: '127.0.0.1', port: settings.port, strictPort: true, proxy: { '/api/': server.url } },
  });
  await pages.listen();
  announce(`http://127.0.0.1:${pages.config.server.port}`, server, settings);
}

await develop().catch(stopWithMessage);
