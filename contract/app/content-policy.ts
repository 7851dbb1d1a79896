import { createHash } from 'node:crypto';
import { type Deployment, EMBEDDED_MAP_URL } from './deployment.ts';

/** Origins of the configured outside services. */
export interface TrustedOrigins {
  scripts: readonly string[];
  frames: readonly string[];
  /** The deployment's other hosts. */
  own?: readonly string[];
  /** Besides every HTTPS origin. */
  connections?: readonly string[];
}

const WEBASSEMBLY = "'wasm-unsafe-eval'";
/** A page asks for it on its root element. */
const RUNS_WEBASSEMBLY = /<html[^>]*\sdata-webassembly\b/;

const ADS_TAG_ORIGINS = ['https://www.googletagmanager.com', 'https://www.googleadservices.com'];

export function trustedOriginsOf({ adsTagId, metaAppId, metaPreviewHosts, ownHosts }: Deployment): TrustedOrigins {
  const own = ownHosts.flatMap((host) => [`https://${host}`, `https://*.${host}`]);
  return {
    own,
    scripts: [...(adsTagId ? ADS_TAG_ORIGINS : []), ...(metaAppId ? ['https://connect.facebook.net'] : [])],
    // The session bridge is framed from the deployment's other hosts.
    frames: [
      ...own,
      ...(metaAppId ? ['https://*.facebook.com'] : []),
      ...metaPreviewHosts.map((host) => `https://${host}/ads/api/preview_iframe.php`),
    ],
  };
}

/** Another site could lay a signed-in page under buttons of its own. `foreign-frame.ts` has the same rule for pages. */
function isForOwnFrames(html: string): boolean {
  const root = /<html\b[^>]*>/.exec(html)?.[0] ?? '';
  return /\sdata-framed-by=/.test(root) ? !/="?anyone/.test(root) : /\sdata-access="?signed-in/.test(root);
}

function inlineScriptHashes(html: string): string[] {
  return [...html.matchAll(/<script\b[^>]*>([\s\S]*?)<\/script>/gi)]
    .map(([, code]) => code ?? '')
    .filter(Boolean)
    .map((code) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`);
}

/** Lets a page run our own files, the inline scripts it was built with, and the configured services. */
export function contentPolicy(html: string, trusted: TrustedOrigins): string {
  // Only a page that says so embeds the street map and runs the 3D view, whose decoders are WebAssembly.
  const forMaps = (source: string) => (/<html\b[^>]*\sdata-maps\b/.test(html) ? [source] : []);
  const directives = {
    'default-src': ["'self'"],
    'script-src': [
      "'self'",
      ...inlineScriptHashes(html),
      ...trusted.scripts,
      ...(RUNS_WEBASSEMBLY.test(html) ? [WEBASSEMBLY] : forMaps(WEBASSEMBLY)),
    ],
    'style-src': ["'self'", "'unsafe-inline'"],
    'img-src': ["'self'", 'data:', 'blob:', 'https:'],
    'media-src': ["'self'", 'data:', 'blob:', 'https:'],
    'font-src': ["'self'", 'data:'],
    'connect-src': ["'self'", 'data:', 'blob:', 'https:', ...(trusted.connections ?? [])],
    'frame-src': ["'self'", 'data:', 'blob:', ...trusted.frames, ...forMaps(EMBEDDED_MAP_URL)],
    'worker-src': ["'self'", 'blob:'],
    'object-src': ["'none'"],
    'base-uri': ["'self'"],
    ...(isForOwnFrames(html) && { 'frame-ancestors': ["'self'", ...(trusted.own ?? [])] }),
  };
  return Object.entries(directives)
    .map(([name, sources]) => `${name} ${sources.join(' ')}`)
    .join('; ');
}
