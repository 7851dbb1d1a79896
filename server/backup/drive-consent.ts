/*
 * Connects a company to its sandbox drive through a consent page. An administrator posts a return
 * address and receives the address of the page; the decision made there either stores the
 * connection or goes back with an error.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { defineConsent } from '#server/outside/consent-page.ts';
import { returnFromSandbox } from '#server/outside/sandbox-page.ts';
import { companyOf } from '#server/platform/company/members.ts';
import { serve } from '#server/platform/serve.ts';
import { driveConnection } from './drive-backups.ts';

const consent = defineConsent('drive-consent', {
  path: '/backup/drive/sandbox',
  title: inBoth(['Connect a drive', 'Unganisha hifadhi']),
  facts: ({ company, member }) => [
    [inBoth(['Company', 'Kampuni']), companyOf(company).displayName],
    [inBoth(['Account', 'Akaunti']), member.email],
  ],
  decide({ company, member: { email }, returnUrl }, isAllowed) {
    if (!isAllowed) return returnFromSandbox(returnUrl, { drive_error: 'access_denied' });
    // The moment of connecting matters later: until there is a first backup, nextBackupAt counts
    // the cycle from this day. A denial returns earlier and leaves the connection as it was.
    driveConnection.merge(company, { googleEmail: email, connectedAt: new Date().toISOString() });
    return returnFromSandbox(returnUrl, { drive_connected: '1', email });
  },
});

export const consentRoutes = [
  serve('POST /backup/drive/connect', { admin: true, body: v.object({ returnUrl: v.string() }) }, (context) => ({
    authorizeUrl: consent.addressFor(context, context.body.returnUrl),
    sandbox: true,
  })),
  ...consent.routes,
];
