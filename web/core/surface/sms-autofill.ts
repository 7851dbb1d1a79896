/*
 * Receives one-time codes from the SMS plugin and hands their digits to one handler. A start
 * stores the handler, attaches the shared listener if needed, and then starts the retriever.
 * Failures are recorded and come back as a null hash or `started: false`.
 */
import { recordDiagnostic } from './diagnostics.ts';
import type { PhonePlugins, RetrieverStart } from './phone-plugins.ts';
import { phonePlugins } from './surface.ts';

type CodeHandler = (digits: string) => void;

let codeHandler: CodeHandler | undefined;
let listening = false;

/** Android hands a code message over only when it carries this hash of the app. */
export async function getSmsOtpAppHash(): Promise<string | null> {
  try {
    return (await phonePlugins().VexlaSmsOtp?.getAppHash?.())?.appHash || null;
  } catch (error) {
    recordDiagnostic('sms_otp.app_hash_failed', { error });
    return null;
  }
}

async function listenForCodes(plugin: NonNullable<PhonePlugins['VexlaSmsOtp']>) {
  if (listening || !plugin.addListener) return;
  // Set before the await, so that a second start meanwhile adds no second listener; a failure
  // clears it and the next start tries again.
  listening = true;
  try {
    await plugin.addListener('smsOtpReceived', (event) => {
      const digits = (event?.code ?? '').replaceAll(/\D/g, '');
      // Records only whether a code came, not its digits.
      recordDiagnostic('sms_otp.received', { hasCode: digits !== '' });
      if (digits) codeHandler?.(digits);
    });
  } catch (error) {
    listening = false;
    recordDiagnostic('sms_otp.listener_failed', { error });
  }
}

/** The next one-time code that arrives by SMS goes to the handler of the latest start. */
export async function startSmsOtpAutofill(onCode?: CodeHandler): Promise<RetrieverStart> {
  // A start without a handler clears the former one, and later codes are dropped.
  codeHandler = onCode;
  const plugin = phonePlugins().VexlaSmsOtp;
  if (!plugin?.startSmsRetriever) return { started: false, reason: 'plugin_unavailable' };

  await listenForCodes(plugin);
  try {
    // A plugin that answers nothing counts as started.
    const start = (await plugin.startSmsRetriever()) ?? { started: true };
    recordDiagnostic('sms_otp.retriever_started', { hasAppHash: Boolean(start.appHash) });
    return start;
  } catch (error) {
    recordDiagnostic('sms_otp.retriever_failed', { error });
    return { started: false, reason: 'start_failed' };
  }
}
