import * as v from 'valibot';
import { MINUTE_MS } from '#contract/durations.ts';
import { returnFromSandbox, sandboxPage } from '#server/outside/sandbox-page.ts';
import { members } from '#server/platform/company/members.ts';
import { findGrant, issueToken, revokeToken } from '#server/platform/company/tokens.ts';
import { forTenant, type Services } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

const CONSENT = 'google-link';
const CONSENT_LIFETIME_MS = 15 * MINUTE_MS;

export const googleLinks = defineCollection<{ googleSub: string; userId: string; email: string }, 'googleSub'>({
  name: 'google-links',
  module: 'auth',
  noun: 'google link',
  idField: 'googleSub',
  idPrefix: 'sandbox',
  inBackups: false,
});

function consentOf(services: Services, token: string) {
  const grant = findGrant(services, token, CONSENT) ?? refuse(404, 'link_expired', 'This link is no longer valid.');
  const company = forTenant(services, grant.tenantId);
  const { userId, email } = members.get(company, grant.subjectId);
  return { grant, company, account: { userId, email } };
}

/** The account is always bound to the member who is signed in, since it takes the person to consent. */
export const googleLinkRoutes = [
  serve('POST /auth/link-google/start', (context) => {
    const { token } = issueToken(context, context.userId, { kind: CONSENT, lifetimeMs: CONSENT_LIFETIME_MS });
    return { redirectUrl: `/api/auth/link-google/sandbox/${token}`, sandbox: true };
  }),

  servePublic('GET /auth/link-google/sandbox/:token', (context) =>
    sandboxPage({
      title: 'Link a Google account',
      facts: [['Account', consentOf(context, context.params.token).account.email]],
      buttons: [
        ['allow', 'Allow'],
        ['deny', 'Deny'],
      ],
    }),
  ),

  servePublic('POST /auth/link-google/sandbox/:token', { body: v.object({ decision: v.string() }) }, (context) => {
    const { grant, company, account } = consentOf(context, context.params.token);
    revokeToken(company, grant);
    if (context.body.decision === 'allow' && !googleLinks.findBy(company, account))
      googleLinks.insert(company, account);
    return returnFromSandbox('/settings/', { tab: 'security' });
  }),
];
