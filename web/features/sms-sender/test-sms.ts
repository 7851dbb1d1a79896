/*
 * Asks for a phone number, sends a test SMS to it and reports each stage to the card that started
 * it. The message goes to the same route as a composed SMS. One function words every outcome, so
 * the card and the question dialog describe a failure alike.
 */
import type { SmsReceipt } from '#contract/messaging/sms-requests.ts';
import type { SmsProvider } from '#contract/notifications/senders.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { formatTime } from '#core/time/dates.ts';
import type { CardMessage } from '#features/connection-card.tsx';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { smsGatewayName } from './sms-gateways.tsx';

/**
 * The examples follow the gateway: Twilio asks for the full international form, the others for a
 * Tanzanian number.
 */
function numberQuestion(provider: SmsProvider): string {
  return provider === 'twilio'
    ? lang(
        'Send a test SMS to (any country, in full international form, e.g. +254712345678 or +447700900123):',
        'Tuma SMS ya majaribio kwa (nchi yoyote, kwa muundo kamili wa kimataifa, mf. +254712345678 au +447700900123):',
      )
    : lang(
        'Send a test SMS to (Tanzanian phone, e.g. 0712345678 or 255712345678):',
        'Tuma SMS ya majaribio kwa (simu ya Tanzania, mf. 0712345678 au 255712345678):',
      );
}

/**
 * Turns the server's answer into a card message, in the success or danger tone.
 */
function outcomeOf(result: Result<SmsReceipt>, gatewayName: string): CardMessage {
  if (result.ok) {
    const { provider, providerStatus, status, providerSendReference } = result.data;
    // The provider named in the receipt comes before the gateway that the caller expected.
    const name = provider?.displayName || gatewayName;
    // Takes the most specific status available. `||` also skips empty texts, and with none at all
    // the message reads `queued`.
    const state = providerStatus?.name || providerStatus?.groupName || status || 'queued';
    const reference = providerSendReference || '—';
    const text = lang(
      `✓ Submitted to ${name} (status: ${state}, ref: ${reference}). Check the phone in a few seconds.`,
      `✓ Imewasilishwa kwa ${name} (hali: ${state}, kumb: ${reference}). Angalia simu baada ya sekunde chache.`,
    );
    return { tone: 'success', text };
  }
  // A lost connection is told apart from a refusal, since without an answer nothing is known about
  // the provider.
  const text = isNetworkFailure(result)
    ? lang('✗ Network error: the server did not answer.', '✗ Hitilafu ya mtandao: seva haikujibu.')
    : lang('✗ Provider rejected the message: ', '✗ Mtoa huduma amekataa ujumbe: ') +
      failureText(result, `HTTP ${result.status}`);
  return { tone: 'danger', text };
}

/** Goes the way that real notifications go, so that a delivered test proves them all. */
export async function sendTestSms(provider: SmsProvider, tell: (message: CardMessage) => void): Promise<void> {
  const name = smsGatewayName(provider);
  // Built once, before the question, so the time in the text is when the test was started. It
  // names no gateway to the server; `provider` shapes only the wording.
  const message = {
    body: `Vexla test SMS from your ${name} account. If you received this, credentials work. — ${formatTime(new Date())}`,
    messageGroup: 'credential_test',
    requestedByUserId: actor.peek()?.userId ?? 'settings-test',
  };
  await askAndSend({
    question: numberQuestion(provider),
    // Only an empty number is stopped here; its format is left to the server.
    check: (number) => !number && lang('Enter a phone number first.', 'Weka namba ya simu kwanza.'),
    async request(number) {
      tell({ tone: 'info', text: lang(`Sending test SMS to ${number}…`, `Inatuma SMS ya majaribio kwa ${number}…`) });
      const body = { recipientPhoneNumber: number, ...message };
      // The card shows the sending notice first and the outcome replaces it. The result is
      // returned as well, so that the dialog learns of a failure.
      const result = await companyData.call('POST /bulk-sms/messages', { body });
      tell(outcomeOf(result, name));
      return result;
    },
    failure: (failure) => outcomeOf(failure, name).text,
  });
}
