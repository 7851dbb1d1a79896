import { writeFileSync } from 'node:fs';
import { builtinModules } from 'node:module';
import path from 'node:path';
import { build } from 'vite';
import { buildConstants, readPackageManifest } from './constants.ts';
import { PROJECT_ROOT } from './pages.ts';

export const DESKTOP_DIR = path.join(PROJECT_ROOT, 'dist/desktop');

/** Each is one CommonJS file: a sandboxed page-start script can load no other. */
const SCRIPTS = {
  'main.js': 'desktop/host/electron-main.ts',
  'page-start.js': 'desktop/host/electron-page-start.ts',
};

/** Builds the desktop shell, with its dependencies inside, as an application folder that Electron can start. */
export async function buildDesktopApp(serverUrl: string, outDir = DESKTOP_DIR): Promise<void> {
  const define = { ...buildConstants([], process.env), __SERVER_URL__: JSON.stringify(serverUrl) };
  for (const [fileName, source] of Object.entries(SCRIPTS)) {
    await build({
      configFile: false,
      logLevel: 'warn',
      publicDir: false,
      define,
      ssr: { noExternal: true },
      build: {
        ssr: path.join(PROJECT_ROOT, source),
        outDir,
        emptyOutDir: false,
        rolldownOptions: {
          external: ['electron', ...builtinModules],
          output: { format: 'cjs', entryFileNames: fileName },
        },
      },
    });
  }

  const { name, version, description } = readPackageManifest();
  const application = { name, version, description, productName: 'Vexla Business', author: 'Vexla', main: 'main.js' };
  writeFileSync(path.join(outDir, 'package.json'), JSON.stringify(application, null, 2));
}
