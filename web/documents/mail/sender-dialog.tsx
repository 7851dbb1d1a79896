/*
 * Lets a member connect, change or disconnect the mailbox that documents are sent from, and edit
 * the signature beside it. The `SenderState` passed in gives the form its starting values, and
 * those same values are the baseline that later tells whether the mailbox or the signature was
 * changed. On submit, validation decides whether the mailbox part is complete or may be left out;
 * saving then sends the mailbox first and the signature after it. Saving and disconnecting both
 * end in `onDone`, which closes the dialog.
 */
import { useSignal } from '@preact/signals';
import type { SenderState } from '#contract/documents/sending.ts';
import { fieldsOf } from '#contract/fields.ts';
import { lang } from '#core/language.ts';
import { failureText, messageOr, succeed } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { badAddressText } from './address-field.tsx';
import { LetterField, sanitiseLetter } from './letter-field.tsx';
import { guessPreset, presetServer, providerHint, type ProviderKey, providerOptions } from './mail-providers.ts';
import type { SenderApi } from './sender-api.ts';

const DEFAULT_PORT = 465;

/**
 * `port` is null once its field is emptied, and `secure` is text because it carries the option
 * values of the Security select; `save` turns them back into a number and a boolean.
 */
interface MailboxForm {
  preset: ProviderKey;
  email: string;
  displayName: string;
  host: string;
  port: number | null;
  secure: '1' | '0';
  user: string;
  pass: string;
  signature: string;
}

/**
 * Must give equal results for the same state, since `changesMailbox` and `save` call it again to
 * compare against. Only an explicit false in the sender selects '0'; a sender without that value
 * starts as '1'.
 */
function initialValues({ sender, profile, signatureHtml, defaultSignatureHtml }: SenderState): MailboxForm {
  return {
    preset: guessPreset(sender?.email ?? ''),
    email: sender?.email ?? '',
    displayName: sender?.displayName ?? profile?.fullName ?? '',
    host: sender?.host ?? '',
    port: sender?.port ?? DEFAULT_PORT,
    secure: sender?.secure === false ? '0' : '1',
    user: sender?.user ?? '',
    pass: '',
    signature: sanitiseLetter(signatureHtml || defaultSignatureHtml),
  };
}

/** A connected member may leave the password empty to keep it, and a signature needs no mailbox at all. */
function wantsConnection({ email, host, pass }: MailboxForm, { sender }: SenderState): boolean {
  // For a connected sender the email and host are enough, so the mailbox is sent again even when
  // only the signature changed.
  return Boolean(email.trim() && host.trim() && (pass || sender));
}

/** Of a connected mailbox the server may tell no more than its address: a change then needs the rest to be filled in. */
function changesMailbox(values: MailboxForm, state: SenderState): boolean {
  // The display name and port are left out because they can be prefilled: a name from the profile
  // or port 465 must not stop a member who came only for the signature.
  if (!state.sender) return Boolean(values.email.trim() || values.host.trim() || values.pass);
  const { preset: _preset, signature: _signature, ...stored } = initialValues(state);
  // For a sender known only by its address, the host starts as '' and the port as 465. Left alone,
  // nothing differs and the signature can be saved; changing the port to 587 makes this true, and
  // `validate` then asks for the missing host.
  return Object.entries(stored).some(([field, value]) => value !== fieldsOf(values)[field]);
}

function validate(values: MailboxForm, state: SenderState) {
  if (changesMailbox(values, state) && !wantsConnection(values, state)) {
    return lang(
      'Fill in your email, SMTP server and password to connect.',
      'Jaza barua pepe, seva ya SMTP na nenosiri ili kuunganisha.',
    );
  }
  // A blank email leaves an empty list, so leaving the mailbox out does not count as a bad
  // address.
  return { email: badAddressText([values.email.trim()].filter(Boolean)) };
}

/**
 * A refused mailbox returns before the signature is sent. If the signature fails instead, the
 * mailbox has already been accepted and is not undone here.
 */
async function save(values: MailboxForm, state: SenderState, adapter: SenderApi) {
  if (wantsConnection(values, state)) {
    const email = values.email.trim();
    const connected = await adapter.save({
      email,
      displayName: values.displayName.trim(),
      host: values.host.trim(),
      port: values.port || DEFAULT_PORT,
      secure: values.secure === '1',
      user: values.user.trim() || email,
      pass: values.pass,
    });
    const refusal = lang('Could not sign in to your mailbox.', 'Imeshindwa kuingia kwenye barua pepe yako.');
    if (!connected.ok) return failureText(connected, messageOr(refusal));
  }
  const compact = (html: string) => html.replaceAll(/\s/g, '');
  // The baseline may be the default signature, so a member who leaves the default untouched has
  // nothing stored as their own. A difference in whitespace alone also sends nothing.
  const isUnchanged = compact(values.signature) === compact(initialValues(state).signature);
  return isUnchanged ? succeed(null) : adapter.saveSignature(values.signature);
}

