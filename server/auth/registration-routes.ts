import * as v from 'valibot';
import {
  type EmailVerdict,
  formatTin,
  isEmailAddress,
  isRegisteredName,
  isTin,
  type Registration,
} from '#contract/auth/registration.ts';
import { createCompany } from '#server/platform/company/create-company.ts';
import { refuse } from '#server/platform/refuse.ts';
import { publicRoute, reply } from '#server/platform/route.ts';
import { membershipsOf } from './memberships.ts';
import { newPassword, setPassword } from './passwords.ts';
import { openSession } from './sessions.ts';

const line = v.pipe(v.string(), v.trim(), v.maxLength(254));

export const emailAddress = v.pipe(line, v.toLowerCase(), v.check(isEmailAddress, 'Enter a valid email address.'));

const registration: v.GenericSchema<unknown, Registration> = v.object({
  fullName: v.pipe(line, v.nonEmpty()),
  email: emailAddress,
  phone: v.optional(line, ''),
  password: newPassword,
  businessName: v.pipe(
    line,
    v.check(isRegisteredName, 'Enter your full registered business name (at least two words).'),
  ),
  tin: v.pipe(line, v.check(isTin, 'A TRA TIN must be exactly 9 digits (e.g. 123-456-789).'), v.transform(formatTin)),
  address: v.optional(line, ''),
  plan: v.optional(line, ''),
});

/** This server asks no mail host, so an address of the right form is taken to receive mail. */
const validateEmail = publicRoute('GET /validate-email', (context): EmailVerdict => {
  const email = context.query.email?.trim() ?? '';
  if (email.length > 254 || !isEmailAddress(email)) return { ok: false, reason: 'malformed' };
  return membershipsOf(context, email).length > 0 ? { ok: false, reason: 'taken' } : { ok: true };
});

const register = publicRoute('POST /register', { body: registration }, (services) => {
  const { fullName, email, phone, password, businessName, tin, address, plan } = services.body;
  if (membershipsOf(services, email).length > 0) refuse(409, 'email_taken', 'This email already has a Vexla account.');

  const { context, owner } = createCompany(services, {
    company: { displayName: businessName, email, phone, tin, address, plan },
    owner: { fullName, email, phone },
  });
  setPassword(context, owner.userId, password);
  return reply(201, openSession(context, owner, services.request));
});

export const registrationRoutes = [validateEmail, register];
