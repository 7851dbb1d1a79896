/*
 * Joins the sign-in, company switch, registration and password reset routes into one area, and
 * adds a health check and the routes that describe, renew or end the caller's session.
 */
import { defineArea } from '#server/platform/area.ts';
import { revokeToken } from '#server/platform/company/tokens.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { companySwitchRoutes } from './company-switch-routes.ts';
import { passwordResetRoutes } from './password-reset-routes.ts';
import { registrationRoutes } from './registration-routes.ts';
import { describeSession, renewSession } from './sessions.ts';
import { signInRoutes } from './sign-in-routes.ts';

export const authArea = defineArea({
  modules: 'any-member',
  routes: [
    servePublic('GET /auth/health', () => ({ ok: true })),
    serve('GET /auth/session', (context) => describeSession(context, context.member)),
    serve('POST /auth/refresh', renewSession),
    serve('POST /auth/logout', (context) => {
      // Ends just the token that this request came with, so the member's sessions on other devices
      // go on.
      revokeToken(context, context.grant);
      return { ok: true };
    }),
    signInRoutes,
    companySwitchRoutes,
    registrationRoutes,
    passwordResetRoutes,
  ],
});
