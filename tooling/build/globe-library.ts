import { createHash } from 'node:crypto';
import { cpSync, existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { build } from 'vite';
import { PROJECT_ROOT } from './pages.ts';

const ENGINE = path.join(PROJECT_ROOT, 'node_modules/@cesium/engine');
const ENTRY = path.join(PROJECT_ROOT, 'web/widgets/map/globe/engine.ts');

/** What the library fetches by address, under the names at which it looks. */
const FETCHED_FILES = {
  Workers: 'Build/Workers',
  'Assets/approximateTerrainHeights.json': 'Source/Assets/approximateTerrainHeights.json',
  'Assets/IAU2006_XYS': 'Source/Assets/IAU2006_XYS',
  'Assets/Images': 'Source/Assets/Images',
  'ThirdParty/draco_decoder.wasm': 'Source/ThirdParty/draco_decoder.wasm',
  'ThirdParty/basis_transcoder.wasm': 'Source/ThirdParty/basis_transcoder.wasm',
};

/**
 * Puts the 3D library at `/globe/`. It is some 1,300 modules, so it is bundled apart from the pages and only when it
 * has changed. No page names it, so nothing fetches it ahead.
 */
export async function copyGlobeLibrary(webDir: string): Promise<void> {
  const hash = createHash('sha256');
  for (const file of [path.join(ENGINE, 'package.json'), ENTRY, import.meta.filename]) hash.update(readFileSync(file));
  const bundled = path.join(PROJECT_ROOT, 'node_modules/.cache/globe', hash.digest('hex').slice(0, 12));
  if (!existsSync(path.join(bundled, 'engine.js'))) {
    await build({
      configFile: false,
      logLevel: 'error',
      publicDir: false,
      build: {
        outDir: bundled,
        modulePreload: false,
        reportCompressedSize: false,
        rolldownOptions: {
          input: ENTRY,
          preserveEntrySignatures: 'strict',
          output: { entryFileNames: 'engine.js', codeSplitting: false },
        },
      },
    });
  }
  const target = path.join(webDir, 'globe');
  cpSync(bundled, target, { recursive: true });
  for (const [name, source] of Object.entries(FETCHED_FILES)) {
    cpSync(path.join(ENGINE, source), path.join(target, name), { recursive: true });
  }
}
