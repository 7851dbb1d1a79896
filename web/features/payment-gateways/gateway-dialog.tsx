/*
 * Asks for a payment gateway's credentials, stores them and then has them verified, as two
 * separate requests. openPaymentConfigModal loads the present settings first, because the dialog
 * starts from the mode in use. GatewayDialog builds its inputs from the gateway's entry in
 * GATEWAYS and submits through storeAndVerify. The isVerifying signal links the two: it is set
 * between the requests and changes the label of the busy button. The dialog closes with true only
 * after the verification has succeeded.
 */
import { useSignal } from '@preact/signals';
import { type GatewayKey, type GatewayMode, GATEWAYS, gatewayStateOf } from '#contract/payments/gateways.ts';
import { lang } from '#core/language.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { gatewaySettings } from './gateway-settings.ts';

/**
 * A function and not a constant, so that the fallback is worded in the language in force when the
 * failure is reported.
 */
const detailFirst = () => ({ order: ['detail', 'message', 'error'], fallback: lang('unknown', 'haijulikani') });

/**
 * Resolves with the verification's result on success and with a worded message on either failure.
 * The two messages differ because after the second failure the credentials are already stored.
 */
async function storeAndVerify(
  provider: GatewayKey,
  mode: GatewayMode,
  typed: Record<string, string>,
  onStored: () => void,
) {
  // Values are trimmed and blank ones left out, so an optional field that was not filled in is not
  // sent: ' abc ' goes out as 'abc', and ' ' not at all.
  const filled = Object.entries(typed).flatMap(([id, value]) => (value.trim() ? [[id, value.trim()]] : []));
  // peek reads the actor without subscribing to it. Without a signed-in actor the request still
  // names someone, as 'unknown'.
  const createdByUserId = actor.peek()?.userId ?? 'unknown';
  const stored = await companyData.call('POST /payments/gateways/credentials', {
    body: { provider, mode, credentials: Object.fromEntries(filled), createdByUserId },
  });
  if (!stored.ok) return failureText(stored, { ...detailFirst(), opening: lang('Failed: ', 'Imeshindwa: ') });

  // Called between the two requests, so the button says that it is verifying only once the storing
  // has succeeded.
  onStored();
  const verified = await companyData.call('POST /payments/gateways/credentials/verify', { body: { provider } });
  if (verified.ok) return verified;
  // The gateway now counts as failed.
  announceChanges('/payments/gateways');
  // The reason is added to a sentence that begins with what did succeed, so the user knows that
  // the credentials were saved.
  const reason = failureText(verified, { ...detailFirst(), unreachable: lang('network error', 'hitilafu ya mtandao') });
  return lang('Saved but verification failed: ', 'Imehifadhiwa, lakini imeshindwa kuthibitisha: ') + reason;
}

interface GatewayDialogProps {
  provider: GatewayKey;
  /**
   * Undefined where the gateway has no stored state; the dialog then starts in the sandbox.
   */
  storedMode: GatewayMode | undefined;
  onVerified: () => void;
}

function GatewayDialog({ provider, storedMode = 'sandbox', onVerified }: GatewayDialogProps) {
  const { name, fields } = GATEWAYS[provider];
  const isVerifying = useSignal(false);
  // typed starts empty even for a gateway that is already set up, so its required credentials have
  // to be entered again, also when just the mode is to change.
  const form = useForm<{ mode: GatewayMode; typed: Record<string, string> }, unknown>({
    initial: { mode: storedMode, typed: {} },
    // Gives false when nothing is missing and the message otherwise. Spaces alone do not fill a
    // required field, in keeping with the trimming in storeAndVerify.
    validate: ({ typed }) =>
      fields.some(({ id, required }) => required && !typed[id]?.trim()) &&
      lang('Please fill in all required fields.', 'Tafadhali jaza sehemu zote zinazohitajika.'),
    // finally clears the signal after success, failure or a thrown error, so a second attempt
    // starts with the ordinary busy label again.
    submit: ({ mode, typed }) =>
      storeAndVerify(provider, mode, typed, () => (isVerifying.value = true)).finally(
        () => (isVerifying.value = false),
      ),
    // Runs after the verification and not merely after the storing, since submit hands back a
    // message when the verification fails. onVerified closes the dialog with true.
    onSaved() {
      toast(lang(`${name} verified successfully!`, `${name} imethibitishwa!`));
      onVerified();
    },
  });
  const { typed } = form.values;

  return (
    <FormDialog
      form={form}
      columns={1}
      title={lang(`${name} Configuration`, `Usanidi wa ${name}`)}
      description={lang(
        'Credentials are stored encrypted and never shown again.',
        'Taarifa hizi huhifadhiwa kwa usimbaji na hazionyeshwi tena.',
      )}
      submitLabel={lang('Save Configuration', 'Hifadhi Usanidi')}
      busyLabel={isVerifying.value ? lang('Verifying...', 'Inathibitisha...') : undefined}
      discardMessage={lang(
        'You have unsaved changes to these payment credentials. Close and discard them?',
        'Una mabadiliko ya taarifa hizi za malipo ambayo hayajahifadhiwa. Funga na uyatupe?',
      )}
    >
      {fields.map(({ id, label, required, type }) => {
        // Field types other than 'password' are shown as plain text inputs.
        const Input = type === 'password' ? PasswordField : TextField;
        return (
          <Input
            key={id}
            id={`payment-${id}`}
            label={label}
            required={required}
            placeholder={lang(`Enter ${label.toLowerCase()}`, `Weka ${label.toLowerCase()}`)}
            value={typed[id] ?? ''}
            onChange={(value) => form.set({ typed: { ...typed, [id]: value } })}
          />
        );
      })}
      <SelectField
        id="payment-env"
        field={form.fields.mode}
        label={lang('Environment', 'Mazingira')}
        options={[
          { value: 'sandbox', label: lang('Sandbox (Testing)', 'Majaribio (Sandbox)') },
          { value: 'live', label: lang('Production (Live)', 'Matumizi halisi (Live)') },
        ]}
      />
    </FormDialog>
  );
}

/** Stores one gateway's credentials and has them verified. Resolves with true once the gateway has accepted them. */
export async function openPaymentConfigModal(provider: GatewayKey): Promise<true | undefined> {
  const settings = await forDialog(gatewaySettings.load());
  // No settings and no failure to report: the function ends without a message. A failed load,
  // below, is shown as a toast, and in both cases the dialog stays unopened.
  if (!settings) return undefined;
  if (!settings.ok) {
    toast(failureText(settings), 'error');
    return undefined;
  }
  // New keys for a live gateway must not quietly move it to the sandbox.
  const storedMode = gatewayStateOf(settings.data, provider)?.mode;
  return openDialog<true>((close) => (
    <GatewayDialog provider={provider} storedMode={storedMode} onVerified={() => close(true)} />
  ));
}
