import { untracked } from '@preact/signals';
import { deployment } from '#core/deployment.ts';
import { getActiveBranchId } from './active-location.ts';
import { describeRequest } from './describe-request.ts';
import { csrfToken } from './request-headers.ts';
import { token } from './session-store.ts';

const READING_METHODS = ['GET', 'HEAD', 'OPTIONS'];
const PATHS_WITHOUT_TOKEN = /\/api\/auth\/(login|register|forgot-password|reset-password)/;

export function isOurOriginUrl(address: string, ownHosts = deployment.ownHosts): boolean {
  if (!address) return false;
  try {
    // Resolved, never judged by its first characters: a browser takes `/\evil.example` to another host.
    const url = new URL(address, location.href);
    // A shell's own scheme has no comparable `origin`.
    if (url.protocol === location.protocol && url.host === location.host) return true;
    return ownHosts.some((host) => url.hostname === host || url.hostname.endsWith(`.${host}`));
  } catch {
    return false;
  }
}

function withSessionHeaders(input: RequestInfo | URL, init: RequestInit | undefined): RequestInit | undefined {
  const { address, method, headers } = describeRequest(input, init);
  if (!isOurOriginUrl(address)) return init;

  function offer(name: string, value: string) {
    if (value && !headers.has(name)) headers.set(name, value);
  }

  if (!READING_METHODS.includes(method)) offer('x-csrf-token', csrfToken);
  if (/\/api($|[/?])/.test(address)) {
    if (!PATHS_WITHOUT_TOKEN.test(address)) offer('Authorization', token.value && `Bearer ${token.value}`);
    if (!address.includes('/api/tenants/branches')) offer('X-Active-Branch', getActiveBranchId());
  }
  return { ...init, headers };
}

/** Adds the session's headers to requests for our own server. A header that the caller set always wins. */
export function wrapRequests(send: typeof fetch): typeof fetch {
  return (input, init) => {
    let amended = init;
    try {
      amended = untracked(() => withSessionHeaders(input, init));
    } catch {
      // The request goes out as the caller gave it, and fails, if it must, as the platform's own would.
    }
    return send(input, amended);
  };
}
