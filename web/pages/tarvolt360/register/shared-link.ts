import { publicOrigin } from '#core/surface/public-origin.ts';

/** A page's whole address, for someone outside. */
export const sharedLink = (address: string) => new URL(address, publicOrigin()).href;
