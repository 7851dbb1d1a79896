import { follow } from '#core/requests/changes.ts';
import { messagingData } from '#features/messaging-data.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const audienceGroups = follow(messagingData.list('GET /messaging/contact-groups', 'groups?'), '/crm');

/** The names of these groups, as far as they are known. */
export const groupLabels = (keys: readonly string[] = []) =>
  (audienceGroups.data ?? []).flatMap(({ key, label }) => (keys.includes(key) ? label : [])).join(', ');

export const audienceSources = vocabulary({
  crm: ['CRM contacts', 'Anwani za CRM', 'accent'],
  leads: ['CRM leads', 'Wateja watarajiwa', 'info'],
  accounting: ['Accounting', 'Uhasibu', 'warning'],
  whatsapp: ['WhatsApp', 'WhatsApp', 'success'],
});
