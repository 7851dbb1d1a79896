import { randomUUID } from 'node:crypto';
import { mkdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createOutbox, type OutboxOptions } from '#server/outside/outbox.ts';
import type { Services } from './context.ts';
import { createApiHandler } from './http/api-app.ts';
import { createLiveEvents } from './live-events.ts';
import { loadModules } from './load-modules.ts';
import { createSecrets } from './secrets.ts';
import { openDatabase } from './store/database.ts';

/** The whole API over one store, without a network. */
export interface Backend {
  services: Services;
  handle: (request: Request) => Promise<Response>;
}

interface BackendOptions {
  /** Without a folder, everything is kept in memory. */
  dataDir?: string | undefined;
  onMessage?: OutboxOptions['onMessage'];
}

const passingRoot = join(tmpdir(), `vexla-${randomUUID()}`);
process.once('exit', () => rmSync(passingRoot, { recursive: true, force: true }));

/** For a store in memory: a folder that is made on first use and goes with the process. */
const passingFolder = () => join(passingRoot, randomUUID());

export async function loadServer(): Promise<void> {
  await loadModules('-area.ts');
  await loadModules('-chat-rules.ts');
}

export async function openBackend({ dataDir, onMessage }: BackendOptions = {}): Promise<Backend> {
  await loadServer();
  if (dataDir) mkdirSync(dataDir, { recursive: true });
  const file = (name: string) => (dataDir ? join(dataDir, name) : undefined);

  const db = openDatabase(file('vexla.sqlite') ?? ':memory:');
  const services = {
    db,
    outbox: createOutbox(db, { file: file('outbox.jsonl'), onMessage }),
    events: createLiveEvents(),
    secrets: createSecrets(file('secrets.key')),
    mediaDir: file('media') ?? passingFolder(),
    releasesDir: file('releases'),
  };
  return { services, handle: createApiHandler(services) };
}
