/*
 * Files the people who wrote to the tenant's connected WhatsApp lines as leads and as contacts,
 * with one contact group per line. The phone number is what identifies a person: the known numbers
 * are gathered first and updated during the run, so someone who wrote to two lines gets one lead
 * and one contact in two groups.
 */
import { inBoth } from '#contract/both-languages.ts';
import { formatPhone } from '#contract/phone-number.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { onceFor } from '#server/platform/scheduler.ts';
import { connectedLines, lineLabel } from '#server/social-media/connections.ts';
import { peopleWhoWrote } from '#server/social-media/whatsapp-messages.ts';
import { addToGroup, contacts, membersOf, mirrorGroup } from './contacts.ts';
import { leads } from './lead-routes.ts';
import { smartGrouping } from './smart-groups.ts';

/** Each person is filed once for a number, so that nobody who was deleted or removed since comes back. */
export function syncWhatsAppLeads(context: TenantContext) {
  // Leads in the trash count as known, so a deleted one is not made again.
  const leadPhones = new Set([...leads.list(context), ...leads.listTrash(context)].map((lead) => lead.phoneNumber));
  const contactByPhone = new Map(contacts.list(context).map((contact) => [contact.phoneNumber, contact]));
  const withSmartGroups = smartGrouping(context);
  let leadsCreated = 0;

  function file({ name, phone }: { name: string; phone: string }, groupId: string): void {
    const person = { fullName: name || formatPhone(phone), phoneNumber: phone, source: 'whatsapp' };
    if (!leadPhones.has(phone)) {
      leadsCreated += 1;
      // The running count keeps lead numbers apart when several are made within the same
      // millisecond.
      leads.insert(context, { ...person, status: 'lead', leadNumber: `LEAD-${Date.now()}-${leadsCreated}` });
      leadPhones.add(phone);
    }
    // Read again by id, since the row in the map may date from before an earlier line added its
    // group.
    const known = contacts.find(context, contactByPhone.get(phone)?.contactId);
    if (known) addToGroup(context, known, groupId);
    else contactByPhone.set(phone, contacts.insert(context, withSmartGroups({ ...person, groupIds: [groupId] })));
  }

  const numbers = connectedLines(context).map(({ phoneNumberId }) => {
    const { groupId, groupName } = mirrorGroup(
      context,
      `whatsapp:${phoneNumberId}`,
      inBoth([`WhatsApp leads: ${lineLabel(phoneNumberId)}`, `Watarajiwa wa WhatsApp: ${lineLabel(phoneNumberId)}`]),
    );
    for (const person of peopleWhoWrote(context, phoneNumberId)) {
      // The key holds both group and phone, so a person is filed once for each line.
      onceFor(context, `whatsapp-lead:${groupId}:${person.phone}`, () => file(person, groupId));
    }
    // Counted after the filing, and includes members from earlier runs.
    return { groupName, memberCount: membersOf(context, groupId).length };
  });
  return { numbers, leadsCreated };
}
