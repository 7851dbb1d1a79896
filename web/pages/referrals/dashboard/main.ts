import { writeStored } from '#core/storage/storage.ts';
import { startPortal } from '#shell/portal/start-portal.tsx';
import { PROFILE_KEY, session } from '../referrer-session.ts';

if (session.token.peek()) {
  startPortal({
    session,
    // Signing out loads this page afresh, which then leads to the entrance.
    SignIn: () => null,
    view: () => import('./dashboard.tsx'),
    onSignOut: () => writeStored(PROFILE_KEY, null),
  });
} else location.replace('/referrals/');
