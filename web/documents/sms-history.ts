/** Shows every SMS that the company sent to one number, with what the network reported of each. */
export async function openSmsHistory(phone: string, options: { contactName?: string } = {}): Promise<void> {
  const { showSmsHistory } = await import('./sms-history/history-drawer.tsx');
  await showSmsHistory(phone, options.contactName);
}

Object.assign(globalThis, { openSmsHistory });
