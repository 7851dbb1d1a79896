/*
 * Connects an event account to the services that send its messages: an SMS provider, and WhatsApp
 * Business through its own credentials. Saving, checking and disconnecting all pass through one
 * ownership check before a request goes out. The SMS card moves between a summary and a form
 * according to a small local stage and to whether a link exists. WhatsApp always shows its form,
 * and saving there takes two requests, one to store the connection and one to activate it. Stored
 * secrets are not put back into either form.
 */
import { useSignal } from '@preact/signals';
import type { SmsLink } from '#contract/solvane/sms-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actingUserId, tenantId } from '#core/session/session-store.ts';
import { balanceText, buySms, buySmsLabel, eventsSmsBalance, OWN_GATEWAY, smsLink } from '#features/events-sms.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { eventAdmins, eventData, signed } from '../event-data.ts';
import { isAccountOwner } from '../frame/access.ts';
import { EVENT_WORDS } from '../words.ts';

const WHATSAPP_PROVIDER = 'meta_direct';

/** A provider without labels for them takes no credentials. */
const SMS_PROVIDER_FIELDS = [
  { value: OWN_GATEWAY, label: 'Vexla SMS' },
  { value: 'nextsms', label: 'NextSMS', user: 'Username', pass: 'Password' },
  { value: 'beam', label: 'Beem', user: 'API key', pass: 'Secret key' },
  { value: 'twilio', label: 'Twilio', user: 'Account SID', pass: 'Auth token', userPlaceholder: 'AC…' },
];

/**
 * Gives undefined for a missing or unlisted key, so callers use optional access. `providerLabel`
 * then falls back to the key itself, which keeps a provider unknown to this list readable.
 */
const providerOf = (key: string | undefined) => SMS_PROVIDER_FIELDS.find(({ value }) => value === key);
const providerLabel = (key: string | undefined) => providerOf(key)?.label ?? key;
const connectedWord = () => lang('Connected', 'Imeunganishwa');

async function mayChange(): Promise<boolean> {
  // The list of admins may not be loaded yet, in which case the first answer can be no for the
  // real owner. It is loaded and the question asked again before anybody is refused.
  if (!isAccountOwner()) await eventAdmins.load();
  if (!isAccountOwner())
    toast(
      lang(
        'Only the owner of the account can change this.',
        'Mmiliki wa akaunti pekee ndiye anayeweza kubadilisha hili.',
      ),
      'error',
    );
  // Callers must await this and stop on false. The refusal has already been shown as a toast, so
  // they need no message of their own.
  return isAccountOwner();
}

function LinkBadge({ isLinked }: { isLinked: boolean }) {
  return (
    <Badge tone={isLinked ? 'success' : 'warning'}>
      {isLinked ? connectedWord() : lang('Not connected', 'Haijaunganishwa')}
    </Badge>
  );
}

