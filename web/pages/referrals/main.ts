/*
 * Sends a visitor with a stored token to the dashboard, and others to the entrance.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { Entrance } from './entrance.tsx';
import { session } from './referrer-session.ts';

if (session.token.peek()) location.replace('/referrals/dashboard/');
else startPublicPage(Entrance);
