/*
 * Serves the contact routes: a searchable directory, an import, bulk changes and the routes for a
 * single contact. Handlers that create or rewrite a contact pass it through `smartGrouping` before
 * storing it. The bulk routes skip ids that match no contact and answer with a count. Import, bulk
 * update and bulk delete write one audit entry per request, and none when nothing changed.
 * `serveCollection` supplies the remaining routes, with `prepare` shaping what they store.
 */
import * as v from 'valibot';
import { personFields, type Contact, type DirectoryPage } from '#contract/crm/contact.ts';
import { shortText } from '#contract/field-shapes.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { RequestParts } from '#server/platform/route.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { validate } from '#server/platform/validate.ts';
import { addToGroup, contactGroups, contacts } from './contacts.ts';
import { IDENTIFYING, importPeople, MOST_IMPORTED, newestMatches, personMatcher, tidyPerson } from './people.ts';
import { forgetRemovals, smartGrouping } from './smart-groups.ts';

/**
 * Query values arrive as text, so the fallback is text too and passes through the same steps. Only
 * digits are accepted, which refuses "-1" and "1.5".
 */
const count = (fallback: string) => v.pipe(v.optional(v.string(), fallback), v.digits(), v.transform(Number));

/**
 * A `limit` of 900 is lowered to 500 rather than refused.
 */
const directoryQuery = v.object({
  filter: v.optional(v.picklist(['all', 'ungrouped']), 'all'),
  q: v.optional(v.string()),
  groupId: v.optional(v.string()),
  limit: v.pipe(count('50'), v.toMaxValue(500)),
  offset: count('0'),
});

/**
 * A list longer than `MOST_IMPORTED` is refused as a whole, not cut short.
 */
const importBody = v.object({
  source: v.optional(v.string(), 'csv_import'),
  groupId: v.optional(v.string()),
  contacts: v.pipe(v.array(personFields), v.maxLength(MOST_IMPORTED)),
});

const tags = v.optional(v.array(shortText));
const status = v.optional(v.picklist(['active', 'inactive']));
const updatesBody = v.object({ updates: v.array(v.object({ contactId: v.string(), tags, status })) });
const picked = { contactIds: v.array(v.string()) };
/**
 * Base sensitivity ignores case and accents, so "asha" and "Asha" sort as equals.
 */
const byName = new Intl.Collator('en', { sensitivity: 'base' });

function directoryPage(context: TenantContext & RequestParts): DirectoryPage {
  const { filter, q, groupId, limit, offset } = validate(directoryQuery, context.query);
  // Picks the id and name so that a group's other stored fields, such as `excludedIds`, stay out
  // of the answer.
  const groups = contactGroups.list(context).map(({ groupId: id, groupName }) => ({ groupId: id, groupName }));
  const groupsOf = (contact: Contact) => groups.filter((group) => contact.groupIds.includes(group.groupId));

  const all = contacts.list(context);
  // Goes by the groups that exist now. A contact that still holds the id of a deleted group counts
  // as ungrouped.
  const ungrouped = all.filter((contact) => groupsOf(contact).length === 0);
  // Sorting comes before the page is cut, so that successive offsets continue one order. A contact
  // without a name sorts as an empty one.
  const matching = (filter === 'all' ? all : ungrouped)
    .filter(personMatcher(q))
    .filter((contact) => !groupId || contact.groupIds.includes(groupId))
    .toSorted((first, second) => byName.compare(first.fullName ?? '', second.fullName ?? ''));

  // With 120 matches, a limit of 50 and an offset of 100, the page holds 20 contacts and `total`
  // is 120. `counts` disregards the search and the chosen group.
  return {
    contacts: matching.slice(offset, offset + limit).map((contact) => ({ ...contact, groups: groupsOf(contact) })),
    total: matching.length,
    counts: { all: all.length, ungrouped: ungrouped.length },
  };
}

function findAll(context: TenantContext, ids: string[]): Contact[] {
  // An id given twice yields one contact, and an unknown id yields none.
  return [...new Set(ids)].flatMap((id) => contacts.find(context, id) ?? []);
}

