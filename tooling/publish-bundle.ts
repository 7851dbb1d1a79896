/*
 * Builds the pages, then publishes `dist/web` with the data folder under a version made from the
 * package version, the git revision and the current time. A rejection ends in `stopWithMessage`.
 */
import { spawnSync } from 'node:child_process';
import { formatOtaVersion } from '#contract/app/versions.ts';
import { publishBundle } from '#desktop/web-bundle/publish-bundle.ts';
import { readPackageManifest } from './build/constants.ts';
import { buildWebApp } from './build/web-app.ts';
import { readSettings, stopWithMessage } from './local-run.ts';

/** Builds the pages and offers them to the installed apps as a web bundle. */
async function publish(): Promise<void> {
  const { dataDir = '.data' } = readSettings();
  await buildWebApp();

  // `stdout` is null when git cannot be started, and the revision is then an empty string.
  const revision = spawnSync('git', ['rev-parse', '--short', 'HEAD'], { encoding: 'utf8' }).stdout ?? '';
  // Nineteen characters reach to the whole second, in UTC.
  const version = formatOtaVersion(readPackageManifest().version, revision, new Date().toISOString().slice(0, 19));
  publishBundle('dist/web', dataDir, version);
  console.log(`Published ${version}`);
}

await publish().catch(stopWithMessage);
