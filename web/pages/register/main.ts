/*
 * Forwards to the app's registration page, unless the legacy redirect takes over first.
 */
import { withRequestedPage } from '#core/session/landing/requested-page.ts';
import { redirectLegacyNativeAuthPages } from '#core/surface/legacy-sign-in.ts';

if (!redirectLegacyNativeAuthPages()) location.replace(withRequestedPage('/app-register/index.html'));
