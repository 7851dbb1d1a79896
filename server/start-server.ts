import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import { getRequestListener } from '@hono/node-server';
import type { TrustedOrigins } from '#contract/app/content-policy.ts';
import type { Outgoing } from './outside/outbox.ts';
import { openBackend, type Backend } from './platform/backend.ts';
import { openDemoCompany } from './platform/demo.ts';
import { fromAddress } from './platform/http/caller-address.ts';
import { refuseForeignHost } from './platform/http/own-hosts.ts';
import { startScheduler } from './platform/scheduler.ts';
import { foundCompany, type CompanyChoices, type SignedIn } from './platform/signed-in.ts';
import { createPassThrough } from './platform/web/pass-through.ts';
import { createStartLinks } from './platform/web/start-links.ts';
import { createStaticHandler } from './platform/web/static-files.ts';

export interface ServerOptions {
  /** 0 takes any free port. */
  port: number;
  /** Without a folder, everything is kept in memory. */
  dataDir?: string | undefined;
  webDir: string;
  /** A real server to hand `/api/` on to. */
  apiUrl?: string | undefined;
  /** Makes the demo company before the first request. */
  demo?: boolean;
  /** Runs due work by the clock. Without it, tests run a round themselves with `runDueWork`. */
  scheduler?: boolean;
  trustedOrigins?: TrustedOrigins;
  /** Names, sub-hosts included, at which it answers besides those of this machine. */
  hosts?: readonly string[];
  onMessage?: (message: Outgoing) => void;
  /** Makes the pages, say. It waits for the port, since a server that still runs here may be using the earlier ones. */
  prepare?: () => Promise<void>;
}

export interface RunningServer {
  url: string;
  backend: Backend;
  /** A fresh company with its owner signed in. */
  createCompany(choices?: CompanyChoices): SignedIn;
  /** A new session of the demo company's owner. The company is made on first use. */
  demoOwner(): Promise<SignedIn>;
  /** The path of a link that opens the demo company once. */
  startLink(): string;
  outbox(): Outgoing[];
  close(): Promise<void>;
}

const LOOPBACK = '127.0.0.1';
/** The API, uploaded media, and the mirror of installers. */
const SERVER_PATHS = /^\/(api|media|downloads\/files)\//;

async function takePort(server: Server, port: number): Promise<void> {
  try {
    await once(server.listen(port, LOOPBACK), 'listening');
  } catch (failure) {
    const isTaken = failure instanceof Error && 'code' in failure && failure.code === 'EADDRINUSE';
    throw isTaken ? new Error(`Port ${port} is in use. Stop what is using it, or set PORT to another.`) : failure;
  }
}

async function letGo(server: Server): Promise<void> {
  const closed = once(server.close(), 'close');
  server.closeAllConnections();
  await closed;
}

async function openData({ apiUrl, dataDir, onMessage, demo, prepare }: ServerOptions): Promise<Backend> {
  await prepare?.();
  const backend = await openBackend({ dataDir: apiUrl ? undefined : dataDir, onMessage });
  if (demo && !apiUrl) await openDemoCompany(backend);
  return backend;
}

export async function startServer(options: ServerOptions): Promise<RunningServer> {
  const { port, webDir, apiUrl, trustedOrigins = { scripts: [], frames: [] }, hosts = [] } = options;
  /** Whoever asks while the data is being opened waits for it. */
  const ready = Promise.withResolvers<(request: Request) => Promise<Response>>();
  const listener = getRequestListener(
    (request, { incoming }) =>
      fromAddress(incoming.socket.remoteAddress ?? '', async () => (await ready.promise)(request)),
    { overrideGlobalObjects: false },
  );
  const server = createServer((incoming, outgoing) => void listener(incoming, outgoing));
  // Before the data, which an older release may still be serving here: an upgrade would change it underneath.
  await takePort(server, port);
  const backend = await openData(options).catch(async (failure) => {
    await letGo(server);
    throw failure;
  });

  const serveApi = apiUrl ? createPassThrough(apiUrl) : backend.handle;
  const servePages = createStaticHandler(webDir, trustedOrigins);
  const startLinks = createStartLinks(() => openDemoCompany(backend));

  async function dispatch(request: Request): Promise<Response> {
    const refusal = refuseForeignHost(request, hosts);
    if (refusal) return refusal;
    const { pathname } = new URL(request.url);
    if (startLinks.serves(pathname)) return startLinks.follow(pathname);
    return SERVER_PATHS.test(pathname) ? serveApi(request) : servePages(request);
  }

  ready.resolve(dispatch);

  const stopScheduler = options.scheduler ? startScheduler(backend.services) : undefined;
  const address = server.address();
  return {
    url: `http://${LOOPBACK}:${typeof address === 'object' && address ? address.port : port}`,
    backend,
    createCompany: (choices) => foundCompany(backend, choices),
    demoOwner: () => openDemoCompany(backend),
    startLink: startLinks.issue,
    outbox: () => backend.services.outbox.messages(),
    async close() {
      stopScheduler?.();
      await letGo(server);
      backend.services.db.close();
    },
  };
}
