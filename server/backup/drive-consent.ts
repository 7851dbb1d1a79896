import * as v from 'valibot';
import { MINUTE_MS } from '#contract/durations.ts';
import { returnFromSandbox, sandboxPage } from '#server/outside/sandbox-page.ts';
import { companyOf, members } from '#server/platform/company/members.ts';
import { findGrant, issueToken, revokeToken } from '#server/platform/company/tokens.ts';
import { forTenant, type Services } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { driveConnection } from './drive-backups.ts';

const CONSENT = 'drive-consent';
const CONSENT_LIFETIME_MS = 15 * MINUTE_MS;

function openConsent(services: Services, token: string) {
  const grant = findGrant(services, token, CONSENT) ?? refuse(404, 'link_expired', 'This link is no longer valid.');
  const tenant = forTenant(services, grant.tenantId);
  return { grant, tenant, email: members.get(tenant, grant.subjectId).email };
}

/** Connecting leaves the app for the drive's consent page, which a one-time link ties to the company. */
export const consentRoutes = [
  serve('POST /backup/drive/connect', { admin: true, body: v.object({ returnUrl: v.string() }) }, (context) => {
    const details = { returnUrl: context.body.returnUrl };
    const { token } = issueToken(context, context.userId, { kind: CONSENT, lifetimeMs: CONSENT_LIFETIME_MS, details });
    return { authorizeUrl: `/api/backup/drive/sandbox/${token}`, sandbox: true };
  }),

  servePublic('GET /backup/drive/sandbox/:token', (context) => {
    const { tenant, email } = openConsent(context, context.params.token);
    return sandboxPage({
      title: 'Connect a drive',
      facts: [
        ['Company', companyOf(tenant).displayName],
        ['Account', email],
      ],
      buttons: [
        ['allow', 'Allow'],
        ['deny', 'Deny'],
      ],
    });
  }),

  servePublic(
    'POST /backup/drive/sandbox/:token',
    { body: v.object({ decision: v.picklist(['allow', 'deny']) }) },
    (context) => {
      const { grant, tenant, email } = openConsent(context, context.params.token);
      const returnUrl = grant.details?.returnUrl ?? '/';
      revokeToken(tenant, grant);
      if (context.body.decision === 'deny') return returnFromSandbox(returnUrl, { drive_error: 'access_denied' });
      driveConnection.merge(tenant, { googleEmail: email, connectedAt: new Date().toISOString() });
      return returnFromSandbox(returnUrl, { drive_connected: '1', email });
    },
  ),
];
