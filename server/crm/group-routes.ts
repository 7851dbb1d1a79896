/*
 * Serves contact groups: their lists and members, creation, renaming and deletion, and the groups
 * that are filled by filter rules. Membership is held in each contact's `groupIds`, so counts are
 * derived from the contacts and not stored with the group. A group's own record holds its rules
 * and the `excludedIds` of contacts taken out by hand. The rule routes check the rules, store them
 * and then leave the filling to `rebuildGroup`.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { type GroupRules, hasRules } from '#contract/crm/group-rules.ts';
import { wholeNumber } from '#contract/field-shapes.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { validate } from '#server/platform/validate.ts';
import { contactGroups, contacts, membersOf, removeFromGroup, requireFreeName, type StoredGroup } from './contacts.ts';
import { explainRules, rulesInput, rulesMatcher } from './rule-matching.ts';
import { rebuildGroup } from './smart-groups.ts';

/**
 * Trimming comes before the checks, so a name of mere spaces is refused as empty and the length
 * limit applies to the trimmed text.
 */
const name = v.pipe(
  v.string(),
  v.trim(),
  v.nonEmpty(inBoth(['A group needs a name.', 'Kundi linahitaji jina.'])),
  v.maxLength(120),
);
const flag = v.optional(v.boolean(), false);
/**
 * `filters` is left loose here and validated inside the preview route. A `limit` of 0 gives the
 * counts without a sample.
 */
const previewBody = v.object({ filters: v.record(v.string(), v.unknown()), limit: v.optional(wholeNumber(0, 100), 8) });
const rulesBody = v.object({ filters: rulesInput, rebuild: flag, clearExclusions: flag });

/**
 * Called before a group is created or rebuilt from rules. Storing an empty set without a rebuild
 * is allowed, which turns a rule group back into a plain one.
 */
function requireRules(filters: GroupRules): void {
  if (!hasRules(filters)) refuse(400, 'rules_required', ['Set at least one condition.', 'Weka angalau sharti moja.']);
}

function audit(context: TenantContext, action: string, { groupId, groupName }: StoredGroup): void {
  recordAudit(context, { entityType: 'contact_group', entityId: groupId, action, summary: groupName });
}

export const groupRoutes = [
  serve('GET /crm/contact-groups', (context) => {
    // Flattening gives one id per membership, so a single pass over the contacts serves all
    // groups. The ids ['a', 'b', 'a'] count 2 for `a` and 1 for `b`; a group without members is
    // absent from the map and gets 0.
    const memberships = contacts.list(context).flatMap((contact) => contact.groupIds);
    const members = Map.groupBy(memberships, (groupId) => groupId);
    const groups = contactGroups.list(context);
    return { groups: groups.map((group) => ({ ...group, memberCount: members.get(group.groupId)?.length ?? 0 })) };
  }),

  serve('DELETE /crm/contact-groups/:groupId', (context) => {
    const group = contactGroups.get(context, context.params.groupId);
    // The contacts go to the trash only when the query says exactly 'true'; otherwise the list is
    // empty and they are kept. The members are collected while the group still exists.
    const going = context.query.deleteContacts === 'true' ? membersOf(context, group.groupId) : [];
    for (const { contactId } of going) contacts.trash(context, contactId);
    contactGroups.remove(context, group.groupId);
    // The group read at the start still supplies the name for the audit, although its record has
    // been removed.
    audit(context, 'deleted', group);
    return { contactsDeleted: going.length };
  }),

  serve('GET /crm/contact-groups/:groupId/members', (context) => ({
    contacts: membersOf(context, contactGroups.get(context, context.params.groupId).groupId),
  })),

  serve('POST /crm/contact-groups/:groupId/remove-member', { body: v.object({ contactId: v.string() }) }, (context) => {
    const { groupId, filters, excludedIds = [] } = contactGroups.get(context, context.params.groupId);
    const contact = contacts.get(context, context.body.contactId);
    removeFromGroup(context, contact, groupId);
    // The rules would bring the contact back at the next rebuild, so a group that has rules also
    // notes the removal. The set keeps an id from being noted twice.
    if (hasRules(filters))
      contactGroups.update(context, groupId, { excludedIds: [...new Set([...excludedIds, contact.contactId])] });
    return { ok: true };
  }),

  serve('POST /crm/contact-groups/preview-filter', { body: previewBody }, (context) => {
    // Validating here keeps the raw keys at hand, so those that validation leaves out can be
    // reported in `unknownKeys` instead of being dropped silently.
    const rules = validate(rulesInput, context.body.filters);
    const all = contacts.list(context);
    const matched = all.filter(rulesMatcher(rules));
    return {
      matchedCount: matched.length,
      totalContacts: all.length,
      explanation: explainRules(rules),
      sampleContacts: matched.slice(0, context.body.limit).map(({ fullName }) => ({ fullName })),
      unknownKeys: Object.keys(context.body.filters).filter((key) => !Object.hasOwn(rules, key)),
    };
  }),

  serve(
    'POST /crm/contact-groups/from-filter',
    { body: v.object({ targetGroupName: name, filters: rulesInput }) },
    (context) => {
      const { targetGroupName, filters } = context.body;
      // Both checks come before the insert, so a refusal leaves no half-made group behind.
      requireRules(filters);
      requireFreeName(context, targetGroupName);
      const group = contactGroups.insert(context, { groupName: targetGroupName, filters });
      audit(context, 'created', group);
      return { groupId: group.groupId, targetGroupName, memberCount: rebuildGroup(context, group).memberCount };
    },
  ),

  serve('POST /crm/contact-groups/:groupId/filter-rules', { body: rulesBody }, (context) => {
    const { filters, rebuild, clearExclusions } = context.body;
    const { groupId, groupName, excludedIds = [] } = contactGroups.get(context, context.params.groupId);
    if (rebuild) requireRules(filters);
    // A stored pattern that cannot be read would refuse every later contact.
    rulesMatcher(filters);
    // Exclusions also go when no conditions remain, since they only matter to a group that rules
    // can fill.
    const kept = clearExclusions || !hasRules(filters) ? [] : excludedIds;
    const group = contactGroups.update(context, groupId, { filters, excludedIds: kept });
    audit(context, 'updated', group);
    // Without a rebuild the new rules are just stored: nobody joins or leaves now, hence the two
    // zeros.
    if (!rebuild) return { groupName, memberCount: membersOf(context, groupId).length, added: 0, removed: 0 };
    // With three exclusions stored, clearing them reports 3 - 0 = 3, and keeping them reports 3 -
    // 3 = 0.
    return { ...rebuildGroup(context, group), exclusionsCleared: excludedIds.length - kept.length };
  }),

  ...serveCollection(contactGroups, {
    path: '/crm/contact-groups',
    listKey: 'groups',
    omit: ['list', 'delete'],
    body: v.object({ groupName: name }),
    prepare(context, { groupName }, previous) {
      // The group's own id goes along on a rename, so that its present name does not count as
      // taken. A new group has no `previous`.
      requireFreeName(context, groupName, previous?.groupId);
      return { groupName };
    },
  }),
];
