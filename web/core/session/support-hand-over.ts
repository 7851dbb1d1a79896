/*
 * Turns a token from a link into this browser's session. The server is asked about the token
 * first, then its holder is compared with the one signed in here, and the member is asked only if
 * the two differ and the present session has not been refused. Until that is settled the stored
 * session stays untouched, so a refused link or a "no" costs the member nothing.
 */
import type { SessionCheck } from '#contract/auth/session.ts';
import type { ReplyOf } from '#contract/requests.ts';
import { builtPages } from '#core/deployment.ts';
import { readResult } from '#core/requests/request.ts';
import { writeStored } from '#core/storage/storage.ts';
import { leaveUnasked } from '#core/unsaved-work.ts';
import { navigateAfterAuth } from './landing/access.ts';
import { planHomes } from './landing/landing-rules.ts';
import { requestSession } from './session-check.ts';
import { EXPIRY_KEY } from './session-keys.ts';
import { actor, nameOfCompany, nameOfMember, saveAuth, tenant, token } from './session-store.ts';
import { goToSignIn } from './sign-out.ts';

/** Whom a session belongs to. */
export interface Holder {
  tenantId: string;
  userId: string;
  company: string;
  person: string;
}

export type LinkQuestion = (holders: { own: Holder; linked: Holder }) => Promise<boolean>;

const holderOf = (member: SessionCheck['actor'] | null, company: SessionCheck['tenant'] | null): Holder => ({
  tenantId: member?.tenantId ?? company?.tenantId ?? '',
  userId: member?.userId ?? '',
  company: nameOfCompany(company),
  person: nameOfMember(member),
});

/** The stored session may have run out, and then there is nothing to ask about. */
async function isSignedIn(): Promise<boolean> {
  // Only a 401 counts as run out. With no reply the status is undefined, so the member is still
  // asked before the session is replaced.
  return token.peek() !== '' && (await requestSession(token.peek()))?.status !== 401;
}

function openWithoutToken(): Promise<void> {
  const address = new URL(location.href);
  address.searchParams.delete('support_token');
  return leaveUnasked(() => location.replace(address));
}

/** Opens a company in this browser from a link. Either way the page is replaced, so the token leaves the history. */
export async function acceptSupportToken(supportToken: string, mayOpen: LinkQuestion): Promise<void> {
  const response = await requestSession(supportToken);
  const result = response && (await readResult<ReplyOf<'GET /auth/session'>>(response));
  if (!result?.ok) return goToSignIn('?expired=1');

  const own = holderOf(actor.peek(), tenant.peek());
  const linked = holderOf(result.data.actor, result.data.tenant);
  // Both ids must match: the same person in another company still counts as a change.
  const isSame = own.tenantId === linked.tenantId && own.userId === linked.userId;
  // The order matters: the extra request goes out only for a different holder, and the question
  // comes only after it.
  if (!isSame && (await isSignedIn()) && !(await mayOpen({ own, linked }))) return openWithoutToken();

  // `saveAuth` reads the expiry back from storage, and this reply passes none, so the previous
  // session's date would otherwise be taken for the new token's.
  writeStored(EXPIRY_KEY, null);
  saveAuth({ token: supportToken, actor: result.data.actor, tenant: result.data.tenant });
  // The last of the planned homes is used, but only if this deployment has built that page;
  // otherwise the dashboard opens.
  const home = planHomes(result.data.tenant).at(-1);
  return navigateAfterAuth(home && builtPages.includes(home) ? home : '/dashboard/');
}
