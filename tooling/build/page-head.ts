import type { HtmlTagDescriptor, Plugin } from 'vite';
import { bundleClassicScript } from './classic-scripts.ts';
import type { BuildConstants } from './constants.ts';

const SHARED_TAGS: HtmlTagDescriptor[] = [
  { tag: 'meta', attrs: { charset: 'utf-8' } },
  { tag: 'meta', attrs: { name: 'viewport', content: 'width=device-width, initial-scale=1, viewport-fit=cover' } },
  { tag: 'link', attrs: { rel: 'icon', href: '/icon.svg', type: 'image/svg+xml' } },
];

/** Gives every page the same head, ending in the one script that runs before the first paint. */
export function pageHead(constants: BuildConstants): Plugin {
  let headScript: Promise<string> | undefined;
  return {
    name: 'vexla:page-head',
    async transformIndexHtml() {
      headScript ??= bundleClassicScript('web/shell/head-script.ts', constants);
      return [...SHARED_TAGS, { tag: 'script', children: await headScript }];
    },
  };
}
