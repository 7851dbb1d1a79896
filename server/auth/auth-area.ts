import { defineArea } from '#server/platform/area.ts';
import { revokeToken } from '#server/platform/company/tokens.ts';
import { publicRoute, route } from '#server/platform/route.ts';
import { companySwitchRoutes } from './company-switch-routes.ts';
import { passwordResetRoutes } from './password-reset-routes.ts';
import { registrationRoutes } from './registration-routes.ts';
import { describeSession, renewSession } from './sessions.ts';
import { signInRoutes } from './sign-in-routes.ts';

export const authArea = defineArea({
  prefix: '/api/auth',
  modules: 'any-member',
  routes: [
    publicRoute('GET /health', () => ({ ok: true })),
    route('GET /session', (context) => describeSession(context, context.member)),
    route('POST /refresh', renewSession),
    route('POST /logout', (context) => {
      revokeToken(context, context.grant);
      return { ok: true };
    }),
    signInRoutes,
    companySwitchRoutes,
    registrationRoutes,
    passwordResetRoutes,
  ],
});
