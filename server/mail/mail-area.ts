/*
 * Gathers the route lists of the mail feature into the one area that the platform is given. A new
 * list of mail routes must be added to the array here to be part of it.
 */
import { defineArea } from '#server/platform/area.ts';
import { accountRoutes } from './account-routes.ts';
import { attachmentRoutes } from './attachment-routes.ts';
import { externalAccountRoutes } from './external-account-routes.ts';
import { hostingRoutes } from './hosting-routes.ts';
import { letterRoutes } from './letter-routes.ts';
import { liveRoutes } from './live-routes.ts';
import { signInRoutes } from './sign-in-routes.ts';
import { sendRoutes } from './writing/send-routes.ts';
import { signatureRoutes } from './writing/signature-routes.ts';

export const mailArea = defineArea({
  modules: [],
  routes: [
    signInRoutes,
    accountRoutes,
    hostingRoutes,
    externalAccountRoutes,
    letterRoutes,
    attachmentRoutes,
    sendRoutes,
    signatureRoutes,
    liveRoutes,
  ],
});
