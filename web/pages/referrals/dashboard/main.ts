import { useLayoutEffect } from 'preact/hooks';
import { writeStored } from '#core/storage/storage.ts';
import { startPortal } from '#shell/portal/start-portal.tsx';
import { PROFILE_KEY, session } from '../referrer-session.ts';

/** Signing out loads this page afresh, which then leads to the entrance. */
function WayToEntrance() {
  useLayoutEffect(() => location.replace('/referrals/'), []);
  return null;
}

startPortal({
  session,
  SignIn: WayToEntrance,
  view: () => import('./dashboard.tsx'),
  onSignOut: () => writeStored(PROFILE_KEY, null),
});
