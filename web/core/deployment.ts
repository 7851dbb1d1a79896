import type { Deployment } from '#contract/app/deployment.ts';

// The build writes these in.
declare const __DEPLOYMENT__: Deployment;
declare const __BUILT_PAGES__: string[];

export const deployment = __DEPLOYMENT__;

/** The address of every page in this build, as `/inventory/`. */
export const builtPages = __BUILT_PAGES__;
