/*
 * Starts the partner portal, loading the partner's data before the home view is shown.
 */
import { startPortal } from '#shell/portal/start-portal.tsx';
import { loadHome, session, shown } from './partner-session.ts';
import { WayIn } from './way-in.tsx';

startPortal({ session, bearer: false, SignIn: WayIn, view: loadHome, beforeShowing: () => shown.load() });
