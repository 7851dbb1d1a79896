import { defineArea } from '#server/platform/area.ts';
import { route } from '#server/platform/route.ts';
import { invitationRoutes } from './invitation-routes.ts';
import { memberRoutes } from './member-routes.ts';
import { moduleCatalog } from './module-catalog.ts';
import { signInMethodRoutes } from './sign-in-methods.ts';

export const teamArea = defineArea({
  prefix: '/api/auth/team',
  routes: [memberRoutes, signInMethodRoutes, invitationRoutes],
});

export const moduleCatalogArea = defineArea({
  prefix: '/api/tenants',
  routes: [route('GET /modules', (context) => ({ modules: moduleCatalog(context) }))],
});
