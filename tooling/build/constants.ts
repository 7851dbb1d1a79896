/*
 * Turns the deployment read from the environment, and the addresses of the pages, into constants
 * for a build to write into its scripts.
 */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { readDeployment } from '#contract/app/deployment.ts';
import { type Page, PROJECT_ROOT } from './pages.ts';

export type BuildConstants = Record<string, string>;

export function readPackageManifest(): { name: string; version: string; description: string } {
  return JSON.parse(readFileSync(path.join(PROJECT_ROOT, 'package.json'), 'utf8'));
}

/** The values behind `web/core/deployment.ts`. */
export function buildConstants(pages: Page[], environment: Record<string, string | undefined>): BuildConstants {
  const deployment = readDeployment(environment);
  // Each value is JSON because a define is inserted as source code: an unquoted string would be
  // read as a name.
  return {
    __DEPLOYMENT__: JSON.stringify(deployment),
    __OWN_HOSTS__: JSON.stringify(deployment.ownHosts),
    __BUILT_PAGES__: JSON.stringify(pages.map((page) => page.address)),
  };
}
