import { startPortal } from '#shell/portal/start-portal.tsx';
import { SignIn } from './session/sign-in.tsx';
import { forgetVisit, resolveSession, session } from './session/visit.ts';

Object.assign(globalThis, { VEXLA_MODULE: 'portal-customer' });

// Back can bring the page out of memory as it stood before a payment or a sign-out.
addEventListener('pageshow', ({ persisted }) => persisted && location.reload());

startPortal({
  session,
  SignIn,
  bearer: false,
  view: () => import('./frame/portal-home.tsx'),
  beforeShowing: resolveSession,
  onSignOut: forgetVisit,
});
