import { type ComponentType, render } from 'preact';
import { lang } from '#core/language.ts';
import { forgetCachedReplies } from '#core/offline/cached-replies.ts';
import { hasUnsavedChanges, leaveUnasked } from '#core/unsaved-work.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { whenIdle } from '../on-demand.ts';
import { LazyView, type PortalViewLoader } from './lazy-view.tsx';
import { type PortalRequestOptions, sendPortalToken } from './portal-requests.ts';
import { createPortalSession, type PortalSession } from './portal-session.ts';
import '#ui/theme/base.css';

interface PortalDeclaration extends Pick<PortalRequestOptions, 'bearer'> {
  session: PortalSession;
  /** Drawn in an `AuthFrame`. It ends by handing the token to `session.keep`. */
  SignIn: ComponentType;
  /** What a signed-in person sees, in a `PortalFrame`. Name its file in `data-first-view`. */
  view: PortalViewLoader;
  /** Such as exchanging a link's one-time code for a token. The page is drawn when it has finished. */
  beforeShowing?: () => unknown;
  /** Clears whatever else the portal keeps of the person, however the session ends. */
  onSignOut?: () => unknown;
}

/**
 * Starts a page for people who sign in apart from staff; its root element has `data-access="portal"`. A session ends
 * with `session.forget()` or a 401. The page then loads afresh, so that nothing of one person is left for the next.
 */
export function startPortal({ session, SignIn, view, bearer, beforeShowing, onSignOut }: PortalDeclaration): void {
  const refusal = createPortalSession({ key: `vexla-portal-refused:${location.pathname}`, keptFor: 'tab' });
  const root = document.body.appendChild(document.createElement('div'));
  const Page = () => (session.token.value ? <LazyView load={view} /> : <SignIn />);

  function onRefused() {
    // The refusal after the form has gone ends the session.
    if (hasUnsavedChanges()) {
      toast(
        lang(
          'Your session has ended. Copy what you typed, then sign in again.',
          'Muda wako umeisha. Nakili ulichoandika, kisha ingia tena.',
        ),
        'warning',
      );
      return;
    }
    refusal.keep('1');
    session.forget();
  }

  async function leave(signedOut: boolean) {
    render(null, root);
    await Promise.allSettled([forgetCachedReplies(), signedOut && onSignOut?.()]);
    await leaveUnasked(() => location.reload());
  }

  function leaveWhenPersonChanges() {
    let shown = session.token.peek();
    session.token.subscribe((token) => {
      if (shown && token !== shown) void leave(!token);
      shown = token;
    });
    addEventListener('storage', () => shown && session.isOutdated() && void leave(false));
  }

  async function start() {
    sendPortalToken(session, { bearer, onRefused });
    await beforeShowing?.();
    render(<Page />, root);
    leaveWhenPersonChanges();
    if (refusal.token.peek()) {
      toast(
        lang('Your session has ended. Please sign in again.', 'Muda wako umeisha. Tafadhali ingia tena.'),
        'warning',
      );
      refusal.forget();
    }
    // Fetched while the person types. A failure is shown when the view is needed.
    await whenIdle()
      .then(view)
      .catch(() => {});
  }

  start().catch(reportError);
}
