/*
 * Fills the demo with contact groups and people by calling the API's own routes, so the entries
 * pass the same checks as a client's. Each entry of `BOOK` becomes one import, preceded by a new
 * group if it has a name.
 */
import type { ContactGroup } from '#contract/crm/contact.ts';
import { partiesDemo } from '#server/accounting/parties/parties-demo.ts';
import { defineDemo } from '#server/platform/demo.ts';

/**
 * Keyed by group name, with a blank key for people outside any group. The order within a row
 * matters, since `fill` unpacks it by place.
 */
const BOOK: Record<string, [fullName: string, phoneNumber: string, companyName?: string, emailAddress?: string][]> = {
  Contractors: [
    ['Baraka Mwakyusa', '0754 310 442', 'Mwakyusa Builders', 'baraka@mwakyusabuilders.test'],
    ['Halima Kassim', '0713 882 190', 'Bahari Construction', 'halima@bahari.test'],
    ['Godfrey Massawe', '0767 450 318', 'Meru Civil Works'],
    ['Peter Otieno', '+254 722 104 583', 'Namanga Roofing', 'peter@namangaroofing.test'],
  ],
  Fundis: [
    ['Saidi Ngonyani', '0655 207 964'],
    ['Emmanuel Shirima', '0784 663 021'],
    ['Rajabu Mfaume', '0622 918 745'],
  ],
  '': [
    ['Zawadi Lyimo', '0744 129 806', 'Lyimo Interiors', 'zawadi@lyimo.test'],
    ['Rehema Chuwa', '0719 553 270'],
  ],
};

export const contactsDemo = defineDemo({
  name: 'contacts',
  needs: [partiesDemo],
  async fill({ api }) {
    for (const [groupName, people] of Object.entries(BOOK)) {
      // The group has to exist before the import, which refers to it by id. Without a group,
      // `groupId` is undefined and the people are imported ungrouped.
      const group = groupName ? await api.post<ContactGroup>('/api/crm/contact-groups', { groupName }) : undefined;
      const contacts = people.map(([fullName, phoneNumber, companyName, emailAddress]) => ({
        fullName,
        phoneNumber,
        companyName,
        emailAddress,
      }));
      await api.post('/api/crm/contacts/import', { groupId: group?.groupId, contacts });
    }
  },
});
