import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { getMimeType } from 'hono/utils/mime';
import { contentPolicy, type TrustedOrigins, trustedOriginsOf } from '#contract/app/content-policy.ts';
import type { DesktopHost } from './host/desktop-host.ts';
import type { ShellSettings } from './shell-settings.ts';

/** These describe the hop between page and shell, or a body that `fetch` has already unpacked. */
const UNFORWARDED = /^(host|origin|referer|connection|keep-alive|transfer-encoding|content-(encoding|length)|sec-.*)$/;

const forwardable = (headers: Headers) => new Headers([...headers].filter(([name]) => !UNFORWARDED.test(name)));

/** Whether the server answers this path, and not a file of the web root. */
export const isServerPath = (pathname: string) => /^\/(api|media|downloads\/files)\//.test(pathname);

/** Replies are streamed, so live events arrive as they happen. */
async function passToServer(host: Pick<DesktopHost, 'fetch'>, address: string, request: Request): Promise<Response> {
  try {
    const reply = await host.fetch(address, {
      method: request.method,
      headers: forwardable(request.headers),
      body: ['GET', 'HEAD'].includes(request.method) ? null : await request.arrayBuffer(),
      credentials: 'include',
      signal: request.signal,
    });
    return new Response(reply.body, { status: reply.status, headers: forwardable(reply.headers) });
  } catch {
    // The page must see a failed request, as in a browser: that is what sends a write to the offline queue.
    return Response.error();
  }
}

async function serveFile(webRoot: string, pathname: string, trusted: TrustedOrigins): Promise<Response> {
  const isFolder = path.extname(pathname) === '' || pathname.endsWith('/');
  const file = path.join(webRoot, decodeURIComponent(pathname), isFolder ? 'index.html' : '');
  if (!file.startsWith(path.join(webRoot, path.sep))) throw new Error('outside the web root');

  const bytes = await readFile(file);
  const type = getMimeType(file) ?? 'application/octet-stream';
  const headers = new Headers({ 'content-type': type, 'x-content-type-options': 'nosniff' });
  if (type.startsWith('text/html')) headers.set('content-security-policy', contentPolicy(bytes.toString(), trusted));
  return new Response(bytes, { headers });
}

/** Answers the app scheme: the pages from the web root, and `/api/` from the server. */
export function createAppScheme(
  host: Pick<DesktopHost, 'fetch' | 'isPackaged'>,
  { serverUrl, deployment }: ShellSettings,
  webRoot: string,
): (request: Request) => Promise<Response> {
  const server = new URL(serverUrl).origin;
  // The offline overlay probes the server directly. In development that may be any local one, without TLS.
  const connections = host.isPackaged ? [server] : [server, 'http://127.0.0.1:*', 'http://localhost:*'];
  const trusted = { ...trustedOriginsOf(deployment), connections };

  return (request) => {
    const { pathname, search } = new URL(request.url);
    if (isServerPath(pathname)) return passToServer(host, server + pathname + search, request);
    return serveFile(webRoot, pathname, trusted).catch(() => new Response('Not found', { status: 404 }));
  };
}
