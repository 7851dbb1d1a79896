import { follow } from '#core/requests/changes.ts';
import { messagingData } from '#features/messaging-data.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const audienceGroups = follow(messagingData.list('GET /messaging/contact-groups', 'groups?'), '/crm');

export const audienceSources = vocabulary({
  crm: ['CRM contacts', 'Anwani za CRM', 'accent'],
  leads: ['CRM leads', 'Wateja watarajiwa', 'info'],
  accounting: ['Accounting', 'Uhasibu', 'warning'],
  whatsapp: ['WhatsApp', 'WhatsApp', 'success'],
});
