/*
 * Redirects to the app login, replacing the current history entry.
 */
import { withRequestedPage } from '#core/session/requested-page.ts';

location.replace(withRequestedPage('/app-login/index.html'));
