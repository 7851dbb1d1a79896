import { spawn } from 'node:child_process';
import { startServer } from '#server/start-server.ts';
import { buildDesktopApp, DESKTOP_DIR } from './build/desktop-app.ts';
import { runsAsRoot } from './chromium.ts';
import { announce, buildIfChanged, readSettings, stopWithMessage } from './local-run.ts';

/** Runs the desktop shell from the sources against the local server. Electron fetches its binary on first use. */
async function startDesktop(): Promise<void> {
  if (runsAsRoot) throw new Error('The desktop shell keeps its sandbox on, so it cannot be run as root.');
  const settings = readSettings();
  const server = await startServer({ ...settings, prepare: buildIfChanged });
  await buildDesktopApp(server.url);
  announce(server.url, server, settings);
  spawn('electron .', { cwd: DESKTOP_DIR, shell: true, stdio: 'inherit' }).on('exit', (status) => process.exit(status));
}

await startDesktop().catch(stopWithMessage);
