import { untracked } from '@preact/signals';
import { language } from '#core/language.ts';
import { isSaving } from '#core/saves/underway.ts';
import { getActiveBranchId } from '../active-location.ts';
import { followRefusal } from '../ended-session.ts';
import { sendsSessionToken } from '../session-check.ts';
import { token } from '../session-store.ts';
import { describeRequest } from './describe-request.ts';
import { isOurOriginUrl } from './own-origin.ts';
import { csrfToken } from './request-headers.ts';

const READING_METHODS = ['GET', 'HEAD', 'OPTIONS'];
const PATHS_WITHOUT_TOKEN = /\/api\/auth\/(login|register|forgot-password|reset-password|app-otp)/;

function withSessionHeaders(input: RequestInfo | URL, init: RequestInit | undefined): RequestInit | undefined {
  const { address, method, headers } = describeRequest(input, init);
  if (!isOurOriginUrl(address)) return init;

  function offer(name: string, value: string) {
    if (value && !headers.has(name)) headers.set(name, value);
  }

  if (!READING_METHODS.includes(method)) offer('x-csrf-token', csrfToken);
  if (/\/api($|[/?])/.test(address)) {
    offer('Accept-Language', language.peek());
    const takesToken = sendsSessionToken() && !PATHS_WITHOUT_TOKEN.test(address);
    if (takesToken) offer('Authorization', token.value && `Bearer ${token.value}`);
    if (!address.includes('/api/tenants/branches')) offer('X-Active-Branch', getActiveBranchId());
  }
  return { ...init, headers };
}

/** A refusal of the member's own token, on any path but those of the session itself, which judge theirs. */
function noteIfRefused({ status }: Response, input: RequestInfo | URL, init: RequestInit | undefined): void {
  if (status !== 401) return;
  const { address, method, headers } = describeRequest(input, init);
  const isOwn = headers.get('Authorization') === `Bearer ${token.peek()}` && sendsSessionToken();
  if (isOwn && !address.includes('/api/auth/')) void followRefusal(isSaving() && !READING_METHODS.includes(method));
}

/** Adds the session's headers to requests for our own server. A header that the caller set always wins. */
export function wrapRequests(send: typeof fetch): typeof fetch {
  return async (input, init) => {
    let amended = init;
    try {
      amended = untracked(() => withSessionHeaders(input, init));
    } catch {
      // The request goes out as the caller gave it, and fails, if it must, as the platform's own would.
    }
    const reply = await send(input, amended);
    noteIfRefused(reply, input, amended);
    return reply;
  };
}
