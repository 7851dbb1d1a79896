/*
 * Starts the shell on Electron with the values from the build; the host is created first, as its
 * setup must precede Electron's readiness.
 */
import type { Deployment } from '#contract/app/deployment.ts';
import { startShell } from '../start-shell.ts';
import { createElectronHost } from './electron-host.ts';

// The build writes these in.
declare const __DEPLOYMENT__: Deployment;
declare const __SERVER_URL__: string;

void startShell(createElectronHost(), {
  serverUrl: __SERVER_URL__,
  deployment: __DEPLOYMENT__,
  usesSplash: true,
  staysHiddenAtLaunch: false,
});