function SmsLinkForm({ link, onDone }: { link: SmsLink | null | undefined; onDone: (isSaved: boolean) => void }) {
  // Starts from the linked provider and sender, or from the own gateway when there is no link.
  // Username and password start empty even for an existing link, of which the screen shows just a
  // masked username.
  const form = useForm({
    initial: {
      provider: link?.provider ?? OWN_GATEWAY,
      senderName: link?.senderName ?? '',
      username: '',
      password: '',
    },
    // Yields the message when something is missing and false when the form may be sent.
    // Credentials are demanded on a move to another provider that takes them. With NextSMS linked,
    // choosing Beem with an empty password is stopped, while changing only the sender under
    // NextSMS passes with both fields blank.
    validate: ({ provider, username, password }) =>
      Boolean(providerOf(provider)?.user) &&
      provider !== link?.provider &&
      !(username.trim() && password) &&
      lang('Fill username, password/API key, and sender ID', 'Jaza username, password/API key, na sender ID'),
    async submit(values) {
      // Undefined ends the submit without a request, leaving what was typed in the form.
      if (!(await mayChange())) return undefined;
      // Fields that are hidden keep their values in the form. Somebody who types Twilio details
      // and then picks the own gateway would otherwise send them along, so both are blanked here.
      // The username is trimmed but the password is not, as a space may belong to it.
      const credentials = providerOf(values.provider)?.user
        ? { username: values.username.trim(), password: values.password }
        : { username: '', password: '' };
      return eventData.call('PUT /solvane/settings/sms', {
        body: signed({ provider: values.provider, senderName: values.senderName.trim(), ...credentials }),
      });
    },
    // The toast is built from the server's reply, so it names what was stored, with the username
    // masked. The submitted provider is used only when the reply has none.
    onSaved(saved, { provider }) {
      toast(
        dotted(EVENT_WORDS.saved(), providerLabel(saved.provider ?? provider), saved.senderName, saved.maskedUsername),
      );
      onDone(true);
    },
  });
  // Warns before the typed credentials are lost by leaving the form.
  useUnsavedGuard(() => form.dirty.value);
  const { fields, values } = form;
  // The chosen provider decides which credential fields appear and what they are called. An
  // unlisted one gives the empty object, and with it no credential fields.
  const { user, pass, userPlaceholder } = providerOf(values.provider) ?? {};
  // Cancel goes back to the summary, which needs a link to show, so without one the button is left
  // out.
  const footer = (
    <Row justify="end">
      {link && <Button onClick={() => onDone(false)}>{WORDS.cancel()}</Button>}
      <SubmitButton of={form} busyLabel={WORDS.saving()}>
        {WORDS.save()}
      </SubmitButton>
    </Row>
  );
  return (
    <Form form={form} footer={footer}>
      <SelectField field={fields.provider} label={lang('Provider', 'Mtoa huduma')} options={SMS_PROVIDER_FIELDS} />
      <TextField
        field={fields.senderName}
        label="Sender ID"
        maxLength={16}
        required={lang('Fill the Sender ID', 'Jaza Sender ID')}
      />
      {user && <TextField field={fields.username} label={user} placeholder={userPlaceholder} autoComplete="off" />}
      {pass && <PasswordField field={fields.password} label={pass} autoComplete="new-password" />}
    </Form>
  );
}

/**
 * Ownership is settled first, so somebody who may not disconnect is never asked to confirm it.
 */
const disconnectSms = async () =>
  (await mayChange()) &&
  runRequest({
    confirm: {
      message: lang(
        'Disconnect Bulk SMS? You will not be able to send SMS until you connect again.',
        'Ondoa muunganisho wa Bulk SMS? Hutaweza kutuma SMS hadi uunganishe tena.',
      ),
      danger: true,
    },
    request: () => eventData.call('DELETE /solvane/settings/sms'),
    success: lang('SMS disconnected', 'Muunganisho wa SMS umeondolewa'),
  });

export function SmsSettings() {
  // The stage matters only while a link exists: without one, the form is shown whatever its value.
  // Saving sets it to saved, which adds the success notice above the summary, and cancelling sets
  // it to summary, without the notice.
  const stage = useSignal<'summary' | 'editing' | 'saved'>('summary');
  useFresh(smsLink);
  useFresh(eventsSmsBalance);
  return (
    <>
      <Card title={lang('SMS balance', 'Salio la SMS')} actions={<Button onClick={buySms}>{buySmsLabel()}</Button>}>
        <h2>{balanceText()}</h2>
      </Card>
      <Loaded resource={smsLink}>
        {({ sms }) => (
          <Card title="Bulk SMS" actions={<LinkBadge isLinked={Boolean(sms)} />}>
            {!sms || stage.value === 'editing' ? (
              <SmsLinkForm link={sms} onDone={(isSaved) => (stage.value = isSaved ? 'saved' : 'summary')} />
            ) : (
              <Stack>
                {stage.value === 'saved' && (
                  <Notice tone="success">
                    {lang(
                      'Connection saved. You can send SMS now.',
                      'Muunganisho umehifadhiwa. Unaweza kutuma SMS sasa.',
                    )}
                  </Notice>
                )}
                <Facts
                  facts={[
                    { label: lang('Provider', 'Mtoa huduma'), value: providerLabel(sms.provider) },
                    { label: 'Sender ID', value: sms.senderName },
                    { label: WORDS.account(), value: sms.maskedUsername },
                  ]}
                />
                <Row>
                  <Button onClick={() => (stage.value = 'editing')}>{WORDS.edit()}</Button>
                  <Button onClick={disconnectSms}>{lang('Disconnect', 'Tenganisha')}</Button>
                </Row>
              </Stack>
            )}
          </Card>
        )}
      </Loaded>
    </>
  );
}

