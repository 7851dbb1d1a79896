/*
 * Lets members look after their own sign-in: sessions, password and the two-factor setting, and
 * lets administrators make API keys. Sessions and keys are both token grants, told apart by the
 * apiKeyLabel in their details. Listing, revoking one and revoking the others all start from
 * sessionsOf, so they agree on which grants belong to the person.
 */
import * as v from 'valibot';
import type { SessionEntry } from '#contract/auth/account-security.ts';
import { DAY_MS } from '#contract/durations.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import {
  hashOf,
  issueToken,
  revokeToken,
  SESSION,
  type TokenGrant,
  tokenGrants,
} from '#server/platform/company/tokens.ts';
import { forTenant, type MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { otherMemberships } from './company-switch-routes.ts';
import { googleLinkRoutes } from './google-link-routes.ts';
import { isPassword, newPassword, setPassword } from './passwords.ts';
import { forgetTries, spendTry } from './tries.ts';

const API_KEY_LIFETIME_MS = 365 * DAY_MS;

/** By user id. */
const twoFactor = defineCompanyValue<Record<string, boolean>>('two-factor', {}, { inBackups: false });

/**
 * Names a grant to the browser without giving out its stored token hash. The id is not stored:
 * revokeSession works it out again for each session to find the match, so both sides must use this
 * function.
 */
const sessionIdOf = (grant: TokenGrant) => hashOf(grant.tokenHash).slice(0, 24);

/** The person's live sessions, here and in their other companies, newest first. */
function sessionsOf(context: MemberContext) {
  // Each company is read under its own tenant and with the user id that the person has there.
  // Expired grants are left out, so they can be neither seen nor revoked by id.
  return [context, ...otherMemberships(context)]
    .flatMap(({ tenantId, userId }) =>
      tokenGrants.list(forTenant(context, tenantId), { subjectId: userId, kind: SESSION }),
    )
    .filter(({ expiresAt }) => Date.parse(expiresAt) > Date.now())
    .toSorted((first, second) => second.createdAt.localeCompare(first.createdAt));
}

const listSessions = serve('GET /auth/sessions', (context) => ({
  sessions: sessionsOf(context).map((grant): SessionEntry => ({
    sessionId: sessionIdOf(grant),
    tenantId: grant.tenantId,
    current: grant.tokenHash === context.grant.tokenHash,
    createdAt: grant.createdAt,
    expiresAt: grant.expiresAt,
    apiKeyLabel: grant.details?.apiKeyLabel,
  })),
}));

const revokeSession = serve('POST /auth/sessions/revoke', { body: v.object({ sessionId: v.string() }) }, (context) => {
  // The search covers only the caller's own live sessions, so the id of someone else's is answered
  // as missing.
  const grant =
    sessionsOf(context).find((one) => sessionIdOf(one) === context.body.sessionId) ?? refuseAsMissing('session');
  // The grant may belong to another of the person's companies, so it is revoked under its own
  // tenant and not under the current one.
  revokeToken(forTenant(context, grant.tenantId), grant);
  return { ok: true };
});

/** API keys stay: each is withdrawn by itself. */
const revokeOthers = serve('POST /auth/sessions/revoke-all', (context) => {
  for (const grant of sessionsOf(context)) {
    // Skips the session that makes this request, which would otherwise sign the person out here
    // too.
    if (grant.tokenHash === context.grant.tokenHash || grant.details?.apiKeyLabel) continue;
    revokeToken(forTenant(context, grant.tenantId), grant);
  }
  return { ok: true };
});

/**
 * The current password is limited only in length, so one that no longer meets the rules for new
 * passwords can still be entered and replaced.
 */
const passwordChange = v.object({ currentPassword: v.pipe(v.string(), v.maxLength(1024)), newPassword });

const changePassword = serve('POST /auth/change-password', { body: passwordChange }, (context) => {
  // Tries are counted per person within a company, apart from other accounts.
  const account = `password:${context.tenantId}:${context.userId}`;
  // The try is spent before the password is compared, so a wrong guess has already been counted
  // when the refusal comes.
  spendTry(context, account);
  // Not 401, which pages take for the end of the session.
  if (!isPassword(context, context.userId, context.body.currentPassword)) {
    // This call must not return: the lines after it clear the count and set the new password.
    refuse(400, 'wrong_password', ['The current password is not correct.', 'Nenosiri la sasa si sahihi.']);
  }
  forgetTries(context, account);
  setPassword(context, context.userId, context.body.newPassword);
  return { ok: true };
});

const switchTwoFactor = serve('PATCH /auth/2fa', { body: v.object({ enabled: v.boolean() }) }, (context) => {
  const { enabled } = context.body;
  // Only switching on needs a phone number; switching off works without one.
  if (enabled && !context.member.phone)
    refuse(409, 'phone_required', [
      'Your account needs a phone number for the codes.',
      'Akaunti yako inahitaji namba ya simu ya kupokea misimbo.',
    ]);
  // Merging touches this person's entry alone, as one record holds the setting for the whole
  // company.
  twoFactor.merge(context, { [context.userId]: enabled });
  return { enabled };
});

/**
 * A person who has never set two-factor has no entry, and the comparison with true reports that as
 * off.
 */
export const accountSecurityArea = defineArea({
  modules: 'any-member',
  routes: [
    listSessions,
    revokeSession,
    revokeOthers,
    changePassword,
    serve('GET /auth/2fa', (context) => ({ enabled: twoFactor.read(context)[context.userId] === true })),
    switchTwoFactor,
    googleLinkRoutes,
  ],
});

/**
 * The label is trimmed before it is tested, so one made of spaces is refused.
 */
const keyRequest = v.object({ label: v.pipe(v.string(), v.trim(), v.nonEmpty(), v.maxLength(100)) });

/** A key is a long-lived token of the administrator who made it, so it is listed and revoked with their sessions. */
export const apiKeysArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('POST /tenants/api-keys', { admin: true, body: keyRequest }, (context) => {
      const { label } = context.body;
      // The label in the details is what marks the token as a key: the session list shows it, and
      // revoke-all passes over the grants that have one.
      const options = { lifetimeMs: API_KEY_LIFETIME_MS, details: { apiKeyLabel: label } };
      const { token, expiresAt } = issueToken(context, context.userId, options);
      // The audit entry records the label and the administrator's user id, not the key itself.
      recordAudit(context, { entityType: 'api_key', entityId: context.userId, action: 'created', summary: label });
      return reply(201, { key: token, expiresAt });
    }),
  ],
});
