import { existsSync } from 'node:fs';
import path from 'node:path';
import { build, type Plugin } from 'vite';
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

export function fixedAddressScripts(constants: BuildConstants): Plugin {
  const scripts = Object.entries(FIXED_ADDRESSES).filter(([, source]) => existsSync(path.join(PROJECT_ROOT, source)));
  return {
    name: 'vexla:fixed-address-scripts',
    async generateBundle() {
      for (const [fileName, source] of scripts) {
        this.emitFile({ type: 'asset', fileName, source: await bundleClassicScript(source, constants) });
      }
    },
  };
}
