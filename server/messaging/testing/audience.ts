import type { SignedIn } from '#server/platform/signed-in.ts';
import { receiveMessage } from '#server/social-media/whatsapp-messages.ts';

export const LINE = '100200';

/** A CRM group of people called "Mtu" and their number. Answers its audience key. */
export async function addGroup({ api }: SignedIn, groupName: string, phones: string[]): Promise<string> {
  const { groupId } = await api.post<{ groupId: string }>('/api/crm/contact-groups', { groupName });
  await api.post('/api/crm/contacts/import', {
    groupId,
    contacts: phones.map((phoneNumber) => ({ fullName: `Mtu ${phoneNumber}`, phoneNumber })),
  });
  return `crm-group:${groupId}`;
}

/** Connects a WhatsApp number, to which each of these has written. */
export async function connectLine({ api, context }: SignedIn, received: Record<string, string> = {}): Promise<void> {
  await api.post('/api/social-media/whatsapp/connect-manual', { phoneNumberId: LINE, wabaId: '1', accessToken: 'x' });
  for (const [phone, text] of Object.entries(received)) receiveMessage(context, LINE, { phone, name: 'Mteja', text });
}
