/*
 * Asks for a mailbox password, either to check the current one or to set a new one, and sends it
 * to the matching server request. After a success the mailbox is marked as connected, its login
 * pause is lifted and its inbox is loaded again if it is open. The request on screen is remembered
 * in module state, so that a sheet cut off by an expired session can be reopened after the next
 * sign-in. The field for a new password is shared with the sheet that creates mailboxes.
 */
import { WandSparkles } from 'lucide-preact';
import { sameMailbox } from '#contract/mail/account.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { PasswordField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openSheet, worded } from '../frame/sheets.ts';
import { tab } from '../frame/view-state.ts';
import { openMailbox } from '../inbox/inbox-state.ts';
import { loadInbox } from '../inbox/load-inbox.ts';
import { liftPause } from '../live/login-pause.ts';
import { setNotice } from '../session/banner.ts';
import { mailCall } from '../session/mail-call.ts';
import { onSessionEnd } from '../session/mail-session.ts';
import { allKnownMailboxes, serviceIdForMailbox, serviceOptions, services } from './mailboxes.ts';
import { generatePassword } from './new-mailbox-rules.ts';
import { markImapConnected } from './seats.ts';

/** `existing` keeps the mailbox's password, so that other mail apps stay signed in. */
type Mode = 'existing' | 'new';

interface PasswordRequest {
  email: string;
  mode: Mode;
  /** The sheet opened because there was no saved password to show. */
  neverSaved?: boolean;
}

/**
 * Set only while a password sheet is open, so that the session handler can tell what was
 * interrupted.
 */
let shown: PasswordRequest | undefined;
let interrupted: PasswordRequest | undefined;
// Only an expired session keeps the request. Any other ending clears it, so an earlier request
// does not linger into a later session.
onSessionEnd((ending) => (interrupted = ending === 'expired' ? shown : undefined));

/**
 * The generated password is written straight into the form's field and replaces what was typed
 * there.
 */
export function NewPasswordField({ id, field, label }: { id: string; field: Field<string>; label: string }) {
  const generate = (
    <Button variant="link" size="small" icon={WandSparkles} onClick={() => (field.value = generatePassword())}>
      {lang('Generate a strong password', 'Tengeneza nenosiri imara')}
    </Button>
  );
  return (
    <PasswordField
      id={id}
      label={label}
      field={field}
      hint={generate}
      wide
      required={lang('Enter a new password.', 'Weka nenosiri jipya.')}
    />
  );
}

export const currentPasswordRequired = () => lang('Enter the current password.', 'Weka nenosiri la sasa.');

function PasswordSheet({ request, onSaved }: { request: PasswordRequest; onSaved: (mode: Mode) => void }) {
  const { email } = request;
  // Null when no service can be found for the address. The form then offers a choice of services,
  // provided there are any.
  const knownService = serviceIdForMailbox(email);
  const form = useForm({
    initial: { mode: request.mode, password: '', serviceId: services.value[0]?.id ?? 0 },
    submit({ mode, password, serviceId }) {
      // A known service goes before the one in the form. With no services loaded the form holds 0,
      // which is sent as null.
      const body = { whmcsServiceId: knownService ?? (serviceId || null), email, password };
      // The mode picks the request: "new" changes the password on the server, "existing" only has
      // the given one verified.
      return worded(
        mailCall(mode === 'new' ? 'POST /mail/mailboxes/password' : 'POST /mail/mailboxes/password/verify', { body }),
      );
    },
    onSaved: (_, { mode }) => onSaved(mode),
  });
  // Follows the form and not the request, because the person can switch the mode in the open
  // sheet. Both modes bind the same password field, so only its look, label and rules change.
  const isNew = form.values.mode === 'new';
  const modes: { value: Mode; label: string }[] = [
    { value: 'existing', label: lang('Keep the current password', 'Baki na nenosiri la sasa') },
    { value: 'new', label: lang('Set a new password', 'Weka nenosiri jipya') },
  ];
  const modeHint = isNew
    ? lang('Other mail apps will need the new password.', 'Programu nyingine za barua zitahitaji nenosiri jipya.')
    : lang('Other mail apps stay signed in.', 'Programu nyingine za barua zitaendelea kufanya kazi.');

  return (
    <FormDialog form={form} size="small" title={lang('Mailbox password', 'Nenosiri la sanduku')} description={email}>
      {request.neverSaved && (
        <Notice>
          {lang('No password is saved for this mailbox yet.', 'Bado hakuna nenosiri lililohifadhiwa kwa sanduku hili.')}
        </Notice>
      )}
      <RadioField
        aria-label={lang('Password choice', 'Chaguo la nenosiri')}
        options={modes}
        field={form.fields.mode}
        hint={modeHint}
      />
      {!knownService && services.value.length > 0 && (
        <SelectField
          id="pwService"
          label={lang('Service', 'Huduma')}
          options={serviceOptions()}
          field={form.fields.serviceId}
        />
      )}
      {isNew ? (
        <NewPasswordField id="pwValue" label={lang('New password', 'Nenosiri jipya')} field={form.fields.password} />
      ) : (
        <PasswordField
          id="pwValue"
          label={lang('Current password', 'Nenosiri la sasa')}
          autoComplete="current-password"
          autoFocus
          field={form.fields.password}
          required={currentPasswordRequired()}
        />
      )}
    </FormDialog>
  );
}

/** Answers whether a password was saved. */
export async function openPasswordSheet(request: PasswordRequest): Promise<boolean> {
  const { email } = request;
  // Must be set before the sheet opens, or a session that expires meanwhile would leave nothing to
  // resume.
  shown = request;
  const saved = await openSheet<Mode>((close) => <PasswordSheet request={request} onSaved={close} />);
  // Cleared whether the sheet was saved or dismissed, so a later expiry does not bring back a
  // finished request.
  shown = undefined;
  // The sheet answers with its mode when saved, and with nothing when dismissed.
  if (!saved) return false;

  // These marks are set only after the server has accepted the password.
  markImapConnected(email, true);
  liftPause(email);
  setNotice(
    saved === 'new'
      ? lang('Password updated.', 'Nenosiri limebadilishwa.')
      : lang('Mailbox connected.', 'Sanduku limeunganishwa.'),
  );
  // Reloads only if this mailbox is the open one, without making the caller wait. On other tabs
  // than Mail an error already on display is kept.
  if (sameMailbox(email, openMailbox.value)) void loadInbox({ keepError: tab.value !== 'email' });
  return true;
}

/** Reopens a sheet that the end of the last session closed, if its mailbox is this person's too. */
export function resumePasswordSheet(): void {
  // Taken and cleared before the check, so a request is tried once at most. The known mailboxes
  // must be loaded before this runs, otherwise the address is not found and the request is
  // dropped.
  const request = interrupted;
  interrupted = undefined;
  if (request && allKnownMailboxes.value.some((known) => sameMailbox(known, request.email)))
    void openPasswordSheet(request);
}
