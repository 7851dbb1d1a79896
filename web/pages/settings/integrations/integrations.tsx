/*
 * Stacks the cards for outside services on one narrow screen, holding no state and passing no data
 * between them. `GatewayList` gets no `switchPrefix` here, so its rows can be configured but not
 * switched on. `WebHostingCard` draws nothing without a provisioned hosting account, in which case
 * the AI card is the last one.
 */
import { lang } from '#core/language.ts';
import { SmsSenderCard } from '#features/sms-sender/sms-sender-card.tsx';
import { WhatsAppCard } from '#features/whatsapp/whatsapp-card.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { EmailSenderCard } from '../email/email-sender-card.tsx';
import { SendingDomainCard } from '../email/sending-domain-card.tsx';
import { GatewayList } from '../gateways/gateway-list.tsx';
import { AiProviderCard } from './ai-provider-card.tsx';
import { WebHostingCard } from './web-hosting.tsx';

export function View() {
  return (
    <Screen
      narrow
      title={lang('Integrations', 'Miunganisho')}
      description={lang(
        'Your own accounts with outside services. Credentials are stored encrypted.',
        'Akaunti zako kwenye huduma za nje. Taarifa za kuingia huhifadhiwa kwa usimbaji.',
      )}
    >
      <SmsSenderCard />
      <WhatsAppCard />
      <EmailSenderCard />
      <SendingDomainCard />
      <GatewayList />
      <AiProviderCard />
      <WebHostingCard />
    </Screen>
  );
}
