/*
 * Lets a person choose a new password through a mailed link. The link's token is a challenge
 * without a code, so holding it is the proof, and the address comes from the stored challenge and
 * not from the reset request. A reset changes the password in each company that knows the address
 * and ends the member's sessions there.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { forTenant, type Services } from '#server/platform/context.ts';
import { publicLink } from '#server/platform/http/own-hosts.ts';
import { refuse } from '#server/platform/refuse.ts';
import { servePublic } from '#server/platform/serve.ts';
import { CHALLENGE_MINUTES, meetChallenge, openChallenge } from './challenges.ts';
import { membershipsOf } from './memberships.ts';
import { newPassword, setPassword } from './passwords.ts';
import { accountEmail } from './registration-routes.ts';
import { endSessions } from './sessions.ts';

export function sendPasswordLink(services: Services, email: string, request: Request): void {
  // Opened before the address is looked up, so that an unknown address counts against the same
  // limits as a known one.
  const token = openChallenge(services, 'password-reset', email);
  if (membershipsOf(services, email).length === 0) return;
  // In the fragment, the token reaches no server's log.
  const link = publicLink(`/forgot-password/#token=${token}`, request);
  const text = inBoth([
    `Choose a new Vexla password within ${CHALLENGE_MINUTES} minutes: ${link}`,
    `Chagua nenosiri jipya la Vexla ndani ya dakika ${CHALLENGE_MINUTES}: ${link}`,
  ]);
  services.outbox.send({
    channel: 'email',
    to: email,
    subject: inBoth(['Reset your Vexla password', 'Weka upya nenosiri lako la Vexla']),
    text,
  });
}

/** The answer is the same whether or not anyone has this address. */
const requestLink = servePublic(
  'POST /auth/forgot-password',
  { body: v.object({ email: accountEmail }) },
  (context) => {
    sendPasswordLink(context, context.body.email, context.request);
    return { ok: true };
  },
);

const resetBody = v.object({ token: v.string(), password: newPassword });

const reset = servePublic('POST /auth/reset-password', { body: resetBody }, (context) => {
  // Meeting the challenge deletes it along with other reset links for this address, so an older
  // mail stops working too.
  const email = meetChallenge(context, 'password-reset', context.body.token);
  if (!email)
    refuse(400, 'invalid_token', [
      'This link has expired. Ask for a new one.',
      'Muda wa kiungo hiki umeisha. Omba kingine.',
    ]);

  // Passwords are kept per company: a person in two companies has two records, and one link sets
  // both.
  for (const { tenantId, userId } of membershipsOf(context, email)) {
    const company = forTenant(context, tenantId);
    setPassword(company, userId, context.body.password);
    // Whoever was signed in with the old password must sign in again.
    endSessions(company, userId);
  }
  return { ok: true };
});

export const passwordResetRoutes = [requestLink, reset];
