/*
 * Builds the menu action for messaging a client; name, email and phone are read when the action is
 * built, and running it starts openPerson without waiting for it.
 */
import { Mail } from 'lucide-preact';
import type { FirmClient } from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import { openPerson } from '#documents/document-mail.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { clientName } from '../labels/record-names.ts';

export function messageAction(client: FirmClient): Action {
  const { email, phone } = client;
  const person = { name: clientName(client), email, phone, messageGroup: 'attorneys-client-message' };
  return { label: lang('Message', 'Tuma ujumbe'), icon: Mail, run: () => void openPerson(person) };
}
