/*
 * Sends a notice through saveOnce and deals with one particular refusal, a notification that is
 * switched off. After the user agrees, it changes the setting and sends once more.
 */
import { lang } from '#core/language.ts';
import { announceChanges } from '#core/requests/changes.ts';
import type { Result } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { changeNotification } from './notification-settings.ts';

const names = vocabulary({
  payslip_ready: ['Payslip notices', 'Arifa za payslip'],
  employee_portal_invite: ['Portal login links', 'Arifa za kiungo cha portal'],
});

/**
 * Both attempts go through here, so a successful send announces the change to the SMS credits
 * whichever attempt it was.
 */
async function sendOnce<Data>(send: () => Promise<Result<Data>>): Promise<Result<Data>> {
  const result = await saveOnce(send);
  if (result.ok) announceChanges('/sms-credits');
  return result;
}

/**
 * Sends a message. When its notification is switched off, offers to switch it on and sends again.
 * Resolves with nothing when it stays off, which the member has then been told.
 */
export async function sendThroughGate<Data>(
  key: string,
  send: () => Promise<Result<Data>>,
): Promise<Result<Data> | undefined> {
  const result = await sendOnce(send);
  // Only a 409 with this error code leads to the question. Other failures go back to the caller,
  // who has to report them.
  if (result.ok || result.status !== 409 || result.data.error !== 'notification_off') return result;

  const name = names.label(key);
  const question = lang(
    `${name} are switched off in HR → Settings. Switch them on and send now?`,
    `${name} zimezimwa kwenye HR → Mipangilio. Ziwashe na utume sasa?`,
  );
  if (!(await vxConfirm(question, { danger: false }))) {
    toast(lang('Not sent — switched off in Settings', 'Haijatumwa — imezimwa kwenye Mipangilio'), 'error');
    return undefined;
  }
  // The setting must be on before sending again, or the same refusal would follow. The second
  // result is returned as it is, without asking again.
  if ((await changeNotification(key, { enabled: true })).ok) return sendOnce(send);
  toast(lang('Could not switch it on', 'Imeshindwa kuwasha'), 'error');
  return undefined;
}
