/*
 * Handles referrers' accounts and what they see of their own records. Registration and login are
 * public, and both end by answering a portal token with a short profile. The other routes run
 * through the portal, which supplies the signed-in referrer as the context's subject, and their
 * reads and writes are keyed by that referrer's id. Payout methods pass through one helper that
 * keeps a single default among them.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { isEmailAddress } from '#contract/email-address.ts';
import { requiredName, shortText } from '#contract/field-shapes.ts';
import { isValidTzPhone, normalizePhone } from '#contract/phone-number.ts';
import { isPassword, newPassword, setPassword } from '#server/auth/passwords.ts';
import { forgetTries, spendTry } from '#server/auth/tries.ts';
import { defineArea } from '#server/platform/area.ts';
import { forTenant, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { servePublic } from '#server/platform/serve.ts';
import { addSamples, entries, payoutMethods, type Referrer, referrerPortal, referrers } from './referrers.ts';

const { portalRoute } = referrerPortal;

/** Referrers belong to no company, so their records are kept under the programme's own name. */
const PROGRAMME = 'referral-programme';

/**
 * The schema lower-cases the email, so registration, login and the count of tries all use one
 * spelling. The password is merely capped in length here; the rule for new passwords is applied at
 * registration.
 */
const credentials = v.object({
  email: v.pipe(shortText, v.toLowerCase()),
  password: v.pipe(v.string(), v.maxLength(1024)),
});
const registration = v.object({ ...credentials.entries, fullName: shortText, phone: v.optional(shortText) });
const methodInput = v.object({
  channel: requiredName(),
  accountNumber: requiredName(inBoth(['Enter the account number.', 'Weka namba ya akaunti.'])),
  accountName: requiredName(inBoth(['Enter the name on the account.', 'Weka jina lililo kwenye akaunti.'])),
  bankName: v.optional(shortText),
  bankBranch: v.optional(shortText),
  isDefault: v.boolean(),
});

/**
 * The referral code is derived, not stored: an id ending in `9f3c21ab` gives `9F3C21AB`.
 */
const profileOf = ({ fullName, email, referrerId }: Referrer) => ({
  fullName,
  email,
  referralCode: referrerId.slice(-8).toUpperCase(),
});
const signIn = (context: TenantContext, referrer: Referrer) => ({
  token: referrerPortal.signIn(context, referrer.referrerId).token,
  referrer: profileOf(referrer),
});

/**
 * Rewrites the flag on every method of the referrer, so the old default is cleared in the same
 * pass that sets the new one. The chosen id must be one of this referrer's, or they would all end
 * up false.
 */
function makeDefault(context: TenantContext, referrerId: string, chosenId: string) {
  for (const { payoutMethodId } of payoutMethods.list(context, { referrerId })) {
    payoutMethods.update(context, payoutMethodId, { isDefault: payoutMethodId === chosenId });
  }
}

export const referrersArea = defineArea({
  modules: [],
  routes: [
    servePublic('POST /referrals/auth/register', { body: registration }, (context) => {
      // The password is split off so that it does not reach the referrer's record; `setPassword`
      // takes it separately.
      const { password, ...person } = context.body;
      if (person.fullName.length < 2)
        refuse(400, 'invalid_name', ['Please enter your full name.', 'Tafadhali andika jina kamili.']);
      if (!isEmailAddress(person.email))
        refuse(400, 'invalid_email', ['Invalid email address.', 'Barua pepe si sahihi.']);
      if (!v.is(newPassword, password))
        refuse(400, 'weak_password', [
          'Use a password of at least 8 characters.',
          'Tumia nenosiri lenye angalau herufi 8.',
        ]);
      // Login looks an email up across tenants and takes the first match, so the email has to be
      // unused in all of them, not just in the programme.
      if (referrers.acrossTenants(context, { email: person.email }).length > 0)
        refuse(409, 'email_taken', ['That email is already registered.', 'Barua pepe hii imeshatumika.']);
      const programme = forTenant(context, PROGRAMME);
      const referrer = referrers.insert(programme, person);
      // The password is filed under the id that the insert has just produced, in the same tenant
      // context, so it must come second.
      setPassword(programme, referrer.referrerId, password);
      return signIn(programme, referrer);
    }),
    servePublic('POST /referrals/auth/login', { body: credentials }, (context) => {
      const { email } = context.body;
      // A try is spent before the lookup, so that guesses at unknown emails count as well.
      spendTry(context, `referrer:${email}`);
      const [referrer] = referrers.acrossTenants(context, { email });
      // An unknown email still needs a tenant here; the programme stands in until the next check
      // refuses it.
      const programme = forTenant(context, referrer?.tenantId ?? PROGRAMME);
      // Both failures give the same answer, so a caller is not told whether the email exists.
      if (!referrer || !isPassword(programme, referrer.referrerId, context.body.password))
        refuse(401, 'invalid_credentials', ['Invalid email or password.', 'Barua pepe au nenosiri si sahihi.']);
      forgetTries(context, `referrer:${email}`);
      return signIn(programme, referrer);
    }),
    portalRoute('GET /referrals/me/dashboard', (context) => {
      const { referrerId } = context.subject;
      // Referrals, earnings and payouts share one collection and differ by `kind`; each list comes
      // newest first.
      const listed = (kind: string) =>
        entries.list(context, { referrerId, kind }, { orderBy: 'date', descending: true });
      return {
        referrer: profileOf(context.subject),
        payoutMethods: payoutMethods.list(context, { referrerId }),
        referrals: listed('referral'),
        earnings: listed('earning'),
        payouts: listed('payout'),
        sandbox: true,
      };
    }),
    portalRoute('POST /referrals/me/payout-methods', { body: methodInput }, (context) => {
      const { referrerId } = context.subject;
      const { channel, accountNumber: typed, isDefault } = context.body;
      // Any channel other than `bank` is taken as mobile money, so its account number must be a
      // phone number.
      if (channel !== 'bank' && !isValidTzPhone(typed))
        refuse(400, 'invalid_phone', [
          'Enter a valid Tanzania mobile number.',
          'Weka namba sahihi ya simu ya Tanzania.',
        ]);
      const accountNumber = channel === 'bank' ? typed : `+${normalizePhone(typed)}`;
      // `accountNumber` follows the spread so that the normalized number replaces the typed one.
      const { payoutMethodId } = payoutMethods.insert(context, { ...context.body, accountNumber, referrerId });
      // The count includes the method just inserted, so 1 means it is the first, which becomes the
      // default even when not asked for.
      if (isDefault || payoutMethods.count(context, { referrerId }) === 1)
        makeDefault(context, referrerId, payoutMethodId);
      return { payoutMethodId };
    }),
    portalRoute('POST /referrals/me/payout-methods/:payoutMethodId/default', (context) => {
      // The id comes from the path, so it is resolved through the owner field before any flags are
      // changed.
      const { referrerId, payoutMethodId } = context.own(payoutMethods, context.params.payoutMethodId, 'referrerId');
      makeDefault(context, referrerId, payoutMethodId);
      return { ok: true };
    }),
    portalRoute('POST /referrals/me/sandbox-records', (context) => {
      addSamples(context, context.subject.referrerId);
      return { sandbox: true };
    }),
  ],
});
