/*
 * Lets a borrower who has forgotten the password set a new one with a code sent by SMS. The first
 * route opens a code and texts it, and the second checks it, stores the password and signs the
 * borrower in. Both settle on a lender first, because codes and clients belong to one lender.
 */
import * as v from 'valibot';
import { shortText } from '#contract/field-shapes.ts';
import { meetCode, openCode } from '#server/auth/sent-codes.ts';
import { requireSmsRoute, sendSmsCode } from '#server/messaging/text-messages.ts';
import { companies } from '#server/platform/company/members.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { servePublic } from '#server/platform/serve.ts';
import { institutionName } from '../client-messages.ts';
import { phoneNumber } from '../input-shapes.ts';
import { clients } from '../records.ts';
import { asClient, openSession, portalPassword, requireLongEnough, setPortalPassword } from './borrowers.ts';
import { byPhone, chosenTenantId } from './sign-in.ts';

/**
 * The phone shape after the spread replaces the one in byPhone. Both routes do this, so that they
 * arrive at the same receiver for the same number.
 */
const resetInput = v.object({ ...byPhone.entries, phone: phoneNumber, otp: shortText, newPassword: portalPassword });

function chosenLender(services: Services, choice: v.InferOutput<typeof byPhone>): TenantContext {
  const tenantId = chosenTenantId(services, choice) ?? '';
  // The lender must be found before a context is made for it, so a made-up id ends in a 404 before
  // any code is opened or checked.
  if (companies.acrossTenants(services, { tenantId }).length === 0)
    refuse(404, 'lender_not_found', [
      'Open your MFI link to reset your password.',
      'Fungua kiungo cha taasisi yako ili kuweka upya nenosiri.',
    ]);
  return forTenant(services, tenantId);
}

/**
 * The lender is part of the key, so a code sent for one lender does not open the same phone's
 * account at another.
 */
const receiverAt = ({ tenantId }: TenantContext, phone: string) => `borrower-reset:${tenantId}:${phone}`;

const ownersOf = (lender: TenantContext, phone: string) => clients.list(lender, { phoneNumber: phone });

/**
 * An unknown phone has a code too, so that it looks the same. Where clients share a phone, as husband and wife may, no
 * code can tell them apart.
 */
function sendCode(lender: TenantContext, phone: string): void {
  const code = openCode(lender, receiverAt(lender, phone));
  const owners = ownersOf(lender, phone);
  const message =
    owners.length > 1
      ? 'namba hii inatumiwa na wateja zaidi ya mmoja. Wasiliana na ofisi yetu ikuwekee nenosiri jipya.'
      : `msimbo wa kuweka upya nenosiri lako ni ${code}. Usimpe mtu yeyote.`;
  const text = `${institutionName(lender)}: ${message}`;
  // For want of credits, an unknown phone is refused like a known one.
  if (owners.length > 0) sendSmsCode(lender, phone, text);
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
    // Checked before the code, so that a password that is too short costs neither a try nor the
    // code.
    requireLongEnough(newPassword);
    const outcome = meetCode(lender, receiverAt(lender, phone), otp);
    if (outcome === 'expired')
      refuse(400, 'otp_expired', ['Code expired. Request a new one.', 'Muda wa msimbo umeisha. Omba mwingine.']);
    // A wrong code yields no owners, so it meets the same refusal as a right code for an unknown
    // or shared phone.
    const [client, ...others] = outcome === 'right' ? ownersOf(lender, phone) : [];
    if (!client || others.length > 0)
      refuse(400, 'invalid_otp', ['Wrong code. Try again.', 'Msimbo si sahihi. Jaribu tena.']);
    // A new password ends the old sessions, so the new session is opened after it.
    setPortalPassword(asClient(lender, client), client, newPassword);
    return openSession(lender, client);
  }),
];
