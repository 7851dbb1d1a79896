/*
 * Lays out the cards for the firm's outside connections: AI, SMS, payments and the WhatsApp number
 * for inquiries. The first three read their status from shared resources or components, and AI and
 * SMS can also be tested from here. The WhatsApp card is a form on the firm's own settings, whose
 * saved number comes in as a prop. Its number goes through the same normalising for the check, the
 * request and the field after saving, so the three agree.
 */
import { useSignal } from '@preact/signals';
import { CreditCard, MessageCircle, MessageSquareText, Sparkles } from 'lucide-preact';
import type { FirmSettings } from '#contract/attorneys/firm.ts';
import type { SmsSender } from '#contract/notifications/senders.ts';
import { type GatewaySettings, isGatewayConnected } from '#contract/payments/gateways.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { type CardMessage, ConnectionCard, connectionLook } from '#features/connection-card.tsx';
import { gatewaySettings } from '#features/payment-gateways/gateway-settings.ts';
import { SenderCard } from '#features/sender-card.tsx';
import { SmsCredentialsForm } from '#features/sms-sender/sms-credentials-form.tsx';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Form } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { Row } from '#ui/screen/layout.tsx';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { providerDisplayName, runAttorneysAiTest } from './ai-test.ts';
import { isInquiryNumber, normalizeAttWhatsappInput } from './inquiry-number.ts';

const aiStatus = firm.resource('GET /ai-agent/status');

function AiCard() {
  const message = useSignal<CardMessage>();

  // The first message shows while the call runs and is then replaced by the outcome. A failed
  // reply also comes back as a message, so it lands in the same place.
  async function test(provider: string | undefined) {
    message.value = { tone: 'info', text: lang('Calling platform AI…', 'Inawasiliana na AI…') };
    message.value = await runAttorneysAiTest(provider);
  }

  return (
    <ConnectionCard
      icon={Sparkles}
      title="AI"
      description={lang(
        'The assistant that drafts and answers for the firm.',
        'Msaidizi anayeandaa rasimu na kujibu kwa niaba ya kampuni.',
      )}
      resource={aiStatus}
      status={({ activeProvider }) => connectionLook(activeProvider && providerDisplayName(activeProvider))}
      message={message.value}
    >
      {({ activeProvider }) => (
        <Row>
          {!activeProvider && (
            <LinkButton href="/settings/#integrations">{lang('Save an AI key', 'Hifadhi ufunguo wa AI')}</LinkButton>
          )}
          <Button onClick={() => test(activeProvider)}>{lang('Test AI', 'Jaribu AI')}</Button>
        </Row>
      )}
    </ConnectionCard>
  );
}

/**
 * Asks for a number and sends the test text to it, then reports through `tell`, which the sender
 * card supplies.
 */
async function sendTestSms(tell: (message: CardMessage) => void): Promise<void> {
  const body = `Vexla Attorneys test SMS — ${new Date().toLocaleTimeString()}`;
  const sent = await askAndSend({
    question: lang(
      'Phone number to receive the test SMS (e.g. 2557xxxxxxxx)',
      'Namba ya simu ya kupokea SMS ya majaribio (mf. 2557xxxxxxxx)',
    ),
    request: (to) => companyData.call('POST /bulk-sms/messages', { body: { to, body } }),
  });
  // Nothing was sent, so the card gets no message.
  if (!sent) return;
  const submitted = lang('Test SMS submitted', 'SMS ya majaribio imewasilishwa');
  // The message says "submitted", as the reply to this call is no proof of delivery. A status such
  // as "queued" would follow in brackets.
  tell({ tone: 'success', text: sent.data.status ? `${submitted} (${sent.data.status})` : submitted });
}

function SmsCard() {
  return (
    <SenderCard<SmsSender>
      icon={MessageSquareText}
      title="SMS"
      description={lang(
        'Reminders and portal links go out under your own sender name.',
        'Vikumbusho na viungo vya portal hutumwa kwa jina lako la mtumaji.',
      )}
      senderOf={({ sms }) => sms}
      nameOf={({ provider, senderName, maskedUsername }) =>
        dotted(providerDisplayName(provider), senderName, maskedUsername)
      }
      form={(props) => <SmsCredentialsForm oneGateway {...props} />}
      savedText={() => lang('SMS credentials saved', 'Taarifa za SMS zimehifadhiwa')}
      testLabel={lang('Send test SMS', 'Tuma SMS ya majaribio')}
      test={sendTestSms}
      worksWithout
    />
  );
}

function PaymentsCard() {
  // Names the working gateways, taken from both credentials and providers. The Set drops repeats,
  // so clickpesa connected in both lists gives "ClickPesa" once. With none connected the result is
  // an empty string, which connectionLook receives as the name.
  const connected = ({ credentials = [], providers = [] }: GatewaySettings) => {
    const working = [...credentials, ...providers].filter(({ status }) => isGatewayConnected(status));
    return [...new Set(working.map(({ provider }) => providerDisplayName(provider)))].join(', ');
  };
  return (
    <ConnectionCard
      icon={CreditCard}
      title={lang('Payments', 'Malipo')}
      description={lang(
        'Payment links are collected through the company’s payment gateway.',
        'Malipo kwa viungo hupokelewa kupitia njia ya malipo ya kampuni.',
      )}
      resource={gatewaySettings}
      status={(settings) => connectionLook(connected(settings))}
    >
      {() => null}
    </ConnectionCard>
  );
}

function InquiryCard({ saved = '' }: { saved: string | undefined }) {
  // The type is written out because onSaved refers to `form` inside its own initialiser, where
  // TypeScript could not infer it.
  const form: FormState<{ number: string }> = useForm({
    initial: { number: saved },
    // The number is normalised before the check, so spaces, a leading 0 or +255 are no mistake. A
    // valid or empty number gives false, meaning no error.
    validate: ({ number }) => ({
      number:
        !isInquiryNumber(normalizeAttWhatsappInput(number)) &&
        lang(
          'Enter a valid Tanzanian mobile (e.g. 0754… or +255…).',
          'Weka namba sahihi ya Tanzania (mf. 0754… au +255…).',
        ),
    }),
    // Sends the normalised form, not the typed one: 0754 123 456 is saved as 255754123456. An
    // empty field sends an empty string, which clears the number.
    submit: ({ number }) =>
      firm.call('PATCH /attorneys/settings', { body: { legalInquiryWhatsapp: normalizeAttWhatsappInput(number) } }),
    onSaved(_settings, values) {
      const number = normalizeAttWhatsappInput(values.number);
      // Puts the normalised number into the field as its new starting value. A form that is dirty
      // at this point is left alone, so newer typing is not overwritten.
      if (!form.dirty.value) form.reset({ number });
      toast(
        number
          ? lang('WhatsApp number saved for legal inquiries', 'Namba ya WhatsApp ya maswali ya kisheria imehifadhiwa')
          : lang('WhatsApp number cleared', 'Namba ya WhatsApp imeondolewa'),
      );
    },
    failure: firmFailure(),
  });
  return (
    <Card icon={MessageCircle} title="WhatsApp">
      <Form form={form} columns={2}>
        <TextField
          type="tel"
          field={form.fields.number}
          label={lang('Number for legal inquiries', 'Namba ya maswali ya kisheria')}
          placeholder="0754 000 000"
        />
      </Form>
    </Card>
  );
}

export function Integrations({ settings }: { settings: FirmSettings }) {
  return (
    <>
      <AiCard />
      <SmsCard />
      <PaymentsCard />
      <InquiryCard saved={settings.legalInquiryWhatsapp} />
    </>
  );
}
