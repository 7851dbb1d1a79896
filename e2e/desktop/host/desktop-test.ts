/*
 * Provides the `computer` fixture: a temporary folder, a real server, a TLS front for its release
 * feed, and a shell that can be started repeatedly on the Chromium host. Starts share one `System`
 * and one browser profile, so files and page storage survive a restart while each start gets a new
 * host. `start` quits what is running first, whereas `launch` adds a copy beside it. After the
 * test everything is shut down, and unexpected browser faults fail it with the shell's log as the
 * message.
 */
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { getRequestListener } from '@hono/node-server';
import type { BrowserContext } from '@playwright/test';
import { readDeployment } from '#contract/app/deployment.ts';
import { startShell } from '#desktop/start-shell.ts';
import { startHttpsServer } from '#desktop/testing/https-server.ts';
import { type Faults, watchForFaults } from '#e2e/harness/faults.ts';
import { test as base, expect, WEB_DIR } from '#e2e/harness/test.ts';
import { startServer } from '#server/start-server.ts';
import { createChromiumHost, type System } from './chromium-host.ts';

type Answer = (request: Request) => Promise<Response>;

function listenerFor(answer: Answer) {
  // Without this option the listener would replace the global `Request` and `Response` of the
  // whole test process.
  const listener = getRequestListener(answer, { overrideGlobalObjects: false });
  return (...exchange: Parameters<typeof listener>) => void listener(...exchange);
}

/** The local server's release feed behind TLS. `offerChanges` tampers with its offers. */
async function startReleaseFront(answer: Answer) {
  const feed = { offerChanges: {}, streams: 0, checks: 0 };
  const front = await startHttpsServer(
    listenerFor(async ({ url }) => {
      // TLS ends at this front, so the header tells the backend that the caller used HTTPS. The
      // request is built anew from the address alone, without the caller's other headers.
      const reply = await answer(new Request(url, { headers: { 'x-forwarded-proto': 'https' } }));
      if (url.includes('/stream')) feed.streams += 1;
      if (!url.includes('/latest')) return reply;
      feed.checks += 1;
      // Changes are spread last and so win over the real offer: `{ version: 'x' }` replaces the
      // version and leaves the other fields.
      return Response.json({ ...(await reply.json()), ...feed.offerChanges });
    }),
  );
  // Keeps `feed` as the same object, so the listener above sees what a test later assigns to
  // `offerChanges`.
  return Object.assign(feed, front);
}

/** A computer with the application installed, and a server for it. */
async function setUpComputer(openBrowser: (profile: string) => Promise<BrowserContext>) {
  const root = mkdtempSync(path.join(tmpdir(), 'vexla-desktop-'));
  // `mkdirSync` returns the path when it creates the folder but undefined when it already exists,
  // hence the fallback. Asking twice for `profile` gives the same path.
  const folder = (name: string) => mkdirSync(path.join(root, name), { recursive: true }) ?? path.join(root, name);
  const dataDir = folder('server');
  const server = await startServer({ port: 0, webDir: WEB_DIR, dataDir });
  const feed = await startReleaseFront(server.backend.handle);

  // Chromium cannot be given a scheme of ours, so a port of its own stands in for it.
  const appScheme = createServer(listenerFor(async (request) => system.answerAppScheme?.(request) ?? new Response()));
  await once(appScheme.listen(0, '127.0.0.1'), 'listening');
  const address = appScheme.address();
  // Needs the port, so it comes after the listener that refers to it. That listener reads `system`
  // when a request arrives, by which time it is set.
  const system: System = {
    appOrigin: `http://127.0.0.1:${typeof address === 'object' && address?.port}`,
    paths: {
      userData: folder('user'),
      downloads: folder('downloads'),
      temp: folder('temp'),
      installerWebRoot: WEB_DIR,
    },
    openBrowser: () => openBrowser(folder('profile')),
    saveDialogs: [],
    cancelsSaving: false,
    opened: [],
    printed: [],
    windowTitles: [],
  };
  const copies: ReturnType<typeof createChromiumHost>[] = [];

  async function launch(startArguments: string[] = []) {
    const copy = createChromiumHost(system, startArguments);
    // Listed before the shell starts, so `quit` also closes a copy whose start failed halfway.
    copies.push(copy);
    await startShell(copy.host, {
      serverUrl: server.url,
      deployment: readDeployment({
        VEXLA_RELEASE_FEED_URL: `${feed.url}/api/releases/capgo/latest`,
        VEXLA_RELEASE_STREAM_URL: `${feed.url}/api/releases/stream`,
      }),
      usesSplash: true,
      staysHiddenAtLaunch: false,
      releaseAgent: feed.agent,
    });
    return copy;
  }

  async function quit() {
    // `splice(0)` empties the list as it hands the copies over, so a repeated `quit` finds nothing
    // to close.
    for (const { host, run } of copies.splice(0)) {
      host.quit();
      await run.browser?.close();
    }
    // Frees the instance lock; otherwise the next start would hand its arguments to a copy that
    // has quit.
    system.handOver = undefined;
  }

  /** Quits the application if it is running, starts it, and answers its main window. */
  async function start() {
    await quit();
    const { run, window } = await launch();
    if (!run.page) throw new Error('The application opened no window.');
    return { page: run.page, window, run };
  }

  async function dispose() {
    await quit();
    feed.close();
    // Kept-alive connections would hold the server open, so they are dropped as well.
    appScheme.close().closeAllConnections();
    await server.close();
    rmSync(root, { recursive: true, force: true, maxRetries: 3 });
  }

  return { system, server, dataDir, feed, folder, launch, start, dispose };
}

export type Computer = Awaited<ReturnType<typeof setUpComputer>>;

export const test = base.extend<{ computer: Computer; shellLog: string[] }>({
  // oxlint-disable-next-line no-empty-pattern -- Playwright reads a fixture's needs from this pattern
  async shellLog({}, provide) {
    const lines: string[] = [];
    const { info, warn } = console;
    // Collects the shell's messages for the length of the test; the originals are put back
    // afterwards.
    console.info = console.warn = (...words) => lines.push(words.join(' '));
    await provide(lines);
    Object.assign(console, { info, warn });
  },

  async computer({ playwright, launchOptions, shellLog }, provide) {
    const faults: Faults[] = [];
    const computer = await setUpComputer(async (profile) => {
      const browser = await playwright.chromium.launchPersistentContext(profile, launchOptions);
      faults.push(watchForFaults(browser));
      return browser;
    });
    await provide(computer);
    // Disposed before the check, so faults during shutdown count too.
    await computer.dispose();
    expect(
      faults.flatMap((watched) => watched.unexpected()),
      shellLog.join('\n'),
    ).toEqual([]);
  },
});
