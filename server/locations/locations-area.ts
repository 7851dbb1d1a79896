/*
 * Puts the trash, branch and warehouse routes together in one area under the 'any-member' setting.
 */
import { defineArea } from '#server/platform/area.ts';
import { branchRoutes } from './branch-routes.ts';
import { trashRoutes } from './trash-routes.ts';
import { warehouseRoutes } from './warehouse-routes.ts';

export const locationsArea = defineArea({
  modules: 'any-member',
  routes: [trashRoutes, branchRoutes, warehouseRoutes],
});
