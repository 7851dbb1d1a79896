import { refuseAsNotConfigured } from '#server/outside/not-configured.ts';
import { defineArea } from '#server/platform/area.ts';
import { route } from '#server/platform/route.ts';

export const hostingBillingArea = defineArea({
  prefix: '/api/whmcs-connector',
  modules: ['accounting', 'whmcs_connector'],
  routes: [route('POST /invoices/mark-paid', () => refuseAsNotConfigured('WHMCS'))],
});
