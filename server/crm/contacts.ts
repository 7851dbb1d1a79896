import type { Contact, ContactGroup } from '#contract/crm/contact.ts';
import { isSameName } from '#contract/name-key.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const contacts = defineCollection<Contact, 'contactId'>({
  name: 'crm-contacts',
  module: 'crm',
  noun: 'contact',
  idField: 'contactId',
});

export interface StoredGroup extends ContactGroup {
  /** Contacts removed by hand, whom the rules no longer add. */
  excludedIds?: string[] | undefined;
  /** The Google label or WhatsApp number that the group mirrors. */
  origin?: string | undefined;
}

export const contactGroups = defineCollection<StoredGroup, 'groupId'>({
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

export function removeFromGroup(context: TenantContext, { contactId, groupIds }: Contact, groupId: string): void {
  contacts.update(context, contactId, { groupIds: groupIds.filter((other) => other !== groupId) });
}

export function membersOf(context: TenantContext, groupId: string): Contact[] {
  return contacts.list(context).filter(({ groupIds }) => groupIds.includes(groupId));
}

function groupNamed(context: TenantContext, groupName: string): StoredGroup | undefined {
  return contactGroups.list(context).find((group) => isSameName(group.groupName, groupName));
}

export function requireFreeName(context: TenantContext, groupName: string, ownId?: string): void {
  const twin = groupNamed(context, groupName);
  if (twin && twin.groupId !== ownId)
    refuse(409, 'duplicate_group', ['A group of this name already exists.', 'Kundi lenye jina hili tayari lipo.']);
}

/** The group that mirrors something outside. One that a person made under the same name serves too, and stays theirs. */
export function mirrorGroup(context: TenantContext, origin: string, groupName: string): StoredGroup {
  return (
    contactGroups.findBy(context, { origin }) ??
    groupNamed(context, groupName) ??
    contactGroups.insert(context, { groupName, origin })
  );
}
