import type { Deployment } from '#contract/deployment.ts';

// The build writes these in.
declare const __DEPLOYMENT__: Deployment;
declare const __BUILT_PAGES__: string[];
declare const __APP_VERSION__: string;

export const deployment = __DEPLOYMENT__;

/** The address of every page in this build, as `/inventory/`. */
export const builtPages = __BUILT_PAGES__;

export const appVersion = __APP_VERSION__;
