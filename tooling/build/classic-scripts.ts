import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import path from 'node:path';
import { build, type Plugin, type Rolldown } from 'vite';
import type { BuildConstants } from './constants.ts';
import { PROJECT_ROOT } from './pages.ts';

/** Scripts that others find by address, so their names carry no hash. */
const FIXED_ADDRESSES: Record<string, string> = {
  'sw.js': 'web/service-worker/sw.ts',
  'careers/embed.js': 'web/pages/careers/embed/embed.ts',
};

/** Bundles a source file and its imports into one self-contained classic script. */
export async function bundleClassicScript(source: string, define: BuildConstants): Promise<string> {
  const result = await build({
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    define,
    build: { write: false, lib: { entry: path.join(PROJECT_ROOT, source), formats: ['iife'], name: 'vexla' } },
  });
  const [bundle] = [result].flat();
  if (!bundle || !('output' in bundle)) throw new Error(`${source} produced no script.`);
  return bundle.output[0].code.trim();
}

/** Differs whenever a built file does, which is what makes a browser take a new service worker. */
function buildId(bundle: Rolldown.OutputBundle): string {
  const hash = createHash('sha256');
  for (const [name, file] of Object.entries(bundle).toSorted(([first], [second]) => first.localeCompare(second))) {
    hash.update(name).update(file.type === 'chunk' ? file.code : file.source);
  }
  return hash.digest('hex').slice(0, 12);
}

export function fixedAddressScripts(constants: BuildConstants): Plugin {
  const scripts = Object.entries(FIXED_ADDRESSES).filter(([, source]) => existsSync(path.join(PROJECT_ROOT, source)));
  return {
    name: 'vexla:fixed-address-scripts',
    generateBundle: {
      // Last, so that the pages are in the bundle too.
      order: 'post',
      async handler(_options, bundle) {
        const define = { ...constants, __BUILD_ID__: JSON.stringify(buildId(bundle)) };
        for (const [fileName, source] of scripts) {
          this.emitFile({ type: 'asset', fileName, source: await bundleClassicScript(source, define) });
        }
      },
    },
  };
}
