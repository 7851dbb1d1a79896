/*
 * Signs people in to mail and out again. A hosting client proves an address with an emailed code
 * and enters as admin, while a mailbox holder gives the mailbox's password and enters as user.
 * Both ways look for the account across tenants first and then switch to the tenant that holds it,
 * because the person and the token are made there. The code way takes two calls, joined by the
 * challenge id that the first one returns.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { isEmailAddress } from '#contract/email-address.ts';
import { domainOf, mailboxKey } from '#contract/mail/account.ts';
import { CHALLENGE_MINUTES, meetChallenge, newCode, openChallenge } from '#server/auth/challenges.ts';
import { findHostedMailbox } from '#server/outside/hosting/mailboxes.ts';
import { hostingClients } from '#server/outside/hosting/provider.ts';
import { revokeToken } from '#server/platform/company/tokens.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { servePublic } from '#server/platform/serve.ts';
import { type MailPerson, mailPortal, mailRoute, personFor } from './mail-people.ts';
import { tryPassword } from './password-attempts.ts';
import { savePassword } from './seats.ts';

const addressInput = v.object({ email: v.string() });
const passwordInput = v.object({ email: v.string(), password: v.string() });
const codeInput = v.object({ challengeId: v.string(), code: v.string() });

/**
 * Returns the key form of the address, so the lookups and the challenge work with one spelling of
 * it.
 */
export function requireAddress(typed: string): string {
  const address = mailboxKey(typed);
  return isEmailAddress(address)
    ? address
    : refuse(400, 'invalid_email', ['This is not an email address.', 'Hii si barua pepe.']);
}

/**
 * The first match is taken if several tenants have a client with this email, and undefined means
 * there is none.
 */
const findClient = (services: Services, email: string) => hostingClients.acrossTenants(services, { email })[0];

function signIn(context: TenantContext, address: string, role: MailPerson['role']) {
  return { token: mailPortal.signIn(context, personFor(context, address, role).personId).token };
}

/**
 * The answer `mailbox` means only that no client has the address; it does not say that such a
 * mailbox exists.
 */
const identify = servePublic('POST /mail/auth/identify', { body: addressInput }, (context) => ({
  kind: findClient(context, requireAddress(context.body.email)) ? 'admin' : 'mailbox',
}));

const sendCode = servePublic('POST /mail/auth/otp/start', { body: addressInput }, (context) => {
  const email = requireAddress(context.body.email);
  if (!findClient(context, email))
    refuse(404, 'account_not_found', [
      'No hosting account has this address.',
      'Hakuna akaunti ya hosting yenye anwani hii.',
    ]);
  const code = newCode();
  const challengeId = openChallenge(context, 'mail-sign-in', email, code);
  context.outbox.send({
    channel: 'email',
    to: email,
    subject: inBoth(['Your Vexla Mail sign-in code', 'Msimbo wako wa kuingia Vexla Mail']),
    text: inBoth([
      `Your Vexla Mail code is ${code}. It expires in ${CHALLENGE_MINUTES} minutes.`,
      `Msimbo wako wa Vexla Mail ni ${code}. Unaisha baada ya dakika ${CHALLENGE_MINUTES}.`,
    ]),
  });
  return { challengeId, maskedDestination: `${email.slice(0, 1)}•••@${domainOf(email)}` };
});

const signInByCode = servePublic('POST /mail/auth/otp/verify', { body: codeInput }, (context) => {
  // The email comes from the challenge that was met and not from the request, so a code signs in
  // the address it was sent to. If the client has gone since then, the answer is the same as for a
  // wrong code.
  const email = meetChallenge(context, 'mail-sign-in', context.body.challengeId, context.body.code);
  const client = email && findClient(context, email);
  if (!client)
    return reply(400, {
      error: 'invalid_code',
      message: inBoth(['The code is wrong or has expired.', 'Msimbo si sahihi au muda wake umeisha.']),
    });
  return signIn(forTenant(context, client.tenantId), client.email, 'admin');
});

const signInByPassword = servePublic('POST /mail/auth/password', { body: passwordInput }, (context) => {
  const { email, password } = context.body;
  const mailbox = findHostedMailbox(context, requireAddress(email));
  const tenant = mailbox && forTenant(context, mailbox.tenantId);
  // An unknown mailbox and a wrong password get the same answer, so the reply does not tell which
  // addresses exist.
  if (!tenant || !tryPassword(tenant, mailbox, password)) {
    return reply(400, {
      error: 'invalid_credentials',
      message: inBoth(['The address or the password is wrong.', 'Anwani au nenosiri si sahihi.']),
    });
  }
  // Saved only once it has been accepted. It replaces an older saved password, so after a change
  // of password openMailbox works again from this sign-in on.
  savePassword(tenant, mailbox.address, password);
  return signIn(tenant, mailbox.address, 'user');
});

const signOut = mailRoute('POST /mail/auth/logout', (context) => {
  revokeToken(context, context.grant);
  return { ok: true };
});

export const signInRoutes = [identify, sendCode, signInByCode, signInByPassword, signOut];
