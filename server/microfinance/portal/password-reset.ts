import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { shortText } from '#contract/field-shapes.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import { ATTEMPTS, CHALLENGE_MINUTES, meetChallenge, newCode, openChallenge } from '#server/auth/challenges.ts';
import { hasPassword } from '#server/auth/passwords.ts';
import { requireSmsRoute, sendSmsCode } from '#server/messaging/text-messages.ts';
import { companies } from '#server/platform/company/members.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { servePublic } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { institutionName } from '../client-messages.ts';
import { phoneNumber } from '../input-shapes.ts';
import { clients } from '../records.ts';
import { asClient, openSession, portalPassword, requireLongEnough, setPortalPassword } from './borrowers.ts';
import { byPhone, chosenTenantId } from './sign-in.ts';

/** The page names no challenge, so the latest is kept by phone: also for an unknown one, which must look the same. */
const resets = defineCollection<{ phone: string; sealedChallenge: string; expiresAt: number; tries: number }, 'phone'>({
  name: 'mf-portal-resets',
  module: 'microfinance',
  noun: 'password reset',
  idField: 'phone',
  inBackups: false,
});

const resetInput = v.object({ ...byPhone.entries, phone: phoneNumber, otp: shortText, newPassword: portalPassword });

function chosenLender(services: Services, choice: v.InferOutput<typeof byPhone>): TenantContext {
  const tenantId = chosenTenantId(services, choice) ?? '';
  if (companies.acrossTenants(services, { tenantId }).length === 0)
    refuse(404, 'lender_not_found', [
      'Open your MFI link to reset your password.',
      'Fungua kiungo cha taasisi yako ili kuweka upya nenosiri.',
    ]);
  return forTenant(services, tenantId);
}

/** Of clients who share a phone, the one who uses the portal. */
function ownerOf(lender: TenantContext, phone: string): Client | undefined {
  const sharing = clients.list(lender, { phoneNumber: phone });
  return sharing.find(({ clientId }) => hasPassword(lender, clientId)) ?? sharing[0];
}

function sendCode(lender: TenantContext, phone: string): void {
  const code = newCode();
  const challengeId = openChallenge(lender, 'borrower-reset', `${lender.tenantId}:${phone}`, code);
  const expiresAt = Date.now() + CHALLENGE_MINUTES * MINUTE_MS;
  if (resets.find(lender, phone)) resets.remove(lender, phone);
  resets.insert(lender, { phone, sealedChallenge: lender.secrets.seal(challengeId), expiresAt, tries: 0 });
  const text = `${institutionName(lender)}: msimbo wa kuweka upya nenosiri lako ni ${code}. Usimpe mtu yeyote.`;
  // For want of credits, an unknown phone is refused like a known one.
  if (ownerOf(lender, phone)) sendSmsCode(lender, phone, text);
  else requireSmsRoute(lender, phone, text);
}

export const passwordResetRoutes = [
  servePublic(
    'POST /mf/client-portal/forgot-password',
    { body: v.object({ ...byPhone.entries, phone: phoneNumber }) },
    (context) => {
      sendCode(chosenLender(context, context.body), context.body.phone);
      return { ok: true };
    },
  ),

  servePublic('POST /mf/client-portal/reset-password', { body: resetInput }, (context) => {
    const { phone, otp, newPassword } = context.body;
    const lender = chosenLender(context, context.body);
    requireLongEnough(newPassword);
    const reset = resets.find(lender, phone);
    if (!reset || reset.expiresAt <= Date.now())
      refuse(400, 'otp_expired', ['Code expired. Request a new one.', 'Muda wa msimbo umeisha. Omba mwingine.']);
    if (reset.tries >= ATTEMPTS)
      refuse(429, 'too_many_attempts', ['Too many tries. Request a new code.', 'Majaribio mengi. Omba msimbo mpya.']);

    resets.update(lender, phone, { tries: reset.tries + 1 });
    const client =
      meetChallenge(lender, 'borrower-reset', lender.secrets.open(reset.sealedChallenge), otp) &&
      ownerOf(lender, phone);
    // Answered, not thrown: a refusal would undo the count of tries.
    if (!client)
      return reply(400, {
        error: 'invalid_otp',
        message: inBoth(['Wrong code. Try again.', 'Msimbo si sahihi. Jaribu tena.']),
      });
    resets.remove(lender, phone);
    setPortalPassword(asClient(lender, client), client, newPassword);
    return openSession(lender, client);
  }),
];
