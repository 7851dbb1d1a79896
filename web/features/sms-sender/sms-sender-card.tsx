import { useSignal } from '@preact/signals';
import { MessageSquareText, Send } from 'lucide-preact';
import type { NotificationSettings, SmsSender } from '#contract/notifications/senders.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { twilioConnected } from '#core/sms-routes.ts';
import { type CardMessage, ConnectionCard, connectionLook, couldNotRemove } from '#features/connection-card.tsx';
import { notificationSettings } from '#features/notification-settings.ts';
import { Button } from '#ui/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/facts.tsx';
import { Row } from '#ui/layout.tsx';
import { runRequest } from '#ui/run-request.ts';
import { gatewayBalance } from './gateway-balance.ts';
import { SmsCredentialsForm } from './sms-credentials-form.tsx';
import { smsGatewayName } from './sms-gateways.tsx';
import { sendTestSms } from './test-sms.ts';

function savedText({ provider, senderName, maskedUsername }: SmsSender): string {
  const name = smsGatewayName(provider);
  return lang(
    `✓ Saved. Provider: ${name} · Sender: ${senderName} (${maskedUsername})`,
    `✓ Imehifadhiwa. Mtoa huduma: ${name} · Mtumaji: ${senderName} (${maskedUsername})`,
  );
}

/** Connects, tests and removes the company's own SMS gateway. */
export function SmsSenderCard() {
  const isEditing = useSignal(false);
  const message = useSignal<CardMessage>();

  function edit() {
    message.value = undefined;
    isEditing.value = true;
  }

  function saved(sender: SmsSender) {
    isEditing.value = false;
    message.value = { tone: 'success', text: savedText(sender) };
  }

  async function remove() {
    const removed = await runRequest({
      confirm: lang(
        'Remove SMS credentials? Notification SMS will stop working until you reconnect.',
        'Uondoe taarifa za SMS? SMS za arifa zitasimama hadi utakapounganisha tena.',
      ),
      request: () => companyData.call('DELETE /notification-settings/sms'),
      failure: couldNotRemove,
    });
    if (removed) message.value = undefined;
  }

  function body(settings: NotificationSettings) {
    const { sms } = settings;
    if (isEditing.value)
      return <SmsCredentialsForm saved={sms} onSaved={saved} onCancel={() => (isEditing.value = false)} />;
    if (!sms)
      return (
        <Row>
          <Button onClick={edit}>{lang('Connect', 'Unganisha')}</Button>
        </Row>
      );
    const abroad = twilioConnected(settings) ? 'Twilio' : lang('Not connected', 'Haijaunganishwa');
    return (
      <>
        <Facts
          facts={[
            { label: WORDS.account(), value: sms.maskedUsername },
            { label: WORDS.balance(), value: gatewayBalance.data?.join(' · ') },
            { label: lang('Outside Tanzania', 'Nje ya Tanzania'), value: abroad },
          ]}
        />
        <Row>
          <Button onClick={edit}>{WORDS.edit()}</Button>
          <Button icon={Send} onClick={() => sendTestSms(sms.provider, (told) => (message.value = told))}>
            {lang('Send test SMS', 'Tuma SMS ya majaribio')}
          </Button>
          <Button variant="ghost" onClick={remove}>
            {WORDS.remove()}
          </Button>
        </Row>
      </>
    );
  }

  return (
    <ConnectionCard
      icon={MessageSquareText}
      title="SMS"
      description={lang(
        'Send SMS through your own gateway account, under your own sender name.',
        'Tuma SMS kupitia akaunti yako mwenyewe, kwa jina lako la mtumaji.',
      )}
      resource={notificationSettings}
      status={({ sms }) => connectionLook(sms && `${smsGatewayName(sms.provider)} · ${sms.senderName}`)}
      message={message.value}
    >
      {body}
    </ConnectionCard>
  );
}
