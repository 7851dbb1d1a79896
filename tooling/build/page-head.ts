import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { HtmlTagDescriptor, Plugin } from 'vite';
import { browserCheck } from './browser-floor.ts';
import { bundleClassicScript, polyfills } from './classic-scripts.ts';
import type { BuildConstants } from './constants.ts';
import { PROJECT_ROOT } from './pages.ts';

/** Smaller than the request that would fetch it. */
const APP_ICON = readFileSync(path.join(PROJECT_ROOT, 'web/public/icon.svg'), 'utf8').trim();

const SHARED_TAGS: HtmlTagDescriptor[] = [
  { tag: 'meta', attrs: { charset: 'utf-8' } },
  { tag: 'meta', attrs: { name: 'viewport', content: 'width=device-width, initial-scale=1, viewport-fit=cover' } },
  {
    tag: 'link',
    attrs: { rel: 'icon', href: `data:image/svg+xml,${encodeURIComponent(APP_ICON)}`, type: 'image/svg+xml' },
  },
];

/** For every page that is not an installable product of its own. */
const BUSINESS_MANIFEST: HtmlTagDescriptor = { tag: 'link', attrs: { rel: 'manifest', href: '/manifest.webmanifest' } };

/** Gives every page the same head, ending in the one script that runs before the first paint. */
export function pageHead(constants: BuildConstants): Plugin {
  let headScript: Promise<string> | undefined;
  return {
    name: 'vexla:page-head',
    async transformIndexHtml(html) {
      headScript ??= bundleClassicScript('web/shell/head-script.ts', constants);
      const manifest = html.includes('rel="manifest"') ? [] : [BUSINESS_MANIFEST];
      const check = { tag: 'script', children: browserCheck((await polyfills()).address) };
      return [...SHARED_TAGS, ...manifest, check, { tag: 'script', children: await headScript }];
    },
  };
}
