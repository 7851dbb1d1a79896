/*
 * Steps for running the app from a terminal: read the settings, rebuild the pages if needed, print
 * where to open them, and end on a failure.
 */
import { existsSync } from 'node:fs';
import { readServerSettings } from '#server/server-settings.ts';
import type { RunningServer, ServerOptions } from '#server/start-server.ts';
import { findPages } from './build/pages.ts';
import { buildWebApp, constantsFor } from './build/web-app.ts';
import { makeIfChanged } from './make-if-changed.ts';

export function readSettings(): ServerOptions {
  // Variables already set in the environment win over those in `.env`.
  if (existsSync('.env')) process.loadEnvFile();
  return readServerSettings(process.env);
}

export function buildIfChanged(): Promise<void> {
  const files = ['{web,contract,tooling}/**', 'package{,-lock}.json', 'tsconfig.json'];
  // The page constants count as a source too, so a changed setting rebuilds the pages even when no
  // file has changed.
  return makeIfChanged('dist/web', { files, settings: constantsFor(findPages()) }, () => {
    console.log('Building…');
    return buildWebApp();
  });
}

export function announce(url: string, server: RunningServer, { apiUrl }: ServerOptions): void {
  console.log(`\nVexla Business is running at ${url}`);
  // With `apiUrl` set, requests go to that server, so the demo sign-in below is not offered.
  if (apiUrl) {
    console.log(`Its requests go to ${apiUrl}`);
    return;
  }
  console.log('Sign in as owner@demo.test: the code will appear here.');
  console.log(`Or open the demo company in any browser, once: ${url}${server.startLink()}\n`);
}

/** A taken port or a bad setting is one line for the person at the terminal, not a stack trace. */
export function stopWithMessage(failure: unknown): never {
  console.error(failure instanceof Error ? failure.message : failure);
  process.exit(1);
}
