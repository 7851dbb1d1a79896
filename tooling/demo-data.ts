import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { openBackend } from '#server/platform/backend.ts';
import { openDemoCompany } from '#server/platform/demo.ts';
import { type RunningServer, startServer } from '#server/start-server.ts';
import { PROJECT_ROOT } from './build/pages.ts';
import { makeIfChanged } from './make-if-changed.ts';

const DEMO_DIR = path.join(PROJECT_ROOT, 'dist/demo-data');

/** Seeds the demo company to a folder. Its records are dated back from now, so a folder serves for the hour at most. */
export default function seedDemoData(): Promise<void> {
  const hour = new Date().toISOString().slice(0, 13);
  return makeIfChanged(DEMO_DIR, { files: ['{server,contract}/**'], settings: hour }, async () => {
    rmSync(DEMO_DIR, { recursive: true, force: true });
    const backend = await openBackend({ dataDir: DEMO_DIR });
    await openDemoCompany(backend);
    backend.services.db.close();
  });
}

/** A server on a copy of the seeded folder, which is thrown away when it closes. */
export async function startOnDemoData(webDir: string): Promise<RunningServer> {
  const dataDir = mkdtempSync(path.join(tmpdir(), 'vexla-demo-'));
  cpSync(DEMO_DIR, dataDir, { recursive: true });
  const server = await startServer({ port: 0, webDir, dataDir });
  return { ...server, close: () => server.close().finally(() => rmSync(dataDir, { recursive: true })) };
}
