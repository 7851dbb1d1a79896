/*
 * Starts a server of its own over a temporary release folder and reads the download tiles as a
 * Windows visitor. The folder holds a version file and three installers but none for mail, so that
 * tile has nothing to offer. Server and folder are removed at the end, even when a check fails.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, test, WEB_DIR } from '#e2e/harness/test.ts';
import { startServer } from '#server/start-server.ts';

// The Windows tile is marked as recommended because of this user agent.
test.use({ userAgent: 'Mozilla/5.0 (Windows NT 10.0; Win64; x64)' });

test('each tile offers the promoted release, else the mirror’s file, else nothing yet', async ({ page }) => {
  const dataDir = mkdtempSync(path.join(tmpdir(), 'vexla-releases-'));
  const installers = path.join(dataDir, 'releases/installers');
  mkdirSync(installers, { recursive: true });
  writeFileSync(path.join(installers, '../release.json'), '{ "version": "2.4.0" }');
  for (const name of ['Vexla_Business_Setup_x64.exe', 'Vexla_Business.apk', 'Vexla_POS.apk']) {
    // 1,572,864 bytes are 1.5 × 1024 × 1024, shown on the tile as 1.5 MB.
    writeFileSync(path.join(installers, name), Buffer.alloc(1_572_864));
  }
  const server = await startServer({ port: 0, webDir: WEB_DIR, dataDir });
  const tile = (platform: string) => page.locator(`.dl-tile[data-platform="${platform}"]`);

  try {
    // With its release check cut off, the android tile has to describe the file in the folder, by
    // size instead of date.
    await page.route('**/releases/check?platform=android*', (route) => route.abort());
    await page.goto(`${server.url}/downloads/`);
    await expect(tile('win')).toContainText(/64-bit · v2\.4\.0 · \d{4}-\d\d-\d\d/);
    await expect(tile('win')).toHaveAttribute('title', 'Recommended for your current device');
    await expect(tile('android')).toContainText('APK file · v2.4.0 · 1.5 MB');
    await expect(tile('mail-win')).toContainText('Coming soon');
    await expect(tile('mail-win')).toBeDisabled();

    // Waiting starts before the click, or a quick download could be missed.
    const download = page.waitForEvent('download');
    await tile('pos-android').click();
    expect((await download).suggestedFilename()).toBe('Vexla_POS.apk');
  } finally {
    await server.close();
    rmSync(dataDir, { recursive: true });
  }
});
