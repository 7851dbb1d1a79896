/*
 * Serves the ways a member can sign in: further email addresses, Google links and the password.
 * The handlers for signed-in users first pass through accountOf, which settles whose account is
 * touched and whether the caller may touch it. A further address takes two requests: addEmail
 * stores it unconfirmed and mails a token, and confirmEmail, which is public, follows that token
 * back to the row.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { DAY_MS } from '#contract/durations.ts';
import { generateMemberPassword } from '#contract/team/member-password.ts';
import { googleLinks } from '#server/auth/google-link-routes.ts';
import { loginEmails } from '#server/auth/memberships.ts';
import { sendPasswordLink } from '#server/auth/password-reset-routes.ts';
import { hasPassword, newPassword, setPassword } from '#server/auth/passwords.ts';
import { accountEmail } from '#server/auth/registration-routes.ts';
import { endSessions, endSessionsOf } from '#server/auth/sessions.ts';
import { returnFromSandbox } from '#server/outside/sandbox-page.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { companyOf, members } from '#server/platform/company/members.ts';
import { requireAdmin } from '#server/platform/company/rights.ts';
import { findGrant, issueToken, revokeToken } from '#server/platform/company/tokens.ts';
import { forTenant, type MemberContext, type TenantContext } from '#server/platform/context.ts';
import { publicLink } from '#server/platform/http/own-hosts.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { requireUnusedEmail } from './member-access.ts';

/**
 * The token is issued and looked up under this same kind; the two must stay equal or the link
 * would not be found.
 */
const CONFIRMATION = 'login-email';
const CONFIRMATION_LIFETIME_MS = DAY_MS;

/** The member named in the path, for an administrator or for that member. */
function accountOf(context: MemberContext & { params: { userId: string } }) {
  // Members reach their own account without further rights; another person's needs an
  // administrator. The check comes before the read, so a refused caller does not learn whether the
  // id exists.
  if (context.params.userId !== context.userId) requireAdmin(context.member);
  return members.get(context, context.params.userId);
}

/**
 * Leaves the password and the open sessions alone; a caller that wants those gone must end them
 * itself.
 */
export function forgetSignInMethods(context: TenantContext, userId: string): void {
  for (const { id } of loginEmails.list(context, { userId })) loginEmails.remove(context, id);
  for (const { googleSub } of googleLinks.list(context, { userId })) googleLinks.remove(context, googleSub);
}

const listMethods = serve('GET /auth/team/members/:userId/login-emails', (context) => {
  const { userId } = accountOf(context);
  return {
    loginEmails: loginEmails.list(context, { userId }).map(({ email, confirmed }) => ({ email, confirmed })),
    googleLinks: googleLinks.list(context, { userId }).map(({ googleSub, email }) => ({ googleSub, email })),
    hasPassword: hasPassword(context, userId),
  };
});

const addEmail = serve(
  'POST /auth/team/members/:userId/login-emails',
  { body: v.object({ email: accountEmail }) },
  (context) => {
    const { userId, fullName } = accountOf(context);
    const { email } = context.body;
    requireUnusedEmail(context, email);
    // The row's id becomes the token's subject, which is how confirmEmail later knows which
    // address to confirm.
    const { id } = loginEmails.insert(context, { userId, email, confirmed: false });
    const { token } = issueToken(context, id, { kind: CONFIRMATION, lifetimeMs: CONFIRMATION_LIFETIME_MS });
    const link = publicLink(`/api/auth/team/confirm-email/${token}`, context.request);
    const text = inBoth([
      `Confirm this address to sign in to ${companyOf(context).displayName} as ${fullName}: ${link}`,
      `Thibitisha anwani hii ili kuingia ${companyOf(context).displayName} kama ${fullName}: ${link}`,
    ]);
    context.outbox.send({
      channel: 'email',
      to: email,
      subject: inBoth(['Confirm your Vexla sign-in email', 'Thibitisha barua pepe yako ya kuingia Vexla']),
      text,
    });
    return { ok: true };
  },
);

const confirmEmail = servePublic('GET /auth/team/confirm-email/:token', (context) => {
  const grant = findGrant(context, context.params.token, CONFIRMATION);
  if (!grant) refuse(404, 'link_expired', ['This link is no longer valid.', 'Kiungo hiki hakitumiki tena.']);
  // The visitor may not be signed in to a company, so the grant supplies the one in which the
  // address is updated.
  const company = forTenant(context, grant.tenantId);
  loginEmails.update(company, grant.subjectId, { confirmed: true });
  // Revoking the token makes the link work once; a second visit gets the 404 above.
  revokeToken(company, grant);
  return returnFromSandbox('/app-login/');
});

const removeEmail = serve('DELETE /auth/team/members/:userId/login-emails/:email', (context) => {
  const where = { userId: accountOf(context).userId, email: context.params.email.toLowerCase() };
  loginEmails.remove(context, (loginEmails.findBy(context, where) ?? refuseAsMissing('login email')).id);
  // Comes after the lookup, so an unknown address is refused before any session ends. Sessions
  // opened with the member's other identifiers go on.
  endSessionsOf(context, where.userId, where.email);
  return { ok: true };
});

const unbindGoogle = serve('DELETE /auth/team/members/:userId/google-links/:googleSub', (context) => {
  const where = { userId: accountOf(context).userId, googleSub: context.params.googleSub };
  googleLinks.remove(context, (googleLinks.findBy(context, where) ?? refuseAsMissing('google link')).googleSub);
  return { ok: true };
});

/**
 * A password is required in the set mode alone; the other two modes share a branch without one.
 */
const passwordBody = v.variant('mode', [
  v.object({ mode: v.literal('set'), password: newPassword }),
  v.object({ mode: v.picklist(['link', 'generate']) }),
]);

const resetPassword = serve('POST /auth/team/members/:userId/set-password', { body: passwordBody }, (context) => {
  const { userId, email, fullName } = accountOf(context);
  const { body } = context;
  // This branch returns before the steps that store a password, end the sessions and write the
  // audit entry.
  if (body.mode === 'link') {
    sendPasswordLink(context, email, context.request);
    return {
      message: inBoth([
        `A set-password link was emailed to ${email}.`,
        `Kiungo cha kuweka nenosiri kimetumwa kwa ${email}.`,
      ]),
    };
  }

  const password = body.mode === 'set' ? body.password : generateMemberPassword();
  setPassword(context, userId, password);
  endSessions(context, userId);
  recordAudit(context, { entityType: 'member', entityId: userId, action: 'password_reset', summary: fullName });
  // Whoever chose the password knows it already, so only a generated one goes on to be emailed.
  if (body.mode === 'set') return { message: inBoth(['The password was changed.', 'Nenosiri limebadilishwa.']) };

  const text = inBoth([`Your new Vexla password is ${password}`, `Nenosiri lako jipya la Vexla ni ${password}`]);
  context.outbox.send({
    channel: 'email',
    to: email,
    subject: inBoth(['Your new Vexla password', 'Nenosiri lako jipya la Vexla']),
    text,
  });
  return { message: inBoth([`A new password was emailed to ${email}.`, `Nenosiri jipya limetumwa kwa ${email}.`]) };
});

export const signInMethodRoutes = [listMethods, addEmail, confirmEmail, removeEmail, unbindGoogle, resetPassword];
