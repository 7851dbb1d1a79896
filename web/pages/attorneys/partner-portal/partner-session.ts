/*
 * Turns the link a partner was sent into the portal's data and keeps the resulting session for the
 * tab. The resource tries the kept session first, then the token in the address, and fails with a
 * message when neither is there. Signing in stores the session id together with the token that
 * opened it, and a later load compares that token with the address before it resumes.
 */
import type { PartnerView } from '#contract/attorneys/partner-portal-requests.ts';
import { lang } from '#core/language.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { fail, isPassing, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { readForTab, writeForTab } from '#core/storage/storage.ts';
import { leaveUnasked } from '#core/unsaved-work.ts';
import { createPortalSession } from '#shell/portal/portal-session.ts';

const portal = createModuleData();

export const session = createPortalSession({ key: 'attorneysPartnerSessionId', keptFor: 'tab' });

/** Keeps which link opened the session: another one, opened in the same tab, may be another partner's. */
const OPENED_BY = 'attorneysPartnerLink';

export const loadHome = () => import('./partner-home.tsx');

async function signIn(token: string): Promise<Result<PartnerView>> {
  const opened = await portal.call('POST /attorneys/partner-portal/sessions', { body: { token } });
  // When no session can be opened, the token itself reads the view. Nothing is kept then, so the
  // next load starts from the token again.
  if (!opened.ok) return portal.call('GET /attorneys/partner-portal', { query: { token } });
  const sessionId = opened.data.session?.sessionId;
  if (sessionId) {
    session.keep(sessionId);
    writeForTab(OPENED_BY, token);
  }
  return opened;
}

export const shown = createResource(async (): Promise<Result<PartnerView>> => {
  const token = new URLSearchParams(location.search).get('token');
  const sessionId = session.token.peek();
  // An address without a token counts as the same link, so the kept session is resumed.
  const isOfThisLink = !token || token === readForTab(OPENED_BY);
  const resumed =
    sessionId && isOfThisLink
      ? await portal.call('GET /attorneys/partner-portal/session', { query: { sessionId } })
      : undefined;
  // A failure that isPassing accepts is returned with the session still kept. After another
  // failure the session is dropped before the token is tried.
  if (resumed && (resumed.ok || isPassing(resumed))) return resumed;
  session.forget();
  if (token) return signIn(token);
  return fail(
    resumed || readForTab(OPENED_BY)
      ? lang(
          'Your session has expired. Open the link from the firm again.',
          'Muda wako umeisha. Fungua tena kiungo kutoka kwa kampuni.',
        )
      : lang('Open the link that the firm sent you.', 'Fungua kiungo ulichotumiwa na kampuni.'),
  );
});

/** The link leaves the address first, or the page would sign in again by itself. */
export function signOut(): void {
  history.replaceState(null, '', location.pathname);
  // Were the link left here, the reload would report an expired session instead of asking for the
  // link.
  writeForTab(OPENED_BY, null);
  session.forget();
  void leaveUnasked(() => location.reload());
}
