import { existsSync, linkSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { brotliDecompressSync } from 'node:zlib';
import { PROJECT_ROOT } from './build/pages.ts';

const PACKED = path.join(PROJECT_ROOT, 'node_modules/@sparticuz/chromium/bin/chromium.br');
const UNPACKED = path.join(PROJECT_ROOT, 'node_modules/.cache/chromium-109/chromium');

export const canRunOldestChromium = process.platform === 'linux' && process.arch === 'x64';

export const OLDEST_CHROMIUM_SKIPPED = 'The journeys in Chromium 109 are skipped: that browser runs on Linux x64 only.';

/** Unpacks Chromium 109 on first use. Several workers may do so at once, so the file appears only when it is whole. */
export function oldestChromium(): string {
  if (existsSync(UNPACKED)) return UNPACKED;
  const draft = `${UNPACKED}.${process.pid}`;
  mkdirSync(path.dirname(UNPACKED), { recursive: true });
  writeFileSync(draft, brotliDecompressSync(readFileSync(PACKED)), { mode: 0o755 });
  try {
    // A rename would replace the copy that a quicker worker is running, and that browser could start no renderer.
    linkSync(draft, UNPACKED);
  } catch (error) {
    if (!existsSync(UNPACKED)) throw error;
  } finally {
    rmSync(draft);
  }
  return UNPACKED;
}