function SenderDialog({ adapter, state, onDone }: { adapter: SenderApi; state: SenderState; onDone: () => void }) {
  const removalFailure = useSignal('');
  // While true, editing the email leaves host, port and security alone. Clearing the host turns it
  // false, so the next email edit fills them in again.
  const hasTypedHost = useSignal(Boolean(state.sender));
  const form = useForm({
    initial: initialValues(state),
    validate: (values) => validate(values, state),
    submit: (values) => save(values, state, adapter),
    onSaved: onDone,
  });
  const { fields } = form;

  // Host, port and security are replaced together, as they describe one server. With `keepHost`
  // only the provider selection changes.
  function applyPreset(preset: ProviderKey, keepHost = false) {
    const { host, port, secure } = presetServer(preset, fields.email.value);
    form.set(keepHost ? { preset } : { preset, host, port, secure: secure ? '1' : '0' });
  }

  // Runs outside the form's submit, so its failure needs a signal of its own, and the dialog stays
  // open.
  async function disconnect() {
    const question = lang(
      'Stop sending from your own email? Documents will go from the company address.',
      'Acha kutuma kwa barua pepe yako? Hati zitatumwa kwa anwani ya kampuni.',
    );
    if (!(await vxConfirm(question))) return;
    const removed = await adapter.remove();
    if (removed.ok) onDone();
    else removalFailure.value = failureText(removed);
  }

  const useDefaultSignature = state.defaultSignatureHtml && (
    <Button
      variant="link"
      size="small"
      onClick={() => form.set({ signature: sanitiseLetter(state.defaultSignatureHtml) })}
    >
      {lang('Use the default', 'Tumia ya kawaida')}
    </Button>
  );

  return (
    <FormDialog
      form={form}
      title={lang('My email & signature', 'Barua pepe na sahihi yangu')}
      description={lang(
        'Send from your own mailbox, so that replies come to you.',
        'Tuma kwa barua pepe yako, ili majibu yakufikie wewe.',
      )}
      submitLabel={state.sender ? WORDS.save() : lang('Connect & save', 'Unganisha na uhifadhi')}
      busyLabel={wantsConnection(form.values, state) ? lang('Signing in…', 'Inaingia…') : WORDS.saving()}
      footer={state.sender && <Button onClick={disconnect}>{lang('Disconnect', 'Tenganisha')}</Button>}
    >
      <TextField
        id="vdmSEmail"
        field={fields.email}
        label={lang('Email address', 'Anwani ya barua pepe')}
        onChange={(email) => applyPreset(guessPreset(email), hasTypedHost.value)}
      />
      <TextField
        id="vdmSName"
        field={fields.displayName}
        label={lang('Name shown to recipients', 'Jina linaloonekana')}
      />
      <SelectField
        id="vdmSPreset"
        field={fields.preset}
        label={lang('Provider', 'Mtoa huduma')}
        options={providerOptions()}
        onChange={applyPreset}
      />
      <TextField
        id="vdmSHost"
        field={fields.host}
        label={lang('SMTP server', 'Seva ya SMTP')}
        onChange={(host) => (hasTypedHost.value = host !== '')}
      />
      <NumberField id="vdmSPort" field={fields.port} label={lang('Port', 'Mlango')} nullable whole ungrouped />
      <SelectField
        id="vdmSSecure"
        field={fields.secure}
        label={lang('Security', 'Usalama')}
        options={[
          { value: '1', label: 'SSL / TLS' },
          { value: '0', label: 'STARTTLS' },
        ]}
      />
      <TextField
        id="vdmSUser"
        field={fields.user}
        label={lang('Username', 'Jina la mtumiaji')}
        placeholder={lang('Same as the address', 'Sawa na anwani')}
        autoComplete="off"
      />
      <PasswordField
        id="vdmSPass"
        field={fields.pass}
        label={lang('Password', 'Nenosiri')}
        placeholder={state.sender ? lang('Leave empty to keep it', 'Acha wazi kulibakiza') : undefined}
        autoComplete="new-password"
      />
      {providerHint(fields.preset.value) && <Notice id="vdmSHint">{providerHint(fields.preset.value)}</Notice>}
      <LetterField
        id="vdmSSig"
        field={fields.signature}
        label={lang('Signature', 'Sahihi')}
        labelAction={useDefaultSignature}
      />
      {removalFailure.value && <Notice tone="danger">{removalFailure.value}</Notice>}
    </FormDialog>
  );
}

/** Resolves with true once the mailbox or the signature was saved, or the mailbox disconnected. */
export function openSenderDialog(adapter: SenderApi, state: SenderState): Promise<true | undefined> {
  return openDialog<true>((close) => <SenderDialog adapter={adapter} state={state} onDone={() => close(true)} />);
}
