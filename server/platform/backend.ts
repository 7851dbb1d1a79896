import { randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createOutbox, type OutboxOptions } from '#server/outside/outbox.ts';
import type { Services } from './context.ts';
import { createApiHandler } from './http/api-app.ts';
import { createLiveEvents } from './live-events.ts';
import { loadModules } from './load-modules.ts';
import { createSecrets } from './secrets.ts';
import { isDiskFull, openDatabase } from './store/database.ts';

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

/** Says which folder the system refused, and passes on what already is one clear line. */
function asFolderFailure(failure: unknown, folder: string): unknown {
  if (!(failure instanceof Error) || !('code' in failure)) return failure;
  const reason = isDiskFull(failure)
    ? 'the disk is full. Make room, then start again.'
    : `it cannot be written to (${failure.message}). Allow it, or set VEXLA_DATA_DIR to another folder.`;
  return new Error(`Vexla Business cannot keep its data in ${folder}: ${reason}`, { cause: failure });
}

export async function openBackend(options: BackendOptions = {}): Promise<Backend> {
  await loadServer();
  const { dataDir } = options;
  if (!dataDir) return openStore(options);
  try {
    mkdirSync(dataDir, { recursive: true });
    return openStore(options);
  } catch (failure) {
    throw asFolderFailure(failure, dataDir);
  }
}

/** What was being written when the power went. Nobody asks for it any more. */
function deleteHalfFiles(folder: string): void {
  const names = existsSync(folder) ? readdirSync(folder, { recursive: true, encoding: 'utf8' }) : [];
  for (const name of names) if (name.endsWith('.part')) rmSync(join(folder, name), { force: true });
}

function openStore({ dataDir, onMessage }: BackendOptions): Backend {
  const file = (name: string) => (dataDir ? join(dataDir, name) : undefined);

  const db = openDatabase(file('vexla.sqlite') ?? ':memory:');
  const services = {
    db,
    outbox: createOutbox(db, { file: file('outbox.jsonl'), onMessage }),
    events: createLiveEvents(),
    secrets: createSecrets(file('secrets.key')),
    mediaDir: file('media') ?? passingFolder(),
    backupsDir: file('backups') ?? passingFolder(),
    releasesDir: file('releases'),
  };
  for (const folder of [services.mediaDir, services.backupsDir]) deleteHalfFiles(folder);
  return { services, handle: createApiHandler(services) };
}
