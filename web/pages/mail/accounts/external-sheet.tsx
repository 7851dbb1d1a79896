/*
 * Connects a mailbox of another provider in up to two sheets: the first asks for the address and
 * has the server detect its mail servers, the second asks for the password and lets the servers be
 * corrected. An account that is already known skips the first sheet and starts from its saved
 * details. Once the server has accepted the account, the account data is loaded again, and only
 * then is the mailbox marked as connected and its login pause lifted. Dismissing either sheet ends
 * the whole flow with undefined.
 */
import { useSignal } from '@preact/signals';
import { LONGEST_SENDER_NAME, type MailServers } from '#contract/mail/account.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { goToMail } from '../frame/navigation.ts';
import { openSheet, worded } from '../frame/sheets.ts';
import { liftPause } from '../live/login-pause.ts';
import { setError, setNotice } from '../session/banner.ts';
import { friendlyError } from '../session/error-texts.ts';
import { loadAccount, mailCall } from '../session/mail-call.ts';
import { externalAccountFor } from './mailboxes.ts';
import { currentPasswordRequired } from './password-sheet.tsx';
import { senderNameFor } from './profiles.ts';
import { markImapConnected } from './seats.ts';

/**
 * What the first step hands to the second. The servers are optional because detection may not
 * supply them, while the address is required.
 */
type Endpoints = Partial<MailServers> & { email: string; senderName?: string };

export const addAccountLabel = () => lang('Add another account', 'Ongeza akaunti nyingine');

function AddressStep({ onDetected }: { onDetected: (endpoints: Endpoints) => void }) {
  async function detect(email: string) {
    // The address is added to the detected servers, so the second step has it without asking
    // again.
    const result = await mailCall('POST /mail/external-accounts/detect', { body: { email } });
    return mapResult(result, ({ endpoints }) => ({ ...endpoints, email }));
  }
  const form = useForm({
    initial: { email: '' },
    // Trimmed once here, so the same spelling is used for detection, for connecting and for the
    // marks set afterwards.
    submit: ({ email }) => worded(detect(email.trim())),
    onSaved: onDetected,
  });
  return (
    <FormDialog
      form={form}
      size="small"
      title={addAccountLabel()}
      description={lang(
        'Read a mailbox of any other provider here.',
        'Soma hapa sanduku la mtoa huduma mwingine yeyote.',
      )}
      submitLabel={lang('Continue', 'Endelea')}
    >
      <TextField
        id="extEmail"
        type="email"
        label={lang('Email address', 'Anwani ya barua pepe')}
        field={form.fields.email}
        required={friendlyError('invalid_email')}
      />
    </FormDialog>
  );
}

