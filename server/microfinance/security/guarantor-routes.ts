/*
 * Keeps the guarantors of loan applications and records their consent, either with a photo or
 * signature as evidence or with a code sent by SMS. Sending stores one sealed code for a guarantor
 * and texts it; verifying compares what the officer types with that code, and a match confirms the
 * guarantor through the same function that records the other evidence. Handlers that name a
 * guarantor reach it through guarantorOf, which checks scope. The limit on sending and the limit
 * on guessing are separate counts.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { optionalLongText, requiredLongText, requiredName, shortText } from '#contract/field-shapes.ts';
import { GUARANTOR_STATUSES } from '#contract/microfinance/applications/application-requests.ts';
import type { Guarantor } from '#contract/microfinance/applications/application.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { newCode } from '#server/auth/challenges.ts';
import { forgetTries, spendTry } from '#server/auth/tries.ts';
import { sendSmsCode } from '#server/messaging/text-messages.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { changeRecord, createRecord } from '../change-log.ts';
import { institutionName, shillings } from '../client-messages.ts';
import { isSecurityInScope } from '../files/stored-files.ts';
import { clearableAmount, clearableText, phoneNumber, withReason } from '../input-shapes.ts';
import { applications, guarantors } from '../records.ts';

const CODE_MINUTES = 10;
const CODE_ATTEMPTS = 5;

interface ConsentCode {
  codeId: string;
  guarantorId: string;
  sealedCode: string;
  sentTo: string;
  expiresAt: number;
  attemptsLeft: number;
}

/**
 * Codes are short-lived and useless after a restore, so they stay out of backups.
 */
const codes = defineCollection<ConsentCode, 'codeId'>({
  name: 'mf-consent-codes',
  module: 'microfinance',
  noun: 'consent code',
  idField: 'codeId',
  inBackups: false,
});

/**
 * Edits use these fields too, and not as a partial form: the required ones must be sent again. An
 * omitted nationalIdType or relationship is written as nida or other, so a caller who wants to
 * keep the stored value has to send it.
 */
const guarantorInput = v.object({
  firstName: requiredName(),
  lastName: requiredName(),
  nationalId: requiredName(),
  nationalIdType: v.optional(shortText, 'nida'),
  phoneNumber,
  relationship: v.optional(shortText, 'other'),
  occupation: requiredName(),
  employer: clearableText,
  monthlyIncome: clearableAmount,
  collateralDescription: clearableText,
  collateralValue: clearableAmount,
});

const newGuarantor = v.object({ ...guarantorInput.entries, applicationId: shortText });
/**
 * The application is not among the fields, so a guarantor stays with the one they were added to.
 */
const guarantorChanges = v.object({ ...guarantorInput.entries, ...withReason });
const statusChange = v.object({ status: v.picklist(GUARANTOR_STATUSES), declineReason: optionalLongText });
const evidence = v.object({ method: v.picklist(['photo', 'signature']), evidenceUrl: requiredLongText });

type Context = MemberContext & { params: { guarantorId: string } };

/**
 * Out of scope is answered in the same way as missing, and the handlers below rely on getting a
 * guarantor they may touch.
 */
function guarantorOf(context: Context): Guarantor {
  const guarantor = guarantors.get(context, context.params.guarantorId);
  return isSecurityInScope(context, guarantor) ? guarantor : refuseAsMissing(guarantors.noun);
}

/**
 * Consent replaces an earlier refusal: the status becomes confirmed and the decline reason is
 * emptied in the same write. A code leaves no evidence address, so that argument is optional.
 */
function recordConsent(context: Context, consentMethod: Guarantor['consentMethod'], consentEvidenceUrl?: string) {
  const consent = { consentMethod, consentEvidenceUrl, consentAt: now().toISOString() };
  const changes = { ...consent, status: 'confirmed', declineReason: undefined };
  return changeRecord(context, guarantors, guarantorOf(context).guarantorId, changes, { action: 'consented' });
}

/**
 * Sending and verifying must build the same key, or a successful consent would not clear the count
 * of codes sent.
 */
const askedOf = (guarantorId: string) => `consent:${guarantorId}`;

