import * as v from 'valibot';
import { MINUTE_MS } from '#contract/durations.ts';
import { emailAddress, optionalText, requiredText } from '#contract/field-shapes.ts';
import { newPassword } from '#server/auth/passwords.ts';
import { defineArea } from '#server/platform/area.ts';
import { requireAdmin } from '#server/platform/company/rights.ts';
import { findGrant, issueToken } from '#server/platform/company/tokens.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { publicRoute, route } from '#server/platform/route.ts';
import { sandboxPage } from '../sandbox-page.ts';
import { deliverLetter } from './letters.ts';
import { setTruePassword } from './mailboxes.ts';

const PREFIX = '/api/hosting-sandbox';
const SIGN_ON = 'hosting-sign-on';

/** The address that signs its holder in to one of the provider's panels, for a few minutes. */
export function signOnAddress(context: TenantContext, request: Request, panel: string, facts: Record<string, string>) {
  const { token } = issueToken(context, panel, { kind: SIGN_ON, lifetimeMs: 5 * MINUTE_MS, details: facts });
  return new URL(`${PREFIX}/panel/${token}`, request.url).href;
}

const showPanel = publicRoute('GET /panel/:pass', ({ params, ...services }) => {
  const grant = findGrant(services, params.pass, SIGN_ON) ?? refuse(404, 'link_expired', 'This link has expired.');
  return sandboxPage({ title: grant.subjectId, facts: Object.entries(grant.details ?? {}), buttons: [] });
});

const letterInput = v.object({
  mailbox: emailAddress,
  from: requiredText(),
  subject: optionalText,
  bodyText: optionalText,
  bodyHtml: optionalText,
});

const deliver = route('POST /letters', { body: letterInput }, (context) => {
  const { mailbox, ...letter } = context.body;
  return { uid: deliverLetter(context, mailbox, letter).uid, sandbox: true };
});

const passwordInput = v.object({ mailbox: emailAddress, password: newPassword });

const changePassword = route('POST /password', { body: passwordInput }, (context) => {
  requireAdmin(context.member);
  setTruePassword(context, context.body.mailbox, context.body.password);
  return { sandbox: true };
});

export const hostingSandboxArea = defineArea({
  prefix: PREFIX,
  modules: ['whmcs_connector'],
  routes: [showPanel, deliver, changePassword],
});
