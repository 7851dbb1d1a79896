import type { Contact, ContactGroup } from '#contract/crm/contact.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const contacts = defineCollection<Contact, 'contactId'>({
  name: 'crm-contacts',
  module: 'crm',
  noun: 'contact',
  idField: 'contactId',
});

export const contactGroups = defineCollection<ContactGroup, 'groupId'>({
  name: 'crm-contact-groups',
  module: 'crm',
  noun: 'contact group',
  idField: 'groupId',
});

/** Answers false when the contact was in the group already. */
export function addToGroup(context: TenantContext, { contactId, groupIds }: Contact, groupId: string): boolean {
  if (groupIds.includes(groupId)) return false;
  contacts.update(context, contactId, { groupIds: [...groupIds, groupId] });
  return true;
}
