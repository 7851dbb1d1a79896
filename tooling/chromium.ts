import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import path from 'node:path';
import { chromium } from '@playwright/test';

const COMMANDS = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'brave-browser',
];

const USUAL_PLACES = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
  String.raw`C:\Program Files\Google\Chrome\Application\chrome.exe`,
  String.raw`C:\Program Files (x86)\Microsoft\Edge\Application\msedge.exe`,
];

export const runsAsRoot = process.getuid?.() === 0;

function firstInstalled(commands: string[]): string | undefined {
  const folders = process.env.PATH?.split(path.delimiter) ?? [];
  const onPath = commands.flatMap((command) => folders.map((folder) => path.join(folder, command)));
  const candidates = [process.env.CHROMIUM_PATH, ...onPath, ...USUAL_PLACES, chromium.executablePath()];
  return candidates.find((file) => file && existsSync(file));
}

/** A browser of the Chromium family that can open a window. */
export function findDesktopChromium(): string | undefined {
  return firstInstalled(COMMANDS);
}

/** The browser for journeys. The headless shell comes first: it opens a page with a quarter of the work. */
export function findChromium(): string | undefined {
  return firstInstalled(['chromium-headless-shell', ...COMMANDS]);
}

/** Installs Chromium when there is none: Debian's package where that can be had, else Playwright's own. */
export function ensureChromium(): void {
  const debian = 'apt-get update -qq && DEBIAN_FRONTEND=noninteractive apt-get install -y -qq chromium-headless-shell';
  const installers = [
    ...(runsAsRoot && existsSync('/etc/debian_version') ? [debian] : []),
    'playwright install chromium',
  ];

  for (const installer of installers) {
    if (findChromium()) return;
    console.log('Installing Chromium…');
    spawnSync(installer, { shell: true, stdio: ['ignore', 'ignore', 'inherit'] });
  }
  if (!findChromium()) throw new Error('Chromium could not be installed. Install it, or name one in CHROMIUM_PATH.');
}
