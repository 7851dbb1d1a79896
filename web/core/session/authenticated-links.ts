import type { Address, BodyOf } from '#contract/requests.ts';
import { saveFile } from '#core/files/save-file.ts';
import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { splitAddress } from '#core/requests/call.ts';
import { failureText } from '#core/requests/request.ts';
import { goToUnasked } from '../unsaved-work.ts';
import { getHeaders } from './fetch/request-headers.ts';
import { token } from './session-store.ts';
import { signInAndReturn } from './sign-out.ts';

interface RedirectReply {
  redirectUrl?: string;
  prompt?: { authorizationUrl?: string };
  authorizationUrl?: string;
  message?: string;
  error?: string;
}

async function requireToken(): Promise<void> {
  if (token.peek()) return;
  await signInAndReturn();
  throw new Error('not_authenticated');
}

/** Asks the server (at a path that includes `/api`) where an outside sign-in starts, and goes there. Rejects with the reason. */
export async function startAuthenticatedRedirect(endpoint: string, payload: object = {}): Promise<RedirectReply> {
  await requireToken();
  const response = await fetch(endpoint, { method: 'POST', headers: getHeaders(), body: JSON.stringify(payload) });
  const reply: RedirectReply = (await response.json().catch(() => null)) ?? {};
  if (!response.ok) throw new Error(reply.message || reply.error || `HTTP ${response.status}`);

  const target = reply.redirectUrl || reply.prompt?.authorizationUrl || reply.authorizationUrl;
  if (!target) throw new Error('redirect_url_missing');
  const address = safeWebUrl(target);
  if (!address) throw new Error('redirect_url_invalid');
  await goToUnasked(address);
  return reply;
}

/** Words for what a function of this file rejects with. A page in place of the server's reply is a network error too. */
export function linkFailure(error: unknown): string {
  const reason = error instanceof Error ? error.message : String(error);
  if (error instanceof TypeError || reason === 'redirect_url_missing')
    return failureText({ ok: false, status: 0, data: { error: 'network_error' } });
  const status = Number(/^HTTP (\d+)$/.exec(reason)?.[1] ?? 0);
  const code = status === 403 ? 'forbidden' : '';
  return failureText({ ok: false, status, data: { error: status ? code : reason } });
}

/** The same for an entry of the tables. */
export const followRedirect = <At extends Address & `POST ${string}`>(address: At, body: BodyOf<At> & object) =>
  startAuthenticatedRedirect(`/api${splitAddress(address).path}`, body);

/** Saves a file that the server gives only to a signed-in member. Rejects with the reason. With `serverNames`, `fileName` is only the fallback. */
export async function downloadAuthenticatedFile(
  url: string,
  fileName = '',
  { serverNames = false } = {},
): Promise<{ blob: Blob }> {
  await requireToken();
  const response = await fetch(url, { headers: getHeaders(), credentials: 'same-origin' });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  const blob = await response.blob();
  const given = /filename="?([^";]+)/.exec(response.headers.get('content-disposition') ?? '')?.[1];
  await saveFile(blob, (serverNames && given) || fileName);
  return { blob };
}
