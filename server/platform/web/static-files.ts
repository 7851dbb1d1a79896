import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import { join, resolve, sep } from 'node:path';
import { getMimeType } from 'hono/utils/mime';
import { contentPolicy, type TrustedOrigins } from '#contract/app/content-policy.ts';
import { PORTAL_ADDRESS, PORTAL_ALIAS_PATH } from '#contract/microfinance/portal/borrower-portal.ts';
import { compress, compressWell, takesBrotli } from '../http/compress.ts';

const COMPRESSIBLE = /^text\/|javascript|json|svg|xml/;
const HASHED_NAME = /^\/assets\/.+-[\w-]{8,}\.\w+$/;
const CARD_LINK = /^\/kadi\/[^/]+\/?$/;
const INVITATION_LINK = /^\/solvane\/public\/invite(\/[^/]*)?\/?$/;
const SHARED_JOB_LINK = /^(\/careers)?\/jobs\/[^/]+\/?$/;

interface PreparedFile {
  modifiedAt: number;
  headers: Record<string, string>;
  bytes: Uint8Array<ArrayBuffer>;
  compressed: Uint8Array<ArrayBuffer> | undefined;
}

async function prepare(file: string, path: string, modifiedAt: number, trusted: TrustedOrigins): Promise<PreparedFile> {
  const bytes = await readFile(file);
  const type = getMimeType(file) ?? 'application/octet-stream';
  const headers = {
    'content-type': type,
    'cache-control': HASHED_NAME.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache',
    etag: `W/"${createHash('sha256').update(bytes).digest('base64url').slice(0, 20)}"`,
    vary: 'accept-encoding',
    'x-content-type-options': 'nosniff',
    ...(type.includes('html') && { 'content-security-policy': contentPolicy(bytes.toString(), trusted) }),
  };
  return { modifiedAt, headers, bytes, compressed: COMPRESSIBLE.test(type) ? compress(bytes) : undefined };
}

function respond(request: Request, { headers, bytes, compressed }: PreparedFile): Response {
  if (request.headers.get('if-none-match') === headers.etag) return new Response(null, { status: 304, headers });
  if (compressed && takesBrotli(request)) {
    return new Response(compressed, { headers: { ...headers, 'content-encoding': 'br' } });
  }
  return new Response(bytes, { headers: { ...headers } });
}

/** The first to ask need not wait for it. */
async function compressFurther(file: PreparedFile): Promise<void> {
  if (file.compressed) file.compressed = await compressWell(file.bytes);
}

/** Some pages also answer at addresses that name a record, or that have no ending. */
function pageFor(pathname: string): string {
  if (SHARED_JOB_LINK.test(pathname)) return '/careers/job.html';
  if (pathname === '/ads-manager/video-frame') return `${pathname}.xhtml`;
  if (CARD_LINK.test(pathname)) return '/kadi/';
  if (INVITATION_LINK.test(pathname)) return '/solvane/public/invite.html';
  return PORTAL_ALIAS_PATH.test(pathname) ? PORTAL_ADDRESS : pathname;
}

function fileFor(root: string, pathname: string): string | undefined {
  try {
    const file = join(root, decodeURIComponent(pathname), pathname.endsWith('/') ? 'index.html' : '');
    return file.startsWith(root + sep) ? file : undefined;
  } catch {
    return undefined;
  }
}

/** Serves the built pages. Each file is compressed when it is first asked for, and again after a new build. */
export function createStaticHandler(webDir: string, trusted: TrustedOrigins): (request: Request) => Promise<Response> {
  const root = resolve(webDir);
  const prepared = new Map<string, PreparedFile>();

  return async (request) => {
    const { origin, pathname, search } = new URL(request.url);
    const file = fileFor(root, pageFor(pathname));
    const found = file && (await stat(file).catch(() => undefined));
    if (!file || !found) return new Response('Not found', { status: 404 });
    if (found.isDirectory()) return Response.redirect(`${origin}${pathname}/${search}`, 308);

    const known = prepared.get(file);
    if (known?.modifiedAt === found.mtimeMs) return respond(request, known);
    const current = await prepare(file, pathname, found.mtimeMs, trusted);
    prepared.set(file, current);
    void compressFurther(current);
    return respond(request, current);
  };
}
