/*
 * Shows deleted leads and contacts as one list and restores or purges them. Both routes and the
 * clean-up by age go through handle, which differs only in the work to do and in the test that
 * picks the entries. Since it picks from the trash list itself, an id from a request has no effect
 * unless that record is in the trash.
 */
import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import type { Person } from '#contract/crm/contact.ts';
import type { PeopleIds, TrashEntry } from '#contract/crm/people-requests.ts';
import { TRASH_DAYS, trashDaysLeft } from '#contract/trash-days.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { contacts } from './contacts.ts';
import { leads } from './lead-routes.ts';

const ids = v.optional(v.array(v.string()), []);
/**
 * All fields have defaults, so an empty object is valid and picks nothing.
 */
const chosen = v.object({ leadIds: ids, contactIds: ids, all: v.optional(v.boolean(), false) });

function entryOf(
  recordType: string,
  recordId: string,
  person: Person & { source: string; deletedAt?: string },
): TrashEntry {
  // The source of the person is what the trash list shows as its reference.
  const { fullName, companyName, phoneNumber, emailAddress, source: reference, deletedAt } = person;
  return { recordType, recordId, fullName, companyName, reference, phoneNumber, emailAddress, deletedAt };
}

function trashEntries(context: TenantContext): TrashEntry[] {
  // Sorted by comparing the date texts with the second entry first, which puts the latest deletion
  // on top. An entry without a date goes to the end.
  return [
    ...leads.listTrash(context).map((lead) => entryOf('lead', lead.leadId, lead)),
    ...contacts.listTrash(context).map((contact) => entryOf('contact', contact.contactId, contact)),
  ].toSorted((first, second) => (second.deletedAt ?? '').localeCompare(first.deletedAt ?? ''));
}

/** Works on the entries that pass, so never on a record outside the trash, and counts them. */
function handle(context: TenantContext, work: 'restore' | 'remove', passes: (entry: TrashEntry) => boolean) {
  const counts = { leads: 0, contacts: 0 };
  // The list is complete before the first record is touched, so taking records out of the trash
  // does not disturb the loop.
  for (const { recordType, recordId } of trashEntries(context).filter(passes)) {
    (recordType === 'lead' ? leads : contacts)[work](context, recordId);
    counts[recordType === 'lead' ? 'leads' : 'contacts'] += 1;
  }
  const total = counts.leads + counts.contacts;
  const action = work === 'restore' ? 'restored' : 'purged';
  // One audit record covers the whole batch with its total: two leads and three contacts give
  // "(5)". A run that touched nothing, as a clean-up often may, leaves no record.
  if (total > 0)
    recordAudit(context, { entityType: 'contact', kind: 'contacts', entityId: '', action, summary: `(${total})` });
  return counts;
}

function among({ leadIds, contactIds, all }: PeopleIds & { all: boolean }) {
  // Lead and contact ids share one set, so an entry is matched by its id alone, whichever list
  // named it. With all set, the named ids make no difference.
  const named = new Set([...leadIds, ...contactIds]);
  return (entry: TrashEntry) => all || named.has(entry.recordId);
}

export function purgeOldTrash(context: TenantContext): void {
  // Compares with exactly 0, so it relies on trashDaysLeft not going below zero for older entries.
  handle(context, 'remove', ({ deletedAt = '' }) => trashDaysLeft(deletedAt, TRASH_DAYS, now().getTime()) === 0);
}

export const trashRoutes = [
  serve('GET /crm/trash', { admin: true }, (context) => ({
    entries: trashEntries(context),
    retentionDays: TRASH_DAYS,
  })),

  serve('POST /crm/trash/restore', { admin: true, body: chosen }, (context) => {
    const restored = handle(context, 'restore', among(context.body));
    return { restoredLeads: restored.leads, restoredContacts: restored.contacts };
  }),

  serve('POST /crm/trash/purge', { admin: true, body: chosen }, (context) => {
    const purged = handle(context, 'remove', among(context.body));
    return { purgedLeads: purged.leads, purgedContacts: purged.contacts };
  }),
];
