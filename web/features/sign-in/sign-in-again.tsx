/*
 * Signs the same person in again with a one-time code, in dialogs above the page, so that
 * half-typed work stays. signInAgain chooses between those dialogs and a message that points to
 * the installed app. askForCode runs two dialogs in turn: the first sends a code through sendCode,
 * and the challenge it gets goes to verifyCode in the second. A verified reply passes through
 * takeSession, which stores the session, or ends it when it belongs to another account. In these
 * steps a plain string is the reason for a refusal, and a `succeed` result is the answer.
 */
import type { SessionReply } from '#contract/auth/session.ts';
import { lang } from '#core/language.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { failureText, succeed } from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { askOnce } from '#core/saves/save.ts';
import { actor, memberName, saveAuth } from '#core/session/session-store.ts';
import { getAppProofHeaders } from '#core/surface/app-proof.ts';
import { Text } from '#ui/display/text.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { sendWithProof } from './sign-in-requests.ts';

type Refused = Extract<Awaited<ReturnType<typeof sendWithProof>>, { ok: false }>;

const title = () => lang('Sign in again', 'Ingia tena');

/**
 * The refusal's own `trouble` wording goes first. Failing that, the text is worked out from the
 * reply's data under a fixed status of 400, with `fallback` passed along.
 */
const whyRefused = ({ trouble, data }: Refused, fallback: string) =>
  trouble?.() ?? failureText({ ok: false, status: 400, data }, fallback);

async function sendCode(identifier: string) {
  const body = { identifier: identifier.trim() };
  // A corrected address gets a code of its own, whatever became of the first.
  const sent = await askOnce(() =>
    sendWithProof((options) => serverData.call('POST /auth/app-otp/start', { body, ...options })),
  );
  const failure = lang('Could not send a sign-in code.', 'Imeshindwa kutuma msimbo.');
  if (!sent.ok) return whyRefused(sent, failure);
  // Without a masked address in the reply, the hint in the next dialog shows the address as it was
  // typed.
  const { challengeId, maskedDestination = body.identifier } = sent.data;
  // A request can succeed and still bring no challenge. There is nothing to verify then, so the
  // reply's message is given as a refusal.
  return challengeId ? succeed({ challengeId, maskedDestination }) : sent.data.message || failure;
}

/** Another person's session serves nothing here, and must not stay open. */
async function endSession(token: string): Promise<void> {
  await serverData.call('POST /auth/logout', { body: {}, headers: { Authorization: `Bearer ${token}` } });
}

/**
 * Person and company both have to match the session of this page, so the same person under another
 * company is turned away too. The check comes before saveAuth, so such a reply does not replace
 * the stored session, and the session that is ended is the new one, by its own token.
 */
async function takeSession(reply: SessionReply) {
  const own = actor.peek();
  if (reply.actor?.userId !== own?.userId || reply.actor?.tenantId !== own?.tenantId) {
    await endSession(reply.token);
    return lang(
      `That is another account. Only ${memberName()} can go on with this page.`,
      `Hiyo ni akaunti nyingine. ${memberName()} pekee ndiye anayeweza kuendelea na ukurasa huu.`,
    );
  }
  saveAuth(reply);
  // Comes after saveAuth, so whatever reads again on this news finds the new session in place.
  announceChanges('');
  return succeed(true);
}

async function verifyCode(challengeId: string, typed: string) {
  const invalid = lang('The code is invalid or expired.', 'Msimbo si sahihi au muda wake umeisha.');
  // Spaces and dashes in a pasted code are dropped: 123 456 is sent as 123456.
  const body = { challengeId, code: typed.replaceAll(/\D/g, '') };
  const verified = await askOnce(() =>
    sendWithProof((options) => serverData.call('POST /auth/app-otp/verify', { body, ...options })),
  );
  if (!verified.ok) return whyRefused(verified, invalid);
  if (verified.data.challengeType !== 'company_picker') return takeSession(verified.data);

  // A `company_picker` reply asks for a company before it gives a session. It is answered with the
  // company of this page, without asking the person, since takeSession would refuse another.
  const choice = { selectionToken: verified.data.selectionToken, tenantId: actor.peek()?.tenantId ?? '' };
  const selected = await sendWithProof((options) =>
    serverData.call('POST /auth/app-otp/select', { body: choice, ...options }),
  );
  return selected.ok ? takeSession(selected.data) : whyRefused(selected, invalid);
}

async function askForCode(): Promise<void> {
  const sent = await openFormDialog({
    title: title(),
    size: 'small',
    initial: { identifier: actor.peek()?.email || actor.peek()?.phone || '' },
    submit: ({ identifier }) => sendCode(identifier),
    submitLabel: lang('Send sign-in code', 'Tuma msimbo'),
    body: ({ fields }) => (
      <>
        <Text>
          {lang(
            'Your session has ended. What you typed stays here while you sign in.',
            'Muda wako umeisha. Ulichoandika kinabaki hapa wakati unaingia.',
          )}
        </Text>
        <TextField
          field={fields.identifier}
          label={lang('Email or phone number', 'Barua pepe au namba ya simu')}
          autoComplete="username"
          required
        />
      </>
    ),
  });
  // The first dialog was closed without a challenge, so there is no code to ask for.
  if (!sent) return;
  await openFormDialog({
    title: title(),
    size: 'small',
    initial: { code: '' },
    submit: ({ code }) => verifyCode(sent.challengeId, code),
    submitLabel: lang('Sign in', 'Ingia'),
    success: lang('You are signed in again. Now save once more.', 'Umeingia tena. Sasa hifadhi tena.'),
    body: ({ fields }) => (
      <TextField
        field={fields.code}
        label={lang('Sign-in code', 'Msimbo wa kuingia')}
        hint={lang(`Sent to ${sent.maskedDestination}`, `Imetumwa kwa ${sent.maskedDestination}`)}
        inputMode="numeric"
        autoComplete="one-time-code"
        required
      />
    ),
  });
}

function nameInstalledApp(): Promise<void> {
  return vxAlert(
    lang(
      'Your session has ended, and you cannot sign in from a browser tab. Open the installed Vexla app on this device and sign in there. What you typed stays here: then save once more.',
      'Muda wako umeisha, na huwezi kuingia tena ukiwa kwenye kivinjari. Fungua programu ya Vexla iliyosakinishwa kwenye kifaa hiki na uingie huko. Ulichoandika kinabaki hapa: kisha hifadhi tena.',
    ),
    { title: title() },
  );
}

/**
 * The window that is open now, if there is one. Calls that come meanwhile wait for it too.
 */
let open: Promise<void> | undefined;

/** A window above whatever is half typed, where the same person signs in again. */
export async function signInAgain(): Promise<void> {
  // Null alone leads to the message about the installed app. A lookup that fails turns into
  // undefined and still gets the code dialogs.
  const canSignIn = (await getAppProofHeaders().catch(() => undefined)) !== null;
  // The check and the assignment have no await between them, so calls that arrive together share
  // one window. `finally` clears it however it ended; otherwise a later call would get the old
  // promise and show nothing. The promise does not tell whether the person signed in.
  open ??= (canSignIn ? askForCode() : nameInstalledApp()).finally(() => (open = undefined));
  await open;
}
