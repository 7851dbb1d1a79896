import type { Agent } from 'node:https';
import type { Deployment } from '#contract/app/deployment.ts';

export interface ShellSettings {
  /** The server to which `/api/` is passed on. */
  serverUrl: string;
  deployment: Deployment;
  usesSplash: boolean;
  staysHiddenAtLaunch: boolean;
  /** For a release feed whose certificate the system does not know. */
  releaseAgent?: Agent;
}
