/*
 * Hands the shared portal shell the session, sign-in screen, lazily loaded home and the hooks
 * around them.
 */
import { startPortal } from '#shell/portal/start-portal.tsx';
import { exchangeHandOverCode, forgetLenders, session } from './borrower-session.ts';
import { Entrance } from './entrance.tsx';

startPortal({
  session,
  SignIn: Entrance,
  view: () => import('./portal-home.tsx'),
  beforeShowing: exchangeHandOverCode,
  onSignOut: forgetLenders,
});
