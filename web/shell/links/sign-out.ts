import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { countWaitingChanges, sendWaitingChanges } from '#core/offline/waiting-changes.ts';
import { logout } from '#core/session/sign-out.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { leaveBy } from './leaving.ts';

async function mayLeaveBehind(): Promise<boolean> {
  if ((await countWaitingChanges()) === 0) return true;
  toast(lang('Sending your changes…', 'Inatuma mabadiliko yako…'), 'info');
  const left = await sendWaitingChanges();
  if (left === 0) return true;
  const question = lang(
    `${counted(left, 'change')} could not be sent. What is left stays on this device, and is sent only when you sign in here again.`,
    `Mabadiliko ${left} hayakutumwa. Yatabaki kwenye kifaa hiki, na yatatumwa tu ukiingia tena hapa.`,
  );
  return vxConfirm(question, {
    title: lang('Sign out now?', 'Utoke sasa?'),
    okText: lang('Sign out', 'Toka'),
    cancelText: lang('Stay', 'Baki hapa'),
  });
}

/** Ends the session once what waits on this device has been sent, or is known to stay. */
export async function sendAndLogout(): Promise<void> {
  if (await mayLeaveBehind()) await logout();
}

export const signOut = () => leaveBy(sendAndLogout);