function DetailsStep({ endpoints, onConnected }: { endpoints: Endpoints; onConnected: () => void }) {
  // These defaults fill in only what is undefined. A port that was detected or saved is kept.
  const { email, senderName = '', imapHost = '', smtpHost = '', imapPort = 993, smtpPort = 465 } = endpoints;
  // The server fields start open when either host is missing, since the form cannot be sent
  // without both.
  const showsServers = useSignal(!imapHost || !smtpHost);
  // Ports are kept as strings because they are edited in text fields. They become numbers on
  // submit.
  const form = useForm({
    initial: { senderName, password: '', imapHost, smtpHost, imapPort: String(imapPort), smtpPort: String(smtpPort) },
    async submit(values) {
      const hosts = { imapHost: values.imapHost.trim(), smtpHost: values.smtpHost.trim() };
      // An empty or non-numeric port is sent as 0: "993" gives 993, while "" and "abc" both give
      // 0.
      const ports = { imapPort: Number(values.imapPort) || 0, smtpPort: Number(values.smtpPort) || 0 };
      const body = { email, password: values.password, senderName: values.senderName.trim(), ...hosts, ...ports };
      // With a host missing no request is made. The message itself becomes the outcome, in the
      // same form as a worded failure.
      const outcome =
        hosts.imapHost && hosts.smtpHost
          ? await worded(mailCall('POST /mail/external-accounts', { body }))
          : lang('Enter the incoming and the outgoing server.', 'Weka seva ya kupokea na ya kutuma.');
      // A string means the attempt failed. The servers may be the cause, so their fields are
      // opened for correction.
      if (typeof outcome === 'string') showsServers.value = true;
      return outcome;
    },
    onSaved: onConnected,
  });
  const { fields } = form;

  function toggleServers() {
    // Emptied ports get their usual values back on each toggle, so a blank port is not left behind
    // in hidden fields.
    form.set({ imapPort: form.values.imapPort || '993', smtpPort: form.values.smtpPort || '465' });
    showsServers.value = !showsServers.value;
  }

  const serversButton = (
    <Button variant="link" size="small" onClick={toggleServers}>
      {showsServers.value ? lang('Hide servers', 'Ficha seva') : lang('Show servers', 'Onyesha seva')}
    </Button>
  );
  return (
    <FormDialog
      form={form}
      title={lang('Connect account', 'Unganisha akaunti')}
      description={email}
      submitLabel={lang('Connect', 'Unganisha')}
    >
      <TextField
        id="extSender"
        label={lang('Sender name', 'Jina la mtumaji')}
        maxLength={LONGEST_SENDER_NAME}
        field={fields.senderName}
        wide
      />
      <PasswordField
        id="extPass"
        label={lang('Password', 'Nenosiri')}
        field={fields.password}
        required={currentPasswordRequired()}
        hint={serversButton}
        wide
      />
      {showsServers.value && (
        <>
          <TextField
            id="extImapHost"
            label={lang('Incoming server (IMAP)', 'Seva ya kupokea (IMAP)')}
            field={fields.imapHost}
          />
          <TextField
            id="extImapPort"
            label={lang('IMAP port', 'Mlango wa IMAP')}
            inputMode="numeric"
            field={fields.imapPort}
          />
          <TextField
            id="extSmtpHost"
            label={lang('Outgoing server (SMTP)', 'Seva ya kutuma (SMTP)')}
            field={fields.smtpHost}
          />
          <TextField
            id="extSmtpPort"
            label={lang('SMTP port', 'Mlango wa SMTP')}
            inputMode="numeric"
            field={fields.smtpPort}
          />
        </>
      )}
    </FormDialog>
  );
}

/** Adds an outside account, or with its address connects a known one again. Answers the address. */
export async function connectExternalAccount(address = ''): Promise<string | undefined> {
  // An address that belongs to no outside account is not carried over into the first step, which
  // starts empty.
  const known = externalAccountFor(address);
  // The sender name in current use goes before the one saved with the account.
  const endpoints = known
    ? { ...known, email: known.emailAddress, senderName: senderNameFor(address) || known.senderName }
    : await openSheet<Endpoints>((close) => <AddressStep onDetected={close} />);
  if (!endpoints) return undefined;
  if (!(await openSheet<true>((close) => <DetailsStep endpoints={endpoints} onConnected={() => close(true)} />)))
    return undefined;

  // The server has accepted the account by now. Undefined from here on means only that the account
  // data could not be loaded again, and the banner tells why.
  const account = await loadAccount();
  if (!account.ok) {
    setError(account);
    return undefined;
  }
  markImapConnected(endpoints.email, true);
  liftPause(endpoints.email);
  return endpoints.email;
}

/** Then opens the account's inbox. */
export async function openExternalSheet(address?: string): Promise<void> {
  // Undefined covers both a dismissed sheet and a failed reload. In the latter case the banner
  // already holds the error, and no success notice replaces it.
  const email = await connectExternalAccount(address);
  if (!email) return;
  // Not awaited, so the notice does not wait for the inbox to load.
  void goToMail(email);
  setNotice(lang('Account connected.', 'Akaunti imeunganishwa.'));
}
