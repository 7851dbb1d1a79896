import { defineArea } from '#server/platform/area.ts';
import { contactRoutes } from './contact-routes.ts';
import { groupRoutes } from './group-routes.ts';
import { leadRoutes } from './lead-routes.ts';

export const crmArea = defineArea({
  prefix: '/api/crm',
  modules: ['crm', 'messaging'],
  routes: [contactRoutes, groupRoutes, leadRoutes],
});
