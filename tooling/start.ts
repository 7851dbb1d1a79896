/*
 * Starts the server on the local settings, announces its address and, unless `--no-open` is given,
 * shows it in a browser window. The window is an extra: when it fails, a hint is printed and the
 * server goes on.
 */
import { spawn } from 'node:child_process';
import path from 'node:path';
import { startServer } from '#server/start-server.ts';
import { findDesktopChromium, runsAsRoot } from './chromium.ts';
import { announce, buildIfChanged, readSettings, stopWithMessage } from './local-run.ts';

/** Sign-in refuses a plain tab, and a window opened with `--app` counts as the installed web app. */
function openAppWindow(url: string, profile: string): void {
  const browser = findDesktopChromium();
  const explain = () => console.log('No Chrome, Edge or Chromium window could be opened: use the link above.');
  if (!browser) return explain();

  // With a profile of its own the browser does not hand the address to one that is already
  // running.
  const flags = [`--app=${url}`, `--user-data-dir=${profile}`, '--no-first-run', '--window-size=1360,860'];
  // Chromium does not start as root with its sandbox on.
  spawn(browser, runsAsRoot ? [...flags, '--no-sandbox'] : flags, { stdio: 'ignore' })
    .on('error', explain)
    .on('exit', (status) => status && explain());
}

async function start(): Promise<void> {
  const settings = readSettings();
  const server = await startServer({ ...settings, prepare: buildIfChanged });
  announce(server.url, server, settings);
  if (!process.argv.includes('--no-open'))
    openAppWindow(server.url, path.resolve(settings.dataDir ?? '.data', 'browser'));
}

await start().catch(stopWithMessage);
