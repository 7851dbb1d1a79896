/*
 * Brings Google contacts into the tenant's book, either from a list in the request or, for a
 * member with a grant, from the sandbox people. Both ways end in `fileContacts`, which matches
 * each entry to a known contact, merges the two and counts the outcome. A third route carries
 * Google labels over to contact groups. It finds members by their stored `sourceId`, so contacts
 * have to be filed before a label can reach them.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import type { Contact } from '#contract/crm/contact.ts';
import { GOOGLE_SOURCE, googleContactsOf } from '#contract/crm/google-people.ts';
import type { ServerSync } from '#contract/crm/google-requests.ts';
import { requiredName, shortText, trimmedText } from '#contract/field-shapes.ts';
import { sandboxLabels, sandboxPeople } from '#server/outside/google-people.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { addToGroup, contactGroups, contacts, mirrorGroup, removeFromGroup } from '../contacts.ts';
import { tidyPerson } from '../people.ts';
import { smartGrouping } from '../smart-groups.ts';
import { googleGrants } from './connection.ts';

/**
 * One list drives the input schema, the copying in `filledFields` and the test for a change, so a
 * field added here takes part in all three.
 */
const FIELDS = [
  'fullName',
  'givenName',
  'middleName',
  'familyName',
  'emailAddress',
  'phoneNumber',
  'companyName',
  'jobTitle',
  'sourceId',
  'googleResourceName',
] as const;

const googleContact = v.object({
  ...v.entriesFromList(FIELDS, v.nullish(trimmedText)),
  tags: v.optional(v.array(shortText), []),
});

const labelsBody = v.object({
  groups: v.array(
    v.object({ groupName: requiredName(), googleResourceName: v.string(), contactSourceIds: v.array(v.string()) }),
  ),
});

type Given = v.InferOutput<typeof googleContact>;
/**
 * `deletedAt` tells a contact from the trash apart from a live one once both are in the same maps.
 */
type Known = Contact & { deletedAt?: string };

/** What Google leaves empty never erases what the CRM knows. */
function filledFields(given: Partial<Given>) {
  const filled: Partial<Record<(typeof FIELDS)[number], string>> = {};
  for (const field of FIELDS) if (given[field]) filled[field] = given[field];
  return filled;
}

/** Matches on `sourceId`, then on the phone. Whoever is unchanged or in the trash is skipped. */
function fileContacts(context: TenantContext, people: Given[]) {
  const bySource = new Map<string | undefined, Known>();
  const byPhone = new Map<string | undefined, Known>();
  function remember(contact: Known): void {
    if (contact.sourceId) bySource.set(contact.sourceId, contact);
    if (contact.phoneNumber) byPhone.set(contact.phoneNumber, contact);
  }
  // The trash goes first, so a live contact with the same `sourceId` or number replaces the
  // trashed one in the maps. Without the trash, a contact that someone deleted would be imported
  // again at the next sync.
  [...contacts.listTrash(context), ...contacts.list(context)].forEach(remember);

  const withSmartGroups = smartGrouping(context);
  const counts = { imported: 0, updated: 0, skipped: 0 };
  const joinedGroupIds: string[] = [];
  for (const given of people) {
    const person = tidyPerson(filledFields(given));
    // `remember` stores no `undefined` key, so an entry that lacks a `sourceId` or a number finds
    // nobody through that map.
    const known = bySource.get(person.sourceId) ?? byPhone.get(person.phoneNumber);
    const tags = [...new Set([...(known?.tags ?? []), ...given.tags])];
    // One member's name for a customer must not replace the company's own.
    const ownFields = known && known.source !== GOOGLE_SOURCE && filledFields(known);
    // Later spreads win: Google's values replace the known ones, and a contact from another source
    // then gets its own filled fields back. `phoneNumber` needs its own line because `tidyPerson`
    // sets that key even when it is `undefined`, which would erase a known number. A contact typed
    // in as 'Amina' thus keeps that name and still gains a family name it lacked.
    const next = withSmartGroups({
      source: GOOGLE_SOURCE,
      groupIds: [],
      ...known,
      ...person,
      phoneNumber: person.phoneNumber ?? known?.phoneNumber,
      ...ownFields,
      tags,
    });
    // Two Google entries with one number would otherwise overwrite each other at every sync.
    const isTwin = known?.sourceId && known.sourceId !== person.sourceId;
    // `tags` starts from the known tags and only grows, so with distinct known tags the lengths
    // tell whether one was added: ['vip'] joined with ['vip', 'shop'] has 2 against 1, and the
    // contact is updated.
    const isSame = known && FIELDS.every((field) => next[field] === known[field]) && tags.length === known.tags?.length;
    if (!person.fullName || isTwin || isSame || known?.deletedAt) {
      counts.skipped += 1;
      continue;
    }
    // The stored contact is remembered at once, so a later entry in the same list with the same
    // `sourceId` or number meets it and is not inserted again.
    remember(known ? contacts.update(context, known.contactId, next) : contacts.insert(context, next));
    counts[known ? 'updated' : 'imported'] += 1;
    // Takes the ids that were appended to the groups the contact already had: ['a'] grown to ['a',
    // 'b'] gives ['b']. For a new contact the start is `undefined`, which keeps the whole list.
    // This relies on the earlier ids staying in front.
    joinedGroupIds.push(...next.groupIds.slice(known?.groupIds.length));
  }
  return { counts, joinedGroupIds };
}

function syncOnServer(context: MemberContext): ServerSync {
  // A member without a connection gets an ordinary answer with zero accounts, not a refusal.
  if (!googleGrants.find(context, context.userId))
    return {
      accounts: 0,
      message: inBoth(['No Google account connected.', 'Hakuna akaunti ya Google iliyounganishwa.']),
    };
  const people = sandboxPeople();
  const { counts, joinedGroupIds } = fileContacts(context, googleContactsOf(people, sandboxLabels()));
  // A group's id occurs once for each contact that joined it. The set names each group once, while
  // `grouped` counts the joinings.
  const groupsMatched = [...new Set(joinedGroupIds)].map((groupId) => contactGroups.get(context, groupId).groupName);
  return { accounts: 1, fetched: people.length, ...counts, grouped: joinedGroupIds.length, groupsMatched, errors: [] };
}

export const googleSyncRoutes = [
  serve(
    'POST /crm/contacts/sync/google',
    { body: v.object({ contacts: v.pipe(v.array(googleContact), v.maxLength(500)) }) },
    (context) => fileContacts(context, context.body.contacts).counts,
  ),

  serve('POST /crm/google/sync', syncOnServer),

  // A label decides for the contacts that came from Google; members added by hand from elsewhere stay. So do all
  // members of a group that a person made under the label's name.
  serve('POST /crm/contact-groups/sync', { body: labelsBody }, (context) => {
    for (const { groupName, googleResourceName, contactSourceIds } of context.body.groups) {
      const { groupId, origin } = mirrorGroup(context, googleResourceName, groupName);
      const isMirror = origin === googleResourceName;
      const labelled = new Set(contactSourceIds);
      // The contacts are listed anew for each label, because the pass before may have changed
      // their `groupIds`.
      for (const contact of contacts.list(context)) {
        if (!contact.sourceId) continue;
        if (labelled.has(contact.sourceId)) addToGroup(context, contact, groupId);
        else if (isMirror && contact.groupIds.includes(groupId)) removeFromGroup(context, contact, groupId);
      }
    }
    return { synced: context.body.groups.length };
  }),
];
