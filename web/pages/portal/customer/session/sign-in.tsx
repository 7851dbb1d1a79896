/*
 * Signs a customer in with a one-time code in two steps. SignIn starts at IdentifierStep, which
 * checks an email or phone number, asks for a code and hands the resulting CodeRequest back
 * through onSent. That request is kept in a signal, and its presence switches the page to
 * CodeStep, which verifies the code against the same person, company and branch. On success the
 * session id is stored and the page address is opened with that session in it. Both steps call
 * through withoutSession, as there is no session yet.
 */
import { useSignal } from '@preact/signals';
import { isEmailAddress } from '#contract/email-address.ts';
import { lang } from '#core/language.ts';
import { fail, failureText, mapResult } from '#core/requests/request.ts';
import { askOnce } from '#core/saves/save.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { goToUnasked } from '#core/unsaved-work.ts';
import { AuthFrame } from '#shell/public/auth-frame.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { addressKeys, addressOf, gateState, SESSION_KEY, TENANT_KEY, withoutSession } from './visit.ts';

/** ju***@example.com, or +255****678. */
function maskedDestination(identifier: string): string {
  // An email keeps at most two characters before the @, so a one-letter name shows that letter and
  // the stars. The domain stays readable.
  const at = identifier.indexOf('@');
  if (at > 0) return `${identifier.slice(0, Math.min(2, at))}***${identifier.slice(at)}`;
  const digits = identifier.replaceAll(/\D/g, '');
  // Three digits are shown at each end, so with fewer than 9 there would be too little left to
  // hide, and general words stand in.
  if (digits.length < 9) return lang('your phone/email', 'simu au barua pepe yako');
  // The greedy match runs from the first digit to the last and takes spaces between them along,
  // while a leading plus stays: +255 712 345 678 becomes +255****678.
  return identifier.replace(/\d.*\d/, `${digits.slice(0, 3)}****${digits.slice(-3)}`);
}

const BRAND = { name: 'Vexla Portal', icon: '/assets/portal-icon-192.png' };

/**
 * What the code was asked for. The second step sends it back whole together with the code, so both
 * requests name the same person and place.
 */
interface CodeRequest {
  identifier: string;
  tenantId?: string | undefined;
  branchId?: string | undefined;
}

/**
 * Company and branch as the page address names them, under the long or the short key. With || an
 * empty parameter counts as absent, which lets the short key, and later the remembered company,
 * take its place.
 */
const addressedPlace = {
  tenantId: addressKeys.get('tenantId') || addressKeys.get('tenant') || undefined,
  branchId: addressKeys.get('branchId') || addressKeys.get('branch') || undefined,
};

/**
 * One text for each value of gateState. The empty text of no_session is falsy, so a plain first
 * visit shows no notice.
 */
const gateNotices = () => ({
  no_session: '',
  expired: lang(
    'That link or session has expired. Sign in with a code.',
    'Muda wako au wa kiungo hicho umeisha. Ingia kwa msimbo.',
  ),
  invalid: lang(
    'That link or session is no longer valid. Sign in with a code.',
    'Kiungo hicho hakitumiki tena. Ingia kwa msimbo.',
  ),
  exchange_failed: lang(
    'That link could not be opened. Sign in with a code.',
    'Kiungo hakikufunguka. Ingia kwa msimbo.',
  ),
  unreachable: lang(
    'The portal could not be reached. Reload the page to try again.',
    'Portal haikupatikana. Pakia ukurasa upya ujaribu tena.',
  ),
});

/**
 * Returns the message to show, or false when the identifier will do. Spaces, brackets and hyphens
 * are ignored in a phone number: 0712 345 678 is tested as 0712345678, ten digits within the 9 to
 * 15 accepted. Callers trim first.
 */
function identifierProblem(identifier: string): string | false {
  if (!identifier)
    return lang('Please enter your email or phone number.', 'Tafadhali andika barua pepe au namba ya simu.');
  const isPhone = /^\+?\d{9,15}$/.test(identifier.replaceAll(/[\s()-]/g, ''));
  return (
    !isPhone &&
    !isEmailAddress(identifier) &&
    lang(
      'Enter a valid email or phone number (not the verification code).',
      'Andika barua pepe au namba ya simu sahihi (si msimbo wa uthibitisho).',
    )
  );
}

async function requestCode(identifier: string, { tenantId, branchId }: typeof addressedPlace) {
  // A corrected number gets a code of its own, whatever became of the first.
  const result = await askOnce(() =>
    withoutSession.call('POST /portals/customer/login/request-otp', { body: { identifier, tenantId, branchId } }),
  );
  // SignIn reads this key on a later visit, when the address names no company.
  if (result.ok && result.data.tenantId) writeStored(TENANT_KEY, result.data.tenantId);
  // What the reply names wins over what was asked, so verification goes to the company and branch
  // the server settled on.
  return mapResult(result, (reply): CodeRequest => ({
    identifier,
    tenantId: reply.tenantId ?? tenantId,
    branchId: reply.branchId ?? branchId,
  }));
}

interface IdentifierStepProps {
  place: typeof addressedPlace;
  onSent: (request: CodeRequest) => void;
}

