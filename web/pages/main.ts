/*
 * Forwards the browser at once, by address and stored token; `replace` keeps this page out of the
 * history.
 */
import { rootForwardTarget } from '#core/session/landing/root-forward.ts';
import { TOKEN_KEY } from '#core/session/session-keys.ts';
import { readStored } from '#core/storage/storage.ts';

location.replace(rootForwardTarget(location, Boolean(readStored(TOKEN_KEY))));
