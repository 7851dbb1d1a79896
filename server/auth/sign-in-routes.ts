/*
 * Signs people in from the app with a six-digit code sent by mail or SMS. Start opens a challenge
 * and sends the code, and verify meets it and opens a session if one company fits. If several fit,
 * verify answers a list and a selection token, which select trades for a session in the chosen
 * one. The identifier travels in the stored challenge, so later steps never take it from the
 * request. The proved identifier is kept in the session for switching companies.
 */
import * as v from 'valibot';
import { type CodeSent, type CompanyChoice, maskEmail } from '#contract/auth/sign-in.ts';
import { inBoth } from '#contract/both-languages.ts';
import { companyOf } from '#server/platform/company/members.ts';
import { forTenant, type Services } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { servePublic } from '#server/platform/serve.ts';
import { CHALLENGE_MINUTES, meetChallenge, newCode, openChallenge } from './challenges.ts';
import { membershipsOf, normalIdentifier } from './memberships.ts';
import { openSession } from './sessions.ts';

/**
 * Trimmed before the empty check, so a field of mere spaces is refused.
 */
const shortText = v.pipe(v.string(), v.trim(), v.nonEmpty(), v.maxLength(254));
const startBody = v.object({ identifier: shortText });
const verifyBody = v.object({ challengeId: shortText, code: shortText, preferredModule: v.optional(v.string()) });
const selectBody = v.object({ selectionToken: shortText, tenantId: shortText });

function requireAppProof({ headers }: Request): void {
  // An empty header counts as a missing one.
  if (headers.get('x-vexla-app-shell') && headers.get('x-vexla-app-device-id')) return;
  refuse(403, 'app_proof_required', ['Sign in from the installed app.', 'Ingia kupitia programu iliyosakinishwa.']);
}

function sendCode({ outbox }: Services, to: string, code: string, request: Request): void {
  const text = inBoth([
    `${code} is your Vexla sign-in code. It expires in ${CHALLENGE_MINUTES} minutes.`,
    `${code} ni msimbo wako wa kuingia Vexla. Unaisha baada ya dakika ${CHALLENGE_MINUTES}.`,
  ]);
  if (to.includes('@'))
    return outbox.send({
      channel: 'email',
      to,
      subject: inBoth(['Your Vexla sign-in code', 'Msimbo wako wa kuingia Vexla']),
      text,
    });
  // Android hands the message to the app whose hash ends it.
  const appHash = request.headers.get('x-vexla-app-sms-hash') ?? '';
  // The hash is added as a last line only if it is exactly 11 letters, digits or the signs _, +
  // and /. Otherwise the message goes out without it, and the code can still be typed by hand.
  outbox.send({ channel: 'sms', to, text: /^[\w+/]{11}$/.test(appHash) ? `${text}\n${appHash}` : text });
}

/**
 * Each membership is paired with a context of its own company, which opening a session there
 * needs.
 */
function companiesOf(services: Services, identifier: string) {
  return membershipsOf(services, identifier).map((member) => {
    const context = forTenant(services, member.tenantId);
    return { context, member, company: companyOf(context) };
  });
}

/** The answer is the same whether or not anyone has this address. */
const start = servePublic('POST /auth/app-otp/start', { body: startBody }, (context): CodeSent => {
  requireAppProof(context.request);
  const identifier = normalIdentifier(context.body.identifier);
  if (!identifier)
    refuse(400, 'invalid_identifier', [
      'Enter a valid email address or phone number.',
      'Weka barua pepe au namba sahihi ya simu.',
    ]);

  const code = newCode();
  // Comes before the sending, so when too many codes have been asked for, the refusal leaves no
  // message sent. An unknown identifier gets a challenge too.
  const challengeId = openChallenge(context, 'sign-in', identifier, code);
  if (membershipsOf(context, identifier).length > 0) sendCode(context, identifier, code, context.request);
  return {
    challengeId,
    maskedDestination: identifier.includes('@') ? maskEmail(identifier) : `***${identifier.slice(-3)}`,
  };
});

const verify = servePublic('POST /auth/app-otp/verify', { body: verifyBody }, (context) => {
  requireAppProof(context.request);
  const { challengeId, code, preferredModule } = context.body;
  // An unknown, expired or used challenge and a wrong code all end as an empty identifier, and so
  // in the same reply below.
  const identifier = meetChallenge(context, 'sign-in', challengeId, code) ?? '';
  const everyCompany = companiesOf(context, identifier);
  // A reply, not a refusal: the spent attempt must be kept.
  if (everyCompany.length === 0)
    return reply(400, {
      error: 'invalid_code',
      message: inBoth(['The code is invalid or expired.', 'Msimbo si sahihi au muda wake umeisha.']),
    });

  // Other values of the preferred module filter nothing out. For solvane, a company stays if it is
  // of that product line or if the member has the module there.
  const [first, ...others] = everyCompany.filter(
    ({ company, member }) =>
      preferredModule !== 'solvane' || company.productLine === 'solvane' || member.moduleAccess?.includes('solvane'),
  );
  // Also a reply, so the code stays spent and another attempt needs a new one.
  if (!first) return reply(404, { error: 'no_solvane_workspace' });
  if (others.length === 0) return openSession(first.context, first.member, context.request, identifier);

  // The code is used up by now, so the token stands for its proof while the person chooses. It is
  // a challenge of its own and lasts ten minutes.
  return {
    challengeType: 'company_picker',
    tenants: [first, ...others].map(({ company: { tenantId, displayName } }) => ({ tenantId, displayName })),
    selectionToken: openChallenge(context, 'company-choice', identifier),
  } satisfies CompanyChoice;
});

const select = servePublic('POST /auth/app-otp/select', { body: selectBody }, (context) => {
  requireAppProof(context.request);
  const identifier = meetChallenge(context, 'company-choice', context.body.selectionToken) ?? '';
  // The requested company is sought among those of the proved identifier, so naming another finds
  // nothing. The refusal that follows undoes the spending, and the person can choose again with
  // the same token.
  const chosen = companiesOf(context, identifier).find(({ company }) => company.tenantId === context.body.tenantId);
  if (!chosen)
    refuse(400, 'invalid_selection', [
      'This sign-in has expired. Ask for a new code.',
      'Muda wa kuingia umeisha. Omba msimbo mpya.',
    ]);
  return openSession(chosen.context, chosen.member, context.request, identifier);
});

export const signInRoutes = [start, verify, select];