/**
 * A function and not a constant, so the tenant is read at the time of each request. Storing,
 * activating and checking must name the same tenant and provider to mean the same connection.
 */
const whatsAppLink = () => ({ tenantId: tenantId(), provider: WHATSAPP_PROVIDER }) as const;

async function verifyWhatsApp(): Promise<void> {
  if (!(await mayChange())) return;
  // Checks the connection the server holds, not what is typed in the form. There are three
  // outcomes: the request failed, the link works, or the request succeeded but the link is
  // reported unhealthy, with the last error if there is one.
  const reply = await eventData.call('POST /whatsapp/connections/verify', { body: whatsAppLink() });
  if (!reply.ok) toast(failureText(reply), 'error');
  else if (reply.data.healthy) toast(connectedWord());
  else toast(`${lang('Error', 'Hitilafu')}: ${reply.data.lastVerificationError || 'failed'}`, 'error');
}

export function WhatsAppSettings() {
  const settings = eventData.useResource('GET /whatsapp/settings');
  // Serves both as the starting values and as the state to return to after a save.
  const blank = { accessToken: '', wabaId: '', phoneNumberId: '' };
  const form = useForm({
    initial: blank,
    // One blank field is enough to refuse, and spaces count as blank. The stored values are not
    // filled in, so changing one of the three means entering them all again.
    validate: (values) =>
      Object.values(values).some((value) => !value.trim()) &&
      lang('Fill Token, WABA ID and Phone Number ID', 'Jaza Token, WABA ID na Phone Number ID'),
    async submit({ accessToken, wabaId, phoneNumberId }) {
      if (!(await mayChange())) return undefined;
      // Credentials are usually pasted, and a space or line break caught at either end would make
      // them wrong.
      const credentials = {
        accessToken: accessToken.trim(),
        wabaId: wabaId.trim(),
        phoneNumberId: phoneNumberId.trim(),
      };
      const stored = await eventData.call('POST /whatsapp/connections', {
        body: { ...whatsAppLink(), createdByUserId: actingUserId() || 'solvane', credentials },
      });
      // Activation names the connection by tenant and provider only, so it has to come after the
      // connection is stored. If storing fails, that reply is returned as the result and
      // activation is not tried. If activation fails, the form reports the failure although the
      // credentials are already stored.
      return stored.ok ? eventData.call('POST /whatsapp/connections/activate', { body: whatsAppLink() }) : stored;
    },
    onSaved() {
      // Takes the access token out of the page once it is stored, and leaves the form clean so
      // that the unsaved guard stays quiet.
      form.reset(blank);
      toast(EVENT_WORDS.saved());
    },
  });
  useUnsavedGuard(() => form.dirty.value);
  const footer = (
    <Row justify="end">
      <Button onClick={verifyWhatsApp}>{lang('Check the link', 'Kagua muunganisho')}</Button>
      <SubmitButton of={form} busyLabel={WORDS.saving()}>
        {WORDS.save()}
      </SubmitButton>
    </Row>
  );
  return (
    <Loaded resource={settings}>
      {({ connections = [] }) => {
        // Only an active connection counts as connected; one that is stored but not activated
        // shows the warning badge. The description takes the full number first, then the masked
        // one, then the id.
        const line = connections.find(({ status }) => status === 'active');
        return (
          <Card
            title="WhatsApp Business"
            description={line?.phoneNumber ?? line?.maskedPhoneNumber ?? line?.phoneNumberId}
            actions={<LinkBadge isLinked={Boolean(line)} />}
          >
            <Form form={form} footer={footer}>
              <PasswordField field={form.fields.accessToken} label="Access Token" autoComplete="new-password" wide />
              <TextField field={form.fields.wabaId} label="WABA ID" inputMode="numeric" />
              <TextField field={form.fields.phoneNumberId} label="Phone Number ID" inputMode="numeric" />
            </Form>
          </Card>
        );
      }}
    </Loaded>
  );
}
