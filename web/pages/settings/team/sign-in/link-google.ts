import { safeWebUrl } from '#core/outside-text/safe-url.ts';
import { failureText } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { goToUnasked } from '#core/unsaved-work.ts';
import { toast } from '#ui/feedback/toast.tsx';

/** Leaves for Google's sign-in, which binds the account to whoever is signed in here. */
export async function startGoogleLink(unavailable: string): Promise<void> {
  const result = await serverData.call('POST /auth/link-google/start', { body: {} });
  const signInPage = result.ok && safeWebUrl(result.data.redirectUrl);
  if (signInPage) await goToUnasked(signInPage);
  else toast(result.ok ? unavailable : failureText(result, unavailable), 'error');
}
