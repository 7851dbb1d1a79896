import { createHash } from 'node:crypto';
import { globSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { build } from 'vite';
import { BROWSER_FLOOR, workerCheck } from './browser-floor.ts';
import { colourFallbacks } from './colour-fallbacks.ts';
import type { BuildConstants } from './constants.ts';
import { PROJECT_ROOT } from './pages.ts';

/** Scripts that others find by address, so their names carry no hash. */
const FIXED_ADDRESSES: Record<string, string> = {
  'sw.js': 'web/service-worker/sw.ts',
  'mail/mail-sw.js': 'web/service-worker/mail-sw.ts',
  'careers/vexla-careers-embed.js': 'web/pages/careers/embed/embed.ts',
  'ads-manager/video-frame.js': 'web/pages/ads-manager/preview/video-frame.ts',
};

/** Bundles a source file and its imports into one self-contained classic script. */
export async function bundleClassicScript(source: string, define: BuildConstants): Promise<string> {
  const result = await build({
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    define,
    css: { postcss: { plugins: [colourFallbacks] } },
    build: {
      write: false,
      target: BROWSER_FLOOR,
      lib: { entry: path.join(PROJECT_ROOT, source), formats: ['iife'], name: 'vexla' },
    },
  });
  const [bundle] = [result].flat();
  if (!bundle || !('output' in bundle)) throw new Error(`${source} produced no script.`);
  return bundle.output[0].code.trim();
}

let bundledPolyfills: Promise<{ address: string; code: string }> | undefined;

export function polyfills() {
  bundledPolyfills ??= bundleClassicScript('web/core/polyfills.ts', {}).then((code) => {
    const hash = createHash('sha256').update(code).digest('hex').slice(0, 8);
    return { address: `/assets/polyfills-${hash}.js`, code };
  });
  return bundledPolyfills;
}

/** Differs whenever a built file does, which is what makes a browser take a new service worker. */
function buildId(webDir: string): string {
  const hash = createHash('sha256');
  // Each page names its hashed files, and each of those the ones that it loads.
  for (const page of globSync('**/*.html', { cwd: webDir }).toSorted())
    hash.update(readFileSync(path.join(webDir, page)));
  return hash.digest('hex').slice(0, 12);
}

export async function writeFixedAddressScripts(webDir: string, constants: BuildConstants): Promise<void> {
  const define = { ...constants, __BUILD_ID__: JSON.stringify(buildId(webDir)) };
  const polyfill = await polyfills();
  writeFileSync(path.join(webDir, polyfill.address), polyfill.code);
  for (const [address, source] of Object.entries(FIXED_ADDRESSES)) {
    const file = path.join(webDir, address);
    mkdirSync(path.dirname(file), { recursive: true });
    const prelude = address === 'sw.js' ? workerCheck(polyfill.address) : '';
    writeFileSync(file, prelude + (await bundleClassicScript(source, define)));
  }
}
