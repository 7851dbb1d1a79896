import { refuseAsNotConfigured } from '#server/outside/not-configured.ts';
import { defineArea } from '#server/platform/area.ts';
import { route } from '#server/platform/route.ts';

export const hostingAccountArea = defineArea({
  prefix: '/api/web-hosting',
  modules: 'any-member',
  routes: [route('GET /settings/integrations', () => refuseAsNotConfigured('Web hosting'))],
});
