import { randomBytes } from 'node:crypto';

/** In milliseconds, some four minutes. */
const SHARED_SPAN = 2 ** 18;

/**
 * Ids of the same minutes begin alike. Random digits are what compresses least, so a list with a few ids in each row is
 * a sixth lighter to send.
 */
export function newId(prefix: string): string {
  return `${prefix}-${Math.floor(Date.now() / SHARED_SPAN).toString(16)}${randomBytes(6).toString('hex')}`;
}

/** For an id that is a public link's only secret, as a payment link's. */
export const newLinkId = (prefix: string) => `${prefix}-${randomBytes(16).toString('hex')}`;
