/** Shows every SMS that the company sent to one number, with what the network reported of each. */
import { forDialog } from '#ui/overlay/open-dialog.tsx';
export async function openSmsHistory(phone: string, options: { contactName?: string } = {}): Promise<void> {
  const code = await forDialog(import('./sms-history/history-drawer.tsx'));
  await code?.showSmsHistory(phone, options.contactName);
}

Object.assign(globalThis, { openSmsHistory });
