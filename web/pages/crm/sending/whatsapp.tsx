import { useSignal } from '@preact/signals';
import type { ConnectReply } from '#contract/social-media/whatsapp-requests.ts';
import { lang } from '#core/language.ts';
import { fail, type Result } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { crmData } from '#features/crm-data.ts';
import { failedWith } from '#features/messaging-data.ts';
import { openWhatsAppComposer } from '#features/whatsapp/composer/whatsapp-composer.tsx';
import { askMeta, isSignupConfigured, loadMetaSdk } from '#features/whatsapp/meta-signup.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';

/** A reply may refuse under a status of success. */
function connect(send: () => Promise<Result<ConnectReply>>): Promise<boolean> {
  const fallback = lang('Could not connect', 'Imeshindwa kuunganisha');
  return runRequest({
    async request() {
      const reply = await send();
      const isRefused = reply.ok && (reply.data.success === false || reply.data.error);
      return isRefused ? fail(reply.data.detail || reply.data.error || fallback) : reply;
    },
    success: lang('WhatsApp connected', 'WhatsApp imeunganishwa'),
    failure: failedWith({ opening: '', fallback, order: ['detail', 'message', 'error'] }),
  });
}

function stop(message: string): false {
  toast(message, 'error');
  return false;
}

async function signUpThroughMeta(): Promise<boolean> {
  if (!isSignupConfigured())
    return stop(lang('WhatsApp signup is not configured.', 'Usajili wa WhatsApp haujasanidiwa.'));
  const sdk = await loadMetaSdk(() => toast(lang('Loading WhatsApp signup…', 'Inapakia usajili wa WhatsApp…'), 'info'));
  if (!sdk) return stop(lang('Network error', 'Hitilafu ya mtandao'));
  const answer = await askMeta(sdk);
  if (!answer) return stop(lang('WhatsApp signup cancelled', 'Usajili wa WhatsApp umeghairiwa'));
  const body = { createdByUserId: actingUserId(), code: answer.code ?? '', accessToken: answer.accessToken ?? '' };
  return connect(() => crmData.call('POST /social-media/whatsapp/embedded-signup', { body }));
}

function ConnectionBox({ onConnected }: { onConnected: () => void }) {
  const phoneNumberId = useSignal('');
  const wabaId = useSignal('');
  const accessToken = useSignal('');

  async function save() {
    const body = {
      createdByUserId: actingUserId(),
      phoneNumberId: phoneNumberId.value.trim(),
      wabaId: wabaId.value.trim(),
      accessToken: accessToken.value.trim(),
    };
    if (!body.phoneNumberId || !body.accessToken) {
      stop(lang('Phone number ID and access token are required', 'Phone number ID na access token zinahitajika'));
    } else if (await connect(() => crmData.call('POST /social-media/whatsapp/connect-manual', { body }))) {
      accessToken.value = '';
      onConnected();
    }
  }

  return (
    <FieldSet
      id="crmWaConnect"
      legend={lang('Connect your WhatsApp Business number', 'Unganisha namba yako ya WhatsApp Business')}
    >
      <TextField id="crmWaPhoneId" inputMode="numeric" field={phoneNumberId} label="Phone number ID" />
      <TextField id="crmWaWaba" inputMode="numeric" field={wabaId} label="WABA ID" />
      <PasswordField wide id="crmWaToken" field={accessToken} label="Access token" />
      <Row>
        <Button busyLabel={lang('Saving…', 'Inahifadhi…')} onClick={save}>
          {lang('Save number', 'Hifadhi namba')}
        </Button>
        <Button variant="ghost" onClick={async () => (await signUpThroughMeta()) && onConnected()}>
          {lang('Sign up through Meta', 'Jisajili kupitia Meta')}
        </Button>
      </Row>
    </FieldSet>
  );
}

export function composeWhatsApp(): Promise<boolean> {
  return openWhatsAppComposer({ Connect: ConnectionBox });
}
