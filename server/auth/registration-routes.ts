/*
 * Registers a new company with its first member and signs that member in. The body's schema checks
 * and normalizes the fields before the handler runs, and an address that already belongs to a
 * member is refused. A separate route lets a form ask beforehand whether an address can be used,
 * by the same lookup.
 */
import * as v from 'valibot';
import {
  type EmailVerdict,
  formatTin,
  isRegisteredName,
  isTin,
  type Registration,
} from '#contract/auth/registration.ts';
import { inBoth } from '#contract/both-languages.ts';
import { isEmailAddress } from '#contract/email-address.ts';
import { shortText } from '#contract/field-shapes.ts';
import { createCompany } from '#server/platform/company/create-company.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { servePublic } from '#server/platform/serve.ts';
import { membershipsOf } from './memberships.ts';
import { newPassword, setPassword } from './passwords.ts';
import { openSession } from './sessions.ts';

export const accountEmail = v.pipe(
  shortText,
  v.toLowerCase(),
  v.check(isEmailAddress, inBoth(['Enter a valid email address.', 'Weka barua pepe sahihi.'])),
);

/**
 * The TIN is checked first and formatted after, so 123456789 and 123-456-789 are both stored as
 * 123-456-789. The optional fields become empty strings when left out.
 */
const registration: v.GenericSchema<unknown, Registration> = v.object({
  fullName: v.pipe(shortText, v.nonEmpty()),
  email: accountEmail,
  phone: v.optional(shortText, ''),
  password: newPassword,
  businessName: v.pipe(
    shortText,
    v.check(
      isRegisteredName,
      inBoth([
        'Enter your full registered business name (at least two words).',
        'Weka jina kamili la biashara lililosajiliwa (angalau maneno mawili).',
      ]),
    ),
  ),
  tin: v.pipe(
    shortText,
    v.check(
      isTin,
      inBoth([
        'A TRA TIN must be exactly 9 digits (e.g. 123-456-789).',
        'TIN ya TRA lazima iwe na tarakimu 9 (mfano 123-456-789).',
      ]),
    ),
    v.transform(formatTin),
  ),
  address: v.optional(shortText, ''),
  plan: v.optional(shortText, ''),
});

/** This server asks no mail host, so an address of the right form is taken to receive mail. */
const validateEmail = servePublic('GET /auth/validate-email', (context): EmailVerdict => {
  // A missing address is treated as an empty one. Case is left alone here, since the lookup lowers
  // it.
  const email = context.query.email?.trim() ?? '';
  if (email.length > 254 || !isEmailAddress(email)) return { ok: false, reason: 'malformed' };
  return membershipsOf(context, email).length > 0 ? { ok: false, reason: 'taken' } : { ok: true };
});

const register = servePublic('POST /auth/register', { body: registration }, (services) => {
  const { fullName, email, phone, password, businessName, tin, address, plan } = services.body;
  // Looked up again here, because the form may have skipped the other route, or the address may
  // have been taken since. Confirmed further addresses count as taken as well, but unconfirmed
  // ones do not.
  if (membershipsOf(services, email).length > 0)
    refuse(409, 'email_taken', [
      'This email already has a Vexla account.',
      'Barua pepe hii tayari ina akaunti ya Vexla.',
    ]);

  const { context, owner } = createCompany(services, {
    company: { displayName: businessName, email, phone, tin, address, plan },
    owner: { fullName, email, phone },
  });
  // Needs the new company's context and the owner's id, so it can come only after the company is
  // made.
  setPassword(context, owner.userId, password);
  // No proved identifier is passed, because nothing here has shown that the person receives mail
  // at this address.
  return reply(201, openSession(context, owner, services.request));
});

export const registrationRoutes = [validateEmail, register];
