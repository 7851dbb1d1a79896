import type { ReplyOf } from '#contract/requests.ts';
import { builtPages } from '#core/deployment.ts';
import { readResult } from '#core/requests/request.ts';
import { writeStored } from '#core/storage/storage.ts';
import { navigateAfterAuth } from './landing/access.ts';
import { planHomes } from './landing/landing-rules.ts';
import { requestSession } from './session-check.ts';
import { EXPIRY_KEY } from './session-keys.ts';
import { saveAuth } from './session-store.ts';
import { goToSignIn } from './sign-out.ts';

/** Opens a company in this browser from a link. Either way the page is replaced, so the token leaves the history. */
export async function acceptSupportToken(supportToken: string): Promise<void> {
  const response = await requestSession(supportToken);
  const result = response && (await readResult<ReplyOf<'GET /auth/session'>>(response));
  if (!result?.ok) return goToSignIn('?expired=1');

  const { actor, tenant } = result.data;
  writeStored(EXPIRY_KEY, null);
  saveAuth({ token: supportToken, actor, tenant });

  const home = planHomes(tenant).at(-1);
  return navigateAfterAuth(home && builtPages.includes(home) ? home : '/dashboard/');
}