function sendCode(context: Context) {
  // The number is read from the guarantor's record and not from the request, so the code goes to
  // the number on file.
  const { guarantorId, applicationId, phoneNumber: sentTo } = guarantorOf(context);
  // Each new code allows five more guesses, and costs an SMS.
  spendTry(context, askedOf(guarantorId));
  const { clientName, requestedAmount } = applications.get(context, applicationId);
  const code = newCode();
  // Older codes go first, so that a guarantor has one code at a time and its five guesses are the
  // only ones open. The try is spent before this, so a refusal there leaves the earlier code in
  // place.
  for (const { codeId } of codes.list(context, { guarantorId })) codes.remove(context, codeId);
  const expiresAt = now().getTime() + CODE_MINUTES * MINUTE_MS;
  // Only the sealed form is stored. The plain code goes into the SMS, and the reply to the officer
  // holds just the phone number.
  const sealedCode = context.secrets.seal(code);
  codes.insert(context, { guarantorId, sentTo, sealedCode, expiresAt, attemptsLeft: CODE_ATTEMPTS });

  const text = `${institutionName(context)}: ukikubali kumdhamini ${clientName} kwa mkopo wa ${shillings(requestedAmount)}, mpe afisa msimbo ${code}.`;
  sendSmsCode(context, sentTo, text);
  return { phoneNumber: sentTo };
}

function verifyCode(context: Context, typed: string) {
  const { guarantorId, phoneNumber: sentTo } = guarantorOf(context);
  // The number is part of the search, so a code sent to an old number stops working once the
  // guarantor's number is changed.
  const sent = codes.findBy(context, { guarantorId, sentTo });
  // Expiry and spent guesses are checked before the code is compared, so the right code is refused
  // too after five wrong ones. At the exact moment of expiry it still counts.
  if (!sent || sent.attemptsLeft === 0 || sent.expiresAt < now().getTime()) {
    refuse(400, 'otp_expired', [
      'This code is no longer valid. Send a new one.',
      'Msimbo huu hautumiki tena. Tuma mpya.',
    ]);
  }
  if (context.secrets.open(sent.sealedCode) !== typed) {
    // The count is lowered before the answer, from 5 to 4 on the first wrong guess. The answer is
    // a returned reply and not a refusal, so the handler ends normally after this write.
    codes.update(context, sent.codeId, { attemptsLeft: sent.attemptsLeft - 1 });
    return reply(400, {
      error: 'invalid_otp',
      message: inBoth(['That is not the code that was sent.', 'Huo si msimbo uliotumwa.']),
    });
  }
  // A code serves once. Forgetting the tries lets codes be sent again from a fresh count if
  // consent is needed later.
  codes.remove(context, sent.codeId);
  forgetTries(context, askedOf(guarantorId));
  return recordConsent(context, 'otp');
}

const permission = lending.right('manage_clients');

export const guarantorRoutes = [
  serve('GET /mf/guarantors', (context) => {
    const { applicationId, loanId } = context.query;
    const listed = guarantors.list(context, { applicationId, loanId });
    return { guarantors: listed.filter((guarantor) => isSecurityInScope(context, guarantor)) };
  }),

  serve('POST /mf/guarantors', { permission, body: newGuarantor }, (context) => {
    // The loan is copied from the application, which must be in scope, and not taken from the
    // request.
    const { loanId } = getInScope(context, applications, context.body.applicationId);
    return reply(201, createRecord(context, guarantors, { ...context.body, loanId, status: 'pending' }));
  }),

  serve('PUT /mf/guarantors/:guarantorId', { permission, body: guarantorChanges }, (context) => {
    const { editReason: reason, ...changes } = context.body;
    return changeRecord(context, guarantors, guarantorOf(context).guarantorId, changes, { reason });
  }),

  serve('PATCH /mf/guarantors/:guarantorId/status', { permission, body: statusChange }, (context) => {
    const { status, declineReason } = context.body;
    const { guarantorId } = guarantorOf(context);
    // The decline reason serves twice, as a field of the guarantor and as the reason in the change
    // log.
    return changeRecord(context, guarantors, guarantorId, { status, declineReason }, { reason: declineReason });
  }),

  serve('POST /mf/guarantors/:guarantorId/consent/record', { permission, body: evidence }, (context) =>
    recordConsent(context, context.body.method, context.body.evidenceUrl),
  ),

  serve('POST /mf/guarantors/:guarantorId/consent/otp/send', { permission }, sendCode),

  serve(
    'POST /mf/guarantors/:guarantorId/consent/otp/verify',
    { permission, body: v.object({ otp: shortText }) },
    (context) => verifyCode(context, context.body.otp),
  ),
];
