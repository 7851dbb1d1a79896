import { describeRequest } from '#core/session/fetch/describe-request.ts';
import { isOurOriginUrl } from '#core/session/fetch/own-origin.ts';
import { withholdSessionToken } from '#core/session/session-check.ts';
import type { PortalSession } from './portal-session.ts';

export interface PortalRequestOptions {
  /** False where each request names the token itself, in its path, query or body. */
  bearer?: boolean;
  /** For a token that opens only some of the paths which its page asks. */
  paths?: readonly string[];
  /** The server has refused the token. */
  onRefused?: () => void;
}

/**
 * From now on every request to our server speaks for the portal's person, also that of a shared widget, and none for
 * a member who is signed in on this device. A token that the caller gave always wins.
 */
export function sendPortalToken(
  session: PortalSession,
  { bearer = true, paths = ['/api/'], onRefused }: PortalRequestOptions = {},
): void {
  withholdSessionToken();
  const send = fetch.bind(globalThis);

  globalThis.fetch = async (input, init) => {
    const { address, headers } = describeRequest(input, init);
    const token = session.token.peek();
    if (!token || !isOurOriginUrl(address) || !paths.some((path) => address.includes(path))) return send(input, init);

    if (bearer && !headers.has('Authorization')) headers.set('Authorization', `Bearer ${token}`);
    const reply = await send(input, { ...init, headers });
    // A 401 about some other token, or about one that has been replaced meanwhile, ends nothing.
    const parts = [headers.get('Authorization'), address, init?.body];
    const carriedIt = parts.some((part) => typeof part === 'string' && part.includes(token));
    if (reply.status === 401 && carriedIt && session.token.peek() === token) onRefused?.();
    return reply;
  };
}
