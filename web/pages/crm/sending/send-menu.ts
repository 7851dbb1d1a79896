import { Bell, Mail, MessageCircle, MessageSquare, Send } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { ActionGroup } from '#ui/screen/screen-actions.tsx';
import { openCrmEmailCompose, openCrmSmsCampaign, openCrmSmsCompose, openCrmWhatsAppCompose } from '../openers.ts';

export function sendMenu(): ActionGroup {
  return {
    id: 'crmSendMenu',
    label: WORDS.send(),
    icon: Send,
    actions: [
      { label: 'SMS', icon: MessageSquare, run: () => openCrmSmsCompose() },
      { label: WORDS.email(), icon: Mail, run: () => openCrmEmailCompose() },
      { label: 'WhatsApp', icon: MessageCircle, run: openCrmWhatsAppCompose },
      { label: lang('SMS campaign', 'Kampeni ya SMS'), icon: Bell, run: () => openCrmSmsCampaign() },
    ],
  };
}
