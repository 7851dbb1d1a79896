/*
 * Lets a member connect Google contacts through a sandbox consent page, then serves sandbox labels
 * and people to whoever presents a matching access token. The agreement is kept as one grant per
 * member, which the status, token and disconnect routes all consult. The steps run in order:
 * `start-url` gives the consent address, the decision stores the grant, the token route issues a
 * token, and the people routes check token and grant on each request.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { HOUR_MS } from '#contract/durations.ts';
import { defineConsent } from '#server/outside/consent-page.ts';
import { sandboxLabels, sandboxPeople } from '#server/outside/google-people.ts';
import { REFUSED, returnFromSandbox } from '#server/outside/sandbox-page.ts';
import { findGrant, issueToken } from '#server/platform/company/tokens.ts';
import { forTenant, type Services } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { pagingOf } from '#server/platform/store/query.ts';

/**
 * Tokens are issued and looked up under this same kind; if the two places differed,
 * `requireAccessToken` would not find what the token route issued.
 */
const ACCESS = 'google-access';

/** One for each member who has agreed. */
export const googleGrants = defineCollection<{ userId: string }, 'userId'>({
  name: 'crm-google-grants',
  module: 'crm',
  noun: 'Google connection',
  idField: 'userId',
  inBackups: false,
});

function requireAccessToken(context: Services & { request: Request }): void {
  const token = context.request.headers.get('authorization')?.replace(/^Bearer /, '') ?? '';
  const grant = findGrant(context, token, ACCESS);
  // A token alone is not enough: the member's grant is looked up as well, so disconnecting cuts
  // off tokens that were issued earlier. The tenant is taken from the token's own record, because
  // these routes are public and bring no signed-in member.
  if (!grant || !googleGrants.find(forTenant(context, grant.tenantId), grant.subjectId))
    refuse(403, 'access_denied', ['The access token is not valid.', 'Tokeni ya ufikiaji si sahihi.']);
}

const consent = defineConsent('google-consent', {
  path: '/sandbox/google-consent',
  title: inBoth(['Connect Google Contacts', 'Unganisha anwani za Google']),
  facts: ({ member }) => [
    [inBoth(['Account', 'Akaunti']), member.email],
    [inBoth(['Asks to', 'Inaomba']), inBoth(['Read your contacts', 'Kusoma anwani zako'])],
  ],
  decide({ company, member: { userId }, returnUrl }, isAllowed) {
    // Agreeing a second time keeps the existing grant instead of inserting another for the same
    // `userId`. A refusal stores nothing and leaves an earlier grant as it is.
    if (isAllowed && !googleGrants.find(company, userId)) googleGrants.insert(company, { userId });
    return returnFromSandbox(returnUrl, isAllowed ? {} : REFUSED);
  },
});

const peopleRoutes = [
  servePublic('GET /sandbox/google-people/v1/contactGroups', (context) => {
    requireAccessToken(context);
    // The list narrows each label to three fields, while the route for a single label returns it
    // whole.
    return {
      contactGroups: sandboxLabels().map(({ resourceName, name, groupType }) => ({ resourceName, name, groupType })),
    };
  }),

  servePublic('GET /sandbox/google-people/v1/contactGroups/:id', (context) => {
    requireAccessToken(context);
    return (
      sandboxLabels().find(({ resourceName }) => resourceName === `contactGroups/${context.params.id}`) ??
      refuseAsMissing('label')
    );
  }),

  servePublic('GET /sandbox/google-people/v1/people/me/connections', (context) => {
    requireAccessToken(context);
    // The page token is simply the next offset as text. With 1001 people and a page size of 1000,
    // the first answer carries '1000' as `nextPageToken`; the second holds one person and no
    // token, which ends the paging.
    const { limit, offset } = pagingOf(
      { limit: context.query.pageSize, offset: context.query.pageToken },
      { most: 1000 },
    );
    const people = sandboxPeople();
    const end = offset + limit;
    return { connections: people.slice(offset, end), nextPageToken: end < people.length ? String(end) : undefined };
  }),
];

/** The member is always the token's, whichever `userId` the request names. */
export const googleConnectionRoutes = [
  serve('GET /auth/google-contacts/status', (context) => ({
    connected: Boolean(googleGrants.find(context, context.userId)),
  })),

  serve('POST /auth/google-contacts/start-url', { body: v.object({ redirect: v.string() }) }, (context) => ({
    redirectUrl: consent.addressFor(context, context.body.redirect),
  })),

  serve('POST /auth/google-contacts/disconnect', (context) => {
    // A member without a grant skips the removal and gets the same answer, so the request can be
    // repeated.
    if (googleGrants.find(context, context.userId)) googleGrants.remove(context, context.userId);
    return { connected: false };
  }),

  serve('GET /auth/google-contacts/token', (context) => {
    // The result is not used. The call stands before `issueToken` so that a member without a grant
    // gets no token.
    googleGrants.get(context, context.userId);
    return { accessToken: issueToken(context, context.userId, { kind: ACCESS, lifetimeMs: HOUR_MS }).token };
  }),

  ...consent.routes,
  ...peopleRoutes,
];