function IdentifierStep({ place, onSent }: IdentifierStepProps) {
  const notSent = lang(
    'Could not send verification code. Please try again.',
    'Imeshindwa kutuma msimbo. Tafadhali jaribu tena.',
  );
  const unknown = lang(
    'No customer account found with this email/phone. Check with your vendor.',
    'Hakuna akaunti ya mteja yenye barua pepe au simu hii. Wasiliana na muuzaji wako.',
  );
  // Validation and submission both trim, so the text that was checked is the text that is sent.
  const form = useForm({
    initial: { identifier: '' },
    validate: ({ identifier }) => ({ identifier: identifierProblem(identifier.trim()) }),
    async submit({ identifier }) {
      const result = await requestCode(identifier.trim(), place);
      // Only this refusal leads to a second request. With a remembered company and none in the
      // address, the first request names the remembered one and the second names none. When both
      // places have the same company the refusal stands, as asking again would change nothing.
      const isUnknown = !result.ok && result.data.error === 'portal_customer_not_found';
      // The remembered company need not know this person, whom another one may.
      return isUnknown && place.tenantId !== addressedPlace.tenantId
        ? requestCode(identifier.trim(), addressedPlace)
        : result;
    },
    failure: { fallback: notSent, unreachable: notSent, order: [], codes: { portal_customer_not_found: unknown } },
    onSaved: onSent,
  });
  const send = (
    <SubmitButton of={form} busyLabel={lang('Sending...', 'Inatuma...')}>
      {lang('Send Verification Code', 'Tuma Msimbo wa Uthibitisho')}
    </SubmitButton>
  );
  return (
    <Form form={form} columns={1} footer={send}>
      <TextField
        label={lang('Email or phone number', 'Barua pepe au namba ya simu')}
        autoComplete="username"
        placeholder="0712 345 678"
        field={form.fields.identifier}
      />
    </Form>
  );
}

/**
 * Turns each outcome into either a result with a session id or a failure with a text for the
 * reader. A successful reply without a session id counts as a failure, since there would be
 * nothing to open the portal with.
 */
async function verify(request: CodeRequest, otp: string) {
  const result = await withoutSession.call('POST /portals/customer/login/verify-otp', { body: { ...request, otp } });
  const failed = lang('Verification failed. Please try again.', 'Imeshindwa kuthibitisha. Tafadhali jaribu tena.');
  if (result.ok) return result.data.sessionId ? result : fail(failed);
  const codes = {
    portal_otp_invalid: lang(
      'Invalid code. Please check and try again.',
      'Msimbo si sahihi. Uhakiki kisha ujaribu tena.',
    ),
    portal_otp_expired: lang(
      'Code expired. Please request a new one.',
      'Muda wa msimbo umeisha. Tafadhali omba mwingine.',
    ),
    portal_otp_max_attempts: lang(
      'Too many attempts. Please request a new code.',
      'Umejaribu mara nyingi mno. Tafadhali omba msimbo mpya.',
    ),
  };
  return fail(failureText(result, { codes, fallback: failed, unreachable: failed, order: [] }));
}

function CodeStep({ request }: { request: CodeRequest }) {
  const form = useForm({
    initial: { otp: '' },
    validate: ({ otp }) => ({
      otp: otp.trim().length < 4 && lang('Please enter the 6-digit code.', 'Tafadhali andika msimbo wa tarakimu 6.'),
    }),
    submit: ({ otp }) => askOnce(() => verify(request, otp.trim())),
    onSaved({ sessionId = '' }) {
      // Stored before leaving, because the page that opens next starts from the address and the
      // storage, not from this component.
      writeStored(SESSION_KEY, sessionId);
      const mode = addressKeys.get('mode');
      // addressOf builds a query with the session alone, so mode has to be added again or it would
      // be lost: mode=pay gives ?session=...&mode=pay.
      void goToUnasked(addressOf(sessionId) + (mode ? `&mode=${encodeURIComponent(mode)}` : ''));
    },
  });
  const submit = (
    <SubmitButton of={form} busyLabel={lang('Verifying...', 'Inathibitisha...')}>
      {lang('Verify & Sign In', 'Thibitisha na Uingie')}
    </SubmitButton>
  );
  return (
    <Form form={form} columns={1} footer={submit}>
      <TextField
        label={lang('Verification code', 'Msimbo wa uthibitisho')}
        autoComplete="one-time-code"
        inputMode="numeric"
        autoFocus
        field={form.fields.otp}
      />
    </Form>
  );
}

export function SignIn() {
  const sent = useSignal<CodeRequest | undefined>(undefined);
  // The last company is a guess for whoever used this browser. Another person starts without it.
  const place = useSignal({
    ...addressedPlace,
    tenantId: addressedPlace.tenantId ?? readStored(TENANT_KEY) ?? undefined,
  });
  const request = sent.value;
  const notice = gateNotices()[gateState.value];
  const description = request
    ? `${lang('We sent a code to', 'Tumetuma msimbo kwa')} ${maskedDestination(request.identifier)}`
    : lang(
        'See your invoices and pay them. We send you a code, so you need no password.',
        'Angalia ankara zako na uzilipe. Tunakutumia msimbo, huhitaji nenosiri.',
      );
  // Clearing the request brings the first step back. The place falls back to what the address
  // names, which drops the remembered company.
  function startAgain() {
    sent.value = undefined;
    place.value = addressedPlace;
  }
  const back = request && (
    <Button variant="link" onClick={startAgain}>
      {lang('Use another email or phone', 'Tumia barua pepe au simu nyingine')}
    </Button>
  );
  // The gate's notice explains why a sign-in is needed, so it goes away once a code has been sent.
  return (
    <AuthFrame
      brand={BRAND}
      title={lang('Customer Portal', 'Portal ya Mteja')}
      description={description}
      alternative={back}
    >
      {notice && !request && <Notice tone="warning">{notice}</Notice>}
      {request ? (
        <CodeStep request={request} />
      ) : (
        <IdentifierStep place={place.value} onSent={(next) => (sent.value = next)} />
      )}
    </AuthFrame>
  );
}
