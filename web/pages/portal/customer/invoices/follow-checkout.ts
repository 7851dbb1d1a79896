/*
 * Follows a checkout by asking the server to sync its status at a fixed pace, reporting each
 * unfinished check through `onWaiting` and returning the state that ends the wait.
 */
import { lang } from '#core/language.ts';
import { pause } from '#core/time/pause.ts';
import { withoutSession } from '../session/visit.ts';

/**
 * With the pause below, 31 checks make 93 seconds of waiting, plus the time the requests take.
 */
const CHECKS = 31;
const PAUSE_MS = 3000;

export interface PaymentState {
  stage: 'working' | 'waiting' | 'paid' | 'failed';
  message: string;
}

/** Asks until the checkout is final. A check that fails still counts. */
export async function followCheckout(
  checkoutId: string,
  onWaiting: (state: PaymentState) => void,
): Promise<PaymentState> {
  for (let check = 1; check <= CHECKS; check += 1) {
    // The pause comes first, so a failed request also waits before the next try.
    await pause(PAUSE_MS);
    const result = await withoutSession.call('POST /payments/gateways/checkout-sessions/:sessionId/sync-status', {
      params: { sessionId: checkoutId },
    });
    if (!result.ok) continue;
    // A missing status becomes empty text, matches neither list and so counts as still waiting.
    const status = result.data.status?.toLowerCase() ?? '';
    if (['completed', 'paid', 'successful'].includes(status)) {
      return {
        stage: 'paid',
        message: lang(
          'Payment confirmed! A TRA fiscal receipt will be sent to your WhatsApp and email.',
          'Malipo yamethibitishwa! Risiti ya TRA itatumwa kwa WhatsApp na barua pepe yako.',
        ),
      };
    }
    if (['failed', 'cancelled', 'expired'].includes(status)) {
      return {
        stage: 'failed',
        message: lang(`Payment ${status}. Please try again.`, 'Malipo hayakukamilika. Tafadhali jaribu tena.'),
      };
    }
    // Not reached after a failed check, so the number shown can skip.
    onWaiting({
      stage: 'working',
      message: `${lang('Waiting for payment confirmation...', 'Inasubiri uthibitisho wa malipo...')} (${check})`,
    });
  }
  // It may still come through: called a failure, it would be paid again.
  return {
    stage: 'waiting',
    message: lang(
      'Payment timed out. If you completed the payment, it will be reflected shortly.',
      'Muda wa malipo umeisha. Kama umelipa, yataonekana punde.',
    ),
  };
}
