import { Mail } from 'lucide-preact';
import type { FirmClient } from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/menu.tsx';
import { clientName } from '../labels/record-names.ts';

async function openClientMessage(client: FirmClient): Promise<void> {
  const { composeMessage } = await import('#documents/mail/person-messages.ts');
  const { email, phone } = client;
  void composeMessage(
    { name: clientName(client), email, phone, messageGroup: 'attorneys-client-message' },
    { branded: true },
  );
}

export function messageAction(client: FirmClient): Action {
  return { label: lang('Message', 'Tuma ujumbe'), icon: Mail, run: () => openClientMessage(client) };
}
