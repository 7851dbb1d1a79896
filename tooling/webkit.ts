import { spawnSync } from 'node:child_process';
import { existsSync, globSync } from 'node:fs';
import path from 'node:path';
import { runsAsRoot } from './chromium.ts';

const PACKAGES = 'webkit2gtk-driver xvfb xauth';

const isOnPath = (command: string) =>
  (process.env.PATH ?? '').split(path.delimiter).some((folder) => existsSync(path.join(folder, command)));

/** WebKitGTK's bare browser window, once it can be driven without a screen. */
export function findMiniBrowser(): string | undefined {
  const canDrive = isOnPath('WebKitWebDriver') && isOnPath('xvfb-run');
  return canDrive ? globSync('/usr/lib/{*/,}webkit2gtk-4.*/MiniBrowser')[0] : undefined;
}

export const WEBKIT_SKIPPED =
  'The journeys in WebKit are skipped: they need WebKitWebDriver, its MiniBrowser and xvfb-run, which Debian has.';

/** Installs WebKitGTK where that is one command. Without it, its journeys are skipped. */
export function ensureWebKit(): void {
  if (findMiniBrowser() || !runsAsRoot || !existsSync('/etc/debian_version')) return;
  console.log('Installing WebKit…');
  const install = `apt-get update -qq && DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends ${PACKAGES}`;
  spawnSync(install, { shell: true, stdio: ['ignore', 'ignore', 'inherit'] });
}