function audit(context: TenantContext, action: string, count: number): void {
  recordAudit(context, { entityType: 'contact', kind: 'contacts', entityId: '', action, summary: `(${count})` });
}

export const contactRoutes = [
  serve('GET /crm/contacts/directory', directoryPage),

  serve('POST /crm/contacts/import', { body: importBody }, (context) => {
    const { source, groupId } = context.body;
    // The group is looked up before any contact is written.
    const groupIds = groupId ? [contactGroups.get(context, groupId).groupId] : [];
    // Prepared once here and used again for each person added.
    const withSmartGroups = smartGrouping(context);
    // Matching needs only the identifying fields, so whole contacts are not read. That is why
    // `onKnown` fetches the full contact, whose `groupIds` are needed to add it to the group.
    const counts = importPeople(contacts.listFields(context, ['contactId', ...IDENTIFYING]), context.body.contacts, {
      add: (person) => contacts.insert(context, withSmartGroups({ ...person, source, groupIds })),
      onKnown: ({ contactId }) => groupId && addToGroup(context, contacts.get(context, contactId), groupId),
    });
    if (counts.imported > 0) audit(context, 'created', counts.imported);
    return counts;
  }),

  serve('GET /crm/contacts', (context) => ({
    contacts: newestMatches(contacts.list(context, { source: context.query.source }), context.query),
  })),

  serve('POST /crm/contacts/bulk-update', { body: updatesBody }, (context) => {
    const withSmartGroups = smartGrouping(context);
    const updated = context.body.updates.flatMap((changes) => {
      // Each change reads the contact afresh, so two changes to the same contact build on each
      // other. Fields that a change leaves out keep their stored value.
      const contact = contacts.find(context, changes.contactId);
      return contact ? contacts.update(context, contact.contactId, withSmartGroups({ ...contact, ...changes })) : [];
    });
    if (updated.length > 0) audit(context, 'updated', updated.length);
    return { updated: updated.length };
  }),

  serve('POST /crm/contacts/bulk-delete', { body: v.object(picked) }, (context) => {
    const found = findAll(context, context.body.contactIds);
    for (const { contactId } of found) contacts.trash(context, contactId);
    if (found.length > 0) audit(context, 'deleted', found.length);
    return { deleted: found.length };
  }),

  serve('POST /crm/contacts/assign-to-group', { body: v.object({ ...picked, groupId: v.string() }) }, (context) => {
    const { groupId } = contactGroups.get(context, context.body.groupId);
    // The filter does the adding as well: `addToGroup` answers true only for a contact it added,
    // so `assigned` leaves out those already in the group.
    const added = findAll(context, context.body.contactIds).filter((contact) => addToGroup(context, contact, groupId));
    // Covers the ids that were asked for, including contacts that were in the group already.
    forgetRemovals(context, groupId, context.body.contactIds);
    return { assigned: added.length };
  }),

  serve('DELETE /crm/contacts/:contactId', (context) => {
    // The generated delete route is omitted below, and this one adds an audit entry.
    contacts.trash(context, context.params.contactId);
    audit(context, 'deleted', 1);
    return { deleted: true };
  }),

  ...serveCollection(contacts, {
    path: '/crm/contacts',
    listKey: 'contacts',
    omit: ['list', 'delete'],
    body: v.object({ ...personFields.entries, source: v.optional(v.string(), 'manual'), tags }),
    // `previous` is the stored contact on an edit and missing for a new one.
    prepare(context, input, previous) {
      const contact = tidyPerson(input);
      if (!contact.fullName) refuse(400, 'name_required', ['A contact needs a name.', 'Anwani inahitaji jina.']);
      // `groupIds` is spread last, so this route keeps the stored groups whatever the input holds,
      // and a new contact starts with none. The smart groups are worked out from that.
      return smartGrouping(context)({ ...previous, ...contact, groupIds: previous?.groupIds ?? [] });
    },
  }),
];
