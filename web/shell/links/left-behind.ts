/*
 * Settles whether unsent changes may stay behind: it counts them, tries to send them, and asks
 * only about the remainder.
 */
import { lang } from '#core/language.ts';
import { countWaitingChanges, sendWaitingChanges } from '#core/offline/waiting-changes.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';

interface Question {
  text: string;
  title: string;
  okText: string;
}

/** Sends what waits on this device, and asks about what could not be sent. */
export async function mayLeaveBehind(ask: (left: number) => Question): Promise<boolean> {
  if ((await countWaitingChanges()) === 0) return true;
  toast(lang('Sending your changes…', 'Inatuma mabadiliko yako…'), 'info');
  const left = await sendWaitingChanges();
  if (left === 0) return true;
  // The text is passed by itself, while the title and okText go on as options beside the cancel
  // label.
  const { text, ...options } = ask(left);
  return vxConfirm(text, { ...options, cancelText: lang('Stay', 'Baki hapa') });
}
