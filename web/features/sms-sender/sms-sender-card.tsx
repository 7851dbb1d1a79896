/*
 * Fills the general sender card with what is particular to SMS: the credentials form, the test
 * message, the removal and the facts about the account. The card hands over the notification
 * settings, and `senderOf` picks the SMS part from them. The gateway balance comes from its own
 * shared resource, not from those settings.
 */
import { MessageSquareText } from 'lucide-preact';
import type { SmsSender } from '#contract/notifications/senders.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { twilioConnected } from '#core/sms-routes.ts';
import { SenderCard } from '#features/sender-card.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { gatewayBalance } from './gateway-balance.ts';
import { SmsCredentialsForm } from './sms-credentials-form.tsx';
import { smsGatewayName } from './sms-gateways.tsx';
import { sendTestSms } from './test-sms.ts';

/**
 * The confirmation repeats the username only in its masked form, the one that `SmsSender` carries
 * here.
 */
function savedText({ provider, senderName, maskedUsername }: SmsSender): string {
  const name = smsGatewayName(provider);
  return lang(
    `✓ Saved. Provider: ${name} · Sender: ${senderName} (${maskedUsername})`,
    `✓ Imehifadhiwa. Mtoa huduma: ${name} · Mtumaji: ${senderName} (${maskedUsername})`,
  );
}

/** The company's own SMS gateway. */
export function SmsSenderCard() {
  // The test is skipped when there is no sender. The balance is blank until the gateways' data is
  // there, and the row for numbers abroad looks at the settings as a whole, because Twilio can be
  // connected beside the main gateway.
  return (
    <SenderCard<SmsSender>
      icon={MessageSquareText}
      title="SMS"
      description={lang(
        'Send SMS through your own gateway account, under your own sender name.',
        'Tuma SMS kupitia akaunti yako mwenyewe, kwa jina lako la mtumaji.',
      )}
      senderOf={({ sms }) => sms}
      nameOf={({ provider, senderName }) => `${smsGatewayName(provider)} · ${senderName}`}
      form={(props) => <SmsCredentialsForm {...props} />}
      savedText={savedText}
      testLabel={lang('Send test SMS', 'Tuma SMS ya majaribio')}
      test={(tell, sender) => sender && sendTestSms(sender.provider, tell)}
      removal={{
        question: lang(
          'Remove SMS credentials? Notification SMS will stop working until you reconnect.',
          'Ondoa taarifa za akaunti ya SMS? SMS za arifa zitasimama hadi utakapounganisha tena.',
        ),
        // Names no gateway: the request addresses the SMS settings as a whole.
        request: () => companyData.call('DELETE /notification-settings/sms'),
      }}
      facts={({ maskedUsername }, settings) => (
        <Facts
          facts={[
            { label: WORDS.account(), value: maskedUsername },
            { label: WORDS.balance(), value: gatewayBalance.data?.join(' · ') },
            {
              label: lang('Outside Tanzania', 'Nje ya Tanzania'),
              value: twilioConnected(settings) ? 'Twilio' : lang('Not connected', 'Haijaunganishwa'),
            },
          ]}
        />
      )}
    />
  );
}
