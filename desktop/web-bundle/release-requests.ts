/*
 * Makes the HTTPS requests for release manifests, bundles and the event stream. Each fetch
 * function goes through `request`, which resolves as soon as the headers arrive, so status and
 * body are dealt with afterwards. Manifests and bundles are collected in memory under a size
 * limit, while the stream is handed on chunk by chunk.
 */
import type { IncomingMessage } from 'node:http';
import { type Agent, get } from 'node:https';

const MAX_MANIFEST_BYTES = 1024 * 1024;
const MAX_BUNDLE_BYTES = 120 * 1024 * 1024;
const MANIFEST_TIMEOUT_MS = 20_000;
const DOWNLOAD_TIMEOUT_MS = 60_000;
/** A release stream sends a heartbeat well within this; a silent one has lost its network. */
const STREAM_TIMEOUT_MS = 180_000;
const MOST_REDIRECTS = 5;

export interface Connection {
  agent?: Agent;
  signal?: AbortSignal;
}

function request(address: string, accept: string, idleMs: number, { agent, signal }: Connection) {
  return new Promise<IncomingMessage>((resolve, reject) => {
    let reply: IncomingMessage | undefined;
    const headers = { accept, 'cache-control': 'no-cache' };
    // `timeout` measures silence on the socket, not the whole transfer, so a slow download that
    // keeps moving is not cut off.
    const sent = get(address, { agent, signal, headers, timeout: idleMs }, (arrived) => {
      reply = arrived;
      resolve(arrived);
    });
    // Node only reports the timeout, so the code must close the connection itself. Before the
    // reply, destroying the request rejects the promise; afterwards, destroying the reply makes
    // its reader throw.
    sent.on('timeout', () => (reply ?? sent).destroy(new Error('timeout')));
    sent.on('error', reject);
  });
}

function requireSuccess(reply: IncomingMessage): IncomingMessage {
  if (reply.statusCode === 200) return reply;
  // An unread body would hold on to the socket, so it is drained and discarded.
  reply.resume();
  throw new Error(`HTTP ${reply.statusCode}`);
}

async function readBody(reply: AsyncIterable<Buffer>, mostBytes: number, tooLarge: string): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of reply) {
    size += chunk.length;
    // Leaving the loop closes the connection.
    if (size > mostBytes) throw new Error(tooLarge);
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

export async function fetchJson(address: string, connection: Connection): Promise<unknown> {
  const reply = requireSuccess(await request(address, 'application/json', MANIFEST_TIMEOUT_MS, connection));
  return JSON.parse((await readBody(reply, MAX_MANIFEST_BYTES, 'manifest too large')).toString('utf8'));
}

export async function fetchBuffer(address: string, connection: Connection, redirects = 0): Promise<Buffer> {
  // Redirects come back through this function, so each hop must be https as well.
  if (!address.startsWith('https://')) throw new Error('bundle url is not https');
  const reply = await request(address, '*/*', DOWNLOAD_TIMEOUT_MS, connection);
  if (reply.statusCode !== 301 && reply.statusCode !== 302) {
    return readBody(requireSuccess(reply), MAX_BUNDLE_BYTES, 'bundle exceeds size cap');
  }

  reply.resume();
  if (!reply.headers.location) throw new Error('redirect without location');
  // The count starts at 0, so five redirects are followed and a sixth throws.
  if (redirects === MOST_REDIRECTS) throw new Error('too many redirects');
  return fetchBuffer(new URL(reply.headers.location, address).href, connection, redirects + 1);
}

export async function fetchStream(address: string, connection: Connection): Promise<AsyncIterable<string>> {
  // With an encoding set, a character split between two chunks is still decoded whole.
  return requireSuccess(await request(address, 'text/event-stream', STREAM_TIMEOUT_MS, connection)).setEncoding('utf8');
}
