/*
 * Keeps membership of rule-based groups in step with their rules. A contact about to be stored
 * passes through smartGrouping, which can add groups but not take them away, while rebuildGroup
 * goes over the stored contacts and does both. The two share admitter, where a removal by hand
 * outranks the rules until forgetRemovals lifts it.
 */
import type { Rebuilt } from '#contract/crm/group-requests.ts';
import { hasRules } from '#contract/crm/group-rules.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { addToGroup, contactGroups, contacts, removeFromGroup, type StoredGroup } from './contacts.ts';
import { type Candidate, rulesMatcher } from './rule-matching.ts';

type Grouped = Candidate & { contactId?: string; groupIds: string[] };

/**
 * A group without filters admits everyone who is not excluded, which is why smartGrouping first
 * leaves out groups without rules.
 */
function admitter({ filters = {}, excludedIds }: StoredGroup) {
  const matches = rulesMatcher(filters);
  // A contact not yet stored has no id, so undefined must be allowed in the lookup; it simply is
  // not found.
  const excluded = new Set<string | undefined>(excludedIds);
  return (contact: Grouped) => !excluded.has(contact.contactId) && matches(contact);
}

/** Gives a contact that is about to be stored the smart groups whose rules it meets. Only a rebuild takes it out. */
export function smartGrouping(context: TenantContext) {
  // Groups are read and their rules built once, so the returned function can serve many contacts.
  // It does not notice groups changed afterwards.
  const groups = contactGroups
    .list(context)
    .filter(({ filters }) => hasRules(filters))
    .map((group) => ({ groupId: group.groupId, admits: admitter(group) }));
  return <Row extends Grouped>(contact: Row): Row => {
    const joined = groups.filter(({ admits }) => admits(contact)).map(({ groupId }) => groupId);
    return { ...contact, groupIds: [...new Set([...contact.groupIds, ...joined])] };
  };
}

/** Makes the members exactly those whom the rules admit. */
export function rebuildGroup(context: TenantContext, group: StoredGroup): Rebuilt {
  const { groupId, groupName, excludedIds = [] } = group;
  const admits = admitter(group);
  const counts = { memberCount: 0, added: 0, removed: 0 };
  for (const contact of contacts.list(context)) {
    if (admits(contact)) {
      counts.memberCount += 1;
      // Members already in the group count towards memberCount but not as added. With five
      // admitted, two of them new, the result is 5 and 2.
      if (addToGroup(context, contact, groupId)) counts.added += 1;
    } else if (contact.groupIds.includes(groupId)) {
      removeFromGroup(context, contact, groupId);
      counts.removed += 1;
    }
  }
  return { groupName, ...counts, remainingExclusions: excludedIds.length };
}

/** Putting someone back by hand undoes their removal by hand. */
export function forgetRemovals(context: TenantContext, groupId: string, contactIds: string[]): void {
  const { excludedIds } = contactGroups.get(context, groupId);
  if (excludedIds)
    contactGroups.update(context, groupId, { excludedIds: excludedIds.filter((id) => !contactIds.includes(id)) });
}
