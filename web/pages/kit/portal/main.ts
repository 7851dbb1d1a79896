import { startPortal } from '#shell/portal/start-portal.tsx';
import { SampleSignIn, session } from './sample-sign-in.tsx';

// Every part of a portal, on a page that needs no module's data.
startPortal({ session, SignIn: SampleSignIn, view: () => import('./sample-home.tsx') });
