/*
 * Groups the team's routes into two areas open to any member, leaving finer rights to the
 * handlers. The second area serves the module catalogue and the roles in it.
 */
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { invitationRoutes } from './invitation-routes.ts';
import { memberRoutes } from './member-routes.ts';
import { moduleCatalog } from './module-catalog.ts';
import { roleCatalog } from './role-catalog.ts';
import { signInMethodRoutes } from './sign-in-methods.ts';

export const teamArea = defineArea({
  modules: 'any-member',
  routes: [memberRoutes, signInMethodRoutes, invitationRoutes],
});

export const moduleCatalogArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /tenants/modules', (context) => ({ modules: moduleCatalog(context) })),
    serve('GET /tenants/modules/:moduleKey/roles', (context) => {
      // Searching the catalogue first means that a key it does not list is refused as missing,
      // rather than answered with an empty role list.
      const entry = moduleCatalog(context).find(({ moduleKey }) => moduleKey === context.params.moduleKey);
      return roleCatalog(context, entry ?? refuseAsMissing('module'));
    }),
  ],
});
