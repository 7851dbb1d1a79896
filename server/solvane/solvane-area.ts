/*
 * Puts the solvane module together: its routes, the work that falls due with time, and the two
 * public ways in. Signing up checks that neither identifier is known, creates a company whose
 * owner has access to this one module, and then opens a session for that owner. The other public
 * route only redirects to the login page. The remaining routes come from the neighbouring route
 * files and are joined in one area at the end.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { requiredName } from '#contract/field-shapes.ts';
import { membershipsOf } from '#server/auth/memberships.ts';
import { accountEmail } from '#server/auth/registration-routes.ts';
import { openSession } from '#server/auth/sessions.ts';
import { returnFromSandbox } from '#server/outside/sandbox-page.ts';
import { defineArea } from '#server/platform/area.ts';
import { createCompany } from '#server/platform/company/create-company.ts';
import { refuse } from '#server/platform/refuse.ts';
import { servePublic } from '#server/platform/serve.ts';
import { automationRoutes } from './automations/automation-routes.ts';
import { runAutomations } from './automations/run-rules.ts';
import { callRoutes } from './call-routes.ts';
import { cardRoutes } from './cards/card-routes.ts';
import { sendDueCards } from './cards/card-sending.ts';
import { designRoutes } from './cards/design-routes.ts';
import { gateRoutes } from './cards/gate-routes.ts';
import { cardListRoutes } from './cards/list-routes.ts';
import { dropExpiredMedia, publicCardRoutes } from './cards/public-routes.ts';
import { claimRoutes } from './claim-routes.ts';
import { eventRoutes, makeScheduledMeetings } from './event-routes.ts';
import { expenseRoutes } from './expense-routes.ts';
import { guestRoutes } from './guest-routes.ts';
import { importRoutes } from './import-routes.ts';
import { requiredPhone } from './input-shapes.ts';
import { organiserRoutes } from './organiser-routes.ts';
import { paymentOptionRoutes } from './payment-option-routes.ts';
import { paymentRoutes } from './payment-routes.ts';
import { shareReportRoute } from './share-report.ts';
import { sendWaitingJobs, smsJobRoutes } from './sms-job-routes.ts';
import { smsLinkRoutes } from './sms/sms-link.ts';
import { templateRoutes } from './sms/template-routes.ts';

/**
 * Valibot's object shape drops keys that are not listed, so an extra field such as the forceNew
 * that the test sends has no effect on the handler.
 */
const registration = v.object({
  name: requiredName(inBoth(['Enter your name.', 'Andika jina lako.'])),
  email: accountEmail,
  phone: requiredPhone,
});

/** Typing an address proves nothing, so a known one never opens its owner's workspace. */
const signUp = servePublic('POST /auth/register-solvane', { body: registration }, (services) => {
  const { name, email, phone } = services.body;
  // One known identifier is enough to refuse: a new email with a known phone gets 409, and so does
  // the reverse. The check has to stand before createCompany, or a refused visitor would leave a
  // company behind.
  if ([email, phone].some((identifier) => membershipsOf(services, identifier).length > 0)) {
    refuse(409, 'account_exists', [
      'This email address or number already has an account. Please sign in.',
      'Barua pepe au namba hii tayari ina akaunti. Tafadhali ingia.',
    ]);
  }
  // The same name, email and phone describe both the company and its owner, since the form asks
  // for them once.
  const { context, owner } = createCompany(services, {
    company: { displayName: name, email, phone, productLine: 'solvane' },
    owner: { fullName: name, email, phone, moduleAccess: ['solvane'] },
  });
  // The session is opened in the context of the company just created, so the visitor is signed in
  // without a separate login.
  return openSession(context, owner, services.request);
});

/** This server signs in with codes alone, so the Google button leads to that sign-in. */
const googleSignIn = servePublic('GET /auth/google/start', () =>
  returnFromSandbox('/login/', { redirect: '/solvane/', module: 'solvane' }),
);

/**
 * A route that is not listed here is not served by this area. The functions under dueWork answer
 * no request; they act when their time has come, as the tests show by calling runDueWork with a
 * chosen moment.
 */
export const solvaneArea = defineArea({
  modules: ['solvane'],
  routes: [
    signUp,
    googleSignIn,
    eventRoutes,
    importRoutes,
    guestRoutes,
    paymentRoutes,
    callRoutes,
    expenseRoutes,
    paymentOptionRoutes,
    organiserRoutes,
    claimRoutes,
    smsJobRoutes,
    shareReportRoute,
    cardRoutes,
    gateRoutes,
    cardListRoutes,
    designRoutes,
    publicCardRoutes,
    templateRoutes,
    automationRoutes,
    smsLinkRoutes,
  ],
  dueWork: [makeScheduledMeetings, sendWaitingJobs, sendDueCards, runAutomations, dropExpiredMedia],
});
