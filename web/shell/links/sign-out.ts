/*
 * Signs the member out after a chain of questions, each of which can stop it: first the page's
 * saves and unsaved work, then the browser warning, then the changes waiting on this device.
 * Calling sendAndLogout directly skips the first of these.
 */
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { logout } from '#core/session/sign-out.ts';
import { getAppProofHeaders } from '#core/surface/app-proof.ts';
import { maySignOutOfBrowser } from './leave-browser.tsx';
import { askAndLeave } from './leaving.ts';
import { mayLeaveBehind } from './left-behind.ts';

const question = (left: number) => ({
  text: lang(
    `${counted(left, 'change')} could not be sent. What is left stays on this device, and is sent only when you sign in here again.`,
    `Mabadiliko ${left} hayakutumwa. Yatabaki kwenye kifaa hiki, na yatatumwa tu ukiingia tena hapa.`,
  ),
  title: lang('Sign out now?', 'Toka sasa?'),
  okText: lang('Sign out', 'Toka'),
});

/**
 * Only null means a plain browser. A failed lookup becomes undefined, so an error skips the
 * warning.
 */
const isPlainBrowser = async () => (await getAppProofHeaders().catch(() => undefined)) === null;

/** Ends the session once what waits on this device has been sent, or is known to stay. */
export async function sendAndLogout(): Promise<void> {
  if ((await isPlainBrowser()) && !(await maySignOutOfBrowser())) return;
  if (await mayLeaveBehind(question)) await logout();
}

export const signOut = () => askAndLeave(sendAndLogout);
