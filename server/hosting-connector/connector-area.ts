/*
 * Joins the connector's routes and its recurring work into one area, so that the server can take
 * them in as a unit.
 */
import { defineArea } from '#server/platform/area.ts';
import { catalogRoutes } from './catalog-routes.ts';
import { clientRoutes } from './client-routes.ts';
import { connectionRoutes } from './connection-routes.ts';
import { serveConnected } from './connection.ts';
import { statsOf } from './figures.ts';
import { inboundRoute } from './inbound-hook.ts';
import { invoiceRoutes } from './invoice-routes.ts';
import { destinationRoutes } from './migrations/destination.ts';
import { jobRoutes } from './migrations/job-routes.ts';
import { stepRunningJobs } from './migrations/job-steps.ts';
import { orderRoutes } from './order-routes.ts';
import { serviceRoutes } from './service-routes.ts';

/**
 * A route list takes effect through this array, so a new one must be added here. The stats route
 * is built in place because it is a single handler; stepRunningJobs is handed over, not called.
 */
export const connectorArea = defineArea({
  modules: ['whmcs_connector'],
  routes: [
    connectionRoutes,
    inboundRoute,
    serveConnected('GET /whmcs-connector/stats', statsOf),
    catalogRoutes,
    invoiceRoutes,
    clientRoutes,
    serviceRoutes,
    orderRoutes,
    destinationRoutes,
    jobRoutes,
  ],
  dueWork: [stepRunningJobs],
});
